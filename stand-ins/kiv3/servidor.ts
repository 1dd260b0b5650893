/*
 * Puts the demo server together: it creates the database, adapts some user profiles and passes
 * both the data and the list of service areas to the engine that listens. An area answers only if
 * it is imported here and stands in that list. The profiles change before the server starts, so no
 * request can read an old one.
 */
import { baseDemo } from './datos/index.ts';
import { usuariosDemo } from './datos/usuarios.ts';
import { iniciarServidor, type ServidorDatos } from './motor/servidor.ts';
import { acceso } from './servicios/acceso.ts';
import { asistente } from './servicios/asistente.ts';
import { cajas } from './servicios/cajas.ts';
import { cartera } from './servicios/cartera.ts';
import { casos } from './servicios/casos.ts';
import { clientes } from './servicios/clientes.ts';
import { cobros } from './servicios/cobros.ts';
import { conteos } from './servicios/conteos.ts';
import { documentos } from './servicios/documentos.ts';
import { gastos } from './servicios/gastos.ts';
import { imagenes } from './servicios/imagenes.ts';
import { mensajes } from './servicios/mensajes.ts';
import { pedidos } from './servicios/pedidos.ts';
import { pedidosEnviados } from './servicios/pedidos_enviados.ts';
import { preparacion } from './servicios/preparacion.ts';
import { procesosLargos } from './servicios/procesos.ts';
import { productosYPrecios } from './servicios/productos.ts';
import { recepcion } from './servicios/recepcion.ts';
import { seguimiento } from './servicios/seguimiento.ts';
import { sentencias } from './servicios/sentencias.ts';
import { sistema } from './servicios/sistema.ts';
import { tienda } from './servicios/tienda.ts';
import { transferencias } from './servicios/transferencias.ts';
import { yek } from './servicios/yek.ts';

export type Kiv3 = ServidorDatos;

/** The named services, a file for each area. */
const areas = [
  sentencias,
  acceso,
  asistente,
  cajas,
  cartera,
  clientes,
  cobros,
  conteos,
  documentos,
  gastos,
  imagenes,
  mensajes,
  pedidos,
  pedidosEnviados,
  preparacion,
  procesosLargos,
  productosYPrecios,
  recepcion,
  seguimiento,
  sistema,
  tienda,
  transferencias,
  yek,
  casos,
];

/**
 * Every option may be left out, and so may the whole object.
 */
export interface Opciones {
  /** A free one when it's left out. */
  puerto?: number;
  /** 5,000 customers and 20,000 products. */
  grande?: boolean;
  /** Address of a separate second server, for the user who has an account there. */
  yek?: string;
}

/** A KIV3 server with the demo company, on this machine only. */
export async function iniciarKiv3({ puerto, grande = false, yek }: Opciones = {}): Promise<Kiv3> {
  // A new base for each call, which the changes below are written to.
  const base = baseDemo(grande);
  for (const { codigo, usuario, clave, enYek } of usuariosDemo)
    if (yek && enYek)
      base.ejecutar('UPDATE SIST_Usuario_Principal SET CRM_Acceso = ? WHERE CODIGO_USUARIO = ?', [
        `${usuario};${clave};${yek};;;http://;`,
        codigo,
      ]);
  // An omitted port is passed on as undefined, and the engine then takes a free one.
  return iniciarServidor(base, areas, puerto);
}
