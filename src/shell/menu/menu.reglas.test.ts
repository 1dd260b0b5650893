import { expect, test } from 'vitest';
import { paginas } from '../../pages.ts';
import { type ClaveEdicion, type Edicion, ediciones } from '../ediciones.ts';
import { nombreDe } from '../pagina.ts';
import { secciones } from './menu.entradas.ts';
import { conCRM, entradasDe, reglasVisibilidad, seAbre } from './menu.reglas.ts';

const filaDe = (edicion: ClaveEdicion) => ediciones.find((una) => una.edicion === edicion) as Edicion;

/** Whether an element with these classes shows after all rules; without a rule it keeps showing. */
function visible(clases: string, edicion: ClaveEdicion, ranuras = {}): boolean {
  const fila = filaDe(edicion);
  const propias = clases.split(' ');
  return reglasVisibilidad(fila, { yek1: '', yek2: '', CRM0: '', CRM1: '', ...ranuras }).reduce(
    (ve, [accion, tocadas]) =>
      tocadas.split(' ').some((una) => propias.includes(una)) ? accion === 'mostrar' : ve,
    true,
  );
}

test.each([
  ['crm0', 'full', { yek1: 'true', CRM0: '0' }, true],
  ['crm0', 'full', { yek1: 'false', CRM0: '0' }, false],
  ['crm0', 'advanced', { CRM0: '1' }, true],
  ['yek1', 'full', { yek1: 'false' }, false],
  ['yek1', 'advanced', { yek1: 'false' }, true],
  ['yek2', 'management', { yek2: 'true' }, false],
  ['yek3', 'sales', { yek1: 'false', yek2: 'false' }, false],
  ['crm0', 'crm', { yek1: 'true', CRM0: '0' }, true],
  ['crm1', 'crm', { yek2: 'false', CRM1: '1' }, false],
  ['assets', 'routes', {}, true],
  ['routes', 'manufacturing', {}, false],
  ['advanced', 'standard', {}, false],
  ['full', 'advanced', {}, false],
] as const)('%s in the %s edition with %j: %s', (clases, edicion, ranuras, esperado) => {
  expect(visible(clases, edicion, ranuras)).toBe(esperado);
});

test.each([
  ['pedidos', 'VEPedido'],
  ['pedidos?vista=_COTIZACION&cliente=C0001', 'VECotiza'],
  ['clientes?menu=9&codigo=C0001', 'CBCuotas'],
  ['inventario?menu=15', 'ADFotPro'],
  ['clientes', 'COClient'],
  // The page takes the first of equal names.
  ['pedidos?vista=_COTIZACION&vista=x', 'VECotiza'],
  ['clientes?menu=10&menu=4', 'GEAnaCli'],
  // It lists all of them when it doesn't know the mode.
  ['casos', 'TKTodos'],
  ['casos?x&_CASOS_ABIERTOS', 'TKTodos'],
  ['casos?_CASOS_ABIERTOS', 'TKAbiert'],
  ['casos?_CASOS_ABIERTOS&creado=2043', 'TKAbiert'],
  ['List_Documentos?MIS_ARCHIVOS&nombre=x', 'DOMisArc'],
  ['list_ruta_presu', 'GAPresLi'],
  ['index', ''],
])('%s needs the right %s', (direccion, derechos) => {
  const codigos = entradasDe(direccion).map(({ codigo }) => codigo);
  expect(codigos.join(' ')).toBe(derechos);
});

