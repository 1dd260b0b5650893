import { html, nothing, type TemplateResult } from 'lit-html';
import {
  Building2,
  ClipboardList,
  Files,
  Images,
  Info,
  Printer,
  ReceiptText,
  RefreshCw,
  Server,
  ShoppingCart,
  SlidersHorizontal,
  StickyNote,
  Trash2,
} from 'lucide';
import type { Puente } from '../platform/puente.ts';
import { entrada } from '../shell/entradas.ts';
import { campo } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import { cabecera, dato } from '../shell/vistas.ts';

/** What the menu tells without opening anything. */
export interface Ajustes {
  /** The branch and company that the session works in; the labels edition knows none. */
  lugar: string;
  impresoraRecibos: string;
  impresoraPrueba: string;
  /** Box screens say their errors aloud. */
  voz: boolean;
  almacenes: boolean;
  inicial: boolean;
  /** A receipt printer can be chosen here. */
  recibos: boolean;
}

/** What the entries do, by the names that the assistant knows them by too. */
export type Acciones = Record<
  | 'cambio_emp_suc'
  | 'conf_impresora_cobros'
  | 'conf_impresora'
  | 'conf_printer_modulos'
  | 'printer'
  | 'sincr_base_local'
  | 'limp_miniaturas'
  | 'listararchivos'
  | 'liberar_pedidos'
  | 'liberar_carritos'
  | 'purgar'
  | 'info_version'
  | 'ir_servidores',
  () => void
> & { hablar(si: boolean): void };

export const vistaOpciones = (a: Ajustes, hacer: Acciones): TemplateResult => html`
  <section id="opciones2" class="vista" hidden>
    ${cabecera('Ajustes')}
    <main class="contenido ajustes">
      <div class="entradas" ?hidden=${!a.lugar}>
        ${entrada({
          texto: 'Cambiar de empresa o sucursal',
          detalle: a.lugar,
          dibujo: Building2,
          alTocar: hacer.cambio_emp_suc,
        })}
        ${entrada({ texto: 'Sincronizar datos de la empresa', dibujo: RefreshCw, alTocar: hacer.sincr_base_local })}
      </div>
      <div id="opciones_impresora" ?hidden=${a.inicial}>
        <h2 class="titulo-seccion">Impresoras</h2>
        <div class="entradas">
          ${
            a.recibos
              ? entrada({
                  texto: 'Impresora de recibos',
                  detalle: a.impresoraRecibos || 'Sin elegir',
                  dibujo: ReceiptText,
                  alTocar: hacer.conf_impresora_cobros,
                })
              : nothing
          }
          ${entrada({ texto: 'Impresoras de etiquetas', dibujo: Printer, alTocar: hacer.conf_impresora })}
          ${entrada({
            texto: 'Imprimir etiqueta de prueba',
            detalle: a.impresoraPrueba,
            dibujo: StickyNote,
            alTocar: hacer.printer,
          })}
        </div>
      </div>
      <div id="active_moni_linea" ?hidden=${!a.almacenes}>
        <h2 class="titulo-seccion">Monitor de línea</h2>
        <div id="conf_printer_modulos" class="entradas" ?hidden=${!a.almacenes}>
          ${entrada({
            texto: 'Impresión de etiquetas',
            detalle: 'Velocidad, automática o manual',
            dibujo: SlidersHorizontal,
            alTocar: hacer.conf_printer_modulos,
          })}
        </div>
      </div>
      <h2 class="titulo-seccion">Sonido</h2>
      <div class="tarjeta voz">
        ${campo({
          id: 'msj_audio',
          forma: 'bandera',
          etiqueta: 'Decir los errores en voz alta',
          valor: a.voz,
          escribir: hacer.hablar,
        })}
      </div>
      <h2 class="titulo-seccion">Guardado en este aparato</h2>
      <div class="entradas">
        ${entrada({ texto: 'Miniaturas', dibujo: Images, alTocar: hacer.limp_miniaturas })}
        ${entrada({ texto: 'Archivos descargados', dibujo: Files, alTocar: hacer.listararchivos })}
      </div>
      <div id="active_beta_movil" class="entradas" ?hidden=${a.almacenes}>
        ${entrada({ texto: 'Borrar pedidos y visitas', dibujo: ClipboardList, alTocar: hacer.liberar_pedidos })}
        ${entrada({ texto: 'Borrar carritos', dibujo: ShoppingCart, alTocar: hacer.liberar_carritos })}
      </div>
      <div class="entradas peligro">
        ${entrada({ texto: 'Borrar todos los datos locales', dibujo: Trash2, alTocar: hacer.purgar })}
      </div>
      <h2 class="titulo-seccion">Aplicación</h2>
      <div class="entradas">
        ${entrada({ texto: 'Información de la versión', dibujo: Info, alTocar: hacer.info_version })}
        ${entrada({ texto: 'Ir a la lista de servidores', dibujo: Server, alTocar: hacer.ir_servidores })}
      </div>
    </main>
  </section>
`;

const dia = (cuando?: Date) => cuando && tiempo.fecha(cuando);

/** A desktop browser tells nothing of itself. */
export const vistaVersion = (
  { dispositivo: d, aplicacion: a }: Partial<Puente>,
  volver: () => void,
): TemplateResult => html`
  <section id="modversion_detalles" class="vista" hidden>
    ${cabecera('Información de la versión', { volver })}
    <main class="contenido">
      <h2 class="titulo-seccion">Aplicación</h2>
      <dl class="datos-registro">
        ${dato('Nombre', a?.nombre)} ${dato('Versión', a?.version)} ${dato('Instalada', dia(a?.instalada))}
        ${dato('Compilada', dia(a?.compilada))}
      </dl>
      <h2 class="titulo-seccion">Aparato</h2>
      <dl class="datos-registro">
        ${dato('Nombre', d?.nombre)} ${dato('Modelo', d?.modelo)} ${dato('Fabricante', d?.fabricante)}
        ${dato('Sistema', d?.plataforma)} ${dato('Versión del sistema', d?.versionSO)}
      </dl>
    </main>
  </section>
`;
