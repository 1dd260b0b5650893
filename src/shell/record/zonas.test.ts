import { expect, test } from 'vitest';
import { arbolZonas } from './zonas.ts';

test('zones whose country or state has no row of its own are kept, without a name', () => {
  const zona = (nombre: string, clase: string, pais: string, estado = '', ciudad = '') => ({
    nombre,
    clase,
    pais,
    estado,
    ciudad,
  });
  expect(
    arbolZonas([
      zona('Viejo', 'PAIS', 'MX'),
      zona('México', 'País', 'MX'),
      zona('Jalisco', 'ESTAD', 'MX', 'JAL'),
      zona('Zapopan', 'CIUDA', 'MX', 'JAL', 'ZAP'),
      zona('Quito', 'CIUDA', 'EC', 'P', 'UIO'),
      zona('Centro', 'SECTO', 'MX', 'JAL', 'ZAP'),
    ]),
  ).toEqual({
    MX: { nombre: 'México', JAL: { nombre: 'Jalisco', ZAP: { nombre: 'Zapopan' } } },
    EC: { P: { UIO: { nombre: 'Quito' } } },
  });
});
