import { html, nothing, type TemplateResult } from 'lit-html';
import { leerCatalogoPropio } from '../expenses/catalogo.datos.ts';
import type { Registro } from '../expenses/detalle.ts';
import { crearEditor, type DescripcionEditor, type Edicion, type Lista } from '../expenses/edicion.ts';
import type { Gasto } from '../expenses/gastos.datos.ts';
import { leerImporte } from '../expenses/gastos.reglas.ts';
import { verGasto } from '../expenses/mod_det_gastos.ts';
import { cambiarRegistro, cambiarTotal, type Presupuesto } from '../expenses/presupuestos.datos.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { importe, redondear } from '../shell/numeros.ts';
import { cambiosDe, type Editado, sinEnviar } from '../shell/record/edicion.reglas.ts';
import { conGuardado, enviarValores } from '../shell/record/edicion.ts';
import { editable } from '../shell/record/editable.ts';
import type { Paso } from '../shell/record/pasos.ts';
import type { Abierta } from '../shell/vista.ts';
import { dato } from '../shell/vistas.ts';
import { type DatosRegistro, datosComunes } from './detalle.ts';
import { elegirGastos } from './elegirgastos.ts';
import { codigos, reunir, sinGasto } from './registros.datos.ts';
import { agregar, filaTotal, gastosPorReunir, gastosReunidos } from './registros.vistas.ts';
import { total } from './totales.reglas.ts';

interface Campos {
  comentario: string;
  /** Amount of a budget; a report's is its total. */
  valor: string;
}

export interface EdicionRegistro extends Edicion, Campos, Editado<Campos> {
  datos: Partial<DatosRegistro>;
  registro: Presupuesto;
  /** The expenses that the record holds on the server, as far as this editor knows. */
  gastos: Gasto[];
  /** Codes of those that the user took out, and the free ones that he added. */
  quitados: string[];
  agregados: Gasto[];
  /** Expenses may have moved on the server, and the total hasn't followed yet. */
  movido: boolean;
}

type Editor = Abierta<EdicionRegistro>;

/** What the record keeps of its expenses, and what it gets. The server may have attached some of these already. */
const quedan = ({ gastos, quitados }: EdicionRegistro) =>
  gastos.filter(({ codigo }) => !quitados.includes(codigo));
const llegan = ({ gastos, agregados }: EdicionRegistro) =>
  agregados.filter(({ codigo }) => !codigos(gastos).includes(codigo));

/**
 * What the expenses of a record add up to after the save. A stored total is no base for it: a report whose form was left
 * half way has one, and none of its expenses.
 */
export const totalNuevo = (estado: EdicionRegistro): number => total([...quedan(estado), ...llegan(estado)]);

const moverGastos =
  (una: Editor): Paso =>
  async () => {
    const { codigo, agregados, quitados, movido } = una.estado;
    una.poner({ movido: movido || agregados.length + quitados.length > 0 });
    const gastos = await reunir(codigo, agregados, quitados);
    if (gastos) una.poner({ gastos, agregados: [], quitados: [] });
    return gastos !== undefined;
  };

/** Follows the expenses as the server has them by now. */
const guardarTotal =
  (una: Editor): Paso =>
  async () => {
    const { codigo, gastos } = una.estado;
    if (!(await cambiarTotal(codigo, gastos))) return false;
    una.poner({ movido: false });
    return true;
  };

const guardarCampos = (una: Editor, cambios: Partial<Campos>): Promise<boolean> =>
  enviarValores(una, cambios, () => {
    const valor = cambios.valor && String(leerImporte(cambios.valor));
    return cambiarRegistro(una.estado.codigo, { ...cambios, valor });
  });

/** What a save has to do. A report's total follows its expenses; a budget has none. */
const pasos = (una: Editor, conTotal: boolean): Paso[] => {
  const { agregados, quitados } = una.estado;
  const cambios = cambiosDe(una.estado);
  return [
    ...(Object.keys(cambios).length ? [() => guardarCampos(una, cambios)] : []),
    ...(conTotal || agregados.length || quitados.length ? [moverGastos(una)] : []),
    ...(conTotal ? [guardarTotal(una)] : []),
  ];
};

/** Leaves out an expense that was added here. A save that failed may have attached it. */
const sinAgregado = ({ agregados, quitados, movido }: EdicionRegistro, gasto: Gasto) => ({
  agregados: sinGasto(agregados, gasto),
  quitados: movido ? [...quitados, gasto.codigo] : quitados,
});

async function quitar({ codigo, liquidado }: Gasto, hacer: () => void): Promise<void> {
  const aviso = liquidado
    ? `${codigo} ya está liquidado: si lo quitas, ningún otro informe podrá tomarlo.\n`
    : '';
  if (await confirmar(`${aviso}¿Quitar ${codigo} de aquí? El gasto no se borra.`, 'Quitar')) hacer();
}

