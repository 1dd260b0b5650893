import { html } from 'lit-html';
import { escribir, fragmento } from '../fragmento.ts';
import { modmapa } from './modmapa.ts';

const { geo_cords, geo_dir, pruebas } = modmapa.fn;

const buscar = (lat: number, long: number) =>
  geo_cords(lat, long, Date.UTC(2024, 4, 17, 16), () =>
    escribir('pd_geo', modmapa.dir?.address_components[0]?.long_name ?? ''),
  );

document.body.append(
  fragmento(html`
    <main id="documento" class="contenido">
      <button @click=${() => geo_dir("'México,León,Calle Mina #5 & 7'", 'Cliente', 'markers')}>Dirección</button>
      <button @click=${() => geo_dir('Atlántida', 'Perdida')}>Desconocida</button>
      <button @click=${() => buscar(20.6767, -103.3475)}>Guadalajara</button>
      <button @click=${() => buscar(21.1221, -101.6803)}>León</button>
      <button @click=${() => buscar(0, 0)}>Océano</button>
      <button id="pd_geo" @click=${() => pruebas('pd_geo')}>Sin Geolocalización</button>
    </main>
  `),
);
