import { html, nothing } from 'lit-html';
import { aparato } from './marco.ts';
import { codigo, muestras } from './muestras.ts';

/** What the device shows while the app waits for its camera. */
export function vistaCamara() {
  const { camara } = aparato;
  if (!camara) return nothing;
  const cancelar = html`<button class="suave" @click=${() => camara.entregar(undefined)}>Cancelar</button>`;
  if (camara.pide === 'codigo')
    return html`
      <div class="camara" role="dialog" aria-label="Cámara">
        <p>Pon un código frente a la cámara</p>
        ${[codigo, ...Object.values(muestras).filter((uno) => uno !== codigo)].map(
          (uno) => html`<button @click=${() => camara.entregar(uno)}>${uno}</button>`,
        )}
        ${cancelar}
      </div>
    `;
  return html`
    <div class="camara" role="dialog" aria-label=${camara.origen === 'camara' ? 'Cámara' : 'Galería'}>
      <img src="data:image/jpeg;base64,${fotoDePrueba()}" alt="Un recibo sobre una mesa" />
      <button @click=${() => camara.entregar(fotoDePrueba())}>
        ${camara.origen === 'camara' ? 'Tomar la foto' : 'Usar esta foto'}
      </button>
      <label class="boton suave">
        Elegir otra imagen
        <input type="file" accept="image/*" hidden @change=${async ({ target }: Event) => {
          const [archivo] = (target as HTMLInputElement).files ?? [];
          if (archivo) camara.entregar(await enBase64(archivo));
        }} />
      </label>
      ${cancelar}
    </div>
  `;
}

async function enBase64(archivo: Blob): Promise<string> {
  const lector = new FileReader();
  await new Promise((listo) => {
    lector.onload = listo;
    lector.readAsDataURL(archivo);
  });
  return String(lector.result).replace(/^.*,/, '');
}

let foto: string | undefined;

/** A receipt on a table: something with edges and text, so that a turned or cut picture is noticed. */
function fotoDePrueba(): string {
  if (foto) return foto;
  const lienzo = document.createElement('canvas');
  [lienzo.width, lienzo.height] = [900, 1200];
  const dibujo = lienzo.getContext('2d') as CanvasRenderingContext2D;
  const mesa = dibujo.createLinearGradient(0, 0, 900, 1200);
  mesa.addColorStop(0, '#b98a5e');
  mesa.addColorStop(1, '#8a5f3a');
  dibujo.fillStyle = mesa;
  dibujo.fillRect(0, 0, 900, 1200);
  dibujo.translate(450, 600);
  dibujo.rotate(-0.05);
  dibujo.shadowColor = '#0006';
  dibujo.shadowBlur = 40;
  dibujo.fillStyle = '#fdfcf7';
  dibujo.fillRect(-270, -440, 540, 880);
  dibujo.shadowColor = 'transparent';
  dibujo.fillStyle = '#2b2b2b';
  const lineas = [
    'COMERCIAL LA ESQUINA',
    'Factura 001-002-4711',
    '',
    'Almuerzo        8.50',
    'Taxi            4.25',
  ];
  dibujo.font = '600 34px monospace';
  [...lineas, '', 'TOTAL          12.75'].forEach((linea, n) => {
    dibujo.fillText(linea, -220, -350 + n * 80);
  });
  foto = lienzo.toDataURL('image/jpeg', 0.8).replace(/^.*,/, '');
  return foto;
}
