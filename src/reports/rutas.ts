import { html } from 'lit-html';
import type { Catalogo } from '../expenses/catalogo.datos.ts';
import { crearDetalle, type Registro } from '../expenses/detalle.ts';
import type { Gasto } from '../expenses/gastos.datos.ts';
import { leerPresupuestos, type Presupuesto } from '../expenses/presupuestos.datos.ts';
import { categoriaVisible, estado, registrado, tarjeta } from '../expenses/registros.vistas.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { enListado, Listado } from '../shell/list/listado.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { importe } from '../shell/numeros.ts';
import { pantalla } from '../shell/pantalla.ts';
import { noCargado, seccion } from '../shell/record/detalle.ts';
import type { Abierta } from '../shell/vista.ts';
import { cabe, dato, vacia } from '../shell/vistas.ts';
import { conRegistro, datosComunes, leerDatosRegistro } from './detalle.ts';
import type { DatosPresupuesto } from './modpresu.ts';
import { type Linea, leerLineas } from './registros.datos.ts';
import { filaTotal, renglones, tarjetaReunida } from './registros.vistas.ts';
import { total, totalesDe } from './totales.reglas.ts';

interface DatosRuta extends DatosPresupuesto {
  /** Codes of the expenses that the user doesn't want to see here. */
  ocultos?: string[];
}

const diferencia = (valor: number) =>
  html`<span class=${valor <= 0 ? 'en-contra' : ''}>${importe(valor)}</span>`;

type Ruta = Abierta<Registro<DatosRuta>>;

const informacion = (una: Ruta, reintentar: () => void) => html`
  <div class="secciones">
    ${conRegistro(una.estado, reintentar, (registro) => {
      const { datos } = una.estado;
      const sumas = totalesDe(datos);
      return seccion(
        'Información de Presupuesto',
        html`${datosComunes('Cód. Presupuesto', registro, datos.usuario, true)}
        ${dato('Valor Presupuesto', importe(registro.valor), 'valor_presu')}
        ${dato('Valor Gastado', sumas && importe(sumas.gastado), 'valor_gast_presu')}
        ${dato('Diferencia', sumas && diferencia(sumas.diferencia), 'valor_dif')}
        ${dato('Localización', '', 'localizacion_Presu')}
        ${dato('Estatus', registro.liquidado && estado('verde', 'Abierto'), 'estatus_pres')}`,
      );
    })}
  </div>
`;

const planeado = (lineas: readonly Linea[], catalogo: Catalogo | undefined) => html`
  ${filaTotal('Total', importe(total(lineas)), 'tot_prespuest')}
  <div id="list_Presupuestos" class="reunidas">
    ${lineas.map(({ categoria, comentario, valor }) =>
      tarjetaReunida({
        contenido: renglones(html`
          ${renglon('Categoría', categoriaVisible(catalogo, categoria))}
          ${renglon('Comentario', comentario)} ${renglon('Valor', cabe(importe(valor)))}
        `),
      }),
    )}
  </div>
  ${lineas.length ? '' : vacia('Sin registros')}
`;

/** Takes an expense out of sight. No record is changed here. */
async function remove_fila_2(una: Ruta, { codigo }: Gasto): Promise<void> {
  if (!(await confirmar('¿Está seguro de que desea eliminar este registro?', 'OK', 'Cancelar')))
    return alerta('Cancelar');
  const { datos } = una.estado;
  una.poner({ datos: { ...datos, ocultos: [...(datos.ocultos ?? []), codigo] } });
  await alerta(`${codigo} ya no se ve aquí, pero sigue en el presupuesto.`);
}

const gastado = (una: Ruta, gastos: readonly Gasto[]) => {
  const { catalogo, ocultos = [] } = una.estado.datos;
  const visibles = gastos.filter(({ codigo }) => !ocultos.includes(codigo));
  return html`
    ${filaTotal('Total', importe(total(visibles)), 'tot_prespuest_2')}
    <div id="gastos_list_pre" class="reunidas">
      ${visibles.map((gasto) =>
        tarjetaReunida({
          titulo: 'Detalle Gastos',
          nombre: gasto.codigo,
          quitar: () => remove_fila_2(una, gasto),
          contenido: renglones(html`
            ${renglon('Cód. Gasto', gasto.codigo)}
            ${renglon('Categoría de gasto', categoriaVisible(catalogo, gasto.categoria))}
            ${renglon('Valor', cabe(importe(gasto.valor)))} ${renglon('Fecha Registro', gasto.fecha)}
          `),
        }),
      )}
    </div>
    ${visibles.length ? '' : vacia('Sin registros')}
  `;
};

const detalle = crearDetalle<DatosRuta>({
  ids: {
    vista: 'modinv_detalles',
    titulo: 'titulo_ruta',
    contenido: 'modinv_scroll',
    pagina: 'modinv_d_pest',
    boton: 'modinv_tab',
  },
  titulo: ({ codigo }) => codigo,
  propia: 'registro',
  leer: { ...leerDatosRegistro, lineas: leerLineas },
  pestanas(una, { reintentar }) {
    const { datos, leido } = una.estado;
    const { lineas, gastos, catalogo } = datos;
    const falta = html`${noCargado(leido, reintentar)}`;
    return [
      ['Información', informacion(una, reintentar)],
      ['Detalle', lineas ? planeado(lineas, catalogo) : falta],
      ['Gastos', gastos ? gastado(una, gastos) : falta],
    ];
  },
});

const listado = new Listado<Presupuesto>({
  ids: {
    vista: 'modinv_busqueda',
    buscador: 'buscar_rut_pres',
    cuenta: 'mod_num',
    lista: 'list_rut_pres',
    indices: 'indices_rut_pres',
  },
  titulo: 'Presupuestos de viaje',
  marcador: 'Buscar presupuestos...',
  sinCuenta: '0',
  aspectos: [
    enListado(({ codigo, fecha, valor }) =>
      tarjeta(html`
        ${renglon('Cód. Presupuesto', codigo)} ${renglon('Fecha Registro', fecha)}
        ${renglon('Valor Presupuesto', cabe(importe(valor)))} ${registrado}
      `),
    ),
  ],
  coincide: ({ codigo }, texto) => codigo.toLowerCase().includes(texto.toLowerCase()),
  alTocar: ({ datos }) => detalle.abrir(datos.codigo),
});

pantalla(html`${listado.vista}`, () => {
  listado.cargar(() => leerPresupuestos());
});
