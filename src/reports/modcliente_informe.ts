import { leerInformes } from '../expenses/presupuestos.datos.ts';
import { importe } from '../shell/numeros.ts';
import { traer } from '../shell/traer.ts';
import { dato } from '../shell/vistas.ts';
import { crearListaRegistros, type DatosRegistro, leerDatosRegistro } from './detalle.ts';

/** The user's expense reports. */
export const modcliente_informe = crearListaRegistros<DatosRegistro>({
  titulo: 'Listado de Informes',
  marcador: 'Buscar informes...',
  etiqueta: 'Cód. Informe',
  nombre: ({ codigo }) => codigo,
  dia: ({ hasta }) => hasta,
  buscar: leerInformes,
  tituloDetalle: (codigo) => `Informe ${codigo}`,
  leer: leerDatosRegistro,
  informacion: ['Información de Informe', 'Código'],
  valores: ({ valor }) => dato('Valor', importe(valor)),
  total: ({ registro }) => registro && importe(registro.valor),
  tituloAnexos: 'Anexos',
  editable: ({ registro, gastos }) => Boolean(registro && gastos),
  async editar(uno) {
    const edicion = await traer(() => import('./modclienteedicion_informes.ts'));
    if (uno.visible()) edicion?.modclienteedicion_informes.iniciar(uno, modcliente_informe);
  },
});
