/** Shows an address of a record on the map, from the country down, in place of the view `div`. */
export async function verDireccion(div: string, titulo: string, ...partes: string[]): Promise<void> {
  const { modmapa } = await import('./modmapa.ts');
  modmapa.fn.geo_dir(div, `'${partes.join(',')}'`, titulo);
}
