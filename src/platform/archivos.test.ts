import { afterEach, expect, test, vi } from 'vitest';
import { nombreSeguro } from './archivos.ts';

afterEach(() => {
  vi.unstubAllGlobals();
});

test('nobody finds a file in a folder that is being emptied', async () => {
  const disco = new Set(['casos/57.pdf']);
  const tarde = <T>(hacer: () => T) =>
    new Promise<T>((listo) => {
      setTimeout(() => listo(hacer()), 20);
    });
  const archivos = {
    listar: async () => [...disco].map((ruta) => ruta.replace('casos/', '')),
    borrar: (ruta: string) => tarde(() => disco.delete(ruta)),
    escribir: async (ruta: string) => disco.add(ruta),
  };
  vi.stubGlobal('window', { puente: { archivos } });
  vi.resetModules();
  const casos = (await import('./archivos.ts')).carpeta('casos');
  casos.vaciar();
  const guardado = casos.escribir('58.pdf', new Blob());
  expect(await casos.existe('57.pdf')).toBe(false);
  await guardado;
  expect(await casos.existe('58.pdf')).toBe(true);
});

test.each([
  ['Disco Duro S.O  (500 GB).pdf', 'Disco Duro S.O  (500 GB).pdf'],
  ['../../otra/carpeta', '-.-otra-carpeta'],
  ['..', '-'],
  ['C:\\Ventas 01/2024?.xls', 'C--Ventas 01-2024-.xls'],
  ['un\u0000nombre\n\u202etxt.exe', 'un-nombre--txt.exe'],
  [' Total S.A..pdf ', 'Total S.A.pdf'],
  ['', '-'],
])('%j makes the file name %j', (texto, nombre) => {
  expect(nombreSeguro(texto)).toBe(nombre);
});
