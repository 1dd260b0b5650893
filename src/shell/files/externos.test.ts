import { expect, test } from 'vitest';
import { noCabeExterno } from './externos.ts';

test('the server takes files of up to 40 MB', () => {
  expect(noCabeExterno({ size: 41_943_040 } as File)).toBeUndefined();
  expect(noCabeExterno({ size: 41_943_041 } as File)).toBe('Máximo archivos de 40Mb');
});
