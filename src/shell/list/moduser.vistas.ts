import './moduser.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { until } from 'lit-html/directives/until.js';
import { CircleUserRound, Smartphone } from 'lucide';
import { icono } from '../iconos.ts';
import { boleanos, enLinea } from '../listas.ts';
import { apartado, noCargado, seccion, vistaDetalle } from '../record/detalle.ts';
import { retrato } from '../record/retrato.ts';
import { dato, mensajeLista } from '../vistas.ts';
import { celdaMiniatura } from './modcache.ts';
import type { Conexion, DetalleUsuario, Usuario } from './moduser.datos.ts';

const dibujarSenales = (conexion?: Conexion | null) => html`
  ${conexion?.movil ? html`<span role="img" aria-label="Tiene la aplicación" title="Tiene la aplicación">${icono(Smartphone)}</span>` : nothing}
  ${conexion?.conectado ? html`<span class="en-linea">Conectado</span>` : nothing}
`;

/** The phone of a user who has the app, and the green dot of one who is connected, from the moment that it's known. */
export const senales = ({ conexion }: Usuario): TemplateResult =>
  html`<div class="senales">${until(conexion?.then(dibujarSenales), nothing)}</div>`;

/** `debajo` stands below his name and job, where that needs all the room. */
export const filaUsuario = (usuario: Usuario, finales: unknown, debajo: unknown): TemplateResult => html`
  ${celdaMiniatura('User_FP', String(usuario.codigo))}
  <div class="datos">
    <strong>${enLinea(usuario.nombre, usuario.apellido)}</strong>
    <p class="suave">${usuario.cargo}</p>
    ${debajo}
  </div>
  ${finales}
`;

/** A user whom the detail shows, as far as the server has told. */
export interface UsuarioAbierto {
  fila: Usuario;
  /** Missing for a user of another branch or without a department. */
  usuario?: DetalleUsuario;
  /** See `conexionDe`. */
  conexion?: Conexion | null;
  /** Nobody waits for it any more. */
  conexionLeida?: boolean;
  estado: 'consultando' | 'leído' | 'sin respuesta';
}

const conexionVisible = ({ conexion }: UsuarioAbierto) => {
  if (conexion === undefined) return { color: '#59A3ED', nombre: 'Conexión desconocida' };
  return conexion?.conectado
    ? { color: 'green', nombre: 'Conectado' }
    : { color: '#49505A', nombre: 'Sin conexión' };
};

const iconoConexion = (uno: UsuarioAbierto) => {
  const { color, nombre } = conexionVisible(uno);
  return html`<span id="moduser_icon" class="conexion" role="img" aria-label=${nombre} title=${nombre} style="color: ${color}">
    ${icono(CircleUserRound)}
  </span>`;
};

/** `operaciones` is what the page offers to do with the user. */
export const vistaUsuario = (
  uno: UsuarioAbierto,
  { volver, reintentar }: Record<'volver' | 'reintentar', () => void>,
  operaciones: unknown,
): TemplateResult =>
  vistaDetalle({
    id: 'moduser_detalles',
    idTitulo: 'moduser_labelcliente',
    titulo: enLinea(uno.fila.nombre, uno.fila.apellido),
    volver,
    controles: iconoConexion(uno),
    ids: { contenido: 'moduser_contenido', pagina: 'moduser_pagina', boton: 'moduser_tab' },
    pestanas: [
      [
        'Usuario',
        html`${retrato('Foto', 'moduser_foto')}
          <div id="moduser_add">${operaciones}</div>
          <div id="moduser_datos">
            ${uno.estado === 'leído' ? datosUsuario(uno, reintentar) : uno.estado === 'sin respuesta' ? mensajeLista('No se pudo cargar', reintentar) : nothing}
          </div>`,
      ],
    ],
  });

const datosUsuario = ({ usuario, conexion, conexionLeida }: UsuarioAbierto, reintentar: () => void) => html`
  ${
    usuario
      ? seccion(
          'Usuario',
          html`${dato('Código', usuario.codigo, 'moduser_id')} ${dato('Acceso', usuario.acceso, 'moduser_acceso')}
            ${dato('Nombre', usuario.nombre, 'moduser_nombre')} ${dato('Apellido', usuario.apellido, 'moduser_apellido')}
            ${dato('Cargo', usuario.cargo, 'moduser_cargo')} ${dato('Departamento', usuario.departamento, 'moduser_departamento')}
            ${dato('Empresa', usuario.empresa, 'moduser_empresa')} ${dato('Inactivo', boleanos(usuario.revocado), 'moduser_inactivo')}`,
        )
      : apartado(
          'Usuario',
          html`<p class="mensaje">Este usuario no pertenece a tu sucursal o no tiene departamento.</p>`,
        )
  }
  ${
    conexion === undefined
      ? apartado('Última conexión', noCargado(conexionLeida ?? false, reintentar))
      : seccion(
          'Última conexión',
          html`${dato('Fecha', conexion?.fecha, 'moduser_fecha')}
            ${dato('Hora', conexion?.hora, 'moduser_hora')}
            ${dato('Proceso', conexion?.proceso ?? 'Ninguno', 'moduser_proceso')}`,
        )
  }
`;
