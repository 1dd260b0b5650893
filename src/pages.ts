/**
 * Every page of the app: its address (`<key>.html`), its title, its section in the side menu and the module
 * that starts it. The build makes one document of each from `pagina.html`.
 */
export interface Pagina {
  titulo: string;
  seccion: number;
  /** Path under `src/`. */
  modulo: string;
  /** The right to it, for one that no menu entry leads to. */
  derecho?: string;
  /** What the maker's usage log calls it. With one, also an empty one, the logs hear of each opening by themselves. */
  uso?: string;
  /** The second server that it works with. */
  ranura?: 1 | 2;
  /** The map vendor's script may run on it. */
  conGuionMapas?: true;
}

export const paginas: Record<string, Pagina> = {
  index: { titulo: 'Iniciar sesión', seccion: 0, modulo: 'login/index.ts' },
  opciones: { titulo: 'Ajustes', seccion: 19, modulo: 'settings/opciones.ts' },
  estatuskiv: {
    titulo: 'Estatus de Servidor',
    seccion: 6,
    modulo: 'settings/estatuskiv.ts',
    uso: 'status_srvdor',
  },
  usuarios: { titulo: 'Usuarios', seccion: 6, modulo: 'settings/usuarios.ts', uso: 'lsta_users' },
  usuarios_conectados: {
    titulo: 'Usuarios conectados',
    seccion: 6,
    modulo: 'settings/usuarios_conectados.ts',
    uso: 'users_online',
  },
  usuarios_accesos: {
    titulo: 'Revocar accesos',
    seccion: 6,
    modulo: 'settings/usuarios_accesos.ts',
    uso: 'users_revocds',
  },
  usuarios_claves: {
    titulo: 'Restablecer claves',
    seccion: 6,
    modulo: 'settings/usuarios_claves.ts',
    uso: 'rset_passUser',
  },
  inventario: { titulo: 'Inventario', seccion: 4, modulo: 'products/inventario.ts' },
  pedidos: { titulo: 'Pedidos', seccion: 8, modulo: 'orders/pedidos.ts' },
  ventaoffline: { titulo: 'Venta sin conexión', seccion: 4, modulo: 'orders/ventaoffline.ts' },
  pakyng: { titulo: 'Empacar', seccion: 8, modulo: 'orders/pakyng.ts' },
  pedidos_consulta: {
    titulo: 'Pedidos enviados',
    seccion: 4,
    modulo: 'orders/consulta.ts',
    uso: 'cslt_pedids',
  },
  cobros_clnt: { titulo: 'Cobros', seccion: 9, modulo: 'collections/cobros.ts' },
  clientes: { titulo: 'Clientes', seccion: 4, modulo: 'customers/clientes.ts' },
  proveedores: { titulo: 'Proveedores', seccion: 4, modulo: 'customers/proveedores.ts' },
  clientesedicion: { titulo: 'Editar clientes', seccion: 5, modulo: 'customers/clientesedicion.ts' },
  activos: { titulo: 'Activos Fijos', seccion: 4, modulo: 'assets/activos.ts', uso: 'cslt_actFijos' },
  activosfijosproceso: {
    titulo: 'Activos Fijos',
    seccion: 13,
    modulo: 'assets/activosfijosproceso.ts',
    uso: 'act_activos',
  },
  manufactura: {
    titulo: 'Monitor de manufactura',
    seccion: 12,
    modulo: 'manufacturing/manufactura.ts',
    uso: 'monit_manufact',
  },
  manufactura_edicion: {
    titulo: 'Editar órdenes',
    seccion: 12,
    modulo: 'manufacturing/manufactura_edicion.ts',
    uso: 'act_ordens',
  },
  manu_Gantt: { titulo: 'Gantt de producción', seccion: 12, modulo: 'manufacturing/manu_gantt.ts' },
  recep_merca: {
    titulo: 'Recibir mercadería',
    seccion: 16,
    modulo: 'warehouse/recepcion.ts',
    uso: 'recep_merca',
  },
  prepa_pedidos: {
    titulo: 'Preparar pedidos',
    seccion: 16,
    modulo: 'warehouse/preparacion.ts',
    uso: 'prep_pedidos',
  },
  conteo_fisico: {
    titulo: 'Conteo físico',
    seccion: 16,
    modulo: 'warehouse/modconteo.ts',
    uso: 'cnteo_fisico',
  },
  transfer_bodegas: {
    titulo: 'Transferencias',
    seccion: 16,
    modulo: 'warehouse/transferencias.ts',
    uso: 'transf_bodeg',
  },
  scan_documentos: {
    titulo: 'Escanear documento',
    seccion: 18,
    modulo: 'documents/captura.ts',
    uso: 'scan_doc',
  },
  List_Documentos: { titulo: 'Documentos', seccion: 18, modulo: 'documents/documentos.ts' },
  mis_archivos: {
    titulo: 'Mis Archivos',
    seccion: 18,
    modulo: 'documents/misarchivos.ts',
    derecho: 'DOMisArc',
  },
  cajas_generales: {
    titulo: 'Cajas Generales',
    seccion: 15,
    modulo: 'boxes/cajas_generales.ts',
    uso: 'box_generales',
  },
  busqueda_cajas: { titulo: 'Cajas Generales', seccion: 15, modulo: 'boxes/busqueda_cajas.ts' },
  monitor_linea: { titulo: 'Monitor de línea', seccion: 15, modulo: 'boxes/monitor_linea.ts' },
  news_gastos: { titulo: 'Nuevo Gasto', seccion: 14, modulo: 'expenses/nuevo.ts', uso: '' },
  list_gast: { titulo: 'Mis gastos', seccion: 14, modulo: 'expenses/misgastos.ts' },
  Status_aprob: { titulo: 'Estatus de Aprobación', seccion: 14, modulo: 'expenses/aprobacion.ts', uso: '' },
  graficos_gastos: { titulo: 'Gráficos de gastos', seccion: 2, modulo: 'expenses/graficos.ts' },
  Listado_gastos: { titulo: 'Listado de Gastos', seccion: 15, modulo: 'expenses/listado.ts', uso: '' },
  new_Informe: {
    titulo: 'Nuevo informe de gastos',
    seccion: 14,
    modulo: 'reports/nuevo_informe.ts',
    uso: '',
  },
  new_ruta_presupuesto: {
    titulo: 'Nuevo presupuesto de viaje',
    seccion: 15,
    modulo: 'reports/nuevo_presupuesto.ts',
    uso: '',
  },
  list_ruta_presu: {
    titulo: 'Presupuestos de viaje',
    seccion: 15,
    modulo: 'reports/rutas.ts',
    derecho: 'GAPresLi',
    uso: '',
  },
  Listado_informes: { titulo: 'Listado de Informes', seccion: 15, modulo: 'reports/informes.ts' },
  Listado_presupuestos: { titulo: 'Listado de Presupuestos', seccion: 15, modulo: 'reports/presupuestos.ts' },
  Analis_Cobranzas: { titulo: 'Análisis de Cobranza', seccion: 3, modulo: 'finance/cobranzas.ts' },
  aprobacion: {
    titulo: 'Aprobación de Pagos',
    seccion: 3,
    modulo: 'finance/aprobacion.ts',
    uso: 'aprb_pagos',
  },
  bancos: { titulo: 'Saldo de Bancos', seccion: 3, modulo: 'finance/bancos.ts', uso: 'sld_bancos' },
  conver_moneda: { titulo: 'Conversión de Monedas', seccion: 6, modulo: 'finance/conver_moneda.ts' },
  ejec_revalorizar: { titulo: 'Revalorización', seccion: 6, modulo: 'finance/ejec_revalorizar.ts' },
  CuentasXpagar: { titulo: 'Análisis de Pagos', seccion: 3, modulo: 'finance/cuentasxpagar.ts' },
  yek_prospectos: {
    titulo: 'Prospectos',
    seccion: 14,
    modulo: 'crm/prospectos.ts',
    ranura: 1,
    uso: 'prospectos',
  },
  casos: { titulo: 'Tickets', seccion: 14, modulo: 'projects/casos.ts', ranura: 2 },
  casonuevo: {
    titulo: 'Caso nuevo',
    seccion: 13,
    modulo: 'projects/casonuevo.ts',
    ranura: 2,
    uso: 'yek_tiketNew',
  },
  gantt: {
    titulo: 'Gestor Proyectos',
    seccion: 14,
    modulo: 'projects/gantt.ts',
    ranura: 1,
    uso: 'gstor_proyect',
  },
  yek_oportunidades: {
    titulo: 'Oportunidades',
    seccion: 14,
    modulo: 'crm/oportunidades.ts',
    ranura: 1,
    uso: 'opotuniddes',
  },
  catalogo: { titulo: 'Catálogo', seccion: 7, modulo: 'store/catalogo.ts' },
  carritos: { titulo: 'Carritos', seccion: 7, modulo: 'store/carritos.ts' },
  kiosko: { titulo: 'Kiosco', seccion: 7, modulo: 'store/kiosko.ts' },
  1: { titulo: 'Gestos', seccion: 0, modulo: 'store/gestos.ts' },
  mant_productos: {
    titulo: 'Mantenimiento Productos',
    seccion: 6,
    modulo: 'store/mant_productos.ts',
    uso: 'mant_prodts',
  },
  ubicaciones: {
    titulo: 'Ubicación actual',
    seccion: 11,
    modulo: 'tracking/ubicaciones.ts',
    uso: 'ubic_actual',
  },
  rastreo: { titulo: 'Recorridos', seccion: 11, modulo: 'tracking/rastreo.ts', uso: 'monit_ruts' },
  plan_rutas_entreg: { titulo: 'Planificar entregas', seccion: 17, modulo: 'tracking/planificacion.ts' },
  Crm_Comercial_Oportunidades: {
    titulo: 'Oportunidades',
    seccion: 12,
    modulo: 'crm/crm_comercial_oportunidades.ts',
    ranura: 1,
  },
  Crm_Comercial_prospectos: {
    titulo: 'Prospectos',
    seccion: 12,
    modulo: 'crm/crm_comercial_prospectos.ts',
    ranura: 1,
  },
  tareas: { titulo: 'Tareas pendientes', seccion: 2, modulo: 'crm/tareas.ts', ranura: 1, uso: 'tareas' },
  calendario: { titulo: 'Calendario', seccion: 2, modulo: 'crm/calendario.ts', ranura: 1, uso: 'calenda' },
  segui_rutas: {
    titulo: 'Seguir ruta',
    seccion: 17,
    modulo: 'tracking/seguimiento.ts',
    uso: 'seg_rutas',
    conGuionMapas: true,
  },
  tablero: { titulo: 'Tablero de la empresa', seccion: 3, modulo: 'dashboards/tablero.ts' },
  panel_ejecutivo: { titulo: 'Panel ejecutivo', seccion: 3, modulo: 'dashboards/panel_ejecutivo.ts' },
  graficos: {
    titulo: 'Gráficos de tickets',
    seccion: 13,
    modulo: 'dashboards/graficos.ts',
    ranura: 2,
    uso: 'yek_graficos',
  },
  mensajes: { titulo: 'Mensajes', seccion: 5, modulo: 'chat/mensajes.ts', uso: 'chat_corp' },
  graficosadministracion: {
    titulo: 'Gráficos del servidor',
    seccion: 6,
    modulo: 'dashboards/graficosadministracion.ts',
    uso: 'graficos',
  },
  inicio: { titulo: 'Inicio', seccion: 1, modulo: 'shell/home/inicio.ts' },
};
