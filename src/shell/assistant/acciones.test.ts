import { expect, test } from 'vitest';
import { direccionAccion } from './acciones.reglas.ts';

test.each([
  ['OpcionesChat', ['Ana & José=1'], 'mensajes?Nomb=Ana%20%26%20Jos%C3%A9%3D1'],
  ['OpcionesCotizacion', ['NuevaCotiz'], 'pedidos?vista=_COTIZACION&Cambio=NuevaCotiz'],
  [
    'OpcionesTablero',
    ['ClienteVentasAnual', 'G', '', 100],
    'tablero?Sec=ClienteVentasAnual&Tipo=G&numero=100',
  ],
  ['OpcionesTablero', ['ClienteVentasAnual', 'T'], 'tablero?Sec=ClienteVentasAnual&Tipo=T'],
  ['OpcionesPedidos', [], 'pedidos'],
  ['constructor', ['x'], undefined],
])('%s %j opens %s', (accion, valores, direccion) => {
  expect(direccionAccion(accion, JSON.stringify(valores))).toBe(direccion);
});
