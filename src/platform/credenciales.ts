import { cajon } from './cajon.ts';

/**
 * Remembered passwords, at most one for each server key. They are stored encrypted under a key that the browser
 * never hands out, apart from the key-value store. Where the page has no cryptography (an address without https
 * that isn't this machine) nothing is remembered.
 */
const usar = cajon('credenciales');

interface Guardada {
  iv: Uint8Array<ArrayBuffer>;
  datos: ArrayBuffer;
}

async function llave(): Promise<CryptoKey> {
  const guardada = await usar<CryptoKey | undefined>('readonly', (a) => a.get('llave'));
  if (guardada) return guardada;
  const nueva = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  await usar('readwrite', (a) => a.put(nueva, 'llave'));
  return nueva;
}

const registro = (servidor: string) => `clave:${servidor}`;

export async function recordarClave(servidor: string, clave: string): Promise<void> {
  if (!globalThis.crypto?.subtle) return;
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const datos = await crypto.subtle.encrypt(
    { name: 'AES-GCM', iv },
    await llave(),
    new TextEncoder().encode(clave),
  );
  await usar('readwrite', (a) => a.put({ iv, datos } satisfies Guardada, registro(servidor)));
}

/** The remembered password, or the empty text when there is none that can be read. */
export async function claveRecordada(servidor: string): Promise<string> {
  try {
    const guardada = await usar<Guardada | undefined>('readonly', (a) => a.get(registro(servidor)));
    if (!guardada) return '';
    const datos = await crypto.subtle.decrypt(
      { name: 'AES-GCM', iv: guardada.iv },
      await llave(),
      guardada.datos,
    );
    return new TextDecoder().decode(datos);
  } catch {
    return '';
  }
}

export async function olvidarClave(servidor: string): Promise<void> {
  await usar('readwrite', (a) => a.delete(registro(servidor)));
}
