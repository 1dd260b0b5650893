import './inspector.css';
import { html } from 'lit-html';
import { leerGS1 } from '../gs1.ts';
import { dato } from '../vistas.ts';
import { avisoVoz } from '../voz.ts';
import { avisoResultado, dialogo } from './dialogos.ts';

/** Shows what a GS1 code says, element by element. Where it says nothing, `voz` is what the user hears. */
export async function parseCodBarras(codigo: string, voz = ''): Promise<void> {
  const elementos = leerGS1(codigo);
  if (!elementos) {
    if (voz) avisoVoz(voz);
    return void avisoResultado('error', '¡AI inválido!');
  }
  await dialogo(
    html`<div id="modalDetparseCod">
      <h2>Descripción del código</h2>
      <div id="datos_tabla_ParseCode">
        ${elementos.map(
          ({ ai, titulo, contenido, unidad }) => html`<dl class="datos-registro">
            ${dato('AI', ai)} ${dato('Título', titulo)} ${dato('Contenido', contenido)} ${dato('Unidad/Moneda', unidad)}
          </dl>`,
        )}
      </div>
      <div class="botones"><button value="ok" autofocus>Cerrar</button></div>
    </div>`,
    'inspector',
  );
}
