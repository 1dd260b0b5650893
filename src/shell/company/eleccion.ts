import { olvidar, sesion } from '../sesion.ts';
import type { Sucursal } from './empresa.datos.ts';

/** The session keeps lists as the server wrote them. */
export const comoFila = ({ codigo, nombre }: Sucursal): { c1: string; c2: string } => ({
  c1: codigo,
  c2: nombre,
});

/**
 * From now on the session works in this company and branch; what it knew of others ends. `anteriores` are the codes of
 * those before. False when the device has no room for it.
 */
export function elegir(
  empresa: Sucursal,
  sucursal: Sucursal,
  ofrecidas: Sucursal[],
  anteriores: [empresa: string, sucursal: string],
): boolean {
  if (empresa.codigo !== anteriores[0]) olvidar('empresa');
  else if (sucursal.codigo !== anteriores[1]) olvidar('sucursal');
  const filas = ofrecidas.map(comoFila);
  return sesion.escribirTodo({
    name_emp_kiv: empresa.nombre,
    id_emp_kiv: empresa.codigo,
    name_suc_kiv: sucursal.nombre,
    id_suc_kiv: sucursal.codigo,
    lista_suc_kiv: JSON.stringify(filas[0]),
    lista_suc_kiv_2: JSON.stringify(filas),
  });
}
