import { html } from 'lit-html';
import { crearVista } from '../vista.ts';
import { buscarLugar, lugarDocumento } from './lugar_documento.ts';
import { modmapa } from './modmapa.ts';

const { geo_dir } = modmapa.fn;

const documento = crearVista<{ geo: string; lugar?: string }>('documento', (una) => {
  const abrir = (lat: number, long: number) => {
    const otra = documento.abrir({ geo: JSON.stringify({ lat, long, time: Date.UTC(2024, 4, 17, 16) }) });
    buscarLugar(otra.estado.geo, (lugar) => otra.poner({ lugar }));
  };
  return html`
    <main id="documento" class="vista" hidden>
      <button @click=${() => geo_dir("'México,León,Calle Mina #5 & 7'", 'Cliente', 'markers')}>Dirección</button>
      <button @click=${() => geo_dir('Atlántida', 'Perdida')}>Desconocida</button>
      <button @click=${() => abrir(20.6767, -103.3475)}>Guadalajara</button>
      <button @click=${() => abrir(21.1221, -101.6803)}>León</button>
      <button @click=${() => abrir(0, 0)}>Océano</button>
      <p id="pd_geo">${lugarDocumento(una.estado.geo, una.estado.lugar)}</p>
    </main>
  `;
});

documento.abrir({ geo: 'undefined' });
