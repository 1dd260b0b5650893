import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Averia, Peticion } from '../stand-ins/kiv3/motor/http.ts';
import { type App, reabrir, usarApp } from './app.ts';
import { elegirArchivo } from './archivos.ts';
import { llenarCobro } from './cobros.ts';
import { llenar } from './pedidos.ts';

/** Several go through the writes at once, each with a server of his own. */
const apps = Array.from({ length: 6 }, usarApp);

/** Something that users have a server store. */
interface Escritura {
  pagina: string;
  /** Goes from the page's beginning to the form. */
  abrir?(pagina: Page): Promise<unknown>;
  /** Enters a text that tells this record from all others, and what else the form wants. */
  llenar(pagina: Page, texto: string): Promise<unknown>;
  /** The button that has it stored; "Guardar" when it's left out. */
  guardar?(pagina: Page): Locator;
  /** The request that stores it: a service, or the beginning of a statement. */
  en: string | RegExp;
  /** Counts the records on the server that have the text. */
  contar: string;
  /** The form keeps what was stored for the next record. */
  sigueAbierto?: true;
}

const boton = (pagina: Page, name: string) =>
  pagina.getByRole('button', { name, exact: true }).filter({ visible: true }).last();
const tocar = (pagina: Page, name: string) => boton(pagina, name).tap();
const campo = (pagina: Page, nombre: string | RegExp) =>
  pagina.getByLabel(nombre).and(pagina.locator(':is(input, textarea, select):visible')).first();
const pestana = (pagina: Page, name: string) =>
  pagina.getByRole('tab', { name }).filter({ visible: true }).tap();

async function buscar(pagina: Page, texto: string): Promise<void> {
  const buscador = pagina.getByRole('searchbox').filter({ visible: true });
  await buscador.fill(texto);
  await buscador.press('Enter');
  await pagina.locator('.tanda > *').filter({ visible: true }).first().tap();
}

async function fechar(pagina: Page, ...campos: string[]): Promise<void> {
  for (const nombre of campos) {
    await campo(pagina, nombre).tap();
    await tocar(pagina, 'Aceptar');
  }
}

