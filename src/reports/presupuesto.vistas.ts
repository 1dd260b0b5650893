import { html, type TemplateResult } from 'lit-html';
import { ListPlus } from 'lucide';
import { opcionesCategoria, opcionesDestino, opcionesTipo } from '../expenses/catalogo.datos.ts';
import { nombreCompleto } from '../expenses/detalle.ts';
import { leerImporte, motivoImporte } from '../expenses/gastos.reglas.ts';
import { campoMoneda } from '../expenses/monedas.ts';
import { avisoIncompleto } from '../expenses/nuevoregistro.ts';
import type { DetalleUsuario } from '../shell/list/moduser.datos.ts';
import { importe } from '../shell/numeros.ts';
import { enMapa, vistaDetalle } from '../shell/record/detalle.ts';
import { barraEnviar, campo, ligado, type Opcion } from '../shell/record/formulario.ts';
import { sesion } from '../shell/sesion.ts';
import type { Abierta } from '../shell/vista.ts';
import { dato } from '../shell/vistas.ts';
import { type Formulario, gastosElegidos } from './nuevo.ts';
import { agregar, filaTotal, tarjetaReunida } from './registros.vistas.ts';
import { totales } from './totales.reglas.ts';

/** Something that the budget plans to spend, as it is typed. */
export interface LineaEscrita {
  id: number;
  categoria: string;
  tipo: string;
  comentario: string;
  valor: string;
}

export interface Presupuesto extends Formulario {
  usuario?: DetalleUsuario | null;
  destino: string;
  moneda: string;
  monedas: Opcion[];
  valor: string;
  lineas: LineaEscrita[];
  /** How many of the lines the server has, and whether it may have the next one too. */
  lineasGuardadas: number;
  lineaDudosa: boolean;
}

export interface Acciones {
  tabs(pestana: number): void;
  table(): void;
  categoria_gasto(linea: LineaEscrita, categoria: string): void;
  escribirLinea(linea: LineaEscrita, cambios: Partial<LineaEscrita>): void;
  remove_fila(linea: LineaEscrita): void;
  verPosicion(): void;
  grab_PR_INF(): void;
}

/** What the last check calls a field of a line. */
export const nombreEnLinea = ({ id }: LineaEscrita, nombre: string): string => `linea${id}_${nombre}`;

/** A line without an amount yet plans nothing. */
export const valorLinea = ({ valor }: { valor: string }): number => (valor ? leerImporte(valor) : 0);

function tarjetaLinea(
  una: Abierta<Presupuesto>,
  linea: LineaEscrita,
  n: number,
  a: Acciones,
): TemplateResult {
  const { catalogo = [], faltas = [], lineasGuardadas, lineaDudosa } = una.estado;
  // What the server has, or may have, can't be changed there any more.
  const bloqueado = n < lineasGuardadas + Number(lineaDudosa);
  const comun = (nombre: 'tipo' | 'comentario' | 'valor') => ({
    id: nombreEnLinea(linea, nombre),
    valor: linea[nombre],
    falta: faltas.includes(nombreEnLinea(linea, nombre)),
    bloqueado,
    escribir: (valor: string) => a.escribirLinea(linea, { [nombre]: valor }),
  });
  return tarjetaReunida({
    titulo: 'Detalle',
    nombre: `el detalle ${n + 1}`,
    quitar: bloqueado ? undefined : () => a.remove_fila(linea),
    contenido: html`<div class="formulario">
      <div class="pareja">
        ${campo({
          id: nombreEnLinea(linea, 'categoria'),
          forma: 'lista',
          etiqueta: 'Categoría',
          valor: linea.categoria,
          opciones: opcionesCategoria(catalogo),
          bloqueado,
          escribir: (categoria) => a.categoria_gasto(linea, categoria),
        })}
        ${campo({
          ...comun('tipo'),
          forma: 'lista',
          etiqueta: 'Tipo Gasto',
          opciones: opcionesTipo(catalogo, linea.categoria),
        })}
      </div>
      ${campo({ ...comun('comentario'), etiqueta: 'Comentarios' })}
      ${campo({ ...comun('valor'), forma: 'numero', etiqueta: 'Valor', motivo: motivoImporte })}
    </div>`,
  });
}

const restante = (nombre: string, valor: number, id: string) =>
  filaTotal(nombre, importe(valor), id, valor <= 0 ? 'en-contra' : '');

export function vistaPresupuesto(una: Abierta<Presupuesto>, a: Acciones): TemplateResult {
  const { pestana, usuario, catalogo = [], valor, lineas, elegidos } = una.estado;
  const presupuesto = leerImporte(valor);
  const sumas = totales(
    presupuesto,
    lineas.map((linea) => ({ valor: valorLinea(linea) })),
    elegidos,
  );
  return vistaDetalle({
    id: 'modinv_detalles',
    idTitulo: 'titulo_presupuesto',
    titulo: 'Nuevo presupuesto',
    pie: pestana
      ? barraEnviar('Guardar', a.grab_PR_INF)
      : barraEnviar('Planear gastos', () => a.tabs(1), ListPlus),
    ids: { contenido: 'modinv_scroll', pagina: 'modinv_d_pest', boton: 'modinv_tab' },
    pestana,
    alElegir: a.tabs,
    pestanas: [
      [
        'Presupuesto',
        html`<form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
            ${campo({ ...ligado(una, 'valor'), forma: 'numero', etiqueta: 'Valor Presupuesto', motivo: motivoImporte })}
            ${campo({ ...ligado(una, 'comentario'), forma: 'parrafo', etiqueta: 'Comentario' })}
            <div class="pareja">
              ${campo({ ...ligado(una, 'desde'), forma: 'fecha', etiqueta: 'Fecha Desde' })}
              ${campo({ ...ligado(una, 'hasta'), forma: 'fecha', etiqueta: 'Fecha Hasta' })}
            </div>
            <div class="pareja">
              ${campo({ ...ligado(una, 'destino'), forma: 'lista', etiqueta: 'Tipo de presupuesto', opciones: opcionesDestino(catalogo) })}
              ${campo({ ...ligado(una, 'fecha'), forma: 'fecha', etiqueta: 'Fecha Registro' })}
            </div>
            ${campoMoneda(una)}
            <dl class="datos-registro">
              ${dato('Nombre', nombreCompleto(usuario), 'user_login')}
              ${dato('Departamento', usuario?.departamento, 'departamento')}
              ${dato('Localización', enMapa(sesion.leer('name_suc_kiv'), a.verPosicion), 'dir_actual')}
            </dl>
          </form>`,
      ],
      [
        'Detalle',
        html`
          ${filaTotal('Presupuesto', importe(presupuesto), 'tot_prespuest')}
          ${filaTotal('Total del detalle', importe(sumas.lineas), 'tot_gastado')}
          ${restante('Disponible', presupuesto - sumas.lineas, 'tot_disponible')}
          ${
            lineas.length
              ? html`<div id="gastos_selec" class="reunidas">
                  ${lineas.map((linea, n) => tarjetaLinea(una, linea, n, a))}
                </div>`
              : ''
          }
          ${agregar('Agregar detalle', a.table)}
        `,
      ],
      [
        'Gastos',
        html`
          ${avisoIncompleto(una.estado)} ${filaTotal('Total Gastos', importe(sumas.gastos), 'total_gastos')}
          ${filaTotal('Valor Gastado', importe(sumas.gastado), 'valor_gastado_f')}
          ${restante('Diferencia', sumas.diferencia, 'valor_diferencia')}
          <div id="gastos_ecogidos">${gastosElegidos(una, 'Detalle')}</div>
        `,
      ],
    ],
  });
}
