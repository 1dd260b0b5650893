import { nuevopedido } from './ventaoffline.formulario.ts';

/** A sale that has products already, which no screen can add yet. */
const una = await nuevopedido();
una.poner({ lineas: [{ cantidad: 3 }, { cantidad: 2 }] });
