import './tarjetas.css';
import { html } from 'lit-html';
import { enListado, Listado } from '../shell/list/listado.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { divisas } from '../shell/numeros.ts';
import { pantalla } from '../shell/pantalla.ts';
import { cabe, valorVisible } from '../shell/vistas.ts';
import { type Cuenta, leerCuentas } from './bancos.datos.ts';

/** The server writes names in capitals, which are hard to read. */
const enPalabras = (nombre: string): string =>
  nombre
    .toLowerCase()
    .replace(/^\S|(?<=\s)(?!(?:de|del|la|las|los|el|y) )\S/g, (inicial) => inicial.toUpperCase());

const listado = new Listado<Cuenta>({
  ids: {
    vista: 'bancos',
    buscador: 'filtro_bancos',
    cuenta: 'bancos_num',
    lista: 'g_bancos',
    indices: 'bancos_indices',
  },
  titulo: 'Saldo de Bancos',
  marcador: 'Filtrar cuentas...',
  aspectos: [
    enListado(
      ({ nombre, moneda, saldo }) => html`
        <div class="ficha"><dl class="renglones">
          ${renglon('Cuenta', valorVisible(enPalabras(nombre)))} ${renglon('Moneda', valorVisible(enPalabras(moneda)))}
          ${renglon('Balance', html`<span class="cantidad ${saldo < 0 ? 'error' : ''}">${cabe(divisas(saldo))}</span>`)}
        </dl></div>
      `,
    ),
  ],
  coincide: ({ nombre, moneda }, texto) =>
    [nombre, moneda].some((valor) => valor.toUpperCase().includes(texto.toUpperCase())),
  acciones: { actualizar: saldos },
});

async function saldos(): Promise<void> {
  await listado.cargar(leerCuentas);
}

pantalla(html`${listado.vista}`, saldos);
