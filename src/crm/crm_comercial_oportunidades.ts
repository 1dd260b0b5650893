import {
  buscarOportunidades,
  comentariosOportunidad,
  leerOportunidad,
  listarOportunidades,
  nombresOportunidad,
} from './comercial.datos.ts';
import { paginaComercial } from './comercial.ts';
import { seccionesOportunidad } from './comercial.vistas.ts';

paginaComercial({
  titulo: 'Oportunidades',
  marcador: 'Buscar oportunidades...',
  filtro: 'Vistas',
  soloPropios: false,
  buscar: buscarOportunidades,
  listar: listarOportunidades,
  sinNombre: 'No Registrada',
  leer: leerOportunidad,
  nombres: nombresOportunidad,
  secciones: seccionesOportunidad,
  comentarios: comentariosOportunidad,
  tipoArchivos: '29',
  carpeta: 'comercial_oportunidades',
});
