import type { BrowserContext, Page, Request } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Averia, Peticion } from '../stand-ins/kiv3/motor/http.ts';
import { type App, cerrar, enDisco, enPlazo, reabrir, usarApp } from './app.ts';
import { type Escritura, envios, escrituras } from './escrituras.ts';
import { boton } from './manos.ts';

/** Several go through the writes at once, each with a server of his own. */
const apps = Array.from({ length: 5 }, usarApp);

/** What may become of a request, and of the device meanwhile. */
interface Suerte extends Omit<Averia, 'en'> {
  tarde?: true;
  cierra?: true;
  /** Its user changes the text that has arrived, and saves again. */
  corrige?: true;
}

/** These ask something of each form. */
const deCadaUno: Record<string, Suerte> = {
  'la app se cierra mientras tanto': { cierra: true },
  'la conexión se rompe en lugar de la respuesta': { falla: 'sin respuesta' },
  'se rompe, guarda otra vez, y la primera llega entonces': { falla: 'a destiempo' },
};

/** These ask it of those that keep what is entered in their form. */
const deFormularios: Record<string, Suerte> = {
  'la app se cierra, y corrige lo que llegó': { cierra: true, corrige: true },
};

/** These ask it of what sends for all forms, or of a sender of its own. */
const deQuienEnvia: Record<string, Suerte> = {
  'la respuesta se corta': { falla: 'a medias' },
  'nunca llega': { falla: 'corte' },
  'contesta sin palabras': { alterar: () => '' },
  'contesta sin filas': { alterar: () => [] },
  'contesta otra cosa': { alterar: () => [{ zz: 1 }] },
  'tarda 25 segundos': { tarde: true },
};

const esDe = ({ en }: Escritura, { servicio, valores, consulta }: Peticion): boolean =>
  typeof en === 'string'
    ? servicio.toLowerCase() === en.toLowerCase()
    : en.test(valores.get('vSQL')?.trim() ?? consulta);

/** What tells or asks something. Where one only waits there is nothing to answer. */
const mensajes = 'dialog[open]:not(:has([role=progressbar], .girando))';

/** Reads and closes the message in front, as somebody does who means to have his record stored. */
async function leerDialogo(pagina: Page, hay: () => number): Promise<string> {
  const dialogo = pagina.locator(mensajes).last();
  const texto = (await dialogo.isVisible()) ? await dialogo.innerText({ timeout: 1000 }).catch(() => '') : '';
  if (!texto) return '';
  // Told to look for it, he does.
  const elegido = texto.includes('Ya está en el KIV3')
    ? hay()
      ? 'Ya está en el KIV3'
      : 'Enviar otra vez'
    : texto.includes('Enviar de nuevo') && 'Enviar de nuevo';
  const si = elegido ? dialogo.getByRole('button', { name: elegido }) : dialogo.locator('button').last();
  await si.tap({ timeout: 5000 }).catch(() => {});
  return texto;
}

const logrado =
  /se guardó|correctamente|creado|eliminado|desea scanear|nada que actualizar|finalizada|nueva clave/i;
const fallido = /no guardó|no tiene/i;

/** The user waits: behind the veil, or for a text that is on its way. */
const ocupada =
  '#modmenuespera:visible, dialog[open] .girando, [role=switch]:disabled, .bubble [role=img]:not([aria-label=Enviado])';

/** How many requests of a device have no answer yet. */
function contarPeticiones(contexto: BrowserContext): () => number {
  const enCurso = new Set<Request>();
  const quitar = (una: Request) => enCurso.delete(una);
  contexto
    .on('request', (una) => enCurso.add(una))
    .on('requestfinished', quitar)
    .on('requestfailed', quitar);
  // What a page leaves behind ends without a word.
  contexto.on('page', () => enCurso.clear());
  return () => enCurso.size;
}

interface Oido {
  alLeer?(dicho: string): void;
  alGuardar?(): void;
}

