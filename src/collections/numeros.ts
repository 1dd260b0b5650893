import { alerta } from '../shell/dialogs/dialogos.ts';
import { divisas } from '../shell/numeros.ts';
import { type CobroGuardado, conNumero, guardados, leerCobro } from './guardados.datos.ts';
import { preguntarCobro } from './seguimiento.ts';

/** Writes down what became of a collection in the server's queue. False while nobody can tell. */
async function resolver(fila: CobroGuardado): Promise<boolean> {
  const fin = await preguntarCobro(fila.cola);
  if (fin?.fin === 'aceptado') await guardados.numerar(fila.id, conNumero(fin.numero, fila));
  if (fin?.fin !== 'rechazado') return fin !== undefined;
  // A queue may have forgotten what it did long ago, so only its user can say whether the money is there.
  await guardados.devolver(fila.id, `${fila.fecha_cobro} ${fila.hora.replace(/\b\d\b/g, '0$&')}`);
  alerta(
    `El KIV3 no confirmó el cobro de ${leerCobro(fila).cliente.nombre} por ${divisas(fila.valor)}: ${fin.motivo}\n\nQuedó de nuevo en "Cobros por confirmar". Búscalo en el KIV3 antes de enviarlo otra vez.`,
  );
  return true;
}

let buscando = false;
let proxima: ReturnType<typeof setTimeout> | undefined;

/**
 * Asks for the numbers that didn't come while their collectors waited, now and from time to time as long as the page is
 * open. `alSaber` runs when some are known.
 */
export async function buscarNumeros(alSaber: () => void): Promise<void> {
  if (buscando) return;
  buscando = true;
  clearTimeout(proxima);
  try {
    const filas = await guardados.sinNumerar();
    let sabidos = 0;
    for (const fila of filas) if (await resolver(fila)) sabidos++;
    if (sabidos < filas.length) proxima = setTimeout(buscarNumeros, 15_000, alSaber);
    if (sabidos) alSaber();
  } finally {
    buscando = false;
  }
}
