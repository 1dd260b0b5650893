import { expect, test } from 'vitest';
import { Cola } from './cola.ts';

const sumar = (mas: number) => ({ mas });
const luego = (milisegundos: number) => new Promise((listo) => setTimeout(listo, milisegundos));

/** A server that has room for so much in each line, and an odd line to it: every third answer is lost. */
function servidor(maximo = Number.POSITIVE_INFINITY) {
  const tiene: string[] = [];
  let peticiones = 0;
  const enviar = async (linea: number, cantidad: string) => {
    const numero = ++peticiones;
    await luego((numero * 7) % 11);
    if (Number(cantidad) > maximo) return 'No cabe';
    tiene[linea] = cantidad;
    return numero % 3 ? '' : undefined;
  };
  return { tiene, enviar, cuantas: () => peticiones };
}

const vacias = (cuantas: number) =>
  Array.from({ length: cuantas }, () => ({ cantidad: '0', cambios: [], dudosa: false }));

const terminar = async (cola: Cola) => {
  while (!(await cola.terminar())) await luego(1);
};

test('changes that come faster than the answers all count, each on its line and once', async () => {
  const { tiene, enviar, cuantas } = servidor();
  const cola = new Cola(vacias(8), enviar, () => {}, 5);
  const hechos: Promise<string>[] = [];
  for (let n = 0; n < 200; n++) {
    hechos.push(cola.cambiar(n % 8, sumar(1)));
    if (n % 5 === 0) await luego(1);
  }
  await terminar(cola);
  expect(tiene).toEqual(Array(8).fill('25'));
  expect(cola.lineas).toMatchObject(Array(8).fill({ cantidad: '25', cambios: [], quedara: '25' }));
  expect(new Set(await Promise.all(hechos))).toEqual(new Set(['']));
  expect(cuantas(), 'those that have gathered go together').toBeLessThan(200);
});

test('a typed quantity counts in its place among the others, and only what does not fit is refused', async () => {
  const { tiene, enviar } = servidor(12);
  const cola = new Cola(vacias(1), enviar, () => {}, 1);
  const cambios = [sumar(3), { total: '9' }, sumar(2), sumar(2), sumar(1)];
  const hechos = cambios.map((cambio) => cola.cambiar(0, cambio));
  expect(cola.lineas).toMatchObject([{ cantidad: '0', cambios, quedara: '14' }]);
  expect(await Promise.all(hechos)).toEqual(['', '', '', 'No cabe', '']);
  expect([tiene[0], cola.lineas[0]?.cantidad]).toEqual(['12', '12']);
});

test('whoever waits for the server is let go when it does not answer, and what is given up is not sent', async () => {
  let enviados = 0;
  const cola = new Cola(
    vacias(1),
    async () => {
      enviados++;
      return undefined;
    },
    () => {},
    20,
  );
  cola.cambiar(0, sumar(1));
  expect([await cola.terminar(), cola.sinRespuesta, cola.porEnviar]).toEqual([false, true, 1]);
  cola.cerrar();
  await luego(50);
  expect(enviados).toBe(1);
});

test('whoever waits hears that something was refused once the server has the rest', async () => {
  const enviar = async (linea: number) => (linea ? luego(20).then(() => '') : 'No cabe');
  const cola = new Cola(vacias(2), enviar, () => {});
  for (const linea of [0, 1]) cola.cambiar(linea, sumar(1));
  expect([await cola.terminar(), cola.porEnviar]).toEqual([false, 0]);
});

test('before a document ends, the server has the totals on the screen, whatever it did late', async () => {
  const tiene: string[] = [];
  let respondidas = 0;
  const rechazos: string[] = [];
  const asentar = () => cola.asentar((linea, motivo) => rechazos.push(`${linea}: ${motivo}`));
  let muda = true;
  const enviar = async (linea: number, cantidad: string) => {
    tiene[linea] = cantidad;
    if (muda) return undefined;
    if (++respondidas > 3) return 'No cabe';
    return '';
  };
  const anterior = { cantidad: '0', cambios: [], dudosa: true };
  const cola = new Cola([...vacias(3), anterior], enviar, () => {}, 1);
  cola.cambiar(0, sumar(10));
  cola.cambiar(1, { total: '0' });
  await cola.terminar();
  muda = false;
  await terminar(cola);
  cola.cambiar(2, sumar(3));
  await terminar(cola);
  // Requests that were given up are done now, and the last line was counted by somebody before.
  Object.assign(tiene, ['1', '4', '3', '7']);
  respondidas = 0;
  expect(await asentar()).toBe(true);
  expect([tiene, respondidas], 'what was answered is settled').toEqual([['10', '0', '3', '0'], 3]);
  expect(await asentar()).toBe(false);
  expect(rechazos).toContain('0: No cabe');
});
