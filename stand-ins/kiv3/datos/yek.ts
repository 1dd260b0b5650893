/*
 * Fills what the agenda, CRM, projects and tickets need, for a list of people given by the caller.
 * The same list goes to most of the steps, so user ids agree between the tables. Its order counts:
 * the first person gets the complete agenda here, and in the projects supplies the company and the
 * manager. CRM, projects and tickets are left to their own modules, while people, agenda and
 * contacts are written here.
 */
import type { Base } from '../motor/base.ts';
import { dia } from './azar.ts';
import { llenarCasos } from './casos.ts';
import { llenarCrm } from './crm.ts';
import { llenarProyectos } from './proyectos.ts';

/** Someone who works with the agenda, the CRM and the tickets. */
export interface PersonaYek {
  id: number;
  /**
   * Also forms the e-mail address, so it has to be usable as the part before the at sign.
   */
  login: string;
  clave: string;
  nombres: string;
  apellidos: string;
  cargo: string;
  /** Ids of the users whose records this one may see; empty for none but the own. */
  supervisa?: number[];
  /**
   * The order matters for the first person, whose first company owns the projects.
   */
  empresas: string[];
}

const contactos = [
  ['Claudia', 'Estrada'],
  ['Manuel', 'Ibáñez'],
  ['Sofía', 'Ledezma'],
  ['Andrés', 'Nava'],
  ['Beatriz', 'Zúñiga'],
] as const;

/** Days from today, start and end hour. */
const eventos: [dia: number, inicio: string, fin: string, asunto: string, relacion: string, texto: string][] =
  [
    [-3, '10:00', '11:00', 'Cierre de mes con contabilidad', '', ''],
    [0, '00:00', '23:59', 'Inventario de la cámara fría', '', 'Sin surtido de lácteos hasta terminar.'],
    [0, '23:00', '23:30', 'Revisar el corte del día', '', ''],
    [
      1,
      '09:30',
      '10:30',
      'Visita a Hotel Marina Dorada',
      'Hotel Marina Dorada',
      'Llevar muestras de jugos y la lista de mayoreo.',
    ],
    [2, '12:00', '13:00', 'Junta con Lácteos Pradera', 'Lácteos Pradera', ''],
    [6, '16:00', '17:30', 'Presentación de resultados', '', 'Sala grande.'],
  ];

/**
 * Same layout as `eventos`, so that both can go through one mapping in `llenarAgenda`.
 */
const tareas: typeof eventos = [
  [
    0,
    '23:15',
    '23:45',
    'Enviar cotización a Cadena Súper Familia',
    'Cadena Súper Familia',
    'Incluir precio de tarima completa.',
  ],
  [1, '08:00', '08:30', 'Llamar al Hospital Santa Fe', 'Hospital Santa Fe', ''],
  [4, '11:00', '12:00', 'Actualizar la lista de precios', '', ''],
];

function llenarPersonas(base: Base, personas: PersonaYek[]): void {
  for (const tabla of ['YEK_SIS_USUARIOS', 'CRM_SIS_USUARIOS'])
    base.insertar(
      tabla,
      personas.map(({ id, nombres, apellidos }) => ({ ID_USUARIO: id, nombres, apellidos })),
    );
  // Login, position and e-mail go to the first of the two user tables alone. This has to follow
  // the inserts, as an UPDATE finds no row before them.
  for (const { id, login, cargo } of personas)
    base.ejecutar('UPDATE YEK_SIS_USUARIOS SET login = ?, cargo = ?, email = ? WHERE ID_USUARIO = ?', [
      login,
      cargo,
      `${login}@laceiba.example`,
      id,
    ]);
  base.crearTabla('SRV_Yek', {
    ID: 'int',
    LOGIN: 'text',
    CLAVE: 'text',
    SUPERVISA: 'text',
    EMPRESAS: 'text',
  });
  // Someone who supervises nobody gets an empty text, through the default of an empty list.
  base.insertar(
    'SRV_Yek',
    personas.map(({ id, login, clave, supervisa = [], empresas }) => ({
      ID: id,
      LOGIN: login,
      CLAVE: clave,
      SUPERVISA: supervisa.join(','),
      EMPRESAS: empresas.join(','),
    })),
  );
}

function llenarAgenda(base: Base, personas: PersonaYek[]): void {
  base.crearTabla('SRV_Agenda', {
    AUTOR: 'int',
    ASISTENTES: 'text',
    TIPO: 'int',
    FECHA: 'date',
    INICIO: 'time',
    HASTA: 'date',
    FIN: 'time',
    REPITE: 'text',
    ASUNTO: 'text',
    RELACION: 'text',
    TEXTO: 'text',
  });
  // The type is put in front of each entry: 1 for an event, 2 for a task. Events come first, and
  // the filter below relies on positions in this joined list.
  const entradas = [
    ...eventos.map((uno) => [1, ...uno] as const),
    ...tareas.map((uno) => [2, ...uno] as const),
  ];
  // The first person gets all nine entries, the others a third, shifted by their position: the
  // second person gets entries 2, 5 and 8, counted from 0. Each person is author and sole attendee
  // of the copy, and start and end fall on the same day.
  base.insertar(
    'SRV_Agenda',
    personas.flatMap(({ id }, n) =>
      entradas
        .filter((_, m) => n === 0 || (m + n) % 3 === 0)
        .map(([TIPO, desdeHoy, INICIO, FIN, ASUNTO, RELACION, TEXTO]) => ({
          AUTOR: id,
          ASISTENTES: String(id),
          TIPO,
          FECHA: dia(desdeHoy),
          INICIO,
          HASTA: dia(desdeHoy),
          FIN,
          ASUNTO,
          RELACION,
          TEXTO,
        })),
    ),
  );
}

function llenarContactos(base: Base): void {
  // Contact and prospect share a number, the position from 1, but the prospect id is passed as
  // text.
  base.insertar(
    'CRM_CONTACTOS',
    contactos.map(([Nombres, Apellidos], n) => ({
      ID_CONTACTO: n + 1,
      Nombres,
      Apellidos,
      ID_Prospecto: String(n + 1),
      Prefijo: '',
      Email_Contacto: `contacto${n + 1}@cliente.example`,
    })),
  );
}

/** Agenda, CRM, projects and tickets of a second server, or of the KIV3 server that hosts them itself. */
export function llenarYek(base: Base, personas: PersonaYek[]): void {
  llenarPersonas(base, personas);
  llenarAgenda(base, personas);
  llenarCrm(base, personas);
  llenarProyectos(base, personas);
  llenarContactos(base);
  llenarCasos(base, personas);
}
