import { expect, test } from 'vitest';
import { fechasDeHoy } from './documento.reglas.ts';
import type { Formulario } from './estado.ts';

test.each([
  ['passed', '18/03/2026', '19/03/2026', { fecha_pedido: '21/03/2026', hora: '09:05', fecha_entrega: '' }],
  ['of today', '21/03/2026', '21/03/2026', {}],
  [
    'passed, for a delivery to come',
    '18/03/2026',
    '01/04/2026',
    { fecha_pedido: '21/03/2026', hora: '09:05' },
  ],
  ['to come', '01/04/2026', '02/04/2026', {}],
  ['passed, without a delivery', '18/03/2026', '', { fecha_pedido: '21/03/2026', hora: '09:05' }],
])(
  'on another day a document whose dates are %s goes on with what can be',
  (_, fecha_pedido, fecha_entrega, cambios) => {
    const uno = { fecha_pedido, fecha_entrega } as Formulario;
    expect(fechasDeHoy(uno, new Date(2026, 2, 21, 9, 5))).toEqual(cambios);
  },
);
