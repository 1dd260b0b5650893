/*
 * Drives the app's pages through Playwright to store one record of many kinds, and holds the SQL
 * that shows whether the server got it. Two tables, escrituras and envios, map a kind of record to
 * its recipe: open the page, fill the form, tap the button, recognise the request, count the
 * result. The helpers above the tables do the taps that several recipes share. Recipes lean on
 * records the server must already have, such as asset A0002 or transfer 3302, and some of them
 * share one. Where the count looks at such a fixed record instead of a unique text, a deshacer
 * statement puts the data back, so that the next run starts from the same state.
 */
import type { Locator, Page } from 'playwright-core';
import { elegirArchivo } from './archivos.ts';
import { llenarCobro } from './cobros.ts';
import { boton, tocar } from './manos.ts';
import { llenar, teclear } from './pedidos.ts';

/** Something that users have a server store. */
export interface Escritura {
  pagina: string;
  /** Goes from the page's beginning to the form. */
  abrir?(pagina: Page): Promise<unknown>;
  /** Goes there again after the device ended the app, where that is another way. */
  volver?(pagina: Page): Promise<unknown>;
  /** Enters a text that tells this record from all others, and what else the form wants. */
  llenar?(pagina: Page, texto: string): Promise<unknown>;
  /** The button that has it stored, as long as that makes sense; "Guardar" when it's left out. */
  guardar?(pagina: Page): Locator;
  /** The request that stores it: a service, or what its statement or its values begin with. */
  en: string | RegExp;
  /** Counts the records on the server that have the text. */
  contar: string;
  /** After the app ended it waits in a list, and not in its form. */
  enLista?: true;
  /** For what bears no text: makes the server forget the last one. */
  deshacer?: string;
}

/**
 * Finds a form control by its label. A string label matches any part of the label and ignores
 * case, so 'Comentario' also finds 'Comentarios'. The second locator drops hidden controls and
 * labelled elements that aren't inputs, and first() settles on one where several are left, since
 * Playwright refuses to act on more than one match.
 */
const campo = (pagina: Page, nombre: string | RegExp) =>
  pagina.getByLabel(nombre).and(pagina.locator(':is(input, textarea, select):visible')).first();
/**
 * Tabs of hidden views are filtered out, because a tap on a locator with two matches fails. So the
 * name has to fit just one visible tab.
 */
const pestana = (pagina: Page, name: string) =>
  pagina.getByRole('tab', { name }).filter({ visible: true }).tap();

/**
 * Searches and opens the top result. Nothing compares that result with the text, so callers pass a
 * whole code, such as 'OP0005', that brings the wanted record to the top.
 */
async function buscar(pagina: Page, texto: string): Promise<void> {
  const buscador = pagina.getByRole('searchbox').filter({ visible: true });
  await buscador.fill(texto);
  await buscador.press('Enter');
  await pagina.locator('.tanda > *').filter({ visible: true }).first().tap();
}

/**
 * Takes the date that is offered, without choosing one: it taps the field and then Aceptar. The
 * fields go one after the other, because each needs its own Aceptar before the next is tapped.
 */
async function fechar(pagina: Page, ...campos: string[]): Promise<void> {
  for (const nombre of campos) {
    await campo(pagina, nombre).tap();
    await tocar(pagina, 'Aceptar');
  }
}

/**
 * Plays the part of the camera: it taps the page's photo button, asks for a capture, and only then
 * hands over a picture through window.aparato. The default pattern fits a whole label such as
 * 'Agregar foto' or 'Cambiar imagen'; callers with another button pass its name.
 */
async function fotografiar(
  pagina: Page,
  con: string | RegExp = /^(Cambiar|Agregar) (foto|imagen)$/,
): Promise<void> {
  // An untouched canvas is enough for a valid PNG. toDataURL gives
  // 'data:image/png;base64,iVBOR...', and the replace cuts everything up to the comma, which
  // leaves 'iVBOR...'. The counts of the photo recipes look for that very beginning.
  const foto = await pagina.evaluate(() => document.createElement('canvas').toDataURL().replace(/^.*,/, ''));
  await tocar(pagina, con);
  await tocar(pagina, 'Capturar imagen');
  // The picture goes in as an argument because the function runs inside the page, where variables
  // of the test don't exist.
  await pagina.evaluate((foto) => window.aparato.fotografiar(foto), foto);
}

/**
 * Leaves asset A0002 in edit mode with the form for a new row open in the given tab. The component
 * and the custody recipes both start from here.
 */
async function enActivo(pagina: Page, ficha: string, agregar: string): Promise<void> {
  await buscar(pagina, 'A0002');
  await tocar(pagina, 'Editar');
  await pestana(pagina, ficha);
  await tocar(pagina, agregar);
}

/**
 * Opens a contact of the client that the page's address already names. The client has to be in
 * edit mode before its contacts tab and their edit buttons are used.
 */
async function enContacto(pagina: Page, nombre: string): Promise<void> {
  await tocar(pagina, 'Editar');
  await pagina.tap('#modcliediciontab2');
  await tocar(pagina, `Editar a ${nombre}`);
}

