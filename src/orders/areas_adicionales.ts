import { html } from 'lit-html';
import { apertura } from '../shell/apertura.ts';
import { avisarFaltas } from '../shell/dialogs/campos.ts';
import { alerta, alertDismissed } from '../shell/dialogs/dialogos.ts';
import { sinRepetir } from '../shell/espera.ts';
import { escribir, fragmento, porId } from '../shell/fragmento.ts';
import { divisas, redondear } from '../shell/numeros.ts';
import { pedirDatos, servicioKiv } from '../shell/peticiones.ts';
import { verVista } from '../shell/pila.ts';
import { filaCampo } from './areas_adicionales.vistas.ts';
import { vars } from './estado.ts';
import { ponerValor, valor } from './formulario.campos.ts';
import type { order_item } from './pedidos.tipos.ts';

/** A field that the company wants of every line. */
export interface CampoAdicional {
  NumCampo: number | string;
  Referencia: string;
  /** Either of them means that the field must be filled. */
  Obligatorio: boolean;
  Consulta: boolean;
}

const leerCampos = (texto: string): CampoAdicional[] | undefined => {
  try {
    const { CamposAdicionales }: { CamposAdicionales?: unknown } = JSON.parse(texto);
    return Array.isArray(CamposAdicionales) ? CamposAdicionales : undefined;
  } catch {
    return undefined;
  }
};

const pedirCampos = () => pedirDatos(servicioKiv('WS_CamposAdicionalesLinea'), leerCampos);

/** The values of a line's fields by their number. */
const valoresDe = (info = ''): Map<string, string> =>
  new Map(
    info
      .split('|')
      .slice(1)
      .map((campo) => campo.split(';') as [string, string]),
  );

const entrada = (n: number) => porId<HTMLInputElement>(`nomb_der${n}`);

/** What was typed, without the two signs that keep the fields apart. */
const escrito = (n: number) => (entrada(n)?.value ?? '').replace(/[|;]/g, '');

/** A typed number; nothing for an empty field. A "," before three digits groups them, any other is a point. */
function numeroDe(id: string): number | null {
  const texto = valor(id)
    .replace(/,(?=\d{3}(?!\d))/g, '')
    .replace(',', '.')
    .trim();
  const numero = Number(texto);
  return texto && !Number.isNaN(numero) ? numero : null;
}

const lectura = apertura();
let linea: order_item | undefined;
let alGuardar = () => {};

function dibujarCampos(campos: CampoAdicional[]): void {
  const valores = valoresDe(linea?.info_adicional);
  vars.longitud = campos.length;
  porId('tab_areas')?.replaceChildren(
    fragmento(
      html`${campos.map((campo, n) => filaCampo(campo, n, valores.get(String(campo.NumCampo)) ?? ''))}`,
    ),
  );
}

/**
 * What the salesperson asks for a line: another price or discount, why, and the values of the fields that the
 * company added to lines.
 */
export const pedidos_areas_adic = {
  async iniciar(una: order_item, callback: () => void): Promise<void> {
    linea = una;
    alGuardar = callback;
    Object.assign(vars, { num: una.num ?? 0, pre_ref: una.pu, longitud: 0 });
    escribir('pd_prec_refer', `${divisas(una.pu)} ${una.moneda}`);
    ponerValor('pn_soli', una.precio_sol?.toFixed(2) ?? '');
    ponerValor('pn_desc_sol', una.precio_descto?.toFixed(2) ?? '');
    ponerValor('pn_mot_sol', una.motiv_solic ?? '');
    porId('tab_areas')?.replaceChildren();
    verVista('v_pedidos_areas_adi');
    const vigente = lectura.abrir();
    const campos = await pedirCampos();
    if (campos && vigente()) dibujarCampos(campos);
  },

  /** Price and discount follow each other; without one there is no other. */
  calcular(campo: string): void {
    const { pre_ref } = vars;
    const esDescuento = campo === 'pn_desc_sol';
    const otro = esDescuento ? 'pn_soli' : 'pn_desc_sol';
    const numero = numeroDe(campo);
    if (esDescuento && Number(numero) >= 100) {
      ponerValor(campo, '');
      ponerValor(otro, '');
      alerta('El Descuento NO puede ser superior al 100%').then(alertDismissed);
      return;
    }
    // "-" or "." is the beginning of a number, and asks for nothing yet.
    if (numero === null) return ponerValor(otro, '');
    const descuento = pre_ref ? ((pre_ref - numero) * 100) / pre_ref : 0;
    ponerValor(otro, redondear(esDescuento ? pre_ref - (pre_ref * numero) / 100 : descuento, 2));
  },

  /** Puts everything on the line, unless a field that must be filled is empty. */
  guardar_areas_adic: sinRepetir(async () => {
    if (!linea) return;
    const vigente = lectura.abrir();
    const campos = await pedirCampos();
    if (!campos || !vigente()) return;
    // The user was faster than the first answer, or it never came.
    if (campos.length !== vars.longitud) return dibujarCampos(campos);
    const faltan = campos.flatMap(({ Obligatorio, Consulta }, n) =>
      (Obligatorio || Consulta) && !escrito(n) ? (entrada(n) ?? []) : [],
    );
    if (faltan.length) return avisarFaltas(...faltan);
    Object.assign(linea, {
      precio_sol: numeroDe('pn_soli'),
      precio_descto: numeroDe('pn_desc_sol'),
      motiv_solic: valor('pn_mot_sol'),
      info_adicional: campos.map(({ NumCampo }, n) => `|${NumCampo};${escrito(n)}`).join(''),
    });
    vars.longitud = 0;
    verVista('v_pedido_nuevo');
    alGuardar();
  }),

  atras(): void {
    lectura.cerrar();
    verVista('v_pedido_nuevo');
  },
};
