// `npm run webkit`: opens every page in WebKitGTK, whose engine iPhones have too, one after the other and logged in, and
// names those that show an error or don't let their user go on. `npm run webkit -- pedidos mensajes` opens these alone.
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import { setTimeout as pausa } from 'node:timers/promises';
import { paginas } from '../src/pages.ts';
import { construirApp } from '../stand-ins/construir.ts';
import { servirApp } from '../stand-ins/estatico.ts';
import { guionAparato } from '../stand-ins/handheld/guion.ts';
import { usuariosDemo } from '../stand-ins/kiv3/datos/usuarios.ts';
import { iniciarKiv3 } from '../stand-ins/kiv3/servidor.ts';
import { reloj } from './reloj.ts';

const conductor = 'http://127.0.0.1:8360';
const paciencia = 10_000;

/** The only one: the driver leads one browser at a time. */
let sesion = '';

/** Has the browser do something, as the WebDriver protocol of the W3C calls it. */
async function mandar<T>(orden: string, cuerpo: object = {}): Promise<T> {
  const respuesta = await fetch(`${conductor}/session${sesion}${orden}`, {
    method: 'POST',
    body: JSON.stringify(cuerpo),
  });
  const { value } = (await respuesta.json()) as { value: T & { message?: string } };
  if (!respuesta.ok) throw new Error(value.message);
  return value;
}

const ejecutar = <T>(script: string) => mandar<T>('/execute/sync', { script, args: [] });

/** Waits for it as long as a user would. */
async function buscar(value: string): Promise<string> {
  const hallado = await mandar<object>('/element', { using: 'css selector', value });
  return `/element/${Object.values(hallado)[0]}`;
}

const tocar = async (selector: string) => mandar(`${await buscar(selector)}/click`);
const escribir = async (selector: string, text: string) =>
  mandar(`${await buscar(selector)}/value`, { text });

const procesos: ChildProcess[] = [];

async function abrirNavegador(): Promise<void> {
  const pantalla = spawn('Xvfb', ['-displayfd', '3'], { stdio: ['ignore', 'ignore', 'inherit', 'pipe'] });
  procesos.push(pantalla);
  const signal = AbortSignal.timeout(paciencia);
  const [numero] = await once(pantalla.stdio[3] as Readable, 'data', { signal });
  // Root can't have the sandbox.
  const ajustes = { DISPLAY: `:${String(numero).trim()}`, WEBKIT_DISABLE_SANDBOX_THIS_IS_DANGEROUS: '1' };
  procesos.push(
    spawn('WebKitWebDriver', [`--port=${new URL(conductor).port}`], {
      env: { ...process.env, ...ajustes },
      stdio: 'ignore',
    }),
  );
  while (!(await fetch(conductor).catch(() => signal.aborted))) await pausa(50);
  const timeouts = { implicit: paciencia, pageLoad: paciencia, script: paciencia };
  const { sessionId } = await mandar<{ sessionId: string }>('', {
    capabilities: { alwaysMatch: { timeouts } },
  });
  sesion = `/${sessionId}`;
  await mandar('/window/rect', { width: 390, height: 844 });
}

/** Runs in the page: what its user is told there, or keeps him from going on. */
async function mirar(): Promise<string> {
  const { errores } = window as unknown as { errores: string[] };
  const dialogo = document.querySelector<HTMLDialogElement>('dialog[open]');
  if (dialogo) {
    // Unlike iPhones, WebKitGTK has no files for the device's databases.
    if (dialogo.textContent.includes('no puede guardar nada en el dispositivo'))
      dialogo.querySelector('button')?.click();
    return `says "${dialogo.textContent.replace(/\s+/g, ' ').trim()}"`;
  }
  const [error] = errores.filter((uno) => !uno.includes('OPFS'));
  if (error) return error;
  if (!performance.getEntriesByName('usable').length) return "doesn't begin";
  if (!localStorage.sesion_kiv) return 'ended the session';
  if (document.querySelector('#modmenuespera:not([hidden])')) return 'the veil stays';
  const { pending = [] } = await navigator.locks.query();
  return pending.some(({ name }) => name === 'bases-locales') ? 'waits for the files of another page' : '';
}

/** What still keeps the page's user after ten seconds; nothing once it has left him alone for a while. */
async function esperar(): Promise<string> {
  let estorbo = '';
  const fin = Date.now() + paciencia;
  for (let libre = 0; libre < 10 && Date.now() < fin; libre = estorbo ? 0 : libre + 1) {
    await pausa(100);
    estorbo = await ejecutar<string>(`return (${mirar})()`).catch(String);
  }
  return estorbo;
}

const anotarErrores = `
  window.errores = [];
  addEventListener('error', ({ message }) => errores.push(message));
  addEventListener('unhandledrejection', ({ reason }) => errores.push(String(reason)));
`;

/** Each page marks when it can be used. Without the mark of the last one, that of the next can be waited for. */
const olvidarPagina = 'performance.clearMarks();';

async function entrar(): Promise<void> {
  const [demo] = usuariosDemo;
  await tocar('#b_server[style*="opacity: 1"]');
  await escribir('#userid', `${demo?.codigo}`);
  await escribir('#usuario', `${demo?.usuario}`);
  await escribir('#contra', `${demo?.clave}`);
  await tocar('#bsiguiente');
  await buscar('#suc option');
  await ejecutar(olvidarPagina);
  await tocar('#b_empresa');
  const estorbo = await esperar();
  if (estorbo) throw new Error(`Nobody can log in: ${estorbo}`);
}

const carpeta = await mkdtemp(join(tmpdir(), 'webkit-'));
let nombradas = 0;
try {
  await construirApp(carpeta);
  const { direccion: ip_kiv } = await iniciarKiv3();
  const servidor = { nombre_server: 'Demo', serial: 'demo', ip_kiv };
  const aparato = await guionAparato({ plataforma: 'iOS' }, servidor);
  const app = await servirApp({ carpeta, inyectar: anotarErrores + reloj + aparato });
  await abrirNavegador();
  await mandar('/url', { url: `${app.direccion}/index.html` });
  await entrar();
  const pedidas = process.argv.slice(3);
  for (const nombre of pedidas.length ? pedidas : Object.keys(paginas)) {
    await ejecutar(`${olvidarPagina} location.href = '${nombre}.html'`);
    const estorbo = await esperar();
    if (!estorbo) continue;
    nombradas++;
    console.log(`${nombre}: ${estorbo}`);
  }
  if (!nombradas) console.log('Every page lets its user go on.');
} finally {
  for (const uno of procesos) uno.kill();
  await rm(carpeta, { recursive: true, force: true });
}
process.exit(nombradas ? 1 : 0);
