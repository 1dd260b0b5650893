import { leerBloqueados } from '../products/vendibles.datos.ts';
import { sesionPerdida } from '../shell/caducidad.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { modmensajes, sleep } from '../shell/dialogs/modmensajes.ts';
import { conAviso } from '../shell/escritura.ts';
import { divisas } from '../shell/numeros.ts';
import { yaSalio } from '../shell/sending/encurso.ts';
import {
  avisoPosible,
  type EnvioHecho,
  enviarDocumento,
  esperarCon,
  explicarFallo,
  preguntarEnvio,
} from '../shell/sending/envio.ts';
import { leido } from '../shell/sending/guardados.datos.ts';
import { textoPosicion } from '../shell/sending/guardados.reglas.ts';
import { sesion } from '../shell/sesion.ts';
import { terminarEnvio } from './correo.ts';
import { documentoDe, escritoEn } from './documento.reglas.ts';
import { type Abierto, type Formulario, vars } from './estado.ts';
import { sinCalcular } from './formulario.vistas.ts';
import {
  cambiosRealizado,
  canal,
  direccionNuevo,
  filaPendiente,
  guardados,
  sinPrecios,
} from './guardados.datos.ts';
import { calcular, totalesDe } from './lineas.ts';
import { esCotizacion, modo } from './modo.ts';

/** The document of the form as it waits on the device. */
function filaDe(uno: Formulario) {
  const totales = totalesDe(uno);
  const documento = documentoDe(uno);
  return filaPendiente(
    { ...documento, cliente: { ...documento.cliente, email: uno.cliente?.correo ?? '' } },
    {
      iva: totales ? divisas(totales.tot_impuesto) : sinCalcular,
      total: totales ? divisas(totales.tot_fin) : sinCalcular,
      geo_inicio: textoPosicion(sesion.leer('geo_ped') === 'true' ? uno.geo_inicio : undefined),
    },
  );
}

/**
 * Asks and sends. `salir` closes the form when the server has numbered the document or the user keeps it for later;
 * otherwise it stays open, to be mended and sent again, and the document stays on disk until the form is left.
 */
export async function enviar(una: Abierto, salir: () => void): Promise<void> {
  // An order may have been begun days ago. Whoever can't be told of its products may go on.
  const bloqueados = leerBloqueados(
    una.estado.lineas.map(({ codigo }) => codigo),
    { callada: true, limite: 5000 },
  );
  if (!totalesDe(una.estado)) await calcular(una, { callada: true });
  const [bloqueado] = (await una.esperar(bloqueados)) ?? [];
  const pregunta = `${totalesDe(una.estado) ? '' : sinPrecios}¿Está seguro de realizar ${vars.modulo_selec}?\n\n${una.estado.cliente?.nombre ?? ''}`;
  const { dia } = una.estado;
  const respuesta = await preguntarEnvio(pregunta, una.estado.enviado);
  // An app that was left open behind the question has given it the dates and prices of another day.
  if (!respuesta || una.estado.dia !== dia) return;
  if (bloqueado && respuesta === 'enviar')
    return alerta(`Producto ${bloqueado} bloqueado. Quítalo para enviar ${modo.modulo_selec}.`);
  const cambiado = hayCambios(una.estado);
  const yaLlego = respuesta === 'ya llegó';
  const envio = sacar(una, yaLlego);
  const hecho = await esperarRespuesta(una, envio);
  if (!hecho) seguirSin(una, envio, salir);
  else if (cambiado && yaLlego && hecho.fin === 'aceptado') await separar(una, sinCambios);
  else if (cambiado && hecho.fin === 'ajeno') await separar(una, yaSalio);
  else await terminar(una, hecho, salir);
}

const sinCambios = `El KIV3 tiene ${modo.modulo_selec} como estaba al salir, sin tus últimos cambios. Quita lo que ya está en el KIV3 y envía lo que falta.`;

/** What left is settled. The form has changed since, and goes on as one that never left. */
async function separar(una: Abierto, aviso: string): Promise<void> {
  una.poner({ id: undefined, enviado: '', salio: undefined });
  await vars.alGuardar();
  await alerta(aviso);
}

async function sacar(una: Abierto, yaLlego: boolean): Promise<EnvioHecho> {
  const { id, enviado } = una.estado;
  const documento = documentoDe(una.estado);
  // What the user found on the server is what was sent, whatever the form says by now.
  const enviada =
    yaLlego && id !== undefined ? await leido(guardados.fila(guardados.tablas.pendientes, id)) : undefined;
  const fila = enviada ?? filaDe(una.estado);
  const salio = escritoEn(una.estado);
  const hecho = await enviarDocumento(canal, {
    id,
    enviado,
    fila,
    yaLlego,
    alSalir: (sale) => una.poner({ sale }),
    alAnotar: (anotado) => una.poner({ id: anotado, salio }),
    direccion: direccionNuevo(documento),
    copia: (numero) => ({
      ...fila,
      cliente: enviada?.cliente ?? JSON.stringify(documento.cliente),
      geo_fin: fila.geo_inicio,
      ...cambiosRealizado(numero),
    }),
  });
  una.poner({ id: hecho.id, enviado: hecho.enviado });
  return hecho;
}

const guardado = 'Pedido guardado en el móvil';

