/*
 * Serves pictures out of SIST_Imagenes and registers the SQL functions that replace them. A
 * picture is found by reference, category and position. Its Version goes up with each replacement,
 * so a caller can ask for the number alone and learn whether its copy is old.
 */
import { leerImagen } from '../dibujos/index.ts';
import type { Base } from '../motor/base.ts';
import type { Area, Llamada } from '../motor/servidor.ts';

interface Imagen {
  Fotografia: string;
  Version: number;
}

function buscar(
  { base }: Llamada,
  referencia: string,
  categoria: string,
  posicion: number,
): Imagen | undefined {
  return base.filas<Imagen>(
    'SELECT Fotografia, Version FROM SIST_Imagenes WHERE Referencia = ? AND Categoria = ? AND Posicion = ?',
    [referencia, categoria, posicion],
  )[0];
}

/** Pictures come in their own size, whatever size is asked for. */
function miniaturas(llamada: Llamada) {
  const { valor } = llamada;
  // A missing position means the first one; '0' is a text that isn't empty, so it stays 0.
  const imagen = buscar(llamada, valor('vlista'), valor('vCat'), Number(valor('vPos') || 1));
  return imagen ? [{ c1: valor('vlista'), c2: leerImagen(imagen.Fotografia), c3: imagen.Version }] : [];
}

function version(llamada: Llamada) {
  const { valor } = llamada;
  const imagen = buscar(llamada, valor('vRef'), valor('vCatg'), Number(valor('vPosition') || 1));
  return imagen ? [{ Version: imagen.Version }] : [];
}

/** Fills the row of a picture that is there already. A statement calls it for every picture of the record. */
function guardarImagen(base: Base): void {
  // Arguments come by position, so the unused ones must stay in the list.
  base.funcion(
    'Web_SQL_Sist_Imagenes',
    (referencia, categoria, posicion, empresa, _sucursal, _tamano, fotografia) => {
      // The last condition leaves the row alone when the same picture is sent again, so Version
      // doesn't rise for nothing. Where no row matches, none is made.
      base.ejecutar(
        `UPDATE SIST_Imagenes SET Fotografia = ?, Corp = ?, Version = Version + 1
         WHERE Referencia = ? AND Categoria = ? AND Posicion = ? AND Fotografia <> ?`,
        [fotografia, empresa, referencia, categoria, posicion, fotografia],
      );
      return 'OK';
    },
  );
}

/** An asset's photo is a part of its record; its thumbnail is made from it. */
function guardarFotoActivo(base: Base): void {
  base.funcion('Web_SQL_Actv_Fijos', (codigo, empresa, _tamano, fotografia) => {
    const referencia = `${codigo}-${empresa}`;
    base.ejecutar('UPDATE ACTV_Ficha_Principal SET Fotografia = ? WHERE CODIGO_ACTIVO = ? AND EMPRESA = ?', [
      fotografia,
      codigo,
      empresa,
    ]);
    // Read before the rows are deleted, or the count would start over. After version 3 comes 4; an
    // asset without a thumbnail gets 1.
    const [anterior] = base.filas<{ Version: number }>(
      `SELECT Version FROM SIST_Imagenes WHERE Referencia = ? AND Categoria = 'ACTV'`,
      [referencia],
    );
    base.ejecutar(`DELETE FROM SIST_Imagenes WHERE Referencia = ? AND Categoria = 'ACTV'`, [referencia]);
    base.insertar('SIST_Imagenes', [
      {
        Referencia: referencia,
        Corp: empresa,
        Categoria: 'ACTV',
        Posicion: 1,
        Version: (anterior?.Version ?? 0) + 1,
        Fotografia: fotografia,
      },
    ]);
    return 'OK';
  });
}

export const imagenes: Area = {
  funciones(base) {
    guardarImagen(base);
    guardarFotoActivo(base);
  },
  servicios: {
    miniaturas,
    movil_VersionIMG: version,
    user_Foto: (llamada) => {
      const { valor, sesion } = llamada;
      // The reference of a user includes the company of the session: user 1 of company 01 is 1-01.
      const foto = buscar(llamada, `${valor('vUserID')}-${sesion.empresa}`, 'User_FP', 1);
      return leerImagen(foto?.Fotografia ?? '');
    },
  },
};
