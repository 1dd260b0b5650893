// Makes a fresh clone ready: the packages of the lock file and, with --navegador, a Chromium for the screen
// tests, or with --webkit a WebKitGTK. Runs before anything is installed, so it uses nothing but Node itself.
import { spawnSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';
import { buscarNavegador } from './navegador.mjs';

const instalado = 'node_modules/.package-lock.json';

/** @param {string} orden @param {string[]} argumentos */
function correr(orden, argumentos) {
  const { status } = spawnSync(orden, argumentos, { stdio: 'inherit', shell: process.platform === 'win32' });
  return status === 0;
}

if (!existsSync(instalado) || statSync('package-lock.json').mtimeMs > statSync(instalado).mtimeMs) {
  console.log('Installing the packages of package-lock.json ...');
  if (!correr('npm', ['ci', '--loglevel=error'])) process.exit(1);
}

/**
 * Installs packages of the system where that is allowed, and ends with what to do where it isn't.
 * @param {() => unknown} hay @param {string[]} paquetes @param {string} falta
 */
function exigir(hay, paquetes, falta) {
  if (hay()) return;
  if (process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    console.log(`Installing ${paquetes.join(' and ')} ...`);
    correr('apt-get', ['update', '-qq']);
    correr('apt-get', ['install', '-y', '-qq', ...paquetes]);
  }
  if (hay()) return;
  console.error(falta);
  process.exit(1);
}

if (process.argv.includes('--navegador'))
  exigir(
    buscarNavegador,
    ['chromium-headless-shell'],
    'The screen tests need Chromium and none was found. Install it (Debian: apt-get install chromium-headless-shell) ' +
      'or put the full path of a Chromium or Chrome into the environment variable CHROMIUM.',
  );

if (process.argv.includes('--webkit'))
  exigir(
    () => ['WebKitWebDriver', 'Xvfb'].every((programa) => !spawnSync(programa, ['-help']).error),
    ['webkit2gtk-driver', 'xvfb'],
    'This needs WebKitWebDriver and Xvfb. Install them (Debian: apt-get install webkit2gtk-driver xvfb).',
  );
