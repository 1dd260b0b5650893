import { html } from 'lit-html';
import { Receipt } from 'lucide';
import { leerCatalogoPropio } from '../expenses/catalogo.ts';
import { importe } from '../expenses/gastos.reglas.ts';
import { avisoIncompleto, cuidar, guardarNuevo, registrar } from '../expenses/nuevoregistro.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { redondear } from '../shell/numeros.ts';
import { irA } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { vistaDetalle } from '../shell/record/detalle.ts';
import { barraEnviar, campo, exigir, ligado } from '../shell/record/formulario.ts';
import type { Paso } from '../shell/record/pasos.ts';
import { monit_navegacion } from '../shell/registros.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { dato } from '../shell/vistas.ts';
import {
  botonGastos,
  empezado,
  enlazarElegidos,
  type Formulario,
  gastosElegidos,
  sinLlenar,
} from './nuevo.ts';
import { cambiarTotal, tablaInformes } from './registros.datos.ts';
import { filaTotal } from './registros.vistas.ts';
import { total } from './totales.reglas.ts';

type Informe = Abierta<Formulario>;

const completo = (una: Informe): boolean => {
  const { fecha, desde, hasta, comentario } = una.estado;
  return exigir(una, { fecha, desde, hasta, comentario });
};

/** The expenses can be chosen once the report knows what it is about. */
function tabs(una: Informe, pestana: number): void {
  una.poner({ pestana: 0 });
  if (pestana !== 1 || completo(una)) una.poner({ pestana });
}

const formulario = crearVista<Formulario>('modinv_detalles', (una) => {
  const { pestana, elegidos } = una.estado;
  const valor = importe(total(elegidos));
  return vistaDetalle({
    id: 'modinv_detalles',
    idTitulo: 'titulo_informe',
    titulo: 'Nuevo informe de gastos',
    controles: botonGastos(una, pestana === 1),
    pie: pestana
      ? barraEnviar('Guardar', () => actualizar(una))
      : barraEnviar('Elegir gastos', () => tabs(una, 1), Receipt),
    ids: { contenido: 'modinv_scroll', pagina: 'modinv_d_pest', boton: 'modinv_tab' },
    pestana,
    alElegir: (otra) => tabs(una, otra),
    pestanas: [
      [
        'Informe',
        html`<form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
            ${campo({ ...ligado(una, 'fecha'), forma: 'fecha', etiqueta: 'Fecha Registro' })}
            <div class="pareja">
              ${campo({ ...ligado(una, 'desde'), forma: 'fecha', etiqueta: 'Fecha Desde' })}
              ${campo({ ...ligado(una, 'hasta'), forma: 'fecha', etiqueta: 'Fecha Hasta' })}
            </div>
            ${campo({ ...ligado(una, 'comentario'), forma: 'parrafo', etiqueta: 'Motivo del viaje' })}
            <dl class="datos-registro">
              ${dato('Localización', sesion.leer('name_suc_kiv'), 'dir_actual')}
              ${dato('Valor Informe', valor, 'valor_informe')}
            </dl>
          </form>`,
      ],
      [
        'Gastos',
        html`${avisoIncompleto(una.estado)} ${filaTotal('Total', valor, 'total_gastos')}
        ${gastosElegidos(una, 'Detalle de Gastos')}`,
      ],
      ['Multidimención', html`<h2 class="titulo-seccion">Memo</h2>`],
    ],
  });
});

/** The report was stored with the total of what was chosen; another record may have taken some of it meanwhile. */
const corregirTotal =
  (una: Informe, escrito: string | undefined): Paso =>
  async () => {
    const { codigo, elegidos } = una.estado;
    return redondear(total(elegidos), 2) === escrito || cambiarTotal(codigo, elegidos);
  };

async function actualizar(una: Informe): Promise<void> {
  if (!completo(una)) return una.poner({ pestana: 0 });
  const { fecha, desde, hasta, comentario, elegidos } = una.estado;
  const suma = total(elegidos);
  const valor = Number.isNaN(suma) ? undefined : redondear(suma, 2);
  const guardado = await guardarNuevo(
    una,
    registrar(una, tablaInformes, () => ({ fecha, desde, hasta, comentario, tipo: 'INF', valor })),
    enlazarElegidos(una),
    corregirTotal(una, valor),
  );
  if (!guardado) return;
  const { codigo } = una.estado;
  abrir();
  const pregunta = `Se guardó el informe ${codigo}.\n¿Desea ingresar mas gastos?`;
  if (!(await confirmar(pregunta, 'OK', 'Cancelar'))) irA('inicio');
}

async function abrir(): Promise<void> {
  const una = formulario.abrir(sinLlenar());
  una.poner({ catalogo: await leerCatalogoPropio() });
}

pantalla(html``, () => {
  monit_navegacion('');
  abrir();
  cuidar('informe', formulario.actual, empezado);
});
