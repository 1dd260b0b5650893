import { html, nothing, type TemplateResult } from 'lit-html';
import { Plus } from 'lucide';
import { leerCatalogo } from '../expenses/catalogo.ts';
import type { Registro } from '../expenses/detalle.ts';
import type { Edicion } from '../expenses/edicion.ts';
import type { Gasto } from '../expenses/gastos.datos.ts';
import { dosDecimales, leerImporte } from '../expenses/gastos.reglas.ts';
import { verGasto } from '../expenses/mod_det_gastos.ts';
import type { Presupuesto } from '../expenses/presupuestos.datos.ts';
import { type Anexo, anexos, libre, renglonesGasto } from '../expenses/registros.vistas.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { icono } from '../shell/iconos.ts';
import { cifra, sumar } from '../shell/numeros.ts';
import { editable } from '../shell/record/editable.ts';
import { ligado } from '../shell/record/formulario.ts';
import type { Paso } from '../shell/record/pasos.ts';
import type { Abierta } from '../shell/vista.ts';
import { dato } from '../shell/vistas.ts';
import { type DatosRegistro, datosComunes } from './detalle.ts';
import { elegirGastos } from './elegirgastos.ts';
import { cambiarRegistro, codigos, reunir } from './registros.datos.ts';
import { filaTotal, gastosReunidos, renglones, tarjetaReunida } from './registros.vistas.ts';
import { total } from './totales.reglas.ts';

export interface EdicionRegistro extends Edicion {
  datos: Partial<DatosRegistro>;
  registro: Presupuesto;
  /** The expenses that the record holds on the server, as far as this editor knows. */
  gastos: Gasto[];
  /** Codes of those that the user took out, and the free ones that he added. */
  quitados: string[];
  agregados: Gasto[];
  /** The total that goes with `gastos`: what the server has, which isn't always their sum. */
  total: number;
  /** Expenses were moved on the server, and the total hasn't followed yet. */
  movido: boolean;
  comentario: string;
  /** Amount of a budget; a report's is its total. */
  valor: string;
  guardado: { comentario: string; valor: string };
  anexos: Anexo[] | undefined;
}

export type Editor = Abierta<EdicionRegistro>;

/** The total of a record after the save: each expense that comes or goes changes it by its own amount. */
export const totalNuevo = ({ total: guardado, gastos, quitados, agregados }: EdicionRegistro): number =>
  sumar(guardado, total(agregados), -total(gastos.filter(({ codigo }) => quitados.includes(codigo))));

const moverGastos =
  (una: Editor): Paso =>
  async () => {
    const { codigo, agregados, quitados } = una.estado;
    una.poner({ movido: true });
    const reunidos = await reunir(codigo, agregados, quitados);
    if (!reunidos) return false;
    // What the total becomes is settled here; a repeated save doesn't count anything twice.
    const llegados = agregados.filter((uno) => codigos(reunidos).includes(uno.codigo));
    const nuevo = totalNuevo({ ...una.estado, agregados: llegados });
    una.poner({ gastos: reunidos, agregados: [], quitados: [], total: nuevo });
    return true;
  };

const guardarTotal =
  (una: Editor): Paso =>
  async () => {
    const { codigo, gastos, total: nuevo } = una.estado;
    const escrito = Number.isNaN(nuevo) ? total(gastos) : nuevo;
    if (Number.isNaN(escrito)) {
      await alerta('No se pudo leer el valor de todos los gastos, así que el total no se guardó.');
      return false;
    }
    const hecho = await cambiarRegistro(codigo, { valor: dosDecimales(escrito) });
    if (hecho) una.poner({ total: escrito, movido: false });
    return hecho;
  };

const guardarCampos =
  (una: Editor): Paso =>
  async () => {
    const { codigo, valor, comentario, guardado } = una.estado;
    const cambios = {
      ...(valor !== guardado.valor && { valor: String(leerImporte(valor)) }),
      ...(comentario !== guardado.comentario && { comentario }),
    };
    const hecho = await cambiarRegistro(codigo, cambios);
    if (hecho) una.poner({ guardado: { valor, comentario } });
    return hecho;
  };

