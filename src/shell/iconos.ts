import { guard } from 'lit-html/directives/guard.js';
import { createElement, type IconNode } from 'lucide';

/**
 * A drawn icon, for a template. It says nothing to a screen reader: the control around it carries the name. While it
 * stays the same it isn't drawn again, or a tap that has begun on it would be lost.
 */
export const icono = (nodo: IconNode, clase = ''): unknown =>
  guard([nodo, clase], () => createElement(nodo, { class: `icono ${clase}`.trim(), 'aria-hidden': 'true' }));
