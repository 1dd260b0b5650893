import { html, nothing, type TemplateResult } from 'lit-html';
import { ChevronRight, EllipsisVertical, Map as IconoMapa, ListFilter } from 'lucide';
import { porId } from '../shell/fragmento.ts';
import { type FormaRejilla, rejilla } from '../shell/grid/rejilla.ts';
import { icono } from '../shell/iconos.ts';
import { barraBuscador, botonesLetras, signo } from '../shell/list/listado.vistas.ts';
import { tiene_letras } from '../shell/listas.ts';
import { cifra, importe } from '../shell/numeros.ts';
import { apartado, seccion, tarjetas } from '../shell/record/detalle.ts';
import { cabecera, dato, mensajeLista, vacia } from '../shell/vistas.ts';
import { diaYek } from '../shell/yek.acceso.ts';
import type { Contacto, FilaComercial, Oportunidad, Prospecto } from './comercial.datos.ts';
import type { Detalle } from './registros.vistas.ts';

/** The table, or the reason why there is none. */
export interface Tabla {
  soloPropios: boolean;
  filas?: FilaComercial[] | undefined;
  mensaje?: string | undefined;
}

interface Acciones {
  buscar(): void;
  filtrar(): void;
  listar(): void;
  reintentar(): void;
}

export interface Textos {
  titulo: string;
  marcador: string;
  /** What the user calls the choice of whose records he sees. */
  filtro: 'Vistas' | 'Filtrar Registros';
  sobreFilas?(filas?: FilaComercial[]): unknown;
}

/** The letter that a name begins with, as it is written. */
const letraDe = ({ nombre }: FilaComercial): string => {
  const inicial = nombre.charAt(0);
  return tiene_letras(inicial) ? inicial : 'OTROS';
};

const textoDe = ({ nombre, sinNombre }: FilaComercial) => nombre || sinNombre;

export const tablaPorLetras = (alAbrir: (fila: FilaComercial) => void): FormaRejilla<FilaComercial> => ({
  llena: true,
  columnas: [
    {
      celda: (fila) => html`<div class="fila-comercial">
        <span>${textoDe(fila)}</span>
        <button class="simple" data-abrir aria-label="Abrir ${textoDe(fila)}">${icono(ChevronRight)}</button>
      </div>`,
    },
  ],
  grupo: { de: letraDe, encabezado: (letra) => html`<span id=${letra || nothing}>${signo(letra)}</span>` },
  alAbrir,
});

