/** Pictures of the item categories, of the people and of some items and shops, drawn on request. */
import { crc32, deflateSync } from 'node:zlib';
import { bfrdMedia } from '../../src/data/tables/media.ts';
import { rows } from '../data.ts';
import { categories, items } from './catalogue.ts';
import { everyCustomer } from './customers.ts';
import { demo } from './demo.ts';
import { promotionIds } from './promotions.ts';
import { planIds } from './shopShelves.ts';
import { users } from './users.ts';

/**
 * The type ends up in MediaTypeID and is what mediaFile compares its typeId with; the prefix only
 * goes in front of the key to make MediaID. The item category with id 3 becomes MediaID
 * 'ItemCategory_3' with type 7 and key '3'.
 */
const ITEM_CATEGORY = { type: 7, prefix: 'ItemCategory_' };
const ITEM = { type: 1, prefix: 'Item_' };
const PROMOTION = { type: 6, prefix: 'Promotion_' };
const SHOP = { type: 5, prefix: 'Customer_' };
const USER = { type: 25, prefix: 'HHUser_' };
/** How goods should stand on shelves. */
export const PLAN = { type: 3, prefix: 'Planogram_' };

/** The drinks are ordered by their looks. */
const drinks = items.filter(({ CategoryID }) => CategoryID === 1);

/**
 * The order counts, for mediaFile takes a picture's colour from its place here: a new entry near
 * the top shifts the colours of those after it. Keys are text so that they can be compared with a
 * requested key. Of the customers only those at index 0, 2, 4 and so on get a picture, so asking
 * for one of the others yields undefined.
 */
const pictures = [
  ...categories.map(({ id }) => ({ ...ITEM_CATEGORY, key: String(id) })),
  ...users.map(({ HHUserID }) => ({ ...USER, key: String(HHUserID) })),
  ...promotionIds.map((id) => ({ ...PROMOTION, key: String(id) })),
  ...drinks.map(({ ItemID }) => ({ ...ITEM, key: String(ItemID) })),
  ...planIds.map((id) => ({ ...PLAN, key: String(id) })),
  ...everyCustomer.filter((_, index) => index % 2 === 0).map((id) => ({ ...SHOP, key: String(id) })),
];

/**
 * The rows come from the same list that mediaFile searches, so a listed picture can also be drawn.
 */
export default demo(({ days }) => [
  rows(
    bfrdMedia,
    pictures.map(({ type, prefix, key }) => ({
      MediaID: prefix + key,
      MediaTypeID: type,
      Key1ID: key,
      LastUpdateDate: days.at(-30),
    })),
  ),
]);

/** The file of a picture; none for one that the company does not have. */
export function mediaFile(typeId: string, key: string): Uint8Array<ArrayBuffer> | undefined {
  // The type arrives as text, so the number is turned into text as well: '7' matches 7, '07' does
  // not.
  const index = pictures.findIndex((picture) => String(picture.type) === typeId && picture.key === key);
  if (index < 0) return undefined;
  // A plan hands its raw index to shelf, which adds to it before taking the remainder; the others
  // take it here: index 8 gives 8 % 6 = 2, the third colour. The remainder stays below the length,
  // which is why the `!` holds. PALETTE is declared further down, so this must run only after the
  // module has loaded.
  return typeId === String(PLAN.type) ? shelf(index) : disc(PALETTE[index % PALETTE.length]!);
}

type Colour = [red: number, green: number, blue: number];
const PALETTE: Colour[] = [
  [14, 116, 144],
  [217, 119, 6],
  [77, 124, 15],
  [190, 18, 60],
  [109, 40, 217],
  [15, 118, 110],
];
/**
 * Width and height in pixels. The shelf counts on 96: boards 24 high make four, and stretches of
 * colour 32 wide make three.
 */
const SIZE = 96;

const WHITE: Colour = [255, 255, 255];
const WOOD: Colour = [120, 113, 108];

/** A light disc on the colour. */
const disc = (colour: Colour) =>
  png((x, y) => (Math.hypot(x - SIZE / 2, y - SIZE / 2) < SIZE / 4 ? WHITE : colour));

/** Four boards, with goods of one colour beside each other. */
const shelf = (first: number) =>
  png((x, y) => {
    // For x = 41, y = 30 this gives board 1, row 6 within it and column 1 of a product 8 pixels
    // wide.
    const [board, below, beside] = [Math.floor(y / 24), y % 24, x % 8];
    // Rows 21 to 23 of each 24 are the board. This comes before the test for gaps, or white
    // columns would cut through the wood.
    if (below > 20) return WOOD;
    // Rows 0 to 4 stay empty above the goods, and each eighth column parts two of them. The colour
    // changes after 32 pixels, which is four goods, and moves on by one from board to board: with
    // first = 0, x = 41 and y = 30 it is PALETTE[0 + 1 + 1].
    return below < 5 || beside === 0
      ? WHITE
      : PALETTE[(first + board + Math.floor(x / 32)) % PALETTE.length]!;
  });

function png(colourAt: (x: number, y: number) => Colour): Uint8Array<ArrayBuffer> {
  // A PNG row starts with a byte that names its filter, then come three bytes a pixel: 1 + 288 =
  // 289 bytes, 96 times. The buffer starts out zeroed, and filter 0 means that the row is stored
  // as it is.
  const pixels = Buffer.alloc(SIZE * (1 + SIZE * 3));
  // Pixel x = 2 of row 1 starts at 289 + 1 + 6 = 296; without the 1 it would overwrite the filter
  // byte.
  for (let y = 0; y < SIZE; y++)
    for (let x = 0; x < SIZE; x++) pixels.set(colourAt(x, y), y * (1 + SIZE * 3) + 1 + x * 3);
  const header = Buffer.alloc(13);
  header.writeUInt32BE(SIZE, 0);
  header.writeUInt32BE(SIZE, 4);
  // The last three bytes stay 0: deflate, the standard filters and no interlacing.
  header.set([8, 2], 8); // 8 bits a channel, colours without transparency
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
  // Copying gives the bytes an ArrayBuffer of their own, of exactly their length, where a Buffer
  // may be a view into a larger shared one.
  return new Uint8Array(
    Buffer.concat([
      signature,
      chunk('IHDR', header),
      chunk('IDAT', deflateSync(pixels)),
      chunk('IEND', Buffer.alloc(0)),
    ]),
  );
}

/**
 * A PNG chunk is length, type, data and checksum. The length counts the data alone, while the
 * checksum covers type and data. The 8 extra bytes hold those two numbers, so the empty IEND takes
 * 12 bytes in all.
 */
function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const framed = Buffer.alloc(body.length + 8);
  framed.writeUInt32BE(data.length, 0);
  framed.set(body, 4);
  framed.writeUInt32BE(crc32(body), body.length + 4);
  return framed;
}
