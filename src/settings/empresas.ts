import { html, type TemplateResult } from 'lit-html';
import { alEvento } from '../platform/dispositivo.ts';
import { anotarSesion, anotarSinSesion } from '../shell/cierre.ts';
import { cargarEmpresa } from '../shell/company/cargas.ts';
import { elegir } from '../shell/company/eleccion.ts';
import {
  get_access,
  guardadas,
  mudarSesion,
  type Sucursal,
  sucursales,
} from '../shell/company/empresa.datos.ts';
import { splash } from '../shell/company/presentacion.ts';
import { ajustarRastreo } from '../shell/company/seguimiento.ts';
import { guardarConfiguracion } from '../shell/configuracion.ts';
import { alerta, alertasLeidas } from '../shell/dialogs/dialogos.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { modmenu } from '../shell/menu/modmenu.ts';
import { cambiarA } from '../shell/pagina.ts';
import { campo } from '../shell/record/formulario.ts';
import { guardarSesion } from '../shell/servidores.ts';
import { sesion, type ValoresSesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import { registrar, toop } from './menu.ts';
import { preguntarSincronizar } from './sincronizar.ts';

interface Cambio {
  /** Where the session works now. */
  actual: { empresa: string; sucursal: string };
  empresas: Sucursal[];
  empresa: string;
  /** Those of the chosen company; missing until they have come. */
  sucursales?: Sucursal[];
  sucursal: string;
  /** Why there are none to choose from. */
  falta: string;
}

type Una = Abierta<Cambio>;

const lista = (
  id: string,
  etiqueta: string,
  opciones: Sucursal[],
  valor: string,
  escribir: (codigo: string) => void,
) =>
  campo({
    id,
    forma: 'lista',
    etiqueta,
    valor,
    opciones: opciones.map(({ codigo, nombre }) => [codigo, nombre || codigo]),
    escribir,
  });

const vista = crearVista<Cambio>('empresas', (una): TemplateResult => {
  const { actual, empresas, empresa, sucursales = [], sucursal, falta } = una.estado;
  return html`
    <section id="empresas" class="vista" hidden>
      ${cabecera('Empresa y sucursal', { volver: () => toop('empresas') })}
      <main class="contenido ajustes">
        <div class="tarjeta lugar">
          <span class="suave">Trabajas en</span>
          <strong id="empresa_actual">${actual.empresa}</strong>
          <span id="sucursal_actual">${actual.sucursal}</span>
        </div>
        <div class="formulario">
          ${lista('emp', 'Empresa', empresas, empresa, (codigo) => cargarSucursales(una, codigo))}
          ${lista('suc', 'Sucursal', sucursales, sucursal, (codigo) => una.poner({ sucursal: codigo }))}
          <p class="suave" role="status">${falta}</p>
          <button @click=${() => aceptar_cambio(una)}>Cambiar</button>
        </div>
      </main>
    </section>
  `;
});

/** Lets the user go on in another company or branch without a new login. */
export function cambio_emp_suc(): void {
  registrar('ChangEMP');
  const empresas = guardadas('emps_kiv');
  const una = vista.abrir({
    actual: { empresa: sesion.leer('name_emp_kiv'), sucursal: sesion.leer('name_suc_kiv') },
    empresas,
    empresa: '',
    sucursal: '',
    falta: empresas.length ? '' : 'Inicia sesión otra vez para ver tus empresas.',
  });
  if (empresas[0]) cargarSucursales(una, empresas[0].codigo);
}

async function cargarSucursales(una: Una, empresa: string): Promise<void> {
  una.poner({ empresa, sucursales: undefined, sucursal: '', falta: 'Cargando sucursales...' });
  const suyas = await sucursales(empresa);
  if (una.estado.empresa !== empresa) return;
  una.poner({
    sucursales: suyas,
    sucursal: suyas?.[0]?.codigo ?? '',
    falta: suyas
      ? suyas.length
        ? ''
        : 'Esta empresa no tiene sucursales para ti.'
      : 'No se pudieron cargar las sucursales. Elige la empresa otra vez.',
  });
}

/**
 * Moves the session. Without its rights there is none, so whoever ends the app before one company is known to be bound
 * logs in again: a page must never work in one while the server works in another.
 */
async function aceptar_cambio(una: Una): Promise<void> {
  const { empresas, sucursales: ofrecidas = [] } = una.estado;
  const empresa = empresas.find(({ codigo }) => codigo === una.estado.empresa);
  const sucursal = ofrecidas.find(({ codigo }) => codigo === una.estado.sucursal);
  if (!empresa || !sucursal) return;
  const anteriores: [string, string] = [sesion.leer('id_emp_kiv'), sesion.leer('id_suc_kiv')];
  const seguir = () => alerta(`No se pudo hacer el cambio. Sigues en: ${sesion.leer('name_emp_kiv')}`);
  let derechos: ValoresSesion | undefined;
  await una.guardar(async () => {
    // Without a way to the server the change would only end the session, and nobody could log in again.
    if (!(await sucursales(empresa.codigo))) {
      await seguir();
      return false;
    }
    // Whoever has to log in again finds what he had.
    guardarSesion();
    const suyos = sesion.leer('lista_accesos');
    sesion.borrar('lista_accesos');
    await anotarSinSesion();
    const ligada = await mudarSesion(empresa.codigo, sucursal.codigo);
    if (ligada) derechos = await get_access();
    if (derechos) return true;
    const sigue = ligada !== undefined && (await mudarSesion(...anteriores));
    if (sigue && sesion.escribir('lista_accesos', suyos)) {
      await anotarSesion();
      await seguir();
    } else await salir();
    return false;
  });
  if (!derechos) return;
  if (empresa.codigo !== anteriores[0]) olvidarMoneda();
  // The rights come last: until all is there, a page that is left or loaded again finds no session.
  const { lista_accesos, ...parametros } = derechos;
  const elegida = elegir(empresa, sucursal, ofrecidas, anteriores) && sesion.escribirTodo(parametros);
  if (!elegida || !(await cargar({ lista_accesos }))) modmenu.fn.salir();
}

async function salir(): Promise<void> {
  await alerta('No se pudo hacer el cambio. Inicia sesión otra vez.');
  modmenu.fn.salir();
}

/** It came with the login and is the company's. */
function olvidarMoneda(): void {
  sesion.borrar('QS_MON');
  sesion.borrar('nombre_moneda1');
}

/** Loads what the new company decides, and begins anew with it. False when the device has no room for the rights. */
async function cargar(derechos: ValoresSesion): Promise<boolean> {
  const deNuevo = await preguntarSincronizar();
  // Half of what a company decides is worse than nothing.
  alEvento('atras', (pulsacion) => pulsacion.preventDefault());
  const espera = splash.abrir({ estado: 'Sincronizando datos...', servidor: sesion.leer('nombre_server') });
  const { valores, nueva } = await cargarEmpresa(
    () =>
      espera.poner({
        estado: 'Sincronizando\nPaíses - Ciudades - Estados\nEsto puede demorar unos minutos...',
      }),
    deNuevo,
  );
  sesion.escribirTodo(valores);
  if (!sesion.escribirTodo(derechos)) return false;
  await anotarSesion();
  if (nueva) await guardarConfiguracion().catch((error) => console.warn('configuración:', error));
  await ajustarRastreo();
  // A kiosk needs none of them.
  const faltan =
    edicionActual().edicion !== 'kiosk' &&
    [valores.kiv_zonas, valores.empresa_GS1, valores.QS_CLI].includes(undefined);
  if (faltan || (deNuevo && !nueva))
    alerta('No se pudieron cargar todos los datos de la empresa. Sincronízalos más tarde en Ajustes.');
  await alertasLeidas();
  cambiarA(deNuevo ? 'opciones?_Opciones' : 'opciones?Cambio=CambioEmpresa');
  return true;
}
