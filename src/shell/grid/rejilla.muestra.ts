import { html, render } from 'lit-html';
import { cifra } from '../numeros.ts';
import { type FormaRejilla, rejilla } from './rejilla.ts';

interface Cliente {
  nombre: string;
  zona: string;
  facturas: number;
  vigente: number;
  vencido: number;
}

const nombres = [
  'Abarrotes Doña Lupita',
  'Comedor escolar La Esperanza',
  'Hotel San Miguel',
  'Ñandú',
  'Bar 2',
];
const clientes = (cuantos: number): Cliente[] =>
  Array.from({ length: cuantos }, (_, n) => ({
    nombre: `${nombres[n % nombres.length]} ${n + 1}`,
    zona: ['Norte', 'Sur'][n % 2] ?? '',
    facturas: n % 7,
    vigente: n === 3 ? Number.NaN : n * 1250.1,
    vencido: n % 5 ? 0.1 : -20_500.25,
  }));

let abiertas = 0;
const alAbrir = ({ nombre }: Cliente) => {
  abiertas++;
  document.title = `${abiertas} ${nombre}`;
};

const tabla: FormaRejilla<Cliente> = {
  llena: true,
  ordenable: true,
  columnas: [
    { titulo: 'Cliente', valor: ({ nombre }) => nombre, ancho: '40%', total: 'cuenta' },
    { titulo: 'Facturas', valor: ({ facturas }) => facturas, escribir: cifra, total: 'suma' },
    { titulo: 'Vigente', valor: ({ vigente }) => vigente },
    { titulo: 'Vencido', valor: ({ vencido }) => vencido, total: 'suma' },
  ],
  alAbrir,
};

const fichas: FormaRejilla<Cliente> = {
  grupo: { de: ({ zona }) => zona, encabezado: (zona, filas) => html`${zona} (${filas.length})` },
  columnas: [
    { celda: ({ facturas }) => facturas, ancho: '65px', alinear: 'centro' },
    {
      celda: ({ nombre, facturas }) =>
        html`<b>${nombre}</b><br />Facturas: ${facturas}${facturas ? html` <button data-abrir style="float: right">Ver</button>` : ''}`,
    },
  ],
  abre: ({ facturas }) => facturas > 0,
  alAbrir,
};

// The address tells how many rows there are.
const filas = clientes(Number(location.search.slice(1) || 60));
const inicio = performance.now();
render(
  html`
    <section class="vista" style="flex: 1; display: flex; flex-direction: column; min-height: 0">${rejilla(tabla, filas)}</section>
    <main class="contenido"><p style="height: 100px">Fichas</p>${rejilla(fichas, filas)}</main>
  `,
  document.body,
);
performance.measure('rejillas', { start: inicio });