const escrituras: Record<string, Escritura> = {
  presupuesto: {
    pagina: 'new_ruta_presupuesto',
    async llenar(pagina, texto) {
      await fechar(pagina, 'Fecha Desde', 'Fecha Hasta');
      await campo(pagina, 'Valor Presupuesto').fill('200');
      await campo(pagina, 'Comentario').fill('Feria');
      await pestana(pagina, 'Detalle');
      await tocar(pagina, 'Agregar detalle');
      await pagina.locator('#gastos_selec').getByLabel('Valor').fill('50');
      await pagina.locator('#gastos_selec').getByLabel('Comentarios').fill(texto);
      await pestana(pagina, 'Gastos');
    },
    en: /^INSERT INTO MOVIL_Detalle_Pres_Informe/,
    contar: 'SELECT 1 FROM MOVIL_Detalle_Pres_Informe WHERE comentario = ?',
  },
  'registro de trabajo': {
    pagina: 'gantt',
    async abrir(pagina) {
      await tocar(pagina, 'Búsqueda');
      await pagina.getByText('3 Código de barras en recibo', { exact: true }).tap();
      await pestana(pagina, 'Gestión');
      await pagina.getByText('Registros de trabajo').tap();
      await tocar(pagina, 'Nuevo registro de trabajo');
    },
    async llenar(pagina, texto) {
      await campo(pagina, 'Actividades').fill(texto);
      for (const otro of ['Observaciones del consultor', 'Observaciones del cliente', 'Quién firma'])
        await campo(pagina, otro).fill('Conforme');
    },
    en: /^INSERT INTO \[YEK_Proy_Reg_Traba_Cab\]/,
    contar: 'SELECT 1 FROM YEK_Proy_Reg_Traba_Cab WHERE actividades = ?',
  },
  gasto: {
    pagina: 'news_gastos',
    async llenar(pagina, texto) {
      await pagina.getByLabel('Tipo Gasto').getByText('Taxi').waitFor({ state: 'attached' });
      await campo(pagina, 'Valor').fill('80');
      await campo(pagina, 'Comentario').fill(texto);
    },
    en: /^INSERT INTO MOVIL_RegistroGastos/,
    contar: 'SELECT 1 FROM MOVIL_RegistroGastos WHERE Comentario = ?',
    sigueAbierto: true,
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
    llenar: (pagina, texto) => campo(pagina, 'Asunto').fill(texto),
    en: 'w_cal/new_event',
    contar: 'SELECT 1 FROM SRV_Agenda WHERE ASUNTO = ?',
  },
  ticket: {
    pagina: 'casonuevo',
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
    async abrir(pagina) {
      await buscar(pagina, 'A0002');
      await tocar(pagina, 'Editar');
      await pestana(pagina, 'Componentes');
      await tocar(pagina, 'Agregar componente');
    },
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
};

/** Documents are sent when their user says so, and wait in a list meanwhile. */
const documentos: Record<string, Escritura> = {
  pedido: {
    pagina: 'pedidos',
    llenar: (pagina, texto) => llenar(pagina, undefined, texto),
    guardar: (pagina) => pagina.locator('#pn_confirmar'),
    en: 'movil_ped',
    contar: 'SELECT 1 FROM CLNT_Pedidos_Principal WHERE Nombre_solicitante = ?',
  },
  cobro: {
    pagina: 'cobros_clnt',
    async llenar(pagina, texto) {
      await llenarCobro(pagina);
      await pagina.tap('#tab0');
      await pagina.fill('#pn_observaciones', texto);
      await pagina.tap('#tab2');
    },
    guardar: (pagina) => pagina.locator('#pn_confirmar'),
    en: 'movil_cob',
    contar: `SELECT 1 FROM SRV_Cobros_Cola WHERE COBRO ->> 'NOTAS' = ?`,
  },
};

/**
 * What may become of a request, and of the device meanwhile. The first two ask something of each form; the others of what
 * all forms share, so each form tries one of them.
 */
const suertes: Record<string, Omit<Averia, 'en'> & { tarde?: true; cierra?: true }> = {
  'la conexión se rompe en lugar de la respuesta': { falla: 'sin respuesta' },
  'la app se cierra mientras tanto': { cierra: true },
  'la respuesta se corta': { falla: 'a medias' },
  'nunca llega': { falla: 'corte' },
  'contesta sin palabras': { alterar: () => '' },
  'tarda 25 segundos': { tarde: true },
};

const esDe = ({ en }: Escritura, { servicio, valores }: Peticion): boolean =>
  typeof en === 'string'
    ? servicio.toLowerCase() === en.toLowerCase()
    : en.test(valores.get('vSQL')?.trim() ?? '');

/** What tells or asks something. How far a file is needs no answer. */
const mensajes = 'dialog[open]:not(:has([role=progressbar]))';

/** Reads and closes the message in front, as somebody does who means to have his record stored. */
async function leerDialogo(pagina: Page, hay: () => number): Promise<string> {
  const dialogo = pagina.locator(mensajes).last();
  if (!(await dialogo.isVisible())) return '';
  const texto = await dialogo.innerText();
  // Told to look for it, he does.
  const yaEsta = dialogo.getByRole('button', { name: 'Ya está en el KIV3' });
  const duda = await yaEsta.isVisible();
  const si = !duda
    ? dialogo.locator('button').last()
    : hay()
      ? yaEsta
      : dialogo.getByRole('button', { name: 'Enviar otra vez' });
  await si.tap({ timeout: 2000 }).catch(() => {});
  return texto;
}

const logrado = /se guardó|correctamente|creado|desea scanear|nada que actualizar/i;
const fallido = /no guardó|no tiene el cambio|no tiene/i;

/** Goes on until the record is stored, doing what the app says, and nothing it doesn't. */
async function acabar(pagina: Page, una: Escritura, hay: () => number): Promise<string[]> {
  const quejas: string[] = [];
  for (let vuelta = 0; vuelta < 60; vuelta++) {
    await new Promise((seguir) => setTimeout(seguir, 60));
    const dicho = await leerDialogo(pagina, hay);
    if (logrado.test(dicho) && hay() !== 1) quejas.push(`dice «${dicho}» y hay ${hay()}`);
    if (fallido.test(dicho) && hay() !== 0) quejas.push(`dice «${dicho}» y hay ${hay()}`);
    if (logrado.test(dicho)) return quejas;
    if (dicho) continue;
    if (await pagina.locator('#modmenuespera').isVisible()) {
      // A server may take its time; nobody has to wait for it here.
      await pagina.clock.fastForward(2000);
      continue;
    }
    const guardar = una.guardar?.(pagina) ?? boton(pagina, 'Guardar');
    const esperan = pagina.locator('#num_pedidos_pendientes:visible:not(:text-is("0"))');
    // A document that was kept is sent from its list.
    if (await esperan.count()) {
      await pagina.tap('#tit_pendientes');
      await pagina.locator('.guardado').first().tap();
      await tocar(pagina, 'Enviar');
      continue;
    }
    if (!(await guardar.isVisible())) return quejas;
    await guardar.tap({ timeout: 2000 }).catch(() => {});
  }
  return [...quejas, 'no termina'];
}

async function probar(app: App, nombre: string, una: Escritura, suerte: string): Promise<string[]> {
  const { tarde, cierra, ...averia } = suertes[suerte] ?? {};
  const texto = `${nombre}, ${suerte}`;
  const hay = () => app.kiv3.filas(una.contar, [texto]).length;
  let pagina = await app.abrir('vista.muestra', { usuario: 'demo' });
  pagina.setDefaultTimeout(20_000);
  await pagina.clock.install();
  await pagina.goto(pagina.url().replace('vista.muestra.html', una.pagina.replace(/^[^?]*/, '$&.html')));
  await una.abrir?.(pagina);
  await una.llenar(pagina, texto);
  let soltar = () => {};
  const hasta = new Promise<void>((listo) => {
    soltar = listo;
  });
  let llego = false;
  app.kiv3.averias.push({
    ...averia,
    ...((tarde || cierra) && { hasta }),
    en(peticion) {
      const suya = esDe(una, peticion);
      llego ||= suya;
      return suya;
    },
    veces: 1,
  });
  const quejas: string[] = [];
  const guardar = una.guardar?.(pagina) ?? boton(pagina, 'Guardar');
  await guardar.tap();
  // A document leaves when its user has said so once more.
  if (tarde || cierra)
    await expect
      .poll(async () => {
        if (!llego) await leerDialogo(pagina, hay);
        return llego;
      })
      .toBe(true);
  if (tarde) {
    await pagina.clock.fastForward(25_000);
    if (await pagina.locator(mensajes).count()) quejas.push('no espera');
    if (!(await pagina.getByText('sigue en camino').isVisible())) quejas.push('no dice que sigue en camino');
    soltar();
  }
  if (cierra) {
    pagina = await reabrir(pagina);
    soltar();
    await pagina.clock.install();
    for (let dicho = 'x'; dicho; dicho = await leerDialogo(pagina, hay))
      await new Promise((seguir) => setTimeout(seguir, 300));
    await una.abrir?.(pagina);
    // A document that left waits in its list.
    if (una !== documentos[nombre])
      await expect
        .poll(() =>
          pagina
            .locator(':is(input, textarea)')
            .evaluateAll((campos) => campos.map((uno) => (uno as HTMLInputElement).value)),
        )
        .toContain(texto);
  }
  quejas.push(...(await acabar(pagina, una, hay)));
  if (hay() !== 1) quejas.push(`quedan ${hay()}`);
  app.kiv3.averias.length = 0;
  await pagina.context().close();
  return quejas;
}

/** `ESCRITURA=cobro` tries all that may become of collections, `ESCRITURA="cobro, nunca"` one of it. */
const elegidas = process.env.ESCRITURA;
const [perdida = '', cerrada = '', ...otras] = Object.keys(suertes);

test('whatever becomes of a request, a careful user ends with one record, and reads nothing false', async () => {
  const fallos: string[] = [];
  const porProbar = Object.entries({ ...escrituras, ...documentos })
    .flatMap(([nombre, una], n) =>
      [perdida, cerrada, ...(elegidas ? otras : [otras[n % otras.length] ?? ''])].map((suerte) => ({
        nombre,
        una,
        suerte,
      })),
    )
    .filter(({ nombre, suerte }) => `${nombre}, ${suerte}`.startsWith(elegidas ?? ''));
  const seguir = async (app: App) => {
    for (let otra = porProbar.shift(); otra; otra = porProbar.shift()) {
      const { nombre, una, suerte } = otra;
      const quejas = await probar(app, nombre, una, suerte).catch((error) => [
        String(error).split('\n').slice(0, 4).join(' '),
      ]);
      fallos.push(...quejas.map((queja) => `${nombre}, ${suerte}: ${queja}`));
    }
  };
  await Promise.all(apps.map(seguir));
  expect(fallos).toEqual([]);
}, 600_000);
