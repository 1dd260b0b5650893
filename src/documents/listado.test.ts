import { expect, test } from 'vitest';
import type { Documento } from '../shell/files/documentos.datos.ts';
import { esAjeno, esMioVisible } from './listado.reglas.ts';

const documento = { usuario: '1', visible: 'true', privado: 'false' } as Documento;

test.each<[string, Partial<Documento>, mio: boolean, ajeno: boolean]>([
  ['the user’s own', {}, true, false],
  ['his private one', { privado: 'true' }, false, false],
  ['one that the system doesn’t show', { visible: 'false' }, false, false],
  ['one without flags', { visible: '', privado: '' }, false, false],
  ['another user’s', { usuario: '2' }, false, false],
  ['another user’s private one', { usuario: '2', privado: 'true' }, false, true],
  ['another user’s without flags', { usuario: '2', privado: '' }, false, true],
])('%s', (_, cambios, mio, ajeno) => {
  const uno = { ...documento, ...cambios };
  expect([esMioVisible(uno, '1'), esAjeno(uno, '1')]).toEqual([mio, ajeno]);
});
