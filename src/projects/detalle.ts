import { carpetaCopias } from '../shell/files/copias.ts';
import { add_documents } from '../shell/files/externos.formulario.ts';
import { cajaExterno, leerExternos } from '../shell/files/externos.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { areaElegida, areas, camposDe } from './areas.ts';
import { leerActividades, leerFicha, leerTrabajos, nombresFicha } from './detalle.datos.ts';
import { type Partes, type ProyectoAbierto, type Tarea, vistaProyecto } from './detalle.vistas.ts';
import { leerValores, tablaProyectos } from './proyectos.datos.ts';
import { agr_reg_trab, olvidarConsultor } from './trabajo.ts';

type Abierto = Abierta<ProyectoAbierto>;

const detalle = crearVista<ProyectoAbierto>('modproydetal', (uno) =>
  vistaProyecto(uno.estado, {
    volver: () => detalle.cerrar(),
    elegir(pestana) {
      uno.poner({ pestana });
      if (pestana === 1) cargar(uno, 'tareas');
      if (pestana === 2) cargar(uno, uno.estado.papeles);
    },
    cargar: (parte) => cargar(uno, parte),
    verPapeles(papeles) {
      uno.poner({ papeles });
      cargar(uno, papeles);
    },
    adjuntar: () => archi_externos_subir(uno),
    registrar: () =>
      agr_reg_trab({ id: uno.estado.id, nombre: uno.estado.ficha?.nombre ?? '' }, () =>
        cargar(uno, 'trabajos'),
      ),
  }),
);

const archi_externos_subir = (uno: Abierto) =>
  add_documents({
    registro: String(uno.estado.id),
    nombre: uno.estado.ficha?.nombre ?? '',
    tabla: Number(tablaProyectos),
    lista: { tipo: tablaProyectos, archivos: sentencia`YEK_ARCHIVOS_EXTERNOS` },
    alCambiar: () => cargar(uno, 'documentos'),
  });

/** Shows a project over the list that it was found in. */
export function detalles(id: number): void {
  olvidarConsultor();
  const uno = detalle.abrir({ id, textos: {}, leidas: [], pestana: 0, papeles: 'documentos' });
  cargar(uno, 'ficha');
  cargar(uno, 'adicionales');
}

const fuentes: { [P in keyof Partes]: (uno: Abierto) => Promise<Partes[P] | undefined> } = {
  async ficha(uno) {
    const fichas = await leerFicha(uno.estado.id);
    const [ficha = null] = fichas ?? [];
    for (const [nombre, pedido] of Object.entries(ficha ? nombresFicha(ficha) : {}))
      Promise.resolve(pedido).then((texto) =>
        uno.poner({ textos: { ...uno.estado.textos, [nombre]: texto } }),
      );
    return fichas && ficha;
  },

  async adicionales({ estado: { id } }) {
    const todas = await areas();
    if (!todas) return undefined;
    const area = areaElegida(todas);
    if (!area) return { areas: todas, campos: [], valores: [] };
    const [campos, valores] = await Promise.all([camposDe(area.id), leerValores(id, area.id)]);
    return campos && valores && { areas: todas, campos, valores };
  },

  async tareas({ estado: { id } }) {
    const actividades = await leerActividades(id);
    return actividades?.map(
      ({ inicio, padre, avance, ...una }): Tarea => ({
        ...una,
        inicio: inicio.slice(0, 10).split('-').reverse().join('-'),
        padre: padre || undefined,
        avance: avance / 100,
      }),
    );
  },

  async documentos({ estado: { id } }) {
    const copias = carpetaCopias('proyectos', sesion.leer('ip_yek1'));
    const externos = await leerExternos(String(id), tablaProyectos, sentencia`YEK_ARCHIVOS_EXTERNOS`);
    return externos?.map((externo) => ({ externo, caja: cajaExterno(copias, tablaProyectos, externo) }));
  },

  trabajos: ({ estado: { id } }) => leerTrabajos(id),
};

/** Reads a part of the project anew. What is there stays until its successor has come. Only the project itself is waited for. */
async function cargar(uno: Abierto, parte: keyof Partes): Promise<void> {
  uno.poner({ leidas: uno.estado.leidas.filter((otra) => otra !== parte) });
  const lectura: Promise<unknown> = fuentes[parte](uno);
  const leida = await (parte === 'ficha' ? uno.esperar(lectura) : lectura);
  uno.poner({ leidas: [...uno.estado.leidas, parte], ...(leida !== undefined && { [parte]: leida }) });
}
