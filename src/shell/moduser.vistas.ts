import { html, nothing } from 'lit-html';
import { CircleUserRound, Smartphone } from 'lucide';
import { icono } from './iconos.ts';
import { boleanos } from './listas.ts';
import { celdaMiniatura } from './modcache.ts';
import type { Detalle, Usuario } from './moduser.datos.ts';
import { cabecera, dato } from './vistas.ts';

/** The phone of a user who has the app, and the green dot of one who is connected. */
export const senales = ({ cell, online }: Usuario) => html`
  ${cell ? html`<span class="senal" title="Tiene la aplicación">${icono(Smartphone)}</span>` : nothing}
  ${online ? html`<span class="senal en-linea" role="img" aria-label="Conectado" title="Conectado"></span>` : nothing}
`;

export const filaUsuario = (usuario: Usuario, posicion: number, finales: unknown) => html`
  ${celdaMiniatura(String(usuario.c1), posicion, 'redonda')}
  <div class="datos">
    <strong>${usuario.c2} ${usuario.c3}</strong>
    <p class="suave">${usuario.c5}</p>
  </div>
  ${finales}
`;

export const vistaDetalle = (volver: () => void) => html`
  <section id="moduser_detalles" class="vista" hidden>
    ${cabecera('', {
      volver,
      id: 'moduser_labelcliente',
      controles: html`<span id="moduser_icon" class="conexion">${icono(CircleUserRound)}</span>`,
    })}
    <div class="contenido">
      <figure class="retrato">
        <figcaption class="titulo-seccion">Foto</figcaption>
        <div id="moduser_foto"></div>
      </figure>
      <div id="moduser_add"></div>
      <div id="moduser_datos"></div>
    </div>
  </section>
`;

export const datosUsuario = ({ usuario, conexion }: Detalle) => html`
  <h2 class="titulo-seccion">Usuario</h2>
  <dl class="datos-registro">
    ${
      usuario
        ? html`${dato('Código', usuario.c1, 'moduser_id')} ${dato('Acceso', usuario.c2, 'moduser_acceso')}
            ${dato('Nombre', usuario.c3, 'moduser_nombre')} ${dato('Apellido', usuario.c4, 'moduser_apellido')}
            ${dato('Cargo', usuario.c5, 'moduser_cargo')} ${dato('Departamento', usuario.c6, 'moduser_departamento')}
            ${dato('Empresa', usuario.c7, 'moduser_empresa')} ${dato('Inactivo', boleanos(usuario.c8), 'moduser_inactivo')}`
        : html`<p class="mensaje">Este usuario no pertenece a tu sucursal o no tiene departamento.</p>`
    }
  </dl>
  <h2 class="titulo-seccion">Última conexión</h2>
  <dl class="datos-registro">
    ${dato('Fecha', conexion?.c3 ?? '00/00/00', 'moduser_fecha')}
    ${dato('Hora', conexion?.c4 ?? '00/00/00', 'moduser_hora')}
    ${dato('Proceso', conexion?.c5 ?? 'Ninguno', 'moduser_proceso')}
  </dl>
`;
