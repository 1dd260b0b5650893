import { conBorrador } from '../shell/borrador.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { conAviso, decir, intentar } from '../shell/escritura.ts';
import { firmar } from '../shell/files/firmar.ts';
import { exigir } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import { crearVista } from '../shell/vista.ts';
import { nombreUsuarioYek, usuarioYek } from '../shell/yek.acceso.ts';
import { usuariosYek } from './proyectos.datos.ts';
import { insertar, numeroPropio, siguienteId, subirFirma } from './trabajo.datos.ts';
import { type Abierto, type Bloque, type Formulario, vistaTrabajo } from './trabajo.vistas.ts';
import { elegirUsuario } from './usuarios.ts';

const bloqueVacio = (): Bloque => ({ ingreso: '', salida: '', horas: '', cargos: [] });

const formulario = crearVista<Formulario>('modregtrab', (una) =>
  vistaTrabajo(una, {
    volver: () => atras_reg_act(una),
    guardar: () => save_reg_trab(una),
    elegirConsultor: () => elegirConsultor(una),
    firmar: () => guardar_firma(una),
    agregarBloque: () => agr_ent_sal(una),
  }),
);

const agr_ent_sal = (una: Abierto) => una.poner({ bloques: [...una.estado.bloques, bloqueVacio()] });

/** Who did the work, until another project is opened. */
let elegido: Formulario['consultor'] | undefined;

export const olvidarConsultor = (): void => {
  elegido = undefined;
};

const recuperar = conBorrador<Omit<Formulario, 'proyecto' | 'alCambiar'>>('registro-trabajo');

/** Opens the form for a new work record of a project. */
export async function agr_reg_trab(proyecto: Formulario['proyecto'], alCambiar: () => void): Promise<void> {
  const { id, nombre } = usuarioYek();
  const una = formulario.abrir({
    proyecto,
    fecha: tiempo.fecha(new Date()),
    consultor: elegido ?? { id, nombre },
    actividades: '',
    obser_consultor: '',
    obser_cliente: '',
    persona_cliente: '',
    bloques: [bloqueVacio()],
    guardado: false,
    formulario: Date.now(),
    alCambiar,
  });
  // It takes every record's number to know it, and the form can be filled without.
  siguienteId().then((numero) => una.estado.enviado === undefined && una.poner({ numero }));
  const propio = elegido ? '' : await una.esperar(nombreUsuarioYek(Number(id), usuariosYek));
  if (propio) una.poner({ consultor: { id, nombre: propio } });
  recuperar({
    registro: String(proyecto.id),
    titulo: `Registro de trabajo de ${proyecto.nombre || proyecto.id}`,
    leer() {
      // Also while he signs or chooses the consultant over the form.
      const { proyecto: _, alCambiar: __, ...entradas } = una.estado;
      const empezado = hayTexto(una) || entradas.persona_cliente || entradas.firma;
      return una === formulario.actual() && empezado ? entradas : undefined;
    },
    // Whoever took it for stored would write his next one over it.
    poner: (entradas) => una.poner({ ...entradas, incompleto: entradas.enviado !== undefined }),
  });
}

const elegirConsultor = (una: Abierto) =>
  elegirUsuario((usuario) => {
    if (!usuario) return;
    elegido = { id: String(usuario.id), nombre: usuario.nombre };
    una.poner({ consultor: elegido });
  });

const guardar_firma = (una: Abierto) =>
  firmar(async ({ nombre, direccion }) => {
    const contenido = await (await fetch(direccion)).blob();
    una.poner({ firma: { nombre, imagen: direccion, contenido } });
  });

async function save_reg_trab(una: Abierto): Promise<void> {
  const { actividades, obser_consultor, obser_cliente, persona_cliente } = una.estado;
  if (!exigir(una, { actividades, obser_consultor, obser_cliente, persona_cliente })) return;
  if (await una.guardar(() => guardar(una))) salir(una);
}

/** Stores the record and then its signature. What the server has done isn't done again by the next attempt. */
async function guardar(una: Abierto): Promise<boolean> {
  const { estado } = una;
  const registro = {
    usuario: estado.consultor.id,
    proyecto: estado.proyecto.id,
    fecha: estado.fecha,
    actividades: estado.actividades,
    consultor: estado.consultor.nombre,
    observaciones: estado.obser_consultor,
    delCliente: estado.obser_cliente,
    firmante: estado.persona_cliente,
  };
  if (!estado.guardado) {
    // What may have arrived keeps its number until that is known.
    const id = estado.enviado ?? (await siguienteId());
    if (id === undefined) return false;
    una.poner({ numero: id, enviado: id });
    const fin = await conAviso(() => intentar(insertar(id, registro, estado.formulario)));
    if (fin.fin === 'rechazado') una.poner({ enviado: undefined });
    if (!(await decir(fin))) return false;
    una.poner({ guardado: true });
  }
  const { enviado, firma } = estado;
  if (!firma) return true;
  const id = enviado && (await numeroPropio(enviado, registro));
  if (!id) return false;
  una.poner({ numero: id, enviado: id });
  return subirFirma(id, firma.contenido);
}

function salir({ estado }: Abierto): void {
  formulario.cerrar();
  if (estado.enviado !== undefined) estado.alCambiar();
}

const hayTexto = ({ estado: { actividades, obser_consultor, obser_cliente } }: Abierto): boolean =>
  Boolean(actividades || obser_consultor || obser_cliente);

async function atras_reg_act(una: Abierto): Promise<void> {
  if (!hayTexto(una) || (await confirmar('¿Está seguro de que desea cancelar?', 'Salir', 'Seguir aquí')))
    salir(una);
}
