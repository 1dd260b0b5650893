import type { TemplateResult } from 'lit-html';
import { claveRecordada, olvidarClave } from '../platform/credenciales.ts';
import { direccion } from '../platform/red.ts';
import { servidorEtiquetas } from '../settings.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { elemento, fragmento, porId } from '../shell/fragmento.ts';
import { restaurarSesion, type Servidor } from '../shell/servidores.ts';
import { sesion } from '../shell/sesion.ts';
import { actualizar_servidores, estado, verVista } from './estado.ts';
import { mensajeBreve } from './formulario.ts';
import { anticuado, aviso, enLinea, fueraDeLinea, tarjetaServidor, verificando } from './index.vistas.ts';
import { normalizar, versionMayor } from './login.reglas.ts';
import { GET_kiv_ver } from './peticiones.ts';

const esEtiquetas = () => edicionActual().edicion === 'labels';
const campo = (id: string) => porId(id) as HTMLInputElement;
const esRapido = ({ serial }: Servidor) => serial === sesion.leer('server_fast');

/** Draws every server's card, the quick one in its slot, and asks each server whether it answers. */
export function render_servidores(): void {
  const lista = porId('servidores') as HTMLElement;
  const ranura = porId('server_fast') as HTMLElement;
  lista.replaceChildren();
  ranura.replaceChildren();
  for (const servidor of estado.servidores) {
    (esRapido(servidor) ? ranura : lista).append(tarjeta(servidor));
    check(servidor);
  }
  atenuarRanura();
  mostrarElegido();
  const marcado = sesion.leer('server') || estado.servidores[0]?.serial;
  if (marcado) marcar(marcado);
}

/** The slot's area is dimmed while it is empty. */
export function atenuarRanura(): void {
  const llena = Boolean(porId('server_fast')?.childElementCount);
  porId('v_servidores_opacity')?.style.setProperty('opacity', llena ? '1' : '0.8');
}

const marcar = (serial: string) => {
  const marca = campo(`check-${serial}`);
  if (marca) marca.checked = true;
};

function tarjeta(servidor: Servidor): HTMLElement {
  const nueva = elemento(
    tarjetaServidor(servidor, {
      marcar: () => marcar(servidor.serial),
      editar() {
        for (const otra of document.querySelectorAll<HTMLElement>('.server_card.editando'))
          editar(otra, false);
        editar(nueva, true);
      },
      cerrar: () => editar(nueva, false),
      guardar(alias) {
        servidor.nombre_server = alias;
        actualizar_servidores();
        render_servidores();
      },
      async eliminar() {
        if (!(await confirmar('¿Eliminar el servidor?', 'Eliminar'))) return;
        estado.servidores = estado.servidores.filter((otro) => otro !== servidor);
        if (esRapido(servidor)) sesion.escribir('server_fast', '');
        olvidarClave(servidor.serial);
        actualizar_servidores();
        render_servidores();
      },
    }),
  );
  return nueva;
}

function editar(tarjeta: HTMLElement, abierta: boolean): void {
  tarjeta.classList.toggle('editando', abierta);
  const alias = tarjeta.querySelector('.alias') as HTMLInputElement;
  alias.readOnly = !abierta;
  if (abierta) alias.focus();
}

/** Asks a server for its version and shows the answer; for the quick server it also opens or closes the way in. */
async function check(servidor: Servidor): Promise<void> {
  const texto = esEtiquetas() ? 'OK|' : await GET_kiv_ver(direccion(servidor.ip_kiv, 'kivmovil/kiv_ver'));
  // The answer belongs to a server, not to a card: the cards may have been drawn anew since, or be gone.
  if (!estado.servidores.includes(servidor)) return;
  const linea = porId(`server-${servidor.serial}`)?.querySelector('.estado');
  const version = texto === undefined ? undefined : versionMayor(texto);
  if (texto === undefined) linea?.replaceChildren(fragmento(fueraDeLinea()));
  else if (version === undefined) linea?.replaceChildren(fragmento(anticuado()));
  else {
    if (!esEtiquetas()) servidor.KIV_comp = version;
    linea?.replaceChildren(fragmento(enLinea()));
  }
  if (!esRapido(servidor)) return;
  // A server that answers but is too old leaves the way in as it was.
  if (texto === undefined || version !== undefined) abrirPaso(version !== undefined);
  contarInicio(version === undefined && (texto === undefined ? fueraDeLinea() : anticuado()));
}