/** Goes on until the record is stored, doing what the app says, and nothing it doesn't. */
async function acabar(
  pagina: Page,
  una: Escritura,
  hay: () => number,
  enCurso: () => number,
  { alLeer, alGuardar }: Oido = {},
): Promise<string[]> {
  const quejas: string[] = [];
  let sinPaso = 0;
  for (const hasta = Date.now() + 60_000; Date.now() < hasta; ) {
    const dicho = await leerDialogo(pagina, hay);
    alLeer?.(dicho);
    if (logrado.test(dicho) && hay() !== 1) quejas.push(`dice «${dicho}» y hay ${hay()}`);
    if (fallido.test(dicho) && hay() !== 0) quejas.push(`dice «${dicho}» y hay ${hay()}`);
    if (logrado.test(dicho)) return quejas;
    if (dicho) continue;
    if (await pagina.locator(ocupada).count()) {
      // Nobody has to wait here for the pauses of the app; what a server does takes its time.
      if (!enCurso()) await pagina.clock.fastForward(2000);
      await new Promise((seguir) => setTimeout(seguir, 30));
      continue;
    }
    // A document that was kept is sent from its list.
    const esperan = pagina.locator('#num_pedidos_pendientes:not(:text-is("0"))');
    const enLista = (await esperan.count())
      ? [boton(pagina, 'Enviar'), pagina.locator('.guardado'), esperan]
      : [];
    const pasos = [una.guardar?.(pagina) ?? boton(pagina, 'Guardar'), ...enLista].map((uno) =>
      uno.filter({ visible: true }).first(),
    );
    const visibles = await Promise.all(pasos.map((uno) => uno.isVisible()));
    const paso = pasos[visibles.indexOf(true)];
    if (!paso) {
      if (hay() === 1) return quejas;
      // The next view may not be there yet.
      if (sinPaso++ === 20) return [...quejas, `quedan ${hay()}`];
      await new Promise((seguir) => setTimeout(seguir, 50));
      continue;
    }
    sinPaso = 0;
    // A message may come first.
    await paso.tap({ timeout: 1000 }).then(alGuardar, () => {});
  }
  return [...quejas, 'no termina'];
}

/** Has a record stored whose request has that fate. The result is what was wrong. */
async function probar(
  app: App,
  pagina: Page,
  enCurso: () => number,
  [nombre, una]: [string, Escritura],
  suerte: string,
): Promise<string[]> {
  const { tarde, cierra, corrige, ...averia } =
    { ...deCadaUno, ...deFormularios, ...deQuienEnvia }[suerte] ?? {};
  const aDestiempo = averia.falla === 'a destiempo';
  const texto = `${nombre}, ${suerte}`;
  const conTexto = una.contar.includes('?');
  const hay = () => app.kiv3.filas(una.contar, conTexto ? [texto] : []).length;
  await una.abrir?.(pagina);
  await una.llenar?.(pagina, texto);
  let soltar = () => {};
  const hasta = new Promise<void>((listo) => {
    soltar = listo;
  });
  let llego = false;
  app.kiv3.averias.push({
    ...averia,
    ...((tarde || cierra || aDestiempo) && { hasta }),
    en(peticion) {
      const suya = esDe(una, peticion);
      llego ||= suya;
      return suya;
    },
    veces: 1,
  });
  const quejas: string[] = [];
  await (una.guardar?.(pagina) ?? boton(pagina, 'Guardar')).tap();
  // Some are asked once more whether it may leave.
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
    const enCamino = pagina
      .getByText(/sigue en camino|Esperando la respuesta/)
      .or(pagina.getByLabel('Enviando'));
    if (!(await enCamino.isVisible())) quejas.push('no dice que sigue en camino');
    soltar();
  }
  if (cierra) {
    const otra = await reabrir(pagina, { alInstante: true });
    // What was left unfinished is told when the page begins.
    const aviso = otra.getByRole('button', { name: 'Entendido' });
    await otra.addLocatorHandler(aviso, () => aviso.tap());
    await (una.volver ?? una.abrir)?.(otra);
    if (conTexto && !una.enLista)
      await expect
        .poll(() =>
          otra
            .locator(':is(input, textarea)')
            .evaluateAll((campos) => campos.map((uno) => (uno as HTMLInputElement).value)),
        )
        .toContain(texto);
    await otra.removeLocatorHandler(aviso);
    soltar();
    if (corrige) return corregir(app, otra, una, hay, enCurso, texto);
    return [...quejas, ...(await acabar(otra, una, hay, enCurso))];
  }
  return [...quejas, ...(await acabar(pagina, una, hay, enCurso, aDestiempo ? { alGuardar: soltar } : {}))];
}

