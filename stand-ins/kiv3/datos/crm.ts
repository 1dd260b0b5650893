/*
 * Fills the CRM tables of the demo database with codes, prospects, opportunities, comments and
 * attached files. One Azar is handed from the prospects to the opportunities, so a draw added or
 * moved in the first shifts the values of the second. Comments come after both, because they read
 * the ids back from the tables instead of receiving them. Attached files have two halves, the
 * content in SRV_Externos and a row in a list table, tied by the same number. Opportunities point
 * to prospects by position in the list of names, so their ids must keep being made the same way.
 */
import type { Base, Registro } from '../motor/base.ts';
import { archivoDe } from '../servicios/documentos.ts';
import { Azar, centavos, conCeros, dia } from './azar.ts';
import type { PersonaYek } from './yek.ts';

/** Names as salespeople type them; one is a test record. */
const prospectos = [
  'Hotel Marina Dorada',
  'Cadena Súper Familia',
  'Universidad del Occidente',
  'Restaurantes La Parrilla',
  'Hospital Santa Fe',
  'Tiendas Ahorra Más',
  'Comedores Industriales del Bajío',
  'Cafeterías Grano Alto',
  'Gimnasios Vértice',
  'Colegio Montessori Valle',
  '3 Hermanos Abarrotes',
  'Ñandú Viajes',
  '*Prueba Norte',
  "Panadería D'Lucca",
  'Cines Aurora',
  'Zapaterías Andares',
];

/**
 * The 36 opportunities take these six titles in turn, so each title shows up six times.
 */
const oportunidades = [
  'Surtido anual de bebidas',
  'Apertura de sucursal nueva',
  'Cambio de proveedor de abarrotes',
  'Desayunos para 300 personas',
  'Programa de máquinas expendedoras',
  'Convenio de precios de mayoreo',
];

/**
 * Subject and text of each comment. The position matters: it sets day, hour and author in
 * llenarComentarios, and the text of the third is also the ultimo_comentario of opportunities.
 */
const comentarios = [
  ['Primera llamada', 'Piden precios por tarima completa y entrega los martes.'],
  ['Visita', 'Recorrimos la bodega: caben 12 tarimas & hay rampa.'],
  ['Cotización enviada', 'Responden después de la junta del viernes.'],
] as const;

/** What the codes of a record stand for, under the names of both kinds of server. */
const clasificaciones = [
  ['OPOR-VTA', 'C1', 'Contacto inicial'],
  ['OPOR-VTA', 'C2', 'Propuesta'],
  ['OPOR-VTA', 'C3', 'Negociación'],
  ['PROS-EMP', 'E1', 'Por calificar'],
  ['PROS-EMP', 'E2', 'Calificado'],
] as const;

/**
 * These share one list of items, yet prospects use them in two columns: S1 to S3 in Cod_Sector and
 * W1 in Origen_Candidato.
 */
const sectores = { S1: 'Hotelería', S2: 'Comercio', S3: 'Educación y salud', W1: 'Página web' };
const segmentos = { G1: 'Grande', G2: 'Mediano' };

/** Lists of codes; two of them may use the same one. */
const listas = {
  'Clientes Estados': { E1: 'Sin calificar', E2: 'Con interés' },
  'Oportunidades Estados': { Activa: 'Activa, en seguimiento', 'En pausa': 'En pausa', E1: 'Archivada' },
  'Oportunidades Tipos': { VTA: 'Venta directa' },
  'Oportunidad Ciclo de Venta': { C1: 'Primer contacto', C2: 'Propuesta enviada', C3: 'Por cerrar' },
};

/**
 * Writes the same codes under both sets of table names, so a query gets equal answers whichever
 * names it uses. Only the CRM_SIS_LISTAS tables exist under one name here.
 */
