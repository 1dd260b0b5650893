import { html } from 'lit-html';
import { conBorrador } from '../shell/borrador.ts';
import { alerta, dejarCambios } from '../shell/dialogs/dialogos.ts';
import { diciendo } from '../shell/espera.ts';
import { alSalir, permitida } from '../shell/menu/accesos.ts';
import { irA } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { exigir, type Opcion } from '../shell/record/formulario.ts';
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

/** Choices that a list has no more are made anew. */
const ofrecidas = ({ estado }: Nuevo, listas: { [N in keyof CasoNuevo]?: Opcion[] }): Partial<CasoNuevo> =>
  Object.fromEntries(
    Object.entries(listas).flatMap(([nombre, opciones]) =>
      opciones.some(([codigo]) => codigo === estado[nombre as keyof CasoNuevo]) ? [] : [[nombre, '']],
    ),
  );

/** A ticket that was left unfinished comes back with its choices, once there is all that they were made from. */
async function cargar(una: Nuevo): Promise<void> {
  una.poner({ leido: false });
  const { producto } = una.estado;
  const esperar = <T>(trabajo: Promise<T>) =>
    diciendo('Esperando los productos y las demás listas.', () => una.esperar(trabajo));
  const listas = await esperar(leerListas());
  const elegido = listas?.productos.some(([codigo]) => codigo === producto);
  const suyas = elegido ? await esperar(leerDeProducto(producto)) : undefined;
  if (!listas || (elegido && !suyas)) return una.poner({ leido: true });
  una.poner({
    leido: true,
    listas,
    ...(suyas && { deProducto: { producto, ...suyas } }),
    ...ofrecidas(una, {
      producto: listas.productos,
      modulo: suyas?.modulos ?? [],
      version: suyas?.versiones ?? [],
      tipo: listas.tipos,
      prioridad: listas.prioridades,
      patron: listas.patrones,
    }),
  });
}

/** Asks what a product has to choose from. When nobody knows, the form goes back to the product before. */
async function elegirProducto(una: Nuevo, producto: string): Promise<void> {
  const { faltas, deProducto: antes } = una.estado;
  una.poner({ producto, faltas: faltas?.filter((otra) => otra !== 'producto') });
  const leidas = await leerDeProducto(producto);
  if (una.estado.producto !== producto) return;
  if (leidas) una.poner({ deProducto: { producto, ...leidas }, modulo: '', version: '' });
  else una.poner({ producto: antes?.producto ?? '' });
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
  const { listas, formulario: desde } = una.estado;
  if (!listas || !suyas) return;
  if (!(await una.guardar(() => guardarCaso(una.estado, { ...listas, ...suyas }, desde)))) return;
  // Neither a late tap nor the way back sends it again.
  una.poner(vacio);
  const numero = await una.esperar(numeroDe({ asunto, descripcion }));
  const abiertos = 'casos?_CASOS_ABIERTOS';
  if (permitida(abiertos)) irA(`${abiertos}&creado=${numero}`);
  else alerta(creado(numero));
}

const recuperar = conBorrador<Partial<Formulario>>('caso-nuevo');

pantalla(html``, async () => {
  const una = formulario.abrir({ ...vacio, formulario: Date.now(), leido: false });
  const leer = () => {
    const { listas: _, leido: __, faltas: ___, deProducto: ____, ...escrito } = una.estado;
    const { release, so, asunto, descripcion, pasos } = escrito;
    return release || so || asunto || descripcion || pasos ? escrito : undefined;
  };
  const { soltar } = await recuperar({ registro: '', leer, poner: (escrito) => una.poner(escrito) });
  cargar(una);
  alSalir(async () => {
    if (!leer()) return true;
    if (!(await dejarCambios())) return false;
    await soltar();
    return true;
  });
});
