import { guardarServidores, type Servidor } from '../shell/servidores.ts';

/** What the steps of the login page share; it ends with the page. */
export const estado = {
  servidores: [] as Servidor[],
  /** The page started without a saved server: a server added now becomes the quick one. */
  primer_server: true,
  /** Nothing is cached for this login, so its long loads run. */
  sincronizar: false,
  /** First launch of this version. */
  install_new: false,
};

export const actualizar_servidores = (): boolean => guardarServidores(estado.servidores);

const vistas = [
  'v_inicio',
  'v_servidores',
  'v_servidor_nuevo',
  'v_usuario',
  'v_empresa',
  'v_tutorial',
  'splash',
];

/** Shows one view of the page and hides the others. */
export function verVista(id: string): void {
  document.querySelector('.login')?.classList.remove('escribiendo');
  for (const vista of vistas) {
    const elemento = document.getElementById(vista);
    if (elemento) elemento.hidden = vista !== id;
  }
}
