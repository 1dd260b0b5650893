import { html, render } from 'lit-html';
import { dialogo } from '../shell/dialogs/dialogos.ts';
import { elemento } from '../shell/fragmento.ts';
import { codigoLegible } from '../shell/gs1.ts';
import { preguntaAbierta } from '../shell/lector.ts';
import type { Abierta } from '../shell/vista.ts';
import { avisoVoz } from '../shell/voz.ts';
import type { Negado } from './lecturas.reglas.ts';

/** A document that keeps the codes which were read for it until they can count. */
export interface ConLecturas {
  porContar: readonly string[];
}

/**
 * Has every code belong to the open document from the moment it is read, on disk where the document is, and count it as
 * soon as `lista` says that it can: its products have come, and it isn't on its way to the server.
 */
export function lecturas<E extends ConLecturas>(
  abierta: () => Abierta<E> | undefined,
  lista: (estado: Readonly<E>) => boolean,
  contar: (una: Abierta<E>, codigos: readonly string[]) => void,
) {
  const poner = (una: Abierta<E>, porContar: readonly string[]) => una.poner({ porContar } as Partial<E>);
  function seguir(): void {
    const una = abierta();
    if (!una?.estado.porContar.length || !lista(una.estado) || preguntaAbierta()) return;
    const { porContar } = una.estado;
    poner(una, []);
    contar(una, porContar);
  }
  return {
    seguir,
    leer(codigo: string): void {
      const una = abierta();
      if (!una) return void avisarPerdidos([codigo], 'Aquí no se leen códigos:');
      poner(una, [...una.estado.porContar, codigo]);
      seguir();
    },
  };
}

/** What didn't count and isn't told yet, and what the open notice tells. */
let nuevos: Negado[] = [];
let contados: Negado[] = [];
let aviso: Promise<void> | undefined;
let turno: Promise<void> | undefined;
const lugar = elemento(html`<div></div>`);

/** Each reason once, with all that it holds for. */
function dibujar(): void {
  const motivos = new Map<string, Map<string, number>>();
  for (const [motivo, cual] of contados) {
    const cuales = motivos.get(motivo) ?? new Map<string, number>();
    motivos.set(motivo, cuales.set(cual, (cuales.get(cual) ?? 0) + 1));
  }
  const renglon = ([cual, veces]: [string, number]) =>
    codigoLegible(cual) + (veces > 1 ? ` (${veces} veces)` : '');
  render(
    [...motivos].map(([motivo, cuales]) => html`<p>${[motivo, ...[...cuales].map(renglon)].join('\n')}</p>`),
    lugar,
  );
}

async function avisar(): Promise<void> {
  // What one moment refuses is told together.
  await Promise.resolve();
  avisoVoz('Error');
  // The user has just closed what he read.
  if (lugar.isConnected && !lugar.closest('dialog')?.open) await aviso;
  turno = undefined;
  contados = [...contados, ...nuevos];
  nuevos = [];
  dibujar();
  aviso ??= dialogo(
    html`${lugar}<div class="botones"><button value="ok" autofocus>Ok</button></div>`,
    'alerta aviso',
    { mensaje: true },
  ).then(() => {
    aviso = undefined;
    contados = [];
  });
}

/**
 * Tells aloud and by name what didn't count. Whoever looks at the goods may read on: what is refused meanwhile joins the
 * notice, which stays until he has read it. Then the result settles.
 */
export async function avisarSinContar(...negados: readonly Negado[]): Promise<void> {
  if (!negados.length) return;
  nuevos.push(...negados);
  turno ??= avisar();
  await turno;
  await aviso;
}

/** Tells what was read for a document that is closed before it could count. */
export const avisarPerdidos = (
  codigos: readonly string[],
  motivo = 'Códigos leídos que no se contaron:',
): Promise<void> => avisarSinContar(...codigos.map((codigo): Negado => [motivo, codigo]));
