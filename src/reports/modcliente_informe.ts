import { html } from 'lit-html';
import { nombreCompleto } from '../expenses/detalle.ts';
import { dosDecimales, importe } from '../expenses/gastos.reglas.ts';
import { leerInformes, type Presupuesto } from '../expenses/presupuestos.datos.ts';
import { crearRegistros } from '../expenses/registros.ts';
import { libre, tarjeta, tarjetaConFoto } from '../expenses/registros.vistas.ts';
import { enIndice, enListado, enMiniaturas } from '../shell/list/listado.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { seccion } from '../shell/record/detalle.ts';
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

/** The user's expense reports in this company. */
export const modcliente_informe = crearRegistros<Presupuesto, DatosRegistro>({
  titulo: 'Listado de Informes',
  marcador: 'Buscar gastos...',
  aspectos: [
    enListado(({ codigo, fecha, valor }) =>
      tarjeta(html`
        ${renglon('Cod. Informe', codigo)} ${renglon('Fecha Registro', fecha)}
        ${renglon('Valor', html`<strong>${importe(valor)}</strong>`)} ${libre}
      `),
    ),
    enIndice(({ codigo }) => html`<div class="ficha nombre"><div class="datos">${codigo}</div></div>`),
    enMiniaturas(({ codigo, hasta, valor }) => tarjetaConFoto(codigo, codigo, hasta, importe(valor))),
  ],
  nombre: ({ codigo }) => codigo,
  listar: () => leerInformes(),
  buscar: leerInformes,
  detalle: {
    titulo: ({ codigo }) => `Informe ( ${codigo} )`,
    leer: leerDatosRegistro,
    controles: botonLiquidar,
    pestanas({ estado }, acciones) {
      const { codigo, datos } = estado;
      const { usuario, registro } = datos;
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
                    'Información de Informe',
                    html`${dato('Codigo', codigo)} ${dato('Nombre', nombreCompleto(usuario))}
                    ${dato('Departamento', usuario?.departamento)} ${dato('Fecha Registro', uno.fecha)}
                    ${dato('Fecha Desde', uno.desde)} ${dato('Fecha Hasta', uno.hasta)}
                    ${dato('Valor', dosDecimales(uno.valor))} ${dato('Localizacion', sinLocalizacion)}`,
                  )}
                  ${comentario(uno.comentario)}
                `,
              )}
            </div>`,
        ],
        ['Gastos', paginaGastos(estado, acciones.reintentar, registro && dosDecimales(registro.valor))],
        ['Anexos', paginaAnexos(estado, acciones)],
      ];
    },
    editable: ({ registro, gastos }) => Boolean(registro && gastos),
    async editar(uno) {
      const { modclienteedicion_informes } = await import('./modclienteedicion_informes.ts');
      if (uno.visible()) modclienteedicion_informes.iniciar(uno);
    },
  },
});
