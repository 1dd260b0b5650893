import { cambiarA } from '../shell/pagina.ts';

// Another address of the same screen, which needs the same right.
cambiarA('cajas_generales');
