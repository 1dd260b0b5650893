import './estatuskiv.css';
import { html } from 'lit-html';
import { graficoPartes } from '../shell/charts/graficos.ts';
import { type Estatus, estatusServidor, versionServidor } from '../shell/estatus.ts';
import { pantalla } from '../shell/pantalla.ts';
import { crearVista } from '../shell/vista.ts';
import { type Servidor, vistaEstatus } from './estatuskiv.vistas.ts';

const vista = crearVista<Servidor>('estatuskiv', ({ estado }) => vistaEstatus(estado));

pantalla(html``, async () => {
  const una = vista.abrir({});
  versionServidor().then((version) => una.poner({ version }));
  const estatus = await una.esperar(estatusServidor());
  if (!estatus) return;
  una.poner({ estatus });
  graficar(estatus);
});

function graficar(e: Estatus): void {
  const pastel = (id: string, partes: Record<string, string>) => graficoPartes(id, partes, ' GB');
  pastel('grafico_disco', { Libre: e.discoLibre, Ocupado: e.discoOcupado });
  if (e.disco2Libre) pastel('grafico_disco2', { Libre: e.disco2Libre, Ocupado: e.disco2Ocupado });
  pastel('grafico_base', { 'Base de datos': e.baseDatos, Indices: e.indices, Journal: e.journal });
}
