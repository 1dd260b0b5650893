import { html, nothing, type TemplateResult } from 'lit-html';
import { Lock, LockOpen } from 'lucide';
import { alDerecho } from '../shell/filas.ts';
import type { Documento } from '../shell/files/documentos.datos.ts';
import { esImagen, figura, iconoArchivo, nombreVisible } from '../shell/files/documentos.vistas.ts';
import { icono } from '../shell/iconos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import type { DetalleUsuario } from '../shell/list/moduser.datos.ts';
import { boleanos, enLinea } from '../shell/listas.ts';
import { textoTamano } from '../shell/numeros.ts';
import { seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { retrato } from '../shell/record/retrato.ts';
import { dato } from '../shell/vistas.ts';
import type { Registro } from './listado.datos.ts';

export const filaListado = ({ id, nombre, registrado }: Documento): TemplateResult => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon('ID', id)} ${renglon('Nombre original doc.', html`<strong>${nombreVisible(nombre)}</strong>`)}
      ${renglon('Fecha registro', alDerecho(registrado))}
    </dl>
  </div>
`;

export const filaMiniatura = (documento: Documento): TemplateResult => html`
  <div class="ficha">
    ${figura(documento)}
    <div class="datos"><strong>${nombreVisible(documento.nombre)}</strong><p class="suave">${textoTamano(documento.bytes)}</p></div>
  </div>
`;

/** The document that the detail shows, as far as the server has told it. */
export interface Detalle {
  documento: Documento;
  /** Downloads, opens and deletes it. */
  caja: HTMLElement;
  /** It's a picture, but didn't come as one. */
  sinVista?: boolean;
  registro?: Registro;
  usuario?: DetalleUsuario;
}

const candado = (cerrado: boolean) => icono(cerrado ? Lock : LockOpen);

export function vistaDocumento(uno: Detalle, conVisible: boolean, volver: () => void): TemplateResult {
  const { documento, caja, sinVista, registro, usuario } = uno;
  const { id, nombre, registrado, bytes, comentario } = documento;
  return vistaDetalle({
    id: 'scanD_detalles',
    idTitulo: 'scanD_titulo',
    titulo: nombreVisible(nombre),
    volver,
    ids: { contenido: 'scanD_contenido', pagina: 'scanD_pestana', boton: 'scanD_tab' },
    pestanas: [
      [
        '',
        html`
          ${
            esImagen(nombre) && !sinVista
              ? retrato('Imagen', 'scanD_imagen')
              : html`<section>
                  <h2 class="titulo-seccion">Imagen</h2>
                  <div class="tipo-documento">${iconoArchivo(nombre)}<strong>${nombreVisible(nombre)}</strong></div>
                </section>`
          }
          <div class="descarga-documento">${caja}</div>
          <div class="secciones">
            ${seccion(
              'Datos del Archivo',
              html`${dato('ID', id)} ${dato('Referencia', nombreVisible(nombre))}
              ${dato('Usuario', usuario && enLinea(usuario.nombre, usuario.apellido))}
              ${dato('Departamento', usuario?.departamento)}
              ${dato('Privado', registro && html`${boleanos(registro.privado)} ${candado(registro.privado)}`)}
              ${
                conVisible
                  ? dato(
                      'Permitir Visualizar / Descargar',
                      registro && html`${boleanos(registro.visible)} ${candado(!registro.visible)}`,
                    )
                  : nothing
              }
              ${dato('Fecha registro', alDerecho(registrado))} ${dato('Descripción', comentario)}`,
            )}
            ${seccion(
              'Información Adicional',
              html`${dato('Creado', registro?.creado)} ${dato('Modificado', registro?.modificado)}
              ${dato('Tamaño', textoTamano(bytes))}`,
            )}
          </div>
        `,
      ],
    ],
  });
}
