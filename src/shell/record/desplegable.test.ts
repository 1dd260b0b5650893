import { expect, test } from 'vitest';
import type { Abierta } from '../vista.ts';
import { cargarLista } from './desplegable.ts';
import type { Opcion } from './formulario.ts';

interface Formulario {
  pais: string;
  moneda: string;
  monedas?: Opcion[];
  faltas?: string[];
}

const monedas: Record<string, Opcion[]> = {
  MX: [
    ['MN', 'Pesos'],
    ['US', 'Dólares'],
  ],
  EC: [['US', 'Dólares']],
};

/** A form whose server answers when the test says so. */
function abrir() {
  const respuestas: (() => Promise<void>)[] = [];
  const estado: Formulario = { pais: 'MX', moneda: '' };
  const una = { estado, poner: (cambios) => void Object.assign(estado, cambios) } as Abierta<Formulario>;
  const pedir = () => {
    const { pais } = estado;
    return cargarLista(una, 'moneda', {
      leer: () =>
        new Promise<Opcion[] | undefined>((contestar) => {
          respuestas.push(async () => contestar(monedas[pais]));
        }),
      guardar: (leidas) => ({ monedas: leidas }),
      segun: 'pais',
    });
  };
  return { estado, pedir, respuestas };
}

test('a list that is asked for twice answers once, and never takes a choice back that it offers', async () => {
  const { estado, pedir, respuestas } = abrir();
  const dos = [pedir(), pedir()];
  expect(respuestas.length).toBe(1);
  respuestas[0]?.();
  await Promise.all(dos);
  expect(estado.moneda).toBe('MN');
  const tarde = pedir();
  estado.moneda = 'US';
  respuestas[1]?.();
  await tarde;
  expect(estado.moneda).toBe('US');
});

test('a list for a choice of before neither shows nor chooses', async () => {
  const { estado, pedir, respuestas } = abrir();
  const dos = [pedir()];
  estado.pais = 'EC';
  dos.push(pedir());
  respuestas[1]?.();
  respuestas[0]?.();
  await Promise.all(dos);
  expect([estado.moneda, estado.monedas]).toEqual(['US', monedas.EC]);
  estado.pais = 'MX';
  estado.moneda = '?';
  const otra = pedir();
  respuestas[2]?.();
  await otra;
  expect(estado.moneda, 'one that is no longer offered').toBe('MN');
});
