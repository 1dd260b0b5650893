import { html, render } from 'lit-html';
import { sumaFecha } from '../tiempo.ts';
import { type FormaGantt, gantt, type TareaGantt } from './gantt.ts';

interface Tarea extends TareaGantt {
  nombre: string;
  prioridad: number;
}

const nombres = [
  'Levantar el inventario de la cámara fría',
  'Instalar',
  'Probar con los usuarios',
  'Capacitación <b>final</b>',
];

const tareas = (cuantas: number, plana: boolean): Tarea[] =>
  Array.from({ length: cuantas }, (_, n) => {
    const inicio = sumaFecha((n * 3) % 80, '04/03/2024');
    const padre = plana || n % 4 === 0 ? undefined : n - (n % 4 === 3 ? 1 : n % 4);
    return {
      id: n,
      nombre: `${n + 1} ${nombres[n % nombres.length]}`,
      inicio: n === 5 ? '00-00-0000' : inicio,
      ...(plana ? { fin: sumaFecha(n % 9, inicio) } : { horas: 8 * (1 + (n % 20)) }),
      avance: n % 4 ? (n % 11) / 10 : Number.NaN,
      padre,
      color: plana ? ['#c42d2c', '#23824a', undefined][n % 3] : undefined,
      prioridad: n % 3,
    };
  });

const forma: FormaGantt<Tarea> = {
  nombre: 'text',
  columnas: [
    { campo: 'id', titulo: 'ID', ancho: 50, alinear: 'centro', celda: ({ id }) => id },
    { campo: 'text', titulo: 'Actividad', ancho: 220, celda: ({ nombre }) => nombre },
    { campo: 'start', titulo: 'Inicio', ancho: 100, oculta: true, celda: ({ inicio }) => inicio },
  ],
};

// The address tells how many tasks there are, and whether they are a tree or sorted.
const [cuantas = '12', plana] = location.search.slice(1).split(',');
const lista = tareas(Number(cuantas), Boolean(plana));
const inicio = performance.now();
render(
  html`<section class="vista">
    ${gantt(plana ? { ...forma, orden: ({ prioridad }) => prioridad } : forma, lista)}
  </section>`,
  document.body,
);
performance.measure('gantt', { start: inicio });
