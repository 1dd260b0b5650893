import { html, nothing } from 'lit-html';
import { Flag } from 'lucide';
import { contactosCliente } from '../customers/contactos.datos.ts';
import { direccionDeposito, posicionDeposito } from '../entorno.ts';
import { alEvento } from '../platform/dispositivo.ts';
import { apertura } from '../shell/apertura.ts';
import { borrador } from '../shell/borrador.ts';
import { alerta, dejarCambios, dialogo, confirmar as preguntar } from '../shell/dialogs/dialogos.ts';
import { sleep } from '../shell/dialogs/modmensajes.ts';
import { leerLineasPedido } from '../shell/dispatch/pedidos.datos.ts';
import { porId } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { cerrarOpciones } from '../shell/list/opciones.ts';
import { buscado } from '../shell/listas.ts';
import type { Mapa } from '../shell/map/mapa.ts';
import { modmapa } from '../shell/map/modmapa.ts';
import { cifra } from '../shell/numeros.ts';
import { pantalla } from '../shell/pantalla.ts';
import { cambiosDe, sinEnviar } from '../shell/record/edicion.reglas.ts';
import { crearEdicion, enviarValores } from '../shell/record/edicion.ts';
import { traer } from '../shell/traer.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { borrarAntiguos, leerComprobantes } from './comprobantes.datos.ts';
import { abrirComprobantes, retomarFoto } from './comprobantes.ts';
import { hayServicio, pedirRuta, type Trazado } from './direcciones.ts';
import { navigate } from './modnavigate.ts';
import { partesDireccion } from './planificacion.datos.ts';
import { type Destino, destinosDe, type Estado, jornada, programar, ubicar } from './ruta.reglas.ts';
import {
  anotarEstado,
  buscarParadas,
  guardarLinea,
  leerParadas,
  type Parada,
  sinUbicar,
  ubicarParadas,
} from './seguimiento.datos.ts';
import {
  type ParadaAbierta,
  type Ruta,
  vistaMapaRuta,
  vistaParada,
  vistaRuta,
} from './seguimiento.vistas.ts';

const minutosNormales = 10;

const [lat = Number.NaN, lng = Number.NaN] = posicionDeposito.split(',').map(Number);
const deposito: Destino = { location: { lat, lng }, direccion: direccionDeposito };

/** Why this build finds no way through the stops. */
const sinRutas = Number.isNaN(lat + lng)
  ? 'Esta aplicación se instaló sin el punto de inicio de las rutas.'
  : hayServicio
    ? ''
    : 'Esta aplicación se instaló sin un servicio de rutas.';

const ruta = crearVista<Ruta>('modprepbusq', (una) =>
  vistaRuta(una, {
    buscar: (texto) => buscar(una, texto),
    filtrar: (cual) => listado(una, cual === 0),
    listar: () => listado(una),
    wizard: () => wizard(una),
    escribirMinutos: (time) => una.poner({ time }),
    mapa_markers: () => mapa_markers(una),
    detalles,
    mapa: ({ direccion, cliente }) => modmapa.fn.geo_dir(direccion, cliente),
    status: (parada) => cambiarStatus(una, parada),
    ubicar: () => preparar(una),
  }),
);

/** The run whose stops were last asked for. */
let pedida = '';

/** Loads the stops; true when they came. What the map vendor adds to them comes while the driver is at work. */
async function listado(
  una: Abierta<Ruta>,
  soloImpresos = una.estado.soloImpresos,
  hallar?: () => Promise<Parada[] | undefined>,
): Promise<boolean> {
  pedida = jornada(new Date());
  const paradas = await una.esperar(hallar?.() ?? leerParadas(soloImpresos));
  if (!paradas) {
    await recuperar(una);
    return false;
  }
  cerrarOpciones();
  una.poner({
    paradas,
    soloImpresos,
    deAntes: false,
    buscadas: hallar !== undefined,
    mensaje: undefined,
    entregas: undefined,
    tramos: [],
    minutos: minutosNormales,
    time: String(minutosNormales),
  });
  preparar(una);
  return true;
}

/** The page may have been left open since another run. Out of reach the driver keeps the stops that he had. */
async function reanudar(): Promise<void> {
  const una = ruta.actual();
  if (una && pedida !== jornada(new Date()) && !(await listado(una))) una.poner({ deAntes: true });
}

