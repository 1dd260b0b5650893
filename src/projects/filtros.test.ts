import { expect, test } from 'vitest';
import { condicionDe, type Elegidos, tablasDe } from './filtros.reglas.ts';

const con = (codigo: string) => ({ codigo, nombre: 'x' });
const enLinea = (sql = '') => sql.replace(/\s+/g, ' ');

test.each<[Elegidos, string, string]>([
  [{}, '', 'YEK_PROY_PROYECTOS'],
  [{ estatus: con('3') }, 'YEK_PROY_PROYECTOS.estatus <> 3', 'YEK_PROY_PROYECTOS'],
  [
    { area: con('4') },
    'YEK_PROY_AREAS.id_area = 4 AND YEK_PROY_PROYECTOS.id_area = YEK_PROY_AREAS.id_area',
    'YEK_PROY_PROYECTOS, YEK_PROY_AREAS',
  ],
  [
    { responsable: con('12'), portafolio: con('7'), estatus: con('2') },
    'YEK_PROY_PROYECTOS.estatus = 2 AND YEK_PROY_PORTAFOLIOS.ID_Portafolio = 7' +
      ' AND YEK_PROY_PORTAFOLIOS.id_area = YEK_PROY_AREAS.id_area' +
      ' AND YEK_PROY_PROYECTOS.ID_Portafolio = YEK_PROY_PORTAFOLIOS.ID_Portafolio' +
      ' AND YEK_PROY_PROYECTOS.User_Asig = 12',
    'YEK_PROY_PROYECTOS, YEK_PROY_AREAS, YEK_PROY_PORTAFOLIOS',
  ],
  [
    { tipo: con("O'N"), gerente: con('1 OR 1=1') },
    "YEK_PROY_PROYECTOS.tipo_proyecto = 'O''N' AND YEK_PROY_PROYECTOS.User_Ger = -1",
    'YEK_PROY_PROYECTOS',
  ],
])('the statement for %o', (elegidos, condicion, tablas) => {
  expect(enLinea(condicionDe(elegidos)?.sql)).toBe(condicion);
  expect(tablasDe(elegidos).sql).toBe(tablas);
});
