// `npm start`: the whole system on this machine, with the app in a device of its own.
import { mkdtemp, rm } from 'node:fs/promises';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { construirApp } from './construir.ts';
import { servirApp } from './estatico.ts';
import { construirMarco, guionAparato } from './handheld/guion.ts';
import { usuariosDemo } from './kiv3/datos/usuarios.ts';
import { iniciarKiv3 } from './kiv3/servidor.ts';
import { iniciarMapas } from './maps/servidor.ts';
import { iniciarRelevo } from './relay/servidor.ts';
import { iniciarUso } from './usage/servidor.ts';
import { iniciarYek } from './yek/servidor.ts';

/** The browser keeps the app's data by its address, so a later run should find the same ports. */
const puertos = { app: 8300, kiv3: 8310, yek: 8320, uso: 8330, mapas: 8340, relevo: 8350 };

/**
 * Each entry undoes one thing once it exists. `terminar` starts them all together, so no entry may
 * count on another having finished.
 */
const alTerminar: (() => Promise<unknown>)[] = [];

async function terminar(codigo: number): Promise<never> {
  // A closer that rejects neither stops the others nor keeps the process from ending with its
  // code.
  await Promise.allSettled(alTerminar.map((cerrar) => cerrar()));
  process.exit(codigo);
}

/**
 * Tries the port by listening on it for a moment, and goes up by one until that works: with 8310
 * taken and 8311 free the result is 8311. Any error in listening counts as taken.
 */
async function puertoLibre(para: string, puerto: number): Promise<number> {
  const libre = await new Promise<boolean>((listo) => {
    // The trial server must be closed before the answer is given, because the caller's server
    // takes the same port next.
    const prueba = createServer()
      .once('error', () => listo(false))
      .listen(puerto, '127.0.0.1', () => prueba.close(() => listo(true)));
  });
  if (libre) return puerto;
  console.log(`Port ${puerto} for ${para} is taken; trying ${puerto + 1}.`);
  return puertoLibre(para, puerto + 1);
}

async function iniciar(): Promise<void> {
  const carpeta = await mkdtemp(join(tmpdir(), 'kiv3-movil-'));
  alTerminar.push(() => rm(carpeta, { recursive: true, force: true }));

  // One after another, so that each search comes after the servers before it have started. The
  // KIV3 server comes last of these because it needs the address of `yek`.
  const yek = await iniciarYek({ puerto: await puertoLibre('the second server', puertos.yek) });
  const uso = await iniciarUso({ puerto: await puertoLibre('the usage log', puertos.uso) });
  const mapas = await iniciarMapas({ puerto: await puertoLibre('the maps', puertos.mapas) });
  const relevo = await iniciarRelevo({ puerto: await puertoLibre('the label server', puertos.relevo) });
  const kiv3 = await iniciarKiv3({
    puerto: await puertoLibre('the KIV3 server', puertos.kiv3),
    grande: process.argv.includes('--grande'),
    yek: yek.direccion,
  });
  alTerminar.push(yek.cerrar, uso.cerrar, mapas.cerrar, relevo.cerrar, kiv3.cerrar);

  await construirMarco(carpeta, relevo.ajustes);
  // Vite writes these values into the built code, so the servers must have their final ports
  // before the app is built.
  await construirApp(join(carpeta, 'app'), {
    VITE_SERVICIO_USO: uso.direccion,
    VITE_SERVIDOR_ETIQUETAS: kiv3.direccion,
    ...mapas.ajustes,
    ...relevo.ajustes,
  });
  const conocido = { nombre_server: 'Empresa demo', serial: 'demo', ip_kiv: kiv3.direccion };
  const app = await servirApp({
    carpeta,
    puerto: await puertoLibre('the app', puertos.app),
    inyectar: await guionAparato({ conRed: true }, conocido),
  });
  alTerminar.push(app.cerrar);

  console.log(`\nOpen  ${app.direccion}\n`);
  const usuarios = usuariosDemo.map((uno) => [`${uno.codigo}`, uno.usuario, uno.clave, uno.muestra]);
  for (const datos of [['Código', 'Usuario', 'Contraseña', ''], ...usuarios])
    console.log(
      datos
        .map((dato) => dato.padEnd(12))
        .join('')
        .trimEnd(),
    );
  console.log('\nCtrl-C ends everything.');
}

// Set before the start, so that an interruption half way also cleans up. With `once`, a second
// Ctrl-C meets Node's default and ends the process without waiting.
for (const senal of ['SIGINT', 'SIGTERM'] as const) process.once(senal, () => terminar(0));
await iniciar().catch((error) => {
  console.error(error instanceof Error ? error.message : error);
  return terminar(1);
});
