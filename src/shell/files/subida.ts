import { html } from 'lit-html';
import { hayRed, type Peticion, pedir } from '../../platform/red.ts';
import { sesionPerdida } from '../caducidad.ts';
import { alerta, confirmar, dialogo } from '../dialogs/dialogos.ts';
import { esNegativa } from '../filas.ts';
import { elemento } from '../fragmento.ts';
import { avisarFallo } from '../peticiones.ts';
import { avanzar, barraAvance } from './copias.vistas.ts';

/** What left without an answer: the server may have it. */
const dudosos = new WeakSet<Blob>();

interface Subida {
  nombre: string;
  contenido: Blob;
  /** Where it goes. Without a form the address itself holds the file. */
  lugar: string;
  formulario?: FormData;
}

/**
 * Sends a file for as long as something moves, and shows how far it is. True only when the server took it; otherwise the
 * user has been told. Before a file is sent again after an answer that never came, he is asked.
 */
export async function subirArchivo({ nombre, contenido, lugar, formulario }: Subida): Promise<boolean> {
  const otraVez = `El servidor no respondió la última vez y puede que ya tenga “${nombre}”. ¿Enviarlo de nuevo?`;
  if (dudosos.has(contenido) && !(await confirmar(otraVez, 'Enviar'))) return false;
  const barra = elemento(html`<div class="subida">${barraAvance(formulario && 0)}</div>`);
  const peticion = pedir(lugar, {
    cuerpo: formulario,
    // A request without a form counts only what comes back.
    ...(formulario && {
      alAvanzar: (hechos, total) => total && avanzar(barra, Math.round((100 * hechos) / total)),
    }),
  });
  const desenlace = await conAvance(`Enviando “${nombre}”`, barra, peticion);
  const { fin, estado, texto } = desenlace;
  if (fin !== 'respuesta') {
    const salio = hayRed();
    if (salio) dudosos.add(contenido);
    const consejo = 'Puede que el servidor ya lo tenga: compruébalo antes de enviarlo de nuevo.';
    if (fin !== 'detenida') avisarFallo(lugar, desenlace, salio ? `\n${consejo}` : '');
    else if (salio) alerta(`Detuviste el envío de “${nombre}”.\n${consejo}`);
    return false;
  }
  dudosos.delete(contenido);
  if (sesionPerdida(texto)) return false;
  if (estado >= 200 && estado < 300 && !esNegativa(texto)) return true;
  if (estado === 404) avisarFallo(lugar, desenlace);
  else await alerta(`El servidor no guardó “${nombre}”. Inténtalo de nuevo en un momento.`);
  return false;
}

/** Shows how far a request is, and lets the user stop it. One that ends soon shows nothing. */
async function conAvance(titulo: string, barra: HTMLElement, { desenlace, detener }: Peticion) {
  const fin = new AbortController();
  const mostrar = async () => {
    const contenido = html`<h2>${titulo}</h2>${barra}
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