/** The run as it was last seen. A device ends the app behind its camera, and there may be no signal then. */
const guardada = borrador<{ dia: string; vista: Ruta }>('ruta', 'id_emp_kiv', 'id_suc_kiv');

async function guardar({ estado }: Abierta<Ruta>): Promise<void> {
  if (!estado.buscadas) await guardada.guardar({ dia: jornada(new Date()), vista: { ...estado } });
}

/** Shows what is known of the run when the server doesn't tell it. */
async function recuperar(una: Abierta<Ruta>): Promise<void> {
  const antes = una.estado.paradas ? undefined : await guardada.tomar();
  if (antes?.dia !== jornada(new Date())) return una.poner({ fallo: true });
  una.poner({ ...antes.vista, deAntes: true });
  seguir(una);
}

/** Changes orders of the run, also of the one on disk while others that were looked for are in sight. */
async function cambiarParadas(una: Abierta<Ruta>, cambio: (parada: Parada) => Parada): Promise<void> {
  const cambiada = (vista: Ruta): Ruta => ({ ...vista, paradas: vista.paradas?.map(cambio) });
  una.poner(cambiada(una.estado));
  const antes = una.estado.buscadas ? await guardada.leer() : undefined;
  if (antes) await guardada.guardar({ ...antes, vista: cambiada(antes.vista) });
}

/** Brings up to date what is shown and kept of the run. The driver may have begun it. */
function seguir(una: Abierta<Ruta>): void {
  if (una.estado.entregas) ordenar(una);
  else guardar(una);
}

const cargas = apertura();
let preparada: Promise<unknown> = Promise.resolve();

/** Finds the places of the stops, and the way through them. */
function preparar(una: Abierta<Ruta>): void {
  const vigente = cargas.abrir();
  una.poner({ sinSaber: 0 });
  const buscar = async () => {
    const faltan = una.estado.paradas?.filter(({ location }) => !location) ?? [];
    const { lugares, sinSaber } = await ubicarParadas(faltan);
    if (!vigente()) return;
    const paradas = una.estado.paradas?.map((parada) => ({ ...parada, ...lugares.get(parada.numero) })) ?? [];
    una.poner({ paradas, sinSaber });
    if (!sinRutas) await calculateAndDisplayRoute(una);
    seguir(una);
  };
  preparada = buscar();
}

async function buscar(una: Abierta<Ruta>, texto: string): Promise<void> {
  if (texto.length < 3) return una.poner({ mensaje: 'Las búsquedas deben ser de más de 2 caracteres' });
  const clave = ({ codigoCliente }: Parada) => codigoCliente.toLowerCase();
  const pedido = buscado(texto);
  await listado(una, undefined, async () =>
    (await buscarParadas(pedido, una.estado.soloImpresos))?.sort((a, b) =>
      clave(a) < clave(b) ? -1 : Number(clave(a) > clave(b)),
    ),
  );
  const numero = Number(pedido);
  if (!/^\d+$/.test(pedido) || una.estado.paradas?.some((parada) => parada.numero === numero)) return;
  // An order that was dispatched has left the list. Its proofs are still here, and nobody else has them.
  const { length } = await leerComprobantes(numero).catch(() => []);
  if (length && una.visible())
    await abrirComprobantes({ numero, status: 'entregado' }, { alCambiar() {}, entregar() {} });
}

/** Guards the route: the map may be left while one is on its way, and another asked for. */
const caminos = apertura();

/**
 * Asks for the best way through the stops that are still to be delivered. Without an answer the last one holds: a driver
 * out of reach keeps his order.
 */
async function calculateAndDisplayRoute(una: Abierta<Ruta>): Promise<Trazado | undefined> {
  const destinos = destinosDe(una.estado.paradas ?? []);
  if (!destinos.length) return { tramos: [], linea: [] };
  const vigente = caminos.abrir();
  const trazado = await pedirRuta(deposito, destinos);
  if (trazado && vigente()) una.poner({ tramos: trazado.tramos });
  return trazado;
}

/** Puts the stops into the order of the route, once it's there. */
async function wizard(una: Abierta<Ruta>): Promise<void> {
  await una.esperar(preparada);
  ordenar(una);
}

/** Shows the stops in their order as far as it's known, with the times that they are reached at from now on. */
function ordenar(una: Abierta<Ruta>): void {
  cerrarOpciones();
  const { paradas = [], tramos, time } = una.estado;
  const minutos = /^\d+$/.test(time.trim()) ? Number(time) : una.estado.minutos;
  const entregas = programar(paradas, tramos, minutos, new Date());
  una.poner({ minutos, time: String(minutos), entregas, mensaje: undefined });
  guardar(una);
}

