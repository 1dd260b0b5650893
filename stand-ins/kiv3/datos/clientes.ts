/*
 * Fills the tables for customers with invented shops: their records, open invoices, contacts,
 * discount groups and pictures. `llenarClientes` first builds a short list of customers and then
 * their instalments, because the balance on a record is the sum of them. One `Azar` goes through
 * the helpers, so draws happen in a fixed order: instalments for everybody, then records, then
 * contacts. Rarer traits such as blocked or inactive come from the customer's number and not from
 * a draw.
 */
import { dibujo } from '../dibujos/index.ts';
import type { Base } from '../motor/base.ts';
import { Azar, centavos, conCeros, dia } from './azar.ts';
import { empresas } from './empresas.ts';
import { listas, listasFiscales, vendedores } from './listas.ts';
import { ciudades } from './zonas.ts';

/** Kinds of shops, each with its line of business. */
const tipos = [
  ['Abarrotes', 'ABA'],
  ['Minisúper', 'MIN'],
  ['Restaurante', 'RES'],
  ['Cremería', 'ABA'],
  ['Hotel', 'HOT'],
  ['Taquería', 'RES'],
  ['Farmacia', 'FAR'],
  ['Cocina económica', 'RES'],
  ['Panadería', 'ABA'],
  ['Comedor escolar', 'ESC'],
  ['Mercadito', 'ABA'],
  ['Cafetería', 'RES'],
] as const;

const nombres = [
  'Doña Lupita',
  '3 Hermanos',
  'La Fonda de Mary',
  'San Miguel',
  'El Roble',
  'La Esperanza',
  'Don Chuy',
  'El Girasol',
  'Santa Cecilia',
  'La Holandesa',
  'El Faro',
  'Las Palmas',
  'Ñico',
  'La Perla',
  'El Encino',
  'Mi Ranchito',
  'La Azteca',
  'Quinta Real',
  'El Buen Gusto',
  'Villa Jardín',
  'La Guadalupana',
  'El Zarape',
  'Plaza Bonita',
  'La Nueva Era',
  'El Ombligo',
  'Jacarandas',
  'La Victoria',
  'El Kiosco',
  'Casa Vallarta',
  'Río Verde',
];

const pila = [
  'Guadalupe',
  'Jesús',
  'María Elena',
  'Francisco',
  'Rosa',
  'Javier',
  'Leticia',
  'Arturo',
  'Silvia',
  'Ramón',
];
const apellidos = [
  'Hernández',
  'García',
  'Núñez',
  'Ramírez',
  'Flores',
  'Ortega',
  'Castañeda',
  'Ruiz',
  'Íñiguez',
  'Peña',
];
const calles = [
  'Av. Juárez',
  'Calle Morelos',
  'Av. Hidalgo',
  'Calle Reforma',
  'Av. Vallarta',
  'Calle 5 de Febrero',
  'Calzada Independencia',
  'Calle Pino Suárez',
];
const tintas = ['#b8433a', '#2e7d5b', '#6d4c9f', '#c77d1e', '#3d5a80', '#0f7f8c', '#a4476b'];

const consonantes = 'BCDFGHJKLMNPRSTVXZ';

/** A tax id in its usual form: three letters for a company, four for a person. */
function rfc(azar: Azar, persona: boolean): string {
  const letras = Array.from({ length: persona ? 4 : 3 }, () => azar.elegir([...consonantes])).join('');
  // Year, month and day in two digits each: 75, 3 and 9 give `750309`. Days end at 28, so the date
  // exists in every month.
  const fecha = [azar.entre(60, 99), azar.entre(1, 12), azar.entre(1, 28)]
    .map((uno) => conCeros(uno, 2))
    .join('');
  return `${letras}${fecha}${azar.elegir([...consonantes])}${azar.entre(10, 99)}`;
}

const telefono = (azar: Azar) => `33 ${azar.entre(1000, 3999)} ${conCeros(azar.entre(0, 9999), 4)}`;

/**
 * NFD splits an accented letter into the letter and its mark, and the filter then drops the mark
 * together with spaces and digits. `Ñico` becomes `nico`; without the split the Ñ would go as a
 * whole.
 */
const sinAcentos = (texto: string) =>
  texto
    .normalize('NFD')
    .replace(/[^a-z]/gi, '')
    .toLowerCase();

/**
 * Takes the first letters of up to two words, passing over short ones such as `La` or `Don` unless
 * they have a digit. `3 Hermanos Minisúper` gives `3H` and `Público en general` gives `PG`.
 */
const iniciales = (nombre: string) =>
  nombre
    .split(' ')
    .filter((palabra) => palabra.length > 3 || /\d/.test(palabra))
    .slice(0, 2)
    .map((palabra) => palabra.charAt(0))
    .join('');

