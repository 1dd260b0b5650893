import './opciones.css';
import { html } from 'lit-html';
import { dispositivoListo } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { parametro } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { sesion } from '../shell/sesion.ts';
import { crearVista } from '../shell/vista.ts';
import { cambio_emp_suc } from './empresas.ts';
import { conf_impresora, conf_printer_modulos, printer, registrarVinculadas } from './impresoras.ts';
import {
  ir_servidores,
  liberar_carritos,
  liberar_pedidos,
  limp_miniaturas,
  listararchivos,
  purgar,
} from './memoria.ts';
import { actualizarMenu, registrar, toop, verMenu } from './menu.ts';
import { vistaVersion } from './opciones.vistas.ts';
import { conf_impresora_cobros } from './recibos.ts';
import { sincr_base_local } from './sincronizar.ts';

const version = crearVista('modversion_detalles', () =>
  vistaVersion(puente ?? {}, () => toop('modversion_detalles')),
);

function info_version(): void {
  registrar('InforVer');
  version.abrir({});
}

/** What the page's address asks for: the voice assistant opens it so, and a change of company. */
const encargos: Record<string, () => unknown> = {
  CambioEmpresa: cambio_emp_suc,
  AdminServidores() {
    registrar('AdmServ');
    ir_servidores();
  },
  LiberarArchivos: () => dispositivoListo.then(listararchivos),
  LiberarDatosInternos: () => dispositivoListo.then(purgar).then(() => registrar('LibServ')),
};

pantalla(html``, () => {
  // Box screens speak until somebody tells them not to.
  if (!sesion.tiene('msj_audio')) sesion.escribir('msj_audio', 'true');
  verMenu({
    cambio_emp_suc,
    conf_impresora_cobros,
    conf_impresora,
    conf_printer_modulos,
    printer,
    sincr_base_local,
    limp_miniaturas,
    listararchivos,
    liberar_pedidos,
    liberar_carritos,
    purgar,
    info_version,
    ir_servidores,
    hablar(si) {
      sesion.escribir('msj_audio', String(si));
      actualizarMenu();
    },
  });
  dispositivoListo.then(registrarVinculadas);
  encargos[parametro('Cambio') ?? '']?.();
});