const preguntaGuardar =
  'No existe comunicación al KIV3 ERP. ¿Desea guardar el pedido en el Móvil para enviarlo más tarde? El pedido no podrá ser editado una vez guardado, ya que pueden haber cambiado precios.';

/** So long a salesman waits for the server in front of his customer. */
const paciencia = 15_000;

const sigueEnCamino = `El KIV3 tarda en responder, pero tu pedido sigue en camino. Puedes dejarlo en "${modo.pendientes}" hasta que responda.`;

/** What became of the document; nothing when its user has gone on, and it waits for the answer among the others. */
async function esperarRespuesta(una: Abierto, envio: Promise<EnvioHecho>): Promise<EnvioHecho | undefined> {
  const pronto = await una.esperar(conAviso(() => Promise.race([envio, sleep(paciencia)])));
  if (pronto) return pronto;
  const fin = new AbortController();
  envio.finally(() => fin.abort());
  const enDisco = !esCotizacion && una.estado.id !== undefined;
  if (enDisco && (await esperarCon(sigueEnCamino, 'Seguir con otro pedido', fin.signal))) return undefined;
  return una.esperar(conAviso(() => envio));
}

/** Lets the user take his next order, and tells him what became of this one. */
async function seguirSin(una: Abierto, envio: Promise<EnvioHecho>, salir: () => void): Promise<void> {
  const { cliente } = una.estado;
  soltar(una, salir);
  await vars.alGuardar();
  modmensajes.fn.mensaje(guardado, 'var(--bien)', 6000);
  const hecho = await envio;
  await vars.alGuardar();
  if (hecho.fin === 'aceptado') await terminarEnvio(hecho.numero, '');
  else if (hecho.fin === 'rechazado') await alerta(`${cliente?.nombre}:\n${hecho.motivo}`);
}

/** An order that the server didn't answer can be kept. */
async function terminar(una: Abierto, hecho: EnvioHecho, salir: () => void): Promise<void> {
  if (hecho.fin === 'aceptado') {
    soltar(una, salir);
    await vars.alGuardar();
    return terminarEnvio(hecho.numero, una.estado.cliente?.correo ?? '');
  }
  const { solicitud } = hecho;
  // The form waits for its user.
  if (solicitud && sesionPerdida(solicitud.texto)) return;
  // Without a request it was the device that couldn't note it.
  const sinServidor =
    hecho.fin === 'sin respuesta' &&
    solicitud &&
    solicitud.estado !== 404 &&
    (solicitud.estado !== 200 || hecho.motivo);
  if (!sinServidor || esCotizacion) {
    await explicarFallo(hecho, { boton: 'OK' });
    // Another page has the document now.
    if (hecho.fin === 'ajeno') soltar(una, salir);
    return;
  }
  // The question itself says that there is no connection.
  if (hecho.motivo) await explicarFallo(hecho, { aviso: '', boton: 'OK' });
  const conserva = await confirmar(preguntaGuardar + avisoPosible(hecho), 'OK');
  // The delivery may have passed behind the question, and what is kept can't be corrected.
  if (conserva && una.estado.fecha_entrega) await conservar(una, salir);
}

/** The form has nothing to lose any more. */
function soltar(una: Abierto, salir: () => void): void {
  una.poner({ id: undefined, lineas: [] });
  salir();
}

/** Keeps the document as the form has it, to be sent later. */
async function conservar(una: Abierto, salir: () => void): Promise<void> {
  const { id, enviado } = una.estado;
  const fila = filaDe(una.estado);
  const notas = enviado && hayCambios(una.estado) ? { corregido: 'si' } : {};
  try {
    // Another page may have sent it, or dropped it.
    const estaba = id !== undefined && (await guardados.cambiar(id, fila, notas));
    if (!estaba) una.poner({ id: await guardados.guardar(fila, { ...notas, enviado }) });
  } catch (error) {
    reportError(error);
    return alerta('No se pudo guardar el pedido en este dispositivo. Sigue en la pantalla.');
  }
  soltar(una, salir);
  await vars.alGuardar();
  modmensajes.fn.mensaje(guardado, 'var(--bien)', 6000);
}

/** Whether the document was changed since it left last. */
export const hayCambios = (uno: Formulario): boolean =>
  uno.salio !== undefined && uno.salio !== escritoEn(uno);

/** Whether leaving the form would lose something: what may have arrived waits on the device, unless that is full. */
export const puedePerder = ({ estado }: Abierto): boolean =>
  estado.lineas.length > 0 && (!estado.enviado || estado.id === undefined || hayCambios(estado));

/** The form is left, and what was kept of it goes too. False when it stays, because the server may have it. */
export async function descartar(una: Abierto): Promise<boolean> {
  const { id, enviado } = una.estado;
  if (id !== undefined && !enviado) await guardados.eliminar([id]).catch(reportError);
  una.poner({ id: undefined });
  return id === undefined || !enviado;
}

/** Tells where a document waits whose form was left before anybody knew what became of it. */
export async function avisarEnDuda(): Promise<void> {
  await vars.alGuardar();
  await alerta(
    `No llegó respuesta del servidor, y puede que ya tenga ${vars.modulo_selec}. Quedó en "${modo.pendientes}" hasta que lo compruebes.`,
  );
}
