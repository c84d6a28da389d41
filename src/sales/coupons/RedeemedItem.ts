/** An item of a redemption: the coupons that were scanned for it, and the serials of the pieces that their holder gets. */
import { sumOf } from '../../base/arrays.ts';
import type { Item } from '../../data/tables/items.ts';
import { type StockPlace, trackingOf } from '../../documents/places.ts';
import type { Coupon } from './queries.ts';

/** A piece in the van; its quantity is 1 once it is chosen. */
export interface SerialEntry extends StockPlace {
  CouponQty: number;
}

// The keypad finds the units and the kind of the item beside its quantity.
export interface RedeemedItem extends Item {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the constructor copies them
export class RedeemedItem {
  /** By their codes: each counts once. */
  readonly couponItemBarcodes: Coupon[] = [];
  readonly couponItemSerial: readonly SerialEntry[];

  constructor({ CouponQty, ...item }: Coupon, places: readonly StockPlace[]) {
    Object.assign(this, item);
    this.couponItemSerial = this.isSerial ? places.map((place) => ({ ...place, CouponQty: 0 })) : [];
  }

  /** The same, with the pieces that the van has now. */
  beside(places: readonly StockPlace[]): RedeemedItem {
    const item = new RedeemedItem(this.couponItemBarcodes[0]!, places);
    item.couponItemBarcodes.push(...this.couponItemBarcodes);
    for (const serial of item.couponItemSerial) {
      const before = this.couponItemSerial.find(({ ItemBatch }) => ItemBatch === serial.ItemBatch);
      serial.CouponQty = before?.CouponQty ?? 0;
    }
    return item;
  }

  get isSerial(): boolean {
    return trackingOf(this) === 'Serial';
  }

  /** What all its coupons stand for. */
  get CouponQty(): number {
    return sumOf(this.couponItemBarcodes, ({ CouponQty }) => CouponQty);
  }

  /** Of that, what is told by serials. */
  get CouponSelectedItemQty(): number {
    return sumOf(this.couponItemSerial, ({ CouponQty }) => CouponQty);
  }

  get isMissingSerials(): boolean {
    return this.isSerial && this.CouponSelectedItemQty !== this.CouponQty;
  }
}
