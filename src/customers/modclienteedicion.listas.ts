import { apertura } from '../shell/apertura.ts';
import { fijarInicial } from '../shell/dialogs/campos.ts';
import { fragmento, porId } from '../shell/fragmento.ts';
import { cadenaZonas, nombresCampos } from './cliente.campos.ts';
import type { Cliente } from './cliente.datos.ts';
import { anteriores, type Opcion } from './codigos.ts';
import { type CampoLista, controles } from './modclienteedicion.campos.ts';
import { opciones } from './modclienteedicion.datos.ts';
import { codigoDe, textoVacio, vistaOpciones } from './modclienteedicion.vistas.ts';

const esLista = (nombre: string): nombre is CampoLista => controles[nombre as CampoLista]?.forma === 'lista';
const listas = nombresCampos.filter(esLista);

/** Each list takes only the last options that were asked for it. */
const cargas = new Map(listas.map((nombre) => [nombre, apertura()]));

const lista = (nombre: CampoLista) => porId(controles[nombre]?.id ?? '') as HTMLSelectElement;

async function leer(nombre: CampoLista, superiores: string[]): Promise<Opcion[] | undefined> {
  const vigente = cargas.get(nombre)?.abrir();
  const leidas = await opciones(nombre, superiores);
  return vigente?.() ? leidas : undefined;
}

/** Offers the options and chooses a code among them; one that is missing counts as none. */
function ofrecer(nombre: CampoLista, leidas: Opcion[], codigo: string): void {
  const vacio = textoVacio(nombre);
  const campo = lista(nombre);
  campo.replaceChildren(fragmento(vistaOpciones(vacio ? [['', vacio], ...leidas] : leidas)));
  campo.value = codigo;
  if (campo.selectedIndex < 0) campo.value = '';
}

/** Fills all lists, each as it comes. What the customer has stays chosen, even where the list lacks it. */
export function cargarListas(cliente: Cliente): void {
  for (const nombre of listas) {
    const superiores = anteriores(cadenaZonas, nombre).map((zona) => codigoDe(cliente, zona));
    leer(nombre, superiores).then((leidas) => {
      const [elegida] = lista(nombre).selectedOptions;
      if (!leidas) return;
      const falta = elegida?.value && !leidas.some(([codigo]) => codigo === elegida.value);
      ofrecer(nombre, falta ? [...leidas, [elegida.value, elegida.text]] : leidas, elegida?.value ?? '');
    });
  }
}

/**
 * Another zone was chosen: the ones inside it are offered, and the customer's own chosen where the new zone has
 * it. A state or city that it lacks is emptied; the stored sector stays until the user chooses one.
 */
export async function cambiarZona(nombre: (typeof cadenaZonas)[number], cliente: Cliente): Promise<void> {
  const inferiores = cadenaZonas.slice(cadenaZonas.indexOf(nombre) + 1);
  for (const inferior of inferiores) cargas.get(inferior)?.cerrar();
  for (const inferior of inferiores) {
    const superiores = anteriores(cadenaZonas, inferior).map((zona) => lista(zona).value);
    const leidas = await leer(inferior, superiores);
    if (!leidas) return;
    const codigo = codigoDe(cliente, inferior);
    ofrecer(inferior, leidas, codigo);
    fijarInicial(lista(inferior), inferior === 'sector' ? undefined : codigo);
  }
}
