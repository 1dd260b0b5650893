import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const aqui = { latitud: -0.18, longitud: -78.48 };

/** A phone that finds out exactly where it is in four seconds, and knows where it was so many seconds ago. */
function telefono(hace: number) {
  const ubicacion = {
    actual: ({ precisa }: { precisa: boolean }) =>
      precisa
        ? new Promise((listo) => setTimeout(() => listo(aqui), 4000))
        : Promise.resolve({ ...aqui, momento: Date.now() - hace * 1000 }),
  };
  vi.stubGlobal('window', { puente: { ubicacion } });
}

test.each([
  ['a rough position is enough at a door', 50, false, { lat: -0.18, long: -78.48 }],
  ['where the phone was before says nothing', 70, false, undefined],
  ['an exact position takes its time', 0, true, undefined],
])('%s', async (_, hace, precisa, lugar) => {
  vi.useFakeTimers();
  telefono(hace);
  vi.resetModules();
  const { posicionActual } = await import('./posicion.ts');
  const posicion = posicionActual(3000, precisa);
  await vi.advanceTimersByTimeAsync(3000);
  expect(await posicion).toEqual(lugar && { ...lugar, time: Date.now() - 3000 - hace * 1000 });
});

test.each([
  ['prompt', { lat: -0.18, long: -78.48 }],
  ['granted', undefined],
])('a browser whose leave is "%s" and that measures after ten seconds', async (state, lugar) => {
  vi.useFakeTimers();
  const coords = { latitude: -0.18, longitude: -78.48 };
  const getCurrentPosition = (listo: (posicion: object) => void) =>
    setTimeout(() => listo({ coords, timestamp: 7 }), 10_000);
  vi.stubGlobal('window', {});
  vi.stubGlobal('navigator', {
    permissions: { query: async () => ({ state }) },
    geolocation: { getCurrentPosition },
  });
  vi.resetModules();
  const { posicionActual } = await import('./posicion.ts');
  const posicion = posicionActual(3000);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await posicion).toEqual(lugar && { ...lugar, time: 7 });
});
