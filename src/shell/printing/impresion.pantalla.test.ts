import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { rolloNuevo } from '../../../stand-ins/impresora.ts';
import { iniciarRelevo, type Relevo } from '../../../stand-ins/relay/servidor.ts';
import { usarApp } from '../../../tests/app.ts';
import { leerEtiqueta } from '../../../tests/etiquetas.ts';
import { crc16 } from '../files/logozpl.ts';

const app = usarApp();
let relevo: Relevo;
let pagina: Page;

const linea = '192.168.1.50';
const movil = 'AC:3F:A4:52:10:9C';
/** The "+" of the picture's data is written "*", and the name has its "ñ" as labels have it. */
const imagen = 'eJxjODEhQuHFhgoHjgszEjQ+7GjwELixIMPgx4GOAIkHKwosGAjIAwDlbR8B';
const etiqueta = [
  '^XA^PW799^LL1199',
  `^FO40,40^GFA,64,64,8,:Z64:${imagen.replace('+', '*')}:${crc16(imagen)}`,
  '^FT300,117^A0R,51,50^FH^FDCaba%F1a & Ltda. #1 100%^FS',
  '^BY2,3,96^FT380,344^BCR,,N,N^FD>;>8019123456700089632020040002100048123>605^FS^XZ',
].join('');

const aviso = async () => {
  const texto = (await pagina.locator('dialog[open]').innerText()).trim();
  await pagina.keyboard.press('Enter');
  return texto.replace(/\s*\bO[Kk]$/, '');
};
const cerca = (cambios: object) =>
  pagina.evaluate((cambios) => {
    const { bluetooth } = window.aparato.estado;
    for (const uno of bluetooth.cercanos) Object.assign(uno, cambios);
  }, cambios);
const hojas = () => pagina.evaluate(() => window.aparato.estado.bluetooth.hojas);

beforeAll(async () => {
  relevo = await iniciarRelevo();
});
afterAll(() => relevo.cerrar());

async function abrir(plataforma: 'Android' | 'iOS' = 'Android') {
  relevo.averias.length = 0;
  pagina = await app.abrir('impresion.muestra', { aparato: { plataforma } });
  await pagina.evaluate(
    (direccion) => localStorage.setItem('servidor_impresion', direccion),
    relevo.direccion,
  );
}

/** Why the label isn't printed; nothing when it is. */
const imprimir = (printer = linea, tipo: 'network' | 'bluetooth' = 'network') =>
  pagina.evaluate(
    ([etiqueta, printer, tipo]) => window.transporte.imprimirEtiqueta({ tipo, printer }, etiqueta, '0305'),
    [etiqueta, printer, tipo] as const,
  );

test('a label comes out of a network printer as it was composed, and its code can be read', async () => {
  await abrir();
  expect(await imprimir()).toBeUndefined();
  const zpl = etiqueta.replace('%F1', 'ñ').replace('*', '+');
  expect(relevo.etiquetas).toEqual([{ impresora: 'Línea de empaque', caja: '0305', zpl }]);
  expect(await leerEtiqueta(zpl)).toEqual(['(01)91234567000896(3202)004000(21)0004812305']);
});

test('an address that was pasted with a blank is the same printer', async () => {
  await abrir();
  const direcciones = await pagina.evaluate(async () => {
    const { agregarDeRed, impresoras } = window.transporte;
    await impresoras();
    await agregarDeRed(' 192.168.1.50 ');
    return (await impresoras()).map(({ printer }) => printer);
  });
  expect(direcciones).toEqual([linea]);
});

test('a label that did not come out never counts as printed, and its reason is known', async () => {
  await abrir();
  const servicio = 'PrinterZebra/printerZebra.php';
  const sinConexion = '¡Error de conexión a la impresora';
  const mala = '¡Error de configuración de IP Impresora!';
  for (const [averia, motivo, dudosa] of [
    [{ respuesta: { resp: 'Sin papel' } }, mala, false],
    // It may be out: these say nothing of it, or nothing that can be read.
    [{ respuesta: '<html>OK</html>' }, mala, true],
    [{ respuesta: 'null' }, mala, true],
    [{ respuesta: '<b>Notice</b>: Undefined index {"resp":"OK"}' }, mala, true],
    [{ falla: 'error 500' }, `${sinConexion} (500)!`, true],
    [{ falla: '404' }, `${sinConexion} (404)!`, false],
    [{ falla: 'corte' }, `${sinConexion} (0)!`, true],
  ] as const) {
    relevo.averias.splice(0, 1, { en: servicio, ...averia });
    expect(await imprimir()).toEqual({ motivo, dudosa });
  }
  relevo.averias.length = 0;
  expect(await imprimir('10.0.0.9')).toEqual({ motivo: mala, dudosa: false });
  await pagina.evaluate(() => localStorage.removeItem('servidor_impresion'));
  expect((await imprimir())?.motivo).toContain('Falta la dirección');
});

