import { beforeAll, expect, test } from 'vitest';
import { leerEtiqueta } from '../../tests/etiquetas.ts';
import { type Caja, leerCaja } from './caja.datos.ts';
import { etiquetaCliente, etiquetaPrincipal, gtinDe, paraImpresora } from './etiquetas.reglas.ts';
import { paraEtiqueta } from './monitor.reglas.ts';
import { rotulos } from './rotulos.ts';

const ajustes = {
  velocidad: '8',
  prefijoGS1: '1234567',
  empresa: 'Compañía ~JA ^XZ',
  logo: rotulos.marca,
};

const caja = (cambios: object = {}): Caja =>
  leerCaja(
    JSON.stringify({
      numero_caja: 305,
      nombre_caja: 'Piña ^XZ ~JA _5E & “Miel” 50%',
      pesoneto_caja: 40,
      ItemCode_Producto_caja: '00089',
      PackingProveedor: 4812,
      nomclienteasig_caja: 'Comercializadora Peña & Hijos de la Sierra Madre Occidental, S.A. de C.V.',
      nomtranspasig_caja: 'Fletes Rápidos',
      OrdenCompra: 'PO ^FS #7+1',
      ModeloEtiquetaMovil_caja: '2',
      FechaEmpaque_caja: '01/03/2026',
      FechaCaducidad_caja: '15/03/2026',
      ...cambios,
    }),
  ) as Caja;

/** The label as it lies in front of a scanner. */
const impresa = (zpl: string) => leerEtiqueta(paraImpresora(zpl).replaceAll('*', '+'));

// What draws the labels takes longer to begin than for any of them.
beforeAll(async () => void (await impresa('^XA^FDA^FS^XZ')), 60_000);

test.each(
  ['305', '1234567', '1234567890123'].flatMap((numero) =>
    ['principal', '1', '2', '3'].map((modelo) => [modelo, numero] as const),
  ),
)('label %s of box %s says what the box is, whatever its names hold', async (modelo, numero_caja) => {
  const una = caja({ numero_caja, ModeloEtiquetaMovil_caja: modelo });
  const zpl = (modelo === 'principal' ? etiquetaPrincipal : etiquetaCliente)(una, ajustes);
  const fechas = modelo === '2' ? '(17)260315(13)260301' : '';
  expect(await impresa(zpl)).toEqual([`(01)91234567000896${fechas}(3202)004000(21)0004812${numero_caja}`]);
});

test('the code is written as printers want it, and names as the label server reads them', () => {
  const zpl = etiquetaPrincipal(caja({ nombre_caja: 'Piña * ^ & 5%' }), ajustes);
  expect(zpl).toContain('^FT380,544^BCR,,N,N^FD>;>8019123456700089632020040002100048123>605^FS');
  expect(zpl).toContain('^FT701,211^A0R,51,50^FB780,1,0,C^FH^FDPi%F1a _2A _5E %26 5_25^FS');
  expect(paraImpresora(zpl)).toContain('Pi_F1a _2A _5E _26 5_25');
  expect(zpl).toContain('^FT538,842^A0R,71,70^FH^FD40 Lb ^FS');
});

test.each([
  ['0305', '305'],
  ['1305', '1305'],
])('a box that was found as %s is %s on its label', (buscada, numero) => {
  const lugar = { packing: '4812', caja: buscada, empresa: '01', tipo: 'OC' } as const;
  expect(paraEtiqueta({ ...lugar, registro: caja() }).numero).toBe(numero);
});

test('check digits complete the sum to a multiple of ten', () => {
  expect(gtinDe('1234567', '00089')).toBe('91234567000896');
  expect(gtinDe('1234567', '00007')).toBe('91234567000070');
});

test('a heavy box and a long number leave the frame and the bars alone', () => {
  const zpl = (pesoneto_caja: number) =>
    etiquetaCliente(caja({ numero_caja: 123456789, pesoneto_caja }), ajustes);
  expect(zpl(123.45)).toContain('^A0R,71,70^FH^FD123.45 Lb^FS');
  expect(zpl(1234.56)).toContain('^A0R,71,62^FH^FD1234.56 Lb^FS');
  expect(zpl(40)).toContain('^FT320,77^A0R,41,34^FH^FD456789^FS');
});

test('a date that is missing leaves out its element alone, and a weight is cut', async () => {
  const sinCaducidad = caja({ FechaCaducidad_caja: '00/00/00', pesoneto_caja: 12.567 });
  const [leida] = await impresa(etiquetaCliente(sinCaducidad, ajustes));
  expect(leida).toBe('(01)91234567000896(13)260301(3202)001256(21)0004812305');
  const [vacia] = await impresa(etiquetaPrincipal(caja({ pesoneto_caja: '' }), ajustes));
  expect(vacia).toContain('(3202)000000(21)');
  const deOtro = caja({ FechaEmpaque_caja: '03/01/26', FechaCaducidad_caja: '15-03-2026' });
  expect(etiquetaCliente(deOtro, ajustes)).toBe(etiquetaCliente(caja(), ajustes));
  // One without its zeros would move all that follows it in the code.
  expect(() => etiquetaCliente(caja({ FechaEmpaque_caja: '1/3/2026' }), ajustes)).toThrow('fechas');
});

test('the customer label names the subcustomer and his own code, the principal one never does', () => {
  const una = caja({
    nomclienteasig_caja: 'Norte',
    NombreSubcliente: 'Tienda 4',
    Cod_Prod_Cliente_caja: 'AV-48',
  });
  expect(etiquetaCliente(una, ajustes)).toMatch(/FDTienda 4\^.*FDAV-48\^/);
  expect(etiquetaPrincipal(una, ajustes)).toMatch(/FDNorte\^.*FD00089\^/);
});

test.each([
  ['a company without a prefix', {}, { prefijoGS1: '' }],
  ['a product code that is too long', { ItemCode_Producto_caja: '123456' }, {}],
  ['a box without a packing', { PackingProveedor: null }, {}],
  ['a weight that no code can hold', { pesoneto_caja: 10_000 }, {}],
  ['a weight that is no number', { pesoneto_caja: '12,5' }, {}],
])('no label is made for %s', (_, cambios, otros) => {
  expect(() => etiquetaPrincipal(caja(cambios), { ...ajustes, ...otros })).toThrow('no se puede etiquetar');
});

test('a name that has no room says so and keeps its size, and never begins a second line', () => {
  const nombre_caja = `Camarón blanco ${'pelado y desvenado '.repeat(6)}21/25`;
  const [, escrito = ''] =
    /\^FT701,211.*?\^FD(.*?)\^FS/.exec(etiquetaPrincipal(caja({ nombre_caja }), ajustes)) ?? [];
  expect(escrito).toMatch(/^Camar%F3n blanco pelado.*\.\.\. 21\/25$/);
  expect(etiquetaPrincipal(caja({ nombre_caja: 'Res\\&Cerdo\r\nfresco' }), ajustes)).toContain(
    'Res/%26Cerdo fresco',
  );
});

test('a high logo moves down as far as the label has room for it', () => {
  const logo = '02700,02700,15,:Z64:eJw=:0000';
  expect(etiquetaPrincipal(caja(), { ...ajustes, logo })).toContain(`^FO679,110^GFA,${logo}`);
  expect(etiquetaPrincipal(caja(), { ...ajustes, logo: '' })).toContain('^FO692,110^GFA,^XZ');
});
