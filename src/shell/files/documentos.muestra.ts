import { html } from 'lit-html';
import { elemento } from '../fragmento.ts';
import { parametro } from '../pagina.ts';
import { GAD_Lista } from './documentos.datos.ts';
import { listaDocumentos } from './documentos.ts';

/** Draws the documents of a record again at every tap on the title, as its detail does when it's opened again. */
async function mostrar() {
  const vRegRel = parametro('de') ?? '';
  const categoria = vRegRel.startsWith('C') ? 'CLNT_FICHA' : 'INVT_FICHA';
  const documentos = await GAD_Lista(categoria, { vOpc1: 'mini', vRegRel });
  if (documentos)
    lista.replaceChildren(elemento(html`<div>${listaDocumentos('inventario', documentos)}</div>`));
}

const lista = elemento(html`<section class="tarjeta"></section>`);
document.body.append(
  elemento(html`<main class="contenido" style="padding: 16px">
    <h2 @click=${mostrar}>Archivos Digitales</h2>
    ${lista}
  </main>`),
);
mostrar();
