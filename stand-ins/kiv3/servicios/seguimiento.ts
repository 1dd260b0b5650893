import type { Registro } from '../../handheld/ubicacion.ts';
import { diaDe, horaDe } from '../datos/azar.ts';
import type { Area, Llamada } from '../motor/servidor.ts';

/** A position of the device with the fields that the login gives to every one. */
type Posicion = Registro & Record<'emp_id' | 'device_id' | 'user_id' | 'cod_rel', string>;

/** Stores a batch of positions. One that comes again, because its first answer was lost, counts once. */
function movil_act({ base, peticion }: Llamada): string {
  for (const registro of (JSON.parse(peticion.cuerpo) as Posicion[]).map(actividad)) {
    const { codigo_dispositivo, Fecha, Hora, Latitud, Longitud } = registro;
    const [guardado] = base.filas(
      `SELECT 1 FROM Movil_Actividades
       WHERE codigo_dispositivo = ? AND Fecha = ? AND Hora = ? AND Latitud = ? AND Longitud = ?`,
      [codigo_dispositivo, Fecha, Hora, Latitud, Longitud],
    );
    if (!guardado) base.insertar('Movil_Actividades', [registro]);
  }
  return 'OK';
}

function actividad(posicion: Posicion) {
  const momento = new Date(posicion.fecha);
  return {
    Empresa: posicion.emp_id,
    codigo_dispositivo: posicion.device_id,
    codigo_secundario: posicion.cod_rel,
    codigo_usuario: posicion.user_id,
    Fecha: diaDe(momento),
    Hora: horaDe(momento),
    Latitud: posicion.latitud,
    Longitud: posicion.longitud,
    Altitud: posicion.altitud,
    Velocidad: posicion.velocidad,
    Orientacion: posicion.rumbo,
    Bateria: posicion.bateria,
    EnCarga: posicion.enCarga,
  };
}

/** The devices that a user has registered. */
const user_equi = ({ base, valor }: Llamada) =>
  base.filas('SELECT uuid, fabr, mode FROM SRV_Equipos WHERE usuario = ?', [Number(valor('vUsr'))]);

export const seguimiento: Area = {
  servicios: { movil_act, user_equi, Mov_Acceso_Update: () => 'OK' },
};
