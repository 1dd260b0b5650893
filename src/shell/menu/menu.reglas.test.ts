import { expect, test } from 'vitest';
import { type ClaveEdicion, ediciones } from '../ediciones.ts';
import { derechosDe, reglasVisibilidad } from './menu.reglas.ts';

/** Whether an element with these classes shows after all rules; without a rule it keeps showing. */
function visible(clases: string, edicion: ClaveEdicion, ranuras = {}): boolean {
  const fila = ediciones.find((una) => una.edicion === edicion);
  if (!fila) throw new Error(edicion);
  const propias = clases.split(' ');
  return reglasVisibilidad(fila, { yek1: '', yek2: '', CRM0: '', CRM1: '', ...ranuras }).reduce(
    (ve, [accion, tocadas]) =>
      tocadas.split(' ').some((una) => propias.includes(una)) ? accion === 'mostrar' : ve,
    true,
  );
}

test.each([
  ['crm0', 'full', { yek1: 'true', CRM0: '0' }, true],
  ['crm0', 'full', { yek1: 'false', CRM0: '0' }, false],
  ['crm0', 'advanced', { CRM0: '1' }, true],
  ['yek1', 'full', { yek1: 'false' }, false],
  ['yek1', 'advanced', { yek1: 'false' }, true],
  ['yek2', 'management', { yek2: 'true' }, false],
  ['yek3', 'sales', { yek1: 'false', yek2: 'false' }, false],
  ['assets', 'routes', {}, true],
  ['routes', 'manufacturing', {}, false],
  ['advanced', 'standard', {}, false],
  ['full', 'advanced', {}, false],
] as const)('%s in the %s edition with %j: %s', (clases, edicion, ranuras, esperado) => {
  expect(visible(clases, edicion, ranuras)).toBe(esperado);
});

test.each([
  ['pedidos', 'VEPedido'],
  ['pedidos?vista=_COTIZACION&cliente=C0001', 'VECotiza'],
  ['clientes?menu=9&codigo=C0001', 'CBCuotas'],
  ['inventario?menu=15', 'ADFotPro'],
  ['clientes', 'GEAnaCli COClient CBCuotas'],
  ['index', ''],
])('%s needs the right %s', (direccion, derechos) => {
  expect(derechosDe(direccion).join(' ')).toBe(derechos);
});
