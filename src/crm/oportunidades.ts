import { alerta } from '../shell/dialogs/dialogos.ts';
import { sentencia } from '../shell/sentencia.ts';
import {
  buscarOportunidades,
  leerOportunidad,
  listarOportunidades,
  nombresOportunidad,
} from './oportunidades.datos.ts';
import { seccionesOportunidad } from './oportunidades.vistas.ts';
import { paginaRegistros } from './registros.ts';

paginaRegistros({
  titulo: 'Oportunidades',
  marcador: 'Buscar oportunidades...',
  claveAspecto: 'modyek_oport',
  claveFiltro: 'modopor_render',
  estados: ['Abiertas', 'Cerradas'],
  buscar: buscarOportunidades,
  listar: listarOportunidades,
  leer: leerOportunidad,
  nombres: nombresOportunidad,
  secciones: seccionesOportunidad,
  comentarios: { comentarios: sentencia`CRM_Oportunidades_Comenta`, clave: sentencia`ID_Oportunidad` },
  archivos: { tipo: 'YEK_OPOR', externa: 29, interna: 304 },
  carpeta: 'oportunidades',
  repiteEntradas: true,
  alFallarEscaner: (motivo) => alerta(`Fallo de escáner: ${motivo}`),
});
