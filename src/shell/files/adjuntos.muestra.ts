import { html } from 'lit-html';
import { parametro } from '../pagina.ts';
import { sentenciaKiv } from '../peticiones.ts';
import { sentencia } from '../sentencia.ts';
import { sesion } from '../sesion.ts';
import { crearVista } from '../vista.ts';
import { type Adjunto, adjuntarArchivo, adjuntarImagen } from './adjuntos.ts';
import { zonaAdjunto } from './adjuntos.vistas.ts';
import { subirArchivo } from './subida.ts';

/** A form that posts what was attached. The server only has to answer. */
const vista = crearVista<{ adjunto?: Adjunto; fin: string }>('adjuntar', (una) => {
  const { adjunto, fin } = una.estado;
  const poner = (nuevo?: Adjunto) => nuevo && una.poner({ adjunto: nuevo, fin: '' });
  return html`<section id="adjuntar" class="vista" hidden>
    <div class="contenido" style="padding: 16px">
      ${zonaAdjunto(adjunto, {
        elegirArchivo: async () =>
          poner(await adjuntarArchivo(({ size }) => (size > 2_000_000 ? 'Muy grande' : undefined))),
        tomarImagen: async () => poner(await adjuntarImagen({ maximo: Number(parametro('maximo')) })),
        quitar: () => una.poner({ adjunto: undefined }),
      })}
      <p>${adjunto && `${adjunto.contenido.size} ${adjunto.contenido.type}`}</p>
      <button @click=${() => una.guardar(enviar)}>Enviar</button>
      <output>${fin}</output>
    </div>
  </section>`;
});

async function enviar(): Promise<boolean> {
  const una = vista.actual();
  if (!una?.estado.adjunto) return false;
  const { nombre, contenido } = una.estado.adjunto;
  const formulario = new FormData();
  formulario.append('vSesion', sesion.leer('sesion_kiv'));
  formulario.append('vSQL', "SELECT CORP FROM SIST_Parametros_1 WHERE CORP = '01' INTO :atGen1");
  formulario.append('archivo', contenido, nombre);
  const lugar = sentenciaKiv(sentencia``).replace(/\?.*/, '');
  const hecho = await subirArchivo({ nombre, contenido, lugar, formulario });
  una.poner({ fin: hecho ? 'Guardado' : 'Sin guardar' });
  return hecho;
}

vista.abrir({ fin: '' });
