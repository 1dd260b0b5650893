export type Orden = 'barras' | 'siguiente' | 'anterior' | 1 | 2 | 3 | 'ayuda' | 'cerrar';

/** What a shopper may say, however the device spells it. Of several orders in a phrase the last of this list counts. */
const frases: [orden: Orden, dichos: string[]][] = [
  ['barras', ['codigo', 'código', 'codig de barra']],
  ['siguiente', ['siguiente']],
  ['anterior', ['anterior']],
  [1, ['imagen uno', 'imagen 1', 'imagen-1']],
  [2, ['imagen dos', 'imagen 2', 'imagen-2']],
  [3, ['imagen tres', 'imagen 3', 'imagen-3']],
  ['ayuda', ['ayuda']],
  ['cerrar', ['cerrar']],
];

/** What a phrase asks the kiosk for, if anything. */
export function ordenDe(frase: string): Orden | undefined {
  const dicha = frase.toLowerCase();
  return frases.filter(([, dichos]) => dichos.some((uno) => dicha.includes(uno))).at(-1)?.[0];
}
