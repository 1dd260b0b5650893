/*
 * Fills the demo tables for support tickets: current ones with details, history and files, and a
 * year of closed ones that have only their main row. `llenarCasos` builds the current tickets
 * first and derives the further tables from them by ticket number. The people are handed in, and
 * the prospects must be stored beforehand, since some are updated here. One seeded generator
 * serves both sets of tickets, so the order of its draws decides their values.
 */
import type { Base } from '../motor/base.ts';
import { Azar, dia } from './azar.ts';
import type { PersonaYek } from './yek.ts';

/**
 * Used in turn, so tickets ten apart, such as 2040 and 2050, have the same subject.
 */
const asuntos = [
  'No llega la factura electrónica del pedido',
  'El lector de la bodega no enciende',
  'Cambio de dirección de entrega en la sucursal de León',
  'Diferencia de precio contra la cotización aprobada',
  'Solicita capacitación para el portal de pedidos',
  'Producto con caducidad corta en la última entrega',
  'Agregar un segundo correo para los estados de cuenta',
  'La impresora de etiquetas corta el código de barras',
  'Pedido duplicado del martes',
  'Consulta sobre devolución de envases',
];

/**
 * For open tickets only; `Cerrado` is set apart from these, together with `Estatus` 2.
 */
const estados = ['Abierto', 'En proceso', 'Espera al cliente'];

interface Producto {
  id: string;
  nombre: string;
  /**
   * Id to name, here and in `versiones`. JavaScript goes through such numeric keys in ascending
   * order, so version 3119 comes before 3120 although it is written after it.
   */
  modulos: Record<string, string>;
  versiones: Record<string, string>;
}

/** Everything a ticket can be chosen from. Ids are no places in these lists. */
export const opcionesCaso = {
  productos: [
    {
      id: '31',
      nombre: 'KIV3 ERP',
      modulos: { 310: 'Ventas', 311: 'Inventario', 312: 'Facturación' },
      versiones: { 3120: '21.2', 3119: '20.9' },
    },
    {
      id: '47',
      nombre: 'KIV3 Móvil',
      modulos: { 470: 'Pedidos', 471: 'Cobros', 472: 'Conteo', 473: 'Etiquetas' },
      versiones: { 4705: '5.1' },
    },
  ] as Producto[],
  patrones: { 9: 'Siempre', 4: 'A veces', 2: 'Una sola vez' },
  tipos: { 71: 'Error', 72: 'Consulta', 75: 'Mejora' },
  prioridades: { 1: 'Alta', 2: 'Media', 3: 'Baja' },
  areas: ['Soporte', 'Facturación', 'Logística'],
};

/** What the history of every ticket holds: kind, its second digit, public or not, text. */
const historia = [
  ['com', 1, 1, 'Revisamos el envío: el servidor de correo rechazó la dirección <compras@cliente.example>.'],
  ['com', 2, 0, 'Confirmar con Sistemas & avisar al cliente.'],
  ['corr', 1, 0, 'Buenos días:\nsigue sin llegar. ¿Hay novedades?'],
  ['user', 1, 0, 'Pasa de Soporte a Facturación'],
] as const;

/**
 * Name, comment and the text inside. The comment may be empty.
 */
const documentos = [
  ['Captura #1 / pantalla.PDF', 'Lo que ve el cliente', 'Captura\n\nError al enviar la factura'],
  ['Bitácora.txt', '', '08:12 envío rechazado'],
] as const;

/** What was solved in the last year, for the charts alone: no list reaches back so far. */
function llenarCerrados(base: Base, azar: Azar): void {
  // Numbers 1000 to 1179, well below the current tickets, which begin at 2040.
  base.insertar(
    'CRM_CASOS',
    Array.from({ length: 180 }, (_, n) => {
      // The closing day is drawn from the opening day up to 40 days later, but never past today: a
      // ticket 10 days old closes 10 to 0 days ago, one 300 days old closes 300 to 260 days ago.
      const edad = azar.entre(1, 360);
      return {
        ID_CASO: 1000 + n,
        REQ_ASUNTO: asuntos[n % asuntos.length] ?? '',
        CODI_ESTADO: 'Cerrado',
        Estatus: 2,
        ID_Prospecto: String((n % 9) + 1),
        Fecha_Solicitud: dia(-edad),
        Cierre_Fecha: dia(azar.entre(0, Math.min(40, edad)) - edad),
        Req_Area_Solucion: azar.elegir(opcionesCaso.areas),
        Dire_1_pais: 'México',
      };
    }),
  );
}

