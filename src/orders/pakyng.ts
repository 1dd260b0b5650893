import './pedidos.css';
import './pakyng.css';
import { html } from 'lit-html';
import { ClipboardList, FilePlus2, Send } from 'lucide';
import { alEvento, dispositivoListo } from '../platform/dispositivo.ts';
import { avisarFaltas } from '../shell/dialogs/campos.ts';
import { alerta, dejarCambios } from '../shell/dialogs/dialogos.ts';
import { esEtiquetas } from '../shell/ediciones.ts';
import type { Entrada } from '../shell/entradas.ts';
import { conEspera } from '../shell/espera.ts';
import { icono } from '../shell/iconos.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion } from '../shell/registros.ts';
import { hayEnCurso } from '../shell/sending/encurso.ts';
import { vistaMenu } from '../shell/sending/guardados.vistas.ts';
import { empacar, hayCajas, vistaEmpaque } from './empaque.ts';
import { formularioVacio } from './encabezado.ts';
import { type Abierto, type Opciones, vars } from './estado.ts';
import { completo, formulario, puedePerderse } from './formulario.ts';
import { guardados } from './guardados.datos.ts';
import { aux as cuentas, pedidos_pendientes } from './guardados.ts';
import { modo } from './modo.ts';
import { pedido_nuevo } from './pedido_nuevo.ts';

const { fn, aux } = pedido_nuevo;

/** Whether the head is complete. Where it isn't, it comes into sight with what is missing. */
function cabezaLista(una: Abierto): boolean {
  if (completo(una)) return true;
  aux.tabs(0);
  avisarFaltas(...document.querySelectorAll<HTMLElement>('#v_pedido_nuevo .campo.falta'));
  return false;
}

/** Sends the document as the order screen does. The boxes stay here. */
async function confirmar(una: Abierto): Promise<void> {
  if (!cabezaLista(una)) return;
  if (una.estado.lineas.length) await fn.confirmar();
  else await alerta('Agrega productos a tu pedido');
}

/** The edition for labels knows no company, so it has nothing to order from: there boxes are only packed. */
const soloCajas = esEtiquetas();
if (soloCajas) Object.assign(modo, { titulo: 'Empacar', nuevo: 'Empacar cajas', formulario: 'Empacar' });

const abrir = soloCajas ? () => void formulario.abrir(formularioVacio()) : fn.nuevo;

const opciones: Partial<Opciones> = {
  titulo_entrega: 'Fecha',
  alTomar: empacar,
  monedaFija: true,

  paginas(una, [documento, productos]) {
    const cajas = vistaEmpaque(una, () => aux.buscar_item(''), aux.cliente_detalle);
    if (soloCajas || !documento || !productos) return [['Cajas', cajas]];
    return [
      documento,
      productos,
      [
        'Cajas',
        html`${cajas}
          <div class="barra-enviar">
            <button id="pn_confirmar" class="enviar" @click=${() => confirmar(una)}>
              ${icono(Send)}Enviar ${modo.documento.toLowerCase()}
            </button>
          </div>`,
      ],
    ];
  },

  /** Whoever packs goes from page to page as the boxes come. What is missing is asked for when the document leaves. */
  puedeVer: () => true,

  /** A product of the document is priced for its head; one that is only packed needs none. */
  puedeBuscar: (una) => soloCajas || cabezaLista(una),

  /** With products on it, the document asks itself. */
  async puedeSalir() {
    const preguntado = !hayCajas() || Boolean(formulario.actual()?.estado.lineas.length);
    return (preguntado || (await dejarCambios())) && puedePerderse();
  },
};

/** Not everybody who packs has the page of the orders, where one waits that found no server. */
const pendientes: Entrada = {
  texto: modo.pendientes,
  id: 'tit_pendientes',
  cuenta: 'num_pedidos_pendientes',
  dibujo: ClipboardList,
  alTocar: pedidos_pendientes.listar,
};

const menu = vistaMenu(modo.titulo, [
  [
    '',
    [
      { texto: modo.nuevo, id: 'tit_new', dibujo: FilePlus2, principal: true, alTocar: abrir },
      ...(soloCajas ? [] : [pendientes]),
    ],
  ],
]);
vars.alGuardar = cuentas.contador;

pantalla(menu, async () => {
  await dispositivoListo;
  modulos_reg_navegacion(modo.codigoUso);
  const listo = fn.init(opciones);
  if (soloCajas) return abrir();
  listo.then(cuentas.contador);
  // The page of the orders may have sent what waited.
  alEvento('reanudar', cuentas.contador);
  // What was being written may wait on the device by now. Without any, nobody has to wait for its memory.
  const habia = await hayEnCurso(guardados);
  if (habia) await conEspera(() => listo);
  // Before an empty form its user would write again what was on its way, and waits in the menu.
  if (!(await fn.seguir()) && !habia) abrir();
});
