import './mensajes.css';
import { alEvento, dispositivoListo } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { conAviso } from '../shell/escritura.ts';
import { acabaPronto } from '../shell/espera.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { alContar, envioPedido, marcarLeidos } from '../shell/menu/mensajes.ts';
import { parametro } from '../shell/pagina.ts';
import { alAvisar, pantalla } from '../shell/pantalla.ts';
import { asegurar, conversacion, leer_mensajes } from './conversacion.ts';
import { guardados, propias } from './mensajes.datos.ts';
import type { Saliente } from './mensajes.reglas.ts';
import { vistaListas } from './mensajes.vistas.ts';
import { filtrar, init, listas, mostrarCuentas, tabs, verConversacion } from './moduser_chat.ts';
import { alCambiar, recuperar, repetir, salientesPara, todoEnviado } from './salientes.ts';

/** What the user has open counts as read, although the server may have counted before he read it. */
alContar(() => {
  const una = conversacion.actual();
  if (una) marcarLeidos(una.estado.usuario.codigo);
  mostrarCuentas();
});

alCambiar(() => {
  const una = conversacion.actual();
  una?.poner({ salientes: salientesPara(una.estado.usuario.codigo) });
  mostrarCuentas();
});

alAvisar(({ id_kiv = '' }) => {
  const una = conversacion.actual();
  if (una && Number(id_kiv.split('_')[0] || Number.NaN) === una.estado.usuario.codigo) leer_mensajes(una);
});

function alDia(): void {
  const una = conversacion.actual();
  if (una) leer_mensajes(una);
}

alEvento('reanudar', alDia);
window.addEventListener('online', alDia);

/** Sends what an earlier page left. What may have arrived goes again before its user's eyes, and only if it hasn't. */
async function enviarDejados(dejados: Saliente[]): Promise<void> {
  const porEnviar = ({ clave, para }: Saliente) =>
    salientesPara(para).some((uno) => uno.clave === clave && uno.estado === 'pendiente');
  // Their user may have sent or deleted one by himself since.
  for (const uno of dejados.filter(porEnviar))
    repetir(uno.clave, async () => propias(await guardados(uno.para)));
  const dudosos = dejados.filter(({ estado }) => estado === 'dudoso');
  const una = dudosos[0] && (await verConversacion(dudosos[0].para));
  if (una)
    await asegurar(
      una,
      dudosos.filter(({ para }) => para === una.estado.usuario.codigo),
    );
}

pantalla(vistaListas(listas, tabs), async () => {
  alSalir(async () => {
    // What hasn't left by then is on disk, and the next page asks about it.
    await conAviso(() => acabaPronto(todoEnviado()));
    return true;
  });
  const dejados = await recuperar();
  const nombre = parametro('Nomb');
  const lista = nombre ? filtrar(nombre) : init();
  if (!(await envioPedido(dejados.length > 0))) return;
  await lista;
  enviarDejados(dejados);
});
dispositivoListo.then(() => puente?.avisos?.insignia(0));
