import { html, type TemplateResult } from 'lit-html';
import type { DetalleUsuario } from '../shell/list/moduser.datos.ts';
import { verDireccion } from '../shell/map/direccion.ts';
import { importe } from '../shell/numeros.ts';
import { apartado, enMapa, noCargado, seccion } from '../shell/record/detalle.ts';
import { retrato } from '../shell/record/retrato.ts';
import { dato, vacia } from '../shell/vistas.ts';
import { type Catalogo, categoriaDe, leerCatalogo, tipoDe } from './catalogo.datos.ts';
import {
  type AccionesRegistro,
  type DescripcionDetalle,
  leerUsuario,
  nombreCompleto,
  type Registro,
  unica,
} from './detalle.ts';
import { type Gasto, leerGasto } from './gastos.datos.ts';
import { nombreForma } from './gastos.reglas.ts';
import { anexos, categoriaVisible, concepto } from './registros.vistas.ts';

/** What the detail of an expense shows; `null` for what the server doesn't have. */
export interface DatosGasto {
  gasto: Gasto | null;
  usuario: DetalleUsuario | null;
  catalogo: Catalogo;
}

/** The category and type of an expense, as its title. */
export function tituloGasto({ gasto, catalogo }: Partial<DatosGasto>): string {
  const categoria = gasto && catalogo && categoriaDe(catalogo, gasto.categoria);
  const tipo = gasto && catalogo && tipoDe(catalogo, gasto.categoria, gasto.tipo);
  return categoria && tipo ? `Gasto (${categoria.nombre} - ${tipo.nombre})` : '';
}

const tipoVisible = (catalogo: Catalogo | undefined, { categoria, tipo }: Gasto) =>
  catalogo ? concepto(tipoDe(catalogo, categoria, tipo)) : tipo;

/** The lines of an expense. */
export function informacionGasto(
  { codigo, datos, leido }: Registro<DatosGasto>,
  { reintentar }: AccionesRegistro,
  verMapa: (direccion: string) => void,
  conFecha = true,
): unknown {
  const { gasto, usuario, catalogo } = datos;
  if (!gasto) return gasto === null ? vacia('Sin registros') : noCargado(leido, reintentar);
  return html`
    ${seccion(
      'Información de Gasto',
      html`${dato('Código', codigo, 'clicod')} ${dato('Nombre', nombreCompleto(usuario), 'clinom')}
      ${dato('Departamento', usuario?.departamento, 'departamento')}
      ${conFecha ? dato('Fecha Registro', gasto.fecha, 'fecha_gasto') : ''}
      ${dato('Categoría', categoriaVisible(catalogo, gasto.categoria), 'clitipo')}
      ${dato('Tipo de Gasto', tipoVisible(catalogo, gasto), 'tip_gasto')}
      ${dato('Valor', importe(gasto.valor), 'valor_gasto')}
      ${dato('Forma de Pago', nombreForma(gasto.forma), 'form_pago')} ${dato('Moneda', '', 'moneda')}
      ${dato('Localización', enMapa(gasto.localizacion, verMapa), 'localizacion_gasto')}`,
    )}
    ${seccion('Comentario', dato('', gasto.comentario, 'coment_gasto'))}
  `;
}

/** The server keeps nothing under these names yet. */
export const sinDatos = (titulo: string): TemplateResult => apartado(titulo, vacia('Sin registros'));

export const leerDatosGasto: DescripcionDetalle<DatosGasto>['leer'] = {
  gasto: (codigo) => unica(leerGasto(codigo)),
  usuario: leerUsuario,
  catalogo: () => leerCatalogo(),
};

/** The detail of an expense, for its list and for the forms that gather expenses. `idVista` is the view that the map covers. */
export const descripcionGasto = (
  idVista: string,
  idFoto: string,
  conFecha = true,
): Omit<DescripcionDetalle<DatosGasto>, 'ids'> => ({
  titulo: ({ datos }) => tituloGasto(datos),
  propia: 'gasto',
  leer: leerDatosGasto,
  pestanas({ estado }, acciones) {
    const { datos, leido } = estado;
    const { gasto, usuario, catalogo } = datos;
    const verMapa = (direccion: string) => verDireccion(idVista, nombreCompleto(usuario), direccion);
    return [
      [
        'Información',
        html`${retrato('Imagen', idFoto)}
          <div class="secciones">${informacionGasto(estado, acciones, verMapa, conFecha)}</div>`,
      ],
      ['Multidimensión', sinDatos('Memo')],
      [
        'Anexos',
        html`<div id="g_modclientescontactos">
          ${anexos(
            gasto === null ? [] : estado.anexos,
            leido,
            acciones.reintentar,
            ({ texto }) => [
              gasto && categoriaVisible(catalogo, gasto.categoria),
              texto,
              gasto && importe(gasto.valor),
            ],
            acciones.verFoto,
          )}
        </div>`,
      ],
    ];
  },
});
