import { alta, cambio } from '../shell/cambios.ts';
import { grabar } from '../shell/escritura.ts';
import { entero, type Fila, fecha, texto } from '../shell/filas.ts';
import { leerTabla, type OpcionesDatos, sentenciaKiv } from '../shell/peticiones.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { enviarFoto } from '../shell/record/fotos.datos.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { contiene, lista, entero as numeroSql, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { type Categoria, campos, categorias, sucursales, type Valores } from './activos.campos.ts';

const empresa = () => sesion.leer('id_emp_kiv');

const columnasFila = {
  codigo: texto('CODIGO_ACTIVO'),
  nombre: texto('NOMBRE'),
  modelo: texto('modelo'),
  sucursal: texto('CODIGO_UBIC_SUC_ACTIVO'),
};

export type FilaActivo = Fila<typeof columnasFila>;

/** Temporary copies of assets that someone is changing aren't shown. */
const deEmpresa = () =>
  sentencia`FROM ACTV_Ficha_Principal WHERE EMPRESA = ${empresa()} AND MODIFICACION_TEMPORAL = false`;

export const listarActivos = (): Promise<FilaActivo[] | undefined> =>
  leerTabla(columnasFila, sentencia`${deEmpresa()} LIMIT 250`);

export function buscarActivos(buscado: string): Promise<FilaActivo[] | undefined> {
  const patron = contiene(buscado);
  return leerTabla(
    columnasFila,
    sentencia`${deEmpresa()} AND (CODIGO_ACTIVO LIKE ${patron} OR NOMBRE LIKE ${patron} OR codigo_barra LIKE ${patron})`,
  );
}

/** The asset of a code, in a list of one; an empty one when the company has none. */
export const leerActivo = (codigo: string): Promise<Valores[] | undefined> =>
  leerTabla(campos, sentencia`${deEmpresa()} AND CODIGO_ACTIVO = ${codigo}`);

const fotoActivo = (codigo: string) =>
  sentencia`SELECT Fotografia ${deEmpresa()} AND CODIGO_ACTIVO = ${codigo} INTO :apGen1`;

export const direccionFotoActivo = (codigo: string): string => sentenciaKiv(fotoActivo(codigo));

/** What each list offers. One that is missing couldn't be read. */
export type Listas = Partial<Record<Categoria, Opcion[]>>;

/** The lists of the company; with codes, only what these stand for, by their long names. */
export async function leerListas(codigos?: string[]): Promise<Listas> {
  const deCodigos = codigos ? sentencia`AND CODE IN (${lista(codigos)})` : sentencia``;
  // A code without its name stands for itself.
  const opciones = { callada: codigos !== undefined };
  const [generales, propias] = await Promise.all([
    leerTabla(
      {
        categoria: texto('[GROUP CATEGORY]'),
        codigo: texto('CODE'),
        nombre: texto('[DESCRIPTION SPN]'),
        segundo: texto('[DESCRIPTION ENG]'),
      },
      sentencia`FROM SIST_Lista_2 WHERE CORP = ${empresa()}
        AND [GROUP CATEGORY] IN (${lista([...categorias])}) ${deCodigos}`,
      opciones,
    ),
    leerTabla(
      { codigo: texto('CODE'), nombre: texto(codigos ? '[DESCRIPTION SPN]' : 'TEXTO1_20') },
      sentencia`FROM SIST_Lista_3 WHERE CORP = ${empresa()} AND [GROUP CATEGORY] = ${sucursales} ${deCodigos}`,
      opciones,
    ),
  ]);
  const de = (categoria: Categoria): Opcion[] | undefined =>
    generales
      ?.filter((una) => una.categoria === categoria)
      .map(({ codigo, nombre, segundo }) => [codigo, categoria === 'DEPac' ? segundo : nombre]);
  const leidas = categorias.map((categoria) => [categoria, de(categoria)]);
  return {
    ...(generales && Object.fromEntries(leidas)),
    ...(propias && { [sucursales]: propias.map(({ codigo, nombre }): Opcion => [codigo, nombre]) }),
  };
}

/** What a user writes of a part of an asset. */
const escritasComponente = {
  fecha: fecha('fecha'),
  marca: texto('marca'),
  modelo: texto('modelo'),
  serie: texto('nro_serie'),
  cantidad: entero('cantidad'),
  descripcion: texto('descripcion'),
};

export type Componente = Fila<typeof escritasComponente>;

export const leerComponentes = (
  codigo: string,
  opciones?: OpcionesDatos,
): Promise<Componente[] | undefined> =>
  leerTabla(
    escritasComponente,
    sentencia`FROM ACTV_Ficha_Componentes WHERE Codigo_activo_empresa = ${referenciaDe(codigo)} ORDER BY 1, 2`,
    opciones,
  );

const entrega = {
  fecha: fecha('Fecha_D'),
  nombre: texto('Nombre1'),
  referencia: texto('Referencia'),
  hora: entero('hora1'),
  observacion: texto('observacion1'),
  responsable: texto('nombre3'),
};

const columnasCustodia = {
  ...entrega,
  fechaRecepcion: fecha('Fecha_H'),
  nombreRecepcion: texto('nombre2'),
  referenciaRecepcion: texto('Referencia2'),
  horaRecepcion: entero('Hora2'),
  observacionRecepcion: texto('Observacion2'),
  responsableRecepcion: texto('Nombre4'),
};

/** Who got an asset, and when he gave it back; times are seconds since midnight. */
export type Custodia = Fila<typeof columnasCustodia>;

export const leerCustodias = (codigo: string, opciones?: OpcionesDatos): Promise<Custodia[] | undefined> =>
  leerTabla(
    columnasCustodia,
    sentencia`FROM ACTV_Historico_Activos WHERE Codigo_activo_empresa = ${referenciaDe(codigo)} ORDER BY 1, 2`,
    opciones,
  );

/** The server takes this flag as a text. */
const escritas = { ...campos, estatus: texto(campos.estatus.columna) };

export const cambiarActivo = (codigo: string, cambios: Partial<Valores>): Promise<boolean> =>
  grabar(
    cambio({
      tabla: sentencia`ACTV_Ficha_Principal`,
      columnas: escritas,
      valores: cambios,
      donde: sentencia`CODIGO_ACTIVO = ${codigo} AND EMPRESA = ${empresa()}`,
    }),
  );

/** Stores a photo in base64. The server may answer nothing at all. */
export const subirFotoActivo = (codigo: string, foto: string): Promise<boolean> =>
  enviarFoto({
    cambio: sentencia`SELECT {FN Web_SQL_Actv_Fijos(${codigo}, ${empresa()}, ${numeroSql(64000) as Sentencia}, ${foto}) AS VARCHAR }
      FROM ACTV_Ficha_Principal WHERE (Codigo_Activo=${codigo} AND Empresa = ${empresa()} ) INTO :atGen1`,
    registro: `foto ${codigo} ${empresa()}`,
    foto,
    guardada: fotoActivo(codigo),
    sinTexto: true,
  });

const columnasComunes = {
  empresa: texto('EMPRESA'),
  sucursal: texto('ORIGEN'),
  activo: texto('Codigo_activo_empresa'),
};

const valoresComunes = (codigo: string) => ({
  empresa: empresa(),
  sucursal: sesion.leer('id_suc_kiv'),
  activo: referenciaDe(codigo),
});

export const agregarComponente = (
  codigo: string,
  { cantidad, ...textos }: Record<keyof Componente, string>,
  formulario: number,
): Promise<boolean> =>
  grabar({
    ...alta({
      tabla: sentencia`ACTV_Ficha_Componentes`,
      columnas: { ...columnasComunes, ...escritasComponente },
      valores: { ...valoresComunes(codigo), ...textos, cantidad: numeroSql(cantidad) ?? '' },
      donde: sentencia`Codigo_activo_empresa = ${referenciaDe(codigo)}`,
    }),
    formulario,
  });

export const agregarCustodia = (
  codigo: string,
  valores: Record<keyof typeof entrega, string>,
  formulario: number,
): Promise<boolean> =>
  grabar({
    ...alta({
      tabla: sentencia`ACTV_Historico_Activos`,
      columnas: { clase: texto('CODIGO'), ...columnasComunes, ...entrega },
      valores: { clase: 'HIsus', ...valoresComunes(codigo), ...valores },
      donde: sentencia`Codigo_activo_empresa = ${referenciaDe(codigo)}`,
    }),
    formulario,
  });
