import type { Base, Registro } from '../motor/base.ts';

/** Copies rows of a table with other values. */
const copiar = (base: Base, tabla: string, donde: string, cambios: Registro): void =>
  base.insertar(
    tabla,
    base.filas(`SELECT * FROM [${tabla}] WHERE ${donde}`).map((fila) => ({ ...fila, ...cambios })),
  );

/** Records that a screen finds only when it forgets to ask for the right ones. All else is there before them. */
export function llenarAjenos(base: Base): void {
  // Both companies sell under this code, each at its own price.
  const ajeno = { PRODUCT_ID_CORP: 'ABA0001-02' };
  const [otro] = base.filas("SELECT PRODUCT_ID_CORP FROM INVT_Ficha_Principal WHERE corp = '02'");
  const suyo = "PRODUCT_ID_CORP = 'ABA0001-01'";
  copiar(base, 'INVT_Ficha_Principal', suyo, { ...ajeno, corp: '02', SELL: 1.25 });
  copiar(base, 'INVT_Ficha_Principal_2', suyo, ajeno);
  copiar(base, 'INVT_Bodegas_Saldos', `PRODUCT_ID_CORP = '${otro?.PRODUCT_ID_CORP}'`, ajeno);
  copiar(base, 'SRV_Precios', "PRODUCT_ID = 'ABA0001' AND CORP = '01'", { CORP: '02', PRECIO: 1.25 });

  // Given up as a customer, he still owes.
  base.ejecutar("UPDATE CLNT_Ficha_Principal SET INACTIVO = 'true' WHERE CODIGO_CLIENTE = 'C0057'");

  // What comes out of production moves stock too.
  copiar(base, 'INVT_Producto_Movimientos', "PRODUCT_ID = 'MP0001'", {
    I_E_SIGN: '+',
    PRODUCT_ID: 'PT0001',
    PRODUCT_NAME: 'Producto terminado',
  });
}
