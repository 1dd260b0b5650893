import './mensajes.css';
import { alEvento, dispositivoListo } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { conAviso } from '../shell/escritura.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { alContar, marcarLeidos } from '../shell/menu/mensajes.ts';
import { parametro } from '../shell/pagina.ts';
import { alAvisar, pantalla } from '../shell/pantalla.ts';
import { conversacion, leer_mensajes } from './conversacion.ts';
import { vistaListas } from './mensajes.vistas.ts';
import { filtrar, init, listas, mostrarCuentas, tabs } from './moduser_chat.ts';
import { alCambiar, recuperar, salientesPara, todoEnviado } from './salientes.ts';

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

pantalla(vistaListas(listas, tabs), async () => {
  alSalir(() => conAviso(todoEnviado));
  await recuperar();
  const nombre = parametro('Nomb');
  if (nombre) filtrar(nombre);
  else init();
});
dispositivoListo.then(() => puente?.avisos?.insignia(0));
