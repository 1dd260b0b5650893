import { entero, type Fila, fecha, filasDe, real, texto } from '../shell/filas.ts';
import { leerServicio, leerTabla, pedirDatos, servicioKiv } from '../shell/peticiones.ts';
import { contiene, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

const conteo = {
  documento: texto('c1'),
  /** Its code, with the name after "-". */
  bodega: texto('c2'),
  observaciones: texto('c4'),
  /** For which time the document is counted. */
  conteo: texto('c5'),
  fecha: texto('c6'),
  memo: texto('c7'),
};

/** A count that the user is to take. */
export type Conteo = Fila<typeof conteo>;

const usuario = () => sesion.leer('id_kiv');
const empresa = () => sesion.leer('id_emp_kiv');

export const sinConteos = 'No existen Conteos Iniciados para este Usuario';

/** The counts that the server has assigned to the user, or its words that there are none. */
export const CF_ListarDocs = (): Promise<Conteo[] | typeof sinConteos | undefined> =>
  pedirDatos(
    servicioKiv('CF_ListarDocs', { vCorpSolicitud: empresa(), vUsuarioSolicitud: usuario() }),
    (respuesta) => (respuesta === sinConteos ? respuesta : filasDe(respuesta, conteo)),
  );

/** Finds open counts of the branch by number or observations. Only those of the user say for which time they are taken. */
export async function buscarConteos(buscado: string): Promise<Conteo[] | undefined> {
  const [hallados, propios] = await Promise.all([
    leerTabla(
      {
        documento: entero('Doc_id'),
        bodega: texto('CodigoBodega'),
        observaciones: texto('Observaciones'),
        fecha: fecha('FechaTomaInventario'),
      },
      sentencia`FROM INVT_Conteo_Ciclico WHERE (Doc_id = ${buscado} OR Observaciones LIKE ${contiene(buscado)})
        AND confirmado = FALSE AND origin = ${sesion.leer('id_suc_kiv')} AND Anulado = FALSE AND Empresa = ${empresa()}`,
    ),
    CF_ListarDocs(),
  ]);
  return (
    propios &&
    hallados?.flatMap((uno) => {
      const documento = String(uno.documento);
      const asignados = propios === sinConteos ? [] : propios.filter((otro) => otro.documento === documento);
      return asignados.length ? asignados : [{ ...uno, documento, conteo: '', memo: '' }];
    })
  );
}

const producto = {
  codigo: texto('c1'),
  nombre: texto('c2'),
  /** Number of its line in the count. */
  registro: texto('c4'),
  /** A marker stands in its place where the count doesn't tell how much there should be. */
  existencia: texto('c6'),
  ubicacion: texto('c7'),
  /** How it is counted: by serials (S), boxes (C) or lots (L); everything else by its quantity. */
  control: texto('c8'),
};

export type FilaProducto = Fila<typeof producto>;

export const CF_EnvioProductoDoc = ({ documento, conteo }: Conteo): Promise<FilaProducto[] | undefined> =>
  leerServicio(
    'CF_EnvioProductoDoc',
    { vCorpSolicitud: empresa(), vNumeroCF: documento, cConteoCF: conteo, vUsuarioCF: usuario() },
    producto,
  );

const entrada = {
  codigo: texto('c1'),
  /** How much the serial stands for, or what the box weighs. */
  cantidad: real('c2'),
  /** The packing that the box belongs to. */
  packing: texto('c3'),
};

export type FilaEntrada = Fila<typeof entrada>;

/** The serials or boxes that a warehouse should have of a product. */
export const CF_EnvioDetProducto = (producto: string, bodega: string): Promise<FilaEntrada[] | undefined> =>
  leerServicio(
    'CF_EnvioDetProducto',
    { vCorpCF: empresa(), vCodigoproductoCF: producto, vCodigoBodegaCF: bodega },
    entrada,
  );

/** What can be said of the state of a serial or box. */
export const leerEstatus = (control: string) =>
  leerServicio(
    control === 'S' ? 'CF_EstatusSeriales' : 'CF_EstatusEmpaques',
    { vCorp: empresa() },
    { codigo: texto('c1'), nombre: texto('c2') },
  );
