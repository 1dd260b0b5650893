import { expect, test, vi } from 'vitest';
import {
  codificarCampo,
  leerEnvio,
  limiteDe,
  momentoDe,
  salidaEn,
  sinSaber,
  trasRotulo,
} from './envio.reglas.ts';

test.each([
  ['José & Co', 'Jos%E9%20%26%20Co'],
  ['50% | urgente', '50%25%20%7C%20urgente'],
  ['a@b.mx *_+-/', 'a@b.mx%20*_%2B-/'],
  ['10 € 🚚\n', '10%20%u20AC%20%uD83D%uDE9A%0A'],
])('encodes the typed text %j', (escrito, viaja) => {
  expect(codificarCampo(escrito)).toBe(viaja);
});

const dePedido = trasRotulo('Numero de pedido = ');

test.each([
  ['the number', [{ c2: 'OK' }, { c2: 'Numero de pedido = 815' }], { numero: '815' }],
  ['a refusal in the first row', [{ c2: 'Error: uno' }, { c2: 'Error: dos' }], { motivo: 'Error: uno' }],
  ['a refusal in the second row', [{ c2: 'OK' }, { c2: 'Error: sin saldo' }], { motivo: 'Error: sin saldo' }],
  ['one row', [{ c2: 'OK' }], undefined],
  ['a label without a number', [{ c2: 'OK' }, { c2: 'Numero de pedido = ' }], undefined],
  ['another document', [{ c2: 'OK' }, { c2: 'Numero de Cotizacion = 7' }], undefined],
  ['rows that are none', [null, 5], undefined],
  ['no list', {}, undefined],
])('reads %s in an answer', (_, respuesta, envio) => {
  expect(leerEnvio(JSON.stringify(respuesta), dePedido)).toEqual(envio);
});

test.each(['', '<html>502 Bad Gateway</html>', '[{"c2":"OK"},{"c2":"Numero de pe'])(
  'never takes %j for an acceptance',
  (texto) => {
    expect(leerEnvio(texto, dePedido)).toBeUndefined();
  },
);

test('reads a refusal that names a customer with a tab, which the server writes as it is', () => {
  const respuesta = '[{"c2":"OK"},{"c2":"Error: El\tRoble debe"}]';
  expect(leerEnvio(respuesta, dePedido)).toEqual({ motivo: 'Error: El Roble debe' });
});

test('skips what stands between the label and the number of a receipt', () => {
  const texto = `OK Numero de Cobro : ${'x'.repeat(28)} 0042 `;
  expect(leerEnvio(JSON.stringify([{}, { c2: texto }]), trasRotulo('Numero de Cobro : ', 28))).toEqual({
    numero: ' 0042 ',
  });
});

const perdida = { estado: 0, texto: '' } as const;

test.each([
  ['lost', { fin: 'sin conexión', ...perdida }, false, 20],
  ['given up after a minute', { fin: 'tiempo agotado', ...perdida }, false, 100],
  ['given up by a proxy after a minute', { fin: 'respuesta', estado: 504, texto: '' }, false, 100],
  ['an error page', { fin: 'respuesta', estado: 500, texto: '' }, true, 0],
] as const)(
  'a document whose answer is %s notes until when it may still arrive',
  (_, solicitud, respondio, segundos) => {
    const salio = new Date(2026, 2, 18, 10, 0, 7);
    vi.useFakeTimers({ now: salio });
    const salida = salidaEn(salio);
    if (segundos > 20) vi.advanceTimersByTime(60_000);
    const nota = sinSaber(salida, solicitud, respondio);
    vi.useRealTimers();
    expect(momentoDe(nota)).toBe('18/03/2026 10:00:07');
    expect(limiteDe(nota)).toBe(segundos && salio.getTime() + 1000 * segundos);
  },
);
