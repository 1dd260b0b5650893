import { html, nothing } from 'lit-html';
import { CircleUserRound, Smartphone } from 'lucide';
import { icono } from '../iconos.ts';
import { boleanos } from '../listas.ts';
import { seccion, vistaDetalle } from '../record/detalle.ts';
import { retrato } from '../record/retrato.ts';
import { dato } from '../vistas.ts';
import { celdaMiniatura } from './modcache.ts';
import type { Detalle, Usuario } from './moduser.datos.ts';

/** The phone of a user who has the app, and the green dot of one who is connected. */
export const senales = ({ cell, online }: Usuario) => html`
  ${cell ? html`<span class="senal" title="Tiene la aplicación">${icono(Smartphone)}</span>` : nothing}
  ${online ? html`<span class="senal en-linea" role="img" aria-label="Conectado" title="Conectado"></span>` : nothing}
`;

export const filaUsuario = (usuario: Usuario, finales: unknown) => html`
  ${celdaMiniatura(String(usuario.c1), 'redonda')}
  <div class="datos">
    <strong>${usuario.c2} ${usuario.c3}</strong>
    <p class="suave">${usuario.c5}</p>
  </div>
  ${finales}
`;

export const detalleVacio = (volver: () => void) =>
  vistaDetalle({
    id: 'moduser_detalles',
    idTitulo: 'moduser_labelcliente',
    volver,
    controles: html`<span id="moduser_icon" class="conexion">${icono(CircleUserRound)}</span>`,
    ids: { contenido: 'moduser_contenido', pagina: 'moduser_pagina', boton: 'moduser_tab' },
    pestanas: [
      [
        'Usuario',
        html`${retrato('Foto', 'moduser_foto')}
          <div id="moduser_add"></div>
          <div id="moduser_datos"></div>`,
      ],
    ],
  });

export const datosUsuario = ({ usuario, conexion }: Detalle) => html`
  ${seccion(
    'Usuario',
    usuario
      ? html`${dato('Código', usuario.c1, 'moduser_id')} ${dato('Acceso', usuario.c2, 'moduser_acceso')}
            ${dato('Nombre', usuario.c3, 'moduser_nombre')} ${dato('Apellido', usuario.c4, 'moduser_apellido')}
            ${dato('Cargo', usuario.c5, 'moduser_cargo')} ${dato('Departamento', usuario.c6, 'moduser_departamento')}
            ${dato('Empresa', usuario.c7, 'moduser_empresa')} ${dato('Inactivo', boleanos(usuario.c8), 'moduser_inactivo')}`
      : html`<p class="mensaje">Este usuario no pertenece a tu sucursal o no tiene departamento.</p>`,
  )}
  ${seccion(
    'Última conexión',
    html`${dato('Fecha', conexion?.c3 ?? '00/00/00', 'moduser_fecha')}
      ${dato('Hora', conexion?.c4 ?? '00/00/00', 'moduser_hora')}
      ${dato('Proceso', conexion?.c5 ?? 'Ninguno', 'moduser_proceso')}`,
  )}
`;
