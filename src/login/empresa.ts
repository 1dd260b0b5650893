import { html, type TemplateResult } from 'lit-html';
import { apertura } from '../shell/apertura.ts';
import { alerta, alertasLeidas } from '../shell/dialogs/dialogos.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { fragmento, porId } from '../shell/fragmento.ts';
import { logo } from '../shell/marca.ts';
import { cambiarA, existePagina } from '../shell/pagina.ts';
import { olvidar, sesion } from '../shell/sesion.ts';
import { cargarSesion, guardarSesionCompleta } from './cargas.ts';
import {
  type Derechos,
  get_access,
  perfil,
  registrarUso,
  type Sucursal,
  sucursales,
  Val_Login,
} from './empresa.datos.ts';
import { estado, verVista } from './estado.ts';
import { type FilaLogin, mensajeBreve, ocupado, recordarUsuario } from './formulario.ts';
import { config_gelocalizacion, detenerRastreo } from './seguimiento.ts';
import { conectarSegundoServidor } from './segundo.ts';

const selector = (id: string) => porId(id) as HTMLSelectElement;

let sucursalPorDefecto = '';
let ofrecidas: Sucursal[] = [];

/** An accepted login holds until the user goes back; late answers of an earlier one write nothing. */
const ingresos = apertura();
const listasSucursales = apertura();

/** Takes an accepted login: keeps what it says of the user and prepares the choice of company and branch. */
export async function login_user2(filas: FilaLogin[]): Promise<void> {
  const vigente = ingresos.abrir();
  const [, usuario, , , datos, porDefecto, registro, ...empresas] = filas;
  const id_kiv = String(usuario?.c1 ?? '');
  // The restored session may be another user's, whose rights and pictures must not stay.
  if (id_kiv !== sesion.leer('id_kiv')) olvidar('usuario');
  sesion.escribir('id_kiv', id_kiv);
  sesion.escribir('nombres_kiv', usuario?.c2 ?? '');
  const [vendedor = '', fechas = '', , moneda = '', , , nombreMoneda = ''] = (datos?.c2 ?? '').split(',');
  sesion.escribir('pedidos_vendedor', vendedor);
  sesion.escribir('pedidos_fechas', fechas);
  sesion.escribir('QS_MON', moneda.replace('MON1=', ''));
  sesion.escribir('nombre_moneda1', nombreMoneda.toLowerCase());
  sesion.escribir('RegDiag', registro?.c2 ?? '');
  sesion.escribir('emps_kiv', JSON.stringify(empresas));
  await recordarUsuario();
  sucursalPorDefecto = porDefecto?.c2 ?? '';
  llenar(selector('emp'), empresas, String(porDefecto?.c1 ?? ''));
  cambiarEmpresa();
  const propio = await perfil();
  if (!vigente()) return;
  if (!propio) {
    ocupado(false);
    return mensajeBreve('error4', 'No se pudo leer tu perfil de usuario. Inténtalo de nuevo.', 5000);
  }
  let informes = 0;
  conectarSegundoServidor(propio, {
    vigente,
    escribir(clave, texto) {
      if (vigente()) sesion.escribir(clave, texto);
    },
    informar(cuantos = 1) {
      informes += cuantos;
      // Later reports only fill their keys; the user may be further on by then.
      if (informes >= 2 && vigente() && porId('v_usuario')?.hidden === false) ver_empresas();
    },
  });
}

function llenar(
  lista: HTMLSelectElement,
  filas: { c1: string | number; c2: string }[],
  elegida: string,
): void {
  lista.replaceChildren(
    fragmento(html`${filas.map(({ c1, c2 }) => html`<option value=${c1}>${c2}</option>`)}`),
  );
  lista.value = elegida;
}

/** Offers the branches of the selected company. */
export async function cambiarEmpresa(): Promise<void> {
  const vigente = listasSucursales.abrir();
  selector('suc').replaceChildren();
  contarSucursales(html`Cargando sucursales...`);
  registrarUso();
  const filas = await sucursales(selector('emp').value);
  // The user may have chosen another company while this one's branches were on their way.
  if (!vigente()) return;
  ofrecidas = filas ?? [];
  llenar(selector('suc'), ofrecidas, sucursalPorDefecto);
  if (filas) contarSucursales(ofrecidas.length ? html`` : html`Esta empresa no tiene sucursales para ti.`);
  else
    contarSucursales(
      html`No se pudieron cargar las sucursales.
        <button type="button" class="secundario" @click=${cambiarEmpresa}>Reintentar</button>`,
    );
}

