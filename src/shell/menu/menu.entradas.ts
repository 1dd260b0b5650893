import {
  Boxes,
  Briefcase,
  CalendarDays,
  ChartColumn,
  Contact,
  Factory,
  FolderOpen,
  HandCoins,
  House,
  type IconNode,
  MapPin,
  Route,
  Search,
  Settings,
  ShoppingCart,
  Store,
  UserCog,
  Warehouse,
  Workflow,
} from 'lucide';
import { esEtiquetas } from '../ediciones.ts';

export interface Entrada {
  etiqueta: string;
  /** Address of the page, with its mode after "?". */
  pagina: string;
  /** Access code: the user's right to the entry, and its element id. */
  codigo: string;
  /** Classes of the visibility rules. */
  clases?: string;
  /** Its page opens so whenever its address names no mode that the page knows. */
  sinModo?: true;
  /** The home screen lists the first of what its page shows. */
  enInicio?: true;
}

/** A top entry. Screens name it by its number, which is its place in the list. */
export interface Seccion {
  etiqueta: string;
  icono: IconNode;
  entradas: Entrada[];
  id?: string;
  /** Starts open. */
  abierta?: true;
}

/** Always shown in the full and advanced editions, and besides them only in the ones named here. */
const solo = (...ediciones: string[]) => ['advanced', 'no_store', 'no_store2', ...ediciones].join(' ');

const ventas = solo('standard', 'sales');
const bodega = solo('warehouses');
const gerencia = solo('management');
const sistemas = solo('systems');
const agenda = `crm0 ${solo('standard', 'crm')}`;
const tickets = `crm1 ${solo('standard', 'crm')}`;
const comercial = `crm0 yek1 ${solo('crm')}`;
const gastos = solo('standard');

