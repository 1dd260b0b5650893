import { html } from 'lit-html';
import { GAD_Lista } from '../shell/files/documentos.datos.ts';
import { ordenarPorNombre } from '../shell/list/listado.ts';
import { pantalla } from '../shell/pantalla.ts';
import { sesion } from '../shell/sesion.ts';
import { esAjeno } from './listado.reglas.ts';
import { empezar, listadoDocumentos } from './listado.ts';

const yo = sesion.leer('id_kiv');

/** All of the user's documents that the system doesn't show, in the server's order. */
async function listar() {
  const documentos = await GAD_Lista('USUARIOS', { vOpc1: 'mini' });
  return documentos?.filter((uno) => uno.visible === 'false' && !esAjeno(uno, yo));
}

async function buscar(vDocNom: string) {
  const documentos = await GAD_Lista('Usuarios', { vRegRel: 'usuarios', vDocNom, vOpc1: 'mini' });
  const permitidos = documentos?.filter((uno) => !esAjeno(uno, yo));
  return permitidos && ordenarPorNombre(permitidos, ({ nombre }) => nombre);
}

const modmisarchivos = listadoDocumentos({
  titulo: 'Mis Archivos',
  categoria: 'Usuarios',
  listar,
  buscar,
});

pantalla(html`${modmisarchivos.vista}`, () => empezar(modmisarchivos));
