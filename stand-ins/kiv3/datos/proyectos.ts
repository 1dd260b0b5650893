/*
 * Fills the project tables: code lists, thirty projects, their extra fields, activities, work
 * records and one attached file. The project ids 1 to 30 are made once and handed to the helpers,
 * so child rows point at existing projects. Remainders of the id or position decide which projects
 * lack a value, have no activities or are finished, which gives a fixed mix of full and sparse
 * records. People are taken in turn from the list passed in, and the first one supplies the
 * company and the manager.
 */
import type { Base } from '../motor/base.ts';
import { Azar, dia } from './azar.ts';
import { guardarExterno } from './crm.ts';
import type { PersonaYek } from './yek.ts';

/**
 * Thirty projects are made from these twelve names by going round the list. The empty one is kept
 * empty on each round, so projects 11 and 23 have no name.
 */
const nombres = [
  'Ampliación de la cámara fría',
  'Bodega de tránsito en Tonalá',
  'Código de barras en recibo',
  'Inventario cíclico con lectores',
  'Ñandú Viajes: punto de venta',
  '3 sucursales nuevas en el Bajío',
  'Etiquetado nuevo de lácteos',
  'Portal de pedidos para mayoristas',
  'Ruteo de entregas con mapa',
  'Árbol de categorías del catálogo',
  '',
  'Migración del servidor de Zapopan',
];

/**
 * The keys have to cover 1 to 3, the range from which `llenarProyectos` draws; a project with 0
 * has no area.
 */
const areas = { 1: 'Logística', 2: 'Sistemas', 3: 'Comercial' };
/**
 * Each key doubles as the id of the area that the portfolio belongs to, so a key added here needs
 * the same key in `areas`.
 */
const portafolios = { 1: 'Crecimiento', 2: 'Ahorro', 3: 'Cumplimiento' };
/**
 * Projects draw their type from these keys, and the same keys become the items of list 56, so a
 * new type shows up in both places.
 */
const tipos = { INT: 'Interno', CLI: 'Para un cliente', REG: 'Por regulación' };
const estados = { ANA: 'En análisis', EJE: 'En ejecución', PAU: 'En pausa' };

/** Fields that the company added to its projects, in groups, and where each value is kept. */
const adicionales = {
  11: ['Riesgos', 'Presupuesto', 'Proveedor', 'Sede', 'Patrocinador', 'Última junta', 'Siguiente junta'],
  14: ['Folio de contrato', 'Garantía', 'Penalización'],
};
/**
 * Columns that hold the extra values, matched to the fields of a group by position and not by
 * number: the fourth field of group 11, `Sede`, is kept in `c71`. Reordering them moves values to
 * other fields. A group can have at most eleven fields, since further ones would find no column.
 */
export const casillas = ['c66', 'c67', 'c68', 'c71', 'c69', 'c70', 'c16', 'c91', 'c92', 'c93', 'c94'];

/** What has to be done, what it is a part of, days after the start, and hours. */
const actividades: [nombre: string, padre: number, dia: number, horas: number][] = [
  ['Preparación', 0, 0, 120],
  ['Levantar requisitos con las áreas que reciben, surten y entregan', 1, 0, 40],
  ['Cotizar equipo', 1, 2, 64],
  ['Ejecución', 0, 6, 480],
  ['Instalar', 4, 6, 160],
  ['Cableado y antenas', 5, 6, 72],
  ['Configurar lectores', 5, 10, 60],
  ['Probar con usuarios', 4, 14, 96],
  ['Entrega', 0, 27, 24],
];

