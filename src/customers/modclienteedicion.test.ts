import { expect, test, vi } from 'vitest';
import { iniciarKiv3 } from '../../stand-ins/kiv3/servidor.ts';
import { cambio } from '../shell/cambios.ts';
import { filasDe } from '../shell/filas.ts';
import { sentencia } from '../shell/sentencia.ts';
import { campos } from './cliente.campos.ts';
import { controles, type Editable, editables } from './modclienteedicion.campos.ts';
import {
  cambios,
  claveLista,
  escribir,
  type Formulario,
  formularioDe,
  sinGuardar,
  valorDe,
  zonaDesconocida,
} from './modclienteedicion.reglas.ts';

/** A customer of the north of Guadalajara, in an editor that knows some lists. */
function abierto(): Formulario {
  const fila = { Codigo_pais: 'MX', CODIGO_ESTADO: 'JAL', Codigo_ciudad: 'GDL', CODIGO_SECTOR: 'N' };
  const [ficha] = filasDe(JSON.stringify([fila]), campos) ?? [];
  if (!ficha) throw new Error('The row must be readable');
  return {
    ...formularioDe(ficha),
    listas: {
      'estado|MX': [['JAL', 'Jalisco']],
      'estado|US': [['TX', 'Texas']],
      'ciudad|US|': [],
      'sector|MX|JAL|TON': [['C', 'Centro']],
    },
  };
}

function con(uno: Formulario, ...escritos: [Editable, string][]): Formulario {
  for (const [nombre, valor] of escritos) uno.escrito = escribir(uno, nombre, valor);
  return uno;
}

test('another country empties state and city, and the stored one brings them back', () => {
  const fuera = con(abierto(), ['pais', 'US']);
  expect(cambios(fuera)).toEqual({ pais: 'US', estado: '', ciudad: '' });
  // It stays in the record, so it stays in sight.
  expect(valorDe(fuera, 'sector')).toBe('N');
  expect(claveLista(fuera, 'ciudad')).toBe('ciudad|US|');
  expect(cambios(con(fuera, ['estado', 'TX'], ['pais', 'MX']))).toEqual({});
});

test('a sector that the new city lacks is emptied, and a chosen one can be taken back', () => {
  expect(cambios(con(abierto(), ['ciudad', 'TON']))).toEqual({ ciudad: 'TON', sector: '' });
  expect(cambios(con(abierto(), ['ciudad', 'TON'], ['sector', 'C']))).toEqual({ ciudad: 'TON', sector: 'C' });
  expect(cambios(con(abierto(), ['sector', '']))).toEqual({ sector: '' });
});

test('where the lists of the new place are missing, nobody knows what to store', () => {
  expect(zonaDesconocida(abierto())).toBeUndefined();
  expect(zonaDesconocida(con(abierto(), ['pais', 'US']))).toBeUndefined();
  expect(zonaDesconocida(con(abierto(), ['pais', 'CA']))).toBe('estado');
  expect(zonaDesconocida(con(abierto(), ['ciudad', 'ZAP']))).toBe('sector');
});

test.each(['\n', '\r\n', '\r'])('an address keeps its lines, which the server ends with %j', (final) => {
  const [ficha] = filasDe(JSON.stringify([{ DIRECCION_PRINCIPAL_1: `Calle 5${final}Centro` }]), campos) ?? [];
  expect(ficha && valorDe(formularioDe(ficha), 'direccion1')).toBe('Calle 5\nCentro');
});

test('an Enter typed after a name is not stored with it', () => {
  const uno = con(abierto(), ['rfc', 'XAXX010101000\n'], ['nombreextenso', 'Uno\nDos\n '], ['memo', 'Uno\n']);
  expect(cambios(uno)).toEqual({ rfc: 'XAXX010101000', nombreextenso: 'Uno\nDos', memo: 'Uno\n' });
});

test('only what the server lacks waits for another login', () => {
  const uno = con(
    abierto(),
    ['rfc', 'NUEVO'],
    ['nombre', 'Otra'],
    ['nombre', ''],
    ['pais', 'US'],
    ['estado', 'TX'],
  );
  expect(sinGuardar(uno)).toEqual({ rfc: 'NUEVO', pais: 'US', estado: 'TX' });
  uno.guardado = { ...uno.guardado, rfc: 'NUEVO' };
  expect(sinGuardar(uno)).toEqual({ pais: 'US', estado: 'TX' });
});

test('whatever field was changed, the server is found to have it', async () => {
  const kiv3 = await iniciarKiv3();
  kiv3.sesiones.set('mia', { usuario: 1, empresa: '01', sucursal: '001' });
  const claves: Record<string, string> = { ip_kiv: kiv3.direccion, sesion_kiv: 'mia' };
  vi.stubGlobal('localStorage', { getItem: (clave: string) => claves[clave] ?? null });
  const muestra = (nombre: Editable) => (nombre === 'listaprecios' ? '2' : '2-01');
  const perdidos: string[] = [];
  for (const nombre of editables)
    for (const valor of controles[nombre].forma === 'bandera' ? ['true', 'false'] : [muestra(nombre), '']) {
      const una = cambio({
        tabla: sentencia`CLNT_Ficha_Principal`,
        columnas: campos,
        valores: { [nombre]: valor },
        donde: sentencia`CODIGO_CLIENTE = 'C0002'`,
      });
      await fetch(una.lugar);
      if (!(await una.esta?.({ [nombre]: valor }))) perdidos.push(`${nombre}: ${valor}`);
    }
  await kiv3.cerrar();
  vi.unstubAllGlobals();
  expect(perdidos).toEqual([]);
});
