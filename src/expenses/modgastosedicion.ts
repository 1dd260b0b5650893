import { html } from 'lit-html';
import { modcache } from '../shell/list/modcache.ts';
import { importe } from '../shell/numeros.ts';
import { editable } from '../shell/record/editable.ts';
import { conPropia, exigir, ligado } from '../shell/record/formulario.ts';
import { fotoEditable } from '../shell/record/fotoeditable.ts';
import { subirFoto } from '../shell/record/fotos.datos.ts';
import type { Paso } from '../shell/record/pasos.ts';
import type { Abierta } from '../shell/vista.ts';
import { dato } from '../shell/vistas.ts';
import {
  type Catalogo,
  categoriaDe,
  leerCatalogo,
  opcionesCategoria,
  opcionesTipo,
  tipoDe,
} from './catalogo.datos.ts';
import { nombreCompleto, type Registro } from './detalle.ts';
import { crearEditor, type Edicion, formularioDe, type Lista, sinSaber } from './edicion.ts';
import { type DatosGasto, sinDatos, tituloGasto } from './gasto.ts';
import { cambiarGasto, type Gasto, lugarRecibo } from './gastos.datos.ts';
import { formasPago, leerImporte, motivoImporte } from './gastos.reglas.ts';
import { elegirRecibo, reciboInterrumpido } from './recibo.ts';

const campos = ['valor', 'forma', 'categoria', 'tipo', 'comentario'] as const;
type Valores = Record<(typeof campos)[number], string>;

interface EdicionGasto extends Edicion, Valores {
  /** What the server has, as far as that is known. */
  guardado: Partial<Valores>;
  gasto: Gasto;
  usuario: string;
  departamento: string;
  catalogo: Catalogo;
  /** Missing until it's known whether there is one. */
  imagen: string | undefined;
  nueva: string;
  /** A new one left without an answer: the server may have it in place of the stored one. */
  fotoEnviada: boolean;
}

type Editor = Abierta<EdicionGasto>;

const valoresDe = ({ valor, forma, categoria, tipo, comentario }: Gasto): Valores => ({
  valor: Number.isNaN(valor) ? '' : String(valor),
  forma,
  categoria,
  tipo,
  comentario,
});

const cambios = ({ guardado, ...estado }: EdicionGasto): Partial<Valores> =>
  Object.fromEntries(campos.flatMap((uno) => (estado[uno] === guardado[uno] ? [] : [[uno, estado[uno]]])));

const guardarValores =
  (una: Editor): Paso =>
  async () => {
    const nuevos = cambios(una.estado);
    const valor = nuevos.valor && String(leerImporte(nuevos.valor));
    una.poner({ guardado: sinSaber(una.estado.guardado, nuevos) });
    const hecho = await cambiarGasto(una.estado.codigo, { ...nuevos, valor });
    if (hecho) una.poner({ guardado: { ...una.estado.guardado, ...nuevos } });
    return hecho;
  };

const guardarFoto =
  (una: Editor): Paso =>
  async () => {
    const { codigo, nueva, imagen = '' } = una.estado;
    const lugar = lugarRecibo(codigo);
    una.poner({ fotoEnviada: true });
    const hecho = nueva
      ? await subirFoto(lugar, 5000, nueva, imagen !== '')
      : await subirFoto(lugar, 5000, imagen, true);
    if (hecho) {
      una.poner({ imagen: nueva || imagen, nueva: '', fotoEnviada: false });
      modcache.olvidar(codigo, 'G');
    }
    return hecho;
  };

/** Another category has other types, of which the first one is as good a start as any. */
function elegirCategoria(una: Editor, categoria: string): void {
  const { catalogo, gasto } = una.estado;
  const [[primero = ''] = []] = opcionesTipo(catalogo, categoria);
  ligado(una, 'categoria').escribir(categoria);
  ligado(una, 'tipo').escribir(categoria === gasto.categoria ? gasto.tipo : primero);
}

