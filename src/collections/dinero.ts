import { html, nothing, type TemplateResult } from 'lit-html';
import { Printer } from 'lucide';
import { graficoEjes } from '../shell/charts/graficos.ts';
import { elegirFecha } from '../shell/dialogs/calendario.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { sinRepetir } from '../shell/espera.ts';
import { icono } from '../shell/iconos.ts';
import { importe } from '../shell/numeros.ts';
import { campo } from '../shell/record/formulario.ts';
import { leido } from '../shell/sending/guardados.datos.ts';
import { tiempo } from '../shell/tiempo.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabe, cabecera } from '../shell/vistas.ts';
import { conMoneda, type EnMoneda, sumarPorMoneda } from './dinero.reglas.ts';
import type { CodigoForma } from './formas.ts';
import { esPropio, guardados, horaCobro, monedaDe } from './guardados.datos.ts';
import { imprimirResumen } from './recibo.ts';

interface Periodo {
  cb_fecha_desde: string;
  cb_fecha_hasta: string;
}

interface Resumen extends Periodo {
  /** Missing until it has been read. */
  monedas?: EnMoneda[] | undefined;
}

const hoy = () => tiempo.fecha(new Date());

/** Stays as the user chose it while the page lives. */
const periodo: Periodo = { cb_fecha_desde: hoy(), cb_fecha_hasta: hoy() };

const filasDe = ({ moneda, sumas }: EnMoneda, todas: EnMoneda[]) => html`
  ${todas.length > 1 ? html`<tr><th colspan="3" class="moneda">${moneda}</th></tr>` : nothing}
  ${sumas.map(
    ({ nomb_pago, valor }, n) =>
      html`<tr><td>${n + 1}</td><td>${nomb_pago}</td><td>${cabe(importe(valor))}</td></tr>`,
  )}
`;

const sinCobros: EnMoneda[] = [{ moneda: '', sumas: [], total: 0 }];

const titulos = { cb_fecha_desde: 'Fecha desde', cb_fecha_hasta: 'Fecha hasta' };

const vista = crearVista<Resumen>('v_resumen_dinero_cobros', (una): TemplateResult => {
  const { monedas } = una.estado;
  const fecha = (nombre: keyof Periodo) =>
    campo({
      id: nombre,
      forma: 'fecha',
      etiqueta: titulos[nombre],
      valor: una.estado[nombre],
      escribir() {},
      abrir: () => cambiarFecha(una, nombre),
    });
  const filas = monedas?.length
    ? monedas.map((suya) => filasDe(suya, monedas))
    : monedas && html`<tr><td colspan="3" class="vacia">Sin registros</td></tr>`;
  const totales = monedas?.length ? monedas : sinCobros;
  return html`
    <section id="v_resumen_dinero_cobros" class="vista" hidden>
      ${cabecera('Resumen cobros', {
        volver: resumen_dinero_cobros.atras,
        controles: html`<button class="simple" aria-label="Imprimir" @click=${resumen_dinero_cobros.imprimir}>
          ${icono(Printer)}
        </button>`,
      })}
      <main class="contenido">
        <p class="aviso-local">
          Los datos que se muestran son únicamente del almacenamiento Móvil y no datos del KIV3
        </p>
        <h2 class="titulo-seccion">Seleccione Fechas</h2>
        <div class="formulario"><div class="pareja">${fecha('cb_fecha_desde')} ${fecha('cb_fecha_hasta')}</div></div>
        <table class="clasificacion">
          <thead><tr><th>#</th><th>Forma de Cobro</th><th>Cantidad</th></tr></thead>
          <tbody id="t_dinero">${filas}</tbody>
        </table>
        <h2 class="titulo-seccion">Total Cobrado</h2>
        <p class="gran-total"><span>Total</span><strong id="total_dinero">${totales.map(({ total, moneda }) => html`<div>${cabe(conMoneda(total, moneda, totales))}</div>`)}</strong></p>
        <h2 class="titulo-seccion">Formas de Pago</h2>
        <div id="grafico_dinero" class="grafico"></div>
      </main>
    </section>
  `;
});

async function cambiarFecha(una: Abierta<Resumen>, nombre: keyof Periodo): Promise<void> {
  const elegida = await elegirFecha(periodo[nombre], titulos[nombre]);
  if (elegida === undefined) return;
  periodo[nombre] = elegida;
  await calcular(una);
}

async function calcular(una: Abierta<Resumen>): Promise<void> {
  const { cb_fecha_desde, cb_fecha_hasta } = periodo;
  una.poner({ cb_fecha_desde, cb_fecha_hasta });
  const cobros = await leido(guardados.filas(guardados.tablas.realizados));
  // The user may have chosen another day meanwhile.
  if (cb_fecha_desde !== periodo.cb_fecha_desde || cb_fecha_hasta !== periodo.cb_fecha_hasta) return;
  // The money of other days must not stand, or be printed, under these.
  const monedas = cobros && sumarPorMoneda(cobros.filter(esPropio), monedaDe, cb_fecha_desde, cb_fecha_hasta);
  una.poner({ monedas });
  if (!monedas) return;
  const etiquetas = monedas[0]?.sumas.map(({ nomb_pago }) => nomb_pago) ?? [];
  await graficoEjes('grafico_dinero', {
    etiquetas,
    leyenda: monedas.length > 1,
    series: (monedas.length ? monedas : sinCobros).map(({ moneda, sumas }) => ({
      nombre: monedas.length > 1 ? moneda : 'Valor',
      tipo: 'columna',
      valores: etiquetas.map((forma) => sumas.find(({ nomb_pago }) => nomb_pago === forma)?.valor ?? 0),
    })),
  });
}

/** The money that the user collected in a period, by its form of payment. He signs for it. */
export const resumen_dinero_cobros = {
  resumen: (): Promise<void> => calcular(vista.abrir({ ...periodo })),

  imprimir: sinRepetir(async () => {
    const cobradas = vista.actual()?.estado.monedas?.filter(({ total }) => total > 0) ?? [];
    const { cb_fecha_desde: desde, cb_fecha_hasta: hasta } = periodo;
    if (!cobradas.length)
      return alerta(
        `No existen COBROS CONFIRMADOS almacenados en el móvil. \n\nFecha desde =${desde} \n Fecha hasta = ${hasta}`,
        'Aceptar',
      );
    await imprimirResumen(
      cobradas.map(({ moneda, sumas, total }) => ({
        desde,
        hasta,
        hoy: hoy(),
        hora: horaCobro(),
        moneda: cobradas.length > 1 ? moneda : '',
        sumas: Object.fromEntries(sumas.map(({ forma, valor }) => [forma, valor])) as Record<
          CodigoForma,
          number
        >,
        total,
      })),
    );
  }),

  atras: vista.cerrar,
};