const contarSucursales = (estado: TemplateResult) => porId('estado_suc')?.replaceChildren(fragmento(estado));

function ver_empresas(): void {
  ocupado(false);
  verVista('v_empresa');
}

export function atras_usuarios(): void {
  ingresos.cerrar();
  listasSucursales.cerrar();
  ocupado(false);
  verVista('v_usuario');
}

const textoElegido = (lista: HTMLSelectElement) => lista.selectedOptions[0]?.textContent ?? '';

/** Opens the session in the chosen company and branch, and the start page once everything it needs is there. */
export async function login_empresa(): Promise<void> {
  const [emp, suc] = [selector('emp'), selector('suc')];
  if (!emp.value || !suc.value) return mensajeBreve('error5', 'Seleccione empresa y sucursal', 2000);
  splash_icon();
  verVista('splash');
  (porId('splash_estado') as HTMLElement).textContent = estado.sincronizar
    ? 'Sincronizando datos por primera vez...'
    : 'Sincronizando datos...';
  if (elegir(emp, suc) && (await abrirSesion())) {
    await guardarSesionCompleta();
    await alertasLeidas();
    const inicio = edicionActual().edicion === 'kiosk' ? 'kiosko?_KIOSKO' : 'inicio';
    return cambiarA(existePagina(inicio) ? inicio : 'inicio');
  }
  verVista('v_empresa');
  await alerta(
    'No se pudo abrir la sesión en esta empresa. Revisa tu conexión e inténtalo de nuevo.',
    'Aceptar',
  );
}

/** Keeps the choice; false when the device has no room for it. */
function elegir(emp: HTMLSelectElement, suc: HTMLSelectElement): boolean {
  // The restored session may be another company's or branch's.
  if (emp.value !== sesion.leer('id_emp_kiv')) olvidar('empresa');
  else if (suc.value !== sesion.leer('id_suc_kiv')) olvidar('sucursal');
  return (
    sesion.escribir('name_emp_kiv', textoElegido(emp)) &&
    sesion.escribir('id_emp_kiv', emp.value) &&
    sesion.escribir('name_suc_kiv', textoElegido(suc)) &&
    sesion.escribir('id_suc_kiv', suc.value) &&
    sesion.escribir('lista_suc_kiv', JSON.stringify(ofrecidas[0])) &&
    sesion.escribir('lista_suc_kiv_2', JSON.stringify(ofrecidas))
  );
}

/** The server expects the binding twice: once before the rights, once before the rest. */
async function abrirSesion(): Promise<boolean> {
  const [conDerechos, conCargas] = await Promise.all([
    Val_Login().then((ligada) => ligada && aplicarDerechos()),
    Val_Login().then((ligada) => ligada && cargarSesion()),
  ]);
  return conDerechos && conCargas;
}

/** Writes the build's logo into the wait screen. */
function splash_icon(): void {
  porId('logo_app')?.replaceChildren(fragmento(logo(edicionActual().segundaMarca === true)));
}

async function aplicarDerechos(): Promise<boolean> {
  const derechos = await get_access();
  if (!derechos || !guardarDerechos(derechos)) return false;
  if (edicionActual().rastreo) {
    if (sesion.leer('user_Gps') === '1') await config_gelocalizacion();
    else await detenerRastreo();
  }
  return true;
}

/** False when the device has no room for the rights: without them every page would be open. */
function guardarDerechos({ Access, Params }: Derechos): boolean {
  if (!sesion.escribir('lista_accesos', JSON.stringify(Access))) return false;
  const texto = (parametro: string) => String(Params[parametro] ?? '');
  const siNo = (parametro: string) => String(texto(parametro) === '1');
  sesion.escribir('clnt_mostrar', texto('cli_ver1'));
  sesion.escribir('accesos_descar_file', texto('par_GAD_desc'));
  sesion.escribir('user_Gps', texto('geo_mon'));
  sesion.escribir('Modf_prom_User', texto('mod_uniGra'));
  sesion.escribir('CRM0', texto('CRM0'));
  sesion.escribir('CRM1', texto('CRM1'));
  sesion.escribir('geo_ped', siNo('geo_ped'));
  sesion.escribir('ocultar_menus', siNo('par_menu_ocu'));
  sesion.escribir('ocultar_existencias', siNo('par_exis_ocu'));
  // With the CRM on the KIV3 server itself, the company's parameters say which of the two slots is in use.
  if (sesion.leer('YEK_interno') === 'true') {
    sesion.escribir('yek1', siNo('CRM0'));
    sesion.escribir('yek2', siNo('CRM1'));
  }
  return true;
}
