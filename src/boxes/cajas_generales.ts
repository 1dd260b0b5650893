import { html, render } from 'lit-html';
import { dispositivoListo } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { elemento } from '../shell/fragmento.ts';
import { enListado, Listado } from '../shell/list/listado.ts';
import { pantalla } from '../shell/pantalla.ts';
import { sesion } from '../shell/sesion.ts';
import { ListadoPedidosCajasGenerales, type Pedido } from './generales.datos.ts';
import { modcajasgen, retomarFaltantes } from './generales.ts';
import { filaPedido } from './generales.vistas.ts';
import { porHacer } from './monitor.vistas.ts';

const porDefecto = { msj_audio: 'true', speed_print: '4', modo_scanCG: 'GS1' } as const;

pantalla(html``, () => {
  for (const [clave, valor] of Object.entries(porDefecto) as [keyof typeof porDefecto, string][])
    if (!sesion.tiene(clave)) sesion.escribir(clave, valor);
  dispositivoListo.then(() => puente?.ventana?.orientacion('vertical'));
  // An order that has all its boxes leaves the list, also when one of them lacks its label.
  const pendientes = elemento(html`<div></div>`);
  const listado = new Listado<Pedido>({
    ids: {
      vista: 'modprepbusq',
      buscador: 'modcajas_bus',
      cuenta: 'modconteo_num',
      lista: 'modcajas_lista',
      indices: 'modcajas_indices',
    },
    titulo: 'Cajas Generales',
    marcador: 'Buscar ...',
    aspectos: [enListado(filaPedido)],
    filtro: html`${pendientes}`,
    listar: ListadoPedidosCajasGenerales,
    coincide: ({ cliente, numero }, texto) =>
      `${cliente} ${numero}`.toLowerCase().includes(texto.trim().toLowerCase()),
    alTocar: ({ datos }) => modcajasgen.detalles(datos, () => listado.listar()),
  });
  document.body.append(listado.vista);
  retomarFaltantes((cosas) => render(porHacer(cosas), pendientes));
  listado.listar();
});