const estados = [
  ['entregar', 'Por entregar'],
  ['entregado', 'Entregado'],
  ['suspendido', 'Suspendido'],
];

async function cambiarStatus(una: Abierta<Ruta>, { numero }: Parada): Promise<void> {
  let status = '';
  const respuesta = await dialogo(
    html`<h2>Pedido # ${cifra(numero)}</h2>
      <div class="estados">
        ${estados.map(
          ([valor = '', nombre]) => html`<label>
            <input type="radio" name="status" @change=${() => {
              status = valor;
            }} />${nombre}
          </label>`,
        )}
      </div>
      <div class="botones"><button value="">Cancelar</button><button value="si">OK</button></div>`,
    'con-texto',
    { firme: true },
  );
  if (respuesta !== 'si') return;
  ponerEstado(una, numero, status);
}

/** Without a status the stop only leaves the route that is shown. */
function ponerEstado(una: Abierta<Ruta>, numero: number, status: Estado): void {
  if (status) anotarEstado(numero, status);
  cambiarParadas(una, (otra) => (otra.numero === numero ? { ...otra, status } : otra));
  ordenar(una);
}

const mapaRuta = crearVista('modmapa_vista_markers', () =>
  vistaMapaRuta({ volver: () => mapaRuta.cerrar(), navegar: marker }),
);

let mapa: Mapa | undefined;

async function mapa_markers(una: Abierta<Ruta>): Promise<void> {
  const abierta = mapaRuta.abrir({});
  // The driver can set out from here all the same.
  if (sinRutas) return alerta(sinRutas);
  const kit = await traer(() => import('../shell/map/mapa.ts'), { velo: false });
  if (!kit) return mapaRuta.cerrar();
  mapa ??= new kit.Mapa(porId('mapa_ruta') as HTMLElement);
  mapa.limpiar(deposito.location);
  mapa.mover(deposito.location, 15);
  const trazado = await abierta.esperar(preparada.then(() => calculateAndDisplayRoute(una)));
  if (!trazado || !abierta.visible()) return;
  // The list below bears the same numbers.
  seguir(una);
  dibujar(mapa, trazado, una.estado.paradas ?? []);
}

/** The marks bear the numbers of the deliveries, as the list does: one place may have several. */
function dibujar(lienzo: Mapa, { tramos, linea }: Trazado, paradas: Parada[]): void {
  const entregas = programar(paradas, tramos, 0, new Date());
  lienzo.trazar(linea, '#2474c7');
  for (const [n, { start_address, start_location }] of tramos.entries()) {
    const numeros = entregas.flatMap(({ pos, orden }) => (n && pos === n ? [orden] : []));
    const detalle = n ? `Pedido #${numeros.join(', ')}` : 'FIN';
    if (start_location)
      lienzo.poner(start_location, {
        dibujo: n ? html`<b>${numeros[0]}${numeros.length > 1 ? '+' : ''}</b>` : html`${icono(Flag)}`,
        clase: `numero-mapa ${n ? '' : 'deposito'}`,
        medida: [32, 38],
        titulo: start_address,
        globo: () => html`${start_address}<br /><b>${detalle}</b>`,
      });
  }
  lienzo.encuadrar(linea, 16);
}

/** Hands the route to the navigation app, if the driver wants to set out. */
async function marker(): Promise<void> {
  const una = ruta.actual();
  if (!una) return;
  const { paradas = [], tramos } = una.estado;
  const sinDireccion = paradas.filter(({ status, linea }) => status === 'entregar' && !linea.trim());
  const abierta = detalle.actual()?.estado;
  const respuesta = await dialogo(
    html`<p>¿Desea iniciar la ruta en GOOGLE MAPS?</p>
      ${abierta && cambiada(abierta) ? html`<p>La nueva dirección de ${abierta.parada.cliente} no está guardada: la ruta lleva a la anterior.</p>` : nothing}
      ${tramos.length ? nothing : html`<p>No hay una ruta calculada: las paradas van en el orden de la lista.</p>`}
      ${sinDireccion.length ? html`<p>Sin dirección, no van: ${sinDireccion.map(({ numero }) => cifra(numero)).join(', ')}</p>` : nothing}
      <div class="botones"><button value="otros">Otros...</button><button value="ok">OK</button></div>`,
    'alerta',
    { mensaje: true },
  );
  // A new address may have found its place meanwhile.
  if (respuesta) await navigate(ubicar(una.estado.paradas ?? [], una.estado.tramos));
}

