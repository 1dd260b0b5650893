import { html, type TemplateResult } from 'lit-html';
import { Send } from 'lucide';
import { avisarFaltas, ValidateEmail } from '../shell/dialogs/campos.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { modmensajes } from '../shell/dialogs/modmensajes.ts';
import { conEspera } from '../shell/espera.ts';
import { porId } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { pedirDatos, servicioKiv } from '../shell/peticiones.ts';
import { verVista } from '../shell/pila.ts';
import { sesion } from '../shell/sesion.ts';
import { cabecera } from '../shell/vistas.ts';
import { vars } from './estado.ts';
import { ponerValor, valor } from './formulario.campos.ts';
import { esCotizacion, modo } from './modo.ts';

/** Only some versions of the server make the PDF of a quotation. */
const haceCorreos = () => /^19$|21/.test(sesion.leer('KIV_comp'));

/** What follows an accepted document: the menu, its number, and for a quotation the offer to mail it. */
export async function terminarEnvio(numero: string, correo: string): Promise<void> {
  vars.promociones = false;
  verVista('v_menu');
  if (esCotizacion) vars.id_cotizacion = numero;
  if (!esCotizacion || !haceCorreos()) {
    modmensajes.fn.mensaje(`${modo.documento} # ${numero} enviado`, 'var(--bien)', 6000);
    return;
  }
  if (!(await confirmar(`Desea enviar por correo la Cotización # ${numero}!`, 'OK'))) return;
  ponerValor('correo_princi', correo);
  verVista('v_pedidos_correos');
}

const direcciones = ['correo_princi', 'correo_cop1'];

/** Has the server mail the last quotation as a PDF. */
export const envio_correo = {
  async enviar(): Promise<void> {
    const malas = direcciones.filter((id) => !ValidateEmail(id));
    if (malas.length) {
      for (const id of malas) porId(id)?.style.removeProperty('background');
      return avisarFaltas(...malas.flatMap((id) => porId(id) ?? []));
    }
    const lugar = servicioKiv('gen_pdf', {
      vDocTipo: 'COTIZ',
      vDocID: vars.id_cotizacion,
      vCorreo: valor('correo_princi'),
      vCC: valor('correo_cop1'),
      vFormato: '1',
    });
    // Making and mailing a PDF takes the server longer than other answers.
    const respuesta = await conEspera(() => pedirDatos(lugar, (texto) => texto, { limite: 60_000 }));
    if (respuesta === undefined) return;
    await alerta(respuesta, 'OK');
    verVista('v_menu');
  },

  async atras(): Promise<void> {
    if (await confirmar('Desea cancelar el envio de correo, ¿Esta seguro?', 'OK')) verVista('v_menu');
  },
};

const direccion = (id: string, etiqueta: string) => html`
  <label class="campo"><span>${etiqueta}</span><input id=${id} type="email" autocomplete="off" /></label>
`;

export const vistaCorreo = (): TemplateResult => html`
  <section id="v_pedidos_correos" class="vista" hidden>
    ${cabecera('Enviar cotización', { volver: envio_correo.atras })}
    <main class="contenido">
      <div class="formulario">
        ${direccion('correo_princi', 'Para')} ${direccion('correo_cop1', 'Copia')}
        <button class="enviar" @click=${envio_correo.enviar}>${icono(Send)}Enviar</button>
      </div>
    </main>
  </section>
`;
