import { html, nothing, type TemplateResult } from 'lit-html';
import { FilePlus2, NotebookPen } from 'lucide';
import { type ExternoConCaja, tarjetaExterno } from '../shell/files/externos.vistas.ts';
import { type FormaGantt, gantt, type TareaGantt } from '../shell/gantt/gantt.ts';
import { conmutador } from '../shell/list/listado.vistas.ts';
import { cifra } from '../shell/numeros.ts';
import { noCargado, seccion, tarjetas, vistaDetalle } from '../shell/record/detalle.ts';
import { barraEnviar } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import { dato, vacia } from '../shell/vistas.ts';
import { diaYek } from '../shell/yek.acceso.ts';
import { areaElegida, selectorArea } from './areas.ts';
import type { Ficha, Trabajo } from './detalle.datos.ts';
import type { Area } from './proyectos.datos.ts';

export interface Tarea extends TareaGantt {
  nombre: string;
}

/** What the detail asks the server for, each part by itself. */
export interface Partes {
  /** `null` when the server has no such project. */
  ficha: Ficha | null;
  adicionales: { areas: Area[]; campos: string[]; valores: string[] };
  tareas: Tarea[];
  documentos: ExternoConCaja[];
  trabajos: Trabajo[];
}

export interface ProyectoAbierto extends Partial<Partes> {
  id: number;
  /** What the project's codes stand for, as it becomes known. */
  textos: Record<string, string | undefined>;
  /** The parts that have come, or won't. */
  leidas: readonly (keyof Partes)[];
  pestana: number;
  /** Which of the project's papers are in sight. */
  papeles: 'documentos' | 'trabajos';
}

interface Acciones {
  volver(): void;
  elegir(pestana: number): void;
  cargar(parte: keyof Partes): void;
  verPapeles(cuales: ProyectoAbierto['papeles']): void;
  adjuntar(): void;
  registrar(): void;
}

const prioridades = ['Ninguno', 'No definida', 'Baja', 'Normal', 'Alta', 'Muy Alta'];
const medidas = ['', 'Horas', 'Días', 'Semanas', 'Meses'];

const hora = (segundos: number) => (Number.isNaN(segundos) ? '' : tiempo.hora(segundos));
const con = (unidad: string, numero: number) => (Number.isNaN(numero) ? '' : `${numero} ${unidad}`);

function secciones(una: Ficha, textos: ProyectoAbierto['textos']): TemplateResult {
  const conFechas = diaYek(una.inicioReal) && diaYek(una.finReal);
  const asignado = (horas: number) => con(medidas.slice(0, 3)[una.medidaAsignado] ?? '', horas);
  return html`
    ${seccion(
      'Proyecto',
      html`${dato('ID proyecto', cifra(una.id))} ${dato('Nombre', una.nombre)} ${dato('Descripción', una.descripcion)}
      ${dato('Cliente', una.cliente)} ${dato('Responsable', textos.responsable)}
      ${dato('Supervisor', textos.supervisor)} ${dato('Gerente', textos.gerente)}`,
    )}
    ${seccion(
      'Clasificación',
      html`${dato('Estado', textos.estado)} ${dato('Tipo de proyecto', textos.tipo)} ${dato('Área', textos.area)}
      ${dato('Portafolio', textos.portafolio)} ${dato('Prioridad', prioridades[una.prioridad])}`,
    )}
    ${seccion(
      'Contrato y factura',
      html`${dato('Contrato', una.contrato || 'No Registrado')} ${dato('Factura', una.factura || 'No Registrado')}
      ${dato('Fecha de factura', diaYek(una.fechaFactura))}`,
    )}
    ${seccion(
      'Planificado',
      html`${dato('Inicio', diaYek(una.inicioPlan))} ${dato('Hora de inicio', hora(una.horaInicioPlan))}
      ${dato('Fin', diaYek(una.finPlan))} ${dato('Hora de fin', hora(una.horaFinPlan))}`,
    )}
    ${seccion(
      'Real',
      html`${dato('Inicio', diaYek(una.inicioReal))} ${dato('Hora de inicio', hora(una.horaInicioReal))}
      ${dato('Fin', diaYek(una.finReal))} ${dato('Hora de fin', hora(una.horaFinReal))}
      ${dato('Duración', conFechas ? '' : 'No hay fechas')}`,
    )}
    ${seccion(
      'Tiempos',
      html`${dato('Medida', medidas[una.medida])} ${dato('Planificado', con('Horas', una.planificado))}
      ${dato('Consumido', con('Horas', una.consumido))} ${dato('Tiempo', con('%', una.porcentajeTiempo))}
      ${dato('Desarrollo', con('%', una.porcentajeDesarrollo))}`,
    )}
    ${seccion(
      'Tiempo asignado',
      html`${dato('Al proyecto', asignado(una.asignado))} ${dato('Consumido prepago', asignado(una.prepago))}
      ${dato('Consumido con cargo', asignado(una.conCargo))}`,
    )}
  `;
}

