// Runs a TypeScript program of the project through Vite, because Node 20 reads no TypeScript itself.
import { resolve } from 'node:path';
import { runnerImport } from 'vite';

const programa = process.argv[2];
if (!programa) throw new Error('Usage: node scripts/ejecutar.mjs <program.ts>');
await runnerImport(resolve(programa), { configFile: false, logLevel: 'warn' });
