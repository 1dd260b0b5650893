import './tarjetas.css';
import { html } from 'lit-html';
import { CircleCheckBig } from 'lucide';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { modmensajes } from '../shell/dialogs/modmensajes.ts';
import type { Fin } from '../shell/escritura.reglas.ts';
import { conAviso, decir } from '../shell/escritura.ts';
import { icono } from '../shell/iconos.ts';
import { enListado, Listado } from '../shell/list/listado.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { cifra, divisas } from '../shell/numeros.ts';
import { pantalla } from '../shell/pantalla.ts';
import { seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabe, dato, valorVisible } from '../shell/vistas.ts';
import { anotarAprobacion, aprobarPago, type Pago, pagosPendientes, releerPago } from './aprobacion.datos.ts';

const tarjeta = ({ codigo, cheque, fecha, beneficiario, valor, cuenta }: Pago) => html`
  <div class="ficha"><dl class="renglones">
    ${renglon('Movimiento', cifra(codigo))} ${renglon('Cheque', cifra(cheque))}
    ${renglon('Fecha', valorVisible(fecha))} ${renglon('Beneficiario', valorVisible(beneficiario))}
    ${renglon('Monto', html`<span class="cantidad">${cabe(divisas(valor))}</span>`)}
    ${renglon('Cuenta', valorVisible(cuenta))}
  </dl></div>
`;

const listado = new Listado<Pago>({
  ids: {
    vista: 'pagos',
    buscador: 'filtro_pagos',
    cuenta: 'numbusca',
    lista: 'g_pagos',
    indices: 'pagos_indices',
  },
  titulo: 'Aprobación de Pagos',
  marcador: 'Filtrar pagos...',
  aspectos: [enListado(tarjeta)],
  coincide: ({ cheque, codigo, fecha, beneficiario, cuenta }, texto) =>
    [cifra(cheque), cifra(codigo), fecha, beneficiario, cuenta].some((valor) =>
      valor.toUpperCase().includes(texto.toUpperCase()),
    ),
  acciones: { actualizar: aprobacionpagos },
  alTocar: ({ datos }) => detalle.abrir({ ...datos }),
});

function aprobacionpagos(): Promise<Pago[] | undefined> {
  return listado.cargar(pagosPendientes);
}

const detalle = crearVista<Pago>('detalles', (uno) => {
  const { codigo, cheque, fecha, beneficiario, valor, cuenta, memo } = uno.estado;
  return vistaDetalle({
    id: 'detalles',
    idTitulo: 'til_movi',
    titulo: cifra(codigo),
    volver: () => detalle.cerrar(),
    ids: { contenido: 'detalles_contenido', pagina: 'detalles_pagina', boton: '' },
    pestanas: [
      [
        'Información',
        html`
          ${seccion(
            'Información',
            html`${dato('Cheque', cifra(cheque))} ${dato('Fecha', fecha)} ${dato('Beneficiario', beneficiario)}
            ${dato('Monto', html`<strong class="monto">${cabe(divisas(valor))}</strong>`)} ${dato('Cuenta', cuenta)}
            ${dato('Movimiento', cifra(codigo))} ${dato('Memo', memo)}`,
          )}
          <h2 class="titulo-seccion">Operaciones</h2>
          <div class="botones operaciones">
            <button @click=${() => aprobar(uno)}>${icono(CircleCheckBig)}Aprobar pago</button>
          </div>
        `,
      ],
    ],
  });
});

/** Whether a payment is still what its user sees. Otherwise he reads it as it is now, before he approves anything. */
async function sigueIgual(uno: Abierta<Pago>): Promise<boolean> {
  const filas = await uno.esperar(releerPago(uno.estado.codigo));
  // One that doesn't wait any more may be approved already: the approval itself finds out.
  const cambios = Object.entries(filas?.[0] ?? {}).filter(
    ([nombre, valor]) => !Object.is(valor, uno.estado[nombre as keyof Pago]),
  );
  if (!cambios.length) return filas !== undefined;
  uno.poner(Object.fromEntries(cambios));
  await alerta('Este pago cambió en el KIV3. Revisa cómo está ahora antes de aprobarlo.');
  aprobacionpagos();
  return false;
}

const decirAprobado = (codigo: number): void =>
  modmensajes.fn.mensaje(`Pago ${cifra(codigo)} aprobado`, 'var(--bien)', 6000);

async function aprobar(uno: Abierta<Pago>): Promise<void> {
  if (!(await confirmar('¿Está seguro de aprobar el pago?')) || !uno.visible()) return;
  if (!(await sigueIgual(uno))) return;
  const { codigo } = uno.estado;
  let fin: Fin | undefined;
  const hecho = await uno.guardar(async () => {
    fin = await conAviso(() => aprobarPago(codigo));
    if (fin.fin === 'guardado') await anotarAprobacion(codigo);
    return fin.fin === 'guardado';
  });
  if (!fin) return;
  if (hecho) detalle.cerrar();
  // The list may not come now, and what is approved waits for nobody any more.
  if (fin.fin === 'guardado') {
    listado.poner((listado.filas ?? []).filter((otro) => otro.codigo !== codigo));
    decirAprobado(codigo);
  }
  if (fin.fin === 'rechazado' && fin.motivo) await alerta('Error al aprobar el pago');
  else await decir(fin);
  // Whoever was refused sees in the list what has become of the payment.
  const pendientes = await aprobacionpagos();
  if (fin.fin === 'dudoso' && pendientes && !pendientes.some((otro) => otro.codigo === codigo))
    await anotarSiAprobado(uno);
}

/** A payment that left the list after an approval without an answer: the server may tell by now whose it was. */
async function anotarSiAprobado(uno: Abierta<Pago>): Promise<void> {
  const { codigo } = uno.estado;
  if ((await aprobarPago(codigo)).fin !== 'guardado') return;
  if (uno.visible()) detalle.cerrar();
  decirAprobado(codigo);
  await anotarAprobacion(codigo);
}

pantalla(html`${listado.vista}`, aprobacionpagos);
