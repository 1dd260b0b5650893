import { html } from 'lit-html';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { diciendo } from '../shell/espera.ts';
import { porId } from '../shell/fragmento.ts';
import { pantalla } from '../shell/pantalla.ts';
import { cargarLista } from '../shell/record/desplegable.ts';
import { exigir, ligado } from '../shell/record/formulario.ts';
import { quitarFoto, subirFoto } from '../shell/record/fotos.datos.ts';
import { type Paso, seguirCon } from '../shell/record/pasos.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { leerCatalogo, opcionesCategoria, opcionesTipo } from './catalogo.datos.ts';
import { leerUsuario, verFoto } from './detalle.ts';
import { elegirPresupuesto } from './elegirpresupuesto.ts';
import { lugarRecibo, tablaGastos } from './gastos.datos.ts';
import { leerImporte } from './gastos.reglas.ts';
import { leerMonedas } from './monedas.datos.ts';
import { type Captura, vistaCaptura } from './nuevo.vistas.ts';
import { alDia, cuidar, deHoy, guardarNuevo, registrar, sinRegistrar } from './nuevoregistro.ts';
import { seguirGasto } from './presupuestos.datos.ts';
import { elegirRecibo, reciboInterrumpido } from './recibo.ts';

const formulario = crearVista<Captura>('modnewgast', (una) => vistaCaptura(una, modnewgast));

const actual = () => formulario.actual() as Abierta<Captura>;

async function cargarCatalogo(una: Abierta<Captura>): Promise<void> {
  const catalogo = await diciendo('Esperando las categorías de gastos.', () =>
    una.esperar(leerCatalogo(false)),
  );
  if (!catalogo) return;
  una.poner({ catalogo });
  if (una.estado.categoria) return;
  const [[categoria] = ['']] = opcionesCategoria(catalogo);
  if (!categoria) {
    await confirmar('Registre categorías y tipo de gastos, en KIV', 'OK', 'Cancelar');
    return;
  }
  modnewgast.elegirCategoria(categoria);
  const { tipo } = una.estado;
  una.poner({ inicio: { ...una.estado.inicio, categoria, tipo } });
}

const sinRecibo = { foto: '', fotoEnviada: false };

const subirRecibo =
  (una: Abierta<Captura>): Paso =>
  async () => {
    const { foto, fotoEnviada, codigo } = una.estado;
    if (!foto) return !fotoEnviada || quitarFoto(lugarRecibo(codigo));
    una.poner({ fotoEnviada: true });
    return subirFoto(lugarRecibo(codigo), 5000, foto);
  };

/** Records an expense with its receipt. */
const modnewgast = {
  async iniciar(): Promise<void> {
    const una = formulario.abrir({
      ...sinRegistrar,
      ...deHoy(),
      categoria: '',
      tipo: '',
      enlace: '',
      forma: 'EF',
      moneda: '',
      monedas: [],
      valor: '',
      localizacion: '',
      comentario: '',
      ...sinRecibo,
      inicio: { forma: 'EF' },
    });
    cargarCatalogo(una);
    cargarLista(una, 'moneda', { leer: leerMonedas, guardar: (monedas) => ({ monedas }) });
    una.poner({ usuario: await leerUsuario() });
  },

  /** Each category has types of its own. */
  elegirCategoria(categoria: string): void {
    const una = actual();
    const [[tipo] = ['']] = opcionesTipo(una.estado.catalogo ?? [], categoria);
    ligado(una, 'categoria').escribir(categoria);
    ligado(una, 'tipo').escribir(tipo);
    if (!tipo) confirmar('Registre Tipo de gastos en KIV', 'OK', 'Cancelar');
  },

  /** 0 lets the user choose a budget for the expense, 1 is none. */
  filtrar_rut_pres(opcion: string): void {
    const una = actual();
    // The field shows what holds until another budget is chosen.
    una.poner({ enlace: opcion === '1' ? '' : una.estado.enlace });
    if (opcion === '0') elegirPresupuesto((enlace) => una.poner({ enlace }));
  },

  async cambiarimagen(): Promise<void> {
    const una = actual();
    const foto = await elegirRecibo();
    if (!foto) return;
    una.poner({ foto });
    if (!una.estado.valor) porId('valor')?.focus();
  },

  cancelarcambioimagen(): void {
    actual().poner({ foto: '' });
  },

  verRecibo(): void {
    verFoto('Recibo', Promise.resolve(actual().estado.foto));
  },

  /** Gives up what is still missing of an expense that the server has. */
  async dejarAsi(): Promise<void> {
    const una = actual();
    const falta = `${una.estado.codigo} puede quedar sin su recibo o sin tus últimos cambios, y el total de su informe, sin actualizar.`;
    if (!(await confirmar(falta, 'Dejarlo así'))) return;
    const vacio = { valor: '', comentario: '' };
    const inicio = { ...una.estado.inicio, ...vacio };
    una.poner({ ...sinRegistrar, ...sinRecibo, ...alDia(una.estado), ...vacio, inicio });
  },

  async actualizar(): Promise<void> {
    const una = actual();
    if (!una.estado.catalogo) await cargarCatalogo(una);
    if (!una.estado.catalogo) return;
    const { categoria, tipo, valor, comentario, enviado } = una.estado;
    const numero = leerImporte(valor);
    if (!exigir(una, { categoria, tipo, valor: !Number.isNaN(numero), comentario })) return;
    const valores = () => {
      const { forma, localizacion, enlace, fecha } = una.estado;
      return { categoria, tipo, valor: String(numero), forma, comentario, localizacion, enlace, fecha };
    };
    const guardado = await guardarNuevo(
      una,
      registrar(una, tablaGastos, valores),
      // One that was left unfinished may be in a report by now.
      ...(enviado ? [() => seguirGasto(una.estado.codigo)] : []),
      subirRecibo(una),
    );
    if (!guardado) return;
    const { codigo, forma, enlace } = una.estado;
    const inicio = { categoria, tipo, forma, valor, comentario };
    una.poner({ ...sinRegistrar, ...sinRecibo, ...alDia(una.estado), inicio });
    await seguirCon(`Se guardó el gasto ${codigo}.`, 'Ingresar otro gasto', {
      ...(!enlace && { 'Ponerlo en un informe': `new_Informe?${codigo}` }),
      'Ver el listado de gastos': 'Listado_gastos',
    });
    // What differs from one expense to the next most surely.
    porId<HTMLInputElement>('valor')?.select();
  },
};

/** Whether something was written since the last expense was stored. */
const empezado = ({ inicio, valor, comentario, foto }: Captura) =>
  foto !== '' || valor !== (inicio.valor ?? '') || comentario !== (inicio.comentario ?? '');

pantalla(html``, async () => {
  modnewgast.iniciar();
  await cuidar('gasto', formulario.actual, empezado);
  const foto = await reciboInterrumpido();
  if (foto) actual().poner({ foto });
});
