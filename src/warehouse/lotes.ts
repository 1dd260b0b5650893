import { html, type TemplateResult } from 'lit-html';
import { Plus, Trash2 } from 'lucide';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { icono } from '../shell/iconos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { cerrarOpciones, filaConOpciones } from '../shell/list/opciones.ts';
import { toFixedDown } from '../shell/numeros.ts';
import { type ConFaltas, campo, exigir, ligado } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera, dato, vacia } from '../shell/vistas.ts';
import { type Linea, type Lote, totalLotes } from './recepcion.reglas.ts';

/** The batch that is being typed for a received product. */
interface Distribucion extends Lote, ConFaltas {
  /** How much of the product there is to distribute. */
  cantidad: number;
}

/** Every batch that was entered since the page was opened. They are the user's own notes: nobody else gets them. */
let lotes: Lote[] = [];

const vista = crearVista<Distribucion>('modo_datos_lotes', vistaLotes);

/** The day on which the page was opened. */
const hoy = tiempo.fecha(new Date());

const enBlanco = { interno: '', externo: '', neta: '' };

export function datos_lotes({ codigo, nombre, recibir }: Linea): void {
  cerrarOpciones();
  vista.abrir({
    codigo,
    nombre,
    cantidad: toFixedDown(recibir, 2),
    ...enBlanco,
    ingreso: hoy,
    elaboracion: '',
    caducidad: '',
  });
}

/** More of a product has come while its batches are being typed. */
export function actualizar_lotes({ codigo, recibir }: Linea): void {
  const una = vista.actual();
  if (una?.estado.codigo === codigo) una.poner({ cantidad: toFixedDown(recibir, 2) });
}

function add_lotes(una: Abierta<Distribucion>): void {
  const { codigo, nombre, interno, externo, ingreso, elaboracion, caducidad, cantidad } = una.estado;
  // Some keyboards have no point. Before three digits a comma may stand for thousands.
  const neta = una.estado.neta.replace(/^(\d*),(\d\d?)$/, '$1.$2');
  if (!exigir(una, { neta: Number(neta) > 0 })) return;
  const nuevo = { codigo, nombre, interno, externo, neta, ingreso, elaboracion, caducidad };
  const total = totalLotes([...deProducto(codigo), nuevo]);
  if (total > Math.trunc(cantidad)) {
    alerta(
      `Existe diferencia entre la cantidad inicial (${cantidad}) y la sumatoria de la distribución (${total})`,
    );
    return;
  }
  lotes = [...lotes, nuevo];
  una.poner(enBlanco);
}

function remove_lote(una: Abierta<Distribucion>, lote: Lote): void {
  lotes = lotes.filter((otro) => otro !== lote);
  una.poner({});
}

const deProducto = (codigo: string) => lotes.filter((lote) => lote.codigo === codigo);

function vistaLotes(una: Abierta<Distribucion>): TemplateResult {
  const { codigo, nombre, cantidad } = una.estado;
  const suyos = deProducto(codigo);
  const fecha = (campoFecha: 'ingreso' | 'elaboracion' | 'caducidad', id: string, etiqueta: string) =>
    campo({ ...ligado(una, campoFecha), id, forma: 'fecha', etiqueta });
  return html`
    <section id="modo_datos_lotes" class="vista" hidden>
      ${cabecera('Lotes', { volver: vista.cerrar })}
      <main class="contenido">
        <dl class="datos-registro">
          ${dato('Código', codigo, 'codigo_prod')} ${dato('Producto', nombre, 'name_prod')}
          ${dato('Por distribuir', cantidad, 'cant_prod')}
        </dl>
        <div class="formulario">
          <div class="pareja">
            ${campo({ ...ligado(una, 'interno'), id: 'edit_lot_inter', etiqueta: 'Lote interno' })}
            ${campo({ ...ligado(una, 'externo'), id: 'edit_lot_exter', etiqueta: 'Lote externo' })}
          </div>
          <div class="pareja">
            ${campo({
              ...ligado(una, 'neta'),
              id: 'recmerca_cant_neta',
              forma: 'numero',
              etiqueta: 'Cantidad bruta',
              motivo: 'No es una cantidad',
            })}
            ${fecha('ingreso', 'recmerca_fecha_actual', 'Fecha ingreso')}
          </div>
          <div class="pareja">
            ${fecha('elaboracion', 'recmerca_fecha_elab', 'Fecha elaboración')}
            ${fecha('caducidad', 'recmerca_fecha_caducidad', 'Fecha caducidad')}
          </div>
          <button @click=${() => add_lotes(una)}>${icono(Plus)}Agregar lote</button>
        </div>
        <p id="recepPmerc_total">Total cantidad: ${totalLotes(suyos)}</p>
        <div id="lotes_add_productos">
          ${suyos.length ? suyos.map((lote) => ficha(lote, () => remove_lote(una, lote))) : vacia('Sin registros')}
        </div>
      </main>
    </section>
  `;
}

const ficha = (lote: Lote, eliminar: () => void) =>
  filaConOpciones(
    'ficha',
    [{ nombre: 'Eliminar lote', icono: Trash2, alTocar: eliminar }],
    html`<dl class="renglones">
      ${renglon('Lote interno', lote.interno)} ${renglon('Lote externo', lote.externo)}
      ${renglon('Cantidad bruta', lote.neta)} ${renglon('Fecha ingreso', lote.ingreso)}
      ${renglon('Fecha elaboración', lote.elaboracion)} ${renglon('Fecha caducidad', lote.caducidad)}
    </dl>`,
  );
