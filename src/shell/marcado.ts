import { traer } from './traer.ts';

const elementos =
  `p br hr div span b strong i em u small sub sup h1 h2 h3 h4 h5 h6 ul ol li dl dt dd blockquote pre
  table caption thead tbody tfoot tr th td img`.split(/\s+/);

/**
 * What a server sends as markup, as nodes: texts, lists, tables and pictures. What could run, load something, lead
 * elsewhere or cover the page isn't among them. `atributos` are further ones that the caller reads.
 */
export async function marcadoSeguro(marcado: string, atributos: string[] = []): Promise<DocumentFragment> {
  const filtro = await traer(() => import('dompurify'), { velo: false });
  if (!filtro) return new DocumentFragment();
  return filtro.default.sanitize(marcado, {
    ALLOWED_TAGS: elementos,
    ALLOWED_ATTR: ['alt', 'src', 'colspan', 'rowspan', ...atributos],
    ALLOWED_URI_REGEXP: /^data:image\//i,
    ADD_URI_SAFE_ATTR: ['colspan', 'rowspan', ...atributos],
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
    RETURN_DOM_FRAGMENT: true,
  }) as DocumentFragment;
}