/** Changes a record that the server has by now, though its form doesn't know. Only who was told so has two then. */
async function corregir(
  app: App,
  pagina: Page,
  una: Escritura,
  hay: () => number,
  enCurso: () => number,
  texto: string,
): Promise<string[]> {
  await expect.poll(hay).toBe(1);
  const corregido = `${texto} (corregido)`;
  let suyos = 0;
  for (const campo of await pagina.locator(':is(input, textarea):enabled:visible').all())
    if ((await campo.inputValue()) === texto) {
      await campo.fill(corregido);
      suyos++;
    }
  // Some can't be changed any more.
  if (!suyos) return acabar(pagina, una, hay, enCurso);
  let avisado = false;
  const quejas = await acabar(pagina, una, () => app.kiv3.filas(una.contar, [corregido]).length, enCurso, {
    alLeer(dicho) {
      avisado ||= dicho.includes('será otro registro');
    },
  });
  return hay() && !avisado ? [...quejas, 'queda también como estaba'] : quejas;
}

/**
 * `ESCRITURA=cobro` tries all that may become of collections, `ESCRITURA="cobro, nunca"` one of it, and `ESCRITURA=nunca`
 * that one of every write.
 */
const elegidas = process.env.ESCRITURA ?? '';

/** Each write with what may become of it: of the fates that ask nothing of the form, one is enough. */
const porProbar = Object.entries({ ...escrituras, ...envios }).flatMap((una, n) => {
  const [nombre] = una;
  const otras = Object.keys(deQuienEnvia);
  const conFormulario = nombre in escrituras && una[1].contar.includes('?') ? Object.keys(deFormularios) : [];
  const suyas = nombre in envios || n < otras.length ? otras.filter((_, m) => m === n % otras.length) : [];
  const suertes = [...Object.keys(deCadaUno), ...conFormulario, ...(elegidas ? otras : suyas)].filter(
    (suerte) => [suerte, `${nombre}, ${suerte}`].some((una) => una.startsWith(elegidas)),
  );
  return suertes.length ? [{ una, suertes }] : [];
});

/** Opens a page on the same device, in place of one that may be on its way elsewhere. */
async function abrirOtra(contexto: BrowserContext, lugar: string): Promise<Page> {
  const anteriores = contexto.pages();
  const pagina = await contexto.newPage();
  for (const una of anteriores) {
    await enDisco(una).catch(() => {});
    await cerrar(una);
  }
  await pagina.goto(lugar);
  return pagina;
}

test('whatever becomes of a request, a careful user ends with one record, and reads nothing false', async () => {
  const fallos: string[] = [];
  // A second try goes through all of them, too.
  const quedan = [...porProbar];
  const seguir = async (app: App) => {
    for (let otra = quedan.shift(); otra; otra = quedan.shift()) {
      const { una, suertes } = otra;
      const [nombre, { pagina: direccion, deshacer }] = una;
      let pagina = await app.abrir(direccion, { usuario: 'demo' });
      const lugar = pagina.url();
      const contexto = pagina.context();
      contexto.setDefaultTimeout(20_000);
      await contexto.clock.install();
      const enCurso = contarPeticiones(contexto);
      for (const [n, suerte] of suertes.entries()) {
        const intentar = async () => {
          if (n) pagina = await abrirOtra(contexto, lugar);
          return probar(app, pagina, enCurso, una, suerte).catch(async (error) => [
            String(error).split('\n').slice(0, 4).join(' '),
            // What its user has before him.
            ...(await Promise.all(contexto.pages().map((una) => una.locator('body').innerText()))),
          ]);
        };
        const quejas = await enPlazo(`${nombre}, ${suerte}`, intentar());
        fallos.push(...quejas.map((queja) => `${nombre}, ${suerte}: ${queja}`));
        app.kiv3.averias.length = 0;
        if (deshacer) app.kiv3.ejecutar(deshacer);
      }
      await cerrar(contexto);
    }
  };
  await Promise.all(apps.map((app) => seguir(app).catch((error) => fallos.push(error.message))));
  expect(fallos.join('\n')).toBe('');
}, 1_800_000);
