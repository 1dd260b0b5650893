import { type Abierta, crearVista } from '../shell/vista.ts';
import { guardarEdicion, leerEdicion } from './casos.datos.ts';
import { type Edicion, vistaEdicion } from './casos.edicion.vistas.ts';

const editor = crearVista<Edicion>('editar', (una) =>
  vistaEdicion(una, { volver: () => editor.cerrar(), guardar: () => guardaredicion(una) }),
);

/** Lets the manager of a ticket change it, over the view that shows it. */
export async function editarcaso<E>(caso: string, de: Abierta<E>, alGuardar: () => void): Promise<void> {
  const leida = await de.esperar(leerEdicion(caso));
  if (leida && de.visible()) editor.abrir({ ...leida, ...leida.guardado, caso, alGuardar });
}

async function guardaredicion(una: Abierta<Edicion>): Promise<void> {
  const { caso, area, usuario, prioridad, enfoque, guardado, usuarioDudoso, alGuardar } = una.estado;
  // Whoever left the name alone didn't choose among those who share it.
  const elegido = usuarioDudoso && usuario === guardado.usuario ? undefined : usuario;
  const cambio = { area, usuario: elegido, prioridad, enfoque };
  if (await una.guardar(() => guardarEdicion(caso, cambio))) alGuardar();
}
