import { alerta } from '../shell/dialogs/dialogos.ts';
import { mostrar } from '../shell/fragmento.ts';
import { modcache } from '../shell/list/modcache.ts';
import { elegirPestana } from '../shell/record/detalle.ts';
import { subirFoto } from '../shell/record/fotos.datos.ts';
import { elegirFoto } from '../shell/record/fotos.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { type CampoDe, cadenaZonas, type NombreCampo } from './cliente.campos.ts';
import type { Cliente } from './cliente.datos.ts';
import { detalle, leerContactos, lugarFoto } from './cliente.ts';
import { abrirContacto } from './contactos.edicion.ts';
import { modcliente } from './modcliente.ts';
import { type CampoLista, controles } from './modclienteedicion.campos.ts';
import { guardarCampos, opciones } from './modclienteedicion.datos.ts';
import {
  cambios,
  claveLista,
  editables,
  escribir,
  formularioDe,
  padresDe,
} from './modclienteedicion.reglas.ts';
import { type Edicion, pestanasEdicion, vistaEdicion } from './modclienteedicion.vistas.ts';

type Editor = Abierta<Edicion>;

const editor = crearVista<Edicion>('modclienteedicion', (uno) =>
  vistaEdicion(uno.estado, {
    volver: () => modclienteedicion.aux.atras(),
    guardar: () => guardar(uno),
    elegir: (pestana) => modclienteedicion.aux.tabs(pestana),
    escribir(nombre, valor) {
      uno.poner(escribir(uno.estado, nombre, valor));
      if (cadenaZonas.includes(nombre as 'pais')) uno.poner({ zonas: leerZonas(uno) });
    },
    cambiarImagen: modclienteedicion.fn.cambiarimagen,
    cancelarImagen: modclienteedicion.fn.cancelarcambioimagen,
    abrirContacto: (contacto) =>
      abrirContacto(uno.estado.cliente.codigo, () => releerContactos(uno), contacto),
  }),
);

const vars = {
  /** Id of the view that the editor stands in for. */
  div: '',
  /** The new picture in base64, empty without one. */
  get sqlimagen(): string {
    return editor.actual()?.estado.nueva ?? '';
  },
  set sqlimagen(nueva: string) {
    editor.actual()?.poner({ nueva });
  },
};

async function leerLista(uno: Editor, nombre: CampoLista): Promise<void> {
  const clave = claveLista(uno.estado, nombre);
  if (uno.estado.listas[clave]) return;
  const leidas = await opciones(nombre, padresDe(uno.estado, nombre));
  if (leidas) uno.poner({ listas: { ...uno.estado.listas, [clave]: leidas } });
}

/** What a zone offers depends on the choice above it, which may only now be known. */
async function leerZonas(uno: Editor): Promise<void> {
  for (const zona of cadenaZonas) await leerLista(uno, zona);
}

const esLista = (nombre: NombreCampo): nombre is CampoLista => controles[nombre]?.forma === 'lista';

async function releerContactos(uno: Editor): Promise<void> {
  const ficha = detalle.actual();
  if (!ficha || ficha.estado.codigo !== uno.estado.cliente.codigo) return;
  await leerContactos(ficha);
  uno.poner({ contactos: ficha.estado.contactos });
}

/** A place is shown with its name behind its code, but stored by the code alone. */
function sinDescripcion({ descripciones }: Cliente, nombre: NombreCampo, valor: string): string {
  const descripcion = descripciones[nombre as CampoDe<'lugar'>];
  return descripcion && valor.endsWith(` ${descripcion}`) ? valor.slice(0, -descripcion.length - 1) : valor;
}

async function guardarValores(uno: Editor): Promise<boolean> {
  const { cliente, guardado } = uno.estado;
  const valores = cambios(uno.estado);
  if (!valores.length) return true;
  const hecho = await guardarCampos(
    cliente.codigo,
    valores.map(([nombre, valor]) => [nombre, sinDescripcion(cliente, nombre, valor)]),
  );
  if (hecho) uno.poner({ guardado: { ...guardado, ...Object.fromEntries(valores) } });
  return hecho;
}

async function guardarFoto(uno: Editor): Promise<boolean> {
  const { cliente, nueva, imagen } = uno.estado;
  if (!nueva) return true;
  const hecho = await subirFoto(lugarFoto(cliente.codigo), 5000, nueva, imagen !== '');
  if (hecho) {
    uno.poner({ imagen: nueva, nueva: '' });
    modcache.olvidar(cliente.codigo, 'C');
  }
  return hecho;
}

/** Stores what was changed, each step for itself. The editor closes only when the server has all of it. */
async function guardar(uno: Editor): Promise<void> {
  // Until then the form may hold a state of the country before.
  await uno.esperar(uno.estado.zonas);
  if (!cambios(uno.estado).length && !uno.estado.nueva) return alerta('Nada que actualizar.');
  uno.poner({ enviado: true });
  const pasos = () => Promise.all([guardarValores(uno), guardarFoto(uno)]);
  if (!(await uno.guardar(async () => !(await pasos()).includes(false)))) return;
  editor.cerrar();
  // The list is refreshed under the record, which no other customer that it finds may replace.
  modcliente.vars.auto = false;
  modcliente.fn.buscar();
  modcliente.fn.detalles(uno.estado.cliente.codigo);
}

/** Edits the customer that the detail shows: its fields, its picture and its contacts. */
export const modclienteedicion = {
  vars,

  fn: {
    iniciar({ div }: { div: string }): void {
      const ficha = detalle.actual();
      if (!ficha) return;
      vars.div = div;
      const cliente = { ...ficha.estado };
      const { imagen, contactos, fotoLeida } = cliente;
      const uno = editor.abrir({
        ...formularioDe(cliente),
        cliente,
        imagen,
        contactos,
        nueva: '',
        enviado: false,
        zonas: Promise.resolve(),
      });
      for (const nombre of editables.filter(esLista)) leerLista(uno, nombre);
      fotoLeida.then(() => uno.poner({ imagen: ficha.estado.imagen }));
      if (!contactos) releerContactos(uno);
      modclienteedicion.aux.tabs(0);
    },

    actualizar(): void {
      const uno = editor.actual();
      if (uno) guardar(uno);
    },

    async cambiarimagen(): Promise<void> {
      const uno = editor.actual();
      const nueva = await elegirFoto();
      if (nueva) uno?.poner({ nueva });
    },

    cancelarcambioimagen(): void {
      vars.sqlimagen = '';
    },
  },

  aux: {
    tabs(pestana: number): void {
      elegirPestana(pestanasEdicion, pestana);
      mostrar('iconpestanaedi3', pestana === 2);
      mostrar('iconpestanaedi', pestana !== 2);
    },

    /** Leaves the editor; what wasn't stored is dropped. */
    atras(): void {
      const { enviado, cliente } = editor.actual()?.estado ?? {};
      editor.cerrar();
      if (enviado && cliente) modcliente.fn.detalles(cliente.codigo);
    },
  },
};
