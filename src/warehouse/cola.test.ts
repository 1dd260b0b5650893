import { expect, test, vi } from 'vitest';
import { alAbrir, alDejar, alTomar, dudosaHasta } from './cola.reglas.ts';
import { type Cambio, Cola, type Respuesta } from './cola.ts';

const sumar = (mas: number) => ({ mas });
const luego = (milisegundos: number) => new Promise((listo) => setTimeout(listo, milisegundos));

/** A server that has room for so much in each line, and an odd line to it: every third answer is lost. */
function servidor(maximo = Number.POSITIVE_INFINITY) {
  const tiene: string[] = [];
  let peticiones = 0;
  const enviar = async (linea: number, cantidad: string): Promise<Respuesta> => {
    const numero = ++peticiones;
    await luego((numero * 7) % 11);
    if (Number(cantidad) > maximo) return { motivo: 'No cabe' };
    tiene[linea] = cantidad;
    return numero % 3 ? { motivo: '' } : { hasta: 0 };
  };
  return { tiene, enviar, cuantas: () => peticiones };
}

const vacias = (cuantas: number) =>
  Array.from({ length: cuantas }, () => ({ cantidad: '0', tiene: '0', sueltas: [] }));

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
      return {};
    },
    () => {},
    20,
  );
  cola.cambiar(0, sumar(1));
  expect([await cola.terminar(), cola.sinRespuesta, cola.porEnviar]).toEqual([false, true, 1]);
  expect(cola.lineas[0]?.sueltas, 'it never got there').toEqual([]);
  cola.detener();
  await luego(50);
  expect(enviados).toBe(1);
});

test('whoever waits hears that something was refused once the server has the rest', async () => {
  const enviar = async (linea: number) => {
    if (!linea) return { motivo: 'No cabe' };
    await luego(20);
    return { motivo: '' };
  };
  const cola = new Cola(vacias(2), enviar, () => {});
  for (const linea of [0, 1]) cola.cambiar(linea, sumar(1));
  expect([await cola.reposar(async () => {}), cola.porEnviar]).toEqual([false, 0]);
});

test('before a document ends, the server gets the totals again where something else may have come', async () => {
  const tiene = ['0', '0', '0', '7', '5', '8'];
  const rechazos: string[] = [];
  const asentar = () => cola.asentar((linea, motivo) => rechazos.push(`${linea}: ${motivo}`));
  let respuesta: Respuesta = { hasta: Date.now() + 60_000 };
  const enviados: [number, string][] = [];
  const enviar = async (linea: number, cantidad: string) => {
    enviados.push([linea, cantidad]);
    if ('hasta' in respuesta || !respuesta.motivo) tiene[linea] = cantidad;
    return respuesta;
  };
  const abiertas = tiene.map((una) => ({ cantidad: '0', tiene: una, sueltas: [] }));
  const dejada = { cantidad: '0', tiene: '6', sueltas: [{ cantidad: '8', hasta: 0 }] };
  const cola = new Cola([...abiertas.slice(0, -1), dejada], enviar, () => {}, 1);
  for (const linea of [0, 1, 3]) cola.cambiar(linea, sumar(1));
  await cola.terminar();
  respuesta = { motivo: '' };
  await terminar(cola);
  expect(cola.dudosaHasta, 'the same again changes nothing').toBe(0);
  cola.cambiar(0, sumar(9));
  cola.cambiar(1, { total: '0' });
  cola.cambiar(2, sumar(3));
  await terminar(cola);
  expect(cola.dudosaHasta).toBeGreaterThan(Date.now());
  // The requests without an answer are done now.
  Object.assign(tiene, ['1', '1']);
  enviados.length = 0;
  expect(await asentar()).toBe(true);
  expect([tiene, enviados]).toEqual([
    ['10', '0', '3', '1', '5', '6'],
    [
      [0, '10'],
      [1, '0'],
      [5, '6'],
    ],
  ]);
  const contadas = cola.lineas.map(({ cantidad }) => cantidad);
  expect(contadas, 'nobody has counted the last ones').toEqual(['10', '0', '3', '1', '0', '0']);
  respuesta = { motivo: 'No cabe' };
  expect(await asentar()).toBe(false);
  expect(rechazos).toEqual(['0: No cabe', '1: No cabe']);
});

test('what was on its way when the app ended may still come', async () => {
  const abrir = (lineas: ConstructorParameters<typeof Cola>[0], respuesta?: Respuesta) =>
    new Cola(
      lineas,
      () => (respuesta ? Promise.resolve(respuesta) : new Promise(() => {})),
      () => {},
    );
  const cola = abrir(vacias(1));
  cola.cambiar(0, sumar(1));
  const otra = abrir(cola.lineas, { motivo: '' });
  await otra.cambiar(0, { total: '4' });
  expect(otra.dudosaHasta).toBeGreaterThan(Date.now());
});

/**
 * A user counts, leaves his document and comes back, and his app ends, while the server gets to what he sent at once, late or
 * never. The result is what it has when he confirms, and what it should have.
 */
