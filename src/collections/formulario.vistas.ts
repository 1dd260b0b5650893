import { html, nothing, type TemplateResult } from 'lit-html';
import { Banknote, Calculator, CircleMinus, type IconNode, Send } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { divisas, number_format } from '../shell/numeros.ts';
import { type IdsPestanas, noCargado, seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { campo, ligado } from '../shell/record/formulario.ts';
import { cabe, dato, vacia } from '../shell/vistas.ts';
import { type Abierto, type Formulario, saldoDe } from './estado.ts';
import { diferencia, type Factura, pagadas, totalAplicado } from './facturas.reglas.ts';
import { type CampoPago, type CodigoForma, camposDe, camposPago, formaDe, formas } from './formas.ts';

/** What the form's controls do. */
export interface AccionesFormulario {
  atras(): void;
  tabs(pagina: number): void;
  cliente(): void;
  valor_calc(): void;
  fecha(div: CampoPago): void;
  forma_pago(forma: CodigoForma): void;
  cargarFacturas(): void;
  /** Opens the options of an invoice, or closes them. */
  elegir(factura: Factura): void;
  aplicarValor(factura: Factura): void;
  teclear(factura: Factura): void;
  quitar(factura: Factura): void;
  confirmar(): void;
}

const ids: IdsPestanas = { contenido: 'cb_contenido', pagina: 'cb_pestana', boton: 'tab' };

const opciones = (codigos: Formulario['monedas']) =>
  codigos?.map(({ id, nombre }): [string, string] => [id, nombre]);

/** The name of a field that can't stay empty. */
const exigido = (etiqueta: string) => `${etiqueta} *`;

function campoPago(una: Abierto, nombre: CampoPago, a: AccionesFormulario): TemplateResult {
  const uno: { etiqueta: string; forma?: 'numero' | 'tel' | 'fecha' } = camposPago[nombre];
  const { exige } = formaDe(una.estado.cb_form_pago);
  return campo({
    ...ligado(una, nombre),
    forma: uno.forma ?? 'linea',
    etiqueta: exige.includes(nombre) ? exigido(uno.etiqueta) : uno.etiqueta,
    motivo: 'Solo números',
    ...(uno.forma === 'fecha' && { abrir: () => a.fecha(nombre) }),
  });
}

function cobro(una: Abierto, a: AccionesFormulario): TemplateResult {
  const uno = una.estado;
  const faltaCliente = ligado(una, 'pn_cliente').falta;
  return html`
    <div class="formulario marcas-fijas">
      ${campo({
        id: 'pn_cliente',
        forma: 'traido',
        etiqueta: exigido('Cliente'),
        valor: uno.pn_cliente?.nombre ?? '',
        falta: faltaCliente,
        marcador: 'Elegir cliente',
        abrir: a.cliente,
      })}
      ${campo({
        ...ligado(una, 'cb_cobrador'),
        forma: 'lista',
        etiqueta: 'Cobrador',
        opciones: [['', 'Ninguno'], ...(opciones(uno.cobradores) ?? [])],
        bloqueado: true,
      })}
      <div class="pareja">
        ${campo({ id: 'cb_saldo', etiqueta: exigido('Saldo'), valor: saldoDe(uno), falta: faltaCliente, bloqueado: true, escribir() {} })}
        ${campo({
          ...ligado(una, 'cb_valor'),
          forma: 'traido',
          etiqueta: exigido('Valor'),
          valor: uno.cb_valor && number_format(uno.cb_valor, 2),
          marcador: '0.00',
          abrir: a.valor_calc,
        })}
      </div>
      <div class="pareja">
        ${campo({ ...ligado(una, 'cb_fecha_cobro'), etiqueta: 'Fecha cobro', bloqueado: true })}
        <div class="moneda">
          ${campo({ ...ligado(una, 'pn_moneda'), forma: 'lista', etiqueta: 'Moneda', opciones: opciones(uno.monedas) })}
        </div>
      </div>
      <div class="pareja">
        ${campo({
          ...ligado(una, 'cb_form_pago'),
          forma: 'lista',
          etiqueta: 'Forma de cobro',
          opciones: Object.entries(formas).map(([codigo, { nombre }]) => [codigo, nombre]),
          escribir: (codigo) => a.forma_pago(codigo as CodigoForma),
        })}
        ${campo({ ...ligado(una, 'cb_form_pago1'), forma: 'lista', etiqueta: 'Subtipo de cobro', opciones: opciones(uno.subtipos) })}
      </div>
      ${camposDe(uno.cb_form_pago).map((nombre) => campoPago(una, nombre, a))}
      ${campo({ ...ligado(una, 'pn_observaciones'), forma: 'parrafo', etiqueta: exigido('Observaciones') })}
    </div>
  `;
}

/** An invoice with what is paid of it, in the corner. */
export const factura = (
  { referencia, vence, documento, cantidad }: Factura,
  ultimo: [etiqueta: string, valor: unknown],
): TemplateResult => html`
  <strong class="aplicado ${Number(cantidad) > 0 ? '' : 'nada'}">${divisas(cantidad)}</strong>
  ${[['Doc.', documento], ['Referencia', referencia], ['Fecha vence', vence || '—'], ultimo].map(
    ([etiqueta, valor]) =>
      html`<span class="renglon"><span class="etiqueta">${etiqueta}</span> ${valor}</span>`,
  )}
`;

function porPagar(una: Factura, elegida: boolean, a: AccionesFormulario): TemplateResult {
  const opcion = (nombre: string, dibujo: IconNode, hacer: (factura: Factura) => void) =>
    html`<button @click=${() => hacer(una)}>${icono(dibujo)}<span>${nombre}</span></button>`;
  return html`<div class="cuota">
    <button class="factura" aria-expanded=${elegida} @click=${() => a.elegir(una)}>
      ${factura(una, ['Valor', html`${divisas(una.deuda)} <span class="moneda">${una.moneda}</span>`])}
    </button>
    ${
      elegida
        ? html`<div class="row_options row_active">
            ${opcion('Aplicar valor', Banknote, a.aplicarValor)} ${opcion('Otro valor', Calculator, a.teclear)}
            ${opcion('No aplicar', CircleMinus, a.quitar)}
          </div>`
        : nothing
    }
  </div>`;
}

const facturas = ({ facturas, leidas, elegida }: Formulario, a: AccionesFormulario): TemplateResult => html`
  <div id="pn_productos" class="facturas">
    ${
      facturas
        ? facturas.length
          ? facturas.map((una) => porPagar(una, una.num === elegida, a))
          : vacia('Sin registros')
        : noCargado(leidas, a.cargarFacturas)
    }
  </div>
`;

function totales({ cb_valor, facturas = [] }: Formulario): TemplateResult {
  const resta = diferencia(cb_valor, facturas);
  return html`
    <dl class="totales" aria-label="Totales">
      ${dato('Valor aplicado', number_format(cb_valor, 2), 'pn_fact_saldo')}
      ${dato('Valor pendiente de aplicar', html`<strong class=${resta ? 'resta' : ''}>${number_format(resta, 2)}</strong>`, 'pn_fact_dif')}
      ${dato('Total a pagar', `Total: ${number_format(totalAplicado(facturas), 2)}`, 'pn_p_subtotal')}
    </dl>
  `;
}

function resumen({ facturas = [], monedas, pn_moneda }: Formulario): TemplateResult {
  const moneda = monedas?.find(({ id }) => id === pn_moneda)?.nombre ?? '';
  return html`
    <p class="gran-total">
      <span>Total a pagar</span><strong id="pn_fact_9">${cabe(number_format(totalAplicado(facturas), 2))}</strong>
    </p>
    <div class="importes">
      ${seccion(
        'Detalles',
        html`${dato('Total facturas a pagar', pagadas(facturas).length, 'pn_piezas')}
          ${dato('Moneda', html`<span class="moneda">${moneda}</span>`, 'pn_moneda2')}`,
      )}
    </div>
  `;
}

const envio = ({ confirmar }: AccionesFormulario): TemplateResult => html`
  <div class="barra-enviar">
    <button id="pn_confirmar" class="enviar" @click=${confirmar}>${icono(Send)}Enviar cobro</button>
  </div>
`;

const titulos = ['Nuevo Cobro', 'Facturas pendientes', 'Resumen'];

export const vistaFormulario = (una: Abierto, a: AccionesFormulario): TemplateResult =>
  vistaDetalle({
    id: 'v_cobro_nuevo',
    idTitulo: 'tit_nuevo',
    titulo: titulos[una.estado.pestana] ?? '',
    volver: a.atras,
    ids,
    pestanas: [
      ['Cobro', cobro(una, a)],
      ['Facturas', facturas(una.estado, a)],
      ['Resumen', resumen(una.estado)],
    ],
    pestana: una.estado.pestana,
    pie: [undefined, totales(una.estado), envio(a)][una.estado.pestana],
    alElegir: a.tabs,
  });
