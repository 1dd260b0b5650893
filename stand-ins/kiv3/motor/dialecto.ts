/**
 * The server's SQL dialect, rewritten for SQLite. The text is cut into tokens first, so that nothing inside a
 * quoted text is ever taken for a part of the statement.
 */
export type Tipo = 'texto' | 'entero' | 'real' | 'fecha' | 'logico' | 'imagen';

interface Traduccion {
  accion: 'SELECT' | 'INSERT' | 'UPDATE' | 'DELETE';
  sql: string;
  /** Types of the result variables after INTO, one for each column. Empty when the statement changes data. */
  tipos: Tipo[];
}

type Clase = 'texto' | 'nombre' | 'variable' | 'palabra' | 'numero' | 'signo';
interface Pieza {
  clase: Clase;
  texto: string;
}

const pieza =
  /(?<texto>'(?:[^']|'')*')|(?<nombre>\[[^\]]*\])|(?<variable>:\w+)|(?<palabra>[\p{L}_][\p{L}\p{N}_]*)|(?<numero>\d*\.?\d+)|(?<signo><>|<=|>=|!=|\|\||[^\s])/gu;

function cortar(sentencia: string): Pieza[] {
  return Array.from(sentencia.matchAll(pieza), ({ groups = {} }) => {
    const [clase, texto] = Object.entries(groups).find(([, valor]) => valor !== undefined) as [Clase, string];
    if (texto === "'") throw new Error('un texto entre comillas no termina');
    return { clase, texto };
  });
}

const es = (una: Pieza | undefined, palabra: string) =>
  una?.clase === 'palabra' && una.texto.toUpperCase() === palabra;

const ultima = (piezas: Pieza[], palabra: string) => piezas.map((una) => es(una, palabra)).lastIndexOf(true);

const tiposPorLetra: Record<string, Tipo> = {
  t: 'texto',
  l: 'entero',
  r: 'real',
  d: 'fecha',
  b: 'logico',
  p: 'imagen',
};

function tipoDe({ texto }: Pieza): Tipo {
  const letra = /^:a([a-z])Gen\d+$/i.exec(texto)?.[1]?.toLowerCase() ?? '';
  const tipo = tiposPorLetra[letra];
  if (!tipo) throw new Error(`variable de resultado desconocida: ${texto}`);
  return tipo;
}

/** Cuts `INTO :atGen1, :alGen2` off the end. */
function separarInto(piezas: Pieza[]): [consulta: Pieza[], tipos: Tipo[]] {
  const into = ultima(piezas, 'INTO');
  if (into < 0) throw new Error('falta INTO con las variables de resultado');
  const variables = piezas.slice(into + 1);
  const separadas = variables.every((una, n) => (n % 2 ? una.texto === ',' : una.clase === 'variable'));
  if (!separadas || variables.length % 2 === 0) throw new Error('INTO espera variables separadas por comas');
  return [piezas.slice(0, into), variables.filter((_, n) => n % 2 === 0).map(tipoDe)];
}

/** Turns `{FN nombre(...) AS tipo}` into `nombre(...)`. */
function llamarFunciones(piezas: Pieza[]): Pieza[] {
  const abre = piezas.findIndex(({ texto }) => texto === '{');
  if (abre < 0) return piezas;
  const cierra = piezas.findIndex(({ texto }, n) => n > abre && texto === '}');
  const como = ultima(piezas.slice(0, cierra), 'AS');
  if (!es(piezas[abre + 1], 'FN') || como < abre) throw new Error('se espera {FN nombre(...) AS tipo}');
  return [
    ...piezas.slice(0, abre),
    ...piezas.slice(abre + 2, como),
    ...llamarFunciones(piezas.slice(cierra + 1)),
  ];
}

/** Booleans are kept as the texts that the server answers, so that `= true` and `= 'true'` mean the same. */
const logicoComoTexto = (una: Pieza): Pieza =>
  es(una, 'TRUE') || es(una, 'FALSE') ? { clase: 'texto', texto: `'${una.texto.toLowerCase()}'` } : una;

const acciones = ['SELECT', 'INSERT', 'UPDATE', 'DELETE'] as const;

export function traducir(sentencia: string): Traduccion {
  const piezas = cortar(sentencia);
  if (piezas.at(-1)?.texto === ';') piezas.pop();
  const accion = acciones.find((una) => es(piezas[0], una));
  if (!accion) throw new Error('la sentencia no empieza con SELECT, INSERT, UPDATE o DELETE');
  if (piezas.some(({ clase, texto }) => clase === 'signo' && texto === ';'))
    throw new Error('solo se admite una sentencia');
  const [resto, tipos] = accion === 'SELECT' ? separarInto(piezas) : [piezas, []];
  const sql = llamarFunciones(resto)
    .map((una) => logicoComoTexto(una).texto)
    .join(' ');
  return { accion, sql, tipos };
}
