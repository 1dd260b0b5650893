import { servicioUso } from '../entorno.ts';
import { direccion, pedir } from '../platform/red.ts';
import { edicionActual } from './ediciones.ts';
import { searchJSON } from './listas.ts';
import { listadoAccesos } from './menu/menu.entradas.ts';
import { servicioKiv } from './peticiones.ts';
import { sesion } from './sesion.ts';

/**
 * Tells the company's server which function was opened, under the access code that led to it. `modulo` names what
 * was opened inside the screen. Nobody waits for the logs and nobody hears of their failures.
 */
export function monit_navegacion(modulo: string, codigo = ''): void {
  const nombre = searchJSON(listadoAccesos, 'cod_acceso', sesion.leer('acceso'))?.nomb_acceso ?? '';
  const { edicion, segundaMarca, corto } = edicionActual();
  if (codigo && edicion === 'kiosk' && !segundaMarca) sesion.escribir('acceso', codigo);
  pedir(
    servicioKiv('Mov_Acceso_Update', {
      vNavUS_l: sesion.leer('RegDiag'),
      vMachine: sesion.leer('uuid'),
      vAccesoID: `MV-${corto}-${sesion.leer('acceso')}`,
      vAccesoNombre: `MV-${corto}-${nombre} ${modulo}`,
    }),
  );
}

/** Tells the maker's usage service which screen was opened. */
export function modulos_reg_navegacion(pantalla: string): void {
  if (!servicioUso) return;
  pedir(
    direccion(servicioUso, 'nav/reg', {
      vSer: sesion.leer('serial'),
      vUser: sesion.leer('id_kiv'),
      vID: sesion.leer('reg_navegacion'),
      vCod: pantalla,
    }),
  );
}
