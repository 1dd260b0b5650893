/*
 * Builds the bridge through which a page of the app uses the simulated device. Most calls write
 * into the shared aparato and report a change, so the panels can show them; answers from the user
 * come back through functions left in `aparato.camara` and `aparato.escucha`. What belongs to one
 * page, its events and its listener for notices, is kept in `pagina`. Parts that the chosen device
 * lacks are left out of the object.
 */
import type { OpcionesLectura, Puente } from '../../src/platform/puente.ts';
import type { Aparato, Camara, Pagina } from './aparato.ts';
import { crearBluetooth } from './impresoras.ts';
import { rutaRed, sinRespuesta } from './red.ts';
import { tipoDeArchivo } from './tipos.ts';

/** The device as one page of the app sees it. */
export function crearPuente(aparato: Aparato, pagina: Pagina): Puente {
  const { dispositivo, disco, ubicacion } = aparato;

  function abrirCamara(
    pide: Camara['pide'],
    origen: Camara['origen'],
    opciones: OpcionesLectura = {},
  ): Promise<string | undefined> {
    // Stays pending until somebody calls `entregar`: with a result, or with undefined when the
    // camera is closed.
    return new Promise((listo) => {
      const entregar = (resultado: string | undefined) => {
        // Cleared before the promise resolves, so the app finds no camera open when it goes on and
        // may open the next one.
        aparato.camara = undefined;
        aparato.avisarCambio();
        listo(resultado);
      };
      aparato.camara = { pide, origen, opciones, entregar };
      aparato.avisarCambio();
    });
  }

  return {
    listo: Promise.resolve(),
    ...(aparato.opciones.conRed && {
      // Parsing encodes the address, so a space becomes `%20`, the two texts differ and the call
      // throws. A bare host without its final slash differs too.
      async traer(lugar, opciones) {
        // Browsers encode by themselves what an address may not hold. The libraries of phones don't.
        if (new URL(lugar).href !== lugar) throw new TypeError('This address has to be encoded');
        // Goes to the page's own server, which passes the request on to the address after the
        // prefix.
        const respuesta = await fetch(rutaRed + lugar, opciones);
        // The server's mark for no answer becomes the kind of error that fetch gives when the
        // network fails.
        if (respuesta.status === sinRespuesta) throw new TypeError('Failed to fetch');
        return respuesta;
      },
    }),
    dispositivo,
    aplicacion: aparato.aplicacion,
    eventos: pagina.eventos,
    ventana: {
      colorBarra: (barra) => aparato.cambiar({ barra }),
      ocultarPresentacion: () => aparato.cambiar({ presentacion: false }),
      orientacion: (orientacion) => aparato.cambiar({ orientacion }),
      teclado: (teclado) => aparato.cambiar({ teclado }),
    },
    ...(aparato.opciones.forma === 'terminal' && {
      lector: {
        abrir: () => aparato.cambiar({ lectorAbierto: true }),
        cerrar: () => aparato.cambiar({ lectorAbierto: false }),
      },
    }),
    avisos: {
      pedirPermiso: async () => aparato.estado.permisos.avisos,
      registrar(oyente) {
        // The panel enables its notice buttons by this listener, hence the report of a change.
        pagina.avisos = oyente;
        aparato.avisarCambio();
        // Answers after `registrar` has returned, as a device would, and looks at the permission
        // at that moment.
        setTimeout(() => {
          if (aparato.estado.permisos.avisos) oyente.token(aparato.estado.token);
          else oyente.error('The user does not allow notices');
        });
      },
      insignia: (insignia) => aparato.cambiar({ insignia }),
    },
    ubicacion,
    archivos: {
      ...disco,
      // Replaces the plain function spread from `disco`, so that the list of files is refreshed
      // after writing; the same goes for `borrar`.
      escribir: (ruta, contenido) => disco.escribir(ruta, contenido).then(() => aparato.avisarCambio()),
      borrar: (ruta) => disco.borrar(ruta).then(() => aparato.avisarCambio()),
      async abrir(ruta) {
        const archivo = await disco.leer(ruta);
        // A missing file is an error, while one of unknown type is an ordinary answer that the app
        // can handle.
        if (!archivo) throw new Error(`There is no file ${ruta}`);
        if (!tipoDeArchivo(ruta)) return 'sin-aplicacion';
        aparato.cambiar({ visor: ruta });
        return 'abierto';
      },
    },
    camara: {
      tomar: (origen) => abrirCamara('foto', origen),
      escanear: () => abrirCamara('foto', 'escaner'),
      leerCodigo: (opciones) => abrirCamara('codigo', 'camara', opciones),
      // Does nothing if no camera is open; otherwise the waiting call resolves with undefined.
      cerrar: () => aparato.camara?.entregar(undefined),
    },
    bluetooth: crearBluetooth(aparato.opciones.plataforma, aparato.estado.bluetooth, () =>
      aparato.cambiar({}),
    ),
    oido: {
      disponible: async () => true,
      permitido: async () => aparato.estado.microfono,
      async pedirPermiso() {
        if (!aparato.estado.microfono) throw new Error('The user does not allow the microphone');
      },
      // The promise lasts as long as the listening and resolves in `terminar`; what is heard goes
      // to `alOir`.
      escuchar: (opciones, alOir) =>
        new Promise((listo) => {
          const terminar = () => {
            aparato.escucha = undefined;
            aparato.avisarCambio();
            listo();
          };
          // Ends the earlier listening before its entry is replaced. Otherwise nothing could reach
          // its `terminar` any more, and its promise would stay pending.
          aparato.escucha?.terminar();
          aparato.escucha = { opciones, alOir, terminar };
          aparato.avisarCambio();
        }),
      detener: async () => aparato.escucha?.terminar(),
    },
    vibrar: () => {},
    async navegar(inicio, destinos) {
      // The stops come in one text: `A+to:B` becomes the list of A and B, and a single stop a list
      // of one.
      aparato.cambiar({ navegacion: { inicio, destinos: destinos.split('+to:') } });
    },
    async hablar(texto) {
      aparato.cambiar({ hablado: [...aparato.estado.hablado, texto] });
    },
  };
}
