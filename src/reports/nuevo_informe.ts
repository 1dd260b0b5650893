import { html } from 'lit-html';
import { Receipt } from 'lucide';
import { leerCatalogoPropio } from '../expenses/catalogo.datos.ts';
import { leerGasto } from '../expenses/gastos.datos.ts';
import { avisoIncompleto, cuidar, guardarNuevo, registrar } from '../expenses/nuevoregistro.ts';
import { cambiarTotal } from '../expenses/presupuestos.datos.ts';
import { leerDia } from '../shell/filas.ts';
import { importe, redondear } from '../shell/numeros.ts';
import { busqueda } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { apartado, vistaDetalle } from '../shell/record/detalle.ts';
import { barraEnviar, campo, exigir, ligado } from '../shell/record/formulario.ts';
import { type Paso, seguirCon } from '../shell/record/pasos.ts';
import { sesion } from '../shell/sesion.ts';
import { diaUTC } from '../shell/tiempo.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { dato, vacia } from '../shell/vistas.ts';
import {
  elegirPara,
  empezado,
  enlazarElegidos,
  type Formulario,
  gastosElegidos,
  sinLlenar,
} from './nuevo.ts';
import { sinGasto, tablaInformes } from './registros.datos.ts';
import { filaTotal } from './registros.vistas.ts';
import { total } from './totales.reglas.ts';

type Informe = Abierta<Formulario>;

/** A report covers the days of its expenses, unless its user says otherwise. */
const periodo = ({ desde, hasta, elegidos }: Formulario) => {
  // An earlier version may have kept them as the server wrote them.
  const dias = elegidos.flatMap(({ fecha }) => leerDia(fecha) || []).sort((a, b) => diaUTC(a) - diaUTC(b));
  return { desde: desde || (dias[0] ?? ''), hasta: hasta || (dias.at(-1) ?? '') };
};

const formulario = crearVista<Formulario>('modinv_detalles', (una) => {
  const { pestana, elegidos, enviado } = una.estado;
  const { desde, hasta } = periodo(una.estado);
  const valor = importe(total(elegidos));
  return vistaDetalle({
    id: 'modinv_detalles',
    idTitulo: 'titulo_informe',
    titulo: 'Nuevo informe de gastos',
    // What comes next.
    pie:
      pestana || elegidos.length || enviado
        ? barraEnviar('Guardar', () => actualizar(una))
        : barraEnviar('Elegir gastos', () => elegirPara(una), Receipt),
    ids: { contenido: 'modinv_scroll', pagina: 'modinv_d_pest', boton: 'modinv_tab' },
    encima: avisoIncompleto(una.estado),
    pestana,
    alElegir: (otra) => una.poner({ pestana: otra }),
    pestanas: [
      [
        'Informe',
        html`<form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
            ${campo({ ...ligado(una, 'comentario'), forma: 'parrafo', etiqueta: 'Motivo del viaje' })}
            <div class="pareja">
              ${campo({ ...ligado(una, 'desde'), valor: desde, forma: 'fecha', etiqueta: 'Fecha Desde' })}
              ${campo({ ...ligado(una, 'hasta'), valor: hasta, forma: 'fecha', etiqueta: 'Fecha Hasta' })}
            </div>
            ${campo({ ...ligado(una, 'fecha'), forma: 'fecha', etiqueta: 'Fecha Registro' })}
            <dl class="datos-registro">
              ${dato('Gastos', elegidos.length)} ${dato('Valor Informe', valor, 'valor_informe')}
              ${dato('Localización', sesion.leer('name_suc_kiv'), 'dir_actual')}
            </dl>
          </form>`,
      ],
      [
        'Gastos',
        html`${filaTotal('Total', valor, 'total_gastos')} ${gastosElegidos(una, 'Detalle de Gastos')}`,
      ],
      ['Multidimensión', apartado('Memo', vacia('Sin registros'))],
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
  una.poner({ pestana: 0 });
  const { fecha, comentario, elegidos } = una.estado;
  const { desde, hasta } = periodo(una.estado);
  if (!exigir(una, { comentario, desde, hasta, fecha })) return;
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
  await seguirCon(`Se guardó el informe ${codigo}.`, 'Crear otro informe', {
    'Ver mis informes': 'Listado_informes',
  });
}

async function abrir(): Promise<void> {
  const una = formulario.abrir(sinLlenar());
  una.poner({ catalogo: await leerCatalogoPropio() });
}

/** The expense that the page was opened for joins what is in the form. */
async function agregarPedido(codigo: string): Promise<void> {
  const una = formulario.actual();
  const [gasto] = (await una?.esperar(leerGasto(codigo))) ?? [];
  if (!una || !gasto || gasto.enlace || gasto.liquidado || Number.isNaN(gasto.valor)) return;
  una.poner({ elegidos: [...sinGasto(una.estado.elegidos, gasto), gasto] });
}

pantalla(html``, async () => {
  abrir();
  await cuidar('informe', formulario.actual, empezado);
  if (busqueda) agregarPedido(busqueda);
});
