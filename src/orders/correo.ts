import { html, type TemplateResult } from 'lit-html';
import { Send } from 'lucide';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { modmensajes } from '../shell/dialogs/modmensajes.ts';
import { icono } from '../shell/iconos.ts';
import { pedirDatos, servicioKiv } from '../shell/peticiones.ts';
import { type ConFaltas, campo, exigir, ligado } from '../shell/record/formulario.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import { ValidateEmail } from './correo.reglas.ts';
import { vars } from './estado.ts';
import { esCotizacion, modo } from './modo.ts';

/** Only some versions of the server make the PDF of a quotation. */
const haceCorreos = () => /^19$|21/.test(sesion.leer('KIV_comp'));

/** What follows an accepted document: its number, and for a quotation the offer to mail it. */
export async function terminarEnvio(numero: string, correo: string): Promise<void> {
  if (esCotizacion && numero) {
    vars.id_cotizacion = numero;
    if (haceCorreos()) {
      if (await confirmar(`¿Desea enviar por correo la Cotización # ${numero}?`, 'OK')) abrirCorreo(correo);
      return;
    }
  }
  const hecho = numero ? `${modo.documento} # ${numero} ${modo.enviado}` : modo.confirmado;
  modmensajes.fn.mensaje(hecho, 'var(--bien)', 6000);
}

/** The addresses of a mail, by the ids of their fields. */
interface Correo extends ConFaltas {
  correo_princi: string;
  correo_cop1: string;
}

/** The copy's address serves for the next mail too. */
let copia = '';

function abrirCorreo(correo_princi: string): void {
  vista.abrir({ correo_princi, correo_cop1: copia });
}

/** Has the server mail the last quotation as a PDF. */
async function enviar(una: Abierta<Correo>): Promise<void> {
  // Phones put a blank after an address that they propose, and some are stored so.
  const correo_princi = una.estado.correo_princi.trim();
  const correo_cop1 = una.estado.correo_cop1.trim();
  const listo = exigir(una, {
    correo_princi: ValidateEmail(correo_princi),
    correo_cop1: ValidateEmail(correo_cop1),
  });
  if (!listo) return;
  copia = correo_cop1;
  const lugar = servicioKiv('gen_pdf', {
    vDocTipo: 'COTIZ',
    vDocID: vars.id_cotizacion,
    vCorreo: correo_princi,
    vCC: correo_cop1,
    vFormato: '1',
  });
  // Making and mailing a PDF takes the server longer than other answers.
  const opciones = { limite: 60_000, escribe: 'una vez' } as const;
  const respuesta = await una.esperar(pedirDatos(lugar, (texto) => texto, opciones));
  if (respuesta === undefined) return;
  await alerta(respuesta, 'OK');
  vista.cerrar();
}

const direccion = (una: Abierta<Correo>, id: 'correo_princi' | 'correo_cop1', etiqueta: string) =>
  campo({ ...ligado(una, id), forma: 'email', etiqueta, motivo: 'No es una dirección' });

const vista = crearVista<Correo>(
  'v_pedidos_correos',
  (una): TemplateResult => html`
    <section id="v_pedidos_correos" class="vista" hidden>
      ${cabecera('Enviar cotización', { volver: envio_correo.atras })}
      <main class="contenido">
        <div class="formulario">
          ${direccion(una, 'correo_princi', 'Para')} ${direccion(una, 'correo_cop1', 'Copia')}
          <button class="enviar" @click=${envio_correo.enviar}>${icono(Send)}Enviar</button>
        </div>
      </main>
    </section>
  `,
);

const envio_correo = {
  async enviar(): Promise<void> {
    const una = vista.actual();
    if (una) await enviar(una);
  },

  async atras(): Promise<void> {
    if (await confirmar('¿Está seguro de que desea cancelar el envío de correo?', 'Salir', 'Seguir aquí'))
      vista.cerrar();
  },
};
