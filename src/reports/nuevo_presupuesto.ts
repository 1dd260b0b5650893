import { html } from 'lit-html';
import {
  leerCatalogoPropio,
  opcionesCategoria,
  opcionesDestino,
  opcionesTipo,
} from '../expenses/catalogo.datos.ts';
import { leerUsuario } from '../expenses/detalle.ts';
import { leerImporte } from '../expenses/gastos.reglas.ts';
import { leerMonedas } from '../expenses/monedas.datos.ts';
import { cuidar, guardarNuevo, registrar } from '../expenses/nuevoregistro.ts';
import { posicionActual } from '../platform/posicion.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { conAviso, decir, intentar } from '../shell/escritura.ts';
import { diciendo } from '../shell/espera.ts';
import { irA } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { cargarLista } from '../shell/record/desplegable.ts';
import { exigir } from '../shell/record/formulario.ts';
import { type Paso, seguirCon } from '../shell/record/pasos.ts';
import { traer } from '../shell/traer.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { empezado, enlazarElegidos, sinLlenar } from './nuevo.ts';
import {
  type Acciones,
  type LineaEscrita,
  nombreEnLinea,
  type Presupuesto,
  valorLinea,
  vistaPresupuesto,
} from './presupuesto.vistas.ts';
import { type Linea, lineaNueva, tablaPresupuestos } from './registros.datos.ts';

type Form = Abierta<Presupuesto>;

const formulario = crearVista<Presupuesto>('modinv_detalles', (una) => vistaPresupuesto(una, acciones(una)));

const validate_infor = (una: Form): boolean => {
  const { fecha, desde, hasta, valor, comentario } = una.estado;
  return exigir(una, { fecha, desde, hasta, valor: !Number.isNaN(leerImporte(valor)), comentario });
};

/** Whether lines can be stored; those that can't are marked. */
const lineasCompletas = (una: Form, lineas: LineaEscrita[]): boolean =>
  exigir(
    una,
    Object.fromEntries(
      lineas.flatMap((linea) => [
        [nombreEnLinea(linea, 'tipo'), linea.tipo],
        [nombreEnLinea(linea, 'comentario'), linea.comentario],
        [nombreEnLinea(linea, 'valor'), linea.valor && !Number.isNaN(leerImporte(linea.valor))],
      ]),
    ),
  );

const primerTipo = (una: Form, categoria: string) =>
  opcionesTipo(una.estado.catalogo ?? [], categoria)[0]?.[0] ?? '';

const comoLinea = ({ id, ...linea }: LineaEscrita): Linea => ({ ...linea, valor: valorLinea(linea) });

/** Stores the lines one by one. One that the server refused can be changed, one that it may have can't. */
const guardarLineas =
  (una: Form): Paso =>
  async () => {
    const lineas = una.estado.lineas.map(comoLinea);
    for (let n = una.estado.lineasGuardadas; n < lineas.length; n++) {
      const fin = await conAviso(() => intentar(lineaNueva(una.estado.codigo, lineas[n] as Linea, n)));
      una.poner({ lineaDudosa: fin.fin === 'dudoso' });
      if (!(await decir(fin))) return false;
      una.poner({ lineasGuardadas: n + 1 });
    }
    return true;
  };

