import { versionApp } from '../entorno.ts';
import { almacen } from '../platform/almacen.ts';
import { enDispositivo } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';

export type ClaveEdicion =
  | 'full'
  | 'advanced'
  | 'standard'
  | 'management'
  | 'store'
  | 'systems'
  | 'assets'
  | 'routes'
  | 'manufacturing'
  | 'crm'
  | 'kiosk'
  | 'warehouses'
  | 'sales'
  | 'entry'
  | 'labels';

/** What a build of the app is and does otherwise than the others. A switch that isn't named is off. */
export interface Edicion {
  /** Kept in the key `app`; tells the two brands of an edition apart. */
  clave: string;
  edicion: ClaveEdicion;
  segundaMarca?: true;
  /** Package identifier of its build. */
  paquete: string;
  /** Short code, kept in `app_Slice` and sent with the usage logs. */
  corto: string;
  nombre: string;
  /** Slides of the tutorial, counted from 0, that show the close button. */
  tutorial?: [primera: number, ultima: number];
  sinAvisosPush?: true;
  /** The push notices leave the number on the app's icon alone. */
  sinInsignia?: true;
  /** Needs a KIV3 server of version 21 or newer. */
  servidor21?: true;
  rastreo?: true;
  /** Works with the second server: CRM, calendar, projects and tickets. */
  segundoServidor?: true;
  entradasUbicacion?: true;
  ticketsEnInicio?: true;
  avisosPaneles?: true;
  /** On iOS the home screen ends the session of a tracked user who gave no position. */
  exigeUbicacion?: true;
  logoZpl?: true;
}

/** The version of the running build. */
export const versionInstalada = puente?.aplicacion.version ?? versionApp;

const guia: [number, number] = [1, 8];

export const ediciones: Edicion[] = [
  {
    clave: 'full',
    edicion: 'full',
    paquete: 'com.kiv3.movil.full',
    corto: 'FU',
    nombre: 'KIV3 Móvil',
    tutorial: guia,
    rastreo: true,
    segundoServidor: true,
    entradasUbicacion: true,
    ticketsEnInicio: true,
    avisosPaneles: true,
    exigeUbicacion: true,
  },
  {
    clave: 'advanced',
    edicion: 'advanced',
    paquete: 'com.kiv3.movil.advanced',
    corto: 'AV',
    nombre: 'KIV3 Avanzado',
    tutorial: guia,
    rastreo: true,
    segundoServidor: true,
    entradasUbicacion: true,
    ticketsEnInicio: true,
    exigeUbicacion: true,
  },
  {
    clave: 'standard',
    edicion: 'standard',
    paquete: 'com.kiv3.movil.standard',
    corto: 'ST',
    nombre: 'KIV3 Estándar',
    tutorial: guia,
    segundoServidor: true,
  },
  {
    clave: 'management',
    edicion: 'management',
    paquete: 'com.kiv3.movil.management',
    corto: 'GE',
    nombre: 'KIV3 Gerencia',
    tutorial: [1, 7],
    servidor21: true,
    avisosPaneles: true,
  },
  {
    clave: 'store',
    edicion: 'store',
    paquete: 'com.kiv3.movil.store',
    corto: 'TI',
    nombre: 'KIV3 Tienda',
    tutorial: guia,
    servidor21: true,
  },
  {
    clave: 'store2',
    edicion: 'store',
    segundaMarca: true,
    paquete: 'com.kiv3.aliado.store',
    corto: 'TI2',
    nombre: 'Aliado Tienda',
    tutorial: guia,
  },
  {
    clave: 'systems',
    edicion: 'systems',
    paquete: 'com.kiv3.movil.systems',
    corto: 'SI',
    nombre: 'KIV3 Sistemas',
    tutorial: guia,
  },
  {
    clave: 'systems2',
    edicion: 'systems',
    segundaMarca: true,
    paquete: 'com.kiv3.aliado.systems',
    corto: 'SI2',
    nombre: 'Aliado Sistemas',
    tutorial: guia,
    sinInsignia: true,
  },
  {
    clave: 'assets',
    edicion: 'assets',
    paquete: 'com.kiv3.movil.assets',
    corto: 'AF',
    nombre: 'KIV3 Activos',
    tutorial: guia,
    servidor21: true,
  },
  {
    clave: 'routes',
    edicion: 'routes',
    paquete: 'com.kiv3.movil.routes',
    corto: 'RU',
    nombre: 'KIV3 Rutas',
    tutorial: guia,
    servidor21: true,
  },
  {
    clave: 'manufacturing',
    edicion: 'manufacturing',
    paquete: 'com.kiv3.movil.manufacturing',
    corto: 'MA',
    nombre: 'KIV3 Manufactura',
    tutorial: guia,
  },
  {
    clave: 'crm',
    edicion: 'crm',
    paquete: 'com.kiv3.movil.crm',
    corto: 'CR',
    nombre: 'KIV3 CRM',
    tutorial: guia,
    segundoServidor: true,
  },
  {
    clave: 'kiosk',
    edicion: 'kiosk',
    paquete: 'com.kiv3.movil.kiosk',
    corto: 'KI',
    nombre: 'KIV3 Kiosco',
    sinAvisosPush: true,
    sinInsignia: true,
    servidor21: true,
  },
  {
    clave: 'kiosk2',
    edicion: 'kiosk',
    segundaMarca: true,
    paquete: 'com.kiv3.aliado.kiosk',
    corto: 'KI2',
    nombre: 'Aliado Kiosco',
    sinAvisosPush: true,
  },
  {
    clave: 'warehouses',
    edicion: 'warehouses',
    paquete: 'com.kiv3.movil.warehouses',
    corto: 'BO',
    nombre: 'KIV3 Bodegas',
    servidor21: true,
    logoZpl: true,
  },
  {
    clave: 'sales',
    edicion: 'sales',
    paquete: 'com.kiv3.movil.sales',
    corto: 'VE',
    nombre: 'KIV3 Ventas',
    rastreo: true,
  },
  {
    clave: 'sales2',
    edicion: 'sales',
    segundaMarca: true,
    paquete: 'com.kiv3.aliado.sales',
    corto: 'VE2',
    nombre: 'Aliado Ventas',
  },
  {
    clave: 'entry',
    edicion: 'entry',
    paquete: 'com.kiv3.movil.entry',
    corto: 'IN',
    nombre: 'KIV3 Inicial',
    exigeUbicacion: true,
  },
  {
    clave: 'labels',
    edicion: 'labels',
    paquete: 'com.kiv3.movil.labels',
    corto: 'ET',
    nombre: 'KIV3 Etiquetas',
    sinAvisosPush: true,
    sinInsignia: true,
  },
];

const [completa] = ediciones as [Edicion];

/** The edition of this build; a desktop browser always has the full one. */
export function edicionActual(): Edicion {
  if (!enDispositivo) return completa;
  return ediciones.find(({ clave }) => clave === almacen.leer('app')) ?? completa;
}

/** Whether the build is the one for labels, which orders nothing. */
export const esEtiquetas = (): boolean => edicionActual().edicion === 'labels';
