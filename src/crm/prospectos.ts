import { verDireccion } from '../shell/map/direccion.ts';
import { sentencia } from '../shell/sentencia.ts';
import { buscarProspectos, leerProspecto, listarProspectos, nombresProspecto } from './prospectos.datos.ts';
import { seccionesProspecto } from './prospectos.vistas.ts';
import { paginaRegistros } from './registros.ts';
import { avisoLimite } from './registros.vistas.ts';

paginaRegistros({
  titulo: 'Prospectos',
  marcador: 'Buscar prospectos...',
  claveAspecto: 'modcyekprosp',
  claveFiltro: 'modpros_render',
  estados: ['Abiertos', 'Cerrados'],
  buscar: buscarProspectos,
  sobreHalladas: avisoLimite,
  listar: listarProspectos,
  leer: leerProspecto,
  nombres: nombresProspecto,
  secciones: (ficha, detalle) =>
    seccionesProspecto(ficha, detalle, (linea) =>
      verDireccion('modclidetal', ficha.nombre, ficha.pais, ficha.ciudad, linea),
    ),
  comentarios: { comentarios: sentencia`CRM_Prospectos_Comenta`, clave: sentencia`ID_Prospecto` },
  archivos: { tipo: 'YEK_PROSP', externa: 24, interna: 299 },
  carpeta: 'prospecto',
});
