/**
 * Records a redemption: the coupons are used up, and their goods leave the van, in one transaction. It looks once more whether
 * one of them has been used meanwhile. So nobody gets goods twice for a coupon, however often it is confirmed.
 */
import type { App } from '../../app.ts';
import { toDMYString } from '../../base/dates.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { redeemedCoupons } from '../../core/product/documentCounts.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Position } from '../../data/device/findPosition.ts';
import { type PlacedQuantities, placeKey, placesOf, type StockPlace } from '../../documents/places.ts';
import { quantityAt, readVanPlaces } from '../../documents/vanPlaces.ts';
import '../model/save/messages.ts';
import { getUsedCoupons } from './queries.ts';
import type { RedeemedItem } from './RedeemedItem.ts';

/**
 * What the controller hands over for saving. The items carry both the coupons and the chosen
 * serials, so quantities are derived from them and not passed separately.
 */
export interface Redemption {
  CustomerID: number;
  /** The technician. */
  CustomerUserID: number;
  items: readonly RedeemedItem[];
  vou: NumberedVoucher;
  position: Position | undefined;
  /**
   * Runs inside the transaction once everything is written, so what it does through tx belongs to
   * the same save.
   */
  whenSaved?: (tx: Transaction) => void;
}

/** Answers the number that it has got; nothing when it was refused, and the user knows why. */
export function confirmRedemption(app: App, redemption: Redemption): Promise<NumberedVoucher | undefined> {
  const { core, tolka } = app;
  const { CustomerID, CustomerUserID, items, position } = redemption;
  const coupons = items.flatMap(({ couponItemBarcodes }) => couponItemBarcodes);
  // A coupon for two items appears twice in coupons but once here. It then gives two detail rows,
  // while NoOfCoupons is 1.
  const codes = [...new Set(coupons.map(({ CouponBarcode }) => CouponBarcode))];
  return tolka.saveDocument(async (tx, save) => {
    const [used] = await getUsedCoupons(tx, codes);
    // One used coupon refuses the whole redemption. Nothing below looks at it again, so the
    // refusal has to end the callback.
    if (used) save.refuse('CouponUsed', used.CouponBarcode, toDMYString(used.CouponRedeemDate));
    // The stock is read in the transaction that also reduces it, because it may have changed since
    // the coupons were scanned.
    const van = await readVanPlaces(tx, CustomerID);
    const goods = items.flatMap((item) => {
      const places = takenFrom(item, van.get(item.ItemID) ?? []);
      if (!places) return save.refuse('VanHoldsLess', core.lan(item, 'ItemName'));
      return places.map(({ ItemStatusID, BatchID, ItemBatch, TotalQty, TotalCWQty }) => ({
        place: { ItemID: item.ItemID, ItemStatusID, BatchID, ItemBatch },
        TotalQty,
        TotalCWQty,
      }));
    });

    // The number is taken after the checks, so a refused redemption gets none. The header, details
    // and items share it as their key.
    const vou = await save.takeNumber(redemption.vou);
    const document = { CouponRedeemType: vou.VouTypeID, CouponRedeemNumber: vou.VouNumber };
    await save.insertData({
      bfruCouponRedeemHeader: [
        {
          ...document,
          CouponRedeemSerial: vou.CurrentSerial,
          CouponRedeemBarcode: vou.VouBarcode,
          ...save.madeBy,
          CustomerID,
          CustomerUserID,
          CouponRedeemStatusID: 'A',
          CouponRedeemDate: save.date,
          CouponRedeemFiscDate: save.fiscDate,
          NoOfCoupons: codes.length,
          Latitude: position?.latitude ?? null,
          Longitude: position?.longitude ?? null,
        },
      ],
      bfruCouponRedeemDetail: coupons.map(({ CouponBarcode, CouponQty, ItemID }) => ({
        ...document,
        CouponBarcode,
        ItemID,
        CouponQty,
      })),
      bfruCouponRedeemItem: goods.map(({ place, TotalQty }) => ({
        ...document,
        ...place,
        ItemQty: TotalQty,
      })),
    });
    // The quantities are negative because the goods leave: 4 pieces handed over are posted as -4.
    await tolka.moveVanStock(
      tx,
      vou,
      goods.map(({ place, TotalQty, TotalCWQty }) => ({ ...place, Qty: -TotalQty, CWQty: -TotalCWQty })),
    );
    await save.post([redeemedCoupons(vou, CustomerUserID, codes.length)]);
    redemption.whenSaved?.(tx);
    return vou;
  });
}

/** The chosen serials; of other goods what expires first. Nothing when the van holds less by now. */
function takenFrom(
  item: RedeemedItem,
  places: readonly StockPlace[],
): readonly PlacedQuantities[] | undefined {
  // A service has no stock to leave the van. The empty list means success with nothing to move,
  // whereas undefined means a shortage.
  if (item.ItemIsService) return [];
  // Pieces are matched by place key against the stock just read, so a chosen serial that has left
  // the van drops out and the quantity falls short.
  const chosen = new Set(item.couponItemSerial.filter(({ CouponQty }) => CouponQty > 0).map(placeKey));
  const offered = item.isSerial ? places.filter((place) => chosen.has(placeKey(place))) : places;
  if (quantityAt(offered) < item.CouponQty) return undefined;
  // Converts the quantity into whole pieces by the nominal quantity of one: 10 at 2.5 each gives
  // 4. Without a nominal quantity, or with 0, there are no pieces to count.
  const pieces = item.ItemCWNominalQty ? Math.round(item.CouponQty / item.ItemCWNominalQty) : 0;
  const wanted = {
    ItemQty: item.CouponQty,
    BonusQty: 0,
    ProQty: 0,
    ItemCWQty: pieces,
    ItemBonusCWQty: 0,
    ItemProCWQty: 0,
  };
  // Places from which nothing is taken are dropped, so they add neither an item row nor a stock
  // movement.
  return placesOf(offered, wanted, undefined).filter(({ TotalQty }) => TotalQty > 0);
}
