/**
 * At a shop a merchandiser lists goods that the vendor takes back: an item, why it goes back, and how much. The salesman who comes next takes them in
 * with his return.
 */
import type { TemplateResult } from 'lit';
import { readVendorPrices, type UnitPrices } from '../../core/product/customerPrices.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { DeliveryDetails, NO_DETAILS, type NotedDetails } from '../../documents/DeliveryDetails.ts';
import { fitsEInvoices, tooManyDecimals } from '../../documents/eInvoicePrices.ts';
import { ItemList, listKeys } from '../../documents/ItemList.ts';
import {
  askLineOfBusiness,
  hasOneLineOfBusiness,
  readLinesOfBusiness,
} from '../../documents/lineOfBusiness.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import { ReturnReasons } from '../../documents/returnReasons.ts';
import { sendNow } from '../../documents/sendNow.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import { ShopCheckController } from '../ShopCheckController.ts';
import type { CorrectedCheck, SavedLine } from '../shopChecks.ts';
import { ReasonsPage } from './ReasonsPage.ts';
import { readVendorGoods } from './readVendorGoods.ts';
import { SummaryPage } from './SummaryPage.ts';
import { readVendorReturn, type SavedReturn, writeVendorReturn } from './savedReturn.ts';
import texts from './texts.ts';
import { type KeptGoods, type VendorItem, VendorReturn } from './VendorReturn.ts';

/**
 * Type and number belong together and name one saved return. The RTV values are a start for a new
 * return; the details of a saved one, or those kept from a killed app, go before them.
 */
interface ReturnToVendorConfig {
  /** Names a saved return that is to be corrected. */
  ReturnToVendorType?: number;
  ReturnToVendorNumber?: string;
  CustomerID?: number | null;
  /** What is noted at first. */
  RTVRefNo?: string | null;
  RTVReferenceDate?: string | null;
  RTVNote?: string | null;
}

/** What outlives a killed app. */
interface KeptReturn {
  /**
   * Null when no line was chosen; the list is not filtered then.
   */
  lineOfBusiness: number | null;
  goods: readonly KeptGoods[];
  details: NotedDetails;
}

/** The value of `ReturnToVendorReferenceMode` with which the customer's number has to be there. */
const NEEDS_REFERENCE = 2;
/** The values of `DeliveryPersonSelectionMode` with which it has to be said who fetches the goods. */
const NEED_PERSON = [2, 5, 6, 9];

/**
 * The checks get the screen itself, so they look at the goods and prices of the moment they are
 * run.
 */
interface Facts {
  screen: ReturnToVendorController;
}

const isEntered: Check<Facts> = ({ screen }) =>
  screen.goods.lines.length === 0 ? { message: 'EnterQty' } : undefined;

/**
 * Names the first thing that is in the way and leads to the item concerned. Whatever explain
 * results in becomes false, so a visit to that page does not by itself settle the check.
 */
const isClear: Check<Facts> = ({ screen }) => {
  const { unclear } = screen.goods;
  return (
    unclear && { message: unclear.unclear!, ask: () => screen.reasons.explain(unclear).then(() => false) }
  );
};

/**
 * Gathers all items with unfit prices, so that one message can name them together.
 */
const hasFitPrices: Check<Facts> = ({ screen }) => {
  const { app, goods, priceOf } = screen;
  const unfit = goods.entered.filter((item) => !fitsEInvoices(app, item, priceOf(item.ItemID)));
  return unfit.length > 0 ? tooManyDecimals(app, unfit) : undefined;
};

/**
 * An empty return is reported before its contents are looked at. The same checks run on the way to
 * the summary and again before saving, as an item can be corrected from the summary.
 */
const checks = [isEntered, isClear, hasFitPrices];

/**
 * offer fills goods, shop and priceOf before it opens the first page, so nothing may use them
 * earlier. The item list leads to the reasons page, where goods change; the summary shows the same
 * goods, and confirmRTV writes them. What has to survive a killed app goes out through kept and
 * comes back as the argument of offer.
 */
export class ReturnToVendorController extends ShopCheckController<KeptReturn, ReturnToVendorConfig> {
  readonly code = 'RETURNTOVENDOR';
  goods!: VendorReturn;
  shop!: Customer;
  /**
   * Replaced whenever prices are read again. Call it through the screen instead of holding on to
   * the function.
   */
  priceOf!: (itemId: number) => UnitPrices;
  /** The return that is corrected, as it was. */
  saved: SavedReturn | undefined;
  readonly details = new DeliveryDetails(this, {
    customer: () => this.CustomerID,
    // Without the setting the value is 1, and no reference is asked for.
    isReferenceNeeded: () => this.tolka.getSetting('ReturnToVendorReferenceMode', 1) === NEEDS_REFERENCE,
    needPerson: NEED_PERSON,
    onChange: () => this.unsaved.keep(),
  });