/** Each kind of shop meets each name once before a number tells them apart. */
function nombreDe(n: number): string {
  const tipo = tipos[n % tipos.length]?.[0];
  // After each round of 12 kinds the name moves on by one more, so the same kind next meets a name
  // 13 places further on. As 13 and 30 have no common divisor, a kind goes through all 30 names
  // before one comes back. Without the extra step the pairs would repeat after 60 customers.
  // Adding a kind or a name can upset this.
  const nombre = nombres[(n + Math.floor(n / tipos.length)) % nombres.length];
  // There are 12 * 30 = 360 pairs. With `n` at 360 the pair is that of 0 again and `vuelta` is 1,
  // so the name becomes `Abarrotes Doña Lupita 2`.
  const vuelta = Math.floor(n / (tipos.length * nombres.length));
  const completo = n % 2 ? `${nombre} ${tipo}` : `${tipo} ${nombre}`;
  return vuelta ? `${completo} ${vuelta + 1}` : completo;
}

interface Cliente {
  codigo: string;
  empresa: string;
  nombre: string;
  giro: string;
}

const venta = { giro: 'ABA' };

/** The first customer stands for sales to the public. */
function clientesDe(empresa: string, letra: string, cuantos: number): Cliente[] {
  return Array.from({ length: cuantos }, (_, n) => {
    // `llenarClientes` reads the number back with `slice(1)`, so the prefix has to be a single
    // letter.
    const codigo = `${letra}${conCeros(n + 1, 4)}`;
    if (n === 0) return { ...venta, codigo, empresa, nombre: 'Público en general' };
    // `n - 1` makes up for the public customer, and has to be the same in both places so that the
    // line of business fits the kind in the name.
    return { codigo, empresa, nombre: nombreDe(n - 1), giro: tipos[(n - 1) % tipos.length]?.[1] ?? '' };
  });
}

const codigosDe = (lista: [string, string][]) => lista.map(([codigo]) => codigo);

function direccion(azar: Azar) {
  const ciudad = azar.elegir(ciudades);
  const colonia = azar.entre(0, ciudad.colonias.length - 1);
  return {
    Codigo_pais: 'MX',
    Codigo_estado: ciudad.estado,
    Codigo_ciudad: ciudad.codigo,
    ciudad_principal: ciudad.nombre,
    estado: ciudad.nombreEstado,
    CODIGO_SECTOR: `${ciudad.codigo}-${azar.elegir(['N', 'S'])}`,
    MUNICIPIO_S: ciudad.codigo,
    LOCALIDAD_s: ciudad.nombre,
    COLONIA_S: azar.suerte(50) ? `${ciudad.codigo}${colonia + 1}` : (ciudad.colonias[colonia] ?? ''),
    DIRECCION_PRINCIPAL_1: azar.elegir(calles),
    DIRECCION_PRINCIPAL_2: azar.suerte(30) ? `Entre ${azar.elegir(calles)} y ${azar.elegir(calles)}` : '',
    DIRECCION_3: `C.P. ${ciudad.cp}${conCeros(azar.entre(10, 99), 2)}`,
    NOEXTERIOR_S: String(azar.entre(12, 4200)),
    NOINTERIOR_S: azar.suerte(20) ? `Local ${azar.entre(1, 30)}` : '',
    REFERENCIA_s: azar.suerte(40)
      ? azar.elegir([
          'Frente al mercado municipal',
          'Esquina con farmacia',
          'Portón verde, junto a la tortillería',
        ])
      : '',
  };
}

/**
 * `n` counts from 0 within the customer's company. The traits that go by a remainder wait for the
 * highest one, so customer 0 has none of them: blocked orders begin at 16, which is `C0017`, and
 * inactive at 30. The eight customers of the second company are too few to get any.
 */
