// Makes a fresh clone ready: the packages of the lock file and, with --navegador, a Chromium for the screen
// tests. Runs before anything is installed, so it uses nothing but Node itself.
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

if (process.argv.includes('--navegador') && !buscarNavegador()) {
  const puedeInstalar = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');
  if (puedeInstalar) {
    console.log('Installing Chromium for the screen tests ...');
    correr('apt-get', ['update', '-qq']);
    correr('apt-get', ['install', '-y', '-qq', 'chromium-headless-shell']);
  }
  if (!buscarNavegador()) {
    console.error(
      'The screen tests need Chromium and none was found. Install it (Debian: apt-get install chromium-headless-shell) ' +
        'or put the full path of a Chromium or Chrome into the environment variable CHROMIUM.',
    );
    process.exit(1);
  }
}
