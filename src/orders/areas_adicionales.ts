import { html, type TemplateResult } from 'lit-html';
import { Check } from 'lucide';
import { conBorrador } from '../shell/borrador.ts';
import { alerta, dejarCambios } from '../shell/dialogs/dialogos.ts';
import { sinRepetir } from '../shell/espera.ts';
import { bandera, type Fila, filasDe, texto } from '../shell/filas.ts';
import { icono } from '../shell/iconos.ts';
import { divisas } from '../shell/numeros.ts';
import { pedirDatos, servicioKiv } from '../shell/peticiones.ts';
import { type ConFaltas, campo, exigir, ligado } from '../shell/record/formulario.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import { leerNumero, type Solicitud, seguir } from './areas_adicionales.reglas.ts';
import type { order_item } from './pedidos.tipos.ts';

/** A field that the company wants of every line. */
const columnas = {
  NumCampo: texto('NumCampo'),
  Referencia: texto('Referencia'),
  /** Either of them means that the field must be filled. */
  Obligatorio: bandera('Obligatorio'),
  Consulta: bandera('Consulta'),
};

type CampoAdicional = Fila<typeof columnas>;

function leerCampos(respuesta: string): CampoAdicional[] | undefined {
  try {
    return filasDe(JSON.stringify(JSON.parse(respuesta)?.CamposAdicionales ?? null), columnas);
  } catch {
    return undefined;
  }
}

const pedirCampos = () => pedirDatos(servicioKiv('WS_CamposAdicionalesLinea'), leerCampos);

/** The values of a line's fields by their number. */
const valoresDe = (info = ''): Record<string, string> =>
  Object.fromEntries(
    info
      .split('|')
      .slice(1)
      .map((valor) => valor.split(';')),
  );

/** What the user asked for a line. */
type Pedido = Pick<order_item, 'precio_sol' | 'precio_descto' | 'motiv_solic' | 'info_adicional'>;

interface Areas extends Solicitud, ConFaltas {
  linea: order_item;
  motivo: string;
  /** Missing until the server has told them. */
  campos?: CampoAdicional[];
  valores: Record<string, string>;
  alGuardar(pedido: Pedido): void;
}

const idCampo = (n: number) => `nomb_der${n}`;

/** The marks that stay when these fields are written in. */
const faltasSin = ({ faltas = [] }: Areas, ...escritos: string[]) =>
  faltas.filter((campo) => !escritos.includes(campo));

const vista = crearVista<Areas>('v_pedidos_areas_adi', (una): TemplateResult => {
  const { linea, campos = [], valores, faltas = [] } = una.estado;
  const numero = (nombre: keyof Solicitud, id: string, etiqueta: string) =>
    campo({
      ...ligado(una, nombre),
      id,
      forma: 'numero',
      etiqueta,
      motivo: 'No es un número',
      escribir: (valor) => pedidos_areas_adic.calcular(id, valor),
    });
  return html`
    <section id="v_pedidos_areas_adi" class="vista" hidden>
      ${cabecera('Datos adicionales', { volver: pedidos_areas_adic.atras })}
      <main class="contenido">
        <div class="formulario">
          <p class="referencia">
            <span>Precio de referencia</span>
            <strong id="pd_prec_refer" class="moneda">${divisas(linea.precio)} ${linea.moneda}</strong>
          </p>
          <div class="pareja">
            ${numero('precio', 'pn_soli', 'Precio solicitado')}
            ${numero('descuento', 'pn_desc_sol', 'Descuento solicitado %')}
          </div>
          ${campo({ ...ligado(una, 'motivo'), id: 'pn_mot_sol', etiqueta: 'Motivo' })}
          <div id="tab_areas">${campos.map(({ NumCampo, Referencia, Obligatorio, Consulta }, n) =>
            campo({
              id: idCampo(n),
              etiqueta: `${Referencia}${Obligatorio || Consulta ? ' *' : ''}`,
              valor: valores[NumCampo] ?? '',
              falta: faltas.includes(idCampo(n)),
              escribir(valor) {
                // Without the two signs that keep the fields apart.
                const limpio = valor.replace(/[|;]/g, '');
                una.poner({
                  valores: { ...una.estado.valores, [NumCampo]: limpio },
                  faltas: faltasSin(una.estado, idCampo(n)),
                });
              },
            }),
          )}</div>
          <button class="enviar" @click=${pedidos_areas_adic.guardar_areas_adic}>${icono(Check)}Guardar</button>
        </div>
      </main>
    </section>
  `;
});