function llenarCodigos(base: Base): void {
  for (const tabla of ['CRM_Clasificaciones', 'YEK_CLASIFICACIONES'])
    base.insertar(
      tabla,
      clasificaciones.map(([Grupo_Categoria, codigo, nombre]) => ({ Grupo_Categoria, codigo, nombre })),
    );
  // List 1 gets its item but no row in CRM_SIS_LISTAS_CAB. Its code EMP is the ID_Tipo_Prospecto
  // of the prospects below.
  base.insertar('CRM_SIS_LISTAS_DET', [{ ID_Lista: 1, ID_Item: 'EMP', texto_item: 'Empresa' }]);
  // Numbers start at 2 because list 1 is taken: 'Clientes Estados' has n = 0 and becomes list 2,
  // the sales cycle becomes list 5. E1 is in lists 2 and 3 with different texts, so an item is
  // found only by ID_Lista and ID_Item together.
  for (const [n, [nombre, items]] of Object.entries(listas).entries()) {
    base.insertar('CRM_SIS_LISTAS_CAB', [{ ID_Lista: n + 2, Nombre_Lista: nombre, ID_Empresa: 1 }]);
    base.insertar(
      'CRM_SIS_LISTAS_DET',
      Object.entries(items).map(([ID_Item, texto_item]) => ({ ID_Lista: n + 2, ID_Item, texto_item })),
    );
  }
  // Turns a code-to-name object into rows; the caller adds the list number where the table needs
  // it.
  const comoItems = (items: Record<string, string>) =>
    Object.entries(items).map(([codi_Item, nombre]) => ({ codi_Item, nombre }));
  for (const servidor of ['CRM', 'YEK']) {
    base.insertar(`${servidor}_LISTAS_RELA_CAB`, [{ ID_Lista_Rela: 1 }]);
    base.insertar(
      `${servidor}_LISTAS_RELA_ITEMS1`,
      comoItems(sectores).map((uno) => ({ ID_Lista_Rela: 1, ...uno })),
    );
    base.insertar(`${servidor}_LISTAS_RELA_ITEMS2`, comoItems(segmentos));
  }
}

/** Who works on a record, and where. The first person manages all. */
function reparto(personas: PersonaYek[], n: number) {
  // With no people this is undefined, and the fallbacks below give 0 for the users and an empty
  // company.
  const [primera] = personas;
  // The company comes from the first person whatever n is, so the records all land in one company
  // even when the assigned person is another.
  const empresa = primera?.empresas[0] ?? '';
  // Assigned users rotate and odd records also get the second person as supervisor. With three
  // people, n = 4 gives personas[1] as User_Asig and 0 as User_Super. The branch is the company
  // followed by 001, so company 01 gives 01001.
  return {
    User_Asig: personas[n % personas.length]?.id ?? 0,
    User_Super: n % 2 ? (personas[1]?.id ?? 0) : 0,
    User_Ger: primera?.id ?? 0,
    ID_Empresa: empresa,
    ID_Sucursal: `${empresa}001`,
  };
}

/**
 * Makes one prospect per name, with ids from '1' to '16' as text. The draws happen in the order
 * the properties are written, so moving a property that uses azar changes the values after it.
 */
function llenarProspectos(base: Base, personas: PersonaYek[], azar: Azar): void {
  // What must be there for sure depends on n, the rest is drawn. Positions 0, 5, 10 and 15 are
  // customers, and 0, 4, 8 and 12 have a Fecha_Reserva. Fecha_reg lies at least 30 days back and
  // fecha_mod at most 29, so no record is changed before it exists. Some drawn codes, such as '0'
  // or an empty one, match no entry of the lists above.
  base.insertar(
    'CRM_PROSPECTOS',
    prospectos.map((nombre, n) => ({
      ...reparto(personas, n),
      ID_Prospecto: String(n + 1),
      Nombre: nombre,
      Nombre_Comercial: nombre,
      cliente: n % 5 === 0,
      Estatus: n % 3 ? 2 : 1,
      CALIFICA_PORTAL: azar.elegir(['A', 'B', 'C', '']),
      Fecha_reg: dia(-azar.entre(30, 400)),
      fecha_mod: dia(-azar.entre(0, 29)),
      nit_cif: `XAXX${azar.entre(100000, 999999)}`,
      num_empleados: azar.entre(4, 900),
      nume_sucursales: azar.entre(1, 30),
      ingresos_anuales: azar.entre(1, 90) * 250_000,
      ID_Tipo_Prospecto: 'EMP',
      Estado_Prospecto: azar.elegir(['E1', 'E2', '0']),
      Cod_Sector: azar.elegir(['S1', 'S2', 'S3', '']),
      Cod_Segmento: azar.elegir(['G1', 'G2', '']),
      Origen_Candidato: azar.elegir(['W1', '']),
      Fecha_Reserva: n % 4 ? '' : dia(azar.entre(5, 60)),
      pagina_web: n % 2 ? '' : 'www.cliente.example',
      email: `compras${n + 1}@cliente.example`,
      telefono_principal: `33 ${azar.entre(1000, 3999)} ${azar.entre(1000, 9999)}`,
      Dire_1_pais: 'México',
      Dire_1_ciudad: 'Guadalajara',
      Dire_1_domicilio: 'Av. Américas',
      Dire_1_num_exterior: String(azar.entre(10, 1900)),
    })),
  );
}

