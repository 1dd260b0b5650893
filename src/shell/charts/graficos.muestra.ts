import { html } from 'lit-html';
import { fragmento } from '../fragmento.ts';
import { color_chart } from '../numeros.ts';
import { graficoEjes, graficoPastel } from './graficos.ts';

const meses = ['Ene', 'Feb', 'Mar', 'Abr', 'May', 'Jun', 'Jul', 'Ago', 'Sep', 'Oct', 'Nov', 'Dic'];
const clientes = [
  'Cremería <i>El Roble</i>',
  'Hotel San Miguel',
  'Abarrotes Doña Lupita',
  'Comedor escolar La Esperanza',
];

const cajas = ['columnas', 'negativos', 'lineas', 'dos-ejes', 'apiladas', 'discos', 'gastos', 'pedidos'];
document.body.append(
  fragmento(html`
    <main class="contenido" style="display: grid; grid-template-columns: repeat(auto-fit, minmax(330px, 1fr)); gap: 16px; padding: 16px">
      ${cajas.map((id) => html`<section id=${id} class="tarjeta" style="height: 300px; min-width: 0"></section>`)}
    </main>
  `),
);

graficoEjes('columnas', {
  etiquetas: meses,
  series: [
    {
      nombre: 'Valor',
      tipo: 'columna',
      color: color_chart(1),
      valores: meses.map((_, n) => 120_000 + n * 9000),
    },
  ],
  ayuda: true,
});
graficoEjes('negativos', {
  etiquetas: clientes,
  series: [{ nombre: 'Valor', tipo: 'columna', color: color_chart(2), valores: [15_400, -3200, 8100, 2600] }],
  ayuda: true,
});
graficoEjes('lineas', {
  etiquetas: meses,
  series: ['Cerrados', 'Abiertos', 'Nuevos'].map((nombre, serie) => ({
    nombre,
    tipo: 'linea',
    valores: meses.map((_, n) => (serie === 1 && n % 5 === 2 ? null : 20 + ((n * 7 + serie * 11) % 23))),
  })),
  giro: 90,
  leyenda: true,
  ayuda: true,
});
graficoEjes('dos-ejes', {
  etiquetas: clientes,
  series: [
    { nombre: 'Casos', tipo: 'columna', color: '#4F81BC', valores: [12, 9, 4, 3] },
    { nombre: 'Promedio', tipo: 'linea', color: '#C0504E', valores: [31, 64, 12, 90], segundoEje: true },
  ],
  ejeY: [{ type: 'value' }, { type: 'value' }],
  leyenda: true,
});
graficoEjes('apiladas', {
  etiquetas: ['A', 'B', 'C', 'D'],
  series: [
    { nombre: 'Con casos', tipo: 'apilada', valores: [4, 8, 3, null] },
    { nombre: 'Sin casos', tipo: 'apilada', valores: [10, 22, 17, 5] },
  ],
  giro: 0,
  leyenda: true,
});
graficoPastel('discos', {
  partes: [
    { nombre: 'Libre', valor: 312.5 },
    { nombre: 'Ocupado', valor: 187.5 },
  ],
  etiqueta: ({ nombre, valor }) => `${nombre} ${valor} Gb.`,
  separado: true,
});
graficoPastel('gastos', {
  partes: [
    { nombre: 'Transporte', valor: 42 },
    { nombre: 'Hospedaje', valor: 20 },
    { nombre: 'Alimentacion', valor: 30 },
    { nombre: 'Otros', valor: 8 },
  ],
  etiqueta: (_, porcentaje) => `${porcentaje}%`,
  dentro: true,
  leyenda: ({ nombre }) => nombre,
});
graficoPastel('pedidos', {
  partes: [
    { nombre: 'Pendientes', valor: 2 },
    { nombre: 'Realizados', valor: 0 },
  ],
  etiqueta: (_, porcentaje) => `${porcentaje}%`,
  dentro: true,
  leyenda: ({ nombre, valor }) => `${valor} ${nombre}`,
});