async function cargar(una: Abierta<Areas>): Promise<CampoAdicional[] | undefined> {
  const campos = await pedirCampos();
  if (campos) una.poner({ campos });
  return campos;
}

/** Puts everything on the line, unless a field that must be filled is empty or a number can't be read. */
async function guardar(una: Abierta<Areas>): Promise<void> {
  const vistos = una.estado.campos?.length ?? 0;
  const campos = await una.esperar(cargar(una));
  // Without them nobody knows what the line has to keep. Those that come only now have yet to be filled.
  if (!una.visible() || campos?.length !== vistos) return;
  const { precio, descuento, motivo, valores, alGuardar } = una.estado;
  const [precio_sol, precio_descto] = [leerNumero(precio), leerNumero(descuento)];
  const obligatorios = campos.flatMap(({ NumCampo, Obligatorio, Consulta }, n) =>
    Obligatorio || Consulta ? [[idCampo(n), valores[NumCampo]]] : [],
  );
  const listo = exigir(una, {
    precio: precio_sol !== undefined,
    descuento: precio_descto !== undefined,
    ...Object.fromEntries(obligatorios),
  });
  if (!listo) return;
  vista.cerrar();
  alGuardar({
    precio_sol,
    precio_descto,
    motiv_solic: motivo,
    info_adicional: campos.map(({ NumCampo }) => `|${NumCampo};${valores[NumCampo] ?? ''}`).join(''),
  });
}

type Escrito = Pick<Areas, 'precio' | 'descuento' | 'motivo' | 'valores'>;

const escritoEn = ({ precio, descuento, motivo, valores }: Areas): Escrito => ({
  precio,
  descuento,
  motivo,
  valores,
});

/** A number with two decimals, or with all that there are. */
const comoTexto = (numero?: number | null): string => {
  const dos = numero?.toFixed(2) ?? '';
  return numero && Number(dos) !== numero ? `${numero}` : dos;
};

/** The same as the line has it. */
const deLinea = (linea: order_item): Escrito => ({
  precio: comoTexto(linea.precio_sol),
  descuento: comoTexto(linea.precio_descto),
  motivo: linea.motiv_solic ?? '',
  valores: valoresDe(linea.info_adicional),
});

/** What was typed and erased again is as if it had never been there. */
const huella = (escrito: Escrito): string => JSON.stringify(escrito, (_, valor) => valor || undefined);

/** Whether leaving the form would lose something. */
const hayCambios = (uno: Areas): boolean => huella(escritoEn(uno)) !== huella(deLinea(uno.linea));

const recuperar = conBorrador<Escrito>('areas_adicionales');

/**
 * What the salesperson asks for a line: another price or discount, why, and the values of the fields that the
 * company added to lines.
 */
export const pedidos_areas_adic = {
  /** `documento` tells the order from others that have such a line. */
  async iniciar(linea: order_item, documento: string, alGuardar: (pedido: Pedido) => void): Promise<void> {
    const una = vista.abrir({ linea, ...deLinea(linea), alGuardar });
    recuperar({
      registro: `${documento} ${linea.codigo}`,
      leer: () => (una === vista.actual() && hayCambios(una.estado) ? escritoEn(una.estado) : undefined),
      poner: (escrito) => una.poner(escrito),
    });
    await cargar(una);
  },

  /** Follows what was typed as price or discount. */
  calcular(campo: string, valor: string): void {
    const una = vista.actual();
    if (!una) return;
    const cambiado = campo === 'pn_desc_sol' ? 'descuento' : 'precio';
    const faltas = faltasSin(una.estado, 'precio', 'descuento');
    if (cambiado === 'descuento' && Number(leerNumero(valor)) >= 100) {
      una.poner({ precio: '', descuento: '', faltas });
      alerta('El Descuento NO puede ser superior al 100%');
    } else una.poner({ ...seguir(cambiado, valor, una.estado.linea.precio), faltas });
  },

  guardar_areas_adic: sinRepetir(async () => {
    const una = vista.actual();
    if (una) await guardar(una);
  }),

  async atras(): Promise<void> {
    const una = vista.actual();
    if (una && hayCambios(una.estado) && !(await dejarCambios())) return;
    vista.cerrar();
  },
};
