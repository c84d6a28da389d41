/**
 * The customer's technicians hand in coupons, and get the goods that these stand for. The salesman scans the coupons of one of
 * them, tells by serials which pieces he hands over, and confirms.
 */
import { toDMYString } from '../../base/dates.ts';
import { namesOf } from '../../base/names.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { Right } from '../../core/product/privileges.ts';
import { techniciansOf } from '../../core/product/technicians.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Position } from '../../data/device/findPosition.ts';
import type { CustomerUser } from '../../data/tables/loyalty.ts';
import { placeKey } from '../../documents/places.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import '../model/entries/messages.ts';
import { type PlacesOfItems, quantityAt, readVanPlaces } from '../../documents/vanPlaces.ts';
import { type Coupon, couponCodes, getCoupons, getUsedCoupons } from './queries.ts';
import { RedeemedItem } from './RedeemedItem.ts';
import { confirmRedemption } from './saveRedemption.ts';
import texts from './texts.ts';

const nameSearch = searchBy<CustomerUser>((technician) => namesOf(technician, 'CustomerUserName'));

/**
 * What has been scanned lives in the rows of `redemptionStore` alone. The coupons, the pieces and
 * their counts are read out of these rows each time, so a change to them needs no second record,
 * only `unsaved.keep()`.
 */
export class CouponTechnicianController extends ScreenController {
  readonly technicianStore = this.data.createStore<CustomerUser>();
  searchtext = '';
  /** Whose coupons are scanned. */
  selecteTechnicianData: CustomerUser | undefined;
  /** What he gets for them. */
  readonly redemptionStore = this.data.createStore<RedeemedItem>();

  /**
   * What the van holds, by item. It is read again when the panel changes and after each
   * redemption, as the checks in `#add` are only as good as this.
   */
  #van: PlacesOfItems = new Map();
  /**
   * Set by `initPanel` before the first page opens. Without a number the screen refuses to open.
   */
  #vou!: NumberedVoucher;
  /**
   * Stays undefined until a position is found, and a redemption is saved without one then.
   */
  #position: Position | undefined;

  readonly keypad = new UnitQuantity<RedeemedItem>(this, {
    itemStore: this.redemptionStore,
    title: (item) => this.text(texts.whichPieces, this.lan(item, 'ItemName')),
    about: (item) => this.text(texts.piecesChosen, item.CouponSelectedItemQty, item.CouponQty),
    fieldList: [
      {
        fieldName: 'CouponQty',
        fieldType: 'unitQty',
        title: texts.quantity,
        // The quantity is that of the coupons: only its pieces are asked for.
        confirm: () => false,
        disableNumpad: true,
        list: { feature: 'coupon', Serial: { confirm: this.confirmMissingCouponQtySerial } },
      },
    ],
  });

  readonly unsaved = new UnsavedWork(this, {
    // A coupon for two items stands in two rows, but its code is kept once. For pieces only the
    // keys of those chosen are kept.
    entered: () => ({
      codes: [...new Set(this.#coupons.map(({ CouponBarcode }) => CouponBarcode))],
      pieces: this.#pieces.filter(({ serial }) => serial.CouponQty > 0).map(({ key }) => key),
    }),
    isMissed: () => this.redemptionStore.totalCount > 0,
  });
  get #coupons(): readonly Coupon[] {
    return this.redemptionStore.allRows.flatMap(({ couponItemBarcodes }) => couponItemBarcodes);
  }
  /** What can be handed over piece by piece. */
  get #pieces() {
    // The item is part of the key, so that equal places of two items are not taken for each other.
    return this.redemptionStore.allRows.flatMap(({ couponItemSerial, ItemID }) =>
      couponItemSerial.map((serial) => ({ serial, key: `${ItemID} ${placeKey(serial)}` })),
    );
  }

  right = (): Right => ({ makes: ['COUPONREDEEM'] });

