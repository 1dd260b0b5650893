import { html, nothing } from 'lit-html';
import { conBorrador } from '../shell/borrador.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { alSalir, permitida } from '../shell/menu/accesos.ts';
import { irA } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { exigir } from '../shell/record/formulario.ts';
import { crearVista } from '../shell/vista.ts';
import { type CasoNuevo, guardarCaso, leerDeProducto, leerListas, numeroDe } from './casonuevo.datos.ts';
import { type Formulario, type Nuevo, propias, vistaNuevo } from './casonuevo.vistas.ts';
import { creado } from './casos.reglas.ts';

const vacio: CasoNuevo = {
  producto: '',
  modulo: '',
  version: '',
  release: '',
  tipo: '',
  prioridad: '',
  patron: '',
  so: '',
  asunto: '',
  descripcion: '',
  pasos: '',
};

const formulario = crearVista<Formulario>('casonuevo', (una) =>
  vistaNuevo(una, {
    guardar: () => grabarcaso(una),
    reintentar: () => cargar(una),
    elegirProducto: (producto) => elegirProducto(una, producto),
  }),
);

async function cargar(una: Nuevo): Promise<void> {
  una.poner({ leido: false });
  const listas = await una.esperar(leerListas());
  una.poner({ leido: true, ...(listas && { listas }) });
}

/** Asks what a product has to choose from. When nobody knows, the form goes back to the product before. */
async function elegirProducto(una: Nuevo, producto: string): Promise<void> {
  const { faltas, listas } = una.estado;
  una.poner({ producto, faltas: faltas?.filter((otra) => otra !== 'producto') });
  const leidas = await leerDeProducto(listas?.idsProductos[Number(producto) - 1] ?? '');
  if (una.estado.producto !== producto) return;
  if (leidas) una.poner({ deProducto: { producto, ...leidas }, modulo: '', version: '' });
  else una.poner({ producto: una.estado.deProducto?.producto ?? '' });
}

async function grabarcaso(una: Nuevo): Promise<void> {
  const { producto, modulo, version, tipo, prioridad, patron, asunto, descripcion, pasos } = una.estado;
  const suyas = propias(una.estado);
  const completo = exigir(una, {
    producto,
    modulo: suyas && modulo,
    version: suyas && version,
    tipo,
    prioridad,
    patron,
    asunto: asunto.trim(),
    descripcion: descripcion.trim(),
    pasos: pasos.trim(),
  });
  if (!completo) return;
  if (!(await una.guardar(() => guardarCaso(una.estado, una.estado.formulario)))) return;
  // Neither a late tap nor the way back sends it again.
  una.poner(vacio);
  const numero = await una.esperar(numeroDe({ asunto, descripcion }));
  const abiertos = 'casos?_CASOS_ABIERTOS';
  if (permitida(abiertos)) irA(`${abiertos}&creado=${numero}`);
  else alerta(creado(numero));
}

const recuperar = conBorrador<Partial<Formulario>>('caso-nuevo');

pantalla(html`${nothing}`, async () => {
  const una = formulario.abrir({ ...vacio, formulario: Date.now(), leido: false });
  cargar(una);
  const leer = () => {
    const { listas: _, leido: __, faltas: ___, ...escrito } = una.estado;
    const { release, so, asunto, descripcion, pasos } = escrito;
    return release || so || asunto || descripcion || pasos ? escrito : undefined;
  };
  const { soltar } = await recuperar({ registro: '', leer, poner: (escrito) => una.poner(escrito) });
  alSalir(async () => {
    if (!leer()) return true;
    if (!(await confirmar('Todavía no has guardado. ¿Quieres salir de todos modos?', 'Salir'))) return false;
    await soltar();
    return true;
  });
});