function llenarListas(base: Base, empresa: string): void {
  // `Object.entries` turns numeric keys into text, so the ids of areas and portfolios are passed
  // on as '1', '2' and '3', in ascending order.
  const comoFilas = (codigos: Record<string, string>) => Object.entries(codigos);
  base.insertar(
    'YEK_PROY_AREAS',
    comoFilas(areas).map(([id_area, Nombre]) => ({ id_area, Nombre, Id_Empresa: empresa })),
  );
  base.insertar(
    'YEK_PROY_PORTAFOLIOS',
    comoFilas(portafolios).map(([ID_Portafolio, Nombre]) => ({
      ID_Portafolio,
      Nombre,
      id_area: ID_Portafolio,
    })),
  );
  const listas = [
    [56, 'Proyectos Tipos de Proyecto', tipos],
    [57, 'Proyectos Estados', estados],
  ] as const;
  // A list is one header row plus a row per code, tied together by `ID_Lista`.
  for (const [ID_Lista, Nombre_Lista, codigos] of listas) {
    base.insertar('CRM_SIS_LISTAS_CAB', [{ ID_Lista, Nombre_Lista }]);
    base.insertar(
      'CRM_SIS_LISTAS_DET',
      comoFilas(codigos).map(([ID_Item, texto_item]) => ({ ID_Lista, ID_Item, texto_item })),
    );
  }
}

function llenarAdicionales(base: Base, proyectos: number[]): void {
  base.crearTabla('SRV_Areas', { ID: 'int', NOMBRE: 'text', CAMPOS: 'text' });
  // Field names are joined with a bar in the order of `casillas`, so a name must not contain a bar
  // itself.
  base.insertar(
    'SRV_Areas',
    Object.entries(adicionales).map(([ID, CAMPOS]) => ({
      ID,
      NOMBRE: ID === '11' ? 'SEGUIMIENTO' : 'CONTRATO',
      CAMPOS: CAMPOS.join('|'),
    })),
  );
  // The columns come from `casillas`, so the table and the rows inserted below cannot drift apart.
  base.crearTabla('SRV_AreaValores', {
    AREA: 'int',
    id_reg: 'int',
    ...Object.fromEntries(casillas.map((una) => [una, 'text'] as const)),
  });
  // One row per group and project, except for projects whose id divides by 4, which have no extra
  // values. Project 2 in group 11 gets 'Riesgos 2' in `c66`; its columns from `c91` on are empty
  // because the group has just seven fields.
  base.insertar(
    'SRV_AreaValores',
    Object.entries(adicionales).flatMap(([AREA, campos]) =>
      proyectos
        .filter((id) => id % 4)
        .map((id_reg) => ({
          AREA,
          id_reg,
          ...Object.fromEntries(casillas.map((una, n) => [una, campos[n] ? `${campos[n]} ${id_reg}` : ''])),
        })),
    ),
  );
  // Files that go into a field of a record.
  base.crearTabla('SRV_Campos', { TABLA: 'int', REGISTRO: 'int', CAMPO: 'int', TEXTO: 'text' });
}

function llenarActividades(base: Base, proyectos: number[]): void {
  // Projects whose id divides by 5 get no activities. An activity id is the project id times 100
  // plus its position from 1, and the parent is worked out the same way: in project 2, 'Instalar'
  // is 205 under 204. A parent of 0 stays 0, which marks a top-level activity. Parents are
  // positions in `actividades`, so a row inserted there means renumbering them. The eighth
  // activity has no planned start, and progress falls by 15 per row until `Math.max` stops it at
  // 0.
  base.insertar(
    'YEK_PROY_ACTIVIDADES',
    proyectos
      .filter((id) => id % 5)
      .flatMap((id_proyecto) =>
        actividades.map(([nombre, padre, desde, tiempo_planificado], n) => ({
          id_proy_actividad: id_proyecto * 100 + n + 1,
          id_proyecto,
          nombre,
          nume_orden: n + 1,
          nume_padre: padre && id_proyecto * 100 + padre,
          nume_nivel: padre ? 2 : 1,
          fecha_inicio_plan: n === 7 ? '' : dia(desde - id_proyecto),
          tiempo_planificado,
          porcen_desarrollo: Math.max(0, 100 - n * 15),
        })),
      ),
  );
}