function ficha({ codigo, empresa, nombre, giro }: Cliente, n: number, saldo: number, azar: Azar) {
  const persona = azar.suerte(55);
  const responsable = `${azar.elegir(pila)} ${azar.elegir(apellidos)}`;
  const correo = azar.suerte(80) ? `${sinAcentos(nombre).slice(0, 18)}@example.com` : '';
  const noVenta = n % 29 === 28;
  return {
    CODIGO_CLIENTE: codigo,
    EMPRESA: empresa,
    CODIGO_CLIENTE_EMPRESA: `${codigo}-${empresa}`,
    NOMBRE_CLIENTE: nombre,
    NAME_ALT_RAZON_SOCIAL: persona ? responsable : `Comercializadora ${nombre}, S.A. de C.V.`,
    IDENTIFICACION_FISCAL: n ? rfc(azar, persona) : 'XAXX010101000',
    Codigo_RegimenFiscal: persona ? azar.elegir(['612', '626']) : '601',
    PRICELIST: n ? azar.entre(1, 4) : 1,
    TIPO_MONEDA: n % 23 === 22 ? 'US' : 'MN',
    PRICE_CODE: azar.elegir(codigosDe(listas.PRICE)),
    GRUPO_DCTO_ID_CORP: azar.suerte(25) ? azar.elegir(gruposDescuento)[0] + empresa : '',
    CLIENT_TYPE: azar.elegir(codigosDe(listas.CLITP)),
    CODIGO_GIRO: giro,
    CODIGO_CATEGORIA: azar.elegir(codigosDe(listasFiscales.CATCL)),
    RIESGO: azar.elegir(codigosDe(listasFiscales.RICLT)),
    ZONA: azar.elegir(codigosDe(listas.CZONE)),
    CODIGO_RUTA: `R${azar.entre(1, 9)}`,
    SUCURSAL: azar.suerte(30) ? '' : azar.elegir(['001', '001', '002', '003']),
    SALESMAN: azar.elegir(vendedores.filter((uno) => !uno.cobrador)).codigo,
    balance: saldo,
    LOCALIZACION_CLIENTE: 'L',
    bloqueadopedidos: n % 17 === 16,
    BLOQUEADOREMISIONES: n % 19 === 18,
    INACTIVO: n % 31 === 30,
    EN_ESTATUS_NO_VENTA_B: noVenta,
    EN_ESTATUS_NO_VENTA_POR_USUARIO: noVenta ? 'Joaquín Salcedo' : '',
    EN_ESTATUS_NO_VENTA_DESDE_FECHA: noVenta ? dia(-21) : '',
    TEMP_NO_SALES_MEMO: noVenta ? 'Tres facturas vencidas; vender solo de contado.' : '',
    RESPONSABLE_CUENTA: responsable,
    TELEFONO: azar.suerte(90) ? telefono(azar) : '',
    TELEFONO_2: azar.suerte(25) ? telefono(azar) : '',
    E_MAIL: correo,
    EMAIL_FISCAL: correo && azar.suerte(60) ? `facturas.${correo}` : '',
    MEMO_CLIENTE: azar.suerte(25) ? 'Recibe de lunes a viernes de 8 a 13 h. Pedir sello en la factura.' : '',
    RECORD_DATE: dia(-azar.entre(60, 2800)),
    ...direccion(azar),
  };
}

/**
 * The hyphen at the end is for the company's code: `GD01-` and `01` make `GD01-01`. Records and
 * `INVT_DescuentosxGrupos` both join them this way, so they match.
 */
const gruposDescuento: [codigo: string, nombre: string][] = [
  ['GD01-', 'Temporada alta'],
  ['GD02-', 'Cliente fundador'],
];

interface Cuota {
  cliente: Cliente;
  /**
   * Days from today, negative when the date has passed.
   */
  vence: number;
  /**
   * What is still owed: 0 when paid, below 0 for a credit note.
   */
  saldo: number;
  total: number;
  dolares: boolean;
}

/** Open instalments, from long overdue to not due yet; some are paid and a few are credit notes. */
function cuotasDe(cliente: Cliente, n: number, azar: Azar): Cuota[] {
  if (n === 0 || n % 4 === 3) return [];
  return Array.from({ length: azar.entre(1, 5) }, () => {
    const total = azar.entre(800, 24_000) + azar.entre(0, 99) / 100;
    // Each draw is made only if the one before it failed, so the 6 applies to what the 15 leaves
    // over. A total of 1200.50 can leave 0, -120.05, 600.25 or 1200.50.
    const saldo = azar.suerte(15) ? 0 : azar.suerte(6) ? -total / 10 : azar.suerte(25) ? total / 2 : total;
    // The currency follows the same rule as `TIPO_MONEDA` in `ficha`; change both together.
    return { cliente, vence: azar.entre(-130, 40), saldo: centavos(saldo), total, dolares: n % 23 === 22 };
  });
}

/**
 * Writes each instalment as an invoice of its own, in two tables that `CODIGO_FACTURA` ties
 * together. The number runs through all customers, so it is unique across companies too. A balance
 * below 0 turns the document into a credit note, while a paid one with 0 stays an invoice.
 */
