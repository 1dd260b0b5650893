/*
 * Fills four tables with demo suppliers. One array of suppliers is built first from the fixed
 * names, and the main records, contacts, instalments and pictures are then derived from it, so
 * their codes agree across tables. The code with `-01` behind it is the key that instalments and
 * pictures share with the main record. Random values come from a single generator, while special
 * cases hang on a supplier's position in the list.
 */
import { dibujo } from '../dibujos/index.ts';
import type { Base } from '../motor/base.ts';
import { Azar, centavos, conCeros, dia } from './azar.ts';
import { listas } from './listas.ts';
import { ciudades } from './zonas.ts';

/**
 * Order matters: the position gives the code and picks the special cases. Position 4 is closed for
 * purchases and position 9 is inactive, so a name inserted higher up moves both to other
 * suppliers. A name ending in LLC makes the supplier foreign.
 */
const nombres = [
  'Molinos del Bajío',
  'Pesquera Mar Adentro',
  'Embotelladora Manantial',
  'Lácteos Pradera',
  'Ganadera Rancho Alto',
  'Galletera Occidental',
  'Químicos Destello',
  'Laboratorios Alba',
  'Empaques y Cartón Tonalá',
  'Transportes Hermanos Lara',
  'Agrícola Huerta Real',
  'Bright Foods Imports LLC',
];

const tintas = ['#3d5a80', '#2e7d5b', '#b8433a', '#c77d1e'];

export function llenarProveedores(base: Base): void {
  const azar = new Azar(23);
  // The city is drawn once here and kept, so postcode, state, city code and district of a record
  // come from the same place.
  const proveedores = nombres.map((nombre, n) => ({
    nombre,
    codigo: `P${conCeros(n + 1, 3)}`,
    extranjero: nombre.endsWith('LLC'),
    ciudad: azar.elegir(ciudades),
  }));
  base.insertar(
    'PROV_Ficha_Principal',
    proveedores.map(({ nombre, codigo, extranjero, ciudad }, n) => ({
      VENDOR_ID: codigo,
      VENDOR_NAME: nombre,
      CODIGO_PROVEEDOR_EMPRESA: `${codigo}-01`,
      CORP: '01',
      NAME_RAZON_SOCIAL: extranjero ? nombre : `${nombre}, S.A. de C.V.`,
      'RUC or FED ID': extranjero
        ? 'XEXX010101000'
        : `PRO${azar.entre(800_101, 991_231)}H${azar.entre(10, 99)}`,
      'ACCOUNT MNGR': azar.elegir(['Lic. Andrea Solís', 'Ing. Rubén Cárdenas', 'Patricia Gómez', '']),
      LOCALIZACION_PROVEEDOR: extranjero ? 'E' : 'L',
      'VENDOR TYPE': extranjero ? 'IMP' : azar.elegir(listas.VNDTP)[0],
      SUCURSAL: '001',
      Codigo_RegimenFiscal: '601',
      RECORD_DATE: dia(-azar.entre(200, 3000)),
      INACTIVE: n === 9,
      INACTIVE_PURCHASE: n === 4,
      ZIP: `${ciudad.cp}${azar.entre(10, 99)}`,
      TELEPHONE_MAIN: `33 ${azar.entre(1000, 3999)} ${azar.entre(1000, 9999)}`,
      E_MAIL: `ventas@${codigo.toLowerCase()}.example`,
      CODIGO_PAIS: extranjero ? 'US' : 'MX',
      CODIGO_ESTADO: extranjero ? 'TX' : ciudad.estado,
      CODIGO_CIUDAD: extranjero ? 'LAR' : ciudad.codigo,
      COLONIA_S: ciudad.colonias[0] ?? '',
      LOCALIDAD_S: ciudad.nombre,
      ADDRESS_1: 'Av. Industria',
      NOEXTERIOR_S: String(azar.entre(100, 3000)),
      NOTES: n % 3 ? '' : 'Entregas solo con cita, andén 2.',
    })),
  );
  // Positions 3, 7 and 11 get no contact, which leaves nine. The second `n` counts after the
  // filter, so the supplier at position 4 has `contacto4`, not `contacto5`.
  base.insertar(
    'com_Contacts',
    proveedores
      .filter((_, n) => n % 4 !== 3)
      .map(({ codigo }, n) => ({
        ID: `0330002${codigo}`,
        FIRSTNAME: azar.elegir(['Verónica', 'Gerardo', 'Alma', 'Óscar']),
        LASTNAME: azar.elegir(['Salazar', 'Quiroz', 'Benítez', 'Treviño']),
        DEPARTMENT: azar.elegir(['Ventas', 'Facturación', 'Embarques']),
        EMAIL: `contacto${n + 1}@${codigo.toLowerCase()}.example`,
        COMPANYPHONE: `33 ${azar.entre(1000, 3999)} ${azar.entre(1000, 9999)}`,
        CORP: '01',
        TYPE: 1,
      })),
  );
  // The number of instalments is drawn per supplier; a draw of 0 yields an empty array, which
  // `flatMap` drops.
  base.insertar(
    'PROV_Factura_Cuotas',
    proveedores.flatMap(({ codigo, extranjero }) =>
      Array.from({ length: azar.entre(0, 4) }, (_, n) => {
        // Days from today until payment is due, negative when overdue. The invoice is dated 30
        // days earlier: with 10 it is due in ten days and was issued 20 days ago.
        const vence = azar.entre(-60, 45);
        return {
          'COMPANY ID': codigo,
          'COMPANY ID CORP': `${codigo}-01`,
          BALANCE: azar.suerte(20) ? 0 : centavos(azar.entre(5000, 180_000) + azar.fraccion()),
          INVOICE_DATE: dia(vence - 30),
          'PAY DATE': dia(vence),
          'DOC REFERENCE': `FP-${azar.entre(1000, 9999)}`,
          'PAYMENT N': n + 1,
          'CURRENCY TYPE': extranjero ? 'US' : 'MN',
        };
      }),
    ),
  );
  base.insertar(
    'SIST_Imagenes',
    proveedores.map(({ nombre, codigo }, n) => ({
      Referencia: `${codigo}-01`,
      Corp: '01',
      Categoria: 'P',
      Posicion: 1,
      Version: 1,
      Fotografia: dibujo('fabrica', tintas[n % tintas.length] ?? '', nombre.charAt(0)),
    })),
  );
}
