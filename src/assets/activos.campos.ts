import { type Columna, texto } from '../shell/filas.ts';
import { bolean } from '../shell/listas.ts';

/** The coded lists that an asset is classified by, as the server calls them. */
export const categorias = ['GROac', 'TYPac', 'STAac', 'RESac', 'ZONac', 'AREac', 'DEPac', 'CCtac'] as const;
export const sucursales = 'ALMAC';
export type Categoria = (typeof categorias)[number] | typeof sucursales;

interface Campo extends Columna<string> {
  etiqueta: string;
  /** The list that its code is in. */
  lista?: Categoria;
}

const campo = (columna: string, etiqueta: string, lista?: Categoria): Campo => ({
  ...texto(columna),
  etiqueta,
  lista,
});

const bandera: Pick<Columna<string>, 'variable' | 'leer'> = {
  variable: 'b',
  leer: (valor) => String(bolean(valor)),
};

/** What a user may change of an asset, in the order of its form. */
export const campos = {
  nombre: campo('nombre', 'Nombre'),
  marca: campo('Marca', 'Marca'),
  modelo: campo('modelo', 'Modelo'),
  color: campo('color', 'Color'),
  num: campo('Nro_Serie', 'N° de Serie'),
  barras: campo('codigo_barra', 'Código Barra'),
  fabri: campo('fabricante', 'Fabricante'),
  origen: campo('origen', 'Origen'),
  grupo: campo('codigo_grupo_activo', 'Grupo', 'GROac'),
  tipo: campo('codigo_tipo_activo', 'Tipo', 'TYPac'),
  estado: campo('codigo_estado', 'Estado', 'STAac'),
  respon: campo('codigo_usuario_responsable', 'Responsable', 'RESac'),
  /** "true" or "false". */
  estatus: { ...campo('codigo_no_uso', 'Estatus Uso'), ...bandera },
  zona: campo('CODIGO_UBIC_ZONA_ACTIVO', 'Zona', 'ZONac'),
  suc: campo('CODIGO_UBIC_SUC_ACTIVO', 'Sucursal', sucursales),
  area: campo('CODIGO_UBIC_AREA_ACTIVO', 'Área', 'AREac'),
  dep: campo('CODIGO_UBIC_DEPAR_ACTIVO', 'Departamento', 'DEPac'),
  centro: campo('codigo_centro_costo', 'Centro / Costo', 'CCtac'),
  obser: campo('observaciones_activo', 'Notas'),
} satisfies Record<string, Campo>;

export type NombreCampo = keyof typeof campos;
export type Valores = Record<NombreCampo, string>;

export const nombresCampos = Object.keys(campos) as NombreCampo[];
export const campoDe = (nombre: NombreCampo): Campo => campos[nombre];

/** The groups that an asset's fields are shown in. */
export const secciones: [titulo: string, nombres: NombreCampo[]][] = [
  ['Identificación', ['nombre']],
  ['Activo', ['marca', 'modelo', 'color', 'num', 'barras', 'fabri', 'origen']],
  ['Clasificación', ['grupo', 'tipo', 'estado', 'respon', 'estatus']],
  ['Ubicación', ['zona', 'suc', 'area', 'dep', 'centro']],
  ['Notas', ['obser']],
];
