/*
 * Puts a two-entry menu above the list view of `ingreso.ts` as one screen, and in the callback
 * given to `pantalla` ties that module's functions for leaving, interrupting and reading to the
 * shell before it calls `seguir`.
 */
import './transferencias.css';
import { html } from 'lit-html';
import { PackageCheck, Truck } from 'lucide';
import { alCaducar } from '../shell/caducidad.ts';
import { contarEn } from '../shell/lector.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { pantalla } from '../shell/pantalla.ts';
import { vistaMenu } from '../shell/sending/guardados.vistas.ts';
import { traer } from '../shell/traer.ts';
import { dejar, interrumpir, leidos, lista, nuevo_ingreso_list, seguir } from './ingreso.ts';

/** Most who come here receive. */
async function nuevo_egreso(): Promise<void> {
  const egreso = await traer(() => import('./egreso.ts'));
  // Without a module from `traer`, the tap ends here and throws nothing.
  await egreso?.nuevo_egreso();
}

const menu = vistaMenu('Transferencias', [
  [
    '',
    [
      { texto: 'Recibir transferencias', dibujo: PackageCheck, principal: true, alTocar: nuevo_ingreso_list },
      { texto: 'Nueva transferencia', dibujo: Truck, alTocar: nuevo_egreso },
    ],
  ],
]);

pantalla(html`${menu}${lista.vista}`, () => {
  alSalir(dejar);
  alCaducar(interrumpir);
  for (const una of ['v_nevo_ingreso', 'modinv_detalles']) contarEn(una, leidos.leer, leidos.seguir);
  seguir();
});
