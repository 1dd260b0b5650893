import { verDireccion } from '../shell/map/direccion.ts';
import {
  buscarProspectos,
  comentariosProspecto,
  leerProspecto,
  listarProspectos,
  nombresProspecto,
} from './comercial.datos.ts';
import { paginaComercial } from './comercial.ts';
import { seccionesProspecto } from './comercial.vistas.ts';
import { avisoLimite } from './registros.vistas.ts';

paginaComercial({
  titulo: 'Prospectos',
  marcador: 'Buscar prospectos...',
  filtro: 'Filtrar Registros',
  sobreFilas: avisoLimite,
  soloPropios: true,
  buscar: buscarProspectos,
  listar: listarProspectos,
  sinNombre: 'No Registrado',
  leer: leerProspecto,
  nombres: nombresProspecto,
  secciones: (ficha, detalle) =>
    seccionesProspecto(ficha, detalle, () =>
      verDireccion('modclidetal', ficha.nombre, ficha.pais, ficha.ciudad, ficha.domicilio),
    ),
  comentarios: comentariosProspecto,
  tipoArchivos: '24',
  carpeta: 'comercial_prospectos',
});
