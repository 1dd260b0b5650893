import { html } from 'lit-html';
import { verProducto } from '../products/verproducto.ts';
import { borrador } from '../shell/borrador.ts';
import { alerta, confirmar, dejarCambios } from '../shell/dialogs/dialogos.ts';
import { modmensajes } from '../shell/dialogs/modmensajes.ts';
import { acabaPronto, conEspera } from '../shell/espera.ts';
import { porId } from '../shell/fragmento.ts';
import { contarEn } from '../shell/lector.ts';
import { enListado, Listado, ordenarPorNombre } from '../shell/list/listado.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { pantalla } from '../shell/pantalla.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { avisarSinContar } from './lecturas.ts';
import { add_observ, leidos, teclear, windows_info } from './modconteo.control.ts';
import {
  buscarConteos,
  CF_EnvioProductoDoc,
  CF_ListarDocs,
  type Conteo,
  sinConteos,
} from './modconteo.datos.ts';
import { esMismo, guardarConteo, leerGuardados } from './modconteo.guardados.datos.ts';
import { contarGuardados, entradaGuardados } from './modconteo.guardados.ts';
import { codigoBodega, sinContar } from './modconteo.reglas.ts';
import { type Abierto, filaConteo, vistaConteo } from './modconteo.vistas.ts';

const lista = new Listado<Conteo>({
  ids: {
    vista: 'modconteobusq',
    buscador: 'modconteo_bus',
    cuenta: 'modconteo_num',
    lista: 'modconteo_conteos',
    indices: 'modconteo_indices',
  },
  titulo: 'Conteo físico',
  marcador: 'Buscar ...',
  aspectos: [enListado(filaConteo)],
  filtro: entradaGuardados,
  acciones: { buscar, listar: listado },
  alTocar: ({ datos }) => detalles(datos),
});

/** Lists the user's counts. */
async function listado(): Promise<void> {
  lista.buscador.value = '';
  let leidos: Awaited<ReturnType<typeof CF_ListarDocs>>;
  const filas = await lista.cargar(async () => {
    leidos = await CF_ListarDocs();
    return leidos === sinConteos ? [] : leidos;
  });
  if (filas && leidos === sinConteos) lista.mensaje(sinConteos);
  await contarGuardados();
}

async function buscar(): Promise<void> {
  const texto = lista.textoBuscado();
  if (texto === undefined) return;
  lista.vaciar();
  await lista.cargar(async () => {
    const conteos = await buscarConteos(texto);
    return conteos && ordenarPorNombre(conteos, codigoBodega);
  });
}

const detalle = crearVista<Abierto>('modconteodetal', (una) =>
  vistaConteo(una.estado, {
    atras,
    reintentar: () => cargar(una),
    tabs: (pestana) => tabs(una, pestana),
    windows_info: (lugar) => windows_info(una, lugar),
    teclear: (lugar) => teclear(una, lugar),
    add_observ: (lugar) => add_observ(una, lugar),
    producto_detalle: (codigo) => verProducto(codigo, 'modconteodetal'),
  }),
);

async function detalles(conteo: Conteo): Promise<void> {
  if (!conteo.conteo) return alerta('Este conteo no está iniciado para tu usuario.');
  const guardados = leerGuardados().catch(() => []);
  // A device that doesn't tell keeps nobody from counting.
  const terminados = (await conEspera(() => acabaPronto(guardados))) ? await guardados : [];
  const hecho = terminados.find(({ conteo: otro }) => esMismo(otro, conteo));
  if (hecho) {
    const pregunta = `Ya terminaste este conteo el ${hecho.momento}. Está en «Conteos sin enviar». ¿Contar todo otra vez?`;
    if (!(await confirmar(pregunta, 'Contar'))) return;
  }
  await cargar(detalle.abrir({ conteo, porContar: [], leido: false, pestana: 0, cambiado: false }));
}

async function cargar(una: Abierta<Abierto>): Promise<void> {
  const filas = await una.esperar(CF_EnvioProductoDoc(una.estado.conteo));
  una.poner({ leido: true, ...(filas && { productos: filas.map((fila) => ({ ...fila, obs: '' })) }) });
}

/** Keeps the open count on the device. False after the user has been told that it can't be. */
async function guardar(una: Abierta<Abierto>): Promise<boolean> {
  const { conteo, productos = [] } = una.estado;
  try {
    await guardarConteo(conteo, productos);
    una.poner({ cambiado: false });
    return true;
  } catch (error) {
    reportError(error);
    await alerta(
      'No se pudo guardar el conteo en este dispositivo. Si está lleno, borra fotos o videos. Deja el conteo abierto e inténtalo de nuevo.',
    );
    return false;
  }
}

/** The second button ends the count, if nothing is missing. */
async function tabs(una: Abierta<Abierto>, pestana: number): Promise<void> {
  una.poner({ pestana });
  const { productos } = una.estado;
  if (pestana === 0 || !productos?.length) return;
  const falta = productos.findIndex(sinContar);
  if (falta >= 0) {
    await alerta(`¡Al producto ${productos[falta]?.nombre} no se ha ingresado el conteo!`, 'OK', 'warning');
    porId('modconteo_productos')?.children[falta]?.scrollIntoView({ block: 'center' });
  } else if (await una.guardar(() => guardar(una)))
    await alerta(
      'El conteo está terminado y guardado en este dispositivo. No se envió al servidor, que todavía no recibe conteos.',
      'OK',
      'info',
    );
}

/** What was counted is lost only when the user says so. */
async function puedePerderse(): Promise<boolean> {
  const una = detalle.actual()?.estado;
  return !(una?.cambiado || una?.porContar.length) || dejarCambios();
}

/** What was counted outlives the app and the session that it was counted in. */
const enCurso = borrador<Abierto>('conteo', 'id_emp_kiv', 'id_suc_kiv').mantener(detalle);

const dejar = async (): Promise<boolean> => (await puedePerderse()) && enCurso.soltar();

async function atras(): Promise<void> {
  if (await dejar()) listado();
}

async function seguir(): Promise<void> {
  const conteo = await enCurso.retomar();
  if (!conteo || detalle.actual()) return;
  modmensajes.fn.mensaje('Sigue donde te quedaste', 'var(--bien)', 4000);
  // One that an older version kept has no codes.
  const una = detalle.abrir(Object.assign({ porContar: [] }, conteo));
  if (!conteo.productos) await cargar(una);
  // The next codes are for the same product, as are those that still wait.
  else if (conteo.abierto !== undefined) await windows_info(una, conteo.abierto);
}

pantalla(html`${lista.vista}`, () => {
  alSalir(dejar);
  contarEn('modconteocontrol', leidos.leer, leidos.seguir);
  // Which product it belongs to is only known there.
  const sinProducto = 'Abre primero el producto y vuelve a leer el código.';
  for (const una of ['modconteodetal', 'modinv_detalles'])
    contarEn(
      una,
      (codigo) => avisarSinContar([sinProducto, codigo]),
      () => {},
    );
  listado();
  seguir();
});
