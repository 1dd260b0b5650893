import type { Hands, Results } from '@mediapipe/hands';
import modelo from '@mediapipe/hands/hand_landmark_lite.tflite?url&no-inline';
import grafo from '@mediapipe/hands/hands.binarypb?url&no-inline';
import guion from '@mediapipe/hands/hands.js?url&no-inline';
import datos from '@mediapipe/hands/hands_solution_packed_assets.data?url&no-inline';
import cargador from '@mediapipe/hands/hands_solution_packed_assets_loader.js?url&no-inline';
import motor from '@mediapipe/hands/hands_solution_simd_wasm_bin.js?url&no-inline';
import programa from '@mediapipe/hands/hands_solution_simd_wasm_bin.wasm?url&no-inline';
import type { Ajustes, Caja, Detector } from './manos.ts';

/** What the detector fetches by these names lies in the app, under others. */
const archivos: Record<string, string> = {
  'hand_landmark_lite.tflite': modelo,
  'hands.binarypb': grafo,
  'hands_solution_packed_assets.data': datos,
  'hands_solution_packed_assets_loader.js': cargador,
  'hands_solution_simd_wasm_bin.js': motor,
  'hands_solution_simd_wasm_bin.wasm': programa,
};

/** It is made to be loaded by a page of its own, not as a module. */
async function cargarClase(): Promise<typeof Hands> {
  const etiqueta = document.createElement('script');
  etiqueta.src = guion;
  await new Promise((listo, fallo) => {
    etiqueta.onload = listo;
    etiqueta.onerror = () => fallo(new Error('The hand detector did not load'));
    document.head.append(etiqueta);
  });
  return (window as unknown as { Hands: typeof Hands }).Hands;
}

/** The box around a hand's joints, which come as parts of the picture's size. */
function cajaDe(puntos: { x: number; y: number }[], ancho: number, alto: number): Caja {
  const [xs, ys] = [puntos.map(({ x }) => x * ancho), puntos.map(({ y }) => y * alto)];
  const [left, top] = [Math.min(...xs), Math.min(...ys)];
  return { left, top, width: Math.max(...xs) - left, height: Math.max(...ys) - top };
}

export async function cargarDetector({ espejo, maximo, certeza }: Ajustes): Promise<Detector> {
  const Clase = await cargarClase();
  const manos = new Clase({ locateFile: (nombre) => archivos[nombre] ?? nombre });
  manos.setOptions({
    selfieMode: espejo,
    maxNumHands: maximo,
    modelComplexity: 0,
    minDetectionConfidence: certeza,
  });
  let resultado: Results | undefined;
  manos.onResults((nuevo) => {
    resultado = nuevo;
  });
  await manos.initialize();
  return {
    async detectar(video) {
      await manos.send({ image: video });
      const halladas = resultado?.multiHandLandmarks ?? [];
      return {
        manos: halladas.map((puntos) => cajaDe(puntos, video.width, video.height)),
        imagen: resultado?.image ?? video,
      };
    },
  };
}
