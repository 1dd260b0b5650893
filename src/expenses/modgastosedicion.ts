import { html } from 'lit-html';
import { modcache } from '../shell/list/modcache.ts';
import { importe } from '../shell/numeros.ts';
import {
  cambioFoto,
  cambiosDe,
  type Editado,
  type FotoEditada,
  fotoPorEnviar,
  sinEnviar,
  sinFotoNueva,
} from '../shell/record/edicion.reglas.ts';
import { conGuardado, enviarFotoEditada, enviarValores } from '../shell/record/edicion.ts';
import { editable } from '../shell/record/editable.ts';
import { conPropia, exigir, ligado, type Opcion } from '../shell/record/formulario.ts';
import { fotoEditable } from '../shell/record/fotoeditable.ts';
import { subirFoto } from '../shell/record/fotos.datos.ts';
import type { Abierta } from '../shell/vista.ts';
import { dato } from '../shell/vistas.ts';
import {
  type Catalogo,
  categoriaDe,
  leerCatalogo,
  mismoCodigo,
  opcionesCategoria,
  opcionesTipo,
  tipoDe,
} from './catalogo.datos.ts';
import { nombreCompleto, type Registro } from './detalle.ts';
import { crearEditor, type Edicion, formularioDe, type Lista } from './edicion.ts';
import { type DatosGasto, sinDatos, tituloGasto } from './gasto.ts';
import { cambiarGasto, type Gasto, lugarRecibo } from './gastos.datos.ts';
import { enInforme, formasPago, leerImporte, motivoImporte } from './gastos.reglas.ts';
import { seguirGasto } from './presupuestos.datos.ts';
import { elegirRecibo, reciboInterrumpido } from './recibo.ts';

type Valores = Record<'valor' | 'forma' | 'categoria' | 'tipo' | 'comentario', string>;

interface EdicionGasto extends Edicion, Valores, Editado<Valores>, FotoEditada {
  gasto: Gasto;
  usuario: string;
  departamento: string;
  catalogo: Catalogo;
  /** What the server has stored with a new amount, while the total of the report hasn't followed that. */
  sinTotal?: Partial<Valores> | undefined;
}

type Editor = Abierta<EdicionGasto>;

const valoresDe = ({ valor, forma, categoria, tipo, comentario }: Gasto): Valores => ({
  valor: Number.isNaN(valor) ? '' : String(valor),
  forma,
  categoria,
  tipo,
  comentario,
});

/** An amount counts as stored once the total of its report has followed. */
const guardarValores = (una: Editor, cambios: Partial<Valores>): Promise<boolean> =>
  enviarValores(una, cambios, async () => {
    const { codigo } = una.estado;
    const valor = cambios.valor && String(leerImporte(cambios.valor));
    if (!(await cambiarGasto(codigo, { ...cambios, valor }))) return false;
    if (!valor) return true;
    una.poner({ sinTotal: cambios });
    const seguido = await seguirGasto(codigo);
    if (seguido) una.poner({ sinTotal: undefined });
    return seguido;
  });

const guardarFoto = (una: Editor): Promise<boolean> =>
  enviarFotoEditada(una, async (foto) => {
    const { codigo, imagen } = una.estado;
    const hecho = await subirFoto(lugarRecibo(codigo), 5000, foto, Boolean(imagen));
    if (hecho) modcache.olvidar(codigo, 'G');
    return hecho;
  });

/** Another category has other types, of which the first one is as good a start as any. */
function elegirCategoria(una: Editor, categoria: string): void {
  const { catalogo, gasto } = una.estado;
  const [[primero = ''] = []] = opcionesTipo(catalogo, categoria);
  ligado(una, 'categoria').escribir(categoria);
  ligado(una, 'tipo').escribir(categoria === gasto.categoria ? gasto.tipo : primero);
}

/** What the expense has stays on offer, under the code that it was stored with. */
const conSuya = (opciones: Opcion[], codigo: string, nombre?: string): Opcion[] =>
  conPropia(
    opciones.map(([otro, texto]) => [mismoCodigo(otro, codigo) ? codigo : otro, texto]),
    codigo,
    nombre,
  );

function informacion(una: Editor) {
  const { codigo, gasto, usuario, departamento, catalogo, categoria } = una.estado;
  const campo = (nombre: keyof Valores) => conGuardado(una, nombre);
  const categorias = conSuya(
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
          opciones: categoria === gasto.categoria ? conSuya(tipos, gasto.tipo, propio) : tipos,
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
    const { valor, categoria, tipo, gasto } = una.estado;
    const cambios = cambiosDe(una.estado);
    return exigir(una, {
      categoria: categoria || !gasto.categoria,
      tipo: tipo || !gasto.tipo,
      valor: !('valor' in cambios) || !Number.isNaN(leerImporte(valor)),
    });
  },
  cambios: (estado) => ({
    ...cambiosDe(estado),
    ...cambioFoto(estado),
    ...(estado.sinTotal && { sinTotal: estado.sinTotal }),
  }),
  perdida(estado) {
    const { sinTotal, nueva, gasto } = estado;
    if (!sinTotal) return undefined;
    const cambios = Object.entries(cambiosDe(estado));
    const otros = nueva || cambios.some(([nombre, valor]) => valor !== sinTotal[nombre as keyof Valores]);
    // Nobody may know whether a report has taken it meanwhile.
    const total = enInforme(gasto)
      ? 'pero el total del informe no'
      : 'pero puede que el total de su informe no';
    return `El valor del gasto ya cambió, ${total}.${otros ? ' Sus otros cambios se borrarán.' : ''}`;
  },
  async alAbrir(una) {
    const nueva = await reciboInterrumpido(formularioDe(una.estado));
    if (nueva) una.poner({ nueva });
  },
  pasos(una) {
    const cambios = cambiosDe(una.estado);
    return [
      ...(Object.keys(cambios).length ? [() => guardarValores(una, cambios)] : []),
      ...(fotoPorEnviar(una.estado) ? [() => guardarFoto(una)] : []),
    ];
  },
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
        ...sinFotoNueva,
        imagen: undefined,
        anexos,
        pestana: 0,
        ...sinEnviar,
      },
      lista,
    );
    if (!catalogo) leerCatalogo(false).then((leido) => leido && una.poner({ catalogo: leido }));
    // A picture that was stored since is newer.
    foto.then((imagen) => una.estado.imagen || una.poner({ imagen }));
  },
};
