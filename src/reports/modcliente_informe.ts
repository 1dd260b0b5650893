import { dosDecimales } from '../expenses/gastos.reglas.ts';
import { leerInformes, type Presupuesto } from '../expenses/presupuestos.datos.ts';
import { crearRegistros } from '../expenses/registros.ts';
import { dato } from '../shell/vistas.ts';
import {
  aspectosRegistro,
  botonLiquidar,
  type DatosRegistro,
  leerDatosRegistro,
  paginaAnexos,
  paginaGastos,
  paginaInformacion,
} from './detalle.ts';

/** The user's expense reports in this company. */
export const modcliente_informe = crearRegistros<Presupuesto, DatosRegistro>({
  titulo: 'Listado de Informes',
  marcador: 'Buscar gastos...',
  aspectos: aspectosRegistro(
    'Cod. Informe',
    ({ codigo }) => codigo,
    ({ hasta }) => hasta,
  ),
  nombre: ({ codigo }) => codigo,
  listar: () => leerInformes(),
  buscar: leerInformes,
  detalle: {
    titulo: ({ codigo }) => `Informe ( ${codigo} )`,
    leer: leerDatosRegistro,
    controles: botonLiquidar,
    pestanas({ estado }, acciones) {
      const { registro } = estado.datos;
      return [
        [
          'Información',
          paginaInformacion(estado, acciones.reintentar, ['Información de Informe', 'Codigo'], ({ valor }) =>
            dato('Valor', dosDecimales(valor)),
          ),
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
