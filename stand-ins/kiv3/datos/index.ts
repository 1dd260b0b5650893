/*
 * Builds the demo database: it creates the tables that a tab-separated list names, runs one filler
 * per area over them and keeps the exported bytes by name, so the work is done once per variant.
 * `baseDemo` asks `copiaDe` for the normal or the large variant, and the first request for either
 * pays for the build. The order of `areas` matters, because some fillers read what others
 * inserted: orders need products, and the warehouse's progress needs orders.
 */
import { readFileSync } from 'node:fs';
import { Base, type TipoColumna } from '../motor/base.ts';
import { llenarActivos } from './activos.ts';
import { llenarAjenos } from './ajenos.ts';
import { llenarBancos, llenarProcesos } from './bancos.ts';
import { llenarCajas } from './cajas.ts';
import { llenarClientes } from './clientes.ts';
import { llenarCobros } from './cobros.ts';
import { llenarCompras } from './compras.ts';
import { llenarConteos } from './conteos.ts';
import { llenarDocumentos } from './documentos.ts';
import { llenarEmpresas } from './empresas.ts';
import { llenarGastos } from './gastos.ts';
import { llenarInformes } from './informes.ts';
import { llenarListas } from './listas.ts';
import { llenarManufactura } from './manufactura.ts';
import { llenarMensajes } from './mensajes.ts';
import { llenarPedidos } from './pedidos.ts';
import { llenarPreparacion } from './preparacion.ts';
import { llenarProductos } from './productos.ts';
import { llenarProveedores } from './proveedores.ts';
import { llenarRecorridos } from './recorridos.ts';
import { llenarTienda } from './tienda.ts';
import { llenarTransferencias } from './transferencias.ts';
import { llenarUsuarios, usuariosDemo } from './usuarios.ts';
import { llenarYek } from './yek.ts';
import { llenarZonas } from './zonas.ts';

/** Each area's demo data. */
const areas: ((base: Base, grande: boolean) => void)[] = [
  llenarEmpresas,
  llenarZonas,
  llenarListas,
  llenarCobros,
  llenarUsuarios,
  llenarProductos,
  llenarClientes,
  llenarProveedores,
  llenarCompras,
  llenarConteos,
  llenarDocumentos,
  llenarGastos,
  llenarMensajes,
  llenarPedidos,
  llenarPreparacion,
  llenarTienda,
  llenarTransferencias,
  llenarRecorridos,
  llenarCajas,
  llenarBancos,
  llenarProcesos,
  llenarInformes,
  llenarActivos,
  llenarManufactura,
  llenarYekInterno,
  llenarAjenos,
];

/** Without a second server the KIV3 users work in its CRM under their own codes. */
function llenarYekInterno(base: Base): void {
  // User 1 supervises all of these codes, the own one included; the others get an empty list.
  const codigos = usuariosDemo.map(({ codigo }) => codigo);
  llenarYek(
    base,
    usuariosDemo.map(({ codigo, usuario, clave, nombre, apellido, cargo, empresas }) => ({
      id: codigo,
      login: usuario,
      clave,
      nombres: nombre,
      apellidos: apellido,
      cargo,
      supervisa: codigo === 1 ? codigos : [],
      empresas,
    })),
  );
}

/** Creates the tables of the given servers, as `tablas.tsv` lists them. */
export function crearTablas(base: Base, servidores: string[]): void {
  // `trim` drops the final line break, which would otherwise give an empty last line, and
  // `slice(1)` drops the row of headings.
  const lineas = readFileSync(new URL('../tablas.tsv', import.meta.url), 'utf8')
    .trim()
    .split('\n')
    .slice(1);
  // Columns are gathered by table first, since `crearTabla` wants them all in one call. The key is
  // the table's name alone, so a table listed for two of the wanted servers becomes one with the
  // columns of both.
  const tablas: Record<string, Record<string, TipoColumna>> = {};
  for (const linea of lineas) {
    const [servidor = '', tabla = '', columna = '', tipo] = linea.split('\t');
    if (!servidores.includes(servidor)) continue;
    tablas[tabla] ??= {};
    tablas[tabla][columna] = tipo as TipoColumna;
  }
  for (const [tabla, columnas] of Object.entries(tablas)) base.crearTabla(tabla, columnas);
}

/**
 * Exported databases by name, kept as long as the module is loaded.
 */
const copias = new Map<string, Uint8Array>();

/** A database that is built once; every server starts from a copy of its own. */
export function copiaDe(nombre: string, construir: (base: Base) => void): Base {
  // The name alone decides: a second call with a known name ignores its `construir`, so different
  // contents need different names.
  let copia = copias.get(nombre);
  if (!copia) {
    const base = new Base();
    // The copy is stored only after the build has returned, so a `construir` that throws leaves no
    // half-filled entry behind.
    base.transaccion(() => construir(base));
    copia = base.exportar();
    copias.set(nombre, copia);
    base.cerrar();
  }
  return new Base(copia);
}

/** The demo company's database. */
export const baseDemo = (grande: boolean): Base =>
  copiaDe(grande ? 'grande' : 'normal', (base) => {
    // Comes before the fillers, which insert straight into these tables; several of them create
    // further `SRV_` tables themselves.
    crearTablas(base, ['kiv', 'yek']);
    for (const llenar of areas) llenar(base, grande);
  });
