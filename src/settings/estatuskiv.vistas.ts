import { html, type TemplateResult } from 'lit-html';
import { CircleCheck, TriangleAlert } from 'lucide';
import type { Estatus } from '../shell/estatus.ts';
import { icono } from '../shell/iconos.ts';
import { apartado, seccion } from '../shell/record/detalle.ts';
import { cabecera, dato } from '../shell/vistas.ts';
import { hayEspacio, journalSano } from './estatuskiv.reglas.ts';

export interface Servidor {
  /** Missing until the server has told it. */
  estatus?: Estatus;
  version?: string;
}

/** A value with a mark that says whether it's well so. */
const marcado = (valor: string, bien: boolean) =>
  html`<span class="marcado">${valor}${bien ? icono(CircleCheck, 'bien') : icono(TriangleAlert, 'mal')}</span>`;

export const vistaEstatus = ({ estatus: e, version }: Servidor): TemplateResult => {
  const gb = (valor?: string) => e && `${valor} GB`;
  const libre = (valor: string) => marcado(`${valor} GB`, hayEspacio(valor));
  const grafico = (id: string, visible = true) =>
    html`<div id=${id} class="grafico" ?hidden=${!visible}></div>`;
  return html`
    <section id="estatuskiv" class="vista" hidden>
      ${cabecera('Estatus de Servidor')}
      <main class="contenido estatus">
        ${seccion(
          'Servidor',
          html`${dato('Sistema operativo', e?.sistema)} ${dato('Procesador', e?.procesador)}
            ${dato('RAM', e && `${e.ram} MB`)} ${dato('Estatus', e?.estado)} ${dato('Compilado', version)}`,
        )}
        ${apartado(
          'Disco duro',
          html`${grafico('grafico_disco')}<dl class="datos-registro">${dato('Libre', e && libre(e.discoLibre))}
            ${dato('Ocupado', gb(e?.discoOcupado))} ${dato('Total', gb(e?.disco))}</dl>`,
        )}
        ${apartado(
          'Disco duro 2',
          html`${grafico('grafico_disco2', e?.disco2Libre !== '')}<dl class="datos-registro">${dato('Libre', e && libre(e.disco2Libre))}
            ${dato('Ocupado', gb(e?.disco2Ocupado))} ${dato('Total', gb(e?.disco2))}</dl>`,
        )}
        ${apartado(
          'Base de Datos',
          html`${grafico('grafico_base')}<dl class="datos-registro">
            ${dato('Base de datos', gb(e?.baseDatos))} ${dato('Índices', gb(e?.indices))}
            ${dato('Journal', e && marcado(`${e.journal} GB`, journalSano(e.journal, e.disco)))}
            ${dato('Total', gb(e?.total))}
          </dl>`,
        )}
        ${seccion(
          'Respaldo',
          html`${dato('Fecha Último Respaldo', e?.fechaRespaldo)} ${dato('Hora Último Respaldo', e?.horaRespaldo)}
            ${dato('Tamaño del Respaldo', e?.tamanoRespaldo)}`,
        )}
        ${apartado('Log Respaldo', html`<div class="log">${e?.logRespaldo}</div>`)}
      </main>
    </section>
  `;
};
