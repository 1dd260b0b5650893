/**
 * Addresses and keys of services outside the company's own server. The build takes them from environment
 * variables of the same names; an empty address switches its service off.
 */
const entorno = import.meta.env;

/** Where the `labels` edition logs in. */
export const servidorEtiquetas: string = entorno.VITE_SERVIDOR_ETIQUETAS ?? '';

/** The maker's usage-log service. */
export const servicioUso: string = entorno.VITE_SERVICIO_USO ?? '';

/**
 * The server on the company's network that hands labels to its printers, and the printer that test labels go to, where
 * the device was told no others.
 */
export const servidorImpresion: string = entorno.VITE_SERVIDOR_IMPRESION ?? '';
export const impresoraPrueba: string = entorno.VITE_IMPRESORA_PRUEBA ?? '';

/** Version text of this build, shown and compared where no phone container tells one. */
export const versionApp: string = entorno.VITE_VERSION ?? '1.0.0';

/** The map vendor's service that finds addresses and positions, and the key to it. */
export const servicioMapas: string = entorno.VITE_SERVICIO_MAPAS ?? '';
export const claveMapas: string = entorno.VITE_CLAVE_MAPAS ?? '';

/** Address of the map's tiles, with {z}, {x} and {y} in it, and whom they are owed to. */
export const teselasMapa: string = entorno.VITE_TESELAS_MAPA ?? '';
export const creditoMapa: string = entorno.VITE_CREDITO_MAPA ?? '';

/** Address of the map vendor's script, which finds the best order of a route's stops, and the key to it. */
export const guionMapas: string = entorno.VITE_GUION_MAPAS ?? '';
export const claveGuionMapas: string = entorno.VITE_CLAVE_GUION_MAPAS ?? '';

/** Where every delivery route begins and ends: its address, and its position as latitude and longitude with a comma. */
export const direccionDeposito: string = entorno.VITE_DIRECCION_DEPOSITO ?? '';
export const posicionDeposito: string = entorno.VITE_POSICION_DEPOSITO ?? '';
