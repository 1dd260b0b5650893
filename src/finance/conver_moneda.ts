import { html } from 'lit-html';
import { ChevronRight } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { pantalla } from '../shell/pantalla.ts';
import { type ConFaltas, exigir, ligado } from '../shell/record/formulario.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import { formularioArranque } from './arranque.vistas.ts';
import { crearProceso } from './proceso.ts';

/** Which entries are converted. The server wants its words written exactly so. */
interface Modo {
  nombre: string;
  titulo: string;
  encabezado: string;
  /** The first and the last one, where a range is asked for. */
  rango?: [forma: 'numero' | 'fecha', desde: string, hasta: string];
  orden: 'exe' | 'Exe';
  valores(desde: string, hasta: string): Record<string, string>;
}

const modos: Modo[] = [
  {
    nombre: 'Nuevos Asientos',
    titulo: 'Nuevos Asientos',
    encabezado: '',
    orden: 'exe',
    valores: () => ({ Tipo: '1' }),
  },
  {
    nombre: 'Asientos #',
    titulo: 'Asiento #',
    encabezado: 'Asiento #',
    rango: ['numero', 'Desde', 'Hasta'],
    orden: 'Exe',
    valores: (numero1, numero2) => ({ numero1, numero2, tipo: '2' }),
  },
  {
    nombre: 'Fecha Asiento',
    titulo: 'Fecha Asientos',
    encabezado: 'Fechas',
    rango: ['fecha', 'Fecha de Inicio', 'Fecha de Finalización'],
    orden: 'Exe',
    valores: (fecha1, fecha2) => ({ fecha1, fecha2, tipo: '3' }),
  },
  {
    nombre: 'Revertir Todo',
    titulo: 'Revertir Todo',
    encabezado: '',
    orden: 'exe',
    valores: () => ({ Tipo: '4' }),
  },
];

const proceso = crearProceso({
  servicio: 'Cnvr_mnd',
  titulos: ['Conversión de Monedas', 'Conversión de Monedas'],
  encabezados: ['Conversión de Moneda en Proceso', 'Conversión de Moneda Finalizada'],
  enMarcha: 'Conversión de moneda en proceso',
  conPasos: true,
  final: (texto) => texto.replaceAll('|', '\n'),
});

interface Conversion extends ConFaltas {
  modo: Modo;
  desde: string;
  hasta: string;
}

const vista = crearVista<Conversion>('modo', (una) => {
  const { titulo, encabezado, rango } = una.estado.modo;
  const [forma = 'numero', desde = '', hasta = ''] = rango ?? [];
  const campos = [
    { ...ligado(una, 'desde'), forma, etiqueta: desde },
    { ...ligado(una, 'hasta'), forma, etiqueta: hasta },
  ];
  return html`
    <section id="modo" class="vista" hidden>
      ${cabecera(titulo, { volver: () => vista.cerrar() })}
      ${formularioArranque(encabezado, rango ? campos : [], {
        etiqueta: 'Iniciar Conversión',
        arrancando: proceso.arrancando(),
        encender: () => iniciar(una),
      })}
    </section>
  `;
});

/** A number that isn't whole names no entry. */
const sirve = ({ rango }: Modo, valor: string): boolean =>
  !rango || (rango[0] === 'numero' ? /^\s*\d+\s*$/.test(valor) : valor !== '');

async function iniciar(una: Abierta<Conversion>): Promise<void> {
  const { modo, desde, hasta } = una.estado;
  if (proceso.arrancando() || !exigir(una, { desde: sirve(modo, desde), hasta: sirve(modo, hasta) })) return;
  const arranque = proceso.iniciar(modo.orden, modo.valores(desde.trim(), hasta.trim()));
  una.poner({});
  await arranque;
  // Meanwhile the user may have gone to another mode, whose switch waited too.
  vista.actual()?.poner({});
}

const menu = html`
  <section id="conversion" class="vista">
    ${cabecera('Conversión de Monedas')}
    <main class="contenido">
      <h2 class="titulo-seccion">Conversión de Monedas</h2>
      <div class="modos-conversion">
        ${modos.map(
          (modo) =>
            html`<button @click=${() => vista.abrir({ modo, desde: '', hasta: '' })}>
              ${modo.nombre}${icono(ChevronRight)}
            </button>`,
        )}
      </div>
    </main>
  </section>
`;

pantalla(menu, () => {
  proceso.alAbrir();
});