const acciones = (una: Form): Acciones => ({
  /** The lines and the expenses follow once the budget knows what it is for. */
  tabs(pestana) {
    una.poner({ pestana: 0 });
    if (pestana && validate_infor(una)) una.poner({ pestana });
  },

  /** Adds a line, when the last one is complete. */
  async table() {
    if (!(await conCatalogo(una))) return;
    const { lineas, catalogo = [] } = una.estado;
    if (!lineasCompletas(una, lineas.slice(-1))) return;
    const categoria = opcionesCategoria(catalogo)[0]?.[0] ?? '';
    const id = (lineas.at(-1)?.id ?? 0) + 1;
    const nueva = { id, categoria, tipo: primerTipo(una, categoria), comentario: '', valor: '' };
    una.poner({ lineas: [...lineas, nueva] });
    document.querySelector('#gastos_selec > :last-child')?.scrollIntoView({ block: 'end' });
  },

  categoria_gasto: (linea, categoria) =>
    acciones(una).escribirLinea(linea, { categoria, tipo: primerTipo(una, categoria) }),

  escribirLinea(linea, cambios) {
    const { lineas, faltas = [] } = una.estado;
    const escritos = Object.keys(cambios).map((nombre) => nombreEnLinea(linea, nombre));
    una.poner({
      lineas: lineas.map((otra) => (otra.id === linea.id ? { ...otra, ...cambios } : otra)),
      faltas: faltas.filter((falta) => !escritos.includes(falta)),
    });
  },

  async remove_fila({ id }) {
    if (await confirmar('¿Está seguro de que desea eliminar este registro?', 'OK', 'Cancelar'))
      una.poner({ lineas: una.estado.lineas.filter((otra) => otra.id !== id) });
    else await alerta('Cancelar');
  },

  /** Shows where the user is. */
  async verPosicion() {
    const lugar = await una.esperar(posicionActual(10_000));
    if (!lugar) return alerta('No se pudo saber dónde estás. Revisa que la ubicación esté encendida.');
    const mapa = await traer(() => import('../shell/map/modmapa.ts'));
    if (una.visible()) mapa?.modmapa.fn.geo_cords(lugar.lat, lugar.long, Date.now());
  },

  async grab_PR_INF() {
    if (!validate_infor(una)) return una.poner({ pestana: 0 });
    una.poner({ pestana: 1 });
    if (!lineasCompletas(una, una.estado.lineas)) return;
    una.poner({ pestana: 2 });
    if (!(await conCatalogo(una))) return;
    const { destino, fecha, desde, hasta, valor, comentario } = una.estado;
    const guardado = await guardarNuevo(
      una,
      registrar(una, tablaPresupuestos, () => ({
        destino,
        fecha,
        desde,
        hasta,
        valor: String(leerImporte(valor)),
        comentario,
        tipo: 'PR',
      })),
      guardarLineas(una),
      enlazarElegidos(una),
    );
    if (!guardado) return;
    const { codigo } = una.estado;
    iniciar();
    await seguirCon(`Se guardó el presupuesto ${codigo}.`, 'Crear otro presupuesto', {
      'Ver mis presupuestos': 'list_ruta_presu',
    });
  },
});

/** Whether it's known what can be chosen: a budget without a destination is one of a company that has none. */
async function conCatalogo(una: Form): Promise<boolean> {
  if (!una.estado.catalogo) await cargarCatalogo(una);
  return una.estado.catalogo !== undefined;
}

async function cargarCatalogo(una: Form): Promise<void> {
  const catalogo = await diciendo('Esperando los tipos de presupuesto y de gasto.', () =>
    una.esperar(leerCatalogoPropio(false)),
  );
  if (!catalogo) return;
  const [[primero] = ['']] = opcionesDestino(catalogo);
  const destino = una.estado.destino || primero;
  una.poner({ catalogo, destino });
  const pregunta = 'Registre Tipos de Presupuestos en KIV, para crear un nuevo presupuesto';
  if (!destino && (await confirmar(pregunta, 'OK', 'Cancelar'))) irA('inicio');
}

function iniciar(): void {
  const una = formulario.abrir({
    ...sinLlenar(),
    destino: '',
    moneda: '',
    monedas: [],
    valor: '',
    lineas: [],
    lineasGuardadas: 0,
    lineaDudosa: false,
  });
  cargarCatalogo(una);
  leerUsuario().then((usuario) => una.poner({ usuario }));
  cargarLista(una, 'moneda', { leer: leerMonedas, guardar: (monedas) => ({ monedas }) });
}

pantalla(html``, () => {
  iniciar();
  cuidar('presupuesto', formulario.actual, (estado) => Boolean(estado.valor) || empezado(estado));
});
