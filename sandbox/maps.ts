/**
 * A map service for the practice company: it draws a town of streets, blocks and parks, the same wherever one looks, answers the
 * way between two places along its streets, and knows the address of each house.
 */
import { Hono } from 'hono';
import { getDistance } from '../src/base/geoPoint.ts';

/** Streets by how far they are from each other, in squares of zoom 16, and by their width at that zoom, in pixels. */
const STREETS = [
  { distance: 0.25, width: 7 },
  { distance: 1, width: 14 },
  { distance: 4, width: 22 },
];
const SQUARE = 256;
const ZOOM = 16;
/** Streets closer than this, in pixels, are left out. */
const CLOSEST = 10;

/** From 0 to 1, always the same for the same numbers. */
const chance = (...numbers: number[]): number => {
  const value = Math.sin(
    numbers.reduce((sum, number, index) => sum + number * (12.9898 + 65.31 * index), 0.5),
  );
  return Math.abs(value * 43_758.5453) % 1;
};

function drawSquare(zoom: number, x: number, y: number): string {
  /** Squares of zoom 16 in this one, and pixels in each of them. */
  const size = 2 ** (ZOOM - zoom);
  const scale = SQUARE / size;
  const [left, top] = [x * size, y * size];
  const parts = [`<rect width="${SQUARE}" height="${SQUARE}" fill="#f1eee8"/>`];

  const block = Math.max(1, 2 ** Math.floor(Math.log2(size / 8)));
  for (let i = Math.floor(left / block); i * block < left + size; i++) {
    for (let j = Math.floor(top / block); j * block < top + size; j++) {
      if (chance(i, j, block) > 0.08) continue;
      const [px, py] = [(i * block - left) * scale, (j * block - top) * scale];
      parts.push(
        `<rect x="${px}" y="${py}" width="${block * scale}" height="${block * scale}" fill="#cfe5c0"/>`,
      );
    }
  }
  const shown = STREETS.filter(({ distance }) => distance * scale >= CLOSEST);
  for (const [color, margin] of [
    ['#cdc6ba', 1.5],
    ['#fff', 0],
  ] as const) {
    for (const { distance, width } of shown) {
      const lines: string[] = [];
      for (let i = Math.floor(left / distance); i * distance <= left + size; i++)
        lines.push(`M${(i * distance - left) * scale} 0V${SQUARE}`);
      for (let j = Math.floor(top / distance); j * distance <= top + size; j++)
        lines.push(`M0 ${(j * distance - top) * scale}H${SQUARE}`);
      const stroke = Math.max(1.5, width * Math.min(1, (scale / SQUARE) ** 0.7)) + margin;
      parts.push(`<path d="${lines.join('')}" stroke="${color}" stroke-width="${stroke}" fill="none"/>`);
    }
  }
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${SQUARE}" height="${SQUARE}">${parts.join('')}</svg>`;
}

type Coordinates = [longitude: number, latitude: number];

/** The nearest street from north to south, and from west to east. */
const streetNear = ([longitude, latitude]: Coordinates): Coordinates => {
  const squares = 2 ** ZOOM;
  const x = Math.round((longitude / 360 + 0.5) * squares);
  const angle = (latitude * Math.PI) / 180;
  const y = Math.round((0.5 - Math.log(Math.tan(angle / 2 + Math.PI / 4)) / (2 * Math.PI)) * squares);
  return [
    (x / squares - 0.5) * 360,
    (Math.atan(Math.sinh(Math.PI * (1 - (2 * y) / squares))) * 180) / Math.PI,
  ];
};

/** In metres a second. */
const SPEED = 9;

function wayBetween(from: Coordinates, to: Coordinates) {
  const [, latitude] = streetNear(from);
  const [longitude] = streetNear(to);
  const coordinates: Coordinates[] = [
    from,
    [from[0], latitude],
    [longitude, latitude],
    [longitude, to[1]],
    to,
  ];
  const distance = coordinates
    .slice(1)
    .reduce(
      (sum, [lon, lat], index) => sum + getDistance(coordinates[index]![1], coordinates[index]![0], lat, lon),
      0,
    );
  return { geometry: { type: 'LineString', coordinates }, distance, duration: distance / SPEED };
}

/** In English, Arabic and French. */
const STREET_NAMES = [
  ['Palm Street', 'شارع النخيل', 'Rue des Palmiers'],
  ['Pearl Street', 'شارع اللؤلؤ', 'Rue des Perles'],
  ['Market Street', 'شارع السوق', 'Rue du Marché'],
  ['Garden Street', 'شارع الحديقة', 'Rue du Jardin'],
  ['Station Street', 'شارع المحطة', 'Rue de la Gare'],
  ['Fountain Street', 'شارع النافورة', 'Rue de la Fontaine'],
] as const;
const LANGUAGES = ['en', 'ar', 'fr'];

/** The house at the street that runs from west to east. Its area is known before it, as services tell it. */
function addressOf(place: Coordinates, language: string) {
  const [, latitude] = streetNear(place);
  const names = STREET_NAMES[Math.floor(chance(latitude) * STREET_NAMES.length)]!;
  const street = names[Math.max(0, LANGUAGES.indexOf(language))]!;
  const house = 1 + (Math.floor(place[0] * 10_000) % 200);
  return [
    { formatted_address: street, types: ['route'] },
    {
      formatted_address: language === 'fr' ? `${house}, ${street}` : `${street} ${house}`,
      types: ['street_address'],
    },
  ];
}

const placeOf = (text: string): Coordinates => text.split(',').map(Number) as Coordinates;

export const maps = new Hono()
  .get('/squares/:zoom/:x/:y', (c) => {
    const { zoom, x, y } = c.req.param();
    const picture = drawSquare(Number(zoom), Number(x), Number.parseInt(y, 10));
    return c.body(picture, 200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=86400' });
  })
  .get('/ways/:from/:to', (c) => {
    const [from, to] = [placeOf(c.req.param('from')), placeOf(c.req.param('to'))];
    const isKnown = [...from, ...to].every(Number.isFinite);
    return isKnown
      ? c.json({ code: 'Ok', routes: [wayBetween(from, to)] })
      : c.json({ code: 'InvalidQuery' }, 400);
  })
  .get('/addresses/:place', (c) => {
    const place = placeOf(c.req.param('place'));
    return place.every(Number.isFinite)
      ? c.json({ status: 'OK', results: addressOf(place, c.req.query('language') ?? '') })
      : c.json({ status: 'INVALID_REQUEST', results: [] }, 400);
  });

/** As the deployment file names it. */
export const mapAddresses = (origin: string) => ({
  mapTiles: `${origin}/maps/squares/{z}/{x}/{y}.svg`,
  mapCredits: 'Practice map',
  mapRoutes: `${origin}/maps/ways/{from}/{to}`,
  mapPlaces: `${origin}/maps/addresses/{longitude},{latitude}?language={language}`,
});
