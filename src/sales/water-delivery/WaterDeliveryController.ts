/**
 * A customer hands in coupons of a booklet that he has paid for, and gets the goods that they are good for. The salesman reads the
 * coupons, sees what they come to, and confirms.
 */
import { sumOf } from '../../base/arrays.ts';
import { plainDigits } from '../../base/fold.ts';
import { namesOf } from '../../base/names.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { confirmDocument } from '../../documents/confirmDocument.ts';
import { byItem } from '../../documents/places.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import { searchBy } from '../../kit/search.ts';
import { findCoupon, findUsedCoupon, type WaterCoupon, type WaterItem } from './queries.ts';
import { writeWaterDelivery } from './writeWaterDelivery.ts';

/**
 * Items are found by their number or by their names.
 */
const itemSearch = searchBy<WaterItem>((item) => [item.ItemNumber, ...namesOf(item, 'ItemName')]);

export class WaterDeliveryController extends ScreenController {
  /** The number of a coupon while it is typed. */
  CouponSerial = '';
  /** The coupons in the order in which they were read. */
  coupons: readonly WaterCoupon[] = [];
  /** What the coupons come to: a line for each item. */
  readonly WaterItemStore = this.data.createStore<WaterItem>();
  searchtext = '';
  /** The number that the delivery will get. */
  waterDeliveryVou!: NumberedVoucher;

  /**
   * Only the serials are kept, and initPanel looks up the coupons and their items afresh. A number
   * that is merely typed is not part of it, and work counts as missed from the first coupon on.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({
      serials: this.coupons.map(({ GeneratedBookletCouponSerial }) => GeneratedBookletCouponSerial),
    }),
    isMissed: () => this.coupons.length > 0,
  });

  right = (): Right => ({ makes: ['WATERDELIVERY'] });

  /**
   * A holiday or a missing document number ends the opening before kept work is taken up. After
   * that the kept coupons are put back, and the screen opens with them.
   */
  async initPanel(): Promise<unknown> {
    const { core, data, tolka } = this;
    if (tolka.isHoliday()) return this.refuse('NoPrivilegeToAccess');
    const numbered = await core.busy('LoadingItem', () =>
      data.transaction((tx) => tolka.getOwnerVou(tx, 'WATERDELIVERY')),
    );
    if (!numbered.ok) return this.refuse(numbered.message);
    this.waterDeliveryVou = numbered.vou;
    // Without kept work the list is empty and the loop below does nothing.
    const { serials = [] } = this.unsaved.takeUp() ?? {};
    await data.transaction(async (tx) => {
      // One after the other, so that the coupons return in the order in which they were read. One
      // that is no longer found, or is used by now, drops out without a message: of 5001 and 5002,
      // with 5001 used since, only 5002 is taken.
      for (const serial of serials) {
        const coupon = await findCoupon(tx, serial);
        // Goods may have been delivered for it elsewhere.
        if (coupon && !(await findUsedCoupon(tx, [coupon]))) this.#take(coupon);
      }
    });
    return true;
  }

  onWaterDeliveryHeaderLabelInput({ value }: Pick<LabelChange, 'value'>): void {
    this.CouponSerial = value;
  }

  async onWaterDeliveryHeaderLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'barcode') await this.device.showBarcodeScanner();
    if (key === 'Scan') await this.readBarcode(this.CouponSerial);
  }

  /** Takes a coupon that was scanned or typed. */
  async readBarcode(text: string): Promise<void> {
    const serial = plainDigits(text).trim();
    const [coupon, used] = await this.data.transaction(async (tx) => {
      // Only plain digits get as far as the query. An empty field or a text such as 'water' leaves
      // the coupon undefined, which is refused below like a number that nobody knows.
      const found = /^\d+$/.test(serial) ? await findCoupon(tx, Number(serial)) : undefined;
      return [found, found && (await findUsedCoupon(tx, [found]))];
    });
    if (!coupon) return this.refuseField('CouponSerial', 'InvalidCouponSerial');
    const { GeneratedBookletCouponSerial: number } = coupon;
    // Without this check a coupon read twice would count twice in the sums and be written twice.
    // It comes before the check for use, so a coupon that is in the list is reported as scanned.
    if (this.coupons.some((one) => one.GeneratedBookletCouponSerial === number))
      return this.refuseField('CouponSerial', 'CouponAlreadyScanned');
    if (used) return this.refuseField('CouponSerial', 'BookletCouponUsed', [number]);

    // Reached only by a coupon that passed every check above.
    this.CouponSerial = '';
    this.#take(coupon);
    // Must follow #take, since what is kept is drawn from the coupons as they stand now.
    this.unsaved.keep();
  }

  /**
   * Adds a coupon without checking it: callers have to rule out duplicates and used ones first.
   * The array is replaced, not changed, so a list that ConfirmWaterDelivery already holds stays as
   * it was.
   */
  #take(coupon: WaterCoupon): void {
    this.coupons = [...this.coupons, coupon];
    // The lines are built anew from all coupons. Each takes its fields from the first entry of the
    // item, with the quantity replaced by the sum: three coupons of 6 make one line of 18.
    const items = byItem(this.coupons.flatMap(({ items }) => items));
    this.WaterItemStore.load(
      [...items.values()].map((all) => ({ ...all[0]!, ItemQty: sumOf(all, ({ ItemQty }) => ItemQty) })),
    );
    // Applies the search in use to the newly loaded lines as well.
    this.geTitlebarSearchData(this.searchtext);
  }

  /**
   * The old filter goes first, so that an emptied search text brings back all the lines.
   */
  geTitlebarSearchData(text: string): void {
    this.searchtext = text;
    this.WaterItemStore.clearFilter();
    if (text) this.WaterItemStore.search(itemSearch(text));
  }

  async onWaterDeliveryBottomLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'Confirm') await this.ConfirmWaterDelivery();
  }

  async ConfirmWaterDelivery(): Promise<void> {
    // The list is held from here on, so the number in the question and the lines that are written
    // come from the same coupons.
    const { app, coupons } = this;
    await confirmDocument(this, {
      vou: this.waterDeliveryVou,
      total: () => this.text('ConfirmStockTaking', coupons.length),
      question: { message: 'ConfirmStockTaking', params: [coupons.length] },
      // The voucher written is the one handed in by confirmDocument, not the one read from
      // waterDeliveryVou here. Use is checked once more inside this transaction.
      write: (tx, save, { vou }) => writeWaterDelivery(app, tx, save, vou, coupons),
    });
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}
