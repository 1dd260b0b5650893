import { escuchar, type Servidor } from '../kiv3/motor/http.ts';

/** The maker's usage-log service. What the app reported is in `peticiones`. */
export async function iniciarUso({ puerto = 0 } = {}): Promise<Servidor> {
  let registros = 0;
  return escuchar(puerto, ({ servicio }) => {
    if (servicio === 'nav/log') return { ID: ++registros };
    return servicio === 'nav/reg' ? 'OK' : undefined;
  });
}