test('of a batch the printed boxes are known, also those after one that failed', async () => {
  await abrir();
  const enviar = () =>
    pagina.evaluate((linea) => {
      const lote = [7, 8, 9].map((vNumcaja) => ({ vNumcaja, label: btoa(`^XA^FDñ${vNumcaja}^FS^XZ`) }));
      return window.transporte.send_printer_php(lote, linea);
    }, linea);
  const [impresora] = relevo.impresoras;
  relevo.etiquetas.length = 0;
  Object.assign(impresora ?? {}, { papel: 1 });
  expect(await enviar()).toEqual({
    impresas: ['7'],
    motivo: 'La impresora Línea de empaque no tiene papel',
  });
  expect(relevo.etiquetas.map(({ zpl }) => zpl)).toEqual(['^XA^FDñ7^FS^XZ']);

  Object.assign(impresora ?? {}, { papel: rolloNuevo });
  expect(await enviar()).toEqual({ impresas: ['7', '8', '9'] });

  const en = 'PrinterZebra/printerZebra_Masiv.php';
  const atascada = { resp: 'Etiqueta atascada', caja: 8 };
  for (const [averia, impresas, motivo] of [
    [
      { respuesta: [{ resp: 'OK', caja: 7 }, atascada, null, { resp: 'OK', caja: 9 }] },
      ['7', '9'],
      'Etiqueta atascada',
    ],
    [{ respuesta: 'OK' }, undefined, expect.stringContaining('no pudo responder')],
    [{ falla: '404' }, [], 'El servidor de impresión no imprime etiquetas por lotes.'],
    [{ falla: 'corte' }, undefined, 'No hay conexión con el servidor.'],
  ] as const) {
    relevo.averias.splice(0, 1, { en, ...averia });
    expect(await enviar()).toEqual({ impresas, motivo });
  }
});

test('a printer without a cable is tried twice, and holds nobody up for ever', async () => {
  await abrir();
  const sinCable = () => imprimir(movil, 'bluetooth');
  await cerca({ papel: 0, demora: 300 });
  const impresa = sinCable();
  await pagina.waitForTimeout(400);
  await cerca({ papel: 5 });
  expect(await impresa).toBeUndefined();
  expect(await hojas()).toEqual([{ impresora: 'Etiquetas móvil', zpl: etiqueta.replace('*', '+') }]);

  await cerca({ encendida: false });
  expect(await sinCable()).toEqual({ motivo: 'No se pudo conectar con el dispositivo!' });

  await pagina.clock.install();
  await cerca({ encendida: true, demora: 3_600_000 });
  const muda = sinCable();
  await pagina.locator('#modmenuespera').waitFor();
  await pagina.clock.runFor(31_000);
  expect(await muda).toEqual({ motivo: '¡La impresora no respondió!', dudosa: true });
});

const recibo = (variante: 'after sending' | 'stored', impresora: string) =>
  pagina.evaluate(
    async ([variante, impresora]) => {
      localStorage.setItem('impresora', impresora);
      const piezas = [{ texto: '\nRECIBO No. 12\n' }, { texto: 'Señor Ñandú “€”', alineacion: 1 as const }];
      await window.transporte.receipt_bt_print(piezas, 'iVBORw0KGgo=', variante);
    },
    [variante, impresora] as const,
  );

test('a receipt is printed in the order of its pieces, and only a print after sending tells its end', async () => {
  await abrir();
  await recibo('stored', 'Recibos 58 mm');
  const trozos = [
    { imagen: 'iVBORw0KGgo=', alineacion: 1 },
    { texto: '\nRECIBO No. 12\n', tamano: 0, alineacion: 0 },
    { texto: 'Señor Ñandú “€”', tamano: 0, alineacion: 1 },
  ];
  expect(await hojas()).toEqual([{ impresora: 'Recibos 58 mm', trozos }]);
  expect(await pagina.getByRole('dialog').count()).toBe(0);
  await recibo('after sending', 'Recibos 58 mm');
  expect(await aviso()).toBe('Impresión finalizada con éxito');
  await recibo('stored', 'Otra');
  expect(await aviso()).toBe('¡Error de conexión a Impresora!');
});

test('a printer that never answers does not hold its user for ever', async () => {
  await abrir();
  await pagina.clock.install();
  await cerca({ demora: 3_600_000 });
  const impreso = recibo('stored', 'Recibos 58 mm');
  await pagina.locator('#modmenuespera').waitFor();
  await pagina.clock.runFor(31_000);
  await impreso;
  expect(await aviso()).toBe('¡Error de conexión a Impresora!');
});

test('on iOS a receipt goes to the address of the printer, and who has chosen none hears where to', async () => {
  await abrir('iOS');
  await recibo('stored', '66:12:AB:04:7E:31');
  const trozos = ['\nRECIBO No. 12\n', 'Señor Ñandú “€”'].map((texto) => ({
    texto,
    tamano: 0,
    alineacion: 0,
  }));
  expect(await hojas()).toEqual([{ impresora: 'Recibos 58 mm', trozos }]);
  await recibo('after sending', '');
  expect(await aviso()).toMatch(/"Ajustes".*\s.*"Cobros confirmados"/);
  await pagina.evaluate(() => Object.assign(window.aparato.estado.bluetooth, { encendido: false }));
  await recibo('stored', '66:12:AB:04:7E:31');
  expect(await aviso()).toBe('Verifique la conectividad del dispositivo bluetooth');
});