const detalle = crearVista<ParadaAbierta>('modprepdetal', (una) =>
  vistaParada(una, {
    atras: () => edicion.salir(una),
    reintentar: () => cargar(una),
    edit: () => {
      una.poner({ editando: true });
      porId('clidir1')?.focus();
    },
    guardar: () => guardarDireccion(una),
    mapa: () => {
      const { parada, linea } = una.estado;
      const direccion = partesDireccion({ ...parada, linea }).join(',');
      modmapa.fn.geo_dir(`'${direccion}'`, parada.cliente, 'markers');
    },
    confirmar: () => confirmar(una),
    entregar: () => entregar(una),
  }),
);

const cambiada = (estado: ParadaAbierta): boolean => 'linea' in cambiosDe(estado);

const edicion = crearEdicion(detalle, {
  nombre: 'direccion',
  formulario: ({ parada }) => ({
    registro: parada.codigoCliente,
    titulo: `Dirección de ${parada.cliente}`,
  }),
  cambios: (estado) => (cambiada(estado) ? { linea: estado.linea, editando: true } : {}),
  pregunta: () => dejarCambios(),
});

/** Marks the open order as delivered, and leads on to the next one. */
async function entregar(una: Abierta<ParadaAbierta>): Promise<void> {
  const pagina = ruta.actual();
  if (!(await edicion.salir(una)) || !pagina) return;
  ponerEstado(pagina, una.estado.parada.numero, 'entregado');
  // Where the button was stands the choice of orders. The second tap of a hasty finger would end the route.
  await pagina.esperar(sleep(400));
}

async function detalles(parada: Parada): Promise<void> {
  const { linea } = parada;
  const una = edicion.abrir({
    parada,
    leido: false,
    linea,
    editando: false,
    guardado: { linea },
    ...sinEnviar,
  });
  leerComprobantes(parada.numero)
    .then(({ length }) => una.poner({ comprobantes: length }))
    .catch((error) => console.warn('comprobantes:', error));
  await cargar(una);
}

async function cargar(una: Abierta<ParadaAbierta>): Promise<void> {
  const { numero, codigoCliente } = una.estado.parada;
  contactosCliente(codigoCliente).then((contactos) =>
    una.poner({ telefono: contactos?.[0]?.telcompa ?? '' }),
  );
  const lineas = await una.esperar(leerLineasPedido(numero));
  una.poner({ leido: true, ...(lineas && { lineas }) });
}

/** The address stays open, with what was typed, until the server has it. */
async function guardarDireccion(una: Abierta<ParadaAbierta>): Promise<void> {
  const { parada, linea } = una.estado;
  const { codigoCliente } = parada;
  if (!cambiada(una.estado)) return una.poner({ editando: false });
  const cambiar = async () => {
    const guardar = () => guardarLinea(codigoCliente, linea);
    if (!(await enviarValores(una, { linea }, guardar))) return false;
    una.poner({ parada: { ...parada, linea }, editando: false });
    const pagina = ruta.actual();
    if (!pagina) return true;
    // All his orders go there.
    cambiarParadas(pagina, (otra) =>
      otra.codigoCliente === codigoCliente ? sinUbicar({ ...otra, linea }) : otra,
    );
    seguir(pagina);
    preparar(pagina);
    return true;
  };
  await una.guardar(cambiar);
}

async function confirmar(una: Abierta<ParadaAbierta>): Promise<void> {
  if (await preguntar('¿Desea adjuntar Documentos o Fotografías?', 'OK', 'Cancelar'))
    await abrirComprobantes(una.estado.parada, {
      alCambiar: (comprobantes) => una.poner({ comprobantes }),
      entregar: () => entregar(una),
    });
}

pantalla(html``, () => {
  modmapa.ruta = marker;
  retomarFoto();
  borrarAntiguos().catch((error) => console.warn('comprobantes:', error));
  listado(
    ruta.abrir({
      soloImpresos: true,
      tramos: [],
      sinSaber: 0,
      minutos: minutosNormales,
      time: String(minutosNormales),
    }),
  );
  alEvento('reanudar', reanudar);
});
