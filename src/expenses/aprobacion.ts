import './registros.css';
import { html } from 'lit-html';
import { BriefcaseBusiness } from 'lucide';
import { fragmento, porId } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { vistaListado } from '../shell/list/listado.vistas.ts';
import { pantalla } from '../shell/pantalla.ts';

const ids = {
  vista: 'modinv_busqueda',
  buscador: 'modinv_b_var',
  cuenta: 'mod_num',
  lista: 'pedidos_lista',
  indices: 'modinv_indices',
};

const nada = () => {};

pantalla(vistaListado(ids, 'Estatus de Aprobación', 'Buscar ...', { buscar: nada, listar: nada }), () => {
  porId(ids.cuenta)?.replaceChildren('--');
  porId(ids.lista)?.append(
    fragmento(html`<div class="mensaje sin-pendientes">
        ${icono(BriefcaseBusiness)}
        <p>No hay ningún presupuesto - informe pendiente de aprobación</p>
      </div>`),
  );
});