/** Support tickets with their history and files. Most belong to the first person, so that a list is longer than a card shows. */
export function llenarCasos(base: Base, personas: PersonaYek[]): void {
  const azar = new Azar(31);
  // Every fourth ticket is closed, beginning with the first, which makes 6 of the 24.
  const casos = Array.from({ length: 24 }, (_, n) => {
    const abierto = n % 4 !== 0;
    const edad = azar.entre(0, 45);
    // Odd places go to the first person and even ones go round the whole list, so the first has at
    // least 13 of the 24. With nobody in the list the id is 0.
    return {
      ID_CASO: 2040 + n,
      REQ_ASUNTO: asuntos[n % asuntos.length] ?? '',
      CODI_ESTADO: abierto ? azar.elegir(estados) : 'Cerrado',
      Estatus: abierto ? 1 : 2,
      USER_ASIG: personas[n % 2 ? 0 : n % personas.length]?.id ?? 0,
      ID_CONTACTO: (n % 5) + 1,
      ID_Prospecto: String((n % 5) + 1),
      Dias_Abierto: edad,
      Fecha_Solicitud: dia(-edad),
      Cierre_Fecha: abierto ? '' : dia(0),
      Req_Area_Solucion: azar.elegir(opcionesCaso.areas),
      Prioridad_Gerencia: azar.elegir(['1', '2', '3']),
      Dire_1_pais: 'México',
    };
  });
  base.insertar('CRM_CASOS', casos);
  // Has to come after the current tickets are built: drawing from the same generator earlier would
  // change their states, ages and areas.
  llenarCerrados(base, azar);
  // The tickets refer to prospects 1 to 5, so 3 and 5 are left as they were, and both cases occur
  // among them.
  base.ejecutar(`UPDATE CRM_PROSPECTOS SET CALIFICA_PORTAL = 'A' WHERE ID_Prospecto IN ('1', '2', '4')`);

  // One row for each current ticket, tied to it by `CASO`; the closed ones of the past year have
  // none.
  base.crearTabla('SRV_Casos', {
    CASO: 'int',
    GERENTE: 'int',
    HORAS: 'int',
    PRODUCTO: 'text',
    MODULO: 'text',
    VERSION: 'text',
    TIPO: 'text',
    PATRON: 'text',
    DESCRIPCION: 'text',
    PASOS: 'text',
    SO: 'text',
    COMPILACION: 'text',
  });
  // Product, module, version, type and pattern are stored as names, not as the ids of
  // `opcionesCaso`, so a name changed there must be changed here. The second person manages every
  // sixth ticket, the first all others. Since 5 and 24 share no divisor, `HORAS` takes each value
  // from 0 to 23 once: the sixth ticket has 25 % 24, which is 1.
  base.insertar(
    'SRV_Casos',
    casos.map(({ ID_CASO, REQ_ASUNTO }, n) => ({
      CASO: ID_CASO,
      GERENTE: personas[n % 6 === 5 ? 1 : 0]?.id ?? 0,
      HORAS: (n * 5) % 24,
      PRODUCTO: 'KIV3 ERP',
      MODULO: 'Facturación',
      VERSION: '21.2',
      TIPO: 'Error',
      PATRON: 'Siempre',
      DESCRIPCION: `${REQ_ASUNTO}.\nEl cliente lo reporta desde el lunes.`,
      PASOS: '1. Abrir el pedido\n2. Tocar "Enviar"',
      SO: n % 2 ? 'Windows 11' : '',
      COMPILACION: String(88_120 + n),
    })),
  );

  base.crearTabla('SRV_Casos_Historia', {
    CASO: 'int',
    TIPO: 'text',
    SUBTIPO: 'int',
    PUBLICO: 'int',
    FECHA: 'text',
    USUARIO: 'text',
    TEXTO: 'text',
  });
  base.crearTabla('SRV_Casos_Documentos', {
    ID: 'int',
    CASO: 'int',
    NOMBRE: 'text',
    COMENTARIO: 'text',
    FECHA: 'text',
    TEXTO: 'text',
  });
  const autor = `${personas[0]?.nombres} ${personas[0]?.apellidos}`;
  // Every third ticket, such as 2042, has neither history nor files, so the empty case can be seen
  // too.
  const conHistoria = casos.filter((_, n) => n % 3 !== 2);
  // Here `n` is the entry's place in `historia`, not the ticket's, so all tickets share the same
  // moments, from five days ago at 09:10 to two days ago at 09:13. The minute has room for one
  // digit, which is enough for ten entries.
  base.insertar(
    'SRV_Casos_Historia',
    conHistoria.flatMap(({ ID_CASO }) =>
      historia.map(([TIPO, SUBTIPO, PUBLICO, TEXTO], n) => ({
        CASO: ID_CASO,
        TIPO,
        SUBTIPO,
        PUBLICO,
        FECHA: `${dia(n - 5)} 09:1${n}`,
        USUARIO: autor,
        TEXTO,
      })),
    ),
  );
  // Ids go on across tickets: the third one with files, 2043, has 504 and 505. The factor is the
  // number of files per ticket, so none repeats when `documentos` grows.
  base.insertar(
    'SRV_Casos_Documentos',
    conHistoria.flatMap(({ ID_CASO }, n) =>
      documentos.map(([NOMBRE, COMENTARIO, TEXTO], m) => ({
        ID: 500 + n * documentos.length + m,
        CASO: ID_CASO,
        NOMBRE,
        COMENTARIO,
        FECHA: `${dia(-4)} 10:30`,
        TEXTO,
      })),
    ),
  );
}
