/*
 * Turns the catalogues into products and writes all that hangs on them: groups, records, measures,
 * stock, related products, pictures and prices. `productosDe` makes the list once, and the other
 * functions map over it, many of them choosing special cases by a product's position. Stock is
 * drawn first because a product's record needs its total. One `Azar` serves stock, records and
 * measures in turn, so a change in the order of these steps changes the data.
 */
import { dibujo } from '../dibujos/index.ts';
import type { Base, Valor } from '../motor/base.ts';
import { Azar, centavos, conCeros } from './azar.ts';
import { catalogo, catalogoSalsas, type Grupo } from './catalogo.ts';
import { empresas, listasPrecios } from './empresas.ts';

export interface Producto {
  /**
   * The group's code and a running number; most tables refer to a product by this and its company,
   * as in `${codigo}-${empresa}`.
   */
  codigo: string;
  empresa: string;
  nombre: string;
  unidad: string;
  /**
   * Units in a case; a pallet counts as 40 cases.
   */
  porCaja: number;
  /**
   * Base price, which `llenarProductos` multiplies by the factor of each price list.
   */
  precio: number;
  grupo: Grupo;
  /** Code of the subgroup, and the colour of its packages. */
  subgrupo: string;
  tinta: string;
}

/**
 * Chosen by the round of repetition. The first is empty, so a sixth round adds only its number.
 */
const presentaciones = ['', 'caja', 'display', 'promocional', 'exportación'];

/** The products of a catalogue; more than it has are made by repeating them in other presentations. */
function productosDe(grupos: Grupo[], empresa: string, cuantos?: number): Producto[] {
  const unos = grupos.flatMap((grupo) =>
    grupo.subgrupos.flatMap(({ productos, tinta }, sub) =>
      productos.map((texto) => {
        // Catalogue entries are texts of the form name|unit|units per case|price.
        const [nombre = '', unidad = '', porCaja, precio] = texto.split('|');
        // `llenarGrupos` builds the subgroup's code in the same way, from its position; the two
        // must agree or products point to no subgroup.
        const subgrupo = `${grupo.codigo}${sub + 1}`;
        return {
          empresa,
          nombre,
          unidad,
          porCaja: Number(porCaja),
          precio: Number(precio),
          grupo,
          subgrupo,
          tinta,
        };
      }),
    ),
  );
  // Counts per group across all rounds, so repeated products go on numbering and no code comes
  // twice within a company.
  const cuenta: Record<string, number> = {};
  // Without `cuantos` every product comes exactly once.
  return Array.from({ length: cuantos ?? unos.length }, (_, n) => {
    const uno = unos[n % unos.length] as Omit<Producto, 'codigo'>;
    const vuelta = Math.floor(n / unos.length);
    const numero = (cuenta[uno.grupo.codigo] ?? 0) + 1;
    cuenta[uno.grupo.codigo] = numero;
    const presentacion = presentaciones[vuelta % presentaciones.length];
    // Round 1 gives 'name caja 1'. Round 5 has an empty presentation and leaves two spaces, which
    // `replace` makes one: 'name 5'.
    const nombre = vuelta ? `${uno.nombre} ${presentacion} ${vuelta}`.replace('  ', ' ') : uno.nombre;
    return { ...uno, nombre, codigo: `${uno.grupo.codigo}${conCeros(numero, 4)}` };
  });
}

/** An EAN-13 code under the company's GS1 prefix. */
function codigoBarras(gs1: string, numero: number): string {
  // The check digit is the thirteenth, so prefix and number must make twelve: the prefix needs
  // seven digits.
  const cifras = gs1 + conCeros(numero % 100_000, 5);
  // Weights alternate 1 and 3 from the left.
  const suma = [...cifras].reduce((total, cifra, n) => total + Number(cifra) * (n % 2 ? 3 : 1), 0);
  // A sum of 57 gives 3. The outer remainder turns 10 into 0 when the sum is already a multiple of
  // ten.
  return cifras + ((10 - (suma % 10)) % 10);
}

/**
 * `numero` is the position in the list of both companies together, and `disponible` the stock
 * summed over the company's warehouses.
 */
