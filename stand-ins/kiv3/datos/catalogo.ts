/*
 * Holds the goods of two companies as plain constants: a group has subgroups, and a subgroup packs
 * each product into one string of four fields with bars between them. Nothing is calculated or
 * checked when it loads, so whoever reads a product has to split the string and turn the last two
 * fields into numbers. `catalogo` has nine groups and `catalogoSalsas` has one, both of the same
 * type, so code written for one list works for the other.
 */
import type { NombreForma } from '../dibujos/productos.ts';

/**
 * The top level of both lists. A group that lacks a field or names a shape outside `NombreForma`
 * fails the type check, but the strings in `productos` are only text to the compiler, so a missing
 * bar or a price with a comma goes unnoticed there. The type of the subgroups isn't exported;
 * other modules can still write it as `Grupo['subgrupos'][number]`.
 */
export interface Grupo {
  /**
   * Three capital letters, different in each group of both lists. Product codes in purchases and
   * counts begin with them, as `ENL0001` begins with `ENL`, and purchases decide by the prefixes
   * `LAC` and `CAR` which goods have batches. Changing a code here therefore means changing those
   * places as well.
   */
  codigo: string;
  /**
   * Spanish text with its accents. The product codes in purchases and counts build on `codigo` and
   * not on this, so a new wording leaves them as they are.
   */
  nombre: string;
  /**
   * One shape serves the whole group, while the colour comes from the subgroup: canned fish and
   * canned vegetables are both a `lata`, one in `#2471a3` and the other in `#c0562f`. Groups may
   * share a shape, as `BEB` and `SAL` do with `botella`.
   */
  forma: NombreForma;
  /**
   * Purchases go up to `ENL0010` and `FRU0006`, and these groups have exactly 3 + 7 = 10 and 3 + 3
   * = 6 products over their two subgroups. Taking a product out can therefore leave an order with
   * a code that no product has.
   */
  subgrupos: Subgrupo[];
}

/**
 * A product such as `Pechuga de pollo sin hueso|KG|10|129` splits at the bars into the name, the
 * unit `KG`, 10 of that unit in a box and the price 129. Nothing but their place tells the fields
 * apart, so a bar inside a name would shift the ones after it. Prices have a decimal point and no
 * thousands separator or currency sign, which `Number` reads as it is.
 */
interface Subgrupo {
  /**
   * The subgroup has no code, so this name and its place in the group are what identify it. The
   * names are all different, even between the two lists, but the type doesn't enforce that.
   */
  nombre: string;
  /** Colour of its packages. */
  tinta: string;
  /** Each "name|unit of measure|units in a box|price". */
  productos: string[];
}

