import { conBorrador } from '../borrador.ts';
import type { Abierta, Vista } from '../vista.ts';
import {
  type Editado,
  type Enviado,
  type FotoEditada,
  fotoPorEnviar,
  sinFotoNueva,
} from './edicion.reglas.ts';
import { type ConFaltas, ligado } from './formulario.ts';
import type { ParaFormulario } from './fotos.ts';

/** Ties a field to a value, and to what the server has there. What nobody knows is marked as changed. */
export const conGuardado = <V extends object, N extends keyof V & string>(
  una: Abierta<V & Editado<V> & ConFaltas>,
  nombre: N,
) => ({
  ...ligado(una, nombre),
  guardado: una.estado.inciertos.includes(nombre) ? undefined : una.estado.guardado[nombre],
});

/**
 * Sends values of the form, and notes what the server has of them. True when it has them all. What only goes along as it
 * was is in no doubt: a colleague may change it meanwhile.
 */
export async function enviarValores<V extends object>(
  una: Abierta<Editado<V>>,
  valores: Partial<V>,
  escribir: () => Promise<boolean>,
): Promise<boolean> {
  const { guardado, inciertos } = una.estado;
  const nombres = Object.keys(valores) as (keyof V & string)[];
  const cambiados = nombres.filter((nombre) => valores[nombre] !== guardado[nombre]);
  una.poner({ inciertos: [...new Set([...inciertos, ...cambiados])], enviado: true });
  const hecho = await escribir();
  if (hecho)
    una.poner({
      guardado: { ...guardado, ...valores },
      inciertos: inciertos.filter((nombre) => !(nombre in valores)),
    });
  return hecho;
}

/** Sends the picture that the server is to have, and notes when it has it. */
export async function enviarFotoEditada(
  una: Abierta<FotoEditada & { enviado: boolean }>,
  subir: (foto: string) => Promise<boolean>,
): Promise<boolean> {
  const foto = fotoPorEnviar(una.estado);
  una.poner({ fotoEnviada: true, enviado: true });
  const hecho = await subir(foto);
  if (hecho) una.poner({ ...sinFotoNueva, imagen: foto });
  return hecho;
}

export interface FormaEdicion<E extends object> {
  /** Names what is kept on disk of its forms. */
  nombre: string;
  /** The record, and what its user calls it. */
  formulario(estado: E): ParaFormulario;
  /** What its user changed and the server lacks, or may lack, as it stands in the state. */
  cambios(estado: E): Partial<E>;
  /** Asked before changes are left behind; without it they just go. */
  pregunta?(estado: E): Promise<boolean>;
  /** Shows anew what lies below: something was sent. */
  refrescar?(estado: E): void;
  /** Runs when the form is open, with what was changed before an interruption. */
  alAbrir?(una: Abierta<E>): void;
}

/**
 * The form of a stored record. Only what was changed is kept on disk, so what others store meanwhile stays. However it's
 * left, what lies below is brought up to date.
 */
export function crearEdicion<E extends Enviado>(
  vista: Vista<E>,
  { nombre, formulario, cambios, pregunta, refrescar, alAbrir }: FormaEdicion<E>,
) {
  const recuperar = conBorrador<Partial<E>>(nombre);
  const hayCambios = (estado: E) => Object.keys(cambios(estado)).length > 0;
  /** What may still be on its way has to be sent again also by a user who then wants the old value back. */
  const borrador = (estado: E) => ({
    ...cambios(estado),
    ...(estado.inciertos.length && { inciertos: estado.inciertos }),
  });

  /** Leaves the form, which has nothing more to store. */
  function cerrar({ estado }: Abierta<E>): void {
    vista.cerrar();
    if (estado.enviado) refrescar?.(estado);
  }

  return {
    cerrar,

    abrir(inicial: E): Abierta<E> {
      const una = vista.abrir(inicial);
      recuperar({
        ...formulario(inicial),
        leer: () => (una === vista.actual() && hayCambios(una.estado) ? borrador(una.estado) : undefined),
        poner: una.poner,
      }).then(() => alAbrir?.(una));
      return una;
    },

    /** Leaves it as its user wants to, who may have to say so. True when it was left. */
    async salir(una: Abierta<E>): Promise<boolean> {
      const { estado } = una;
      if (pregunta && hayCambios(estado) && !(await pregunta(estado))) return false;
      cerrar(una);
      return true;
    },
  };
}
