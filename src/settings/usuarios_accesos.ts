import { html, nothing } from 'lit-html';
import { X } from 'lucide';
import { conEspera } from '../shell/espera.ts';
import { porId } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { type Usuario, usuarios } from '../shell/list/moduser.datos.ts';
import { moduser } from '../shell/list/moduser.ts';
import { avisarSinAcceso, puede } from '../shell/menu/accesos.ts';
import { campo } from '../shell/record/formulario.ts';
import { sentencia } from '../shell/sentencia.ts';
import { operaciones, paginaUsuarios } from './paginausuarios.ts';
import { cambiarAcceso } from './usuarios.datos.ts';

const cruz = ({ revocado }: Usuario) =>
  revocado
    ? html`<span class="bloqueado" role="img" aria-label="Acceso revocado" title="Acceso revocado">${icono(X)}</span>`
    : nothing;

const interruptor = (usuario: Usuario) =>
  campo({
    id: 'revocar',
    etiqueta: 'Revocar acceso',
    forma: 'bandera',
    valor: usuario.revocado ?? false,
    escribir: (revocado) => cambiar(usuario, revocado),
  });

/** Whatever became of the change, the detail then shows what the server has. */
async function cambiar({ codigo, revocado = false }: Usuario, nuevo: boolean): Promise<void> {
  if (!puede('ADRevAcc')) {
    (porId('revocar') as HTMLInputElement).checked = revocado;
    return avisarSinAcceso();
  }
  const guardado = await conEspera(() => cambiarAcceso(codigo, nuevo));
  const { user } = moduser;
  // Of some users the server tells no detail, so the row has to know.
  if (user) moduser.detalles(guardado && user.codigo === codigo ? { ...user, revocado: nuevo } : user);
}

const { atras } = moduser;
moduser.atras = () => {
  atras();
  moduser.listar();
};

paginaUsuarios({
  fuente: () => usuarios(sentencia``),
  render2: cruz,
  detalles_render: (usuario) => operaciones(interruptor(usuario)),
});
