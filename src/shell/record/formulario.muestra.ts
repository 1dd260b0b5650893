import { html } from 'lit-html';
import { Save } from 'lucide';
import { icono } from '../iconos.ts';
import { crearVista } from '../vista.ts';
import { cabecera } from '../vistas.ts';
import { type Campo, type ConFaltas, campo, exigir, ligado, type Opcion } from './formulario.ts';

interface Gasto extends ConFaltas {
  cliente: string;
  categoria: string;
  fecha: string;
  monto: string;
  correo: string;
  privado: boolean;
  comentario: string;
  factura: string;
}

const factura = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><path fill="#67C0AB" d="M1 0h7v9H1z"/></svg>',
)}`;

const categorias: Opcion[] = [
  ['VIA', 'Viáticos'],
  ['COM', 'Combustible y peajes'],
];

const vacio: Gasto = {
  cliente: '',
  categoria: '',
  fecha: '',
  monto: '',
  correo: '',
  privado: false,
  comentario: '',
  factura: '',
};

const lleno: Gasto = {
  cliente: 'Comercializadora de Productos Alimenticios y Bebidas del Occidente, S.A.P.I. de C.V.',
  categoria: 'COM',
  fecha: '22/12/2026',
  monto: '1250.50',
  correo: 'compras@ñandú.mx',
  privado: true,
  comentario: 'Dos casetas y gasolina.\nSalida a Zapopan.',
  factura: 'factura-0042.jpg',
};

const gasto = crearVista<Gasto>('gasto', (una) => {
  const { comentario, factura: nombre } = una.estado;
  return html`<section id="gasto" class="vista" hidden>
    ${cabecera('Gasto nuevo', {
      controles: html`<button class="simple" aria-label="Guardar" @click=${guardar}>${icono(Save)}</button>`,
    })}
    <div class="contenido">
      <form class="formulario">
        ${campo({
          ...ligado(una, 'cliente'),
          forma: 'traido',
          etiqueta: 'Cliente',
          marcador: 'Elegir cliente',
          abrir: () => una.poner({ cliente: lleno.cliente }),
        })}
        ${campo({ ...ligado(una, 'categoria'), forma: 'lista', etiqueta: 'Categoría', opciones: categorias })}
        <div class="pareja">
          ${campo({ ...ligado(una, 'fecha'), forma: 'fecha', etiqueta: 'Fecha' })}
          ${campo({ ...ligado(una, 'monto'), forma: 'numero', etiqueta: 'Valor' })}
        </div>
        ${campo({ ...ligado(una, 'correo'), forma: 'email', etiqueta: 'Correo', motivo: 'No es una dirección' })}
        ${campo({ ...ligado(una, 'privado'), forma: 'bandera', etiqueta: 'Privado' })}
        ${campo({
          ...ligado(una, 'comentario'),
          forma: 'parrafo',
          etiqueta: 'Comentario',
          nota: `${comentario.length} de 250`,
        })}
        ${campo({
          ...ligado(una, 'factura'),
          forma: 'traido',
          etiqueta: 'Factura',
          marcador: 'Toma una foto o elige un archivo',
          imagen: nombre && factura,
          abrir: () => una.poner({ factura: lleno.factura }),
          quitar: () => una.poner({ factura: '' }),
        })}
      </form>
      <h2 class="titulo-seccion">Otros estados</h2>
      <div class="formulario">${estados.map((uno) => campo({ ...uno, id: `${uno.etiqueta}` }))}</div>
      <div class="formulario marcas-fijas">
        ${campo({ id: 'fija', etiqueta: 'Marca fija', valor: '', escribir: nada, falta: true })}
        ${campo({ id: 'llena', etiqueta: 'Marca fija, ya lleno', valor: 'José', escribir: nada, falta: true })}
      </div>
    </div>
  </section>`;
});

const nada = () => {};

const estados: Campo[] = [
  { id: '', etiqueta: 'Texto bloqueado', valor: 'Mariana Robles', escribir: nada, bloqueado: true },
  {
    id: '',
    etiqueta: 'Lista bloqueada',
    forma: 'lista',
    valor: 'COM',
    opciones: categorias,
    escribir: nada,
    bloqueado: true,
  },
  {
    id: '',
    etiqueta: 'Fecha bloqueada',
    forma: 'fecha',
    valor: '22/12/2026',
    escribir: nada,
    bloqueado: true,
  },
  { id: '', etiqueta: 'Hora', forma: 'hora', valor: '09:05', escribir: nada },
  {
    id: '',
    etiqueta: 'Código desconocido',
    forma: 'lista',
    valor: 'X9',
    opciones: categorias,
    escribir: nada,
  },
  { id: '', etiqueta: 'Texto cambiado', valor: 'Otro nombre', escribir: nada, cambiado: true },
  {
    id: '',
    etiqueta: 'Lista cambiada',
    forma: 'lista',
    valor: 'VIA',
    opciones: categorias,
    escribir: nada,
    cambiado: true,
  },
  {
    id: '',
    etiqueta: 'Interruptor bloqueado',
    forma: 'bandera',
    valor: true,
    escribir: nada,
    bloqueado: true,
  },
];

const esCorreo = (texto: string) => /^\S+@\S+\.\S+$/.test(texto);

function guardar(): void {
  const una = gasto.actual();
  if (!una) return;
  const { cliente, categoria, fecha, monto, correo, comentario, factura } = una.estado;
  const listo = exigir(una, {
    cliente,
    categoria,
    fecha,
    monto: monto && Number(monto),
    correo: esCorreo(correo),
    comentario,
    factura,
  });
  document.title = listo ? JSON.stringify(una.estado) : 'Falta algo';
}

gasto.abrir(location.search ? { ...lleno } : { ...vacio });