function ficha(producto: Producto, numero: number, disponible: number, azar: Azar) {
  const { codigo, empresa, nombre, unidad, precio, grupo, subgrupo } = producto;
  // The first blocked product is at position 36, the first inactive one at 40 and the first in
  // promotion at 4. The different divisors mix these states over the list.
  const bloqueado = numero % 37 === 36;
  return {
    PRODUCT_ID: codigo,
    PRODUCT_ID_CORP: `${codigo}-${empresa}`,
    corp: empresa,
    PRODUCT_NAME: nombre,
    PRODUCT_NAME_2: azar.suerte(30) ? nombre.toUpperCase() : '',
    DESCRIPTION: azar.suerte(70)
      ? `${nombre}. ${grupo.nombre}: consérvese en un lugar fresco y seco. Revise la caducidad al recibir; no se aceptan devoluciones con el empaque abierto.`
      : '',
    UM: unidad,
    PRODUCT_TYPE: 'Venta',
    GROUP_CODE: grupo.codigo,
    SUB_GROUP_CODE: subgrupo,
    AVAILABLE: disponible,
    SELL: precio,
    ESTATUS_PRODUCTO: bloqueado,
    MEMO_ESTATUS: bloqueado ? 'Lote retenido por control de calidad.' : '',
    INACTIVE: numero % 41 === 40,
    PROMOTION: numero % 9 === 4,
    CODE_PROV_O_ALT: codigoBarras(empresas.find((una) => una.codigo === empresa)?.gs1 ?? '', numero + 1),
    CATEGORY: azar.elegir(['A', 'B', 'C']),
    Tipo_Origen: 'Nacional',
    PRESENTACION: unidad === 'KG' ? 'Granel' : 'Empacado',
    NIVELFACILIDADVENTA: azar.entre(-2, 3),
  };
}

function medidas({ codigo, empresa, porCaja, unidad }: Producto, azar: Azar) {
  const [LARGO, ANCHO, ALTURA] = [azar.entre(20, 45), azar.entre(15, 35), azar.entre(10, 30)];
  // Gross weight is always this plus 0.4 for the packaging. Only products sold by the kilo get the
  // tolerance of 5 percent both ways.
  const NET_WEIGHT = azar.entre(2, 14);
  return {
    PRODUCT_ID_CORP: `${codigo}-${empresa}`,
    LARGO,
    ANCHO,
    ALTURA,
    VOLUMEN: centavos((LARGO * ANCHO * ALTURA) / 10_000),
    NET_WEIGHT,
    WEIGHT: NET_WEIGHT + 0.4,
    BALANZAS_PESO_APROXIMADO: unidad === 'KG',
    PORCENTAJE_PESO_APROX_BALANZAS: unidad === 'KG' ? 5 : 0,
    Porcentaje_peso_aprox_bal_neg: unidad === 'KG' ? 5 : 0,
    UNIDADES_EMPAQUE: porCaja,
    UNIDADESPORPALLET: porCaja * 40,
  };
}

/**
 * One product in one warehouse, where `AVAILABLE` is `OH` less `COMMITED`.
 */
type Saldo = {
  PRODUCT_ID_CORP: string;
  WARE_CODE_CORP: string;
  ORIGIN: string;
  OH: number;
  COMMITED: number;
  AVAILABLE: number;
};

/** Stock in every warehouse of the company; now and then there's none. */
function saldos({ codigo, empresa }: Producto, azar: Azar): Saldo[] {
  // An unknown company has no branches and so no stock rows.
  const { sucursales = [] } = empresas.find((una) => una.codigo === empresa) ?? {};
  return sucursales.flatMap((sucursal) =>
    sucursal.bodegas.map((bodega) => {
      const OH = azar.suerte(12) ? 0 : azar.entre(8, 900);
      // Rounded down and at most a fifth of the stock, so availability can't go below zero: 250 at
      // 0.05 commits 12 and leaves 238.
      const COMMITED = Math.floor(OH * azar.elegir([0, 0.05, 0.2]));
      return {
        PRODUCT_ID_CORP: `${codigo}-${empresa}`,
        WARE_CODE_CORP: `${bodega.codigo}-${empresa}`,
        ORIGIN: sucursal.codigo,
        OH,
        COMMITED,
        AVAILABLE: OH - COMMITED,
      };
    }),
  );
}

