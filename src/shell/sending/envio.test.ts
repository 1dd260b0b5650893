import { expect, test } from 'vitest';
import { codificarCampo, leerEnvio, trasRotulo } from './envio.reglas.ts';

test.each([
  ['José & Co', 'Jos%E9%20%26%20Co'],
  ['50% | urgente', '50%25%20%7C%20urgente'],
  ['a@b.mx *_+-/', 'a@b.mx%20*_+-/'],
  ['10 € 🚚\n', '10%20%u20AC%20%uD83D%uDE9A%0A'],
])('encodes the typed text %j', (escrito, viaja) => {
  expect(codificarCampo(escrito)).toBe(viaja);
});

const dePedido = trasRotulo('Numero de pedido = ');
const perdido = { fin: 'sin respuesta', pudoLlegar: true };

test.each([
  ['the number', [{ c2: 'OK' }, { c2: 'Numero de pedido = 815' }], { fin: 'aceptado', numero: '815' }],
  [
    'a refusal in the first row',
    [{ c2: 'Error: uno' }, { c2: 'Error: dos' }],
    { fin: 'rechazado', motivo: 'Error: uno' },
  ],
  [
    'a refusal in the second row',
    [{ c2: 'OK' }, { c2: 'Error: sin saldo' }],
    { fin: 'rechazado', motivo: 'Error: sin saldo' },
  ],
  [
    'a session that the server forgot',
    [{ ERR: 'Sesion no valida' }],
    { fin: 'sin respuesta', pudoLlegar: false, motivo: 'Sesion no valida' },
  ],
  ['one row', [{ c2: 'OK' }], perdido],
  ['a label without a number', [{ c2: 'OK' }, { c2: 'Numero de pedido = ' }], perdido],
  ['another document', [{ c2: 'OK' }, { c2: 'Numero de Cotizacion = 7' }], perdido],
  ['rows that are none', [null, 5], perdido],
  ['no list', {}, perdido],
])('reads %s in an answer', (_, respuesta, envio) => {
  expect(leerEnvio(JSON.stringify(respuesta), dePedido)).toEqual(envio);
});

test.each(['', '<html>502 Bad Gateway</html>', '[{"c2":"OK"},{"c2":"Numero de pe'])(
  'never takes %j for an acceptance',
  (texto) => {
    expect(leerEnvio(texto, dePedido)).toEqual(perdido);
  },
);

test('skips what stands between the label and the number of a receipt', () => {
  const texto = `OK Numero de Cobro : ${'x'.repeat(28)} 0042 `;
  expect(leerEnvio(JSON.stringify([{}, { c2: texto }]), trasRotulo('Numero de Cobro : ', 28))).toEqual({
    fin: 'aceptado',
    numero: ' 0042 ',
  });
});
