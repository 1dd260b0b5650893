import type { NombreCampo } from './cliente.campos.ts';

type Forma = 'linea' | 'tel' | 'email' | 'parrafo' | 'lista' | 'bandera';

interface Control {
  id: string;
  forma: Forma;
  /** Where the editor calls no choice in the field otherwise than the detail. */
  vacio?: string;
}

const control = (id: string, forma: Forma, vacio?: string): Control => ({ id, forma, vacio });

/** The fields that can be changed, each with its control. */
export const controles = {
  nombre: control('eclinom', 'parrafo'),
  rfc: control('eclirfc', 'parrafo'),
  vendedor: control('ecliven', 'lista'),
  tipo: control('eclitipo', 'lista'),
  listaprecios: control('eclilista', 'lista'),
  descuentoglobal: control('eclidesc', 'lista'),
  gironegocios: control('ecligiro', 'lista'),
  categoria: control('eclicate', 'lista'),
  regimenfiscal: control('eclireg', 'lista', 'Ninguna'),
  nivelriesgo: control('ecliries', 'lista'),
  inactivo: control('ecliinac', 'bandera'),
  control: control('eclicontrol', 'bandera'),
  localizacion: control('ecliloca', 'lista'),
  sucursal: control('eclisuc', 'lista'),
  zona: control('eclizona', 'lista'),
  grupodescuento: control('ecligdesc', 'lista'),
  nombreextenso: control('eclinome', 'parrafo'),
  contacto: control('eclicontact', 'parrafo'),
  telefono1: control('eclitel1', 'tel'),
  telefono2: control('eclitel2', 'tel'),
  fax: control('eclifax', 'tel'),
  email: control('ecliemail', 'email'),
  emailfiscal: control('ecliemailf', 'email'),
  pais: control('eclipais', 'lista', 'Ninguno'),
  estado: control('ecliesta', 'lista', 'Ninguno'),
  ciudad: control('ecliciudad', 'lista', 'Ninguna'),
  sector: control('eclisector', 'lista', 'Ninguno'),
  municipio: control('eclimuni', 'linea'),
  colonia: control('eclicolo', 'linea'),
  localidad: control('eclilocali', 'linea'),
  direccion1: control('eclidir1', 'parrafo'),
  direccion2: control('eclidir2', 'parrafo'),
  direccion3: control('eclidir3', 'parrafo'),
  numerointerior: control('ecliint', 'linea'),
  numeroexterior: control('ecliext', 'linea'),
  referencia: control('ecliref', 'parrafo'),
  memo: control('eclimemo', 'parrafo'),
  identificacion: control('ecliident', 'linea'),
} satisfies Partial<Record<NombreCampo, Control>>;

export type Editable = keyof typeof controles;
export const editables = Object.keys(controles) as Editable[];
export const esEditable = (nombre: NombreCampo): nombre is Editable => nombre in controles;