/**
 * Reaches the form for a new work record by way of the project's search result. The exact match
 * keeps longer texts that contain the same words from being tapped instead.
 */
async function nuevoTrabajo(pagina: Page): Promise<void> {
  await tocar(pagina, 'Búsqueda');
  await pagina.getByText('3 Código de barras en recibo', { exact: true }).tap();
  await pestana(pagina, 'Gestión');
  await pagina.getByText('Registros de trabajo').tap();
  await tocar(pagina, 'Nuevo registro de trabajo');
}

/**
 * Only 'Actividades' gets the telling text, as that is the column the counts compare. The other
 * fields get a constant.
 */
async function llenarTrabajo(pagina: Page, texto: string): Promise<void> {
  await campo(pagina, 'Actividades').fill(texto);
  for (const otro of ['Observaciones del consultor', 'Observaciones del cliente', 'Quién firma'])
    await campo(pagina, otro).fill('Conforme');
}

/**
 * A question mark in contar stands for the text that llenar entered. Recipes whose count has none
 * look at a fixed record, and each of those brings a deshacer; without it the result of an earlier
 * run would be counted as that of the present one.
 */
export const escrituras: Record<string, Escritura> = {
  presupuesto: {
    pagina: 'new_ruta_presupuesto',
    // The telling text goes into the detail row and not into the header, whose comment is just
    // 'Feria', because both en and contar watch the table of details.
    async llenar(pagina, texto) {
      await fechar(pagina, 'Fecha Desde', 'Fecha Hasta');
      await campo(pagina, 'Valor Presupuesto').fill('200');
      await campo(pagina, 'Comentario').fill('Feria');
      await pestana(pagina, 'Detalle');
      await tocar(pagina, 'Agregar detalle');
      // Searching inside #gastos_selec matters: by partial match, 'Valor' would also find 'Valor
      // Presupuesto' in the header, and campo would take whichever comes first.
      await pagina.locator('#gastos_selec').getByLabel('Valor').fill('50');
      await pagina.locator('#gastos_selec').getByLabel('Comentarios').fill(texto);
      await pestana(pagina, 'Gastos');
    },
    en: /^INSERT INTO MOVIL_Detalle_Pres_Informe/,
    contar: 'SELECT 1 FROM MOVIL_Detalle_Pres_Informe WHERE comentario = ?',
  },
  'registro de trabajo': {
    pagina: 'gantt',
    abrir: nuevoTrabajo,
    llenar: llenarTrabajo,
    en: /^INSERT INTO \[YEK_Proy_Reg_Traba_Cab\]/,
    contar: 'SELECT 1 FROM YEK_Proy_Reg_Traba_Cab WHERE actividades = ?',
  },
  gasto: {
    pagina: 'news_gastos',
    async llenar(pagina, texto) {
      // Waits for the expense types to be loaded. It asks for 'attached' because an option inside
      // a closed list needn't count as visible, and the default wait could then run out.
      await pagina.getByLabel('Tipo Gasto').getByText('Taxi').waitFor({ state: 'attached' });
      await campo(pagina, 'Valor').fill('80');
      await campo(pagina, 'Comentario').fill(texto);
    },
    en: /^INSERT INTO MOVIL_RegistroGastos/,
    contar: 'SELECT 1 FROM MOVIL_RegistroGastos WHERE Comentario = ?',
  },
  informe: {
    pagina: 'new_Informe',
    async llenar(pagina, texto) {
      await fechar(pagina, 'Fecha Desde', 'Fecha Hasta');
      await campo(pagina, 'Motivo del viaje').fill(texto);
      await pestana(pagina, 'Gastos');
    },
    en: /^INSERT INTO Movil_presupuesto_Informe/,
    contar: 'SELECT 1 FROM Movil_presupuesto_Informe WHERE comentarios = ?',
  },
  'gasto cambiado': {
    pagina: 'Listado_gastos',
    // Changes an expense that already exists. Its count is the same as that of a new expense; what
    // tells the two apart is the statement, UPDATE here and INSERT there.
    async abrir(pagina) {
      await buscar(pagina, 'GST000002');
      await tocar(pagina, 'Editar');
    },
    llenar: (pagina, texto) => campo(pagina, 'Comentario').fill(texto),
    en: /^UPDATE MOVIL_RegistroGastos/,
    contar: 'SELECT 1 FROM MOVIL_RegistroGastos WHERE Comentario = ?',
  },
  documento: {
    pagina: 'scan_documentos',
    async llenar(pagina, texto) {
      // The tap is passed as a function, so that elegirArchivo decides when the file picker opens.
      // The content is only the header that a PDF begins with.
      await elegirArchivo(pagina, () => tocar(pagina, 'Elegir archivo'), {
        nombre: 'Contrato.pdf',
        contenido: '%PDF-1.4',
      });
      await campo(pagina, 'Comentario').fill(texto);
    },
    en: 'GAD_graba',
    contar: 'SELECT 1 FROM SRV_Documentos WHERE COMENTARIO = ?',
  },
  'comentario de oportunidad': {
    pagina: 'yek_oportunidades',
    async abrir(pagina) {
      await buscar(pagina, 'OP0005');
      await pestana(pagina, 'Comentarios');
      await tocar(pagina, 'Nuevo comentario');
    },
    // The text is stored in the column observacion, though the field is labelled 'Comentario'.
    llenar: (pagina, texto) => campo(pagina, 'Comentario').fill(texto),
    en: /^INSERT INTO CRM_Oportunidades_Comenta/,
    contar: 'SELECT 1 FROM CRM_Oportunidades_Comenta WHERE observacion = ?',
  },
  'archivo de oportunidad': {
    pagina: 'yek_oportunidades',
    async abrir(pagina) {
      await buscar(pagina, 'OP0005');
      await pestana(pagina, 'Documentos');
      await tocar(pagina, 'Agregar archivo');
    },
    async llenar(pagina, texto) {
      await elegirArchivo(pagina, () => tocar(pagina, 'Elegir archivo'), {
        nombre: 'Oferta.pdf',
        contenido: '%PDF-1.4',
      });
      await campo(pagina, 'Comentario').fill(texto);
    },
    en: '4DACTION/Web_GetFile_Gen',
    contar: 'SELECT 1 FROM CRM_ARCHIVOS_EXTERNOS WHERE comentarios = ?',
  },
  evento: {
    pagina: 'calendario',
    abrir: (pagina) => tocar(pagina, 'Nuevo evento'),
    // The page names it, and leads there.
    volver: (pagina) => pagina.locator('dialog li > button').dispatchEvent('click'),
    llenar: (pagina, texto) => campo(pagina, 'Asunto').fill(texto),
    en: 'w_cal/new_event',
    contar: 'SELECT 1 FROM SRV_Agenda WHERE ASUNTO = ?',
  },
  ticket: {
    pagina: 'casonuevo',
    // Fills six lists and three texts, of which only 'Asunto' tells the ticket from others.
    // selectOption waits until the named option exists, so lists that load late need no wait of
    // their own.
    async llenar(pagina, texto) {
      await campo(pagina, 'Producto').selectOption('KIV3 Móvil');
      await campo(pagina, 'Módulo').selectOption('Conteo');
      await campo(pagina, 'Versión').selectOption('5.1');
      await campo(pagina, 'Tipo de caso').selectOption('Consulta');
      await campo(pagina, 'Prioridad').selectOption('Baja');
      await campo(pagina, 'Patrón').selectOption('Siempre');
      await campo(pagina, 'Asunto').fill(texto);
      await campo(pagina, 'Descripción').fill('Al leer cajas');
      await campo(pagina, 'Pasos').fill('Leer');
    },
    en: 'portalv2/grabar_caso',
    contar: 'SELECT 1 FROM CRM_CASOS WHERE REQ_ASUNTO = ?',
  },
  'comentario de ticket': {
    pagina: 'casos?_CASOS_TODOS',
    async abrir(pagina) {
      // hasText matches any part of a card's text, so the number may appear in one card only; with
      // two, the tap would fail.
      await pagina.locator('.ficha', { hasText: '2042' }).tap();
      await pestana(pagina, '+ Opciones');
      await tocar(pagina, 'Nuevo comentario');
    },
    llenar: (pagina, texto) => pagina.getByPlaceholder('Escribe un comentario... ').fill(texto),
    en: 'portalv2/grabar_comentario',
    contar: 'SELECT 1 FROM SRV_Casos_Historia WHERE TEXTO = ?',
  },
  activo: {
    pagina: 'activosfijosproceso',
    async abrir(pagina) {
      await buscar(pagina, 'A0002');
      await tocar(pagina, 'Editar');
    },
    llenar: (pagina, texto) => campo(pagina, 'Color').fill(texto),
    en: /^UPDATE ACTV_Ficha_Principal/,
    contar: 'SELECT 1 FROM ACTV_Ficha_Principal WHERE color = ?',
  },
  'componente de activo': {
    pagina: 'activosfijosproceso',
    abrir: (pagina) => enActivo(pagina, 'Componentes', 'Agregar componente'),
    // 'Marca' carries the telling text and is what the count compares. The date comes last and is
    // accepted as offered.
    async llenar(pagina, texto) {
      await campo(pagina, 'Marca').fill(texto);
      await campo(pagina, 'Modelo').fill('M2');
      await campo(pagina, 'Cantidad').fill('1');
      await fechar(pagina, 'Fecha');
    },
    en: /^INSERT INTO ACTV_Ficha_Componentes/,
    contar: 'SELECT 1 FROM ACTV_Ficha_Componentes WHERE marca = ?',
  },
  cliente: {
    pagina: 'clientesedicion?query=C0002',
    abrir: (pagina) => tocar(pagina, 'Editar'),
    llenar: (pagina, texto) => pagina.fill('#eclinom', texto),
    en: /^UPDATE CLNT_Ficha_Principal/,
    contar: 'SELECT 1 FROM CLNT_Ficha_Principal WHERE NOMBRE_CLIENTE = ?',
  },
  contacto: {
    pagina: 'clientesedicion?query=C0002',
    async abrir(pagina) {
      await tocar(pagina, 'Editar');
      await pagina.tap('#modcliediciontab2');
      await tocar(pagina, 'Agregar contacto');
    },
    llenar: (pagina, texto) => campo(pagina, 'Nombre').fill(texto),
    // The contact is stored with a button of its own, so the default 'Guardar' has to be replaced.
    guardar: (pagina) => boton(pagina, 'Crear contacto'),
    en: /^INSERT INTO com_Contacts/,
    contar: 'SELECT 1 FROM com_Contacts WHERE FIRSTNAME = ?',
  },
  'memo de producción': {
    pagina: 'manufactura_edicion',
    async abrir(pagina) {
      await pagina.locator('.ficha', { hasText: '505' }).tap();
      await pestana(pagina, 'Memos');
      await tocar(pagina, 'Editar');
    },
    llenar: (pagina, texto) => campo(pagina, 'Avance').fill(texto),
    en: /^UPDATE INVT_AJUSTES_PRINCIPAL/,
    contar: 'SELECT 1 FROM INVT_AJUSTES_PRINCIPAL WHERE MEMO_AVANCE_PRODUC = ?',
  },
  'custodia de activo': {
    pagina: 'activosfijosproceso',
    abrir: (pagina) => enActivo(pagina, 'Responsables', 'Agregar responsable'),
    async llenar(pagina, texto) {
      // These labels can occur more than once on the page, and the last match is wanted, where
      // campo would give the first. Exact matching keeps 'Nombre' from finding longer labels. All
      // three get the text, so the count finds it in nombre3.
      for (const nombre of ['Nombre', 'Responsable del Activo', 'Referencia'])
        await pagina.getByLabel(nombre, { exact: true }).last().fill(texto);
      await campo(pagina, 'Hora').fill('9:30');
      // Does the work of fechar by hand, since fechar goes through campo and would tap the first
      // 'Fecha' and not the last.
      await pagina.getByLabel('Fecha').last().tap();
      await tocar(pagina, 'Aceptar');
    },
    en: /^INSERT INTO ACTV_Historico_Activos/,
    contar: 'SELECT 1 FROM ACTV_Historico_Activos WHERE nombre3 = ?',
  },
  'evento cambiado': {
    pagina: 'calendario',
    // Takes whichever event comes first, so the calendar must show at least one when it opens.
    async abrir(pagina) {
      await pagina.locator('.evento').first().tap();
      await tocar(pagina, 'Editar evento');
    },
    llenar: (pagina, texto) => campo(pagina, 'Asunto').fill(texto),
    en: 'w_cal/modif_event',
    contar: 'SELECT 1 FROM SRV_Agenda WHERE ASUNTO = ?',
  },
  'presupuesto cambiado': {
    pagina: 'Listado_presupuestos',
    async abrir(pagina) {
      await pagina.locator('.ficha', { hasText: 'PRE000001' }).tap();
      await tocar(pagina, 'Editar');
    },
    // The header's comment is changed here. New reports are counted with the same query, but they
    // begin with INSERT and this one with UPDATE.
    llenar: (pagina, texto) => campo(pagina, 'Comentario').fill(texto),
    en: /^UPDATE Movil_presupuesto_Informe/,
    contar: 'SELECT 1 FROM Movil_presupuesto_Informe WHERE comentarios = ?',
  },
  'ticket cambiado': {
    pagina: 'casos?_CASOS_TODOS',
    async abrir(pagina) {
      await pagina.locator('.ficha', { hasText: '2043' }).tap();
      await tocar(pagina, 'Editar');
    },
    // Leaves the text unused, as a priority can't carry one. Choosing 'Baja' must turn
    // Prioridad_Gerencia of ticket 2043 into '3'; deshacer sets it to '1' again, so that a later
    // '3' proves a new write.
    llenar: (pagina) => campo(pagina, 'Prioridad').selectOption('Baja'),
    en: /^UPDATE CRM_CASOS/,
    contar: `SELECT 1 FROM CRM_CASOS WHERE ID_CASO = 2043 AND Prioridad_Gerencia = '3'`,
    deshacer: `UPDATE CRM_CASOS SET Prioridad_Gerencia = '1' WHERE ID_CASO = 2043`,
  },
  'dirección de entrega': {
    pagina: 'segui_rutas',
    async abrir(pagina) {
      await pagina.locator('.parada').first().tap();
      await tocar(pagina, 'Detalle');
      await tocar(pagina, 'Editar dirección');
    },
    // Stops one tap short of abrir: after a restart the form is looked for in the stop's detail,
    // without tapping 'Editar dirección' again.
    async volver(pagina) {
      await pagina.locator('.parada').first().tap();
      await tocar(pagina, 'Detalle');
    },
    llenar: (pagina, texto) => pagina.fill('#clidir1', texto),
    guardar: (pagina) => boton(pagina, 'Guardar dirección'),
    en: /^UPDATE CLNT_Ficha_Principal/,
    contar: 'SELECT 1 FROM CLNT_Ficha_Principal WHERE DIRECCION_PRINCIPAL_1 = ?',
  },
  'foto de cliente': {
    pagina: 'clientesedicion?query=C0010',
    abrir: (pagina) => tocar(pagina, 'Editar'),
    async llenar(pagina) {
      await fotografiar(pagina);
      // The picture arrives asynchronously. Waiting for the mark on the image keeps the save from
      // being tapped before the form has the photo.
      await pagina.locator('#ecliimg.pendiente').waitFor();
    },
    en: /Web_SQL_Sist_Imagenes/,
    contar: `SELECT 1 FROM SIST_Imagenes WHERE Referencia = 'C0010-01' AND Fotografia LIKE 'iVBOR%'`,
    deshacer: `DELETE FROM SIST_Imagenes WHERE Referencia = 'C0010-01'`,
  },
  'foto de producto': {
    pagina: 'inventario?menu=15&tipo=ALMACEN',
    async abrir(pagina) {
      await pagina.fill('#modinv_b_var', 'LAC0002');
      await pagina.press('#modinv_b_var', 'Enter');
      await pagina.locator('#modinv_b_items .producto').tap();
    },
    llenar: (pagina) => fotografiar(pagina),
    guardar: (pagina) => boton(pagina, 'Guardar fotos'),
    en: /Web_SQL_Sist_Imagenes/,
    contar: `SELECT 1 FROM SIST_Imagenes WHERE Referencia = 'LAC0002-01' AND Fotografia LIKE 'iVBOR%'`,
    deshacer: `DELETE FROM SIST_Imagenes WHERE Referencia = 'LAC0002-01'`,
  },
  'aprobación de pago': {
    pagina: 'aprobacion',
    // Opening the payment is all the preparation there is, so llenar is left out and the approval
    // itself is the write. The filter has to leave a single row, since the tap accepts no more
    // than one.
    async abrir(pagina) {
      await pagina.fill('#filtro_pagos', '90210');
      await pagina.locator('#g_pagos .tanda > *').tap();
    },
    guardar: (pagina) => boton(pagina, 'Aprobar pago'),
    en: /^UPDATE BANC_Movimientos_Principal/,
    contar: `SELECT 1 FROM BANC_Movimientos_Principal WHERE CODIGO_MOVIMIENTO = 90210 AND AUTORIZADO = 'true'`,
    deshacer: `UPDATE BANC_Movimientos_Principal SET AUTORIZADO = 'false' WHERE CODIGO_MOVIMIENTO = 90210`,
  },
  'derecho de acceso': {
    pagina: 'usuarios_accesos',
    abrir: (pagina) => pagina.locator('#moduser_7').tap(),
    // The switch is form and button in one. It is only found while it's off, so once access is
    // revoked the locator matches nothing and can't switch it back.
    guardar: (pagina) => pagina.getByRole('switch', { name: 'Revocar acceso', checked: false }),
    en: /^UPDATE SIST_Usuario_Principal/,
    contar: `SELECT 1 FROM SIST_Usuario_Principal WHERE CODIGO_USUARIO = 7 AND [REVOKE ACCESS] = 'true'`,
    deshacer: `UPDATE SIST_Usuario_Principal SET [REVOKE ACCESS] = 'false' WHERE CODIGO_USUARIO = 7`,
  },
  'transferencia recibida': {
    pagina: 'transfer_bodegas',
    async abrir(pagina) {
      await tocar(pagina, 'Recibir transferencias');
      await pagina.locator('#datos_listaIngresos .ficha', { hasText: '3302' }).tap();
    },
    // The page takes it up by itself.
    volver: (pagina) => pagina.locator('#tab_ing2').waitFor(),
    // Counts 7 units on the first line in one tab and then goes to the other, where the receipt is
    // confirmed. The same 7 is in contar, so a transfer confirmed with another quantity doesn't
    // count. deshacer has no condition and reopens all transfers, which also serves the recipe
    // that cancels number 3302.
    async llenar(pagina) {
      await pagina.tap('#tab_ing1');
      await pagina.locator('.cuentas button').first().tap();
      await teclear(pagina, '7');
      await pagina.tap('#tab_ing2');
    },
    guardar: (pagina) => boton(pagina, 'Confirmar'),
    en: 'ST_Confirmar',
    contar: `SELECT 1 FROM SRV_Transferencias JOIN SRV_Transferencias_Lineas USING (NUMERO)
      WHERE NUMERO = 3302 AND ESTADO = 'confirmada' AND CANTIDAD = 7`,
    deshacer: `UPDATE SRV_Transferencias SET ESTADO = 'abierta'`,
  },
  'caja asignada': {
    pagina: 'cajas_generales',
    async abrir(pagina) {
      await pagina.getByLabel('Listar todos').tap();
      await pagina.locator('#modcajas_lista [role=button]', { hasText: '7304' }).tap();
      await pagina.locator('#modcajas_detal .ficha', { hasText: 'Jitomate' }).tap();
    },
    // After a restart the way leads through the list of pending work. It names the box by the
    // number that llenar typed, so '265' and 'Caja #265' have to change together.
    async volver(pagina) {
      await pagina.locator('.por-hacer summary').tap();
      await pagina.locator('.por-hacer').getByText('Caja #265').tap();
    },
    async llenar(pagina) {
      await pagina.tap('#gen_caja');
      // Sends real key presses, 80 ms apart, to whatever has the focus, and Enter closes the
      // entry. The tap on #gen_caja just before is what puts the focus there.
      await pagina.keyboard.type('265', { delay: 80 });
      await pagina.keyboard.press('Enter');
      await pagina.tap('#gen_buscar');
    },
    // With ':enabled' in the selector, the button isn't found until the page allows the
    // assignment.
    guardar: (pagina) => pagina.locator('#gen_asignar:enabled'),
    en: 'AsignacionCajasGenerales',
    contar: 'SELECT 1 FROM SRV_Cajas WHERE PEDIDO = 7304',
    deshacer: 'UPDATE SRV_Cajas SET PEDIDO = 0 WHERE PEDIDO = 7304',
  },
  'contacto cambiado': {
    pagina: 'clientesedicion?query=C0008',
    abrir: (pagina) => enContacto(pagina, 'Leticia Peña'),
    llenar: (pagina, texto) => campo(pagina, 'Departamento').fill(texto),
    guardar: (pagina) => boton(pagina, 'Guardar contacto'),
    en: /^UPDATE com_Contacts/,
    contar: 'SELECT 1 FROM com_Contacts WHERE DEPARTMENT = ?',
  },
  'contacto eliminado': {
    pagina: 'clientesedicion?query=C0008',
    // Success is an absence here, so contar turns the question round and gives a row once the
    // contact is gone. deshacer inserts it only if it's missing, so running it twice makes no
    // duplicate. The recipe that changes a contact needs the same one to exist.
    abrir: (pagina) => enContacto(pagina, 'Leticia Peña'),
    guardar: (pagina) => boton(pagina, 'Eliminar contacto'),
    en: /^DELETE FROM com_Contacts/,
    contar: `SELECT 1 WHERE NOT EXISTS (SELECT 1 FROM com_Contacts WHERE ID = '0330001C0008' AND FIRSTNAME = 'Leticia')`,
    deshacer: `INSERT INTO com_Contacts (ID, IDNum, FIRSTNAME, LASTNAME) SELECT '0330001C0008', 0, 'Leticia', 'Peña'
      WHERE NOT EXISTS (SELECT 1 FROM com_Contacts WHERE ID = '0330001C0008' AND FIRSTNAME = 'Leticia')`,
  },
  'foto de activo': {
    pagina: 'activosfijosproceso',
    async abrir(pagina) {
      await buscar(pagina, 'A0002');
      await tocar(pagina, 'Editar');
    },
    async llenar(pagina) {
      await fotografiar(pagina, 'Nueva foto');
      // Goes on only when 'Cancelar' has appeared after the capture, so that saving doesn't
      // overtake the picture.
      await boton(pagina, 'Cancelar').waitFor();
    },
    en: /Web_SQL_Actv_Fijos/,
    contar: `SELECT 1 FROM ACTV_Ficha_Principal WHERE CODIGO_ACTIVO = 'A0002' AND Fotografia LIKE 'iVBOR%'`,
    deshacer: `UPDATE ACTV_Ficha_Principal SET Fotografia = '' WHERE CODIGO_ACTIVO = 'A0002'`,
  },
  'recibo quitado': {
    pagina: 'news_gastos',
    // Prepares an expense whose receipt is taken away after a failed attempt to send it. The order
    // carries the meaning: photo, failing server, save, dismissed dialog, working server, removal.
    // The save that follows must leave the expense on the server without a picture, and contar
    // checks both halves.
    async llenar(pagina, texto) {
      await pagina.getByLabel('Tipo Gasto').getByText('Taxi').waitFor({ state: 'attached' });
      await campo(pagina, 'Valor').fill('80');
      await campo(pagina, 'Comentario').fill(texto);
      await fotografiar(pagina, 'Fotografiar el recibo');
      // A first attempt to send it has failed.
      await pagina.route('**/kivmovil/', (ruta) =>
        ruta.request().method() === 'POST'
          ? ruta.fulfill({ status: 500, headers: { 'Access-Control-Allow-Origin': '*' } })
          : ruta.fallback(),
      );
      // This attempt is meant to fail: POST requests get status 500, while other methods pass. The
      // CORS header on the answer lets a page of another origin read that status, where it would
      // otherwise see only a network error.
      await tocar(pagina, 'Guardar');
      await pagina.locator('dialog[open]').getByRole('button').last().tap();
      // Must come before the real save, or that one would get the 500 too.
      await pagina.unrouteAll();
      await tocar(pagina, 'Quitar el recibo');
    },
    en: /^DELETE FROM SIST_Imagenes/,
    contar: `SELECT 1 FROM MOVIL_RegistroGastos WHERE Comentario = ?
      AND NOT EXISTS (SELECT 1 FROM SIST_Imagenes WHERE Categoria = 'G' AND Referencia LIKE Doc_id_Corp || '%')`,
  },
  'caja calificada': {
    pagina: 'monitor_linea',
    async abrir(pagina) {
      // Otherwise it would print a label for each box.
      await pagina.evaluate(() => localStorage.setItem('printML_config', 'manual'));
      await pagina.fill('#moni_bus', '4813');
      await pagina.press('#moni_bus', 'Enter');
      await pagina.locator('#moni_lista .ficha').first().tap();
      await pagina.tap('#moni_caja');
      await pagina.keyboard.type('12', { delay: 80 });
      await pagina.keyboard.press('Enter');
      // Waits for the contents of box 12, so that the comment isn't entered before the box has
      // loaded.
      await pagina.locator('#moni_detalle .celdas').getByText('Manzana').waitFor();
    },
    llenar: (pagina, texto) => pagina.fill('#moni_comentario', texto),
    // The button is only found while the comment field can be edited, which ties saving to a box
    // that is open for rating.
    guardar: (pagina) => pagina.locator('#moni_detalle:has(#moni_comentario:enabled) #moni_grabar'),
    en: 'ActualizarInfoCaja',
    contar: 'SELECT 1 FROM SRV_Cajas WHERE COMENTARIO = ?',
  },
  'firma del cliente': {
    pagina: 'gantt',
    abrir: nuevoTrabajo,
    // The signature belongs to a work record, so the record is filled in first. contar wants both:
    // a record with the text, and a stored field that refers to it.
    async llenar(pagina, texto) {
      await llenarTrabajo(pagina, texto);
      await pagina.getByLabel('Firma del cliente').tap();
      // Without the exact match, 'Firma' would also find 'Firma del cliente', which was tapped a
      // line earlier.
      await pagina.getByLabel('Firma', { exact: true }).tap();
      await tocar(pagina, 'Guardar firma');
      // A button to remove the signature appears once it's attached; saving sooner could leave it
      // out.
      await pagina.getByRole('button', { name: /^Quitar Firma_/ }).waitFor();
    },
    en: '4DACTION/Web_GetFile_Gen',
    // A field of the record: a second one takes the place of the first.
    contar: `SELECT 1 FROM YEK_Proy_Reg_Traba_Cab
      WHERE actividades = ? AND id_reg_traba IN (SELECT REGISTRO FROM SRV_Campos)`,
  },
  'informe con un gasto': {
    pagina: 'new_Informe?GST000003',
    async llenar(pagina, texto) {
      // Waits until the total has a digit other than zero: '0.00' doesn't match, '80.00' does. The
      // total comes from the expense in the page's address, and contar requires the report's value
      // to equal that expense's, so a save before this could store the wrong sum.
      await pagina.locator('#valor_informe').getByText(/[1-9]/).waitFor();
      await campo(pagina, 'Motivo del viaje').fill(texto);
    },
    en: /^UPDATE MOVIL_RegistroGastos/,
    contar: `SELECT 1 FROM Movil_presupuesto_Informe informe JOIN MOVIL_RegistroGastos gasto
      ON Codigo_Pres_Informe = informe.Doc_id_Corp AND Valor = Valor_Presupuesto WHERE comentarios = ?`,
    deshacer: `UPDATE MOVIL_RegistroGastos SET Codigo_Pres_Informe = '' WHERE Doc_id_Corp = 'GST000003'`,
  },
  'transferencia anulada': {
    pagina: 'transfer_bodegas',
    // Uses the same transfer as the recipe that receives one, and so needs it open again. Nothing
    // is filled in; cancelling from the second tab is the whole write.
    async abrir(pagina) {
      await tocar(pagina, 'Recibir transferencias');
      await pagina.locator('#datos_listaIngresos .ficha', { hasText: '3302' }).tap();
      await pagina.tap('#tab_ing2');
    },
    volver: (pagina) => pagina.locator('#tab_ing2').waitFor(),
    guardar: (pagina) => boton(pagina, 'Anular'),
    en: 'ST_Anular',
    contar: `SELECT 1 FROM SRV_Transferencias WHERE NUMERO = 3302 AND ESTADO = 'anulada'`,
    deshacer: `UPDATE SRV_Transferencias SET ESTADO = 'abierta'`,
  },
};

