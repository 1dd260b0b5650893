import { html } from 'lit-html';
import { silenciarAvisos } from '../configuracion.ts';
import { elemento } from '../fragmento.ts';
import { sesion } from '../sesion.ts';
import { tiempo } from '../tiempo.ts';
import { conIcono, type Dibujo, dialogo } from './dialogos.ts';

/**
 * A warning with an icon. With "MODCHECK" the user can ask not to see the module's warnings again, which the home
 * screen keeps for thirty days; without that it may show again on this page's next opening.
 */
export async function alertasModal(
  dibujo: Dibujo,
  titulo: string,
  tipo: 'MODCHECK' | 'MODWARNING',
  modulo = '',
): Promise<void> {
  const casilla = elemento<HTMLInputElement>(html`<input type="checkbox" />`);
  const respuesta = await dialogo(
    html`${conIcono(dibujo, titulo)}
      ${tipo === 'MODCHECK' ? html`<label>${casilla}No volver a mostrar estas alertas</label>` : ''}
      <div class="botones"><button value="ok" autofocus>OK</button></div>`,
    'con-icono',
    { mensaje: true },
  );
  if (tipo !== 'MODCHECK') return;
  if (respuesta !== 'ok' || !casilla.checked) {
    sesion.escribir('modalNotif', 'false');
    return;
  }
  if (modulo !== 'inicio') return;
  await silenciarAvisos(tiempo.fecha(new Date())).catch((error) => console.warn('avisos:', error));
}
