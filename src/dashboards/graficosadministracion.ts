import './graficosadministracion.css';
import { html, nothing } from 'lit-html';
import { FileDown } from 'lucide';
import { graficoPartes } from '../shell/charts/graficos.ts';
import { type Estatus, estatusServidor } from '../shell/estatus.ts';
import { conver_PDF, create_folders } from '../shell/files/exportar.ts';
import { icono } from '../shell/iconos.ts';
import { cuantosUsuarios, usuariosConectados } from '../shell/list/moduser.datos.ts';
import { pantalla } from '../shell/pantalla.ts';
import { noCargado } from '../shell/record/detalle.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';

const carpeta = 'GraficosAdminSistemas';

interface Usuarios {
  todos: number;
  conectados: number;
}

interface Servidor {
  leido: boolean;
  estatus?: Estatus | undefined;
  usuarios?: Usuarios | undefined;
}

const vista = crearVista<Servidor>('graficosadministracion', (una) => {
  const { leido, estatus, usuarios } = una.estado;
  const grafico = (id: string, titulo: string | undefined) => html`
    <section class="tarjeta">
      <header ?hidden=${titulo === undefined}>
        <h2>${titulo}</h2>
        <button class="simple" aria-label="Exportar ${titulo}" @click=${() => generar(titulo ?? '', id)}>
          ${icono(FileDown)}
        </button>
      </header>
      <div id=${id} class="parte-servidor" ?hidden=${titulo === undefined}></div>
      ${titulo === undefined ? noCargado(leido, () => cargar(una)) : nothing}
    </section>
  `;
  return html`
    <section id="graficosadministracion" class="vista" hidden>
      ${cabecera('Gráficos del servidor')}
      <main class="contenido">
        <div class="partes-servidor">
          ${grafico('disco_so', estatus && `Disco Duro S.O  (${estatus.disco} GB)`)}
          ${estatus?.disco2Libre === '' ? nothing : grafico('disco_bd', estatus && `Disco Duro B.D   (${estatus.disco2} GB)`)}
          ${grafico('usuarios', usuarios && `Usuarios (${usuarios.todos})`)}
        </div>
      </main>
    </section>
  `;
});

/** Writes a chart under its heading, and opens it. */
const generar = (titulo: string, id: string) => conver_PDF(id, carpeta, titulo, 'chart');

async function cargarDiscos(una: Abierta<Servidor>): Promise<void> {
  const estatus = await estatusServidor();
  una.poner({ estatus });
  if (!estatus) return;
  const { discoLibre, discoOcupado, disco2Libre, disco2Ocupado } = estatus;
  graficoPartes('disco_so', { Libre: discoLibre, Ocupado: discoOcupado }, ' GB');
  if (disco2Libre) graficoPartes('disco_bd', { Libre: disco2Libre, Ocupado: disco2Ocupado }, ' GB');
}

async function cargarUsuarios(una: Abierta<Servidor>): Promise<void> {
  const todos = await cuantosUsuarios();
  const conectados = todos === undefined ? undefined : (await usuariosConectados())?.length;
  if (todos === undefined || conectados === undefined) return una.poner({ usuarios: undefined });
  una.poner({ usuarios: { todos, conectados } });
  graficoPartes('usuarios', {
    Conectados: String(conectados),
    // One who works in two places is connected twice.
    Desconectados: String(Math.max(0, todos - conectados)),
  });
}

async function cargar(una: Abierta<Servidor>): Promise<void> {
  una.poner({ leido: false });
  await una.esperar(Promise.all([cargarDiscos(una), cargarUsuarios(una)]));
  una.poner({ leido: true });
}

pantalla(html``, () => {
  create_folders(carpeta);
  cargar(vista.abrir({ leido: false }));
});