function paginaGastos(una: Editor): TemplateResult {
  const { datos } = una.estado;
  const [actuales, nuevos] = [quedan(una.estado), llegan(una.estado)];
  const quitarGuardado = (gasto: Gasto) =>
    quitar(gasto, () =>
      // A save that failed before another login may have attached one that was still to be added.
      una.poner({
        agregados: sinGasto(una.estado.agregados, gasto),
        quitados: [...una.estado.quitados, gasto.codigo],
      }),
    );
  const quitarAgregado = (gasto: Gasto) => una.poner(sinAgregado(una.estado, gasto));
  return html`
    <h2 class="titulo-seccion">Total Gastos</h2>
    ${filaTotal('Total', importe(totalNuevo(una.estado)))}
    ${agregar('Agregar gastos', () => elegirPara(una))}
    ${actuales.length || !nuevos.length ? gastosReunidos(actuales, datos.catalogo, quitarGuardado) : nothing}
    ${gastosPorReunir(nuevos, datos.catalogo, 'Detalle de Gastos', quitarAgregado)}
  `;
}

/** Opens the list of free expenses. */
const elegirPara = (una: Editor): void =>
  elegirGastos({
    elegidos: () => una.estado.agregados,
    agregar(gasto) {
      const { agregados, quitados } = una.estado;
      // One that was taken out before would leave again with the next attempt.
      una.poner({
        agregados: [...agregados, gasto],
        quitados: quitados.filter((codigo) => codigo !== gasto.codigo),
      });
    },
    quitar: (gasto) => una.poner(sinAgregado(una.estado, gasto)),
    ver: verGasto,
  });

interface Partes {
  titulo: string;
  etiquetaCodigo: string;
  /** The amounts, between the dates and the place. */
  valores: unknown;
  despues?: unknown;
}

export function paginaInformacion(
  una: Editor,
  { titulo, etiquetaCodigo, valores, despues }: Partes,
): TemplateResult {
  const { datos, registro } = una.estado;
  return html`
    <div class="secciones">
      <section class="seccion">
        <h2 class="titulo-seccion">${titulo}</h2>
        <dl class="datos-registro">
          ${datosComunes(etiquetaCodigo, registro, datos.usuario)}
        </dl>
        ${valores}
        <dl class="datos-registro">${dato('Localización', '')}</dl>
      </section>
      <section class="seccion">
        <h2 class="titulo-seccion">Comentario</h2>
        <div class="datos-registro">
          ${editable({
            ...conGuardado(una, 'comentario'),
            forma: 'parrafo',
            etiqueta: 'Comentario',
            bajoTitulo: true,
          })}
        </div>
      </section>
    </div>
    ${despues}
  `;
}

/** The editor's beginning; nothing while the record hasn't come. */
export function edicionDe(
  { codigo, datos, anexos }: Registro<DatosRegistro>,
  titulo: string,
): EdicionRegistro | undefined {
  const { registro, gastos } = datos;
  if (!registro || !gastos) return undefined;
  const { comentario, valor } = registro;
  const guardado = { comentario, valor: Number.isNaN(valor) ? '' : redondear(valor, 2) };
  return {
    ...guardado,
    guardado,
    codigo,
    titulo,
    datos,
    registro,
    gastos,
    quitados: [],
    agregados: [],
    movido: false,
    anexos,
    pestana: 0,
    ...sinEnviar,
  };
}

/** Asks again for the names of what is shown, if they didn't come with the record. */
async function completar(una: Editor): Promise<void> {
  const catalogo = una.estado.datos.catalogo ?? (await leerCatalogoPropio());
  if (catalogo) una.poner({ datos: { ...una.estado.datos, catalogo } });
}

interface Clase<E extends Edicion> extends Pick<DescripcionEditor<E>, 'valida' | 'perdida'> {
  informacion(una: Abierta<E>): TemplateResult;
  /** The record's amount is the total of its expenses. */
  conTotal: boolean;
}

/** The editor of reports or budgets. The result opens it. */
export function crearEditorRegistro<E extends EdicionRegistro>({
  informacion,
  conTotal,
  ...resto
}: Clase<E>): (inicial: E, lista: Lista) => Promise<void> {
  const editor = crearEditor<E>({
    ...resto,
    pestanas: (una) => [
      ['Información', informacion(una)],
      ['Gastos', paginaGastos(una)],
    ],
    anexo: ({ codigo, registro }) => [codigo, importe(registro.valor)],
    cambios(estado) {
      const { quitados, agregados, movido } = estado;
      const reunidos = (movido || quitados.length || agregados.length) && { quitados, agregados, movido };
      return { ...cambiosDe(estado), ...reunidos } as Partial<E>;
    },
    pasos: (una) => pasos(una, conTotal),
  });
  return (inicial, lista) => completar(editor.abrir(inicial, lista));
}