/** What has a way of its own to the server. Orders and collections wait in a list meanwhile. */
export const envios: Record<string, Escritura> = {
  pedido: {
    pagina: 'pedidos',
    // The inner llenar is the imported function, not this property, so there's no recursion. The
    // undefined skips its second parameter to reach the one for the text.
    llenar: (pagina, texto) => llenar(pagina, undefined, texto),
    guardar: (pagina) => pagina.locator('#pn_confirmar'),
    en: 'movil_ped',
    enLista: true,
    contar: 'SELECT 1 FROM CLNT_Pedidos_Principal WHERE Nombre_solicitante = ?',
  },
  cobro: {
    pagina: 'cobros_clnt',
    // Fills in the whole collection first, then goes back to the first tab for the note that
    // contar reads from the stored JSON, and ends on #tab2 ahead of the confirmation.
    async llenar(pagina, texto) {
      await llenarCobro(pagina);
      await pagina.tap('#tab0');
      await pagina.fill('#pn_observaciones', texto);
      await pagina.tap('#tab2');
    },
    guardar: (pagina) => pagina.locator('#pn_confirmar'),
    en: 'movil_cob',
    enLista: true,
    contar: `SELECT 1 FROM SRV_Cobros_Cola WHERE COBRO ->> 'NOTAS' = ?`,
  },
  recepción: {
    pagina: 'recep_merca',
    abrir: (pagina) => pagina.locator('#modprep_pedidos .ficha', { hasText: '5204' }).tap(),
    // The page takes it up by itself.
    volver: (pagina) => boton(pagina, 'Recibir mercadería').waitFor(),
    // The memo bears the telling text. One unit is then entered on the first line to receive, so
    // that the receipt isn't empty.
    async llenar(pagina, texto) {
      await pagina.fill('#memo_ord_compra', texto);
      await pagina.tap('#modcont1');
      await pagina.locator('.cuentas button', { hasText: 'Recepcionar' }).first().tap();
      await teclear(pagina, '1');
    },
    guardar: (pagina) => boton(pagina, 'Recibir mercadería'),
    en: 'Recep_Inven',
    contar: `SELECT 1 FROM SRV_Recepciones WHERE DATOS ->> 'memo' = ?`,
  },
  'factura de la tienda': {
    pagina: 'catalogo?_NORMAL',
    // The cart must hold something before it can be sent, so a product is added on the way, and
    // the recipe ends in the cart, where llenar finds the reference field.
    async abrir(pagina) {
      await pagina.fill('#modinv_b_var', 'ABA0001');
      await pagina.press('#modinv_b_var', 'Enter');
      await pagina.locator('#modinv_b_items .producto').getByText('ABA0001').tap();
      await tocar(pagina, 'Agregar');
      await pestana(pagina, 'Carrito');
    },
    volver: (pagina) => boton(pagina, 'Enviar').waitFor(),
    llenar: (pagina, texto) => pagina.fill('#carrito_referencia', texto),
    guardar: (pagina) => boton(pagina, 'Enviar'),
    en: 'movil_fac_no_confirm',
    contar: 'SELECT 1 FROM SRV_Facturas WHERE REFERENCIA = ?',
  },
  'texto del chat': {
    pagina: 'mensajes?Nomb=Luc%C3%ADa%20Pe%C3%B1a',
    llenar: (pagina, texto) => pagina.fill('#mensajes_texto', texto),
    volver: (pagina) => pagina.locator('.bubble').last().waitFor(),
    // Covers two states: a composer with text in it, recognised by its placeholder no longer
    // showing, and a message that was held back and has a button of its own. If both are there,
    // last() takes the one further down the page.
    guardar: (pagina) =>
      pagina.locator('.redactar:not(:has(:placeholder-shown)) [aria-label=Enviar], .detenido button').last(),
    en: 'cht_esc',
    enLista: true,
    contar: 'SELECT 1 FROM SRV_Mensajes WHERE TEXTO = ?',
  },
  'clave nueva': {
    pagina: 'usuarios_claves',
    // No text can mark a password reset. contar therefore gives a row as soon as user 3's stored
    // password differs from the initial one, and deshacer puts that one back.
    abrir: (pagina) => pagina.locator('#moduser_3').tap(),
    guardar: (pagina) => boton(pagina, 'Resetear clave'),
    en: 'WS_Pass_Reset',
    contar: `SELECT 1 FROM SRV_Accesos WHERE CODIGO_USUARIO = 3 AND CLAVE <> 'cobros'`,
    deshacer: `UPDATE SRV_Accesos SET CLAVE = 'cobros' WHERE CODIGO_USUARIO = 3`,
  },
  'conversión de moneda': {
    pagina: 'conver_moneda',
    abrir: (pagina) => tocar(pagina, 'Nuevos Asientos'),
    // Finds the switch only while it's off and can be used, so a conversion already started isn't
    // tapped again. contar has no condition and counts any start, which is why deshacer empties
    // that table as well as resetting the progress.
    guardar: (pagina) => pagina.getByRole('switch', { checked: false, disabled: false }),
    en: /^vsesion=.*&vComan=exe/i,
    contar: 'SELECT 1 FROM SRV_Procesos_Inicios',
    deshacer: 'UPDATE SRV_Procesos SET AVANCE = 0; DELETE FROM SRV_Procesos_Inicios',
  },
};
