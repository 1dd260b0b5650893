import { sesionPerdida } from '../shell/caducidad.ts';
import type { Fin, Lector } from '../shell/escritura.reglas.ts';
import { enviarCambio, intentar } from '../shell/escritura.ts';
import { type Columna, dicenIgual, type Fila, filasDe, real, rechazo, texto } from '../shell/filas.ts';
import { isJson } from '../shell/listas.ts';
import { type OpcionesDatos, pedirDatos, servicioKiv, type Valores } from '../shell/peticiones.ts';
import { sesion } from '../shell/sesion.ts';

const leyendo = <T>(columna: string, leer: (valor: string) => T): Columna<T> => {
  const { leer: enTexto, ...resto } = texto(columna);
  return { ...resto, leer: (valor) => leer(enTexto(valor)) };
};

/** A measure that may not have been taken, which the server writes as 0. */
const tomada = (columna: string) => leyendo(columna, (valor) => (Number(valor) === 0 ? '' : valor));

/** A day as the server wrote it; empty when there is none. */
const dia = (columna: string) =>
  leyendo(columna, (valor) => (/^00[/-]00[/-](00)+$/.test(valor) ? '' : valor));

const columnas = {
  numero: texto('numero_caja'),
  producto: texto('nombre_caja'),
  /** In pounds. A box that has none weighs 0; one that can't be read stays unknown. */
  pesoNeto: leyendo('pesoneto_caja', Number),
  pesoBruto: real('pesobruto_caja'),
  /** The grades that the box may be given. */
  calificaciones: leyendo('detcalif_caja', (valor) => valor.split(';').filter(Boolean)),
  calificacion: texto('codcalif_caja'),
  comentario: texto('descalif_caja'),
  temperatura: tomada('Temperatura_caja'),
  pesoVerificado: tomada('PesoVerificado_caja'),
  /** The product's code in the company's GS1 numbers. */
  codigo: leyendo('ItemCode_Producto_caja', (valor) => valor || '00000'),
  /** Which label the customer wants; empty for none. */
  modelo: leyendo('ModeloEtiquetaMovil_caja', (valor) => (valor === '0' ? '' : valor)),
  packing: texto('PackingProveedor'),
  pais: texto('NombrePais_caja'),
  origen: texto('TipoOrigen_caja'),
  ordenCompra: texto('OrdenCompra'),
  nombreCientifico: texto('Nombreprod2_caja'),
  tercerNombre: texto('Nombreprod3_caja'),
  pedido: texto('pedidoasig_caja'),
  cliente: texto('nomclienteasig_caja'),
  transporte: texto('nomtranspasig_caja'),
  codigoCliente: texto('Cod_Prod_Cliente_caja'),
  subcliente: texto('NombreSubcliente'),
  /** Goes back to the server as it came. */
  fechaVenta: texto('FechaVentaPreferente_caja'),
  fechaEmpaque: dia('FechaEmpaque_caja'),
  fechaCaducidad: dia('FechaCaducidad_caja'),
  /** The document that the box came with. */
  entrada: texto('EntradaDocid_caja'),
  estatus: texto('CodigoEstatus'),
  disponible: leyendo('DispoEstatus', (valor) => valor === 'True'),
};

/** A packed box, as the server knows it. */
export type Caja = Fila<typeof columnas>;

/** The kind of document that a packing belongs to: a purchase order or an inventory movement. */
export type TipoDoc = 'OC' | 'MA';

/** Where the server finds a box. */
export interface LugarCaja {
  packing: string;
  caja: string;
  empresa: string;
  tipo: TipoDoc;
}

/** What is written about a box when it's graded. */
export interface Calidad {
  calificacion: string;
  comentario: string;
  temperatura: string;
  pesoVerificado: string;
}