export const secciones: Seccion[] = [
  {
    etiqueta: 'Inicio',
    icono: House,
    entradas: [{ etiqueta: 'Inicio', pagina: 'inicio', codigo: 'INInicio' }],
  },
  {
    etiqueta: 'Agenda',
    icono: CalendarDays,
    entradas: [
      { etiqueta: 'Calendario', pagina: 'calendario', codigo: 'AGCalend', clases: agenda, enInicio: true },
      { etiqueta: 'Tareas pendientes', pagina: 'tareas', codigo: 'AGTareas', clases: agenda, enInicio: true },
      { etiqueta: 'Gráficos de gastos', pagina: 'graficos_gastos', codigo: 'AGGrafGas', clases: gastos },
    ],
  },
  {
    etiqueta: 'Gerencia',
    icono: ChartColumn,
    entradas: [
      { etiqueta: 'Tablero de la empresa', pagina: 'tablero', codigo: 'GETablero', clases: gerencia },
      { etiqueta: 'Panel ejecutivo', pagina: 'panel_ejecutivo', codigo: 'GEPanel', clases: gerencia },
      { etiqueta: 'Análisis de cobranzas', pagina: 'Analis_Cobranzas', codigo: 'GEAnaCob', clases: gerencia },
      { etiqueta: 'Análisis por cliente', pagina: 'clientes?menu=10', codigo: 'GEAnaCli', clases: gerencia },
      { etiqueta: 'Cuentas por pagar', pagina: 'CuentasXpagar', codigo: 'GECtaPag', clases: gerencia },
      { etiqueta: 'Aprobar pagos', pagina: 'aprobacion', codigo: 'GEAprPag', clases: gerencia },
      { etiqueta: 'Saldos de bancos', pagina: 'bancos', codigo: 'GEBancos', clases: gerencia },
    ],
  },
  {
    etiqueta: 'Consultas',
    icono: Search,
    entradas: [
      {
        etiqueta: 'Productos',
        pagina: 'inventario?menu=4',
        codigo: 'COProduc',
        clases: solo('standard', 'sales', 'store', 'management', 'warehouses', 'routes'),
      },
      {
        etiqueta: 'Clientes',
        pagina: 'clientes?menu=4',
        codigo: 'COClient',
        sinModo: true,
        clases: solo('standard', 'sales', 'store', 'management', 'routes'),
      },
      {
        etiqueta: 'Proveedores',
        pagina: 'proveedores',
        codigo: 'COProvee',
        clases: solo('standard', 'management'),
      },
      { etiqueta: 'Pedidos enviados', pagina: 'pedidos_consulta', codigo: 'COPedido', clases: ventas },
      { etiqueta: 'Venta sin conexión', pagina: 'ventaoffline', codigo: 'COVtaOff', clases: ventas },
      { etiqueta: 'Activos fijos', pagina: 'activos', codigo: 'COConAct', clases: solo('assets') },
    ],
  },
  {
    etiqueta: 'Contactos',
    icono: Contact,
    abierta: true,
    entradas: [
      { etiqueta: 'Mensajes', pagina: 'mensajes', codigo: 'ChatCorp' },
      { etiqueta: 'Editar clientes', pagina: 'clientesedicion', codigo: 'CTEdiCli', clases: ventas },
    ],
  },
  {
    etiqueta: 'Administración',
    icono: UserCog,
    entradas: [
      { etiqueta: 'Estado del servidor', pagina: 'estatuskiv', codigo: 'ADEstado', clases: sistemas },
      { etiqueta: 'Usuarios', pagina: 'usuarios', codigo: 'ADUsuari', clases: sistemas },
      {
        etiqueta: 'Usuarios conectados',
        pagina: 'usuarios_conectados',
        codigo: 'ADUsuCon',
        clases: sistemas,
      },
      { etiqueta: 'Revocar accesos', pagina: 'usuarios_accesos', codigo: 'ADRevAcc', clases: sistemas },
      { etiqueta: 'Restablecer claves', pagina: 'usuarios_claves', codigo: 'ADResCla', clases: sistemas },
      {
        etiqueta: 'Gráficos del servidor',
        pagina: 'graficosadministracion',
        codigo: 'ADGrafic',
        clases: sistemas,
      },
      { etiqueta: 'Conversión de moneda', pagina: 'conver_moneda', codigo: 'ADConMon', clases: gerencia },
      { etiqueta: 'Revalorización', pagina: 'ejec_revalorizar', codigo: 'ADRevalo', clases: gerencia },
      { etiqueta: 'Mantener productos', pagina: 'mant_productos', codigo: 'ADManPro', clases: solo('store') },
    ],
  },
  {
    etiqueta: 'Tienda',
    icono: Store,
    entradas: [
      {
        etiqueta: 'Catálogo',
        pagina: 'catalogo?_NORMAL',
        codigo: 'TICatalo',
        clases: solo('store', 'standard', 'sales'),
      },
      {
        etiqueta: 'Catálogo digital',
        pagina: 'catalogo?_DIGITAL',
        codigo: 'TICatDig',
        clases: solo('store', 'standard', 'sales'),
      },
      {
        etiqueta: 'Carritos guardados',
        pagina: 'carritos',
        codigo: 'TICarrit',
        clases: solo('store', 'standard', 'sales'),
      },
      { etiqueta: 'Kiosco', pagina: 'kiosko?_KIOSKO', codigo: 'TIKiosko', clases: solo('store') },
    ],
  },
  {
    etiqueta: 'Ventas',
    icono: ShoppingCart,
    entradas: [
      { etiqueta: 'Pedidos', pagina: 'pedidos', codigo: 'VEPedido', clases: ventas },
      {
        etiqueta: 'Cotizaciones',
        pagina: 'pedidos?vista=_COTIZACION',
        codigo: 'VECotiza',
        clases: ventas,
      },
      {
        // The edition for labels has no orders.
        etiqueta: esEtiquetas() ? 'Empacar' : 'Empacar pedido',
        pagina: 'pakyng',
        codigo: 'VEEmpPed',
        clases: solo('warehouses', 'labels'),
      },
      {
        etiqueta: 'Empacar cotización',
        pagina: 'pakyng?vista=_COTIZACION',
        codigo: 'VEEmpCot',
        clases: solo('warehouses'),
      },
    ],
  },
  {
    etiqueta: 'Cobros',
    icono: HandCoins,
    entradas: [
      { etiqueta: 'Nuevo cobro', pagina: 'cobros_clnt', codigo: 'CBCobros', clases: ventas },
      { etiqueta: 'Cuotas por cobrar', pagina: 'clientes?menu=9', codigo: 'CBCuotas', clases: ventas },
    ],
  },
  // Number 10 has no screen; it keeps the numbers of the ones that follow.
  { etiqueta: '', icono: Briefcase, entradas: [] },
  {
    etiqueta: 'Ubicación',
    icono: MapPin,
    id: 'menu_geo',
    entradas: [
      { etiqueta: 'Ubicación actual', pagina: 'ubicaciones', codigo: 'GeoUbAc' },
      { etiqueta: 'Recorridos', pagina: 'rastreo', codigo: 'GeoRutas' },
    ],
  },
  {
    etiqueta: 'Producción y comercial',
    icono: Factory,
    entradas: [
      {
        etiqueta: 'Monitor de manufactura',
        pagina: 'manufactura',
        codigo: 'MAMonito',
        clases: solo('manufacturing'),
      },
      {
        etiqueta: 'Editar órdenes',
        pagina: 'manufactura_edicion',
        codigo: 'MAEdicio',
        clases: solo('manufacturing'),
      },
      {
        etiqueta: 'Gantt de producción',
        pagina: 'manu_Gantt',
        codigo: 'MAGantt',
        clases: solo('manufacturing'),
      },
      {
        etiqueta: 'Oportunidades comerciales',
        pagina: 'Crm_Comercial_Oportunidades',
        codigo: 'CMOportu',
        clases: comercial,
      },
      {
        etiqueta: 'Prospectos comerciales',
        pagina: 'Crm_Comercial_prospectos',
        codigo: 'CMProspe',
        clases: comercial,
      },
    ],
  },
  {
    etiqueta: 'Procesos',
    icono: Workflow,
    entradas: [
      {
        etiqueta: 'Editar activos fijos',
        pagina: 'activosfijosproceso',
        codigo: 'GAFConAct',
        clases: solo('assets'),
      },
      { etiqueta: 'Nuevo ticket', pagina: 'casonuevo', codigo: 'TKNuevo', clases: tickets },
      { etiqueta: 'Gráficos de tickets', pagina: 'graficos', codigo: 'TKGrafic', clases: tickets },
    ],
  },
  {
    etiqueta: 'Proyectos y gastos',
    icono: Briefcase,
    entradas: [
      { etiqueta: 'Prospectos', pagina: 'yek_prospectos', codigo: 'YKProspe', clases: agenda },
      { etiqueta: 'Oportunidades', pagina: 'yek_oportunidades', codigo: 'YKOportu', clases: agenda },
      { etiqueta: 'Gestor de proyectos', pagina: 'gantt', codigo: 'YKProyec', clases: comercial },
      { etiqueta: 'Buscar tickets', pagina: 'casos?_CASOS_CONSULTA', codigo: 'TKConsul', clases: tickets },
      {
        etiqueta: 'Tickets abiertos',
        pagina: 'casos?_CASOS_ABIERTOS',
        codigo: 'TKAbiert',
        clases: tickets,
        enInicio: true,
      },
      { etiqueta: 'Tickets cerrados', pagina: 'casos?_CASOS_CERRADOS', codigo: 'TKCerrad', clases: tickets },
      {
        etiqueta: 'Todos los tickets',
        pagina: 'casos?_CASOS_TODOS',
        codigo: 'TKTodos',
        clases: tickets,
        sinModo: true,
      },
      { etiqueta: 'Nuevo gasto', pagina: 'news_gastos', codigo: 'GANuevo', clases: gastos },
      { etiqueta: 'Mis gastos', pagina: 'list_gast', codigo: 'GALista', clases: gastos },
      { etiqueta: 'Estado de aprobación', pagina: 'Status_aprob', codigo: 'GAAproba', clases: gastos },
      { etiqueta: 'Nuevo informe de gastos', pagina: 'new_Informe', codigo: 'GAInform', clases: gastos },
    ],
  },
  {
    etiqueta: 'Cajas, fotos y presupuestos',
    icono: Boxes,
    entradas: [
      {
        etiqueta: 'Fotos de productos',
        pagina: 'inventario?menu=15&tipo=ALMACEN',
        codigo: 'ADFotPro',
        clases: solo('store', 'warehouses'),
      },
      {
        etiqueta: 'Monitor de línea',
        pagina: 'monitor_linea',
        codigo: 'CAMonito',
        clases: solo('warehouses'),
      },
      {
        etiqueta: 'Consultar cajas',
        pagina: 'monitor_linea?_Search_Cajas',
        codigo: 'CAConsul',
        clases: solo('warehouses'),
      },
      {
        etiqueta: 'Cajas generales',
        pagina: 'cajas_generales',
        codigo: 'CAGenera',
        clases: solo('warehouses'),
      },
      { etiqueta: 'Listado de gastos', pagina: 'Listado_gastos', codigo: 'GAListad', clases: gastos },
      { etiqueta: 'Informes de gastos', pagina: 'Listado_informes', codigo: 'GAInfLis', clases: gastos },
      {
        etiqueta: 'Nuevo presupuesto de viaje',
        pagina: 'new_ruta_presupuesto',
        codigo: 'GAPresNu',
        clases: gastos,
      },
      {
        etiqueta: 'Presupuestos de viaje',
        pagina: 'Listado_presupuestos',
        codigo: 'GAPresLi',
        clases: gastos,
      },
    ],
  },
  {
    etiqueta: 'Bodega',
    icono: Warehouse,
    entradas: [
      { etiqueta: 'Conteo físico', pagina: 'conteo_fisico?_Conteo', codigo: 'BOConteo', clases: bodega },
      { etiqueta: 'Transferencias', pagina: 'transfer_bodegas', codigo: 'BOTransf', clases: bodega },
      { etiqueta: 'Recibir mercadería', pagina: 'recep_merca', codigo: 'BORecepc', clases: bodega },
      { etiqueta: 'Preparar pedidos', pagina: 'prepa_pedidos', codigo: 'BOPrepar', clases: bodega },
    ],
  },
  {
    etiqueta: 'Rutas',
    icono: Route,
    entradas: [
      {
        etiqueta: 'Planificar entregas',
        pagina: 'plan_rutas_entreg',
        codigo: 'RUPlanif',
        clases: solo('routes'),
      },
      { etiqueta: 'Seguir ruta', pagina: 'segui_rutas', codigo: 'RUSeguir', clases: solo('routes') },
    ],
  },
  {
    etiqueta: 'Documentos',
    icono: FolderOpen,
    entradas: [
      {
        etiqueta: 'Escanear documento',
        pagina: 'scan_documentos',
        codigo: 'DOEscane',
        clases: solo('standard'),
      },
      {
        etiqueta: 'Mis archivos',
        pagina: 'List_Documentos?MIS_ARCHIVOS',
        codigo: 'DOMisArc',
        clases: solo('standard'),
      },
      {
        etiqueta: 'Archivos no relacionados',
        pagina: 'List_Documentos?NO_RELACION',
        codigo: 'DONoRela',
        sinModo: true,
        clases: solo('standard'),
      },
    ],
  },
  {
    etiqueta: 'Ajustes',
    icono: Settings,
    entradas: [{ etiqueta: 'Ajustes', pagina: 'opciones?_Opciones', codigo: 'AJOpcion' }],
  },
];

/** Rights that aren't menu entries: what the settings screen does. */
const accionesAjustes: [codigo: string, nombre: string][] = [
  ['AdmServ', 'Administrar servidores'],
  ['LibServ', 'Liberar datos locales'],
  ['SincBD', 'Sincronizar base local'],
  ['ChangEMP', 'Cambiar empresa'],
  ['ConfPrint', 'Configurar impresora'],
  ['ConfPrintML', 'Configurar impresora de etiquetas'],
  ['PrintEti', 'Impresión de etiquetas'],
  ['InforVer', 'Información de la versión'],
  ['CleanMinia', 'Limpiar miniaturas'],
];

/** The name of every access code, as the usage log reports it. */
export const listadoAccesos = [
  ...secciones.flatMap(({ entradas }) => entradas.map(({ codigo, etiqueta }) => [codigo, etiqueta] as const)),
  ...accionesAjustes,
].map(([cod_acceso, nomb_acceso]) => ({ cod_acceso, nomb_acceso }));
