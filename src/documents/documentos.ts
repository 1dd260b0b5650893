import { html } from 'lit-html';
import { GAD_Lista } from '../shell/files/documentos.datos.ts';
import { ordenarPorNombre } from '../shell/list/listado.ts';
import { modoPagina } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { sesion } from '../shell/sesion.ts';
import { esMioVisible, repositorios } from './listado.reglas.ts';
import { empezar, listadoDocumentos } from './listado.ts';

const propios = modoPagina === 'MIS_ARCHIVOS';
const categoria = propios ? 'USUARIOS' : 'NO_RELACION';

async function cargar(filtro: { vRegRel?: string; vDocNom?: string } = {}) {
  const documentos = await GAD_Lista(categoria, { ...filtro, vOpc1: 'mini' });
  const mios = documentos?.filter((uno) => esMioVisible(uno, sesion.leer('id_kiv')));
  return mios && ordenarPorNombre(mios, ({ nombre }) => nombre);
}

/** The list of the user's own documents, or of those that belong to no record. */
const mod_scanD = listadoDocumentos({
  titulo: repositorios[categoria],
  categoria,
  listar: () => cargar(),
  buscar: (texto) => cargar({ vRegRel: propios ? 'usuarios' : 'NO_RELACION', vDocNom: texto }),
  conVisible: true,
});

pantalla(html`${mod_scanD.vista}`, () => {
  modulos_reg_navegacion(propios ? 'ver_archvs' : 'ver_arch_no_rel');
  monit_navegacion('');
  empezar(mod_scanD);
});