test.each([
  ['gantt', 'advanced', { CRM0: '0' }, false],
  ['gantt', 'advanced', { CRM0: '1' }, true],
  ['gantt', 'full', { yek1: 'true', CRM0: '0' }, true],
  ['casonuevo', 'crm', { yek2: 'true', CRM1: '0' }, true],
  ['casonuevo', 'crm', { yek2: 'false', CRM1: '1' }, false],
  ['gantt', 'crm', { yek1: 'true', CRM0: '0' }, true],
  // What the home screen lists leads on.
  ['casos?_CASOS_ABIERTOS', 'full', { yek1: 'false', yek2: 'true', CRM1: '0' }, true],
  ['casos?_CASOS_ABIERTOS', 'advanced', { yek2: 'true', CRM1: '0' }, true],
  ['casos?_CASOS_ABIERTOS', 'advanced', { yek2: 'false', CRM1: '0' }, false],
  ['casos?_CASOS_TODOS', 'advanced', { yek2: 'true', CRM1: '0' }, false],
  ['calendario', 'advanced', { yek1: 'true', CRM0: '0' }, true],
  ['tareas', 'standard', { yek1: 'true', CRM0: '0' }, false],
  ['pedidos', 'advanced', { CRM0: '0', CRM1: '0' }, true],
] as [string, ClaveEdicion, object, boolean][])(
  '%s opens in the %s edition with %j: %s',
  (pagina, edicion, ranuras, esperado) => {
    const todas = { yek1: '', yek2: '', CRM0: '', CRM1: '', ...ranuras };
    expect(entradasDe(pagina).every((una) => conCRM(una, filaDe(edicion), todas))).toBe(esperado);
  },
);

test('every entry leads to a page, which opens the section that the entry stands in', () => {
  const entradas = secciones.flatMap(({ entradas }, n) =>
    entradas.map((entrada) => ({ ...entrada, seccion: n + 1 })),
  );
  expect(entradas.filter(({ pagina }) => !(nombreDe(pagina) in paginas))).toEqual([]);
  const sinEntrada = Object.entries(paginas).filter(
    ([nombre, { seccion }]) =>
      !entradas.some((entrada) => nombreDe(entrada.pagina) === nombre && entrada.seccion === seccion),
  );
  // The login, what other pages open, and what is opened by its address alone.
  expect(sinEntrada.map(([nombre]) => nombre).sort()).toEqual(
    ['1', 'busqueda_cajas', 'index', 'list_ruta_presu', 'mis_archivos'].sort(),
  );
});

test.each([
  ['full', 'CMOportu TKNuevo GETablero BOConteo TICatalo', ''],
  ['crm', 'CMOportu YKProyec AGCalend TKNuevo', 'VEPedido GETablero'],
  ['advanced', 'AGCalend GETablero BOConteo RUSeguir', ''],
  ['standard', 'VEPedido COProvee GANuevo DOEscane', 'GETablero BOConteo ADUsuari'],
  ['management', 'GETablero GEAprPag ADConMon COClient', 'BOConteo VEPedido ADUsuari AGCalend'],
  ['store', 'TICatalo TIKiosko ADManPro', 'VEPedido BOConteo GETablero'],
  ['systems', 'ADUsuari ADEstado', 'VEPedido BOConteo TICatalo'],
  ['assets', 'COConAct GAFConAct', 'VEPedido BOConteo ADUsuari'],
  ['routes', 'RUSeguir RUPlanif COClient', 'VEPedido BOConteo MAMonito'],
  ['manufacturing', 'MAMonito MAGantt', 'VEPedido BOConteo RUSeguir'],
  ['warehouses', 'BOConteo VEEmpPed CAMonito COProduc', 'VEPedido GETablero ADUsuari'],
  ['sales', 'VEPedido CBCobros COClient TICatalo', 'BOConteo GETablero ADUsuari'],
  ['entry', 'VEPedido BOConteo GETablero', 'AGCalend TKNuevo'],
  ['labels', 'VEEmpPed', 'VEPedido BOConteo GETablero CAMonito CAConsul CAGenera'],
] as const)('the menu of the %s edition offers %s, and not %s', (edicion, suyas, ajenas) => {
  const ofrecidas = secciones
    .flatMap(({ entradas }) => entradas)
    .filter((entrada) => seAbre(entrada, filaDe(edicion)))
    .filter(({ clases = '' }) =>
      visible(clases, edicion, { yek1: 'true', yek2: 'true', CRM0: '1', CRM1: '1' }),
    )
    .map(({ codigo }) => codigo);
  expect(ofrecidas).toEqual(expect.arrayContaining(suyas.split(' ')));
  expect(ofrecidas.filter((codigo) => ajenas.split(' ').includes(codigo))).toEqual([]);
});
