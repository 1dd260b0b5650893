import { html } from 'lit-html';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { entero } from '../shell/filas.ts';
import { pantalla } from '../shell/pantalla.ts';
import { leerServicio } from '../shell/peticiones.ts';
import { type ConFaltas, exigir, ligado } from '../shell/record/formulario.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import { formularioArranque } from './arranque.vistas.ts';
import { crearProceso } from './proceso.ts';

const proceso = crearProceso({
  servicio: 'revalorizacion',
  titulos: ['Revalorización en Proceso', 'Revalorización Finalizada'],
  encabezados: ['Proceso de Revalorización en Proceso', 'Revalorización Costo de Venta Finalizada'],
  enMarcha: 'Revalorización Costo de Venta en Proceso',
  soloEnReposo: true,
  final: (texto) => `Revalorización Fin: ${texto}`,
});

const advertencia =
  'Este proceso revaloriza el Costo de Inventario en Venta de acuerdo a las transacciones históricas y procederá a modificar los Asientos Contables ya generados.\n¿Está seguro de que desea continuar?';
const conOtros =
  'Existe más de 1 usuario en el Sistema. Si ejecuta este proceso, los documentos que se están registrando no se considerarán para dicho proceso.\n¿Está seguro de continuar?';

interface Revalorizacion extends ConFaltas {
  fecha1: string;
  fecha2: string;
  /** Whether the server is at rest. Until it has said so, nothing can be started. */
  listo?: boolean;
  encendido: boolean;
}

const vista = crearVista<Revalorizacion>('revalorizar', (una) => {
  const { listo, encendido } = una.estado;
  return html`
    <section id="revalorizar" class="vista" hidden>
      ${cabecera('Revalorización')}
      ${formularioArranque(
        'Fecha de Proceso',
        [
          { ...ligado(una, 'fecha1'), forma: 'fecha', etiqueta: 'Fecha de inicio' },
          { ...ligado(una, 'fecha2'), forma: 'fecha', etiqueta: 'Fecha de Finalización' },
        ],
        {
          etiqueta: 'Iniciar Revalorización',
          encendido,
          bloqueado: !listo || encendido,
          arrancando: proceso.arrancando(),
          nota: listo === false && 'No se pudo saber si el servidor está libre. Abre esta página de nuevo.',
          encender: () => iniciar(una),
        },
      )}
    </section>
  `;
});

/** The user wants it, also where others are at work. Where nobody can tell, he is asked as if there were. */
async function confirmado(): Promise<boolean> {
  if (!(await confirmar(advertencia))) return false;
  const respuesta = await leerServicio(
    'revalorizacion',
    { vComan: 'fCount_Users' },
    { usuarios: entero('c2') },
    { callada: true },
  );
  const usuarios = respuesta?.[0]?.usuarios ?? Number.NaN;
  return usuarios < 2 || confirmar(conOtros);
}

async function iniciar(una: Abierta<Revalorizacion>): Promise<void> {
  const { fecha1, fecha2, encendido } = una.estado;
  if (encendido || !exigir(una, { fecha1, fecha2 })) return;
  una.poner({ encendido: true });
  if (await confirmado()) {
    const arranque = proceso.iniciar('Exe', { fecha1, fecha2 });
    una.poner({});
    await arranque;
  }
  una.poner({ encendido: false });
}

pantalla(html``, async () => {
  const una = vista.abrir({ fecha1: '', fecha2: '', encendido: false });
  una.poner({ listo: await proceso.alAbrir() });
});
