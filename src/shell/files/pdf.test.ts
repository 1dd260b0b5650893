import { expect, test } from 'vitest';
import { PaginaPdf } from './pdf.ts';

test('the index leads to every object, pictures of any bytes included', () => {
  const pagina = new PaginaPdf(210, 297);
  pagina.texto('Año (2024) – 50 € 漢', 20, 20, 40);
  pagina.foto('\u00ff\u00d8endobj\n9 0 obj\u00ff\u00d9', [2, 1], [20, 40, 170, 85]);
  const archivo = pagina.archivo();
  expect(archivo).toMatch(/\/Im1 6 0 R.*\/Im1 Do/s);
  expect(archivo).toContain('(A\u00f1o \\(2024\\) \u0096 50 \u0080 ?) Tj');

  const indice = Number(/startxref\n(\d+)/.exec(archivo)?.[1]);
  const [, , , ...lugares] = archivo.slice(indice).split('\n');
  const objetos = lugares.slice(0, 6).map((lugar) => archivo.slice(Number(lugar.slice(0, 10))).slice(0, 7));
  expect(objetos).toEqual([1, 2, 3, 4, 5, 6].map((n) => `${n} 0 obj`));
});