  async initPanel() {
    const { core, data, device, tolka } = this;
    const opened = await core.busy('LoadingItem', () =>
      data.transaction(async (tx) => ({
        technicians: await techniciansOf(tx, this.#customerId),
        van: await readVanPlaces(tx, this.#customerId),
        numbered: await tolka.getOwnerVou(tx, 'COUPONREDEEM'),
      })),
    );
    const { numbered, technicians, van } = opened;
    if (technicians.length === 0) return this.refuse('noTechnicians');
    if (!numbered.ok) return this.refuse(numbered.message);
    this.#vou = numbered.vou;
    this.#van = van;
    this.technicianStore.load(technicians);
    this.openPage({ name: 'technicians' });
    // Needs the technicians and the van loaded, since `#add` looks up the owner of a coupon in the
    // one and the stock in the other.
    await this.#goOn();
    // Nobody has to wait for it.
    this.run(async () => {
      const found = await device.getPosition({ silent: true });
      this.#position = found?.ok ? found.position : undefined;
    });
    return true;
  }

  /** The pieces that were chosen stay, as far as the van has them. */
  async onPanelChange(): Promise<void> {
    const { data, redemptionStore } = this;
    this.#van = await data.transaction((tx) => readVanPlaces(tx, this.#customerId));
    // The rows are loaded anew below, so the keypad must not stay open on one of the old ones.
    this.keypad.close();
    redemptionStore.load(
      redemptionStore.allRows.map((item) => item.beside(this.#van.get(item.ItemID) ?? [])),
    );
  }

  /** Takes up what a killed app has left, as far as it still holds. */
  async #goOn(): Promise<void> {
    // Has to be read before the first `#add`: that opens the technician's page, which empties the
    // rows and keeps this empty state over the old one.
    const { codes = [], pieces = [] } = this.unsaved.takeUp() ?? {};
    const { coupons, used } = await this.#find(codes);
    // Coupons redeemed in the meantime are left out without a message, and so are those that
    // `#add` objects to.
    for (const code of codes.filter((one) => !used.some(({ CouponBarcode }) => CouponBarcode === one))) {
      const ofCode = coupons.filter(({ CouponBarcode }) => CouponBarcode === code);
      if (ofCode.length > 0) this.#add(ofCode);
    }
    // Comes last, because the serials are there only once their items are. A kept key that fits
    // none of them is dropped.
    for (const { key, serial } of this.#pieces) if (pieces.includes(key)) serial.CouponQty = 1;
  }

  get #customerId(): number {
    return this.core.getIntSetting('VisitCustomerID', 0);
  }

  get NoOfScannedCoupons(): number {
    // Counts codes and not rows: a coupon that is good for two items is one coupon.
    return new Set(this.#coupons.map(({ CouponBarcode }) => CouponBarcode)).size;
  }

  geTitlebarSearchData(text: string): void {
    this.searchtext = text;
    // An empty text ends here, with all technicians in the list again.
    this.technicianStore.clearFilter();
    if (text) this.technicianStore.search(nameSearch(text));
  }

  onTechnicianListItemTap({ record }: Pick<RecordTap<CustomerUser>, 'record'>): void {
    this.showRedemptionScreen(record);
  }

  showRedemptionScreen(technician: CustomerUser): void {
    // Nothing of the technician before may be left, or his coupons would be redeemed for this one.
    this.resetData();
    this.selecteTechnicianData = technician;
    this.openPage({
      name: 'redemption',
      titlebar: { title: texts.redemption, subtitle: this.lan(technician, 'CustomerUserName') },
      confirmContainer: () => this.#giveUp(),
    });
  }

  /** Asks before anything is forgotten. */
  async #giveUp(): Promise<boolean> {
    const mayGo = await this.unsaved.mayGiveUp();
    if (mayGo) this.resetData();
    return mayGo;
  }

  resetData(): void {
    this.redemptionStore.load([]);
    // After the rows are emptied, since `keep` reads them: this way a restart brings nothing back.
    this.unsaved.keep();
  }

  #keys: Record<string, () => unknown> = {
    barcode: () => this.device.showBarcodeScanner(),
    reset: () => this.#giveUp(),
    Confirm: () => this.#confirm(),
  };

  async onRedemptionLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    await this.#keys[key]?.();
  }

  async onRedemptionListItemTap({ record }: Pick<RecordTap<RedeemedItem>, 'record'>): Promise<void> {
    // Items without serials have no pieces to choose from.
    if (record.isSerial) await this.#choosePieces(record);
  }

  // Scans -----------------------------------------------------------------------------------------------------------

  async readBarcode(scan: string): Promise<void> {
    // One scan may hold several codes.
    const { coupons, used } = await this.#find(couponCodes(scan));
    // One may be good for several items: it is taken for all of them, or not at all.
    for (const code of new Set(coupons.map(({ CouponBarcode }) => CouponBarcode))) {
      const before = used.find(({ CouponBarcode }) => CouponBarcode === code);
      const objection = before
        ? (['CouponUsed', code, toDMYString(before.CouponRedeemDate)] as const)
        : this.#add(coupons.filter(({ CouponBarcode }) => CouponBarcode === code));
      // The first objection ends the scan. Coupons of the same scan that came before it stay
      // added.
      if (objection) return this.core.showMessage(objection[0], objection.slice(1));
    }
    // No coupon has this code. It can still be the serial of a piece, but only while the keypad is
    // open on an item.
    if (coupons.length > 0) return;
    if (this.keypad.itemRecord) await this.#readSerial(this.keypad.itemRecord, scan);
    else await this.core.showMessage('CouponBarcodeInvalid');
  }

  #find(codes: readonly string[]) {
    return this.data.transaction(async (tx) => ({
      coupons: await getCoupons(tx, codes),
      used: await getUsedCoupons(tx, codes),
    }));
  }

