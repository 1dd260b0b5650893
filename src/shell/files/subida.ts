import { html } from 'lit-html';
import type { Peticion } from '../../platform/red.ts';
import { dialogo } from '../dialogs/dialogos.ts';
import { type Escritura, grabar } from '../escritura.ts';
import { barraAvance } from './copias.vistas.ts';

/** Sends a file for as long as it may take, and lets the user stop it. True when the server has it. */
export const subirArchivo = <M>(nombre: string, una: Escritura<M>): Promise<boolean> =>
  grabar({
    nombre: `“${nombre}”`,
    ...una,
    acompanar: (peticion) => conAvance(`Enviando “${nombre}”`, peticion),
  });

/** One that ends soon shows nothing. Nobody learns how much of a file has left. */
export async function conAvance(titulo: string, { desenlace, detener }: Peticion) {
  const fin = new AbortController();
  const mostrar = async () => {
    const contenido = html`<h2 tabindex="-1" autofocus>${titulo}</h2><div class="subida">${barraAvance()}</div>
      <div class="botones"><button value="">Detener</button></div>`;
    await dialogo(contenido, 'con-texto', { firme: true, hasta: fin.signal });
    if (!fin.signal.aborted) detener();
  };
  const espera = setTimeout(mostrar, 700);
  const resultado = await desenlace;
  clearTimeout(espera);
  fin.abort();
  return resultado;
}
