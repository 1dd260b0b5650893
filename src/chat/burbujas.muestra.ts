import './mensajes.css';
import { html, render } from 'lit-html';
import { enlazar, type Globo } from './mensajes.reglas.ts';
import { burbuja, separador } from './mensajes.vistas.ts';

/** How messages look where more than two people may talk: each stands under the name of who sent it. */
const otro = 'Ana Torres';
const a = (hora: number, minuto: number) => new Date(2024, 2, 4, hora, minuto).getTime();

const mensajes: Globo[] = [
  { propio: false, texto: 'Buenos días', momento: a(9, 5) },
  { propio: false, texto: '¿Sale hoy el pedido?', momento: a(9, 7) },
  { propio: true, texto: 'Sí, a las once', momento: a(9, 12) },
  { propio: false, texto: 'Gracias', momento: a(9, 13) },
];

/** What one person says within a minute is one message. */
function agregar(globo: Globo): void {
  const ultimo = mensajes.at(-1);
  const minuto = ({ momento }: Globo) => Math.floor(momento / 60_000);
  if (ultimo && ultimo.propio === globo.propio && minuto(ultimo) === minuto(globo))
    ultimo.texto += `\n${globo.texto}`;
  else mensajes.push(globo);
}

function enviar(envio: SubmitEvent): void {
  envio.preventDefault();
  const formulario = envio.target as HTMLFormElement;
  const datos = new FormData(formulario);
  const texto = String(datos.get('texto')).trim();
  if (!texto) return;
  agregar({ propio: datos.get('quien') === 'yo', texto, momento: Date.now() });
  formulario.querySelector<HTMLInputElement>('[name=texto]')?.select();
  dibujar();
}

const mensaje = (globo: Globo, n: number) => {
  const anterior = mensajes[n - 1];
  const { dia, apegado } = enlazar(globo, anterior);
  const cambia = !globo.propio && anterior?.propio !== false;
  return html`${separador(dia)} ${cambia ? html`<p class="suave">${otro}</p>` : ''} ${burbuja(globo, apegado)}`;
};

function dibujar(): void {
  render(
    html`<div id="mensajes_hilo" class="contenido"><div>${mensajes.map(mensaje)}</div></div>
      <form class="redactar" @submit=${enviar}>
        <label><input type="radio" name="quien" value="otro" checked />${otro}</label>
        <label><input type="radio" name="quien" value="yo" />Yo</label>
        <input name="texto" aria-label="Mensaje" />
        <button>Enviar</button>
      </form>`,
    document.body,
  );
}

dibujar();
