/**
 * Whoever loads this lives through the same day as all the tests, the stand-ins and the browser: on some days the app warns
 * or asks something that it doesn't on others. `DIA=2026-12-31T23:50 npm test` tries another one.
 */
const dia = process.env.DIA ?? '2026-03-18T10:00';
process.env.DIFERENCIA ??= String(new Date(dia).getTime() - Date.now());

/** Also runs in the page, so it stands alone. */
function adelantar(diferencia: number): void {
  const { now } = Date;
  if (now.name === 'deEseDia') return;
  Date.now = function deEseDia() {
    return now() + diferencia;
  };
  globalThis.Date = new Proxy(Date, {
    construct: (fecha, valores, nueva) =>
      Reflect.construct(fecha, valores.length ? valores : [fecha.now()], nueva),
  });
}

/** Has a page go by the same clock. */
export const reloj = `(${adelantar})(${process.env.DIFERENCIA});`;

adelantar(Number(process.env.DIFERENCIA));