function informacion(una: Editor) {
  const { codigo, gasto, guardado, usuario, departamento, catalogo, categoria } = una.estado;
  const campo = (nombre: (typeof campos)[number]) => ({ ...ligado(una, nombre), guardado: guardado[nombre] });
  const categorias = conPropia(
    opcionesCategoria(catalogo),
    gasto.categoria,
    categoriaDe(catalogo, gasto.categoria)?.nombre,
  );
  const tipos = opcionesTipo(catalogo, categoria);
  const propio = tipoDe(catalogo, gasto.categoria, gasto.tipo)?.nombre;
  return html`
    ${fotoEditable('Imagen', una.estado, {
      async cambiarImagen() {
        const nueva = await elegirRecibo(formularioDe(una.estado));
        if (nueva) una.poner({ nueva });
      },
      cancelarImagen: () => una.poner({ nueva: '' }),
    })}
    <section class="seccion">
      <h2 class="titulo-seccion">Información de Gasto</h2>
      <dl class="datos-registro">
        ${dato('Código', codigo)} ${dato('Nombre', usuario)} ${dato('Departamento', departamento)}
        ${dato('Fecha Registro', gasto.fecha)}
      </dl>
      <div class="datos-registro">
        ${editable({
          ...campo('categoria'),
          forma: 'lista',
          etiqueta: 'Categoría',
          opciones: categorias,
          escribir: (elegida) => elegirCategoria(una, elegida),
        })}
        ${editable({
          ...campo('tipo'),
          forma: 'lista',
          etiqueta: 'Tipo Gasto',
          opciones: categoria === gasto.categoria ? conPropia(tipos, gasto.tipo, propio) : tipos,
        })}
        ${editable({ ...campo('valor'), forma: 'numero', etiqueta: 'Valor', motivo: motivoImporte })}
        ${editable({
          ...campo('forma'),
          forma: 'lista',
          etiqueta: 'Forma de Pago',
          opciones: conPropia([...formasPago], gasto.forma),
        })}
      </div>
      <dl class="datos-registro">
        ${dato('Moneda', '')} ${dato('Localización', gasto.localizacion)}
      </dl>
    </section>
    <section class="seccion">
      <h2 class="titulo-seccion">Comentario</h2>
      <div class="datos-registro">
        ${editable({ ...campo('comentario'), forma: 'parrafo', etiqueta: 'Comentario', bajoTitulo: true })}
      </div>
    </section>
  `;
}

const editor = crearEditor<EdicionGasto>({
  nadaQueHacer: 'Nada que actualizar',
  pestanas: (una) => [
    ['Información', html`<div class="secciones">${informacion(una)}</div>`],
    ['Multidimensión', sinDatos('Memo')],
  ],
  anexo: ({ codigo, gasto }) => [codigo, importe(gasto.valor)],
  valida: (una) => {
    const { valor, categoria, tipo, gasto, guardado } = una.estado;
    return exigir(una, {
      categoria: categoria || !gasto.categoria,
      tipo: tipo || !gasto.tipo,
      valor: valor === guardado.valor || !Number.isNaN(leerImporte(valor)),
    });
  },
  entradas: (estado) => {
    const entradas = {
      ...cambios(estado),
      ...(estado.nueva && { nueva: estado.nueva }),
    };
    return Object.keys(entradas).length ? entradas : undefined;
  },
  async alAbrir(una) {
    const nueva = await reciboInterrumpido(formularioDe(una.estado));
    if (nueva) una.poner({ nueva });
  },
  pasos: (una) => [
    ...(Object.keys(cambios(una.estado)).length ? [guardarValores(una)] : []),
    // Without one that is known to have stood there, nothing may be taken away.
    ...(una.estado.nueva || (una.estado.fotoEnviada && una.estado.imagen) ? [guardarFoto(una)] : []),
  ],
});

/** Changes an expense from its open detail. */
export const modgastosedicion = {
  iniciar({ estado: { codigo, datos, anexos, foto } }: Abierta<Registro<DatosGasto>>, lista: Lista): void {
    const { gasto, usuario, catalogo } = datos;
    if (!gasto) return;
    const una = editor.abrir(
      {
        ...valoresDe(gasto),
        guardado: valoresDe(gasto),
        codigo,
        titulo: tituloGasto(datos),
        gasto,
        usuario: nombreCompleto(usuario),
        departamento: usuario?.departamento ?? '',
        catalogo: catalogo ?? [],
        imagen: undefined,
        nueva: '',
        fotoEnviada: false,
        anexos,
        anexosLeidos: true,
        pestana: 0,
        enviado: false,
      },
      lista,
    );
    if (!catalogo) leerCatalogo(false).then((leido) => leido && una.poner({ catalogo: leido }));
    // A picture that was stored since is newer.
    foto.then((imagen) => una.estado.imagen || una.poner({ imagen }));
  },
};
