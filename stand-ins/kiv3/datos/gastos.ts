/*
 * Fills the expense tables: the catalogue of categories and types, the expenses, the budgets and
 * reports that gather them, and pictures of receipts. Three pairs of user and company own the
 * data, and the position of a pair fixes the code numbers it uses. Expenses are made first,
 * because a report's amount is the sum of those that name it. Codes are computed again wherever
 * they are needed, so the formulas must stay the same in each place.
 */
import { dibujo } from '../dibujos/index.ts';
import type { Base } from '../motor/base.ts';
import { Azar, centavos, conCeros, dia } from './azar.ts';
import { empresas } from './empresas.ts';

/** Expense categories with their icon and their types. */
const categorias = [
  ['TRA', 'Transporte', 'car', ['Taxi', 'Autobús', 'Gasolina', 'Casetas']],
  ['HOS', 'Hospedaje', 'bed', ['Hotel', 'Departamento']],
  ['ALI', 'Alimentación', 'utensils', ['Desayuno', 'Comida', 'Cena']],
  ['OTR', 'Otros', 'receipt', ['Papelería', 'Estacionamiento']],
] as const;

const destinos = [
  ['NAC', 'Viaje nacional'],
  ['EXT', 'Viaje al extranjero'],
  ['RUT', 'Ruta de ventas'],
] as const;

/**
 * Counts from 0 but numbers from 1, so the first type of TRA is TRA1. Catalogue, expenses and
 * budget lines use it alike, which keeps their codes matching.
 */
const tipoDe = (categoria: string, n: number) => `${categoria}${n + 1}`;

/**
 * Puts categories, types and destinations in one table, told apart by Grupo_Categoria. A type
 * carries the icon of its category and points to it through Codigo_Relacionado. The whole set is
 * repeated for each company.
 */
function llenarCatalogo(base: Base): void {
  for (const { codigo: Empresa } of empresas)
    base.insertar(
      'SIST_Lista_7',
      [
        ...categorias.flatMap(([codigo, Descripcion, icono, tipos]) => [
          entrada('GASCT', codigo, Descripcion, icono, ''),
          ...tipos.map((tipo, n) => entrada('GASTP', tipoDe(codigo, n), tipo, icono, codigo)),
        ]),
        ...destinos.map(([codigo, Descripcion]) => entrada('GASDP', codigo, Descripcion, '', '')),
      ].map((una) => ({ ...una, Empresa })),
    );
}

/**
 * The icon travels in info_url_cancelacion; destinations leave it empty.
 */
const entrada = (
  Grupo_Categoria: string,
  codigo: string,
  Descripcion: string,
  info_url_cancelacion: string,
  Codigo_Relacionado: string,
) => ({ Grupo_Categoria, codigo, Descripcion, info_url_cancelacion, Codigo_Relacionado });

const comentarios = ['Visita a cliente', 'Entrega urgente', "Reunión en D'Angelo", 'Feria de alimentos', ''];
const lugares = ['Av. Vallarta 2440, Guadalajara', 'Blvd. López Mateos 1200, León', ''];

/**
 * Names only the columns that llenarGastos reads again for totals and pictures; the index
 * signature lets the others through.
 */
interface Gasto {
  Doc_id_Corp: string;
  CODIGO_USUARIO: number;
  Empresa: string;
  Valor: number;
  Codigo_Pres_Informe: string;
  [columna: string]: string | number | boolean;
}

/** Expenses of the last weeks: the first ones are free, the others belong to a budget or a report. */
function gastosDe(usuario: number, Empresa: string, desde: number, enlaces: string[]): Gasto[] {
  // Each owner has its own seed, 102 for user 1 in company 02, so adding an owner does not alter
  // the expenses of the others.
  const azar = new Azar(usuario * 100 + Number(Empresa));
  return Array.from({ length: 24 }, (_, n) => {
    const [categoria, , , tipos] = categorias[n % categorias.length] as (typeof categorias)[number];
    // Categories rotate with n and amounts run from 40 to 1850. From n = 10 on the links rotate
    // too: 10 goes to the second budget, 11 to the report, 12 to the first budget. Dates go back
    // about 1.3 days per expense, to 29 days for the last.
    return {
      Doc_id_Corp: codigoDe('GST', desde + n),
      CODIGO_USUARIO: usuario,
      Empresa,
      Codigo_Categoria: categoria,
      Tipo_Gasto: tipoDe(categoria, azar.entre(0, tipos.length - 1)),
      Valor: centavos(azar.entre(4000, 185_000) / 100),
      Forma_Pago: azar.elegir(['EF', 'TC', 'TD', 'TR', 'CK', 'OT']),
      Comentario: azar.elegir(comentarios),
      Fecha_Registro: dia(-Math.floor(n * 1.3)),
      Localizacion: azar.elegir(lugares),
      Codigo_Pres_Informe: n < 10 ? '' : (enlaces[n % enlaces.length] ?? ''),
      // A settled one is offered to no report, although none holds it.
      Estatus_Liquidacion: n === 9,
    };
  });
}

