import { dejarCambios } from '../shell/dialogs/dialogos.ts';
import { cambiosDe, sinEnviar } from '../shell/record/edicion.reglas.ts';
import { crearEdicion, enviarValores } from '../shell/record/edicion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { guardarEdicion, leerEdicion } from './casos.datos.ts';
import { type Edicion, vistaEdicion } from './casos.edicion.vistas.ts';

const editor = crearVista<Edicion>('editar', (una) =>
  vistaEdicion(una, { volver: () => edicion.salir(una), guardar: () => guardaredicion(una) }),
);

const edicion = crearEdicion(editor, {
  nombre: 'edicion-caso',
  formulario: ({ caso }) => ({ registro: caso, titulo: `Cambios del ticket ${caso}` }),
  cambios: cambiosDe,
  pregunta: () => dejarCambios(),
  refrescar: ({ alCambiar }) => alCambiar(),
});

/** Lets the manager of a ticket change it, over the view that shows it. */
export async function editarcaso<E>(caso: string, de: Abierta<E>, alCambiar: () => void): Promise<void> {
  const leida = await de.esperar(leerEdicion(caso));
  if (leida && de.visible()) edicion.abrir({ ...leida, ...leida.guardado, ...sinEnviar, caso, alCambiar });
}

async function guardaredicion(una: Abierta<Edicion>): Promise<void> {
  const { caso, area, usuario, prioridad, enfoque, guardado, usuarioDudoso } = una.estado;
  const valores = { area, usuario, prioridad, enfoque };
  // Whoever left the name alone didn't choose among those who share it.
  const elegido = usuarioDudoso && usuario === guardado.usuario ? undefined : usuario;
  const guardar = () => guardarEdicion(caso, { ...valores, usuario: elegido });
  if (await una.guardar(() => enviarValores(una, valores, guardar))) edicion.cerrar(una);
}
