import { html, type TemplateResult } from 'lit-html';
import { cifra, importe } from '../shell/numeros.ts';
import { seccion } from '../shell/record/detalle.ts';
import { dato } from '../shell/vistas.ts';
import { diaYek } from '../shell/yek.acceso.ts';
import type { Oportunidad } from './oportunidades.datos.ts';
import type { Detalle } from './registros.vistas.ts';

export const seccionesOportunidad = (
  una: Oportunidad,
  { registro, textos, comentarios }: Detalle<Oportunidad>,
): TemplateResult => html`
  ${seccion(
    'Información General',
    html`${dato('ID Oportunidad', registro.id)} ${dato('Usuario Asignado', textos.asignado)}
    ${dato('U. Supervisor', textos.supervisor)} ${dato('Gerente', textos.gerente)}
    ${dato('ID Prospecto', una.prospecto)} ${dato('Nombre Prospecto', registro.nombre)}
    ${dato('Nombre Oportunidad', una.nombre)} ${dato('Fecha Inicio', diaYek(una.inicio))}
    ${dato('Fecha Cierre Probable', diaYek(una.cierre))} ${dato('Fecha Vigencia', diaYek(una.vigencia))}
    ${dato('Origen Oportunidad', una.origen || 'Ninguno')} ${dato('Número Cotización', cifra(una.cotizacion))}
    ${dato('Ciclo Oportunidad', textos.ciclo)} ${dato('Estado de la Oportunidad', una.estado)}
    ${dato('% Probabilidad', cifra(una.probabilidad))} ${dato('Último Comentario', comentarios?.at(-1)?.texto)}
    ${dato('Fecha Reactivación', diaYek(una.reactivacion))} ${dato('Comentario Maduración', una.maduracion)}`,
  )}
  ${seccion(
    'Valores',
    html`${dato('Valor Oportunidad', importe(una.valorUS, 'US'))}
    ${dato('Valor Proporcional', importe(una.proporcionalUS, 'US'))}
    ${dato('Valor Oportunidad', importe(una.valorMN, 'MN'))}
    ${dato('Valor Proporcional', importe(una.proporcionalMN, 'MN'))}`,
  )}
`;
