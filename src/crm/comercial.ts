import './comercial.css';
import { html } from 'lit-html';
import { apertura } from '../shell/apertura.ts';
import { alerta, hojaAcciones } from '../shell/dialogs/dialogos.ts';
import { porId } from '../shell/fragmento.ts';
import { buscado } from '../shell/listas.ts';
import { pantalla } from '../shell/pantalla.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { archivosComerciales, type FilaComercial } from './comercial.datos.ts';
import { noCargada, type Tabla, type Textos, tablaPorLetras, vistaComercial } from './comercial.vistas.ts';
import { type ClaseDetalle, crearDetalle } from './detalle.ts';
import { sinEmpresas } from './registros.datos.ts';
import type { ConNombre } from './registros.vistas.ts';

type Abierto = Abierta<Tabla>;
type Filas = Promise<FilaComercial[] | undefined> | undefined;

interface ClaseComercial<F extends ConNombre> extends Textos, Omit<ClaseDetalle<F>, 'archivos'> {
  /** Whether the page begins with the user's own records. */
  soloPropios: boolean;
  /** Both give nothing when nobody knows the user's company. */
  buscar(texto: string, soloPropios: boolean): Filas;
  listar(soloPropios: boolean): Filas;
  /** What the server calls its files. */
  tipoArchivos: string;
}

/** A page that shows records of the CRM in a table, and each of them to be read only. */
export function paginaComercial<F extends ConNombre>(clase: ClaseComercial<F>): void {
  const renderitem = crearDetalle({
    ...clase,
    principal: 'Principal',
    archivos: { tipo: clase.tipoArchivos, tabla: archivosComerciales },
  });
  const forma = tablaPorLetras(({ id, nombre }) => renderitem({ id, nombre, registrado: '' }));
  const carga = apertura();
  const buscador = () => porId<HTMLInputElement>('comercial_buscador') as HTMLInputElement;
  let ultima = mis_registros;

  const tabla = crearVista<Tabla>('comercial', (una) =>
    vistaComercial(clase, una.estado, forma, {
      buscar: () => busca(una),
      filtrar: () => droplist(una),
      listar: () => mis_registros(una),
      reintentar: () => ultima(una),
    }),
  );

  async function cargar(una: Abierto, filas: Filas): Promise<void> {
    const vigente = carga.abrir();
    if (!filas) alerta(sinEmpresas);
    const leidas = await una.esperar(Promise.resolve(filas));
    if (vigente()) una.poner({ filas: leidas, mensaje: noCargada });
  }

  /** Lists the records of the chosen owner. */
  function mis_registros(una: Abierto): void {
    ultima = mis_registros;
    buscador().value = '';
    cargar(una, clase.listar(una.estado.soloPropios));
  }

  function busca(una: Abierto): void {
    const texto = buscador().value;
    // A phone's keyboard would cover the rows.
    buscador().blur();
    if (texto.length < 3) {
      carga.cerrar();
      return una.poner({ filas: undefined, mensaje: 'Las búsquedas deben ser de más de 2 caracteres' });
    }
    ultima = busca;
    cargar(una, clase.buscar(buscado(texto), una.estado.soloPropios));
  }

  async function droplist(una: Abierto): Promise<void> {
    const opciones = ['Mis Registros', 'Todos los Registros'];
    const elegida = await hojaAcciones(clase.filtro, opciones, una.estado.soloPropios ? 0 : 1);
    if (elegida === undefined) return;
    una.poner({ soloPropios: elegida === 0 });
    mis_registros(una);
  }

  pantalla(html``, () => mis_registros(tabla.abrir({ soloPropios: clase.soloPropios })));
}