  readonly items: ItemList<VendorItem, ReturnToVendorController> = new ItemList<
    VendorItem,
    ReturnToVendorController
  >(this, {
    // The goods do not exist yet when this list is made, so they are looked up at each call.
    all: () => this.goods.items,
    isEntered: (item) => this.goods.quantityOf(item) > 0,
    entered: () => this.goods.entered,
    // Quantities are typed on the page of an item.
    keypad: { fieldList: [] },
    open: (item) => this.reasons.open(item),
    // An item without a line of business is left out as soon as a line is chosen.
    filters: () => (this.lineOfBusiness === null ? [] : [this.#isOfLine]),
    row: (item) => ({ quantity: this.utils.unitCounts(item, this.goods.quantityOf(item)) }),
    figure: () => this.figure,
    next: () => this.showSummary(),
    actions: () => itemActions,
  });
  readonly reasons = new ReasonsPage(this);
  readonly summary = new SummaryPage(this);

  readonly #isOfLine = ({ LineOfBusinessID }: VendorItem) => LineOfBusinessID === this.lineOfBusiness;

  /**
   * Whatever is added here also has to be taken up again in offer, or it is lost after a restart.
   */
  get kept(): KeptReturn {
    return { lineOfBusiness: this.lineOfBusiness, goods: this.goods.kept, details: this.details.noted };
  }

  /** How much there is, and what it is worth. */
  get figure(): [name: string, value: TemplateResult] {
    const { entered, total } = this.goods;
    return [this.text('itemCount', entered.length), this.utils.money(total)];
  }

  /**
   * The order matters: prices need the shop, the goods need to know what was saved, the earlier
   * reasons need the goods, and the list needs the line of business for its filter.
   */
  async offer(kept?: KeptReturn): Promise<unknown> {
    const { corrected, CustomerID, data, details, items } = this;
    const shop = await data.transaction((tx) => this.tolka.getCustomer(tx, CustomerID));
    if (!shop) return this.refuse('CustomerNotHere');
    this.shop = shop;
    // Stays undefined for a new return, and that is how the rest of the screen tells the two
    // apart.
    this.saved =
      corrected && (await data.transaction((tx) => readVendorReturn(tx, corrected.type, corrected.number)));
    // Refused without a message: she was asked for a line and chose none.
    if (!(await this.#knowsLineOfBusiness(kept))) return this.refuse();
    // Work from before a restart goes before the saved return, which goes before an empty start.
    await this.#load(kept?.goods ?? this.saved?.goods ?? []);
    await details.load(kept?.details, this.saved?.details ?? this.#notedBefore);
    if (corrected) await this.#keepReasons(corrected);
    await items.load();
    if (items.store.rows.length === 0) return this.refuse('NoLOBItems');
    this.openPage({ name: 'items', titlebar: this.titlebar });
    return true;
  }

  /**
   * Looks at all goods that were loaded, whether the line of business shows them or not.
   */
  protected override isShown({ ItemID }: SavedLine): boolean {
    return this.goods.items.some((item) => item.ItemID === ItemID);
  }

  get #notedBefore(): NotedDetails {
    const { RTVNote = null, RTVReferenceDate = null, RTVRefNo = null } = this.config;
    return { ...NO_DETAILS, note: RTVNote, referenceDate: RTVReferenceDate, reference: RTVRefNo };
  }

  /**
   * Kept work decides even if its line is null; it does not fall back to the saved one. A new
   * return asks, if the settings call for one line. A shop without lines goes on with null, but
   * with two lines and no choice the answer is false.
   */
  async #knowsLineOfBusiness(kept?: KeptReturn): Promise<boolean> {
    const { data, saved, tolka } = this;
    this.lineOfBusiness = kept ? kept.lineOfBusiness : (saved?.header.LOBID ?? null);
    if (kept || saved || !hasOneLineOfBusiness(tolka)) return true;
    const lines = await data.transaction((tx) => readLinesOfBusiness(tx, this.CustomerID));
    const chosen = await askLineOfBusiness(this, lines);
    this.lineOfBusiness = chosen?.LOBID ?? null;
    return lines.length === 0 || chosen !== undefined;
  }

  async #load(kept: readonly KeptGoods[]): Promise<void> {
    const { core, CustomerID, data, saved, utils } = this;
    // The saved goods are read too, even if the kept ones no longer hold them, because a reset
    // goes back to them. An item in both counts once in the set.
    const ids = [...kept, ...(saved?.goods ?? [])].map(({ ItemID }) => ItemID);
    const goods = await core.busy('LoadingItem', () =>
      data.transaction(async (tx) => {
        await this.#readPrices(tx);
        return readVendorGoods(tx, CustomerID, new Set(ids));
      }),
    );
    // Goes through the field at each call, so prices that are read again while saving reach the
    // total of these goods.
    const priceOf = (itemId: number) => this.priceOf(itemId).ItemPriceUnit1;
    this.goods = new VendorReturn({ ...goods, priceOf, toMoney: (value) => utils.toMoney(value) }, kept);
  }

  async #readPrices(tx: Transaction): Promise<void> {
    this.priceOf = await readVendorPrices(this.app, tx, this.shop);
  }

  /** Why they went back was said then. */
  async #keepReasons({ number, type }: CorrectedCheck): Promise<void> {
    // Takes the lines as they were saved, not as they stand after a restart. An approval was given
    // for those quantities, and the new ones are measured against them.
    const { app, asker, CustomerID, goods, saved } = this;
    const before = goods.with(saved!.goods);
    const reasons = new ReturnReasons(app, asker.approvals, { CustomerID, lines: linesOf(before) });
    await this.data.transaction((tx) => reasons.takeUp(tx, { VouTypeID: type, VouNumber: number }));
  }

