/** An amount as opportunities show it: "." between thousands, and its decimals, as many as it has, after ",". */
export function formatearNumero(valor: number): string {
  const [entera = '', decimales] = String(valor).split('.');
  const agrupada = entera.replace(/\B(?=(\d{3})+$)/g, '.');
  return decimales ? `${agrupada},${decimales}` : agrupada;
}
