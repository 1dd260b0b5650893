import { html, type TemplateResult } from 'lit-html';
import { fragmento, porId } from '../fragmento.ts';
import { campoFecha } from './calendario.ts';
import { alerta, avisoBreve, confirmar, pedirTexto } from './dialogos.ts';

/** A button that shows what its dialog gave back. */
const boton = (nombre: string, abrir: () => unknown): TemplateResult => html`
  <button
    class="secundario"
    @click=${async () => {
      const salida = porId('salida') as HTMLElement;
      salida.textContent = '';
      salida.textContent = JSON.stringify(await abrir()) ?? 'nada';
    }}
  >
    ${nombre}
  </button>
`;

/** Two requests fail together, while another piece of the page asks for a text. */
const aLaVez = () =>
  Promise.all([
    alerta('No hay conexión'),
    alerta('No hay conexión'),
    confirmar('¿Guardar en el dispositivo?'),
    pedirTexto('Nombre de la copia'),
  ]);

document.body.append(
  fragmento(html`
    <main class="contenido" style="display: grid; align-content: start; gap: 8px; padding: 16px">
      <output id="salida"></output>
      ${campoFecha('fecha')}
      ${boton('Texto', () =>
        pedirTexto('Configuración Manual de Impresora', {
          marcador: 'Dirección IP',
          revisar: (texto) => (texto ? undefined : '¡Ingrese la dirección IP!'),
        }),
      )}
      ${boton('Observación', () =>
        pedirTexto('Observación', { valor: 'Caja golpeada', largo: true, boton: 'Guardar' }),
      )}
      ${boton('Aviso breve', () => avisoBreve('success', 'Producto no identificado', 600))}
      ${boton('Confirmar', () => confirmar('Sus cambios se borrarán. ¿Está seguro?', 'OK'))}
      ${boton('A la vez', aLaVez)}
    </main>
  `),
);
