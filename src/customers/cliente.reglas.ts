import { campos, type Ficha, type NombreCampo } from './cliente.campos.ts';
import { type Campo, cadenaZonas, type Textos as TextosDe } from './fichas.ts';

export type Textos = TextosDe<NombreCampo>;

/** Places may be codes of a list or free text, so their code is shown too. */
const lugares: string[] = ['municipio', 'colonia', 'localidad'];

/** A field as people read it: what its code stands for, and the code itself while nobody knows. */
export function textoVisible(ficha: Ficha, textos: Textos, nombre: NombreCampo): string {
  const codigo = String(ficha[nombre]);
  const texto = textos[nombre];
  if (lugares.includes(nombre)) return texto ? `${codigo} ${texto}` : codigo;
  // A zone that its list lacks shows nothing.
  if (cadenaZonas.includes(nombre as 'pais')) return texto ?? codigo;
  const { vacio = '' }: Campo = campos[nombre];
  return texto || codigo || vacio;
}
