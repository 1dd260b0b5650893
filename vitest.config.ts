import { defineConfig } from 'vitest/config';

const pantallas = '**/*.pantalla.test.ts';
const fuera = ['node_modules/**', 'dist/**'];
/** A fault shows at once; a busy machine only needs longer. */
const limites = { testTimeout: 180_000, hookTimeout: 180_000 };

export default defineConfig({
  test: {
    // Each file of the screens keeps a browser busy beside itself.
    maxWorkers: '75%',
    projects: [
      {
        test: {
          name: 'reglas',
          include: ['**/*.test.ts'],
          exclude: [pantallas, ...fuera],
          setupFiles: ['tests/reloj.ts', 'tests/sinNavegador.ts'],
          // The stand-ins' own tests hold what they answer by themselves.
          env: { OTRO: '' },
          ...limites,
        },
      },
      {
        test: {
          name: 'pantallas',
          include: [pantallas],
          exclude: fuera,
          globalSetup: 'tests/preparar.ts',
          setupFiles: 'tests/reloj.ts',
          // What they try runs in the browser; the stand-ins need to be loaded only once.
          isolate: false,
          ...limites,
          // One slow moment of the machine isn't a fault; a fault fails twice.
          retry: 1,
          // As long as the tests wait for elements: the machine may be busy.
          expect: { poll: { timeout: 20_000 } },
        },
      },
    ],
  },
});
