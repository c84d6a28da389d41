/**
 * Where the van has too few gifts, goods for sale are given away in their place: so many packs of sugar make a mug. They leave the
 * stock as what they were, and come into it as gifts, state by state.
 */
import type { SellingMapping } from '../../../data/tables/deliveries.ts';
import { placeKey, type StockPlace } from '../../../documents/places.ts';
import type { Voucher } from '../Voucher.ts';

export interface Conversion {
  mapping: SellingMapping;
  /** How many gifts the van had before. */
  giftStock: number;
  parts: readonly ConvertedPart[];
}

export interface ConvertedPart {
  /** Where the goods for sale lay, with what was there, and where the gifts are. */
  from: StockPlace;
  to: StockPlace;
  sellingQty: number;
  giftQty: number;
}

/** How many are taken for so many gifts: as few as make whole gifts. */
function neededFor({ SellingItemQty, GiftItemQty }: SellingMapping, gifts: number): number {
  const fewest = Math.ceil((SellingItemQty * gifts) / GiftItemQty);
  const isWhole = (fewest * GiftItemQty) % SellingItemQty === 0;
  return isWhole ? fewest : SellingItemQty * Math.ceil(gifts / GiftItemQty);
}

/** Nothing when the goods for sale do not make whole gifts, or are too few. */
export function convert(
  voucher: Voucher,
  mapping: SellingMapping,
  gifts: number,
  /** Stands as the batch of goods that have none. */
  noBatch: string,
): Conversion | undefined {
  const { SellingItemID, SellingItemQty, GiftItemID, GiftItemQty } = mapping;
  const parts: ConvertedPart[] = [];
  let left = neededFor(mapping, gifts);
  for (const from of voucher.places.Invoice.get(SellingItemID) ?? []) {
    const sellingQty = Math.min(left, from.ExistQty);
    if (sellingQty <= 0) continue;
    const giftQty = (sellingQty * GiftItemQty) / SellingItemQty;
    if (!Number.isInteger(giftQty)) return undefined;
    const to = { ...from, BatchID: 0, ItemBatch: noBatch, ExistQty: 0, ExistCWQty: 0 };
    parts.push({ from, to, sellingQty, giftQty });
    left -= sellingQty;
  }
  return left > 0 ? undefined : { mapping, giftStock: voucher.line(GiftItemID)?.VanQty ?? 0, parts };
}

/** So the van's stock looks to the voucher from now on. It changes for good when the voucher is saved. */
export function takeConversion(
  voucher: Voucher,
  { mapping: { SellingItemID, GiftItemID }, parts }: Conversion,
): void {
  for (const { from, to, sellingQty, giftQty } of parts) {
    move(voucher, SellingItemID, from, -sellingQty);
    move(voucher, GiftItemID, to, giftQty);
  }
}

function move(voucher: Voucher, ItemID: number, place: StockPlace, quantity: number): void {
  const places = new Map(voucher.places.Invoice);
  const known = places.get(ItemID) ?? [];
  const isHere = (one: StockPlace) => placeKey(one) === placeKey(place);
  const before = known.find(isHere);
  const changed = { ...(before ?? place), ExistQty: (before ?? place).ExistQty + quantity };
  places.set(ItemID, before ? known.map((one) => (isHere(one) ? changed : one)) : [...known, changed]);
  voucher.places.Invoice = places;
  const line = voucher.line(ItemID);
  if (line) Object.assign(line, { VanQty: line.VanQty + quantity });
}