/** The words of a server that answers with a text in place of data. What begins as a page or as data is none. */
export const palabras = (respuesta: string): string | undefined =>
  rechazo(respuesta) ??
  (isJson(respuesta) || /^\s*(<|$|[[{]\s*(["{]|$))/.test(respuesta) ? undefined : respuesta);

/** A box, or the server's words where it gives none. */
export const leerCaja = (respuesta: string): Caja | string | undefined =>
  filasDe(`[${respuesta}]`, columnas)?.[0] ?? palabras(respuesta);

export const noEncontrada = 'No se encontró una caja con la información enviada';

/** The box, or the server's words. Nothing when no answer came, of which the user has then been told. */
export const RecuperaInfoCaja = (
  { packing, caja, empresa, tipo }: LugarCaja,
  opciones?: OpcionesDatos,
  modulo: Valores = { vModulo: 'ML' },
): Promise<Caja | string | undefined> =>
  pedirDatos(
    servicioKiv('RecuperaInfoCaja', {
      vNumPacking: packing,
      vNumCaja: caja,
      vCorpPacking: empresa,
      vTipoDoc: tipo,
      ...modulo,
    }),
    leerCaja,
    opciones,
  );

/** The server says "OK" when it changed a box, and otherwise why not. */
export const leerCambio: Lector = (respuesta) => {
  const dicho = palabras(respuesta);
  return dicho?.toUpperCase() === 'OK' || dicho;
};

/** "OK", or why the server didn't do it. Nothing when nobody knows: it may be sent again. */
async function actualizar(valores: Valores): Promise<string | undefined> {
  const { solicitud, ...fin } = await enviarCambio({
    lugar: servicioKiv('ActualizarInfoCaja', valores),
    leer: leerCambio,
  });
  if (sesionPerdida(solicitud.texto)) return undefined;
  if (fin.fin === 'guardado') return 'OK';
  return fin.fin === 'rechazado' && solicitud.fin === 'respuesta' ? fin.motivo : undefined;
}

const mismaCalidad = (una: Calidad, otra: Calidad): boolean =>
  una.calificacion === otra.calificacion &&
  dicenIgual(una.comentario, otra.comentario) &&
  Number(una.temperatura) === Number(otra.temperatura) &&
  Number(una.pesoVerificado) === Number(otra.pesoVerificado);

/** Stores how a box was graded. */
export const guardarCalidad = (
  lugar: LugarCaja,
  { fechaEmpaque, fechaCaducidad, fechaVenta }: Caja,
  calidad: Calidad,
): Promise<Fin> => {
  const { packing, caja, empresa, tipo } = lugar;
  return intentar({
    lugar: servicioKiv('ActualizarInfoCaja', {
      vNumCaja: caja,
      vNumPacking: packing,
      vCorpPacking: empresa,
      vDescCalif: calidad.comentario,
      vCodCalif: calidad.calificacion,
      vUsuarioCalif: sesion.leer('id_kiv'),
      vNivelAct: 2,
      vTemperatura: calidad.temperatura,
      vPesoVerificado: calidad.pesoVerificado,
      vFechaEmpaque: fechaEmpaque,
      vFechaCaducidad: fechaCaducidad,
      vFechaVenta: fechaVenta,
      vTipoDoc: tipo,
    }),
    leer: leerCambio,
    registro: `calidad ${tipo} ${packing} ${caja} ${empresa}`,
    contenido: JSON.stringify(calidad),
    marcar: () => ({ ...calidad }),
    async esta(marca) {
      const ahora = await RecuperaInfoCaja(lugar, { callada: true });
      return typeof ahora === 'object' ? mismaCalidad(ahora, marca) : undefined;
    },
  });
};

/** Notes that a box has its label, or was read. General boxes are known without the kind of their document. */
export const marcarEtiquetada = ({
  packing,
  caja,
  empresa,
  tipo,
}: Omit<LugarCaja, 'tipo'> & { tipo?: TipoDoc }): Promise<string | undefined> =>
  actualizar({
    vNumCaja: caja,
    vNumPacking: packing,
    vCorpPacking: empresa,
    vNivelAct: 4,
    ...(tipo && { vTipoDoc: tipo }),
  });
