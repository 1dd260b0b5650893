export type TipoArchivo = 'imagen' | 'texto' | 'tabla' | 'pdf';

const tipos: Record<string, TipoArchivo> = {
  png: 'imagen',
  jpg: 'imagen',
  jpeg: 'imagen',
  gif: 'imagen',
  webp: 'imagen',
  svg: 'imagen',
  txt: 'texto',
  log: 'texto',
  json: 'texto',
  xml: 'texto',
  // The app's spreadsheets are text with tabs, whatever their name says.
  xls: 'tabla',
  csv: 'tabla',
  pdf: 'pdf',
};

/** How the device shows a file; nothing when none of its apps can. */
export function tipoDeArchivo(ruta: string): TipoArchivo | undefined {
  return tipos[ruta.split('.').at(-1)?.toLowerCase() ?? ''];
}
