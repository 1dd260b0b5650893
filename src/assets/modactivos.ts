import { alLeerEn, hayLectorCamara, leerConCamara } from '../shell/lector.ts';
import { enIndice, enListado, enMiniaturas, Listado } from '../shell/list/listado.ts';
import { parametro } from '../shell/pagina.ts';
import { verVista } from '../shell/pila.ts';
import { cargarDetalle } from '../shell/record/detalle.ts';
import { leerFotoUnica } from '../shell/record/fotos.datos.ts';
import { cargarRetrato, detenerRetrato } from '../shell/record/retrato.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { campoDe, nombresCampos } from './activos.campos.ts';
import {
  buscarActivos,
  direccionFotoActivo,
  type FilaActivo,
  leerActivo,
  leerComponentes,
  leerCustodias,
  leerListas,
  listarActivos,
} from './activos.datos.ts';
import { type Activo, filaIndice, filaListado, filaMiniatura, vistaActivo } from './activos.vistas.ts';

/** The record of one asset. */
export type Detalle = Abierta<Activo>;

const idFoto = 'activos_detalles_imagen';

async function leerFicha(uno: Detalle): Promise<unknown> {
  const leidos = await leerActivo(uno.estado.codigo);
  if (!leidos) return undefined;
  const [valores = null] = leidos;
  uno.poner({ valores });
  const codigos = nombresCampos.flatMap((nombre) =>
    campoDe(nombre).lista && valores?.[nombre] ? [valores[nombre]] : [],
  );
  if (codigos.length) leerListas(codigos).then((nombres) => uno.poner({ nombres }));
  return valores;
}

/**
 * The fixed assets of the company: found by a text or by the code on their sticker, each with its record. With `editar`
 * the record can be changed.
 */
export function crearActivos(editar?: (uno: Detalle) => void) {
  /** The next search counts as a scan. */
  let auto = false;

  const detalle = crearVista<Activo>('activos_detalles', (uno) =>
    vistaActivo(uno.estado, {
      volver: () => activos.atras(),
      reintentar: () => activos.detalles(uno.estado.codigo),
      elegir: (pestana) => uno.poner({ pestana }),
      editar: editar && (() => editar(uno)),
    }),
  );

  const listado = new Listado<FilaActivo>({
    ids: {
      vista: 'activos_busqueda',
      buscador: 'activos_buscador',
      cuenta: 'activos_num',
      lista: 'activos_lista',
      indices: 'activos_indices',
    },
    titulo: 'Activos Fijos',
    marcador: 'Buscar activos...',
    acciones: {
      buscar: () => activos.buscar(),
      ...(hayLectorCamara && { escanear: () => activos.barras() }),
    },
    aspectos: [enListado(filaListado), enIndice(filaIndice), enMiniaturas(filaMiniatura)],
    claveAspecto: 'activos_render',
    recortada: !editar,
    nombre: ({ nombre }) => nombre,
    buscar: buscarActivos,
    listar: listarActivos,
    alTocar: ({ datos }) => activos.detalles(datos.codigo),
  });

  const activos = {
    vista: listado.vista,

    /** Opens the list, and searches for what the address asks for. */
    iniciar(): void {
      if (!sesion.tiene('activos_render')) sesion.escribir('activos_render', '3');
      verVista('activos_busqueda');
      alLeerEn('activos_busqueda', buscarCodigo);
      alLeerEn('activos_detalles', activos.leer);
      const buscado = parametro('query');
      if (!buscado) return;
      auto = true;
      listado.buscador.value = buscado;
      activos.buscar();
    },

    /** Leaves an asset for the next one: whoever takes stock goes from sticker to sticker. */
    leer(codigo: string): void {
      activos.atras();
      buscarCodigo(codigo);
    },

    /** Searches for the text of the search box. A code that was read opens the only asset that it finds. */
    async buscar(modo?: 'scan'): Promise<void> {
      const filas = await listado.buscar();
      if (!filas) return;
      const leido = auto || modo === 'scan';
      auto = false;
      const [unico, otro] = filas;
      if (leido && unico && !otro) activos.detalles(unico.codigo);
    },

    /** Reads the rows anew while the user looks at one of them. */
    releer: () => listado.releer(({ codigo }) => codigo),

    /** Reads a sticker with the camera. */
    async barras(): Promise<void> {
      const codigo = await leerConCamara('Fallo de escáner: ');
      if (codigo) buscarCodigo(codigo);
    },

    /** Shows the record of an asset, over the view in sight. */
    async detalles(codigo: string): Promise<void> {
      const foto = Promise.resolve('');
      const uno = detalle.abrir({ codigo, pestana: 0, leido: false, nombres: {}, foto });
      uno.poner({ foto: cargarRetrato(idFoto, direccionFotoActivo(codigo), leerFotoUnica) });
      await cargarDetalle(
        uno,
        leerFicha(uno),
        leerComponentes(codigo).then((componentes) => componentes && uno.poner({ componentes })),
        leerCustodias(codigo).then((custodias) => custodias && uno.poner({ custodias })),
      );
    },

    /** Leaves the record for the list. */
    atras(): void {
      detalle.cerrar();
      detenerRetrato(idFoto);
    },
  };

  function buscarCodigo(codigo: string): void {
    listado.buscador.value = codigo;
    activos.buscar('scan');
  }

  return activos;
}
