/*
 * Makes up a trail of positions for a few tracked devices and stores them as activity rows. For
 * each device and day a random walk is generated from the device's own starting point, and the
 * days are flattened into one insert. The clock is read once and passed down, so today's trails
 * end at the same moment for the devices that report today.
 */
import type { Base } from '../motor/base.ts';
import { Azar, dia, horaDe } from './azar.ts';

/** Devices that are tracked: whose they are, what they are, where they set out and since how many days they are silent. */
const equipos = [
  {
    uuid: 'demo-ricardo',
    usuario: 2,
    fabr: 'samsung',
    mode: 'galaxy a15',
    nombre: 'Ruta norte',
    lat: 20.7211,
    lng: -103.3915,
    calla: 0,
  },
  {
    uuid: 'demo-ricardo-2',
    usuario: 2,
    fabr: 'zebra',
    mode: 'tc26',
    nombre: 'Terminal 4',
    lat: 20.6409,
    lng: -103.3115,
    calla: 0,
  },
  {
    uuid: 'demo-tomas',
    usuario: 5,
    fabr: 'apple',
    mode: 'iphone 13',
    nombre: 'iPhone de Tomás',
    lat: 20.6767,
    lng: -103.3475,
    calla: 0,
  },
  {
    uuid: 'demo-brenda',
    usuario: 6,
    fabr: 'motorola',
    mode: 'moto g54',
    nombre: 'Mostrador León',
    lat: 21.1221,
    lng: -101.6803,
    calla: 2,
  },
];

/**
 * Days counted back from today, today included. A device silent for 2 days gets six trails, from
 * two to seven days ago.
 */
const dias = 8;
const porDia = 90;

/** A week of positions: from customer to customer, with a while at each. */
export function llenarRecorridos(base: Base): void {
  const azar = new Azar(31);
  base.crearTabla('SRV_Equipos', { uuid: 'text', usuario: 'int', fabr: 'text', mode: 'text' });
  base.insertar(
    'SRV_Equipos',
    equipos.map(({ uuid, usuario, fabr, mode }) => ({ uuid, usuario, fabr, mode })),
  );
  const ahora = new Date();
  const filas = equipos.flatMap((equipo) =>
    Array.from({ length: dias - equipo.calla }, (_, n) =>
      recorrido(equipo, n + equipo.calla, ahora, azar),
    ).flat(),
  );
  base.insertar('Movil_Actividades', filas);
}

function recorrido(equipo: (typeof equipos)[number], antes: number, ahora: Date, azar: Azar) {
  // Past days end at 17:00, today at the current time, so no position lies in the future.
  const hasta = antes ? 17 * 3600 : ahora.getHours() * 3600 + ahora.getMinutes() * 60;
  // Starts at 08:00, or halfway to the end if that is earlier: at 06:00 today's trail runs from
  // 03:00 to 06:00.
  const desde = Math.min(8 * 3600, hasta / 2);
  let [lat, lng, rumbo] = [equipo.lat, equipo.lng, azar.entre(0, 359)];
  return Array.from({ length: porDia }, (_, n) => {
    // Of each 15 positions the last four are a stop: place and heading stay as they were and the
    // speed is 0.
    const parado = n % 15 > 10;
    if (!parado) {
      rumbo += azar.entre(-35, 35);
      lat += Math.cos((rumbo * Math.PI) / 180) * 0.002;
      lng += Math.sin((rumbo * Math.PI) / 180) * 0.002;
    }
    // The date is arbitrary, as the clock time is what counts; `Date` carries the seconds over
    // into hours. Dividing by `porDia - 1` puts the last position exactly at `hasta`.
    const hora = new Date(2000, 0, 1, 0, 0, desde + ((hasta - desde) * n) / (porDia - 1));
    return {
      Empresa: '01',
      codigo_dispositivo: equipo.uuid,
      codigo_secundario: equipo.nombre,
      codigo_usuario: equipo.usuario,
      Fecha: dia(-antes),
      Hora: horaDe(hora),
      Latitud: Number(lat.toFixed(6)),
      Longitud: Number(lng.toFixed(6)),
      Velocidad: parado ? 0 : azar.entre(20, 180) / 10,
      Orientacion: (rumbo + 720) % 360,
      Bateria: 100 - n,
      EnCarga: n > 70,
    };
  });
}
