import { html } from 'lit-html';
import { nombreCompleto } from '../expenses/detalle.ts';
import { importe } from '../expenses/gastos.reglas.ts';
import { leerPresupuestos, type Presupuesto } from '../expenses/presupuestos.datos.ts';
import { crearRegistros } from '../expenses/registros.ts';
import { libre, tarjeta, tarjetaConFoto } from '../expenses/registros.vistas.ts';
import { enIndice, enListado, enMiniaturas } from '../shell/list/listado.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { cifra } from '../shell/numeros.ts';
import { noCargado, seccion } from '../shell/record/detalle.ts';
import { retrato } from '../shell/record/retrato.ts';
import { dato } from '../shell/vistas.ts';
import {
  botonLiquidar,
  comentario,
  conRegistro,
  type DatosRegistro,
  leerDatosRegistro,
  paginaAnexos,
  paginaGastos,
  sinLocalizacion,
} from './detalle.ts';
import { type Linea, leerLineas } from './registros.datos.ts';
import { filaTotal, lineasPlaneadas } from './registros.vistas.ts';
import { type Totales, totales } from './totales.reglas.ts';

export interface DatosPresupuesto extends DatosRegistro {
  lineas: Linea[];
}

/** What was spent of a budget, once everything that it takes has come. */
export const totalesDe = ({ registro, lineas, gastos }: Partial<DatosPresupuesto>): Totales | undefined =>
  registro && lineas && gastos ? totales(registro.valor, lineas, gastos) : undefined;

const diferenciaVisible = (diferencia: number) =>
  html`<span class=${diferencia < 0 ? 'en-contra' : ''}>${importe(diferencia)}</span>`;

/** The user's trip budgets in this company. */
export const modpresu = crearRegistros<Presupuesto, DatosPresupuesto>({
  titulo: 'Listado de Presupuestos',
  marcador: 'Buscar presupuestos...',
  aspectos: [
    enListado(({ codigo, fecha, valor }) =>
      tarjeta(html`
        ${renglon('Cod. Presupuesto', codigo)} ${renglon('Fecha Registro', fecha)}
        ${renglon('Valor', html`<strong>${importe(valor)}</strong>`)} ${libre}
      `),
    ),
    enIndice(({ fecha }) => html`<div class="ficha nombre"><div class="datos">${fecha}</div></div>`),
    enMiniaturas(({ codigo, fecha, valor }) => tarjetaConFoto(codigo, codigo, fecha, importe(valor))),
  ],
  nombre: ({ fecha }) => fecha,
  listar: () => leerPresupuestos(),
  buscar: leerPresupuestos,
  detalle: {
    titulo: ({ codigo }) => `Prespuesto ( ${codigo} )`,
    leer: { ...leerDatosRegistro, lineas: leerLineas },
    controles: botonLiquidar,
    pestanas({ estado }, acciones) {
      const { codigo, datos, leido } = estado;
      const { usuario, lineas, catalogo } = datos;
      const sumas = totalesDe(datos);
      return [
        [
          'Información',
          html`${retrato('Imagen', 'modcli_imagen')}
            <div class="secciones">
              ${conRegistro(
                estado,
                acciones.reintentar,
                (uno) => html`
                  ${seccion(
                    'Información de Presupuesto',
                    html`${dato('Cod. Presupuesto', codigo)} ${dato('Nombre', nombreCompleto(usuario))}
                    ${dato('Departamento', usuario?.departamento)} ${dato('Fecha Registro', uno.fecha)}
                    ${dato('Fecha Desde', uno.desde)} ${dato('Fecha Hasta', uno.hasta)}
                    ${dato('Valor Presupuesto', importe(uno.valor))}
                    ${dato('Valor Gastado', sumas && `$ ${cifra(sumas.gastado)}`)}
                    ${dato('Diferencia', sumas && diferenciaVisible(sumas.diferencia))}
                    ${dato('Localizacion', sinLocalizacion)}`,
                  )}
                  ${comentario(uno.comentario)}
                `,
              )}
            </div>
            <h2 class="titulo-seccion">Detalle de Gastos</h2>
            ${lineas ? lineasPlaneadas(lineas, catalogo) : noCargado(leido, acciones.reintentar)}
            ${sumas ? filaTotal('Total', importe(sumas.lineas)) : ''}`,
        ],
        ['Gastos', paginaGastos(estado, acciones.reintentar, sumas && importe(sumas.gastos))],
        ['Multidimención', paginaAnexos(estado, acciones)],
      ];
    },
    editable: (datos) => Boolean(totalesDe(datos)),
    async editar(uno) {
      const { modclienteedicion_presupuesto } = await import('./modclienteedicion_presupuesto.ts');
      if (uno.visible()) modclienteedicion_presupuesto.iniciar(uno);
    },
  },
});
