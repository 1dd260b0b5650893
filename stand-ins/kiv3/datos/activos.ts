/*
 * Fills the demo tables of a company's equipment: coded lists, main records, pictures, parts and
 * the history of who held each thing. `activosDe` turns the fixed `equipos` into records by way of
 * `clases` and `tintas`, and `llenarActivos` runs it once for each company. The other rows about
 * equipment are derived from those same records and refer to them by one joint key. Much of the
 * variety comes from a row's place in `equipos`, so moving a row there changes its data.
 */
import { dibujo } from '../dibujos/index.ts';
import type { Base } from '../motor/base.ts';
import { conCeros, dia } from './azar.ts';
import { empresas } from './empresas.ts';

/** The coded lists of assets, by their category. Names of departments stand in the second language's column. */
const listas: Record<string, [codigo: string, nombre: string][]> = {
  GROac: [
    ['MAQ', 'Maquinaria'],
    ['VEH', 'Vehículos'],
    ['COM', 'Equipo de cómputo'],
  ],
  TYPac: [
    ['CAR', 'Manejo de carga'],
    ['REP', 'Reparto'],
    ['OFI', 'Oficina'],
    ['PES', 'Pesaje'],
  ],
  STAac: [
    ['BUE', 'Bueno'],
    ['REG', 'Regular'],
    ['MAN', 'En mantenimiento'],
  ],
  RESac: [
    ['R01', 'Héctor Salinas'],
    ['R02', 'Lucía Ibarra'],
    ['R03', "Sean O'Neill"],
  ],
  ZONac: [
    ['OCC', 'Occidente'],
    ['BAJ', 'Bajío'],
  ],
  AREac: [
    ['ALM', 'Almacén'],
    ['AND', 'Andén de carga'],
    ['ADM', 'Administración'],
  ],
  DEPac: [
    ['LOG', 'Logística'],
    ['SIS', 'Sistemas'],
    ['VEN', 'Ventas'],
  ],
  CCtac: [
    ['C100', 'Distribución'],
    ['C200', 'Administración'],
  ],
};

/**
 * A kind is both the key into `clases` and the name handed to `dibujo`, so a new one needs its
 * codes and a drawing.
 */
type Clase = 'montacargas' | 'camioneta' | 'computadora' | 'bascula';

/** Group, type, area, department and cost centre of each kind of equipment. */
const clases: Record<Clase, [string, string, string, string, string]> = {
  montacargas: ['MAQ', 'CAR', 'AND', 'LOG', 'C100'],
  camioneta: ['VEH', 'REP', 'AND', 'LOG', 'C100'],
  computadora: ['COM', 'OFI', 'ADM', 'SIS', 'C200'],
  bascula: ['MAQ', 'PES', 'ALM', 'LOG', 'C100'],
};

/**
 * Order matters here. The place gives the number, origin, state and keeper; the first six also get
 * parts and a history, and the last stays incomplete. A row added at the end takes over that role.
 */
const equipos: [clase: Clase, nombre: string, marca: string, modelo: string, color: string][] = [
  ['montacargas', 'Montacargas eléctrico 2.5 t', 'Andina', 'ME-25', 'Amarillo'],
  ['montacargas', 'Montacargas de gas 3 t', 'Andina', 'MG-30', 'Naranja'],
  ['camioneta', 'Camioneta de reparto 1', 'Sierra', 'Cargo 350', 'Azul'],
  ['camioneta', 'Camioneta de reparto 2', 'Sierra', 'Cargo 350', 'Rojo'],
  ['computadora', 'Laptop de ventas', 'Norte', 'N14', 'Gris'],
  ['computadora', 'Laptop de sistemas', 'Norte', 'N15 Pro', 'Azul'],
  ['bascula', 'Báscula de piso 500 kg', 'Pesal', 'P500', 'Verde'],
  ['bascula', 'Báscula de andén 2 t', 'Pesal', 'P2000', 'Azul'],
  ['computadora', 'Ñandú: servidor de respaldo', 'Norte', 'S2', 'Gris'],
  ['bascula', '3 básculas de mostrador', 'Pesal', 'M15', 'Verde'],
];

/**
 * Keyed by the colour names in `equipos`; a name that is missing here is drawn in the same grey as
 * `Gris`.
 */
const tintas: Record<string, string> = {
  Amarillo: '#e0a526',
  Naranja: '#d9732a',
  Azul: '#2f6fae',
  Rojo: '#b8433a',
  Gris: '#78828c',
  Verde: '#3f8f3a',
};

/**
 * Makes one company's records, numbered upward from `desde`: with 101 the ten codes run from A0101
 * to A0110.
 */
