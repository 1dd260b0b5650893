import { html, type TemplateResult } from 'lit-html';
import { cifra, divisas } from '../shell/numeros.ts';
import { seccion } from '../shell/record/detalle.ts';
import { dato } from '../shell/vistas.ts';
import { diaYek } from '../shell/yek.acceso.ts';
import type { Oportunidad } from './oportunidades.datos.ts';
import type { Detalle } from './registros.vistas.ts';

const dinero = (moneda: string, valor: number) => (Number.isNaN(valor) ? '' : `${moneda} ${divisas(valor)}`);

export const seccionesOportunidad = (
  una: Oportunidad,
  { registro, textos, comentarios }: Detalle<Oportunidad>,
): TemplateResult => html`
  ${seccion(
    'Información General',
    html`${dato('Id. Oportunidad', registro.id)} ${dato('Usuario Asignado', textos.asignado)}
    ${dato('U. Supervisor', textos.supervisor)} ${dato('Gerente', textos.gerente)}
    ${dato('ID Prospecto', una.prospecto)} ${dato('Nombre Prospecto', registro.nombre)}
    ${dato('Nombre Oportunidad', una.nombre)} ${dato('Fecha Inicio', diaYek(una.inicio))}
    ${dato('Fecha Cierre Probable', diaYek(una.cierre))} ${dato('Fecha Vigencia', diaYek(una.vigencia))}
    ${dato('origen Oportunidad', una.origen || 'Ninguno')} ${dato('Número Cotización', cifra(una.cotizacion))}
    ${dato('Ciclo Oportunidad', textos.ciclo)} ${dato('Estado de la Oportu.', una.estado)}
    ${dato('% Probabilidad', cifra(una.probabilidad))} ${dato('Último Comentario', comentarios?.at(-1)?.texto)}
    ${dato('Fecha Reactivación', diaYek(una.reactivacion))} ${dato('Comentario Maduración', una.maduracion)}`,
  )}
  ${seccion(
    'Valores',
    html`${dato('Valor Oportunidad', dinero('US', una.valorUS))}
    ${dato('Valor Porporcional', dinero('US', una.proporcionalUS))}
    ${dato('Valor Oportunidad', dinero('MN', una.valorMN))}
    ${dato('Valor Porporcional', dinero('MN', una.proporcionalMN))}`,
  )}
`;
