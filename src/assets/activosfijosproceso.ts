import { html } from 'lit-html';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { modmensajes } from '../shell/dialogs/modmensajes.ts';
import { alLeerEn, leerConCamara } from '../shell/lector.ts';
import { modcache } from '../shell/list/modcache.ts';
import { pantalla } from '../shell/pantalla.ts';
import type { OpcionesDatos } from '../shell/peticiones.ts';
import {
  cambioFoto,
  cambiosDe,
  fotoPorEnviar,
  sinEnviar,
  sinFotoNueva,
} from '../shell/record/edicion.reglas.ts';
import { crearEdicion, enviarFotoEditada, enviarValores } from '../shell/record/edicion.ts';
import { archivoAjustado, elegirFoto, fotoInterrumpida } from '../shell/record/fotos.ts';
import { guardarEnOrden, verUltima } from '../shell/record/pasos.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import {
  cambiarActivo,
  leerComponentes,
  leerCustodias,
  leerListas,
  subirFotoActivo,
} from './activos.datos.ts';
import { comp_nuevo, resp_nuevo } from './agregar.ts';
import { type Edicion, vistaEdicion } from './edicion.vistas.ts';
import { crearActivos, type Detalle } from './modactivos.ts';

type Editor = Abierta<Edicion>;

const activos_edit = crearActivos(editar);

const editor = crearVista<Edicion>('activos_edicion', (uno) =>
  vistaEdicion(uno.estado, {
    volver: () => edicion.salir(uno),
    elegir: (pestana) => uno.poner({ pestana }),
    escribir: (nombre, valor) =>
      uno.poner({ [nombre]: valor, escaneado: uno.estado.escaneado && nombre !== 'barras' }),
    guardar: () => actualizar(uno),
    nuevaFoto: () => nueva_foto(uno),
    cancelarFoto: () => uno.poner({ nueva: '' }),
    escanear: () => bar_code(uno),
    cargarListas: () => cargarListas(uno),
    agregarComponente: () => agregar(uno, comp_nuevo, 'componentes'),
    agregarCustodia: () => agregar(uno, resp_nuevo, 'custodias'),
    reintentar() {
      releer(uno, 'componentes');
      releer(uno, 'custodias');
    },
  }),
);

/** What its user finds again when the device has ended the app. */
const formulario = ({ codigo, guardado }: Edicion) => ({
  registro: referenciaDe(codigo),
  titulo: `Activo ${guardado.nombre || codigo}`,
});

const edicion = crearEdicion(editor, {
  nombre: 'activo',
  formulario,
  cambios: (estado) => ({ ...cambiosDe(estado), ...cambioFoto(estado) }),
  refrescar({ codigo }) {
    activos_edit.releer();
    activos_edit.detalles(codigo);
  },
  async alAbrir(uno) {
    const nueva = await fotoInterrumpida({ para: formulario(uno.estado) });
    if (nueva) uno.poner({ nueva });
  },
});

/** Opens the form for the asset on show. It keeps its own code, whatever the record below shows later. */
async function editar({ estado }: Detalle): Promise<void> {
  const { codigo, valores, nombres, componentes, custodias, foto } = estado;
  if (!valores) return;
  const uno = edicion.abrir({
    ...valores,
    ...sinFotoNueva,
    codigo,
    guardado: valores,
    nombres,
    imagen: '',
    componentes,
    custodias,
    leido: componentes !== undefined && custodias !== undefined,
    pestana: 0,
    escaneado: false,
    ...sinEnviar,
  });
  if (!uno.estado.leido) leerFaltantes(uno);
  // A picture that was stored since is newer.
  foto.then((imagen) => uno.estado.imagen || uno.poner({ imagen }));
  await cargarListas(uno);
}

async function cargarListas(uno: Editor): Promise<void> {
  const leidas = await uno.esperar(leerListas());
  uno.poner({ listas: { ...uno.estado.listas, ...leidas } });
}

const lecturas = { componentes: leerComponentes, custodias: leerCustodias };

/** Reads a list again. One that may lack a record by now isn't kept: its user would add that record twice. */
async function releer(uno: Editor, lista: keyof typeof lecturas, opciones?: OpcionesDatos): Promise<void> {
  const leida: Promise<unknown> = lecturas[lista](uno.estado.codigo, opciones);
  uno.poner({ [lista]: await uno.esperar(leida) });
}

/** Reads what the record below hadn't yet when the form was opened over it. */
async function leerFaltantes(uno: Editor): Promise<void> {
  const { codigo, componentes, custodias } = uno.estado;
  const leidas = await Promise.all([
    componentes ?? leerComponentes(codigo, { callada: true }),
    custodias ?? leerCustodias(codigo, { callada: true }),
  ]);
  uno.poner({ componentes: leidas[0], custodias: leidas[1], leido: true });
}

function agregar(uno: Editor, abrir: typeof comp_nuevo, lista: keyof typeof lecturas): void {
  abrir(uno.estado.codigo, (hecho) => {
    uno.poner({ enviado: true });
    // Whoever got no answer looks here whether the server has it, and knows already what went wrong.
    releer(uno, lista, { callada: !hecho }).then(verUltima);
  });
}

/** The save that is on its way, and whether it led back to the record. */
let guardando: Promise<boolean> | undefined;

/** Stores what was changed. The form closes only when the server has the values and the photo. */
async function actualizar(uno: Editor): Promise<void> {
  const { codigo } = uno.estado;
  const cambios = cambiosDe(uno.estado);
  const guardarValores = () => enviarValores(uno, cambios, () => cambiarActivo(codigo, cambios));
  const pasos = [
    ...(Object.keys(cambios).length ? [guardarValores] : []),
    ...(fotoPorEnviar(uno.estado) ? [() => cambiarimagen(uno)] : []),
  ];
  if (!pasos.length) return alerta('Nada que actualizar');
  if (guardando) return;
  guardando = guardarEnOrden(uno, ...pasos).finally(() => {
    guardando = undefined;
  });
  if (await guardando) edicion.cerrar(uno);
}

const cambiarimagen = (uno: Editor): Promise<boolean> =>
  enviarFotoEditada(uno, async (foto) => {
    const { codigo } = uno.estado;
    const hecho = await subirFotoActivo(codigo, foto);
    if (hecho) modcache.olvidar(codigo, 'ACTV');
    return hecho;
  });

async function nueva_foto(uno: Editor): Promise<void> {
  const nueva = await elegirFoto({ para: formulario(uno.estado), ...archivoAjustado });
  if (nueva) uno.poner({ nueva, pestana: 0 });
}

/** Takes another barcode: the one that a reader has told, or one that the camera reads. */
async function bar_code(uno: Editor, leido?: string): Promise<void> {
  if (!(await confirmar('¿Desea reemplazar el código de barras?'))) return;
  const barras = leido ?? (await leerConCamara('Fallo de escáner: '));
  if (barras) uno.poner({ barras, escaneado: true, pestana: 0 });
}

/** Whoever reads a code while an asset is being stored has gone on to the next one. */
async function leerSiguiente(guardado: Promise<boolean>, codigo: string): Promise<void> {
  if (await guardado) activos_edit.leer(codigo);
  else modmensajes.fn.mensaje('El código leído no se tomó: este activo no se guardó.', 'var(--mal)', 5000);
}

pantalla(html`${activos_edit.vista}`, () => {
  activos_edit.iniciar();
  alLeerEn('activos_edicion', (codigo) => {
    const uno = editor.actual();
    if (guardando) leerSiguiente(guardando, codigo);
    else if (uno) bar_code(uno, codigo);
  });
});