function activosDe(EMPRESA: string, sucursal: string, desde: number) {
  return equipos.map(([clase, NOMBRE, Marca, modelo, tono], n) => {
    // Serial number and bar code follow from this number too: for company 01, number 1 of the
    // brand Andina gives AN20037 and AF01000001.
    const numero = desde + n;
    // These codes have to stand in `listas` under their categories, or the record points to an
    // entry that isn't there.
    const [grupo, tipo, area, departamento, centro] = clases[clase];
    // The last one was entered in a hurry.
    const completo = n < equipos.length - 1;
    // The remainders spread the cases. State and keeper both go by threes, so BUE comes with R01,
    // REG with R02 and MAN with R03. `codigo_no_uso` is false for the fourth and eighth only.
    // Notes stand on the first and every third after it, the incomplete one included.
    return {
      CODIGO_ACTIVO: `A${conCeros(numero, 4)}`,
      NOMBRE,
      EMPRESA,
      MODIFICACION_TEMPORAL: false,
      Marca,
      modelo,
      color: tono,
      Nro_Serie: `${Marca.slice(0, 2).toUpperCase()}${20_000 + numero * 37}`,
      codigo_barra: `AF${EMPRESA}${conCeros(numero, 6)}`,
      fabricante: `${Marca} Industrial`,
      origen: n % 2 ? 'Importado' : 'México',
      codigo_grupo_activo: completo ? grupo : '',
      codigo_tipo_activo: completo ? tipo : '',
      codigo_estado: completo ? (['BUE', 'REG', 'MAN'][n % 3] as string) : '',
      codigo_usuario_responsable: completo ? `R0${1 + (n % 3)}` : '',
      codigo_no_uso: n % 4 !== 3,
      CODIGO_UBIC_ZONA_ACTIVO: completo ? 'OCC' : '',
      CODIGO_UBIC_SUC_ACTIVO: completo ? sucursal : '',
      CODIGO_UBIC_AREA_ACTIVO: completo ? area : '',
      CODIGO_UBIC_DEPAR_ACTIVO: completo ? departamento : '',
      codigo_centro_costo: completo ? centro : '',
      observaciones_activo: n % 3 ? '' : 'Revisión cada 6 meses.\nLlaves en recepción.',
      Fotografia: completo ? dibujo('equipo', clase, tintas[tono] ?? '#78828c') : '',
    };
  });
}

/** What the company owns, with the parts of each thing and who had it in his care. */
export function llenarActivos(base: Base): void {
  // Every company has a hundred numbers to itself: the first begins at 1, the second at 101. More
  // than a hundred rows in `equipos` would make the codes overlap.
  for (const [n, { codigo, sucursales }] of empresas.entries()) {
    // A company without branches gets an empty code here, and its records then name no branch.
    const sucursal = sucursales[0]?.codigo ?? '';
    const activos = activosDe(codigo, sucursal, 1 + n * 100);
    // The lists are stored again for each company, told apart by `Corp`: 23 rows each time.
    base.insertar(
      'SIST_Lista_2',
      Object.entries(listas).flatMap(([categoria, entradas]) =>
        entradas.map(([Code, nombre]) => ({
          Code,
          'GROUP CATEGORY': categoria,
          'DESCRIPTION SPN': nombre,
          'DESCRIPTION ENG': categoria === 'DEPac' ? nombre : '',
          Corp: codigo,
        })),
      ),
    );
    // The first record goes in twice under the same code, so ten things give eleven rows. Whoever
    // reads the table has to tell them apart by `MODIFICACION_TEMPORAL`. The copy isn't in
    // `activos`, so pictures, parts and history aren't doubled.
    base.insertar('ACTV_Ficha_Principal', [
      ...activos,
      // Someone is changing it at a desk.
      ...activos.slice(0, 1).map((uno) => ({ ...uno, MODIFICACION_TEMPORAL: true })),
    ]);
    const comun = { EMPRESA: codigo, ORIGEN: sucursal };
    // Joins code and company, as in A0001-01. Pictures, parts and history all store this form, so
    // a change to it must reach whatever looks them up.
    const claveDe = (activo: { CODIGO_ACTIVO: string }) => `${activo.CODIGO_ACTIVO}-${codigo}`;
    // The incomplete record has an empty picture and is left out, so that it gets no row at all
    // instead of one without an image.
    base.insertar(
      'SIST_Imagenes',
      activos
        .filter(({ Fotografia }) => Fotografia)
        .map((activo) => ({
          Referencia: claveDe(activo),
          Corp: codigo,
          Categoria: 'ACTV',
          Posicion: 1,
          Version: 1,
          Fotografia: activo.Fotografia,
        })),
    );
    // Two parts for each of the first six. The third thing's battery is dated 260 days ago and its
    // charger a day later; the battery has serial number 70002, the charger none, and there are
    // two chargers.
    base.insertar(
      'ACTV_Ficha_Componentes',
      activos.slice(0, 6).flatMap((activo, lugar) =>
        ['Batería', 'Cargador'].map((descripcion, parte) => ({
          ...comun,
          Codigo_activo_empresa: claveDe(activo),
          fecha: dia(-300 + lugar * 20 + parte),
          marca: activo.Marca,
          modelo: `${activo.modelo}-${parte + 1}`,
          nro_serie: parte ? '' : String(70_000 + lugar),
          cantidad: 1 + parte,
          descripcion,
        })),
      ),
    );
    // Two handovers for each of the first six, which don't overlap: the first thing goes out 200
    // days ago, comes back 120 days ago and goes out again 110 days ago. The vouchers count on
    // across things, VALE-100 and 101 for the first, 102 and 103 for the second, so none repeats.
    base.insertar(
      'ACTV_Historico_Activos',
      activos.slice(0, 6).flatMap((activo, lugar) =>
        [0, 1].map((vez) => ({
          ...comun,
          CODIGO: 'HIsus',
          Codigo_activo_empresa: claveDe(activo),
          Fecha_D: dia(-200 + lugar + vez * 90),
          Nombre1: vez ? 'Lucía Ibarra' : 'Héctor Salinas',
          Referencia: `VALE-${100 + lugar * 2 + vez}`,
          hora1: vez ? '16:05:00' : '09:30:00',
          observacion1: vez ? '' : 'Entregado con manual',
          nombre3: 'Gerencia de logística',
          // The last one still has it.
          Fecha_H: vez ? '' : dia(-120 + lugar),
          nombre2: vez ? '' : 'Héctor Salinas',
          Referencia2: vez ? '' : `DEV-${100 + lugar}`,
          Hora2: vez ? '' : '18:00:00',
          Observacion2: '',
          Nombre4: vez ? '' : 'Gerencia de logística',
        })),
      ),
    );
  }
}