function llenarCuotas(base: Base, cuotas: Cuota[]): void {
  const facturas = cuotas.map((cuota, n) => ({
    ...cuota,
    CODIGO_FACTURA: `F${conCeros(n + 1, 7)}-${cuota.cliente.empresa}`,
    CODIGO_MONEDA: cuota.dolares ? 'US' : 'MN',
  }));
  base.insertar(
    'CLNT_Factura_Principal',
    facturas.map(({ CODIGO_FACTURA, CODIGO_MONEDA, saldo }) => ({
      CODIGO_FACTURA,
      CODIGO_MONEDA,
      TIPO_DOCUMENTO_FACT_DEV: saldo < 0 ? 'DEV' : 'FACT',
      Tipo_documento: saldo < 0 ? 'NC' : 'FA',
      ORIGEN: '001',
    })),
  );
  base.insertar(
    'CLNT_Factura_Cuotas',
    facturas.map(({ CODIGO_FACTURA, CODIGO_MONEDA, cliente, vence, saldo }, n) => ({
      CODIGO_FACTURA,
      CODIGO_MONEDA,
      NumeroEnTextoFactura: `A-${10_400 + n}`,
      FECHA_FACTURA: dia(vence - 30),
      fecha_vence: dia(vence),
      BALANCE: saldo,
      CODIGO_DOCUMENTO: saldo < 0 ? 'NC' : 'FA',
      CODIGO_CLIENTE_EMPRESA: `${cliente.codigo}-${cliente.empresa}`,
      EMPRESA: cliente.empresa,
      CUOTA_NUMERO: 1,
    })),
  );
}

function contactosDe({ codigo, empresa, nombre }: Cliente, n: number, azar: Azar) {
  return Array.from({ length: n === 0 ? 0 : azar.entre(0, 3) }, () => {
    const FIRSTNAME = azar.elegir(pila);
    const LASTNAME = azar.elegir(apellidos);
    return {
      ID: `0330001${codigo}`,
      FIRSTNAME,
      LASTNAME,
      NAME: `${FIRSTNAME} ${LASTNAME}`,
      DEPARTMENT: azar.elegir(['Compras', 'Pagos', 'Recepción', '']),
      EMAIL: azar.suerte(70) ? `${sinAcentos(FIRSTNAME)}@${sinAcentos(nombre).slice(0, 14)}.example` : '',
      COMPANYPHONE: telefono(azar),
      DIRECTPHONE: azar.suerte(30) ? telefono(azar) : '',
      CORP: empresa,
      ORIGIN: '001',
      TYPE: 1,
    };
  });
}

export function llenarClientes(base: Base, grande: boolean): void {
  const azar = new Azar(11);
  const clientes = [...clientesDe('01', 'C', grande ? 5000 : 60), ...clientesDe('02', 'S', 8)];
  // The number comes from the code and not from the index, because it starts again at 0 in the
  // second company. The outer array keeps the order of `clientes`, which is how `cuotas[n]` finds
  // the right customer below.
  const cuotas = clientes.map((uno) => cuotasDe(uno, Number(uno.codigo.slice(1)) - 1, azar));
  base.insertar(
    'CLNT_Ficha_Principal',
    clientes.map((uno, n) => {
      const saldo = cuotas[n]?.reduce((suma, cuota) => suma + cuota.saldo, 0) ?? 0;
      return ficha(uno, Number(uno.codigo.slice(1)) - 1, centavos(saldo), azar);
    }),
  );
  llenarCuotas(base, cuotas.flat());
  // The server numbers new contacts itself.
  base.ejecutar(`CREATE TRIGGER numerar_contacto AFTER INSERT ON com_Contacts WHEN new.IDNum = 0
    BEGIN UPDATE com_Contacts SET IDNum = new.rowid WHERE rowid = new.rowid; END`);
  // The trigger has to exist by now, as it fires only for rows inserted after it was created.
  base.insertar(
    'com_Contacts',
    clientes.flatMap((uno, n) => contactosDe(uno, n, azar)),
  );
  base.insertar(
    'INVT_DescuentosxGrupos',
    empresas.flatMap(({ codigo: CORP }) =>
      gruposDescuento.map(([codigo, nombre]) => ({
        GRUPO_DCTO_TIPO: 'GD',
        GRUPO_DCTO_ID_CORP: codigo + CORP,
        GRUPO_DCTO_NOMBRE: nombre,
        CORP,
      })),
    ),
  );
  // One in five customers has no picture. The second `n` counts those that are left, so the seven
  // colours follow each other without gaps.
  base.insertar(
    'SIST_Imagenes',
    clientes
      .filter((_, n) => n % 5 !== 4)
      .map(({ codigo, empresa, nombre }, n) => ({
        Referencia: `${codigo}-${empresa}`,
        Corp: empresa,
        Categoria: 'C',
        Posicion: 1,
        Version: 1,
        Fotografia: dibujo('tienda', tintas[n % tintas.length] ?? '', iniciales(nombre)),
      })),
  );
}
