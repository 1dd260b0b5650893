import './comercial.css';
import { html } from 'lit-html';
import { apertura } from '../shell/apertura.ts';
import { alerta, hojaAcciones } from '../shell/dialogs/dialogos.ts';
import { porId } from '../shell/fragmento.ts';
import { buscado } from '../shell/listas.ts';
import { pantalla } from '../shell/pantalla.ts';
import { crearVista } from '../shell/vista.ts';
import { archivosComerciales, type FilaComercial } from './comercial.datos.ts';
import { noCargada, type Tabla, tablaPorLetras, vistaComercial } from './comercial.vistas.ts';
import { type ClaseDetalle, crearDetalle } from './detalle.ts';
import { sinEmpresas } from './registros.datos.ts';
import type { ConNombre } from './registros.vistas.ts';

type Filas = Promise<FilaComercial[] | undefined> | undefined;

interface ClaseComercial<F extends ConNombre> extends Omit<ClaseDetalle<F>, 'archivos'> {
  titulo: string;
  marcador: string;
  filtro: 'Vistas' | 'Filtrar Registros';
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
  const buscador = () => porId<HTMLInputElement>('comercial_buscador');
  let ultima = mis_registros;

  const tabla = crearVista<Tabla>('comercial', (una) =>
    vistaComercial(clase, una.estado, forma, {
      buscar: busca,
      filtrar: droplist,
      listar: mis_registros,
      reintentar: () => ultima(),
    }),
  );

  async function cargar(filas: Filas): Promise<void> {
    const una = tabla.actual();
    const vigente = carga.abrir();
    if (!filas) alerta(sinEmpresas);
    const leidas = await una?.esperar(Promise.resolve(filas));
    if (vigente()) una?.poner({ filas: leidas, mensaje: noCargada });
  }

  /** Lists the records of the chosen owner. */
  function mis_registros(): void {
    ultima = mis_registros;
    const escrito = buscador();
    if (escrito) escrito.value = '';
    cargar(clase.listar(tabla.actual()?.estado.soloPropios ?? clase.soloPropios));
  }

  function busca(): void {
    const texto = buscador()?.value ?? '';
    // A phone's keyboard would cover the rows.
    buscador()?.blur();
    if (texto.length < 3) {
      carga.cerrar();
      const mensaje = 'Las búsquedas deben ser de más de 2 caracteres';
      return tabla.actual()?.poner({ filas: undefined, mensaje });
    }
    ultima = busca;
    cargar(clase.buscar(buscado(texto), tabla.actual()?.estado.soloPropios ?? clase.soloPropios));
  }

  async function droplist(): Promise<void> {
    const una = tabla.actual();
    const opciones = ['Mis Registros', 'Todos los Registros'];
    const elegida = await hojaAcciones(clase.filtro, opciones, una?.estado.soloPropios ? 0 : 1);
    if (elegida === undefined) return;
    una?.poner({ soloPropios: elegida === 0 });
    mis_registros();
  }

  pantalla(html``, () => {
    tabla.abrir({ soloPropios: clase.soloPropios });
    mis_registros();
  });
}