  /** A scan opens what it finds, in the unit that was scanned. */
  async readBarcode(code: string): Promise<void> {
    const { items, page } = this;
    // A scan is ignored here, as goods are not entered on the summary.
    if (page?.name === 'summary') return;
    const found = await items.scan(code);
    if (!found) return items.refuseScan(code);
    // The quantity of another item is settled first.
    if (page?.name === 'reasons' && !(await this.reasons.leave())) return;
    // Unit 3 opens the field ItemUnitID3. Without a unit the page is told none.
    this.reasons.open(found.item, found.unit && `ItemUnitID${found.unit}`);
  }

  /**
   * On the summary the text searches its own list. Elsewhere it is noted for the reasons page, and
   * undefined is returned.
   */
  geTitlebarSearchData(text: string): unknown {
    if (this.page?.name === 'summary') return this.summary.items.lookFor(text);
    this.reasons.typed = text;
    return undefined;
  }

  async reset(): Promise<void> {
    if ((await this.core.showConfirmMessage('ResetRTV')) !== true) return;
    // Back to the saved goods when correcting, to nothing for a new return. It is kept at once, so
    // a restart does not bring back what was given up.
    this.goods.restore(this.saved?.goods ?? []);
    this.unsaved.keep();
    await this.items.startAgain();
  }

  async showSummary(): Promise<void> {
    if (await agree(checks, { screen: this }, this.asker)) await this.summary.open();
  }

  /**
   * Both keys save in the same way; isSent adds the sending afterwards. The reasons are built anew
   * from the present lines, because the goods may have changed since the last attempt. The
   * signature is tied to the goods as they are now, so other goods need another one.
   */
  async confirmRTV(isSent: boolean): Promise<void> {
    const { app, asker, CustomerID, details, goods, lineOfBusiness: LOBID, saved } = this;
    const reasons = new ReturnReasons(app, asker.approvals, { CustomerID, lines: linesOf(goods) });
    await this.save<Facts>({
      // A function, so that it can be worked out again after new prices: 4 pieces agreed at 24 may
      // have become 28.
      total: () => `${this.text('itemCount', goods.entered.length)} · ${this.utils.amountText(goods.total)}`,
      facts: { screen: this },
      checks: [...checks, ...details.checks, reasons.areGiven],
      isSigned: true,
      signedFor: goods.kept,
      write: async (tx, save, check) => {
        // New prices may have come: then the total is another one, and she is asked again.
        await this.#readPrices(tx);
        await writeVendorReturn(tx, save, {
          ...check,
          details: details.noted,
          goods,
          LOBID,
          reasons: reasons.given,
          saved: saved?.header,
        });
      },
      follow: isSent ? [sendNow(app, 'returnToVendor')] : [],
    });
  }

  pageView(): TemplateResult {
    const pages: Record<string, { view(): TemplateResult }> = {
      reasons: this.reasons,
      summary: this.summary,
    };
    // The item list has no entry of its own: a name that is not found here leads to it. A page has
    // to be open.
    return (pages[this.page!.name] ?? this.items).view();
  }

  onRemovePanel(): Promise<void> {
    return this.details.leave();
  }
}

/**
 * One line for each reason of an item. The key holds all three numbers, so juice with reasons 1
 * and 2 gives two lines, even if both lead to the same state.
 */
const linesOf = (goods: VendorReturn) =>
  goods.lines.map(({ item, ItemQty, reason }) => ({
    item,
    quantity: ItemQty,
    reason,
    key: `item ${item.ItemID}, state ${reason.ItemStatusID}, reason ${reason.ItemStatusReasonID}`,
  }));

const keys = listKeys<ReturnToVendorController>(({ items }) => items);
const itemActions: readonly ScreenAction<ReturnToVendorController>[] = [
  { key: 'Option', icon: 'edit', text: texts.details, tap: ({ details }) => details.ask() },
  keys.entered,
  keys.categories,
  keys.orderBy,
  {
    key: 'Reset',
    icon: 'undo',
    text: texts.reset,
    // A saved return can be brought back even when its list has been emptied; a new one needs
    // something to clear.
    isOffered: ({ items, saved }) => saved !== undefined || items.entered.length > 0,
    tap: (screen) => screen.reset(),
  },
];
