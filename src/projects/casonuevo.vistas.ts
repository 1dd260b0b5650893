import { html, nothing, type TemplateResult } from 'lit-html';
import { noCargado } from '../shell/record/detalle.ts';
import { barraEnviar, type ConFaltas, campo, ligado, type Opcion } from '../shell/record/formulario.ts';
import type { Abierta } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import type { CasoNuevo, DeProducto, Listas } from './casonuevo.datos.ts';

export interface Formulario extends CasoNuevo, ConFaltas {
  /** When it was begun. */
  formulario: number;
  listas?: Listas;
  /** The lists have come, or won't. */
  leido: boolean;
  /** What the last product that the server told about has to choose from. */
  deProducto?: DeProducto & { producto: string };
}

export type Nuevo = Abierta<Formulario>;

interface Acciones {
  guardar(): void;
  reintentar(): void;
  elegirProducto(producto: string): void;
}

/** Modules and versions, once they are those of the chosen product. */
export const propias = ({ producto, deProducto }: Formulario): DeProducto | undefined =>
  deProducto?.producto === producto ? deProducto : undefined;

const ilegible = 'El portal no dio esta lista de forma clara. Crea este ticket en el portal.';

function campos(una: Nuevo, listas: Listas, { elegirProducto }: Acciones): TemplateResult {
  const lista = (nombre: keyof CasoNuevo, etiqueta: string, marcador: string, opciones?: Opcion[]) =>
    campo({
      ...ligado(una, nombre),
      forma: 'lista',
      etiqueta,
      marcador: opciones ? marcador : una.estado.producto && 'Cargando...',
      opciones,
      ...(nombre === 'producto' && { escribir: elegirProducto }),
      ...(!opciones && { valor: '' }),
      ...(opciones && !opciones.length && { nota: ilegible }),
    });
  const parrafo = (nombre: keyof CasoNuevo, etiqueta: string) =>
    campo({ ...ligado(una, nombre), forma: 'parrafo', etiqueta, motivo: 'Falta' });
  const suyas = propias(una.estado);
  return html`
    <form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
      ${lista('producto', 'Producto', 'Selecciona el producto', listas.productos)}
      ${lista('modulo', 'Módulo', 'Selecciona el módulo', suyas?.modulos)}
      ${lista('version', 'Versión', 'Selecciona la versión', suyas?.versiones)}
      ${campo({ ...ligado(una, 'release'), etiqueta: 'Release' })}
      ${lista('tipo', 'Tipo de caso', 'Selecciona el tipo', listas.tipos)}
      ${lista('prioridad', 'Prioridad', 'Selecciona la prioridad', listas.prioridades)}
      ${lista('patron', 'Patrón de reproducción', 'Selecciona el patrón', listas.patrones)}
      ${campo({ ...ligado(una, 'so'), etiqueta: 'Sistema operativo' })} ${parrafo('asunto', 'Asunto')}
      ${parrafo('descripcion', 'Descripción')} ${parrafo('pasos', 'Pasos de reproducción')}
    </form>
  `;
}

export function vistaNuevo(una: Nuevo, a: Acciones): TemplateResult {
  const { listas, leido } = una.estado;
  return html`
    <section id="casonuevo" class="vista" hidden>
      ${cabecera('Caso nuevo')}
      <main class="contenido">${listas ? campos(una, listas, a) : noCargado(leido, a.reintentar)}</main>
      ${listas ? barraEnviar('Guardar', a.guardar) : nothing}
    </section>
  `;
}
