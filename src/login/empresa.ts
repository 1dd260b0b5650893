import { apertura, type Vigente } from '../shell/apertura.ts';
import { anotarSesion } from '../shell/cierre.ts';
import { type Cargada, cargarEmpresa } from '../shell/company/cargas.ts';
import { comoFila, elegir } from '../shell/company/eleccion.ts';
import { get_access, sucursales, Val_Login } from '../shell/company/empresa.datos.ts';
import { splash } from '../shell/company/presentacion.ts';
import { ajustarRastreo } from '../shell/company/seguimiento.ts';
import { guardarConfiguracion } from '../shell/configuracion.ts';
import { alerta, alertasLeidas } from '../shell/dialogs/dialogos.ts';
import { sleep } from '../shell/dialogs/modmensajes.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { cambiarA } from '../shell/pagina.ts';
import { guardarSesion } from '../shell/servidores.ts';
import { olvidar, sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { perfil } from '../shell/yek.ingreso.ts';
import { avisar, estado } from './estado.ts';
import { type Eleccion, vistaEmpresa } from './index.vistas.ts';
import type { Ingreso } from './login.reglas.ts';
import { redLocal } from './redlocal.ts';
import { conectarSegundoServidor } from './segundo.ts';
import { registrarUso } from './uso.datos.ts';

interface Ofrecida extends Eleccion {
  /** The branch that the server proposes. */
  porDefecto: string;
  /** Company and branch of the restored session. */
  anteriores: [empresa: string, sucursal: string];
  /** Whether the login that offers it still holds. */
  vigente: Vigente;
  /** Settles when the second servers have said all that the session keeps of them. */
  segundo: Promise<unknown>;
}

type Empresa = Abierta<Ofrecida>;

const empresa = crearVista<Ofrecida>('v_empresa', (una) =>
  vistaEmpresa(una.estado, {
    cambiarEmpresa: (codigo) => cambiarEmpresa(una, codigo),
    cambiarSucursal: (sucursal) => una.poner({ sucursal }),
    login_empresa: () => login_empresa(una),
    atras_usuarios,
  }),
);

/** An accepted login holds until the user goes back; late answers of an earlier one write nothing. */
const ingresos = apertura();

/**
 * Takes an accepted login: keeps what it says of the user and lets him choose company and branch. The result is what
 * to tell him when he can't.
 */
export async function login_user2(ingreso: Ingreso): Promise<string | undefined> {
  const vigente = ingresos.abrir();
  sesion.escribirTodo({
    pedidos_vendedor: ingreso.vendedor,
    pedidos_fechas: ingreso.fechas,
    QS_MON: ingreso.moneda,
    nombre_moneda1: ingreso.nombreMoneda,
    RegDiag: ingreso.registro,
    emps_kiv: JSON.stringify(ingreso.empresas.map(comoFila)),
  });
  const primeras = sucursales(ingreso.empresa);
  const propio = await perfil();
  if (!vigente()) return undefined;
  if (!propio) return 'No se pudo leer tu perfil de usuario. Inténtalo de nuevo.';
  const { bastante, todo } = conectarSegundoServidor(propio, {
    vigente,
    escribir: (valores) => void (vigente() && sesion.escribirTodo(valores)),
  });
  await bastante;
  if (!vigente()) return undefined;
  const una = empresa.abrir({
    empresas: ingreso.empresas,
    empresa: '',
    sucursal: '',
    falta: '',
    aviso: '',
    porDefecto: ingreso.sucursal,
    anteriores: [sesion.leer('id_emp_kiv'), sesion.leer('id_suc_kiv')],
    vigente,
    segundo: todo,
  });
  cambiarEmpresa(una, ingreso.empresa, primeras);
  return undefined;
}

/** Offers the branches of a company. */
async function cambiarEmpresa(una: Empresa, codigo: string, pedidas = sucursales(codigo)): Promise<void> {
  const { porDefecto, vigente } = una.estado;
  una.poner({ empresa: codigo, sucursales: undefined, falta: '' });
  sesion.escribir('id_emp_kiv', codigo);
  registrarUso().then((id) => vigente() && sesion.escribirTodo({ reg_navegacion: id }));
  const lista = await pedidas;
  // The user may have chosen another company while this one's branches were on their way.
  if (una.estado.empresa !== codigo) return;
  if (!lista) return una.poner({ falta: 'No se pudieron cargar las sucursales.' });
  una.poner({
    sucursales: lista,
    sucursal: lista.some((otra) => otra.codigo === porDefecto) ? porDefecto : '',
    falta: lista.length ? '' : 'Esta empresa no tiene sucursales para ti.',
  });
}

function atras_usuarios(): void {
  ingresos.cerrar();
  olvidar('ingreso');
  empresa.cerrar();
}

/** Opens the session in the chosen company and branch, and the start page once everything it needs is there. */
async function login_empresa(una: Empresa): Promise<void> {
  const { empresas, sucursales: ofrecidas = [], empresa, sucursal, anteriores } = una.estado;
  const emp = empresas.find(({ codigo }) => codigo === empresa);
  const suc = ofrecidas.find(({ codigo }) => codigo === sucursal);
  if (!emp || !suc) return avisar(una, 'Seleccione empresa y sucursal', 2000);
  const espera = splash.abrir({
    estado: estado.sincronizar ? 'Sincronizando datos por primera vez...' : 'Sincronizando datos...',
    servidor: sesion.leer('nombre_server'),
  });
  const alTardar = () => {
    estado.sincronizar = true;
    espera.poner({
      estado: 'Sincronizando\nPaíses - Ciudades - Estados por primera vez\nEsto demora unos minutos...',
    });
  };
  if (elegir(emp, suc, ofrecidas, anteriores) && (await abrirSesion(una.estado, alTardar))) {
    await alertasLeidas();
    return cambiarA(edicionActual().edicion === 'kiosk' ? 'kiosko?_KIOSKO' : 'inicio');
  }
  splash.cerrar();
  await alerta(
    'No se pudo abrir la sesión en esta empresa. Revisa tu conexión e inténtalo de nuevo.',
    'Aceptar',
  );
}

/** Both values, or nothing as soon as one is known to be missing. */
const ambos = <A, B>(una: Promise<A | undefined>, otra: Promise<B | undefined>) =>
  new Promise<[A, B] | undefined>((listo) => {
    for (const parte of [una, otra]) parte.then((valor) => valor ?? listo(undefined));
    Promise.all([una, otra]).then((partes) => listo(partes as [A, B]));
  });

/** The CRM is worth a moment, but whoever only sells doesn't wait for a second server that hangs. */
const paciencia = 10_000;

/**
 * Binds the session and lets it begin. The server expects the binding twice: once before the rights, once before all
 * else. What was loaded enters the session at the end, the rights last: until then no page opens, and nothing stays of
 * a session that the server refused.
 */
async function abrirSesion({ empresa, sucursal, segundo }: Ofrecida, alTardar: () => void): Promise<boolean> {
  const ligar = () => Val_Login(empresa, sucursal);
  const partes = await ambos(
    ligar().then((ligada) => (ligada ? get_access() : undefined)),
    ligar().then((ligada) => (ligada ? cargar(alTardar) : undefined)),
  );
  if (!partes) return false;
  const [{ lista_accesos, ...parametros }, { valores, nueva }] = partes;
  await Promise.race([segundo, sleep(paciencia)]);
  sesion.escribirTodo(valores);
  if (!sesion.escribirTodo(parametros) || !sesion.escribirTodo({ lista_accesos })) return false;
  guardarSesion();
  await anotarSesion();
  // Half a load isn't kept: the next login would take it for the whole. Without local databases nothing is.
  if (nueva) await guardarConfiguracion().catch(() => {});
  await ajustarRastreo(estado.install_new);
  return true;
}

async function cargar(alTardar: () => void): Promise<Cargada> {
  const [red, { valores, nueva }] = await Promise.all([redLocal(), cargarEmpresa(alTardar)]);
  return { valores: { ...valores, ...red }, nueva };
}
