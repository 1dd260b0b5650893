import { conBorrador } from '../shell/borrador.ts';
import { dejarCambios } from '../shell/dialogs/dialogos.ts';
import { exigir } from '../shell/record/formulario.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { entero } from '../shell/sentencia.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { agregarComponente, agregarCustodia } from './activos.datos.ts';
import { type Forma, type Nuevo, vistaNuevo } from './agregar.vistas.ts';

interface Descripcion<N extends string> extends Forma<N> {
  guardar(codigo: string, valores: Record<N, string>, formulario: number): Promise<boolean>;
}

/** The form of what is added to an asset. It is empty at each opening, and closes when the server has the record. */
function crearFormulario<N extends string>({ id, titulo, campos, guardar }: Descripcion<N>) {
  const nombres = Object.keys(campos) as N[];
  const valoresDe = (una: Abierta<Nuevo>) =>
    Object.fromEntries(nombres.map((nombre) => [nombre, una.estado[nombre]])) as Record<N, string>;

  async function enviar(una: Abierta<Nuevo>): Promise<void> {
    const valores = valoresDe(una);
    const pasa = (nombre: N) => {
      const { opcional, vale } = campos[nombre];
      return opcional || (vale ? vale(valores[nombre]) : valores[nombre] !== '');
    };
    if (!exigir(una, Object.fromEntries(nombres.map((nombre) => [nombre, pasa(nombre)])))) return;
    const { codigo, formulario, alGuardar } = una.estado;
    const hecho = await una.guardar(() => guardar(codigo, valores, formulario));
    // Without an answer the server may have it all the same.
    alGuardar(hecho);
    if (hecho) vista.cerrar();
  }

  const hayEscrito = (una: Abierta<Nuevo>) => Object.values(valoresDe(una)).some(Boolean);

  async function salir(una: Abierta<Nuevo>): Promise<void> {
    if (!hayEscrito(una) || (await dejarCambios())) vista.cerrar();
  }

  const vista = crearVista<Nuevo>(id, (una) =>
    vistaNuevo(una, { id, titulo, campos }, { volver: () => salir(una), enviar: () => enviar(una) }),
  );

  const recuperar = conBorrador<Partial<Nuevo>>(id);

  return (codigo: string, alGuardar: Nuevo['alGuardar']): void => {
    const vacio = Object.fromEntries(nombres.map((nombre) => [nombre, '']));
    const una = vista.abrir({ ...vacio, codigo, formulario: Date.now(), alGuardar });
    recuperar({
      registro: referenciaDe(codigo),
      titulo: `${titulo}: ${codigo}`,
      leer() {
        return una === vista.actual() && hayEscrito(una)
          ? { ...valoresDe(una), formulario: una.estado.formulario }
          : undefined;
      },
      poner: (valores) => una.poner(valores),
    });
  };
}

export const comp_nuevo = crearFormulario({
  id: 'activos_componente',
  titulo: 'Agregar componente',
  campos: {
    marca: { etiqueta: 'Marca' },
    modelo: { etiqueta: 'Modelo' },
    serie: { etiqueta: 'N° Serie', opcional: true },
    cantidad: {
      etiqueta: 'Cantidad',
      forma: 'numero',
      vale: (valor) => entero(valor) !== undefined,
      motivo: 'Solo números enteros',
    },
    fecha: { etiqueta: 'Fecha', forma: 'fecha' },
    descripcion: { etiqueta: 'Descripción', forma: 'parrafo', opcional: true },
  },
  guardar: agregarComponente,
});

export const resp_nuevo = crearFormulario({
  id: 'activos_responsable',
  titulo: 'Agregar responsable',
  campos: {
    nombre: { etiqueta: 'Nombre' },
    responsable: { etiqueta: 'Responsable del Activo' },
    referencia: { etiqueta: 'Referencia' },
    fecha: { etiqueta: 'Fecha', forma: 'fecha' },
    hora: {
      etiqueta: 'Hora',
      marcador: 'hh:mm',
      vale: (valor) => /^\s*([01]?\d|2[0-4])(:[0-5]\d){1,2}\s*$/.test(valor),
      motivo: 'Escríbela así: 21:30',
    },
    observacion: { etiqueta: 'Observaciones', forma: 'parrafo', opcional: true },
  },
  guardar: agregarCustodia,
});
