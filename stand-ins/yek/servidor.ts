import { copiaDe, crearTablas } from '../kiv3/datos/index.ts';
import { llenarYek, type PersonaYek } from '../kiv3/datos/yek.ts';
import { iniciarServidor, type ServidorDatos } from '../kiv3/motor/servidor.ts';
import { casos } from '../kiv3/servicios/casos.ts';
import { sentencias } from '../kiv3/servicios/sentencias.ts';
import { yek } from '../kiv3/servicios/yek.ts';

/** Users of this server; the first is also a user of the KIV3 server. */
const personasYek: PersonaYek[] = [
  {
    id: 205,
    login: 'tomas',
    clave: 'externo',
    nombres: 'Tomás',
    apellidos: 'Villaseñor Ortega',
    cargo: 'Ejecutivo de cuentas clave',
    supervisa: [205, 214],
    empresas: ['7'],
  },
  {
    id: 214,
    login: 'irene',
    clave: 'soporte',
    nombres: 'Irene',
    apellidos: 'Macías Lugo',
    cargo: 'Soporte a clientes',
    empresas: ['7'],
  },
];

/** A second server of its own, with its own users, tickets and agenda. */
export const iniciarYek = ({ puerto = 0 } = {}): Promise<ServidorDatos> =>
  iniciarServidor(
    copiaDe('yek', (base) => {
      crearTablas(base, ['yek']);
      llenarYek(base, personasYek);
    }),
    [sentencias, yek, casos],
    puerto,
  );
