/*
 * Simulates long processes through a counter in SRV_Procesos, one row per service. The command exe
 * sets AVANCE to 1, each later question for progress adds PASO up to 101, and fin hands over the
 * result and sets it back to 0. No work runs between the calls, so a process moves only when it is
 * asked about.
 */
import type { Area, Servicio } from '../motor/servidor.ts';

interface Estado {
  AVANCE: number;
  PASO: number;
  AVISO: string;
  USUARIOS: number;
}

interface Proceso {
  /** What it says of its steps, where it does. */
  pasos: string[];
  fin: string;
}

const procesos: Record<string, Proceso> = {
  Cnvr_mnd: {
    pasos: ['Leyendo asientos', 'Convirtiendo asientos', 'Guardando asientos'],
    fin: 'Asientos convertidos: 128|Asientos sin cambio: 4|Errores: 0',
  },
  revalorizacion: { pasos: [], fin: '214 productos revalorizados' },
};

/** A process that takes long: it is started, asked how far it is, and tells its end once. */
const proceso =
  (servicio: string, { pasos, fin }: Proceso): Servicio =>
  ({ valor, base, peticion }) => {
    const [estado] = base.filas<Estado>('SELECT * FROM SRV_Procesos WHERE SERVICIO = ?', [servicio]);
    const { AVANCE = 0, PASO = 0, AVISO = '', USUARIOS = 0 } = estado ?? {};
    const avanzar = (hasta: number) =>
      base.ejecutar('UPDATE SRV_Procesos SET AVANCE = ? WHERE SERVICIO = ?', [hasta, servicio]);
    const orden = valor('vComan').toLowerCase();
    // A notice comes before the other commands, even a new start; only fin gets past it.
    if (AVISO && orden !== 'fin') return [{ c1: 'Error', c2: AVISO }];
    if (orden === 'fcount_users') return [{ c1: 'Usuarios', c2: String(USUARIOS) }];
    if (orden === 'exe') {
      if (AVANCE) return [{ c1: 'Error', c2: 'Ya hay un proceso en marcha' }];
      avanzar(1);
      const pedido = peticion.consulta.replace(/^.*?vComan=/, '');
      base.insertar('SRV_Procesos_Inicios', [{ SERVICIO: servicio, PEDIDO: pedido }]);
      return [{ c1: 'OK', c2: 'Proceso iniciado' }];
    }
    if (orden === 'fin') {
      if (AVANCE < 101) return [{ c1: '', c2: '' }];
      avanzar(0);
      return [{ c1: 'Fin', c2: fin }];
    }
    // The answer tells the value read before this step. With PASO 40 the questions after a start
    // give 1, 41, 81 and 101; at 41 of 101, three texts give index 1, the second.
    if (AVANCE) avanzar(Math.min(101, AVANCE + PASO));
    const paso = AVANCE && AVANCE < 101 ? pasos[Math.floor((AVANCE / 101) * pasos.length)] : '';
    return [
      { c1: 'Avance', c2: String(AVANCE) },
      { c1: 'Mensaje', c2: paso ?? '' },
    ];
  };

export const procesosLargos: Area = {
  servicios: Object.fromEntries(
    Object.entries(procesos).map(([nombre, uno]) => [nombre, proceso(nombre, uno)]),
  ),
};
