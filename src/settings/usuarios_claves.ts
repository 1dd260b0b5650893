import { html } from 'lit-html';
import { KeyRound } from 'lucide';
import { avisoResultado, confirmar } from '../shell/dialogs/dialogos.ts';
import { conAviso } from '../shell/escritura.ts';
import { icono } from '../shell/iconos.ts';
import { activos, usuarios } from '../shell/list/moduser.datos.ts';
import { moduser } from '../shell/list/moduser.ts';
import { enLinea } from '../shell/listas.ts';
import { avisarSinAcceso, puede } from '../shell/menu/accesos.ts';
import { operaciones, paginaUsuarios } from './paginausuarios.ts';
import { restablecerClave } from './usuarios.datos.ts';

/** Gives the user whose detail is open a new password, which the server tells. */
async function resetear(): Promise<void> {
  const { user } = moduser;
  if (!user) return;
  if (!puede('ADResCla')) return avisarSinAcceso();
  const nombre = enLinea(user.nombre, user.apellido);
  if (!(await confirmar(`¿Está seguro de resetear la clave del Usuario ${nombre}?`, 'OK'))) return;
  const mensaje = await conAviso(() => restablecerClave(user.codigo));
  if (mensaje) await avisoResultado('warning', mensaje);
}

paginaUsuarios({
  fuente: () => usuarios(activos),
  detalles_render: () =>
    operaciones(html`<button id="resetear" @click=${resetear}>${icono(KeyRound)}Resetear clave</button>`),
});
