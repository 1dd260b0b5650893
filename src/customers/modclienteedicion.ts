import { alerta } from '../shell/dialogs/dialogos.ts';
import { modcache } from '../shell/list/modcache.ts';
import { cambioFoto, fotoPorEnviar, sinFotoNueva } from '../shell/record/edicion.reglas.ts';
import { crearEdicion, enviarFotoEditada, enviarValores } from '../shell/record/edicion.ts';
import { subirFoto } from '../shell/record/fotos.datos.ts';
import { archivoAjustado, elegirFoto, fotoInterrumpida } from '../shell/record/fotos.ts';
import { verUltima } from '../shell/record/pasos.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { campos } from './cliente.campos.ts';
import { lugarFoto } from './cliente.datos.ts';
import type { Detalle, Lista } from './cliente.ts';
import { contactosCliente } from './contactos.datos.ts';
import { abrirContacto } from './contactos.edicion.ts';
import { type Campo, cadenaZonas, explicar } from './fichas.ts';
import { controles, type Editable, editables } from './modclienteedicion.campos.ts';
import { guardarCampos } from './modclienteedicion.datos.ts';
import {
  cambios,
  claveLista,
  dentroDe,
  escribir,
  formularioDe,
  sinGuardar,
  zonaDesconocida,
} from './modclienteedicion.reglas.ts';
import { type Edicion, vistaEdicion } from './modclienteedicion.vistas.ts';

type Editor = Abierta<Edicion>;

const editor = crearVista<Edicion>('modclienteedicion', (uno) =>
  vistaEdicion(uno.estado, {
    volver: () => edicion.salir(uno),
    guardar: () => actualizar(uno),
    elegir: (pestana) => uno.poner({ pestana }),
    escribir(nombre, valor) {
      uno.poner({ escrito: escribir(uno.estado, nombre, valor) });
      if (cadenaZonas.includes(nombre as 'pais')) leerZonas(uno);
    },
    cambiarImagen: () => cambiarimagen(uno),
    cancelarImagen: () => uno.poner({ nueva: '' }),
    abrirContacto: (contacto) =>
      abrirContacto(
        uno.estado.codigo,
        () => {
          uno.poner({ enviado: true });
          contactos(uno).then(() => contacto ?? verUltima());
        },
        contacto,
      ),
  }),
);

/** Reads what a list offers in the place that the form is in by now. */
async function leerLista(uno: Editor, nombre: Editable): Promise<void> {
  const clave = claveLista(uno.estado, nombre);
  const { codigos }: Campo = campos[nombre];
  if (uno.estado.listas[clave] || !codigos || controles[nombre].forma !== 'lista') return;
  const lugar = dentroDe(uno.estado, nombre);
  const leida = lugar.includes('') ? [] : await codigos(lugar).opciones();
  if (leida) uno.poner({ listas: { ...uno.estado.listas, [clave]: leida } });
}

/** What a zone offers depends on the choice above it, which may only be known once its own list has come. */
async function leerZonas(uno: Editor): Promise<void> {
  for (const zona of cadenaZonas) await leerLista(uno, zona);
}

async function contactos(uno: Editor): Promise<void> {
  const leidos = await contactosCliente(uno.estado.codigo);
  if (leidos) uno.poner({ contactos: leidos });
}

async function guardarValores(uno: Editor): Promise<boolean> {
  const valores = cambios(uno.estado);
  if (!Object.keys(valores).length) return true;
  return enviarValores(uno, valores, () => guardarCampos(uno.estado.codigo, valores));
}

const guardarFoto = (uno: Editor): Promise<boolean> =>
  enviarFotoEditada(uno, async (foto) => {
    const { codigo, imagen } = uno.estado;
    const hecho = await subirFoto(lugarFoto(codigo), 5000, foto, imagen !== '');
    if (hecho) modcache.olvidar(codigo, 'C');
    return hecho;
  });

const listasQueFaltan = {
  pais: 'los países',
  estado: 'los estados del país elegido',
  ciudad: 'las ciudades del estado elegido',
  sector: 'los sectores de la ciudad elegida',
};

/** Stores what was changed, each step for itself. The editor closes only when the server has all of it. */
async function actualizar(uno: Editor): Promise<void> {
  if (zonaDesconocida(uno.estado)) await uno.esperar(leerZonas(uno));
  const falta = zonaDesconocida(uno.estado);
  if (falta)
    return alerta(`No se pudieron leer ${listasQueFaltan[falta]}. Intenta guardar de nuevo en un momento.`);
  if (!Object.keys(cambios(uno.estado)).length && !fotoPorEnviar(uno.estado))
    return alerta('Nada que actualizar.');
  const pasos = () => Promise.all([guardarValores(uno), fotoPorEnviar(uno.estado) ? guardarFoto(uno) : true]);
  if (await uno.guardar(async () => !(await pasos()).includes(false))) edicion.cerrar(uno);
}

/** What its user finds again when the device has ended the app. */
const formulario = ({ codigo, ficha }: Edicion) => ({
  registro: referenciaDe(codigo),
  titulo: `Cliente ${ficha.nombre}`,
});

async function cambiarimagen(uno: Editor): Promise<void> {
  const nueva = await elegirFoto({ para: formulario(uno.estado), ...archivoAjustado });
  if (nueva) uno.poner({ nueva });
}

const edicion = crearEdicion(editor, {
  nombre: 'cliente',
  formulario,
  cambios(estado) {
    const escrito = sinGuardar(estado);
    return { ...(Object.keys(escrito).length && { escrito }), ...cambioFoto(estado) };
  },
  refrescar({ codigo }) {
    lista.fn.releer();
    lista.fn.detalles(codigo);
  },
  async alAbrir(uno) {
    // Where he was moved to before an interruption there is something else to choose from.
    if (Object.keys(uno.estado.escrito).length) leerZonas(uno);
    const nueva = await fotoInterrumpida({ para: formulario(uno.estado) });
    if (nueva) uno.poner({ nueva });
  },
});

let lista: Lista;

/** Edits a customer from its open record: its fields, its picture and its contacts. */
export const modclienteedicion = {
  iniciar({ estado: { codigo, ficha, contactos: leidos, foto } }: Detalle, desde: Lista): void {
    if (!ficha) return;
    lista = desde;
    const uno = edicion.abrir({
      ...formularioDe(ficha),
      codigo,
      ficha,
      textos: {},
      ...sinFotoNueva,
      imagen: '',
      contactos: leidos,
      pestana: 0,
    });
    for (const nombre of editables) leerLista(uno, nombre);
    explicar(uno, campos, ficha);
    // A picture that was stored since is newer.
    foto.then((imagen) => uno.estado.imagen || uno.poner({ imagen }));
    if (!leidos) contactos(uno);
  },
};
