import { html } from 'lit-html';
import { dispositivoListo } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { enListado, Listado } from '../shell/list/listado.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { modoPagina } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { sesion } from '../shell/sesion.ts';
import type { TipoDoc } from './caja.datos.ts';
import { imprimiendo } from './masiva.ts';
import { BusquedaPacking, type Packing } from './monitor.datos.ts';
import { modmoni_line } from './monitor.ts';
import { filaPacking, filtroTipo } from './monitor.vistas.ts';

let tipo: TipoDoc = 'OC';

const marcadores = { OC: 'Buscar Orden de Compra', MA: 'Buscar Movimiento de Inventario' };

/** The packings, each of which leads to its boxes. */
function abrirBusqueda(): void {
  const listado = new Listado<Packing>({
    ids: {
      vista: 'moni_busqueda',
      buscador: 'moni_bus',
      cuenta: 'moni_num',
      lista: 'moni_lista',
      indices: 'moni_indices',
    },
    titulo: 'Monitor de línea',
    marcador: `${marcadores[tipo]}...`,
    aspectos: [enListado(filaPacking)],
    filtro: filtroTipo((elegido) => {
      tipo = elegido;
      listado.buscador.placeholder = `${marcadores[tipo]}...`;
      listado.buscador.ariaLabel = marcadores[tipo];
    }),
    acciones: { buscar },
    alTocar: ({ datos }) => modmoni_line.detalles(datos, tipo),
  });

  async function buscar(): Promise<void> {
    const texto = listado.textoBuscado();
    if (texto === undefined) return;
    listado.buscador.value = '';
    let mensaje = '';
    await listado.cargar(async () => {
      const respuesta = await BusquedaPacking(texto, tipo);
      if (typeof respuesta !== 'string') return respuesta;
      mensaje = respuesta;
      return [];
    });
    if (mensaje) listado.mensaje(mensaje);
  }

  document.body.append(listado.vista);
}

pantalla(html``, () => {
  const consulta = modoPagina === '_Search_Cajas';
  if (!sesion.tiene('speed_print')) sesion.escribir('speed_print', '8');
  if (!sesion.tiene('modo_scan')) sesion.escribir('modo_scan', 'GS1');
  monit_navegacion('');
  modulos_reg_navegacion(consulta ? 'cslt_box' : 'monit_linea');
  dispositivoListo.then(() => puente?.ventana?.orientacion('vertical'));
  alSalir(
    async () => !imprimiendo() || confirmar('Faltan etiquetas por imprimir. ¿Salir de todos modos?', 'Salir'),
  );
  if (consulta) modmoni_line.consultar();
  else abrirBusqueda();
});
