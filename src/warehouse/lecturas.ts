import { alerta } from '../shell/dialogs/dialogos.ts';

/** Tells whoever leaves a view what he read there while its products didn't come. */
export function avisarSinContar(porContar: readonly string[] = []): void {
  if (porContar.length) alerta(`Códigos leídos que no se contaron: ${porContar.length}.`);
}