const letras = ['OTROS', ...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'];

const saltar = (letra: string) => porId(letra)?.parentElement?.scrollIntoView();

export const vistaComercial = (
  { titulo, marcador, filtro, sobreFilas }: Textos,
  { filas, mensaje }: Tabla,
  forma: FormaRejilla<FilaComercial>,
  a: Acciones,
): TemplateResult => html`
  <section id="comercial" class="vista" hidden>
    ${cabecera(titulo, {
      controles: html`<button class="simple" aria-label=${filtro} @click=${a.filtrar}>
        ${icono(filtro === 'Vistas' ? EllipsisVertical : ListFilter)}
      </button>`,
    })}
    ${barraBuscador({ buscador: 'comercial_buscador', cuenta: 'comercial_cuenta' }, marcador, a, filas?.length ?? '--')}
    ${sobreFilas?.(filas)}
    <main class="listado">
      <nav class="indices" aria-label="Índice" ?hidden=${!filas?.length}>${botonesLetras(letras, saltar)}</nav>
      ${
        filas
          ? rejilla(forma, filas)
          : html`<div class="contenido">
              ${
                mensaje &&
                (mensaje === noCargada
                  ? mensajeLista(mensaje, a.reintentar)
                  : mensajeLista(mensaje, a.listar, 'Ver todos'))
              }
            </div>`
      }
    </main>
  </section>
`;

export const noCargada = 'No se pudo cargar';

export const seccionesOportunidad = (una: Oportunidad, { textos }: Detalle<Oportunidad>): TemplateResult =>
  seccion(
    'Información General',
    html`${dato('Usuario Asignado', textos.asignado)} ${dato('U. Supervisor', textos.supervisor)}
    ${dato('Gerente', textos.gerente)} ${dato('ID Prospecto', `${una.prospecto} ${una.oportunidad}`)}
    ${dato('Nombre Oportunidad', una.nombre || 'No Registrada')} ${dato('Fecha de Inicio', diaYek(una.inicio))}
    ${dato('Fecha Cierre Probable', diaYek(una.cierre))} ${dato('Fecha Vigencia', diaYek(una.vigencia))}
    ${dato('Origen Oportunidad', una.origen || 'Ninguno')} ${dato('Valor US', importe(una.valorUS))}
    ${dato('Valor Moneda Local', importe(una.valor))} ${dato('Número Cotización', una.cotizacion || 'Ninguno')}
    ${dato('Estado de la Oportunidad', textos.estado)} ${dato('Tipo de Oportunidad', textos.tipo)}
    ${dato('Probabilidad', una.probabilidad || '0')} ${dato('Ciclo de Venta', textos.ciclo)}
    ${dato('Último Comentario', una.comentario || 'Ninguno')}
    ${dato('Fecha Reactivación', diaYek(una.reactivacion))}
    ${dato('Comentario Maduración', una.maduracion || 'Ninguno')}`,
  );

/** Values by their names; what stands for a missing one differs. */
const datos = (valores: [etiqueta: string, valor: string, vacio?: string][]) =>
  valores.map(([etiqueta, uno, vacio = 'Ninguno']) => dato(etiqueta, uno || vacio));

const tarjetaContacto = ({ nombres, apellidos, email }: Contacto) => html`
  <dl class="tarjeta">
    ${dato('Nombres:', nombres)} ${dato('Apellidos:', apellidos)} ${dato('Email contacto:', email)}
  </dl>
`;

export const seccionesProspecto = (
  uno: Prospecto,
  { registro, textos }: Detalle<Prospecto>,
  verMapa: () => void,
): TemplateResult => html`
  ${seccion(
    'Información General',
    html`${dato('Usuario Asignado', textos.asignado)} ${dato('U. Supervisor', textos.supervisor)}
    ${dato('Gerente', textos.gerente)} ${dato('ID Prospecto', registro.id)}
    ${datos([
      ['Nombre del Prospecto', uno.nombre, 'No Registrado'],
      ['Nombre Comercial', uno.comercial, 'No Registrado'],
      ['RFC', uno.rfc],
    ])}
    ${dato('Núm. Empleados', cifra(uno.empleados))} ${dato('Núm. Sucursales', cifra(uno.sucursales))}
    ${dato('Tipo Prospecto o Cliente', textos.tipo)} ${dato('Ingresos Anuales', importe(uno.ingresos))}
    ${datos([
      ['Tipo Oportunidad Principal', uno.tipoOportunidad],
      ['Calificación', uno.calificacion],
    ])}
    ${dato('Estado del Prospecto', textos.estado)} ${dato('Origen del Prospecto', textos.origen)}
    ${datos([
      ['Origen Detalle', uno.origenDetalle],
      ['Código de Promoción', uno.promocion],
    ])}
    ${dato('Sector Empresa', textos.sector)} ${dato('Segmento', textos.segmento)}
    ${datos([
      ['Giro / Actividad', uno.giro],
      ['Tamaño', uno.tamano],
    ])}
    ${dato('Fecha Reserva Hasta', diaYek(uno.reserva))}
    ${datos([['Código Cliente Externo', uno.clienteExterno]])}`,
  )}
  <button class="secundario mostrar-mapa" @click=${verMapa}>${icono(IconoMapa)}Mostrar Mapa</button>
  ${seccion(
    'Dirección',
    datos([
      ['Domicilio', uno.domicilio, 'No registrada'],
      ['Colonia', uno.colonia],
      ['Delegación o Municipio', uno.municipio],
      ['Estado', uno.region],
      ['Referencias / Señas', uno.referencias],
      ['Número Exterior', uno.exterior],
      ['Número Interior', uno.interior],
      ['Localidad', uno.localidad],
      ['Ciudad', uno.ciudad, 'No registrada'],
      ['País', uno.pais, 'No registrada'],
      ['Código Postal', uno.postal],
    ]),
  )}
  ${seccion(
    'Adicional',
    datos([
      ['Teléfono Principal', uno.telefono],
      ['Comentarios Prospecto', uno.comentarios],
      ['Página Web', uno.pagina, 'www.'],
      ['Email', uno.email, '@'],
      ['URL Registro', uno.urlRegistro, 'www.'],
      ['URL Info Adicional', uno.urlInformacion, 'www.'],
    ]),
  )}
  ${apartado('Contactos', uno.contactos ? tarjetas(uno.contactos.map(tarjetaContacto)) : vacia(noCargada))}
`;
