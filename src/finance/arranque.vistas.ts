import { html, nothing, type TemplateResult } from 'lit-html';
import { type Campo, campo } from '../shell/record/formulario.ts';

interface Interruptor {
  etiqueta: string;
  /** It's on already while its user is still asked. */
  encendido?: boolean;
  /** A start is on its way. */
  arrancando: boolean;
  bloqueado?: boolean;
  /** Why it can't be turned on. */
  nota?: string | false;
  encender(): void;
}

const esperando = 'Esperando la respuesta del servidor…';

/** What a process is started with: its range, and the switch that starts it. */
export const formularioArranque = (
  encabezado: string,
  rango: Campo[],
  { etiqueta, encendido, arrancando, bloqueado, nota, encender }: Interruptor,
): TemplateResult => html`
  <main class="contenido">
    ${
      rango.length
        ? html`<h2 class="titulo-seccion">${encabezado}</h2>
            <div class="formulario"><div class="pareja">${rango.map(campo)}</div></div>`
        : nothing
    }
    <h2 class="titulo-seccion">Operaciones</h2>
    <div class="formulario">
      ${campo({
        id: 'iniciar',
        forma: 'bandera',
        etiqueta,
        valor: encendido || arrancando,
        bloqueado: bloqueado || arrancando,
        escribir: (valor) => valor && encender(),
      })}
      <small role="status">${arrancando ? esperando : nota || nothing}</small>
    </div>
  </main>
`;
