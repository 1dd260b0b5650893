import { html, nothing, type TemplateResult } from 'lit-html';
import { Bluetooth } from 'lucide';
import { type DispositivoBluetooth, puente } from '../platform/puente.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { sleep } from '../shell/dialogs/modmensajes.ts';
import { icono } from '../shell/iconos.ts';
import { aTiempo, sinRespuesta } from '../shell/printing/bluetooth.ts';
import { imprimirPorDireccion, imprimirPorNombre } from '../shell/printing/recibos.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera, vacia } from '../shell/vistas.ts';
import { registrar, toop } from './menu.ts';

const { vinculados, recibos, cercanos } = puente?.bluetooth ?? {};

interface Busqueda {
  /** The printer in use, once it has answered. */
  conectada?: DispositivoBluetooth;
  titulo: string;
  dispositivos: DispositivoBluetooth[];
  sinRegistros: boolean;
}

type Una = Abierta<Busqueda>;

const fila = ({ nombre, direccion }: DispositivoBluetooth, final: unknown) => html`
  ${icono(Bluetooth)}
  <span class="texto">${nombre}<small>${direccion}</small></span>
  ${final}
`;

const vista = crearVista<Busqueda>('impresoras_cobros', (una): TemplateResult => {
  const { conectada, titulo, dispositivos, sinRegistros } = una.estado;
  return html`
    <section id="impresoras_cobros" class="vista" hidden>
      ${cabecera('Impresora de recibos', { volver: () => toop('impresoras_cobros') })}
      <main class="contenido ajustes">
        <div class="tarjeta en-uso">
          ${conectada ? fila(conectada, html`<strong>Conectado</strong>`) : 'Buscando dispositivo... '}
        </div>
        <h2 class="titulo-seccion">${titulo}</h2>
        <div class="entradas">
          ${dispositivos.map(
            (uno) => html`<button @click=${() => elegir(una, uno)}>${fila(uno, nothing)}</button>`,
          )}
        </div>
        ${sinRegistros ? vacia('Sin registros ') : nothing}
      </main>
    </section>
  `;
});

/** Shows the receipt printer in use, and what else is within reach. */
export async function conf_impresora_cobros(): Promise<void> {
  registrar('ConfPrint');
  const una = vista.abrir({ titulo: '', dispositivos: [], sinRegistros: false });
  if (vinculados) await buscarVinculados(una);
  else if (cercanos) await buscarCercanos(una);
}

const agregar = (una: Una, ...nuevos: DispositivoBluetooth[]) =>
  una.poner({ titulo: 'Buscando Dispositivos', dispositivos: [...una.estado.dispositivos, ...nuevos] });

async function buscarVinculados(una: Una): Promise<void> {
  vinculados
    ?.listar()
    .then((todos) => todos.length && agregar(una, ...todos))
    .catch(({ message }: Error) => alerta(message));
  await sleep(1000);
  const nombre = sesion.leer('impresora');
  if (!nombre || !una.visible()) return;
  try {
    await recibos?.conectar(nombre);
    una.poner({ conectada: { nombre, direccion: '' } });
    await recibos?.desconectar(nombre);
  } catch {
    // It's off or out of reach, and the view goes on saying that it looks for it.
  }
}

async function buscarCercanos(una: Una): Promise<void> {
  const impresora = sesion.leer('impresora');
  cercanos?.desconectar(impresora).catch(() => {});
  const oir = ({ nombre, direccion }: DispositivoBluetooth) =>
    agregar(una, { nombre: nombre && nombre !== 'null' ? nombre : 'Bluetooth', direccion });
  try {
    await cercanos?.buscar(oir);
  } catch (error) {
    una.poner({ sinRegistros: true });
    if ((error as { code?: string }).code === 'enable')
      alerta('Habilite el Bluetooth en las configuraciones del dispositivo Móvil');
    return;
  }
  await una.esperar(sleep(2000));
  await cercanos?.dejarDeBuscar();
  una.poner({ titulo: 'Seleccione dispositivo Bluetooth' });
  if (!impresora) return;
  const conectada = await cercanos?.conectar(impresora).catch(() => undefined);
  una.poner({ conectada });
}

/** Makes a device the receipt printer and tries it. It stays so once it has answered, whether it prints or not. */
async function elegir(una: Una, dispositivo: DispositivoBluetooth): Promise<void> {
  const probada = vinculados ? elegirVinculado(dispositivo) : elegirCercano(dispositivo);
  // iOS waits for ever for a device that isn't there; the user doesn't.
  await una.esperar(vinculados ? probada : Promise.race([probada, sleep(7000)]));
  if ((await probada) && una.visible()) conf_impresora_cobros();
}

const sinConectar = '¡Se ha producido un error al conectar la impresora!';

async function elegirVinculado({ nombre, direccion }: DispositivoBluetooth): Promise<boolean> {
  const prueba = vinculados?.probar(direccion) ?? Promise.resolve();
  const fallo = await aTiempo(prueba.then(() => undefined)).catch((error: Error) => error.message);
  if (fallo) {
    alerta(fallo === sinRespuesta ? sinConectar : fallo);
    return false;
  }
  sesion.escribir('impresora', nombre);
  // The printer needs a moment between two links.
  await sleep(2000);
  const texto = `Conexion exitosa a Impresora ${nombre}\n\n`;
  const respondio = (await imprimirPorNombre(nombre, [{ texto }])) !== 'sin conexión';
  if (!respondio) alerta(sinConectar);
  return respondio;
}

async function elegirCercano({ direccion }: DispositivoBluetooth): Promise<boolean> {
  if (!cercanos) return false;
  cercanos.desconectar(sesion.leer('impresora')).catch(() => {});
  await sleep(2000);
  try {
    const conectada = await cercanos.conectar(direccion);
    sesion.escribir('impresora', conectada.direccion);
    alerta(`${conectada.nombre} conectado con éxito`);
  } catch (error) {
    alerta((error as Error).message);
    return false;
  }
  return discover_print();
}

/** Prints a line on the chosen printer. */
async function discover_print(): Promise<boolean> {
  const texto = 'Conexion Exitosa al Dispositivo bluetooth \n\n';
  return (await imprimirPorDireccion(sesion.leer('impresora'), [{ texto }])) === 'impresa';
}
