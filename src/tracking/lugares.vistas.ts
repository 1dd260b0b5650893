import { html, type TemplateResult } from 'lit-html';
import { Plug, Zap } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { cifra } from '../shell/numeros.ts';
import { campo } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import type { Punto } from './actividades.datos.ts';
import { cuartosBateria, lugaresEn } from './actividades.reglas.ts';
import type { Dispositivo } from './dispositivos.ts';

const niveles = [
  ['pais', 'País', 'Todos'],
  ['region', 'Región', 'Todas'],
  ['ciudad', 'Ciudad', 'Todas'],
] as const;

/**
 * Narrows devices to a country, a region and a city. `elegidos` are those that were chosen, from the country down; a new
 * choice drops what lay below the old one.
 */
export const filtroLugares = (
  dispositivos: Dispositivo[],
  elegidos: string[],
  elegir: (elegidos: string[]) => void,
): TemplateResult => html`
  <div class="lugares">
    ${niveles.map(([id, etiqueta, todos], n) => {
      const padres = elegidos.slice(0, n);
      const nombres = padres.length === n ? lugaresEn(dispositivos, ...padres) : [];
      return campo({
        id,
        etiqueta,
        forma: 'lista',
        valor: elegidos[n] ?? 'todos',
        opciones: [['todos', todos], ...nombres.map((nombre) => [nombre, nombre] as [string, string])],
        escribir: (nombre) => elegir(nombre === 'todos' ? padres : [...padres, nombre]),
      });
    })}
  </div>
`;

export const fechaHora = (momento: Date): string =>
  Number.isNaN(momento.getTime()) ? '—' : `${tiempo.fecha(momento)} ${tiempo.horas(momento, 2)}`;

/** How much charge is left; the drawing has as many quarters. */
export function bateria(
  { bateria: carga, cargando }: Pick<Punto, 'bateria' | 'cargando'>,
  conEnchufe = false,
): unknown {
  if (conEnchufe && carga === -100)
    return html`<span role="img" aria-label="Conectado a la corriente">${icono(Plug)}</span>`;
  const cuartos = cuartosBateria(carga);
  return html`<span class="bateria">
    ${cifra(carga)}%
    ${cuartos === undefined ? '' : html`<i class="pila" style="--cuartos: ${cuartos}" data-cuartos=${cuartos}></i>`}
    ${cargando ? html`<span role="img" aria-label="Cargando">${icono(Zap)}</span>` : ''}
  </span>`;
}

const inicial = (texto: string) => texto.toLowerCase().replace(/(^|\s)\S/g, (letra) => letra.toUpperCase());

export const aparato = ({ fabricante, modelo }: Dispositivo): string =>
  inicial(`${fabricante} ${modelo}`.trim());

/** A device in the list that one is chosen from. */
export const filaDispositivo = (uno: Dispositivo): TemplateResult => html`
  ${celdaMiniatura('User_FP', String(uno.codigo))}
  <div class="datos">
    <strong>${uno.nombre}</strong>
    <p class="suave">${uno.cargo}</p>
    ${uno.fabricante && html`<p class="suave">${uno.fabricante} ${uno.modelo}</p>`}
    <p class="suave">${uno.nombreDispositivo}</p>
  </div>
`;