const codigoDe = (prefijo: string, numero: number) => prefijo + conCeros(numero, 6);

/** What employees spend, and the reports and trip budgets that gather it. */
export function llenarGastos(base: Base): void {
  llenarCatalogo(base);
  // User 1 appears in both companies, which gives separate budgets and reports for the same
  // person.
  const duenos: [usuario: number, empresa: string][] = [
    [1, '01'],
    [1, '02'],
    [2, '01'],
  ];
  // The step of 24 must equal the number of expenses gastosDe makes, or codes would repeat or
  // leave gaps. The third owner starts at expense 49 and gets budgets 5 and 6 and report 3.
  const gastos = duenos.flatMap(([usuario, empresa], n) =>
    gastosDe(usuario, empresa, 1 + n * 24, [
      codigoDe('PRE', 1 + n * 2),
      codigoDe('PRE', 2 + n * 2),
      codigoDe('INF', 1 + n),
    ]),
  );
  base.insertar('MOVIL_RegistroGastos', gastos);
  // Matches by code alone, which is enough because no two owners share one. An unused code gives
  // 0.
  const total = (codigo: string) =>
    centavos(
      gastos
        .filter(({ Codigo_Pres_Informe }) => Codigo_Pres_Informe === codigo)
        .reduce((suma, { Valor }) => suma + Valor, 0),
    );
  // The prefix decides the kind. A report takes the total of its expenses, a budget a fixed 6000
  // or 10000. The n here is 0 or 1 within the owner, not the owner's position, and 1 marks the
  // settled one with dates nine days earlier.
  const registro = (codigo: string, usuario: number, empresa: string, n: number) => {
    const esInforme = codigo.startsWith('INF');
    return {
      Doc_id_Corp: codigo,
      CODIGO_USUARIO: usuario,
      empresa,
      Tipo_Pres_Inf: esInforme ? 'INF' : 'PR',
      Codigo_Destino_Presupuesto: esInforme ? '' : 'NAC',
      Fecha_Registro: dia(-20 - n * 9),
      fecha_desde: dia(-18 - n * 9),
      fecha_hasta: dia(-14 - n * 9),
      Valor_Presupuesto: esInforme ? total(codigo) : 6000 + n * 4000,
      Estatus_Liquidacion: n === 1,
      comentarios: esInforme ? 'Visitas del Bajío' : 'Viaje a la feria de alimentos',
    };
  };
  base.insertar(
    'Movil_presupuesto_Informe',
    duenos.flatMap(([usuario, empresa], n) => [
      registro(codigoDe('PRE', 1 + n * 2), usuario, empresa, 0),
      registro(codigoDe('PRE', 2 + n * 2), usuario, empresa, 1),
      registro(codigoDe('INF', 1 + n), usuario, empresa, 0),
    ]),
  );
  // Only the first budget of each owner has lines, one for each of the first three categories,
  // with 450.5, 750.5 and 1050.5.
  base.insertar(
    'MOVIL_Detalle_Pres_Informe',
    duenos.flatMap((_, n) =>
      categorias.slice(0, 3).map(([Codigo_Categoria, nombre], linea) => ({
        Doc_id_corp: codigoDe('PRE', 1 + n * 2),
        Codigo_Categoria,
        Tipo_Gasto: tipoDe(Codigo_Categoria, 0),
        comentario: `${nombre} de tres días`,
        Valor: 450.5 + linea * 300,
      })),
    ),
  );
  // Two of every three expenses get a receipt, so the demo has some with a picture and some
  // without. The reference joins code and company, as in GST000001-01, and the drawing carries the
  // amount rounded to a whole number.
  base.insertar(
    'SIST_Imagenes',
    gastos
      .filter((_, n) => n % 3 !== 2)
      .map(({ Doc_id_Corp, Empresa, Valor }) => ({
        Referencia: `${Doc_id_Corp}-${Empresa}`,
        Corp: Empresa,
        Categoria: 'G',
        Posicion: 1,
        Version: 1,
        Fotografia: dibujo('recibo', Math.round(Valor)),
      })),
  );
}
