import { leerTabla } from '../shell/peticiones.ts';
import type { LugarFoto } from '../shell/record/fotos.datos.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { campos, type Ficha } from './cliente.campos.ts';

/** Where the customer's photo stands on the server. */
export const lugarFoto = (codigo: string): LugarFoto => ({
  referencia: referenciaDe(codigo),
  categoria: 'C',
  posicion: 1,
});

/** The customer's record; an empty list when the company has no such customer. */
export const leerFicha = (codigo: string): Promise<Ficha[] | undefined> =>
  leerTabla(
    campos,
    sentencia`FROM CLNT_Ficha_Principal WHERE CODIGO_CLIENTE = ${codigo}
      AND EMPRESA = ${sesion.leer('id_emp_kiv')}`,
  );
