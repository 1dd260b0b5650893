import { createElement, type IconNode } from 'lucide';

/** A drawn icon. It says nothing to a screen reader: the control around it carries the name. */
export const icono = (nodo: IconNode, clase = ''): SVGElement =>
  createElement(nodo, { class: `icono ${clase}`.trim(), 'aria-hidden': 'true' });