/** Alternatives come from the same subgroup, complements from the next product of the catalogue. */
function relacionados(productos: Producto[]) {
  return productos.flatMap((uno, n) => {
    // The first other product of the subgroup, so nearly all of a subgroup share one alternative.
    const igual = productos.find((otro) => otro !== uno && otro.subgrupo === uno.subgrupo);
    // Eleven places further on, starting again at the front past the end; `fila` drops it if that
    // is the product itself.
    const siguiente = productos[(n + 11) % productos.length];
    const fila = (otro: Producto | undefined, tipo: string, nota: string) =>
      otro && otro !== uno
        ? [
            {
              'PROD ID DET': otro.codigo,
              'PRODUCT ID CORP': `${uno.codigo}-${uno.empresa}`,
              ING_EGR: tipo,
              PRODUCT_NAME: otro.nombre,
              UM: otro.unidad,
              NOTES: nota,
            },
          ]
        : [];
    // Position 0 has just a complement, 3 has neither and 4 has both, provided that the products
    // exist.
    return [
      ...(n % 3 ? fila(igual, 'ALT', 'Ofrecer cuando no haya existencia.') : []),
      ...(n % 4 ? [] : fila(siguiente, 'CMP', '')),
    ];
  });
}

/** Most products have one picture, some up to three and a few none. */
function imagenes({ codigo, empresa, grupo, tinta }: Producto, numero: number): Record<string, Valor>[] {
  // The test for none comes first: position 25 meets both conditions and gets no picture.
  const cuantas = numero % 13 === 12 ? 0 : numero % 5 === 0 ? 3 : 1;
  // The group's own shape leads, so a single picture shows that one.
  const formas = [grupo.forma, 'caja', 'bolsa'] as const;
  return formas.slice(0, cuantas).map((forma, n) => ({
    Referencia: `${codigo}-${empresa}`,
    Corp: empresa,
    Categoria: 'I',
    Posicion: n + 1,
    Version: 1,
    Fotografia: dibujo('producto', forma, tinta, numero % 5),
  }));
}

function llenarGrupos(base: Base): void {
  // A group's row has an empty subgroup code; its subgroups copy the row and override what
  // differs.
  for (const { codigo, nombre, subgrupos } of [...catalogo, ...catalogoSalsas]) {
    const fila = { 'GROUP CODE': codigo, 'SUB GROUP': false, 'SUB GROUP CODE': '', DESCRIPTION: nombre };
    base.insertar('INVT_Grupo_SubGrupo_Lista', [
      fila,
      ...subgrupos.map((sub, n) => ({
        ...fila,
        'SUB GROUP': true,
        'SUB GROUP CODE': `${codigo}${n + 1}`,
        DESCRIPTION: sub.nombre,
      })),
    ]);
  }
}

export function llenarProductos(base: Base, grande: boolean): void {
  const azar = new Azar(7);
  // Only the first company grows in the large database. The second one's products follow behind,
  // so their positions depend on the variant.
  const productos = [
    ...productosDe(catalogo, '01', grande ? 20_000 : undefined),
    ...productosDe(catalogoSalsas, '02'),
  ];
  llenarGrupos(base);
  // Kept by product, in the order of `productos`, so that the records below can add up each one's
  // stock by index.
  const existencias = productos.map((uno) => saldos(uno, azar));
  base.insertar(
    'INVT_Ficha_Principal',
    productos.map((uno, n) => {
      const disponible = existencias[n]?.reduce((suma, saldo) => suma + saldo.AVAILABLE, 0) ?? 0;
      return ficha(uno, n, disponible, azar);
    }),
  );
  base.insertar(
    'INVT_Ficha_Principal_2',
    productos.map((uno) => medidas(uno, azar)),
  );
  base.insertar('INVT_Bodegas_Saldos', existencias.flat());
  // Limited to 500 because each product searches the list for its alternative, which would take
  // long over 20,000.
  base.insertar('INVT_Produccion_Recetas', relacionados(productos.slice(0, 500)));
  // `flatMap` passes the index as `numero`.
  base.insertar('SIST_Imagenes', productos.flatMap(imagenes));
  // The prices that the price services answer; no statement of the app names this table.
  base.crearTabla('SRV_Precios', { PRODUCT_ID: 'text', CORP: 'text', LISTA: 'int', PRECIO: 'real' });
  // Price lists are numbered from 1 in the order of `listasPrecios`, so reordering that array
  // changes which prices a list number means.
  base.insertar(
    'SRV_Precios',
    productos.flatMap(({ codigo, empresa, precio }) =>
      listasPrecios.map(([, factor], n) => ({
        PRODUCT_ID: codigo,
        CORP: empresa,
        LISTA: n + 1,
        PRECIO: centavos(precio * factor),
      })),
    ),
  );
}