const abrirPaso = (abierto: boolean) =>
  porId('b_server')?.style.setProperty('opacity', abierto ? '1' : '0.5');

/** What the start view says under the quick server's name. */
function contarInicio(estado: TemplateResult | false): void {
  const linea = porId('status_server') as HTMLElement;
  linea.hidden = !estado;
  if (estado) linea.replaceChildren(fragmento(estado));
}

/** The start view is about the quick server. Without one it says what to do. */
function mostrarElegido(): void {
  const rapido = estado.servidores.find(esRapido);
  (porId('server_select') as HTMLElement).textContent = rapido ? `Servidor: ${rapido.nombre_server}` : '';
  (porId('b_server') as HTMLElement).hidden = !estado.servidores.length;
  if (rapido) return;
  abrirPaso(false);
  estado.primer_server ||= !estado.servidores.length;
  contarInicio(
    aviso(
      estado.servidores.length
        ? 'Elige en Servidores con cuál trabajas'
        : 'Crea un nuevo Servidor para usar el aplicativo',
    ),
  );
}

export function anadir_servidor(): void {
  if (porId('b_anadir_servidor')?.style.opacity === '0.2') return;
  campo('servidor_alias').value = '';
  campo('servidor_ip').value = '';
  (porId('servidor_direccion') as HTMLElement).hidden = esEtiquetas();
  verVista('v_servidor_nuevo');
  ocultarAyuda();
  check_anadir_server();
  campo('servidor_alias').focus();
}

function ocultarAyuda(): void {
  for (const id of ['install_one', 'install_one_almacen']) (porId(id) as HTMLElement).hidden = true;
}

const formularioCompleto = () =>
  campo('servidor_alias').value !== '' && (esEtiquetas() || campo('servidor_ip').value !== '');

/** The accept button's colour says whether the form is complete; it works in both. */
export function check_anadir_server(): void {
  porId('b_aceptar_anadir_servidor')?.classList.toggle('completo', formularioCompleto());
}

export function aceptar_anadir_servidor(): void {
  ocultarAyuda();
  if (!formularioCompleto()) return mensajeBreve('error_anadir_servidor', 'Rellene todos los campos', 3000);
  const nuevo: Servidor = {
    nombre_server: campo('servidor_alias').value,
    serial: `s${Date.now().toString(36)}${Math.random().toString(36).slice(2, 6)}`,
    ip_kiv: esEtiquetas() ? servidorEtiquetas : normalizar(campo('servidor_ip').value),
    sesion: {},
  };
  if (estado.primer_server) {
    sesion.escribir('server_fast', nuevo.serial);
    contarInicio(verificando());
  }
  estado.servidores.push(nuevo);
  actualizar_servidores();
  render_servidores();
  cancelar_anadir_servidor();
}

export function cancelar_anadir_servidor(): void {
  ocultarAyuda();
  verVista('v_inicio');
}

/** Starts from the quick server's last session and asks for the user. */
export async function ir_server(): Promise<void> {
  (porId('campo_userid') as HTMLElement).hidden = esEtiquetas();
  const servidor = estado.servidores.find(esRapido);
  if (!servidor || porId('b_server')?.style.opacity !== '1') return;
  (porId('splash_server') as HTMLElement).textContent = `Servidor "${servidor.nombre_server}"`;
  restaurarSesion(servidor);
  campo('userid').value = sesion.leer('id_kiv');
  campo('usuario').value = sesion.leer('user_kiv');
  const recordar = sesion.leer('recordarme') === 'true';
  campo('recordarme').checked = recordar;
  campo('contra').value = recordar ? await claveRecordada(servidor.serial) : '';
  verVista('v_usuario');
}
