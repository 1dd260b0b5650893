import type { TemplateResult } from 'lit-html';
import { chartMinimum, graficoEjes } from '../charts/graficos.ts';
import { monit_navegacion } from '../registros.ts';
import { sesion } from '../sesion.ts';
import { getMonday, restaFechas, tiempo } from '../tiempo.ts';
import { type Abierta, crearVista } from '../vista.ts';
import { type Anfitrion, type TextosPestana, textos } from './analisis.textos.ts';
import {
  type Analisis,
  conGrafico,
  formaGrupos,
  type Lista,
  type Pagina,
  vistaAnalisis,
  vistaLista,
} from './analisis.vistas.ts';
import { type Cuota, type Lado, leerCuotas, leerTotales, type Plazo } from './cartera.datos.ts';
import { type Grupo, type Moneda, porDia, porMes, porSemana, sumarCuotas } from './cartera.reglas.ts';

interface Pestana {
  plazo: Plazo;
  agrupar(cuotas: Cuota[], hoy: string): Grupo[];
}

const pestanas: Pestana[] = [
  { plazo: { tipo: 'Vencidas' }, agrupar: porMes },
  { plazo: { tipo: '7dias' }, agrupar: porDia },
  { plazo: { tipo: '30dias' }, agrupar: (cuotas, hoy) => porSemana(cuotas, getMonday(hoy)) },
  { plazo: { tipo: 'sinvencer' }, agrupar: porMes },
];

/** What a group adds to the chart of a currency: nothing where it has no column. */
function valorDe(pestana: number, moneda: Moneda, grupo: Grupo): number | null {
  const { total } = grupo[moneda];
  return Number.isNaN(total) || (pestana === 1 && !grupo.cuotas) ? null : total;
}

function graficar(anfitrion: Anfitrion, pestana: number, pagina: Pagina, { totales }: Analisis): void {
  const { ids, colores } = textos[pestana] as TextosPestana;
  for (const moneda of ['MN', 'US'] as const) {
    if (!conGrafico(anfitrion, pestana, moneda, pagina, totales)) continue;
    // A month in which nothing of the currency is due has no column of its own.
    const grupos = pagina.grupos.filter((uno) => uno[moneda].cuotas || pestanas[pestana]?.agrupar !== porMes);
    const valores = grupos.map((grupo) => valorDe(pestana, moneda, grupo));
    graficoEjes(ids.graficos[moneda], {
      etiquetas: grupos.map(({ nombre }) => nombre),
      // Debts of many years would write their months over each other.
      ajustadas: grupos.length > 20,
      series: [
        {
          nombre: 'Valor',
          tipo: pestana === 1 ? 'apilada' : 'columna',
          color: colores[moneda],
          valores,
        },
      ],
      ...(pestana === 1 && {
        // Without an upper end, credits alone would turn the axis over and stand upright.
        ejeY: { ...chartMinimum(false), ...(!valores.some((uno) => Number(uno) > 0) && { max: 1 }) },
      }),
    });
  }
}

const detalle = crearVista<Lista>('detalle_fact', ({ estado }) => vistaLista(estado, atras_detalle));

/** Back to the tab that the list was opened from, as it was. */
const atras_detalle = (): void => detalle.cerrar();

/**
 * The analysis of what is owed by its due dates, from the whole portfolio to the single instalment: of all customers,
 * of one, or of what the company owes its suppliers.
 */
export function crearAnalisis(anfitrion: Anfitrion) {
  const lado: Lado = anfitrion === 'pagos' ? 'pagos' : 'cobros';
  const formas = pestanas.map((_, n) => formaGrupos(n, lado, (grupo) => renderitem(n, grupo)));
  const deCliente = anfitrion === 'cliente';
  const id = deCliente ? 'modctas_x_cob_detalle' : 'ordenes_principal';
  const vista = crearVista<Analisis>(
    id,
    ({ estado }): TemplateResult =>
      vistaAnalisis(anfitrion, estado, {
        id,
        lado,
        formas,
        tabs,
        volver: deCliente ? vista.cerrar : undefined,
      }),
  );

  /** Shows a tab and loads it, also when it is the one in sight. */
  function tabs(pestana: number): void {
    const una = vista.actual();
    if (una) cargar(una, pestana);
  }

  async function cargar(una: Abierta<Analisis>, pestana: number): Promise<void> {
    una.poner({ pestana, cargando: true, ...(pestana === 0 && { totales: undefined }) });
    const { cliente } = una.estado;
    const hoy = tiempo.fecha(new Date());
    const { plazo, agrupar } = pestanas[pestana] as Pestana;
    if (pestana === 0) monit_navegacion('');
    const totales =
      pestana === 0 && leerTotales(lado, cliente).then((leidos) => una.poner({ totales: leidos }));
    const lista = leerCuotas(lado, cliente, plazo, hoy).then((cuotas) => {
      if (!cuotas) return;
      const pagina = { cuotas, suma: sumarCuotas(cuotas), grupos: agrupar(cuotas, hoy) };
      una.poner({ paginas: { ...una.estado.paginas, [pestana]: pagina } });
      if (vista.actual() === una) graficar(anfitrion, pestana, pagina, una.estado);
    });
    await una.esperar(Promise.all([lista, totales]));
    una.poner({ cargando: false });
  }

  /** Lists the instalments of a group. What isn't due yet is listed as a whole, whichever month leads to it. */
  async function renderitem(pestana: number, grupo: Grupo): Promise<void> {
    const { desde = '', hasta = '' } = grupo;
    const plazo: Plazo = pestana === 3 ? { tipo: 'fechaSinVencer' } : { tipo: 'fechas', desde, hasta };
    const una = detalle.abrir({
      titulo: textos[pestana]?.deGrupo ?? '',
      lado,
      leido: false,
      reintentar: () => renderitem(pestana, grupo),
    });
    const { cliente = '', paginas } = vista.actual()?.estado ?? {};
    // Of the running month only a part is overdue: up to the last day that the tab counts, which the server chose.
    const ultima =
      pestana === 0 &&
      paginas?.[0]?.cuotas.reduce((una, { vence }) => (restaFechas(una, vence) > 0 ? vence : una), '');
    const leidas = await una.esperar(leerCuotas(lado, cliente, plazo, tiempo.fecha(new Date())));
    const cuotas = ultima ? leidas?.filter(({ vence }) => !(restaFechas(vence, ultima) < 0)) : leidas;
    una.poner({ leido: true, ...(cuotas && { cuotas, suma: sumarCuotas(cuotas) }) });
  }

  return {
    /** Opens it with what is overdue, for one customer if one is given by his code with the company. */
    abrir(titulo: string, cliente = ''): void {
      sesion.escribir('fecha_sem_1', getMonday(tiempo.fecha(new Date())));
      cargar(vista.abrir({ titulo, cliente, pestana: 0, paginas: {}, cargando: true }), 0);
    },
  };
}