/** What the distributor sells. */
export const catalogo: Grupo[] = [
  {
    codigo: 'ABA',
    nombre: 'Abarrotes',
    forma: 'bolsa',
    subgrupos: [
      {
        nombre: 'Granos y harinas',
        tinta: '#b8862d',
        productos: [
          'Arroz blanco súper extra Don Mateo 1 kg|PZA|12|32.5',
          'Frijol negro Don Mateo 900 g|PZA|12|41.9',
          'Harina de trigo La Espiga 1 kg|PZA|10|24.5',
          'Azúcar estándar La Ceiba 2 kg|PZA|10|58',
          'Lenteja Don Mateo 500 g|PZA|20|27.9',
        ],
      },
      {
        nombre: 'Pastas y sopas',
        tinta: '#c0392b',
        productos: [
          'Pasta codito Nonna Lía 200 g|PZA|24|9.5',
          'Espagueti Nonna Lía 200 g|PZA|24|9.5',
          'Sopa instantánea sabor camarón 64 g|PZA|12|17.8',
          'Consomé de pollo Sazón 800 g|PZA|6|96.4',
          'Sal de mar refinada Costa Azul 1 kg|PZA|12|16.9',
        ],
      },
    ],
  },
  {
    codigo: 'ENL',
    nombre: 'Enlatados y conservas',
    forma: 'lata',
    subgrupos: [
      {
        nombre: 'Pescados',
        tinta: '#2471a3',
        productos: [
          'Atún en agua Mar Adentro 140 g|LTA|48|21.5',
          'Atún en aceite Mar Adentro 140 g|LTA|48|21.5',
          'Sardina en tomate Mar Adentro 425 g|LTA|24|38.9',
        ],
      },
      {
        nombre: 'Verduras y frutas',
        tinta: '#c0562f',
        productos: [
          'Chiles jalapeños en rajas 220 g|LTA|24|19.9',
          'Chipotle adobado 210 g|LTA|24|24.5',
          'Elote dorado en grano 225 g|LTA|24|18.5',
          'Chícharos con zanahoria 430 g|LTA|12|22.9',
          'Duraznos en almíbar 820 g|LTA|12|54.9',
          'Puré de tomate condimentado 210 g|LTA|40|8.9',
          'Piña en rodajas 800 g|LTA|12|52',
        ],
      },
    ],
  },
  {
    codigo: 'BEB',
    nombre: 'Bebidas',
    forma: 'botella',
    subgrupos: [
      {
        nombre: 'Agua y refrescos',
        tinta: '#2980b9',
        productos: [
          'Agua natural Manantial 600 ml|BOT|24|9.9',
          'Agua natural Manantial 1.5 L|BOT|12|15.5',
          'Agua mineral Manantial 355 ml|BOT|24|13.5',
          'Refresco de toronja Brisa 600 ml|BOT|12|16.5',
          'Refresco de manzana Brisa 2 L|BOT|8|29.9',
          'Refresco de cola Brisa 3 L|BOT|6|38.5',
        ],
      },
      {
        nombre: 'Jugos y tés',
        tinta: '#d68910',
        productos: [
          'Jugo de naranja Huerta Real 1 L|BOT|12|34.9',
          'Néctar de mango Huerta Real 946 ml|BOT|12|25.9',
          'Té helado limón Huerta Real 600 ml|BOT|12|18.9',
          'Bebida isotónica sabor moras 500 ml|BOT|12|20.5',
        ],
      },
    ],
  },
  {
    codigo: 'LAC',
    nombre: 'Lácteos',
    forma: 'carton',
    subgrupos: [
      {
        nombre: 'Leches',
        tinta: '#3b82c4',
        productos: [
          'Leche entera Pradera 1 L|PZA|12|27.5',
          'Leche deslactosada Pradera 1 L|PZA|12|29.5',
          'Leche light Pradera 1 L|PZA|12|28.9',
          'Leche sabor chocolate Pradera 250 ml|PZA|24|13.9',
          'Bebida de almendra Pradera 946 ml|PZA|12|44.9',
        ],
      },
      {
        nombre: 'Cremas y yogures',
        tinta: '#27a17c',
        productos: [
          'Crema ácida Pradera 450 ml|PZA|12|39.9',
          'Media crema Pradera 190 g|PZA|24|17.5',
          'Yogur natural Pradera 1 kg|PZA|6|52.9',
          'Yogur bebible de fresa Pradera 220 ml|PZA|24|11.5',
          'Leche evaporada Pradera 360 g|PZA|24|21.9',
        ],
      },
    ],
  },
  {
    codigo: 'CAR',
    nombre: 'Carnes y embutidos',
    forma: 'charola',
    subgrupos: [
      {
        nombre: 'Carnes frescas',
        tinta: '#c2554d',
        productos: [
          'Bistec de res Rancho Alto|KG|10|198',
          'Molida de res 90/10 Rancho Alto|KG|10|165',
          'Pechuga de pollo sin hueso|KG|10|129',
          'Chuleta de cerdo ahumada|KG|10|142.5',
          'Costilla de cerdo|KG|10|118',
        ],
      },
      {
        nombre: 'Embutidos',
        tinta: '#d98880',
        productos: [
          'Jamón de pavo Rancho Alto 250 g|PZA|20|46.9',
          'Salchicha para asar Rancho Alto 800 g|PZA|10|89.9',
          'Tocino ahumado Rancho Alto 250 g|PZA|20|72.5',
          'Chorizo tradicional Rancho Alto 400 g|PZA|15|58.5',
          'Salami rebanado 100 g|PZA|24|43',
        ],
      },
    ],
  },
  {
    codigo: 'FRU',
    nombre: 'Frutas y verduras',
    forma: 'fruta',
    subgrupos: [
      {
        nombre: 'Frutas',
        tinta: '#d9534f',
        productos: ['Manzana roja|KG|18|46.9', 'Durazno criollo|KG|12|58', 'Guayaba|KG|12|32.5'],
      },
      {
        nombre: 'Verduras',
        tinta: '#e06a3b',
        productos: [
          'Jitomate saladet|KG|20|28.9',
          'Pimiento morrón rojo|KG|10|64.5',
          'Chile poblano|KG|10|52',
        ],
      },
    ],
  },
  {
    codigo: 'GAL',
    nombre: 'Galletas y botanas',
    forma: 'caja',
    subgrupos: [
      {
        nombre: 'Galletas',
        tinta: '#a0522d',
        productos: [
          'Galletas con chispas de chocolate 300 g|CJA|12|48.9',
          'Galletas marías 850 g|CJA|10|52.5',
          'Galletas de avena y pasas 240 g|CJA|12|44.9',
          'Galletas saladas 500 g|CJA|12|39.9',
          'Barritas de fresa 8 piezas|CJA|12|35.5',
        ],
      },
      {
        nombre: 'Cereales',
        tinta: '#8e44ad',
        productos: [
          'Cereal de maíz azucarado 490 g|CJA|14|68.9',
          'Granola con miel y almendra 350 g|CJA|12|74.5',
          'Avena en hojuelas 400 g|CJA|18|29.9',
          'Cereal de arroz con chocolate 370 g|CJA|14|64.5',
          'Barras de granola 6 piezas|CJA|16|42.9',
        ],
      },
    ],
  },
  {
    codigo: 'LIM',
    nombre: 'Limpieza del hogar',
    forma: 'atomizador',
    subgrupos: [
      {
        nombre: 'Superficies',
        tinta: '#16a085',
        productos: [
          'Limpiador multiusos lavanda Destello 650 ml|PZA|12|36.9',
          'Limpiavidrios Destello 650 ml|PZA|12|34.5',
          'Desengrasante de cocina Destello 650 ml|PZA|12|48.9',
          'Quitamanchas de baño Destello 650 ml|PZA|12|51.5',
          'Aromatizante brisa marina 400 ml|PZA|12|45.9',
        ],
      },
      {
        nombre: 'Ropa y trastes',
        tinta: '#2e86c1',
        productos: [
          'Lavatrastes limón Destello 750 ml|PZA|12|32.9',
          'Suavizante de telas Nube 850 ml|PZA|12|24.9',
          'Detergente líquido Nube 1.8 L|PZA|6|79.9',
          'Blanqueador Nube 950 ml|PZA|15|17.9',
          'Almidón en atomizador Nube 500 ml|PZA|12|38.5',
        ],
      },
    ],
  },
  {
    codigo: 'CUI',
    nombre: 'Cuidado personal',
    forma: 'frasco',
    subgrupos: [
      {
        nombre: 'Manos y cuerpo',
        tinta: '#8e5ea2',
        productos: [
          'Jabón líquido para manos Alba 500 ml|PZA|12|42.9',
          'Crema corporal Alba 750 ml|PZA|12|79.5',
          'Gel antibacterial Alba 300 ml|PZA|24|38.9',
          'Jabón corporal de avena Alba 650 ml|PZA|12|68.5',
          'Protector solar FPS 50 Alba 120 ml|PZA|12|148',
        ],
      },
      {
        nombre: 'Cabello',
        tinta: '#d35b8b',
        productos: [
          'Champú de sábila Alba 750 ml|PZA|12|72.9',
          'Acondicionador de sábila Alba 750 ml|PZA|12|72.9',
          'Champú infantil sin lágrimas Alba 400 ml|PZA|12|59.9',
          'Crema para peinar Alba 300 ml|PZA|12|44.5',
          'Tratamiento capilar de coco Alba 300 ml|PZA|12|88',
        ],
      },
    ],
  },
];

/** What the second company makes. */
export const catalogoSalsas: Grupo[] = [
  {
    codigo: 'SAL',
    nombre: 'Salsas y conservas',
    forma: 'botella',
    subgrupos: [
      {
        nombre: 'Salsas',
        tinta: '#b8433a',
        productos: [
          'Salsa roja taquera La Ceiba 500 ml|PZA|12|38.5',
          'Salsa verde cruda La Ceiba 500 ml|PZA|12|38.5',
          'Salsa macha con cacahuate La Ceiba 220 g|PZA|24|92',
          'Salsa de habanero La Ceiba 150 ml|PZA|24|41.5',
        ],
      },
      {
        nombre: 'Conservas',
        tinta: '#7a8b2f',
        productos: [
          'Nopalitos en escabeche La Ceiba 460 g|PZA|12|46.9',
          'Mermelada de guayaba La Ceiba 270 g|PZA|12|52.5',
        ],
      },
    ],
  },
];
