import { html, nothing } from 'lit-html';
import type { OrigenFoto } from '../../../src/platform/camara.ts';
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
  const { nombre, tomar, alt } = fuentes[camara.origen];
  const foto = fotoDePrueba(camara.origen === 'escaner');
  return html`
    <div class="camara" role="dialog" aria-label=${nombre}>
      <img src="data:image/jpeg;base64,${foto}" alt=${alt} />
      <button @click=${() => camara.entregar(foto)}>${tomar}</button>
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

const fuentes: Record<OrigenFoto, { nombre: string; tomar: string; alt: string }> = {
  camara: { nombre: 'Cámara', tomar: 'Tomar la foto', alt: 'Un recibo sobre una mesa' },
  galeria: { nombre: 'Galería', tomar: 'Usar esta foto', alt: 'Un recibo sobre una mesa' },
  escaner: {
    nombre: 'Escáner de documentos',
    tomar: 'Usar esta hoja',
    alt: 'Un recibo, recortado y derecho',
  },
};

async function enBase64(archivo: Blob): Promise<string> {
  const lector = new FileReader();
  await new Promise((listo) => {
    lector.onload = listo;
    lector.readAsDataURL(archivo);
  });
  return String(lector.result).replace(/^.*,/, '');
}

const fotos = new Map<boolean, string>();

/**
 * A receipt on a table: something with edges and text, so that a turned or cut picture is noticed. The scanner leaves
 * only the paper.
 */
function fotoDePrueba(soloPapel: boolean): string {
  const hecha = fotos.get(soloPapel);
  if (hecha) return hecha;
  const lienzo = document.createElement('canvas');
  [lienzo.width, lienzo.height] = soloPapel ? [540, 880] : [900, 1200];
  const dibujo = lienzo.getContext('2d') as CanvasRenderingContext2D;
  if (soloPapel) dibujo.translate(270, 440);
  else ponerEnMesa(dibujo);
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
  const foto = lienzo.toDataURL('image/jpeg', 0.8).replace(/^.*,/, '');
  fotos.set(soloPapel, foto);
  return foto;
}

function ponerEnMesa(dibujo: CanvasRenderingContext2D): void {
  const mesa = dibujo.createLinearGradient(0, 0, 900, 1200);
  mesa.addColorStop(0, '#b98a5e');
  mesa.addColorStop(1, '#8a5f3a');
  dibujo.fillStyle = mesa;
  dibujo.fillRect(0, 0, 900, 1200);
  dibujo.translate(450, 600);
  dibujo.rotate(-0.05);
  dibujo.shadowColor = '#0006';
  dibujo.shadowBlur = 40;
}