/** Projects of the first person's company, with their activities, work records and files. */
export function llenarProyectos(base: Base, personas: PersonaYek[]): void {
  const azar = new Azar(56);
  const [primera] = personas;
  const empresa = primera?.empresas[0] ?? '';
  // Goes round the people, however many there are. With an empty list the remainder is NaN,
  // nothing is found and the id becomes 0.
  const quien = (n: number) => personas[n % personas.length]?.id ?? 0;
  const ids = Array.from({ length: 30 }, (_, n) => n + 1);
  llenarListas(base, empresa);
  base.insertar(
    'YEK_PROY_PROYECTOS',
    ids.map((id, n) => {
      // Number of full rounds through the names. At position 12 it is 1, so the first name comes
      // back with ', etapa 2' and stays distinguishable from project 1.
      const vuelta = Math.floor(n / nombres.length);
      const nombre = nombres[n % nombres.length] ?? '';
      // Every fourth project is finished: ids 4, 8 and so on. Progress, status and real end date
      // all follow from this flag, so they cannot contradict each other.
      const terminado = n % 4 === 3;
      return {
        id_proyecto: id,
        nombre: nombre && vuelta ? `${nombre}, etapa ${vuelta + 1}` : nombre,
        descripcion: n % 6 === 5 ? '' : 'Acordado con las áreas que participan; se revisa cada dos semanas.',
        tipo_proyecto: azar.elegir(Object.keys(tipos)),
        Codigo_Estado: n % 7 ? azar.elegir(Object.keys(estados)) : '',
        porcen_desarrollo: terminado ? 100 : azar.entre(0, 95),
        id_area: n % 9 ? azar.entre(1, 3) : 0,
        ID_Portafolio: n % 3 ? azar.entre(1, 3) : 0,
        Fecha_reg: dia(-azar.entre(40, 300)),
        User_Asig: quien(n),
        User_Super: n % 2 ? quien(n + 1) : 0,
        User_Ger: primera?.id ?? 0,
        id_empresa: empresa,
        estatus: terminado ? '2' : '1',
        id_cliente: `C${100 + id}`,
        Prioridad: n % 6,
        num_contrato: n % 2 ? `CT-${2000 + id}` : '',
        fecha_inicio_plan: dia(-id),
        hora_inicio_plan: '09:00:00',
        fecha_fin_plan: dia(60 - id),
        hora_fin_plan: '18:00:00',
        fecha_inicio_real: dia(-id),
        hora_inicio_real: '09:30:00',
        fecha_fin_real: terminado ? dia(-1) : '',
        Tipo_Medida: azar.entre(1, 4),
        tiempo_planificado: 480,
        tiempo_consumido: azar.entre(10, 400),
        porcen_tiempo: azar.entre(2, 90),
        tiem_asig_proye: 120,
        tiem_asig_consu_prepa: 40,
        tiem_asig_consu_cargo: 16,
        Tiem_Asig_Tipo_Medida: 1,
      };
    }),
  );
  llenarAdicionales(base, ids);
  llenarActividades(base, ids);
  // Ids are deliberately out of step with dates: 57 is today, 5 yesterday and 12 two days ago.
  // Sorting by id and sorting by date therefore give different results.
  base.insertar(
    'YEK_Proy_Reg_Traba_Cab',
    [57, 5, 12].map((id_reg_traba, n) => ({
      id_reg_traba,
      id_usuario: quien(n),
      id_proyecto: 2,
      fecha: dia(-n),
      actividades: 'Se instalaron dos antenas y se probaron los lectores.',
      observaciones_consul: 'Falta una toma de corriente.',
      observaciones_cliente: 'Conforme',
      persona_firma_nomb: 'Claudia Estrada',
      nombre_consultor: `${personas[n % personas.length]?.nombres} ${personas[n % personas.length]?.apellidos}`,
    })),
  );
  // Attached to record 2, the project that also has the work records. The file name has a space, a
  // hash sign and an upper-case extension; in a URL the hash would start the fragment unless it is
  // encoded.
  const plano = { tabla: 'YEK_ARCHIVOS_EXTERNOS', tipo: '56', registro: '2', comentario: 'Versión firmada' };
  guardarExterno(
    base,
    { ...plano, nombre: 'Plano #2.PDF', texto: 'Plano de la bodega' },
    dia(-4),
    '13:05:00',
  );
}
