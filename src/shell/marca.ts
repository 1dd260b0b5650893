import { html, svg } from 'lit-html';

/** The logo of the build's brand, 200 px wide. */
export const logo = (segundaMarca: boolean) => html`
  <svg class="logo" viewBox="0 0 200 56" width="200" height="56" role="img" aria-label=${segundaMarca ? 'Aliado' : 'KIV3'}>
    ${
      segundaMarca
        ? svg`<circle cx="44" cy="28" r="20" fill="#59A3ED"/><path d="M34 36 44 17l10 19" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/><text x="74" y="38" class="logo-texto">Aliado</text>`
        : svg`<rect x="28" y="8" width="40" height="40" rx="11" fill="#2474C7"/><path d="M41 17v22M55 17 42 28l13 11" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/><text x="80" y="38" class="logo-texto">KIV3</text>`
    }
  </svg>
`;
