import { carpeta } from '../platform/archivos.ts';
import { noReponer, olvidarCopia } from '../platform/copia.ts';
import { abrirBase, borrarBase } from '../platform/sqlite.ts';
import { empresaMiniaturas, enMiniaturas } from '../shell/list/modcache.datos.ts';

/** Kinds of cached pictures that can be cleared by themselves; "todos" is all of all companies. */
export const categorias = {
  todos: 'Total',
  I: 'Productos',
  C: 'Clientes',
  ACTV: 'Activos fijos',
  User_FP: 'Usuarios',
};
export type CategoriaMiniaturas = keyof typeof categorias;

/** How many characters the cached pictures take, of the session's company and of all. */
export async function tamanosMiniaturas(): Promise<Record<CategoriaMiniaturas, number>> {
  const [total, porCategoria = []] = await enMiniaturas('SELECT sum(tam) suma FROM miniaturas', [
    'SELECT cat, sum(tam) suma FROM miniaturas WHERE emp = ? GROUP BY cat',
    empresaMiniaturas(),
  ]);
  const sumas = new Map(porCategoria.map(({ cat, suma }) => [cat, Number(suma)]));
  const suma = (cat: string) => sumas.get(cat) ?? 0;
  return {
    todos: Number(total?.[0]?.suma ?? 0),
    I: suma('I'),
    C: suma('C'),
    ACTV: suma('ACTV'),
    User_FP: suma('User_FP'),
  };
}

export async function borrarMiniaturas(categoria: CategoriaMiniaturas): Promise<void> {
  // Without its rows the file would stay as large as it was.
  if (categoria === 'todos') await borrarBase('miniaturas.db');
  else
    await enMiniaturas(['DELETE FROM miniaturas WHERE emp = ? AND cat = ?', empresaMiniaturas(), categoria]);
}

/** Where orders and quotations are kept, of all servers, companies and branches. */
const documentos = ['pedidos_movil.db', 'cotizacion_movil.db'];

/** How many orders and quotations wait on the device to be sent. */
export async function documentosSinEnviar(): Promise<number> {
  const cuentas = documentos.map(async (archivo) => {
    const base = abrirBase(archivo);
    const [tabla] = await base.ejecutar(`SELECT 1 FROM sqlite_master WHERE name = 'Pendientes'`);
    return tabla ? Number((await base.ejecutar('SELECT count(*) n FROM Pendientes'))[0]?.n) : 0;
  });
  return (await Promise.all(cuentas)).reduce((suma, una) => suma + una, 0);
}

async function borrarConCopia(archivo: string): Promise<void> {
  await borrarBase(archivo);
  // A full device may refuse this, and loses nothing else by it.
  await noReponer(archivo).catch(() => {});
  olvidarCopia(archivo);
}

/** Orders, quotations and visits. Collections stay: they are money. */
export async function borrarPedidos(): Promise<void> {
  for (const archivo of documentos) await borrarConCopia(archivo);
  await abrirBase('cobros_movil1.db').ejecutar('DROP TABLE IF EXISTS Visitas');
}

export const borrarCarritos = (): Promise<void> => borrarConCopia('carritos.db');

export async function borrarTodo(): Promise<void> {
  await borrarBase('miniaturas.db');
  await borrarCarritos();
  await borrarPedidos();
  await borrarBase('mensajes.db');
}

/** What the support tickets downloaded: their documents, and the files of their history. */
const descargas = [carpeta('casos'), carpeta('casos', 'historia')];

export interface Archivo {
  nombre: string;
  tamano: number;
}

export async function archivosDescargados(): Promise<Archivo[]> {
  const listas = descargas.map(async (lugar) => {
    const nombres = await lugar.listar();
    return Promise.all(
      nombres.map(async (nombre) => ({ nombre, tamano: (await lugar.leer(nombre))?.size ?? 0 })),
    );
  });
  return (await Promise.all(listas)).flat();
}

export async function borrarArchivos(): Promise<void> {
  for (const lugar of descargas) for (const nombre of await lugar.listar()) await lugar.borrar(nombre);
}
