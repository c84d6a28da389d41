/** Where goods stand on a drawn shelf: from the lowest board up, from left to right. */
export interface ShelfSize {
  ShelfScale: number;
  ShelfHeaderHeight: number;
  ShelfFooterHeight: number;
  ShelfCount: number;
  ShelfWidth: number;
  ShelfHeight: number;
}

const ITEM_SIZE = { width: 10, height: 20 } as const;
/** Around the boards, in units of the scale. */
const MARGIN = { top: 55, bottom: 40, side: 10 } as const;

export const drawingSize = ({ ShelfCount, ShelfHeight, ShelfScale, ShelfWidth }: ShelfSize) => ({
  width: ShelfScale * (2 * MARGIN.side + ShelfWidth),
  height: ShelfScale * (MARGIN.top + MARGIN.bottom + ShelfCount * ShelfHeight),
});

export interface Place {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** The places of the first items; there are fewer than asked for when the shelf is full. */
export function placesOn(
  { ShelfCount, ShelfHeight, ShelfScale, ShelfWidth }: ShelfSize,
  count: number,
): Place[] {
  const places: Place[] = [];
  let board = ShelfCount;
  let x = 0;
  while (places.length < count) {
    if (x + ITEM_SIZE.width > ShelfWidth) {
      x = 0;
      board--;
    }
    if (board <= 0 || ITEM_SIZE.width > ShelfWidth) break;
    places.push({
      left: ShelfScale * (MARGIN.side + x),
      top: ShelfScale * (MARGIN.top + board * ShelfHeight - ITEM_SIZE.height),
      width: ShelfScale * ITEM_SIZE.width,
      height: ShelfScale * ITEM_SIZE.height,
    });
    x += ITEM_SIZE.width;
  }
  return places;
}

/** The boards themselves, as lines from the left. */
export const boardsOf = ({ ShelfCount, ShelfHeight, ShelfScale, ShelfWidth }: ShelfSize) =>
  Array.from({ length: ShelfCount }, (_, index) => ({
    left: ShelfScale * MARGIN.side,
    top: ShelfScale * (MARGIN.top + (index + 1) * ShelfHeight),
    width: ShelfScale * ShelfWidth,
  }));