/** What a save has to do. A report's total goes with its expenses; a budget has none. */
export const pasos = (una: Editor, conTotal: boolean): Paso[] => {
  const { agregados, quitados, valor, comentario, guardado } = una.estado;
  return [
    ...(agregados.length || quitados.length ? [moverGastos(una)] : []),
    ...(conTotal ? [guardarTotal(una)] : []),
    ...(valor !== guardado.valor || comentario !== guardado.comentario ? [guardarCampos(una)] : []),
  ];
};

/** What the user changed, with what its total is reckoned from: the server may have some of it already. */
export function entradas({
  comentario,
  valor,
  guardado,
  gastos,
  quitados,
  agregados,
  total,
  movido,
}: EdicionRegistro): Partial<EdicionRegistro> | undefined {
  const escrito = {
    ...(comentario !== guardado.comentario && { comentario }),
    ...(valor !== guardado.valor && { valor }),
    ...((movido || quitados.length || agregados.length) && { gastos, quitados, agregados, total, movido }),
  };
  return Object.keys(escrito).length ? escrito : undefined;
}

async function quitar({ codigo }: Gasto, cancelado: string, hacer: () => void): Promise<void> {
  const pregunta = `¿Esta seguro que desea eliminar este gastos ${codigo} ?`;
  if (await confirmar(pregunta, 'OK', 'Cancelar')) hacer();
  else await alerta(cancelado);
}

export function paginaGastos(una: Editor): TemplateResult {
  const { datos, gastos, quitados, agregados } = una.estado;
  const quedan = gastos.filter(({ codigo }) => !quitados.includes(codigo));
  const quitarGuardado = (gasto: Gasto) =>
    quitar(gasto, 'Nose Borrara', () => una.poner({ quitados: [...una.estado.quitados, gasto.codigo] }));
  const quitarAgregado = (gasto: Gasto) =>
    quitar(gasto, 'No se borrara', () => {
      const { agregados, quitados, movido } = una.estado;
      una.poner({
        agregados: agregados.filter((otro) => otro !== gasto),
        // A save that failed may have attached it.
        quitados: movido ? [...quitados, gasto.codigo] : quitados,
      });
    });
  return html`
    <h2 class="titulo-seccion">Total Gastos</h2>
    ${filaTotal('Total', dosDecimales(totalNuevo(una.estado)))}
    ${quedan.length || !agregados.length ? gastosReunidos(quedan, datos.catalogo, quitarGuardado) : nothing}
    <div class="reunidas">
      ${agregados.map((gasto) =>
        tarjetaReunida({
          titulo: 'Detalle de Gastos',
          nombre: gasto.codigo,
          quitar: () => quitarAgregado(gasto),
          contenido: renglones(
            renglonesGasto(gasto, datos.catalogo, {
              categoria: 'Categoria de gasto',
              conFecha: false,
              estatus: libre,
            }),
          ),
        }),
      )}
    </div>
  `;
}

export const paginaAnexos = ({ estado: { anexos: unos, codigo, registro } }: Editor) =>
  html`${anexos(
    unos,
    true,
    () => {},
    () => [codigo, cifra(registro.valor)],
  )}`;

/** The button that leads to the free expenses. */
export const agregar = (una: Editor) => html`
  <button class="simple" aria-label="Agregar gastos" @click=${() =>
    elegirGastos({
      tiene: ({ codigo }) => codigos(una.estado.agregados).includes(codigo),
      agregar: (gasto) => una.poner({ agregados: [...una.estado.agregados, gasto] }),
      ver: verGasto,
    })}>
    ${icono(Plus)}
  </button>
`;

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
  const { datos, registro, guardado } = una.estado;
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
            ...ligado(una, 'comentario'),
            guardado: guardado.comentario,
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
  const guardado = { comentario: registro.comentario, valor: dosDecimales(registro.valor) };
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
    total: registro.valor,
    movido: false,
    anexos,
    pestana: 0,
    enviado: false,
  };
}

/** Asks again for the names of what is shown, if they didn't come with the record. */
export async function completar(una: Editor): Promise<void> {
  const catalogo = una.estado.datos.catalogo ?? (await leerCatalogo());
  if (catalogo) una.poner({ datos: { ...una.estado.datos, catalogo } });
}