  /** Answers what stands in the way. The same coupon comes once for each of its items. */
  #add(coupons: readonly Coupon[]): readonly [message: string, ...params: string[]] | undefined {
    // Expects at least one row, all of the same code. Both callers see to that.
    const [{ CouponBarcode, CustomerUserID }] = coupons as [Coupon];
    // A coupon scanned in the list of technicians opens the page of its owner, so nobody has to be
    // chosen first.
    if (this.page?.name !== 'redemption') {
      const owner = this.technicianStore.allRows.find((one) => one.CustomerUserID === CustomerUserID);
      if (!owner) return ['InvalidBarcode', CouponBarcode];
      this.showRedemptionScreen(owner);
    }
    if (CustomerUserID !== this.selecteTechnicianData?.CustomerUserID) return ['CouponForOtherTech'];
    const { allRows } = this.redemptionStore;
    const isScanned = allRows.some(({ couponItemBarcodes }) =>
      couponItemBarcodes.some((one) => one.CouponBarcode === CouponBarcode),
    );
    if (isScanned) return ['AlreadyScannedBarcode'];
    const found = coupons.map((coupon) => {
      const places = this.#van.get(coupon.ItemID) ?? [];
      const item = allRows.find(({ ItemID }) => ItemID === coupon.ItemID) ?? new RedeemedItem(coupon, places);
      // Counts what was scanned before as well: with 5 in the van and 3 already due, a coupon for
      // 2 passes and one for 3 does not. A service needs no stock.
      const isThere = coupon.ItemIsService || quantityAt(places) >= item.CouponQty + coupon.CouponQty;
      return { coupon, item, isThere };
    });
    const missing = found.find(({ isThere }) => !isThere);
    if (missing) return ['VanHoldsLess', this.lan(missing.coupon, 'ItemName')];
    // Nothing is changed before this point, so a coupon that lacks one of its items leaves no
    // trace on the others.
    for (const { coupon, item } of found) item.couponItemBarcodes.push(coupon);
    // The set drops items that were in the list already and keeps the order in which they came.
    this.redemptionStore.load([...new Set([...allRows, ...found.map(({ item }) => item)])]);
    this.unsaved.keep();
    return undefined;
  }

  // Pieces ----------------------------------------------------------------------------------------------------------

  async #readSerial(item: RedeemedItem, scan: string): Promise<void> {
    const index = item.couponItemSerial.findIndex(({ ItemBatch }) => ItemBatch === scan);
    if (index < 0) await this.core.showMessage('InvalidSerial');
    else this.confirmMissingCouponQtySerial(item, index, 1);
  }

  confirmMissingCouponQtySerial(item: RedeemedItem, index: number, quantity: number): Answer {
    const serial = item.couponItemSerial[index]!;
    const change = quantity - serial.CouponQty;
    // Only the change counts: with 2 of 3 chosen, one more makes 3 and passes, and the next would
    // make 4 and is refused. Putting a piece back is possible at any time.
    if (change > 0 && item.CouponSelectedItemQty + change > item.CouponQty)
      return this.refuse('SelectedQtyExceedRequired');
    serial.CouponQty = quantity;
    this.unsaved.keep();
    return true;
  }

  #choosePieces(item: RedeemedItem): Promise<boolean> {
    return this.keypad.ask(item, 'CouponQty', { feature: 'coupon' });
  }

  // The end ---------------------------------------------------------------------------------------------------------

  async #confirm(): Promise<void> {
    const { app, core, data, redemptionStore } = this;
    if (redemptionStore.totalCount === 0) return core.showMessage('SelectCouponToRedeem');
    // Looks again from the start after each answer, as an item may still lack pieces. Leaving the
    // keypad ends the confirmation, and what was chosen stays.
    for (;;) {
      const missing = redemptionStore.allRows.find(({ isMissingSerials }) => isMissingSerials);
      if (!missing) break;
      if (!(await this.#choosePieces(missing))) return;
    }
    const saved = await confirmRedemption(app, {
      CustomerID: this.#customerId,
      CustomerUserID: this.selecteTechnicianData!.CustomerUserID,
      items: redemptionStore.allRows,
      vou: this.#vou,
      position: this.#position,
      whenSaved: this.unsaved.saved,
    });
    // Not saved: coupons and pieces stay on the screen for another try.
    if (!saved) return;
    // Comes before the page closes: with no rows left there is nothing to miss, and so nothing to
    // ask about.
    this.resetData();
    // The goods handed over have left the van, so the next technician's coupons need a fresh
    // reading.
    const [technicians, van] = await data.transaction((tx) =>
      Promise.all([techniciansOf(tx, this.#customerId), readVanPlaces(tx, this.#customerId)]),
    );
    this.#van = van;
    this.technicianStore.load(technicians);
    await this.closePage();
    await core.showMessage('CouponsRedeemed', [saved.VouNumber]);
  }
}
