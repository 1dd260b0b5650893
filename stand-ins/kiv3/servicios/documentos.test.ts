/*
 * Uploads documents to a running server over HTTP and checks what comes back. The session is put
 * straight into the server's map, so pedir can name it without a login.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { iniciarKiv3, type Kiv3 } from '../servidor.ts';

let kiv3: Kiv3;
beforeAll(async () => {
  kiv3 = await iniciarKiv3();
  kiv3.sesiones.set('mia', { usuario: 1, empresa: '01', sucursal: '001' });
});
afterAll(() => kiv3.cerrar());

const pedir = (servicio: string, valores: Record<string, string>) =>
  fetch(`${kiv3.direccion}/kivmovil/${servicio}?${new URLSearchParams({ vSesion: 'mia', ...valores })}`);

test('an uploaded document comes back byte for byte, under its name and with its flags', async () => {
  // Holds each byte value once, so any step that treated the file as text would change it.
  const bytes = Buffer.from(Array.from({ length: 256 }, (_, n) => n));
  const nombre = 'Ñandú & 50% + más #1.bin';
  await pedir('GAD_graba', {
    vDocCat: 'NO_RELACION',
    vRegRel: '1',
    vDocNom: nombre,
    vExt: 'bin',
    vData: `data:application/octet-stream;base64,${bytes.toString('base64')}`,
    vPriv: '1',
    vWeb: '0',
    vCom: 'a & b',
  });
  // NO_RELACION as the record makes GAD_Lista search by name alone, which finds a document filed
  // under record 1.
  const busqueda = { vDocCat: 'NO_RELACION', vRegRel: 'NO_RELACION', vDocNom: 'ñandú' };
  const [documento] = await (await pedir('GAD_Lista', busqueda)).json();
  expect(documento).toMatchObject({
    nomb: nombre,
    tama: 256,
    user: 1,
    priv: true,
    web: false,
    comen: 'a & b',
  });
  const vDocID = String(documento.id);
  const archivo = await pedir(`GAD_get/${encodeURIComponent(nombre)}`, { vDocID, vOpc: 'bin' });
  expect(Buffer.from(await archivo.arrayBuffer())).toEqual(bytes);
  const { data } = await (await pedir('GAD_get', { vDocID, vOpc: 'full' })).json();
  expect(Buffer.from(data, 'base64')).toEqual(bytes);
});

test('a document that lost a part on its way is refused', async () => {
  // The % is outside the base64 alphabet that GAD_graba accepts up to the end of the value.
  const respuesta = await pedir('GAD_graba', { vDocNom: 'a.txt', vData: 'data:text/plain;base64,YWJj%' });
  expect(await respuesta.json()).toEqual([{ ERR: expect.any(String) }]);
});
