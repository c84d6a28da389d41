/**
 * A customer hands in coupons of a booklet that he has paid for, and gets the goods that they are good for. The salesman reads the
 * coupons, sees what they come to, and confirms.
 */
import { plainDigits } from '../../base/fold.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import { searchBy } from '../../kit/search.ts';
import { type Coupon, type CouponItem, getCoupon, getUsedCoupons } from './queries.ts';
import { saveDelivery } from './saveDelivery.ts';
import texts from './texts.ts';

const itemSearch = searchBy<CouponItem>((item) => [
  item.ItemNumber,
  ...([1, 2, 3, 4] as const).map((number) => item[`ItemNameLan${number}`]),
]);

export class WaterDeliveryController extends ScreenController {
  /** As it is typed. */
  CouponSerial = '';
  searchtext = '';
  /** In the order in which they were read. */
  coupons: readonly Coupon[] = [];
  /** What they come to: a line for each item. */
  readonly WaterItemStore = this.data.createStore<CouponItem>();
  waterDeliveryVou!: NumberedVoucher;

  right = () => ({ makes: ['WATERDELIVERY'] });

  async initPanel(): Promise<unknown> {
    const { core, data, tolka } = this;
    if (await tolka.isHoliday()) return this.refuse('NoPrivilegeToAccess');
    const numbered = await core.busy('LoadingItem', () =>
      data.transaction((tx) => tolka.getOwnerVou(tx, 'WATERDELIVERY')),
    );
    if (!numbered.ok) return this.refuse(numbered.message);
    this.waterDeliveryVou = numbered.vou;
    return true;
  }

  geTitlebarSearchData(text: string): void {
    this.searchtext = text;
    this.WaterItemStore.clearFilter();
    if (text) this.WaterItemStore.search(itemSearch(text));
  }

  onWaterDeliveryHeaderLabelInput({ value }: Pick<LabelChange, 'value'>): void {
    this.CouponSerial = value;
  }

  async onWaterDeliveryHeaderLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'barcode') await this.device.showBarcodeScanner();
    if (key === 'Scan') await this.readBarcode(this.CouponSerial);
  }

  async onWaterDeliveryBottomLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'Confirm') await this.ConfirmWaterDelivery();
  }

  async readBarcode(text: string): Promise<void> {
    const serial = /^\d+$/.test(plainDigits(text).trim()) ? Number(plainDigits(text)) : -1;
    if (this.coupons.some((one) => one.GeneratedBookletCouponSerial === serial)) {
      return void (await this.refuseField('CouponSerial', 'CouponAlreadyScanned'));
    }
    const { coupon, isUsed } = await this.data.transaction(async (tx) => {
      const found = await getCoupon(tx, serial);
      return { coupon: found, isUsed: found && (await getUsedCoupons(tx, [found])).length > 0 };
    });
    if (!coupon) return void (await this.refuseField('CouponSerial', 'InvalidCouponSerial'));
    if (isUsed) return void (await this.refuseField('CouponSerial', 'BookletCouponUsed', [serial]));
    this.coupons = [...this.coupons, coupon];
    this.CouponSerial = '';
    this.WaterItemStore.load(itemsOf(this.coupons));
    this.geTitlebarSearchData(this.searchtext);
  }

  async ConfirmWaterDelivery(): Promise<void> {
    const { app, core, coupons, waterDeliveryVou: vou } = this;
    if ((await core.showConfirmMessage('ConfirmStockTaking', [coupons.length])) !== true) return;
    const CustomerID = core.getIntSetting('VisitCustomerID', 0);
    const saved = await core.busy('Loading', () => saveDelivery(app, { CustomerID, coupons, vou }));
    if (!saved) return;
    core.removePanel(this);
    core.tell('documentSaved', [
      saved.VouNumber,
      this.text(texts.WaterDelivery),
      this.text('ConfirmStockTaking', coupons.length),
    ]);
  }

  async onBackButtonTap(): Promise<boolean> {
    return this.coupons.length > 0 && (await this.core.showConfirmMessage('cancelOrder')) !== true;
  }
}

/** A line for each item, with what all coupons are good for. */
function itemsOf(coupons: readonly Coupon[]): CouponItem[] {
  const lines = new Map<number, CouponItem>();
  for (const item of coupons.flatMap(({ items }) => items)) {
    const ItemQty = (lines.get(item.ItemID)?.ItemQty ?? 0) + item.ItemQty;
    lines.set(item.ItemID, { ...item, ItemQty });
  }
  return [...lines.values()];
}
