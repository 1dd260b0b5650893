import { modificar } from '../shell/peticiones.ts';
import type { Opcion } from '../shell/record/editable.ts';
import { Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { type Campo, campos, localizaciones, type NombreCampo } from './cliente.campos.ts';
import { listasPrecios, opcionesDe } from './codigos.ts';
import type { CampoLista } from './modclienteedicion.campos.ts';

/** What a field can be; a zone depends on the zones above it. Nothing when the server didn't tell. */
export async function opciones(nombre: CampoLista, superiores: string[] = []): Promise<Opcion[] | undefined> {
  if (nombre === 'localizacion') return Object.entries(localizaciones);
  if (nombre === 'listaprecios') {
    const nombres = await listasPrecios();
    return nombres?.slice(0, -1).map((texto, n) => [String(n + 1), texto]);
  }
  const { codigos }: Campo = campos[nombre];
  return !codigos || superiores.includes('') ? [] : opcionesDe(codigos(superiores));
}

/** Stores new values of a customer, all in one step. True only when the server says so. */
export function guardarCampos(codigo: string, valores: [NombreCampo, string][]): Promise<boolean> {
  const cambios = valores.map(([nombre, valor]) => {
    const { clase, columna } = campos[nombre];
    const logico = valor === 'true' ? sentencia`true` : sentencia`false`;
    return sentencia`${new Sentencia(columna)}=${clase === 'bandera' ? logico : valor}`;
  });
  return modificar(sentencia`UPDATE CLNT_Ficha_Principal SET ${new Sentencia(cambios.map(({ sql }) => sql).join(','))}
    WHERE CODIGO_CLIENTE = ${codigo} AND EMPRESA = ${sesion.leer('id_emp_kiv')}`);
}
