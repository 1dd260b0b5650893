import { haCambiado, seguirCambios } from '../shell/dialogs/campos.ts';
import { alerta, alertDismissed } from '../shell/dialogs/dialogos.ts';
import { conEspera, sinRepetir } from '../shell/espera.ts';
import { elemento, escribir, fragmento, mostrar, porId } from '../shell/fragmento.ts';
import { modcache } from '../shell/list/modcache.ts';
import { elegirPestana } from '../shell/record/detalle.ts';
import { subirFoto } from '../shell/record/fotos.datos.ts';
import { elegirFoto } from '../shell/record/fotos.ts';
import { type CampoDe, cadenaZonas, type NombreCampo, nombresCampos } from './cliente.campos.ts';
import { cliente, fotoLeida, lugarFoto } from './cliente.ts';
import { dibujarContactos, nuevocontacto } from './contactos.edicion.ts';
import { modcliente } from './modcliente.ts';
import { controles } from './modclienteedicion.campos.ts';
import { guardarCampos } from './modclienteedicion.datos.ts';
import { cambiarZona, cargarListas } from './modclienteedicion.listas.ts';
import {
  direccion,
  informacion,
  pestanasEdicion,
  vistaEdicion,
  vistaFoto,
} from './modclienteedicion.vistas.ts';

const vars = {
  /** Id of the view that the editor stands in for. */
  div: '',
  /** The new picture in base64, empty without one. */
  sqlimagen: '',
  /** Something was sent, whatever came of it: what the view below shows may be old. */
  enviado: false,
  /** Settles when the zones inside the last chosen one are there. */
  zonas: Promise.resolve(),
};

type Control = HTMLInputElement;
const controlDe = (nombre: NombreCampo) => porId<Control>(controles[nombre]?.id ?? '');

function crearVista(): void {
  document.body.append(
    elemento(
      vistaEdicion({
        volver: () => modclienteedicion.aux.atras(),
        guardar: () => modclienteedicion.fn.actualizar(),
        nuevoContacto: nuevocontacto,
        elegir: (pestana) => modclienteedicion.aux.tabs(pestana),
      }),
    ),
  );
}

/** The changed fields with their new values, as the server stores them. */
function cambios(): [NombreCampo, string][] {
  return nombresCampos.flatMap((nombre): [NombreCampo, string][] => {
    const campo = controlDe(nombre);
    return campo && haCambiado(campo) ? [[nombre, sinDescripcion(nombre, campo.value)]] : [];
  });
}

/** A place is shown with its name behind its code, but stored by the code alone. */
function sinDescripcion(nombre: NombreCampo, valor: string): string {
  const descripcion = cliente.descripciones[nombre as CampoDe<'lugar'>];
  return descripcion && valor.endsWith(` ${descripcion}`) ? valor.slice(0, -descripcion.length - 1) : valor;
}

function ponerFoto(foto: string): void {
  vars.sqlimagen = foto;
  dibujarFoto();
}

function dibujarFoto(): void {
  const caja = porId('ecliimg');
  caja?.classList.toggle('pendiente', vars.sqlimagen !== '');
  caja?.replaceChildren(
    fragmento(
      vistaFoto(cliente.imagen, vars.sqlimagen, {
        cambiar: modclienteedicion.fn.cambiarimagen,
        cancelar: modclienteedicion.fn.cancelarcambioimagen,
      }),
    ),
  );
}

/** Edits the customer that the detail shows: its fields, its picture and its contacts. */
export const modclienteedicion = {
  vars,

  fn: {
    iniciar({ div }: { div: string }): void {
      if (!porId('modclienteedicion')) crearVista();
      Object.assign(vars, { div, sqlimagen: '', enviado: false });
      mostrar('modclienteedicion', true);
      mostrar(div, false);
      escribir('eclientelabel', cliente.nombre);
      for (const [id, vista] of [
        ['ecliinformacion', informacion(cliente)],
        ['eclidireccion', direccion(cliente)],
      ] as const) {
        const pagina = porId(id) as HTMLElement;
        pagina.replaceChildren(fragmento(vista));
        seguirCambios(pagina);
      }
      for (const zona of cadenaZonas)
        controlDe(zona)?.addEventListener('change', () => {
          vars.zonas = cambiarZona(zona, cliente);
        });
      cargarListas(cliente);
      dibujarFoto();
      fotoLeida.then(dibujarFoto);
      dibujarContactos();
      modclienteedicion.aux.tabs(0);
    },

    /** Stores what was changed. The editor closes only when the server has all of it. */
    actualizar: sinRepetir(async () => {
      // Until then the form may hold a state of the country before.
      await conEspera(() => vars.zonas);
      const { codigo, imagen } = cliente;
      const valores = cambios();
      if (!valores.length && !vars.sqlimagen) {
        await alerta('Nada que actualizar.');
        return alertDismissed();
      }
      vars.enviado = true;
      const guardados = await conEspera(() =>
        Promise.all([
          !valores.length || guardarCampos(codigo, valores),
          !vars.sqlimagen || subirFoto(lugarFoto(codigo), 5000, vars.sqlimagen, imagen !== ''),
        ]),
      );
      if (guardados.includes(false)) return;
      if (vars.sqlimagen) modcache.olvidar(codigo, 'C');
      mostrar('modclienteedicion', false);
      // The list is refreshed under the record, which no other customer that it finds may replace.
      modcliente.vars.auto = false;
      modcliente.fn.buscar();
      modcliente.fn.detalles(codigo);
    }),

    async cambiarimagen(): Promise<void> {
      const foto = await elegirFoto();
      if (foto) ponerFoto(foto);
    },

    cancelarcambioimagen: () => ponerFoto(''),
  },

  aux: {
    tabs(pestana: number): void {
      elegirPestana(pestanasEdicion, pestana);
      mostrar('iconpestanaedi3', pestana === 2);
      mostrar('iconpestanaedi', pestana !== 2);
    },

    /** Leaves the editor; what wasn't stored is dropped. */
    atras(): void {
      mostrar('modclienteedicion', false);
      if (vars.enviado) modcliente.fn.detalles(cliente.codigo);
      else mostrar(vars.div, true);
    },
  },
};
