import { html } from 'lit-html';
import type { Registro } from '../expenses/detalle.ts';
import type { Lista } from '../expenses/edicion.ts';
import { importe } from '../shell/numeros.ts';
import type { Abierta } from '../shell/vista.ts';
import { dato } from '../shell/vistas.ts';
import type { DatosRegistro } from './detalle.ts';
import { crearEditorRegistro, edicionDe, paginaInformacion, totalNuevo } from './edicion.ts';

const abrir = crearEditorRegistro({
  informacion: (una) =>
    paginaInformacion(una, {
      titulo: 'Información de Informe',
      etiquetaCodigo: 'Código',
      valores: html`<dl class="datos-registro">${dato('Valor', importe(totalNuevo(una.estado)))}</dl>`,
    }),
  conTotal: true,
  perdida: ({ movido }) =>
    movido ? 'Puede que los gastos del informe ya hayan cambiado, y su total no.' : undefined,
});

/** Changes a report from its open detail: its comment and the expenses that it holds. */
export const modclienteedicion_informes = {
  iniciar({ estado }: Abierta<Registro<DatosRegistro>>, lista: Lista): void {
    const edicion = edicionDe(estado, `Informe ${estado.codigo}`);
    if (edicion) abrir(edicion, lista);
  },
};