async function jornada(semilla: number): Promise<{ tiene: number[]; deberia: number[] }> {
  let ultimo = semilla;
  const suerte = () => {
    ultimo = (ultimo * 48271) % 2147483647;
    return ultimo / 2147483647;
  };
  const tiene = ['5', '0', '8'];
  const deberia = [...tiene];
  const enviar = async (linea: number, cantidad: string): Promise<Respuesta> => {
    const hasta = Date.now() + 20_000;
    const hacer = () => {
      tiene[linea] = cantidad;
    };
    const fin = suerte();
    if (fin > 0.9) return {};
    if (fin > 0.6) {
      if (suerte() < 0.7) setTimeout(hacer, 19_999 * suerte());
      await luego(3000 * suerte());
      return { hasta };
    }
    await luego(500 * suerte());
    if (fin < 0.5 || suerte() < 0.5) hacer();
    await luego(500 * suerte());
    return fin < 0.5 ? { motivo: '' } : { hasta: 0 };
  };
  const nueva = (lineas: ConstructorParameters<typeof Cola>[0]) => new Cola(lineas, enviar, () => {});
  let cola = nueva(tiene.map((una) => ({ cantidad: '0', ...alAbrir(Number(una)) })));
  const cambiar = async (linea: number, cambio: Cambio) => {
    const suya = cola;
    await suya.cambiar(linea, cambio);
    if (suya === cola) deberia[linea] = cola.lineas[linea]?.cantidad ?? '';
  };
  for (let paso = 0; paso < 12; paso++) {
    const { lineas } = cola;
    const que = suerte();
    if (que < 0.7) cambiar(paso % 3, que < 0.5 ? sumar(1) : { total: String(paso) });
    else {
      cola.detener();
      const termino = que < 0.8;
      cola = nueva(
        termino
          ? lineas
          : lineas.map((una, n) => ({ cantidad: '0', ...alAbrir(Number(tiene[n]), alDejar(una)) })),
      );
      if (termino)
        for (const [n, { cambios }] of lineas.entries()) for (const uno of cambios) cambiar(n, uno);
    }
    await luego(5000 * suerte());
  }
  const esperarHasta = async (hasta: number) => {
    for (; Date.now() < hasta; await luego(2000)) if (suerte() < 0.2) cambiar(0, sumar(1));
  };
  while (!((await cola.reposar(esperarHasta)) && (await cola.asentar(() => {})))) await luego(100);
  // Its confirmation takes a while too.
  await luego(4000);
  return { tiene: tiene.map(Number), deberia: deberia.map(Number) };
}

test('a document is confirmed with what was counted, whatever becomes of the requests', async () => {
  vi.useFakeTimers();
  for (let semilla = 1; semilla <= 300; semilla++) {
    const fin = jornada(semilla);
    await vi.advanceTimersByTimeAsync(600_000);
    const { tiene, deberia } = await fin;
    expect(tiene, `seed ${semilla}`).toEqual(deberia);
  }
  vi.useRealTimers();
});

const ahora = 1000;
const suelta = (cantidad: string, hasta = ahora + 1) => ({ cantidad, hasta });

test.each([
  ['what the server proposes, or somebody has counted, stays', 5, undefined, { tiene: '5', sueltas: [] }],
  [
    'what was given up and is there does not count',
    4,
    { tiene: '7', sueltas: [suelta('4.00', 1)] },
    { tiene: '7', sueltas: [suelta('4.00', 1)] },
  ],
  [
    'nor does it where the server tells it less exactly',
    2.3499999046,
    { tiene: '7', sueltas: [suelta('2.35', 1)] },
    { tiene: '7', sueltas: [suelta('2.35', 1)] },
  ],
  [
    'what was given up may still come',
    7,
    { tiene: '7', sueltas: [suelta('4'), suelta('3', 1)] },
    { tiene: '7', sueltas: [suelta('4')] },
  ],
  [
    'what somebody else has counted since counts',
    9,
    { tiene: '7', sueltas: [suelta('4')] },
    { tiene: '9', sueltas: [suelta('4')] },
  ],
  [
    'a server that does not tell leaves what it took',
    Number.NaN,
    { tiene: '7', sueltas: [] },
    { tiene: '7', sueltas: [] },
  ],
  ['of an unknown quantity nothing is known', Number.NaN, undefined, { sueltas: [] }],
])('a line is opened: %s', (_caso, anterior, dejado, saldo) => {
  expect(alAbrir(anterior, dejado, ahora)).toEqual(saldo);
});

test.each([
  ['was given up', [{ mas: 1 }], 40_000],
  ['went on without it', [], 1],
])('a quantity without an answer may come for so long when its user %s', (_caso, cambios, falta) => {
  const { sueltas } = alDejar({ tiene: '7', sueltas: [suelta('4')], cambios }, ahora);
  expect(sueltas).toEqual([suelta('4', ahora + falta)]);
});

test.each([
  ['nothing is under way', { tiene: '7', sueltas: [] }, undefined],
  ['the same again changes nothing', { tiene: '7', sueltas: [suelta('7.00')] }, undefined],
  ['another one may come, or be there', { tiene: '7', sueltas: [suelta('4', 5), suelta('3', 2)] }, 5],
  ['nobody knows what should be there', { sueltas: [suelta('4')] }, undefined],
  ['a newer one came after all of them', alTomar({ sueltas: [suelta('4', 5)] }, '6', 5), undefined],
  ['a newer one came while they may be under way', alTomar({ sueltas: [suelta('4', 5)] }, '6', 4), 5],
])('until when a line is in doubt: %s', (_caso, saldo, hasta) => {
  expect(dudosaHasta(saldo)).toBe(hasta);
});