/**
 * Spreads 36 opportunities over 16 prospects by remainder: the first four prospects get three, the
 * others two. The id_prospecto is built like ID_Prospecto, as text from 1, which is what makes the
 * two tables join.
 */
function llenarOportunidades(base: Base, personas: PersonaYek[], azar: Azar): void {
  base.insertar(
    'CRM_OPORTUNIDADES',
    Array.from({ length: 36 }, (_, n) => {
      // The fraction makes the whole and the exact amounts differ. A valor of 1000.5 gives
      // VALOR_US 1001, VALOR 18509 and valor_mon2 18509.25.
      const valor = azar.entre(500, 90_000) + azar.elegir([0, 0.5, 0.25]);
      // A multiple of ten from 10 to 90, kept in a constant because the proportional values need
      // it too. With valor 1000.5 and 40, valor_proporcional1 is 400.2.
      const Probabilidad = azar.entre(1, 9) * 10;
      // The date ranges do not overlap where order matters: registered 60 or more days ago,
      // changed within the last 59, expected to close in 5 to 90 days and valid until at least day
      // 91. The records without ultimo_comentario, those with n % 3 === 2, are the ones
      // llenarComentarios skips, so both conditions must change together.
      return {
        ...reparto(personas, n),
        id_oportunidad: `OP${conCeros(n + 1, 4)}`,
        id_prospecto: String((n % prospectos.length) + 1),
        nombre: oportunidades[n % oportunidades.length] ?? '',
        estatus: n % 3 ? 2 : 1,
        maduracion: n % 9 === 8,
        fecha_reg: dia(-azar.entre(60, 300)),
        fecha_mod: dia(-azar.entre(0, 59)),
        fecha: dia(-azar.entre(10, 59)),
        fecha_cierre_prob: dia(azar.entre(5, 90)),
        fecha_vigencia: n % 2 ? '' : dia(azar.entre(91, 200)),
        origen_oportunidad: azar.elegir(['Recomendación', 'Feria', '']),
        NUM_COTIZACION: azar.entre(1000, 9999),
        Tipo_Oportunidad: n % 7 === 6 ? '' : 'VTA',
        Ciclo_Venta_Codi: azar.elegir(['C1', 'C2', 'C3']),
        Estado_Oportunidad: azar.elegir(['Activa', 'En pausa']),
        Probabilidad,
        valor_mon1: valor,
        VALOR_US: Math.round(valor),
        VALOR: Math.round(valor * 18.5),
        ultimo_comentario: n % 3 === 2 ? '' : comentarios[2][1],
        valor_mon2: centavos(valor * 18.5),
        valor_proporcional1: centavos((valor * Probabilidad) / 100),
        valor_proporcional2: centavos((valor * 18.5 * Probabilidad) / 100),
      };
    }),
  );
}

/** Every third record has been talked about, each time by somebody else. */
function llenarComentarios(base: Base, personas: PersonaYek[]): void {
  // Writes the three comments for two of every three ids, leaving out positions 2, 5, 8 and so on.
  // The key column is a parameter because its spelling differs between tables. The inner n counts
  // comments, not records: it gives days -30, -23 and -16 and hours 00, 01 and 02, a format that
  // holds for up to ten comments.
  const deTabla = (tabla: string, clave: string, ids: string[]) =>
    base.insertar(
      tabla,
      ids
        .filter((_, n) => n % 3 !== 2)
        .flatMap((id) =>
          comentarios.map(([asunto, observacion], n) => ({
            [clave]: id,
            usuario: personas[n % personas.length]?.id ?? 0,
            fecha: dia(n * 7 - 30),
            hora: `0${n}:12:05`,
            asunto,
            observacion,
          })),
        ),
    );
  // Reads the ids from the filled table; the alias lets one row type serve both key columns. The
  // skipping above goes by the order in which these rows arrive.
  const ids = (tabla: string, clave: string) =>
    base.filas<{ id: string }>(`SELECT ${clave} id FROM ${tabla}`).map(({ id }) => id);
  // Prospects get the same comments in two tables, 11 of the 16 with three each, so 33 rows per
  // table.
  deTabla('CRM_Prospectos_Observ', 'id_prospecto', ids('CRM_PROSPECTOS', 'ID_Prospecto'));
  deTabla('CRM_Prospectos_Comenta', 'ID_Prospecto', ids('CRM_PROSPECTOS', 'ID_Prospecto'));
  deTabla('CRM_Oportunidades_Comenta', 'ID_Oportunidad', ids('CRM_OPORTUNIDADES', 'id_oportunidad'));
}

