import { html, nothing, type TemplateResult } from 'lit-html';
import { espera } from './espera.ts';
import { elemento } from './fragmento.ts';

/**
 * Shows a dialog over everything and settles with the value of the button that closed it, or with the empty
 * text when the user went back without an answer.
 */
export function dialogo(contenido: TemplateResult, clase = ''): Promise<string> {
  const marco = elemento<HTMLDialogElement>(
    html`<dialog class="dialogo ${clase}"><form method="dialog">${contenido}</form></dialog>`,
  );
  document.body.append(marco);
  marco.addEventListener('click', (toque) => {
    if (toque.target === marco) marco.close('');
  });
  return new Promise((listo) => {
    marco.addEventListener('close', () => {
      marco.remove();
      listo(marco.returnValue);
    });
    marco.showModal();
  });
}

const abiertas = new Map<string, Promise<void>>();

/** Tells the user something. The same text isn't shown twice at once: parallel requests fail together. */
export function alerta(texto: string, boton = 'Ok'): Promise<void> {
  const abierta =
    abiertas.get(texto) ??
    dialogo(
      html`<p>${texto}</p><div class="botones"><button value="ok" autofocus>${boton}</button></div>`,
      'alerta',
    ).then(() => {
      abiertas.delete(texto);
    });
  abiertas.set(texto, abierta);
  return abierta;
}

/** What follows most alerts: whatever the page was waiting for is over. */
export const alertDismissed = (): void => espera(false);

/** Asks a question that has a yes and a no; going back counts as no. */
export async function confirmar(texto: string, si = 'Aceptar', no = 'Cancelar'): Promise<boolean> {
  const respuesta = await dialogo(
    html`<p>${texto}</p>
      <div class="botones"><button value="">${no}</button><button value="si" autofocus>${si}</button></div>`,
    'alerta',
  );
  return respuesta === 'si';
}

/** Lets the user pick one of several actions; the result is its place in the list, or nothing. */
export async function hojaAcciones(titulo: string, acciones: string[]): Promise<number | undefined> {
  const elegida = await dialogo(
    html`${titulo ? html`<p>${titulo}</p>` : nothing}
      ${acciones.map((accion, n) => html`<button value=${n}>${accion}</button>`)}
      <button value="" class="cancelar">Cancelar</button>`,
    'acciones',
  );
  return elegida === '' ? undefined : Number(elegida);
}
