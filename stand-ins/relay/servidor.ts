import { type Impresora, impresora, imprimirHoja } from '../impresora.ts';
import { escuchar, type Peticion, type Servidor } from '../kiv3/motor/http.ts';

export interface Etiqueta {
  /** Name of the printer that it came out of. */
  impresora: string;
  caja: string;
  zpl: string;
}

export interface Relevo extends Servidor {
  impresoras: Impresora[];
  /** The labels that came out, oldest first. */
  etiquetas: Etiqueta[];
  /** What a build of the app needs to use it, by the names of its settings. */
  ajustes: Record<string, string>;
}

/** The label server of the customer's network with its printers. */
export async function iniciarRelevo({ puerto = 0 } = {}): Promise<Relevo> {
  const impresoras = [impresora('Línea de empaque', '192.168.1.50'), impresora('Bodega', '192.168.1.51')];
  const etiquetas: Etiqueta[] = [];

  /** "OK", or why the label didn't come out. */
  async function imprimir(direccion: string, caja: string, texto: string): Promise<string> {
    const una = impresoras.find((otra) => otra.direccion === direccion);
    if (!una) return `No existe la impresora ${direccion}`;
    const falla = await imprimirHoja(una);
    if (falla) return falla;
    // Labels travel with "*" for the "+" of their graphics.
    etiquetas.push({ impresora: una.nombre, caja, zpl: texto.replaceAll('*', '+') });
    return 'OK';
  }

  async function lote(direccion: string, datos: string) {
    const respuestas: { resp: string; caja: string | number }[] = [];
    for (const { vNumcaja: caja, label } of JSON.parse(datos)) {
      const zpl = Buffer.from(label, 'base64').toString('latin1');
      respuestas.push({ resp: await imprimir(direccion, String(caja), zpl), caja });
    }
    return respuestas;
  }

  /** For who stands before the printers: what came out since, and their switches. */
  function mesa({ valores, cuerpo }: Peticion) {
    if (cuerpo) Object.assign(impresoras[Number(valores.get('impresora'))] ?? {}, JSON.parse(cuerpo));
    const desde = Number(valores.get('desde'));
    return { impresoras, etiquetas: etiquetas.slice(desde), total: etiquetas.length };
  }

  const responder = (peticion: Peticion) => {
    const valor = (nombre: string) => peticion.valores.get(nombre) ?? '';
    switch (peticion.servicio) {
      case 'PrinterZebra/printerZebra.php':
        return imprimir(valor('vPrinter'), valor('vNumCaja'), valor('vZpl')).then((resp) => ({ resp }));
      case 'PrinterZebra/printerZebra_Masiv.php':
        return lote(valor('vPrinter'), valor('vData'));
      case 'mesa':
        return mesa(peticion);
    }
  };
  const servidor = await escuchar(puerto, responder, { sinPermisos: true });
  return {
    ...servidor,
    impresoras,
    etiquetas,
    ajustes: {
      VITE_SERVIDOR_IMPRESION: servidor.direccion,
      VITE_IMPRESORA_PRUEBA: '192.168.1.50',
    },
  };
}