const vistaAdicionales = ({ areas, campos, valores }: Partes['adicionales'], alElegir: () => void) => html`
  ${selectorArea(areas, alElegir)}
  ${campos.length ? seccion(areaElegida(areas)?.nombre, html`${campos.map((campo, n) => dato(campo, valores[n]))}`) : ''}
`;

const actividades: FormaGantt<Tarea> = {
  nombre: 'text',
  columnas: [
    { campo: 'text', titulo: 'Actividad', ancho: 220, celda: ({ nombre }) => nombre },
    {
      campo: 'start',
      titulo: 'Inicio',
      ancho: 104,
      alinear: 'centro',
      oculta: true,
      celda: ({ inicio }) => (/[1-9]/.test(inicio) ? inicio : '—'),
    },
    {
      campo: 'duration',
      titulo: 'Duración',
      ancho: 92,
      alinear: 'centro',
      oculta: true,
      celda: ({ horas = Number.NaN }) => con('h', horas) || '—',
    },
  ],
};

const tarjetaTrabajo = (uno: Trabajo) => html`
  <dl class="tarjeta">
    ${dato('ID registro', cifra(uno.id))} ${dato('Fecha', diaYek(uno.fecha))} ${dato('Consultor', uno.consultor)}
    ${dato('Actividades', uno.actividades)}
  </dl>
`;

export function vistaProyecto(uno: ProyectoAbierto, a: Acciones): TemplateResult {
  const { ficha, textos, adicionales, tareas, documentos, trabajos, pestana, papeles, leidas } = uno;
  const faltante = (parte: keyof Partes) => noCargado(leidas.includes(parte), () => a.cargar(parte));
  const agregar =
    papeles === 'documentos'
      ? barraEnviar('Agregar documento', a.adjuntar, FilePlus2)
      : barraEnviar('Nuevo registro de trabajo', a.registrar, NotebookPen);
  return vistaDetalle({
    id: 'modproydetal',
    idTitulo: 'modproy_titulo',
    titulo: ficha?.nombre || `Proyecto ${uno.id}`,
    volver: a.volver,
    pie: pestana === 2 ? agregar : nothing,
    ids: { contenido: 'modproy_pestanas', pagina: 'modproy_pestana', boton: 'modproy_tab' },
    pestana,
    alElegir: a.elegir,
    pestanas: [
      [
        'Información',
        html`<div class="secciones">
            ${ficha === null ? vacia('Sin registros') : ficha ? secciones(ficha, textos) : faltante('ficha')}
          </div>
          ${adicionales ? vistaAdicionales(adicionales, () => a.cargar('adicionales')) : faltante('adicionales')}`,
      ],
      ['Gantt', html`${tareas ? gantt(actividades, tareas) : faltante('tareas')}`],
      [
        'Gestión',
        html`${conmutador({
          id: 'opc_gest',
          nombre: 'Mostrar',
          opciones: ['Documentos', 'Registros de trabajo'],
          elegida: papeles === 'documentos' ? 0 : 1,
          alElegir: (cual) => a.verPapeles(cual ? 'trabajos' : 'documentos'),
        })}
          <div id="g_opciones">
            ${
              papeles === 'documentos'
                ? documentos
                  ? tarjetas(documentos.map(tarjetaExterno))
                  : faltante('documentos')
                : trabajos
                  ? tarjetas(trabajos.map(tarjetaTrabajo))
                  : faltante('trabajos')
            }
          </div>`,
      ],
    ],
  });
}
