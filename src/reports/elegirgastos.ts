import { html, render } from 'lit-html';
import { Check, Search } from 'lucide';
import { type Catalogo, categoriaDe, leerCatalogoPropio, tipoDe } from '../expenses/catalogo.datos.ts';
import { type Gasto, gastosLibres } from '../expenses/gastos.datos.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { icono } from '../shell/iconos.ts';
import { enListado, Listado } from '../shell/list/listado.ts';
import { importe } from '../shell/numeros.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { barraEnviar } from '../shell/record/formulario.ts';
import { total } from './totales.reglas.ts';

interface Eleccion {
  /** The free expenses that the form has taken. */
  elegidos(): readonly Gasto[];
  agregar(gasto: Gasto): void;
  quitar(gasto: Gasto): void;
  /** Shows an expense in full. */
  ver(codigo: string): void;
}

const id = 'list_gastos';
let eleccion: Eleccion;
let catalogo: Catalogo | undefined;

const elegido = ({ codigo }: Gasto) => eleccion.elegidos().some((otro) => otro.codigo === codigo);

/** What the company calls its category and type. */
const nombres = ({ categoria, tipo }: Gasto): string[] =>
  [categoriaDe(catalogo ?? [], categoria), tipoDe(catalogo ?? [], categoria, tipo)].flatMap(
    (uno) => uno?.nombre ?? [],
  );

const fila = (gasto: Gasto) => html`
  <div class="ficha elegible">
    <label>
      <input type="checkbox" .checked=${elegido(gasto)} @change=${({ target }: Event) => marcar(gasto, target as HTMLInputElement)} />
      <span class="datos">
        <strong>${importe(gasto.valor)}</strong>
        <span>${gasto.comentario}</span>
        <span class="suave">${[...nombres(gasto), gasto.fecha, gasto.codigo].join(' · ')}</span>
      </span>
    </label>
    <button class="simple" aria-label="Ver ${gasto.codigo}" @click=${() => eleccion.ver(gasto.codigo)}>${icono(Search)}</button>
  </div>
`;

function marcar(gasto: Gasto, casilla: HTMLInputElement): void {
  if (!casilla.checked) eleccion.quitar(gasto);
  else if (!Number.isNaN(gasto.valor)) eleccion.agregar(gasto);
  else {
    // The totals would be lost with it.
    casilla.checked = false;
    alerta(`No se pudo leer el valor de ${gasto.codigo}. Corrígelo antes de agregarlo.`);
  }
  mostrarSuma();
}

function mostrarSuma(): void {
  const elegidos = eleccion.elegidos();
  const suma = elegidos.length ? `Listo: ${elegidos.length} · ${importe(total(elegidos))}` : 'Listo';
  if (listado)
    render(
      barraEnviar(suma, () => cerrarVista(id), Check),
      listado.vista,
    );
}

/** Whether a text is in anything that the user knows of an expense. */
const coincide = (gasto: Gasto, texto: string): boolean =>
  [gasto.codigo, gasto.comentario, gasto.fecha, gasto.valor, ...nombres(gasto)]
    .join('\n')
    .toLowerCase()
    .includes(texto.trim().toLowerCase());

function crearListado(): Listado<Gasto> {
  const nuevo = new Listado<Gasto>({
    ids: {
      vista: id,
      buscador: 'buscar_lis_gastos',
      cuenta: 'num_lis_gastos',
      lista: 'lista_gastos',
      indices: 'indices_lis_gastos',
    },
    titulo: 'Elegir gastos',
    marcador: 'Buscar gasto...',
    vacia: 'Ningún gasto libre',
    aspectos: [enListado(fila)],
    coincide,
    acciones: { volver: () => cerrarVista(id) },
  });
  document.body.append(nuevo.vista);
  nuevo.abrirComo('selector', 'Elegir gastos');
  return nuevo;
}

let listado: Listado<Gasto> | undefined;

/** Lets the user take expenses that belong to no record yet, over the form in sight. */
export function elegirGastos(nueva: Eleccion): void {
  eleccion = nueva;
  listado ??= crearListado();
  listado.vaciar();
  mostrarSuma();
  verVista(id);
  listado.cargar(async () => {
    const gastos = gastosLibres();
    catalogo = await leerCatalogoPropio();
    return gastos;
  });
}
