import { direccionServidor, leerServidores } from '../shell/servidores.ts';
import { sesion } from '../shell/sesion.ts';
import { esDe, type Lugar } from './carrito.reglas.ts';

/** What a cart that is begun now belongs to. */
export const aqui = (): Lugar => ({
  servidor: direccionServidor(),
  empresa: sesion.leer('id_emp_kiv'),
  sucursal: sesion.leer('id_suc_kiv'),
  rotulo: [sesion.leer('name_suc_kiv'), sesion.leer('name_emp_kiv')].filter(Boolean).join(', '),
});

/** Where a cart belongs, in words, when that isn't here. */
export function ajeno(lugar?: Lugar): string | undefined {
  const actual = aqui();
  if (!lugar || esDe(lugar, actual)) return undefined;
  const { servidor, empresa, sucursal, rotulo } = lugar;
  const codigos = `${sucursal && `sucursal ${sucursal}, `}empresa ${empresa}`;
  if (servidor === actual.servidor) return rotulo || codigos;
  const otro = leerServidores()?.find(({ ip_kiv }) => ip_kiv === servidor);
  return `${rotulo || codigos}, servidor ${otro?.nombre_server || servidor}`;
}