/**
 * One attachment to be stored. The caller chooses the list table with `tabla`, while `tipo` and
 * `registro` together say which record it hangs from, since the same file may be listed under
 * several types.
 */
export interface Externo {
  tabla: string;
  tipo: string;
  registro: string;
  nombre: string;
  comentario: string;
  /** What the file is made of. */
  texto: string;
}

/** Attaches a file to a record, under the names of the kind of server that asks for it. */
export function guardarExterno(base: Base, uno: Externo, fecha: string, hora: string): void {
  // On an empty table max gives a row with a null ID, so the first file becomes 801. The number is
  // read and then used, so nothing else may insert into SRV_Externos between the two steps.
  const [ultimo] = base.filas<{ ID: number }>('SELECT max(ID) AS ID FROM SRV_Externos');
  const ID = (ultimo?.ID ?? 800) + 1;
  const contenido: Registro = { ID, NOMBRE: uno.nombre, TEXTO: uno.texto };
  base.insertar('SRV_Externos', [contenido]);
  // The size is measured on the file that archivoDe builds from the same name and text, not on the
  // text itself, so the list agrees with that built file.
  base.insertar(uno.tabla, [
    {
      id_archi_exter: ID,
      id_regis: uno.registro,
      ID_tabla: uno.tipo,
      nom_docum: uno.nombre,
      comentarios: uno.comentario,
      tamano: archivoDe({ NOMBRE: uno.nombre, TEXTO: uno.texto }).length,
      fecha,
      hora,
    },
  ]);
}

/**
 * Creates SRV_Externos before the first guardarExterno, which reads and writes it.
 */
function llenarExternos(base: Base): void {
  base.crearTabla('SRV_Externos', { ID: 'int', NOMBRE: 'text', TEXTO: 'text' });
  // The names and comments cover awkward cases: a slash, a # and an upper-case extension in the
  // first, an empty comment in the second.
  const ejemplos = [
    [
      'Propuesta #3 / versión 2.PDF',
      'Lo que se presentó en la visita',
      'Propuesta comercial\n\nVigencia: 30 días',
    ],
    ['Notas.txt', '', 'Preguntar por Claudia Estrada en recepción.'],
  ] as const;
  // The record ids must exist in the tables filled before: OP numbers for opportunities, plain
  // numbers for prospects.
  const tipos = [
    ['YEK_OPOR', ['OP0002', 'OP0003', 'OP0005']],
    ['YEK_PROSP', ['2', '3', '5']],
    ['29', ['OP0002']],
    ['24', ['2']],
  ] as const;
  // Eight type and record pairs with two files each make 16 rows per table. The 32 contents are
  // numbered 801 to 832 without repeats across the two tables.
  for (const tabla of ['CRM_ARCHIVOS_EXTERNOS', 'YEK_ARCHIVOS_EXTERNOS'])
    for (const [tipo, registros] of tipos)
      for (const registro of registros)
        for (const [nombre, comentario, texto] of ejemplos)
          guardarExterno(base, { tabla, tipo, registro, nombre, comentario, texto }, dia(-9), '09:30:00');
}

/** Prospects and opportunities with all that belongs to them. */
export function llenarCrm(base: Base, personas: PersonaYek[]): void {
  // The fixed seed keeps the demo data repeatable, so a test or a screen can count on the same
  // records.
  const azar = new Azar(47);
  llenarCodigos(base);
  llenarProspectos(base, personas, azar);
  llenarOportunidades(base, personas, azar);
  llenarComentarios(base, personas);
  llenarExternos(base);
}
