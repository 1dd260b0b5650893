import { conBorrador } from '../shell/borrador.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { type Cambiable, guardarEdicion, leerEdicion } from './casos.datos.ts';
import { type Edicion, vistaEdicion } from './casos.edicion.vistas.ts';

const editor = crearVista<Edicion>('editar', (una) =>
  vistaEdicion(una, { volver: () => editor.cerrar(), guardar: () => guardaredicion(una) }),
);

const recuperar = conBorrador<Cambiable>('edicion-caso');

/** Lets the manager of a ticket change it, over the view that shows it. */
export async function editarcaso<E>(caso: string, de: Abierta<E>, alGuardar: () => void): Promise<void> {
  const leida = await de.esperar(leerEdicion(caso));
  if (!leida || !de.visible()) return;
  const { guardado } = leida;
  const una = editor.abrir({ ...leida, ...guardado, caso, alGuardar });
  recuperar({
    registro: caso,
    titulo: `Cambios del ticket ${caso}`,
    leer() {
      const { area, usuario, prioridad, enfoque } = una.estado;
      const igual =
        area === guardado.area &&
        usuario === guardado.usuario &&
        prioridad === guardado.prioridad &&
        enfoque === guardado.enfoque;
      return una === editor.actual() && !igual ? { area, usuario, prioridad, enfoque } : undefined;
    },
    poner: (elegido) => una.poner(elegido),
  });
}

async function guardaredicion(una: Abierta<Edicion>): Promise<void> {
  const { caso, area, usuario, prioridad, enfoque, guardado, usuarioDudoso, alGuardar } = una.estado;
  // Whoever left the name alone didn't choose among those who share it.
  const elegido = usuarioDudoso && usuario === guardado.usuario ? undefined : usuario;
  const cambio = { area, usuario: elegido, prioridad, enfoque };
  if (!(await una.guardar(() => guardarEdicion(caso, cambio)))) return;
  // Left open behind the ticket, it would be kept as unfinished.
  editor.cerrar();
  alGuardar();
}
