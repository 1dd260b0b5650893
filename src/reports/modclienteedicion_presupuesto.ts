import { html } from 'lit-html';
import type { Registro } from '../expenses/detalle.ts';
import type { Lista } from '../expenses/edicion.ts';
import { leerImporte, motivoImporte } from '../expenses/gastos.reglas.ts';
import { importe } from '../shell/numeros.ts';
import { cambiosDe } from '../shell/record/edicion.reglas.ts';
import { conGuardado } from '../shell/record/edicion.ts';
import { editable } from '../shell/record/editable.ts';
import { exigir } from '../shell/record/formulario.ts';
import type { Abierta } from '../shell/vista.ts';
import { dato } from '../shell/vistas.ts';
import { crearEditorRegistro, type EdicionRegistro, edicionDe, paginaInformacion } from './edicion.ts';
import type { DatosPresupuesto } from './modpresu.ts';
import type { Linea } from './registros.datos.ts';
import { lineasPlaneadas } from './registros.vistas.ts';
import { type Totales, totalesDe } from './totales.reglas.ts';

interface EdicionPresupuesto extends EdicionRegistro {
  lineas: Linea[];
  /** As they were when the editor was opened. */
  sumas: Totales | undefined;
}

const abrir = crearEditorRegistro<EdicionPresupuesto>({
  informacion(una) {
    const { datos, lineas, sumas } = una.estado;
    return paginaInformacion(una, {
      titulo: 'Información de Presupuesto',
      etiquetaCodigo: 'Cód. Presupuesto',
      valores: html`
        <div class="datos-registro">
          ${editable({
            ...conGuardado(una, 'valor'),
            forma: 'numero',
            etiqueta: 'Valor Presupuesto',
            motivo: motivoImporte,
          })}
        </div>
        <dl class="datos-registro">
          ${dato('Valor Gastado', sumas && importe(sumas.gastado))}
          ${dato('Diferencia', sumas && importe(sumas.diferencia))}
        </dl>
      `,
      despues: html`<h2 class="titulo-seccion">Detalle de Gastos</h2>
        ${lineasPlaneadas(lineas, datos.catalogo)}`,
    });
  },
  conTotal: false,
  valida: (una) => {
    const cambios = cambiosDe(una.estado);
    return exigir(una, { valor: !('valor' in cambios) || !Number.isNaN(leerImporte(una.estado.valor)) });
  },
});

/** Changes a budget from its open detail: its amount, its comment and the expenses that it holds. */
export const modclienteedicion_presupuesto = {
  iniciar({ estado }: Abierta<Registro<DatosPresupuesto>>, lista: Lista): void {
    const edicion = edicionDe(estado, `Presupuesto ${estado.codigo}`);
    const { lineas = [] } = estado.datos;
    if (edicion) abrir({ ...edicion, lineas, sumas: totalesDe(estado.datos) }, lista);
  },
};
