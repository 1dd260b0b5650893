import './tarjetas.css';
import { html } from 'lit-html';
import { type Fila, real, texto } from '../shell/filas.ts';
import { enListado, Listado } from '../shell/list/listado.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { divisas } from '../shell/numeros.ts';
import { pantalla } from '../shell/pantalla.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { valorVisible } from '../shell/vistas.ts';

const columnas = {
  nombre: texto('CUENTA_BANCO_DESCRIPCION'),
  saldo: real('BALANCE_CUENTA'),
  moneda: texto('NOMBRE_MONEDA'),
  codigo: texto('CODIGO_BANCO_EMPRESA'),
};

type Cuenta = Fila<typeof columnas>;

/** The accounts that the branch may use: its own and those of the whole company. */
const leerCuentas = (): Promise<Cuenta[] | undefined> =>
  leerTabla(
    columnas,
    sentencia`FROM BANC_Ficha_Principal WHERE EMPRESA = ${sesion.leer('id_emp_kiv')}
      AND MODIFICACION_TEMPORAL = False AND INACTIVO = False AND CUENTA_CAJA_EFECTIVO = False
      AND (CODIGO_LOCAL = ${sesion.leer('id_suc_kiv')} OR CODIGO_LOCAL = '')`,
  );

/** The server writes names in capitals, which are hard to read. */
const enPalabras = (nombre: string): string =>
  nombre.toLowerCase().replace(/(?<=^|\s)\S/g, (inicial) => inicial.toUpperCase());

const listado = new Listado<Cuenta>({
  ids: {
    vista: 'bancos',
    buscador: 'filtro_bancos',
    cuenta: 'bancos_num',
    lista: 'g_bancos',
    indices: 'bancos_indices',
  },
  titulo: 'Saldo de Bancos',
  marcador: 'Filtrar cuentas...',
  aspectos: [
    enListado(
      ({ nombre, moneda, saldo }) => html`
        <dl class="ficha renglones">
          ${renglon('Cuenta', valorVisible(enPalabras(nombre)))} ${renglon('Moneda', valorVisible(enPalabras(moneda)))}
          ${renglon('Balance', html`<span class="cantidad ${saldo < 0 ? 'error' : ''}">${divisas(saldo)}</span>`)}
        </dl>
      `,
    ),
  ],
  coincide: ({ nombre, moneda }, texto) =>
    [nombre, moneda].some((valor) => valor.toUpperCase().includes(texto.toUpperCase())),
  acciones: { actualizar: saldos },
});

async function saldos(): Promise<void> {
  await listado.cargar(leerCuentas);
}

pantalla(html`${listado.vista}`, () => {
  listado.abrirComo('pantalla', 'Saldo de Bancos');
  saldos();
  monit_navegacion('');
  modulos_reg_navegacion('sld_bancos');
});
