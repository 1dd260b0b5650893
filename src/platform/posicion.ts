import { puente } from './puente.ts';

/** Where the device was, in degrees, and when, in milliseconds since 1970. */
export interface Lugar {
  lat: number;
  long: number;
  time: number;
}

/** A position that is older, in milliseconds, doesn't tell where the device is. */
const vigencia = 60_000;

async function medir(limite: number, precisa: boolean): Promise<Lugar> {
  if (puente?.ubicacion) {
    const { latitud, longitud, momento = Date.now() } = await puente.ubicacion.actual({ limite, precisa });
    if (Date.now() - momento > vigencia) throw new Error('The device only knows where it was');
    return { lat: latitud, long: longitud, time: momento };
  }
  const { coords, timestamp } = await new Promise<GeolocationPosition>((listo, fallo) =>
    navigator.geolocation.getCurrentPosition(listo, fallo, { timeout: limite, enableHighAccuracy: precisa }),
  );
  return { lat: coords.latitude, long: coords.longitude, time: timestamp };
}

/** How many milliseconds a user has to allow a browser to measure, where it asks him first. */
async function paraPermitir(): Promise<number> {
  if (puente?.ubicacion) return 0;
  const permiso = await navigator.permissions?.query({ name: 'geolocation' }).catch(() => undefined);
  return permiso?.state === 'prompt' ? 20_000 : 0;
}

/**
 * One position, or nothing when the device has none within so many milliseconds or may not tell it. Where its user is
 * asked first, he has time to answer.
 */
export async function posicionActual(limite: number, precisa = false): Promise<Lugar | undefined> {
  const plazo = limite + (await paraPermitir());
  const tarde = new Promise<undefined>((listo) => setTimeout(listo, plazo));
  return Promise.race([medir(limite, precisa).catch(() => undefined), tarde]);
}
