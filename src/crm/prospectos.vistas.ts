import { html, type TemplateResult } from 'lit-html';
import { cifra, importe } from '../shell/numeros.ts';
import { enMapa, seccion } from '../shell/record/detalle.ts';
import { dato } from '../shell/vistas.ts';
import { diaYek } from '../shell/yek.acceso.ts';
import type { Prospecto } from './prospectos.datos.ts';
import type { Detalle } from './registros.vistas.ts';

export const seccionesProspecto = (
  uno: Prospecto,
  { registro, textos, comentarios }: Detalle<Prospecto>,
  mapa: (linea: string) => void,
): TemplateResult => html`
  ${seccion(
    'Información General',
    html`${dato('ID Prospecto', registro.id)} ${dato('Usuario asignado', textos.asignado)}
    ${dato('Usuario supervisor', textos.supervisor)} ${dato('Gerente', textos.gerente)}
    ${dato('Nombre prospecto', uno.nombre)} ${dato('Nombre comercial', uno.comercial)} ${dato('RFC', uno.rfc)}
    ${dato('N°. Empleados', cifra(uno.empleados))} ${dato('N°. Sucursales', cifra(uno.sucursales))}
    ${dato('Ingresos anuales', importe(uno.ingresos))} ${dato('Tipo prospecto', textos.tipo)}
    ${dato('Estado prospecto', textos.estado)} ${dato('Sector empresa', textos.sector)}
    ${dato('Segmento', textos.segmento)} ${dato('Giro / Actividad', uno.giro)}
    ${dato('Fecha reserva hasta', diaYek(uno.reserva))} ${dato('Cód. cliente externo', uno.clienteExterno)}
    ${dato('Página Web', uno.pagina)} ${dato('Email', uno.email)}`,
  )}
  ${seccion(
    'Origen del Prospecto',
    html`${dato('Origen prospecto', textos.origen)} ${dato('Comentarios del origen', uno.comentariosOrigen)}`,
  )}
  ${seccion(
    'Marketing Digital',
    html`${dato('URL registro', uno.urlRegistro)} ${dato('URL info adicional', uno.urlInformacion)}
    ${dato('Calif. digital', uno.calificacion)} ${dato('Palabras buscador', uno.palabras)}
    ${dato('Keyword adwords', uno.adwords)}`,
  )}
  ${seccion(
    'Teléfonos / Fax Adicional',
    html`${dato('Teléfono principal', uno.telefono)} ${dato('Último Comentario', comentarios?.at(-1)?.texto)}`,
  )}
  ${seccion(
    'Dirección',
    html`${dato('Domicilio', enMapa(uno.domicilio, mapa))} ${dato('Colonia', uno.colonia)}
    ${dato('Delegación o Municipio', uno.municipio)} ${dato('Estado', uno.region)}
    ${dato('N°. Exterior', uno.exterior)} ${dato('Localidad', uno.localidad)}
    ${dato('Ciudad', enMapa(uno.ciudad, mapa))} ${dato('País', enMapa(uno.pais, mapa))}`,
  )}
`;
