import { html } from 'lit-html';
import { elemento, porId } from '../shell/fragmento.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modinv } from './modinv.ts';
import { ponerPrecios } from './productos.datos.ts';

/** A document that picks products at prices of its own, as orders, packing and transfers do. */
const distribuidor = { vCli_ID: 'C0002', vCli_Lista: '4' };

modinv.vars.callback_pre_render = async (filas) => {
  if (await ponerPrecios(filas, distribuidor, 'pesos a distribuidor')) modinv.fn.render(filas);
};

const elegir = () =>
  modinv.fn.busqueda(
    '2',
    'documento',
    undefined,
    ({ datos }) => {
      porId('lineas')?.append(elemento(html`<li>${datos.c1} ${datos.pu} ${datos.moneda}</li>`));
      modinv.aux.atras();
    },
    '&vNoBloq=1',
    'INACTIVE',
    'pedidos',
  );

pantalla(
  html`<main id="documento" class="vista">
    <button @click=${elegir}>Agregar producto</button>
    <button id="vaciar" @click=${modinv.aux.vaciar}>Otro cliente</button>
    <ul id="lineas"></ul>
  </main>`,
  () => {},
);
