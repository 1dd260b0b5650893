import { afterEach, expect, test, vi } from 'vitest';
import { type Escritura, intentar } from './escritura.ts';

const disco = vi.hoisted(() => new Map<string, unknown>());
vi.mock('../platform/cajon.ts', () => ({
  cajon: () => async (_: string, paso: (valores: unknown) => unknown) =>
    paso({
      get: (clave: string) => disco.get(clave),
      put: (valor: unknown, clave: string) => disco.set(clave, valor),
      delete: (clave: string) => disco.delete(clave),
      getAllKeys: () => [],
    }),
}));
vi.mock('./espera.ts', async (original) => ({
  ...(await original<object>()),
  diciendo: (_: string, hacer: () => unknown) => hacer(),
  esperaVisible: () => false,
}));

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

type Valores = Record<string, string>;

/** Numbers from 0 to 1, the same ones for each round. */
function dados(semilla: number): () => number {
  let estado = semilla * 7919;
  return () => {
    estado = (estado * 48_271 + 11) % 2_147_483_647;
    return estado / 2_147_483_647;
  };
}

const segundos = (cuantos: number) => new Promise((seguir) => setTimeout(seguir, 1000 * cuantos));

/** A server with one table, and a line that may break. Both may take their time. */
function servidor(azar: () => number) {
  const filas: Valores[] = [];
  let fiable = false;
  vi.stubGlobal('fetch', async (lugar: string, { signal }: RequestInit) => {
    const { nueva, ...valores } = Object.fromEntries(new URL(lugar).searchParams);
    const hacer = () => {
      if (nueva) filas.push(valores);
      else for (const fila of filas) Object.assign(fila, valores);
    };
    const suerte = fiable ? 0 : Math.floor(12 * azar());
    // It is lost on its way, or does so later than the line breaks.
    if (suerte === 1) setTimeout(hacer, 1000 + 17_000 * azar());
    if (suerte === 2) setTimeout(hacer, 60_000 + 35_000 * azar());
    if (suerte === 2)
      await new Promise((_, fallar) => signal?.addEventListener('abort', () => fallar(signal.reason)));
    await segundos(azar());
    // A proxy gives up, and the server goes on.
    if (suerte === 10) {
      setTimeout(hacer, 65_000 * azar());
      await segundos(30);
      return new Response('', { status: 504 });
    }
    if (suerte === 4) return new Response('', { status: 500 });
    if (suerte === 5) return new Response('[{"ERR":"No"}]');
    if (suerte && suerte < 4) throw new TypeError('Failed to fetch');
    hacer();
    if (suerte === 6) throw new TypeError('Failed to fetch');
    if (suerte === 9 && nueva) return new Response('[{"ERR":"No"}]');
    return new Response(suerte === 7 ? '' : 'OK', { status: suerte === 8 ? 502 : 200 });
  });
  return {
    filas,
    sanar() {
      fiable = true;
    },
    async tiene(valores: Valores): Promise<boolean> {
      await segundos(azar());
      return filas.some((fila) => Object.entries(valores).every(([nombre, valor]) => fila[nombre] === valor));
    },
  };
}

type Servidor = ReturnType<typeof servidor>;

const comun = (valores: Valores, nueva = '') => ({
  lugar: `http://uno/?${new URLSearchParams({ ...(nueva && { nueva }), ...valores })}`,
  leer: (respuesta: string) => respuesta === 'OK' || undefined,
  registro: `uno${nueva}`,
  contenido: JSON.stringify(valores),
  marcar: () => valores,
});

const cambio = (uno: Servidor, valores: Valores): Escritura<Valores> => ({
  ...comun(valores),
  esta: uno.tiene,
});

/** Written anew each time, whether or not it differs. */
const total = (uno: Servidor, { valor }: Valores): Escritura<Valores> => ({
  ...cambio(uno, { valor: String(Number(valor) % 2) }),
  sinPrueba: true,
});

const alta = (uno: Servidor, valores: Valores): Escritura<Valores> => ({
  ...comun(valores, 'si'),
  unaVez: true,
  esta: () => uno.tiene({}),
  corregir: () => ({ cambio: cambio(uno, valores), mientras: valores, despues: valores }),
});

/** Its user saves, corrects and saves again, whatever he reads; at last the line holds, and he goes on until it's stored. */
async function ronda(semilla: number, escribir: typeof alta, inicial: Valores[]) {
  const azar = dados(semilla);
  const uno = servidor(azar);
  uno.filas.push(...inicial);
  disco.clear();
  let valores: Valores = { valor: '0' };
  for (let vez = 1; ; vez++) {
    if (vez === 8) uno.sanar();
    const { fin } = await intentar(escribir(uno, valores));
    if (fin === 'guardado' && vez >= 8) break;
    await segundos(5 * azar());
    if (vez < 8 && (fin === 'guardado' || azar() < 0.4)) valores = { valor: String(vez) };
  }
  // Whatever was still under way has come by then.
  await segundos(200);
  return { quedan: uno.filas, valores: [escribir(uno, valores).contenido] };
}

test.each([
  ['a changed record', cambio, [{ valor: 'antes' }]],
  ['a total', total, [{ valor: '0' }]],
  ['a new record', alta, []],
])(
  '%s ends as it was saved last, however often it was corrected while the server was at it',
  async (_, ...clase) => {
    vi.useFakeTimers();
    vi.stubGlobal('navigator', { onLine: true });
    vi.stubGlobal('localStorage', { getItem: () => '1' });
    for (let semilla = 1; semilla <= 200; semilla++) {
      let fin: Awaited<ReturnType<typeof ronda>> | undefined;
      ronda(semilla, ...clase).then((hecha) => {
        fin = hecha;
      });
      while (!fin) await vi.advanceTimersByTimeAsync(1000);
      expect(
        fin.quedan.map((fila) => JSON.stringify(fila)),
        `round ${semilla}`,
      ).toEqual(fin.valores);
    }
  },
);
