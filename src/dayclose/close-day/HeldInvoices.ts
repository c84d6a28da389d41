/**
 * Sales and returns that wait at the counter. Before the day is closed each of them is sold, given up, or kept for tomorrow. The list is that of
 * the counter: what happens to it here happens there.
 */
import { sumOf } from '../../base/arrays.ts';
import { toTolkaString } from '../../base/dates.ts';
import { fold } from '../../base/fold.ts';
import { namesFrom, namesOf } from '../../base/names.ts';
import { type HeldInvoice, storeHeldInvoices } from '../../core/product/heldInvoices.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import texts from './texts.ts';

/**
 * The view uses the same word as the key of its first chip, and `onChipTap` copies that key into
 * `FilterValue`. Both have to stay equal.
 */
const ALL = 'All';
/** The values of `AllowVoidItemsInPOSScreens` with which invoices may be given up: by the cashier, or where a supervisor allows it. */
const Void = { free: 1, approved: 2 } as const;
/** The value of `AllowKeepPOSInprocessVouchersPending` with which invoices may wait until tomorrow. */
const MAY_WAIT = 2;

/**
 * `OrderID` is the index into this array, so the sequence must match the names given to
 * `ListOrder`: newest, then largest. With totals of 80 and 120 the second comparison gives 120 -
 * 80 = 40, which is positive and puts 120 first.
 */
const orders = [
  (one: HeldInvoice, other: HeldInvoice) => other.InvoiceDate.localeCompare(one.InvoiceDate),
  (one: HeldInvoice, other: HeldInvoice) => other.InvoiceTotalVal - one.InvoiceTotalVal,
];

/**
 * The invoices belong to `tolka.inProcessInvoices`; `store` only holds the part that is shown. The
 * marks `selectedVoucher` and `keepVoucher` sit on the invoices themselves, so they outlast each
 * new loading, sorting and filtering.
 */
export class HeldInvoices {
  readonly store = new RecordStore<HeldInvoice>();
  readonly order: ListOrder;
  /** The description that is shown alone. */
  FilterValue = ALL;
  /**
   * Kept when a chip is tapped, so the kind and the typed text can narrow the list together.
   */
  #typed = '';
  #screen: ScreenController;

  constructor(screen: ScreenController) {
    this.#screen = screen;
    this.order = new ListOrder(screen, [texts.newest, texts.largest]);
  }

  get #list() {
    return this.#screen.tolka.inProcessInvoices;
  }

  /** What was agreed on at an earlier closing is asked again. */
  begin(): void {
    for (const invoice of this.#list.Invoices) Object.assign(invoice, { selectedVoucher: 0, keepVoucher: 0 });
    this.show();
  }

  /**
   * Has to run after each change to the list, the order, the chip or the typed text. The old
   * filter goes first, then everything is loaded and sorted, and only then narrowed again.
   */
  show(): void {
    const { FilterValue, order, store } = this;
    const typed = fold(this.#typed);
    store.clearFilter(true);
    store.load(this.#list.Invoices);
    store.sort(orders[order.OrderID]!);
    if (FilterValue !== ALL) store.filter(({ InvoiceDescLan1 }) => InvoiceDescLan1 === FilterValue);
    // Both sides go through `fold`, so they are compared in the same form. One matching name is
    // enough.
    if (typed) store.filter((invoice) => this.#namesOf(invoice).some((name) => fold(name).includes(typed)));
  }
  /**
   * The kind can be found by its names in the various languages, the customer only by the name in
   * the current one. A missing name becomes an empty text, so that `fold` gets a string each time.
   */
  #namesOf(invoice: HeldInvoice): string[] {
    return [...namesOf(invoice, 'InvoiceDesc'), this.#screen.lan(invoice, 'CustomerDesc')].map(
      (name) => name ?? '',
    );
  }

  /** Sales, returns … : each with one of its invoices, which names it. */
  get kinds(): readonly HeldInvoice[] {
    // The map keeps one invoice for each `InvoiceDescLan1`. Sale, return, sale gives two entries:
    // the sale in first place, represented by the later of the two, and the return.
    return [...new Map(this.#list.Invoices.map((one) => [one.InvoiceDescLan1, one])).values()];
  }
  get isFull(): boolean {
    // The count is checked because `every` is true for an empty list, and "mark all" would then
    // look pressed with nothing there.
    return this.store.count > 0 && this.store.rows.every(({ selectedVoucher }) => selectedVoucher);
  }
  get mayWait(): boolean {
    // The default is 1, so without the setting no invoice may wait.
    return this.#screen.tolka.getSetting('AllowKeepPOSInprocessVouchersPending', 1) === MAY_WAIT;
  }
  get #void(): number {
    return this.#screen.tolka.getSetting('AllowVoidItemsInPOSScreens', Void.free);
  }
  get mayGiveUp(): boolean {
    // Values other than 1 and 2 take the key away from the page. Without the setting it is 1, and
    // the cashier decides alone.
    return Object.values<number>(Void).includes(this.#void);
  }
  get areSettled(): boolean {
    // Looks at the whole list and not at the rows shown, so a filter cannot hide an open invoice
    // from this test. An invoice that is only marked is not settled.
    return this.#list.Invoices.every(({ keepVoucher }) => keepVoucher);
  }

  search(text: string): void {
    // A search starts over all kinds again, whichever chip was pressed.
    this.FilterValue = ALL;
    this.#typed = text;
    this.show();
  }

  async onChipTap({ element, key }: KeyTap): Promise<void> {
    if (key === 'OrderBy') await this.order.ask(element);
    else if (key === 'SelectAll') {
      // If two of three shown rows are marked, `isFull` is false and all three become marked; the
      // next tap clears all three. Rows hidden by a filter keep the mark they have.
      const selectedVoucher = this.isFull ? 0 : 1;
      for (const invoice of this.store.rows) invoice.selectedVoucher = selectedVoucher;
    } else if (key) this.FilterValue = key;
    this.show();
  }

  async onListTap({ key, record }: RecordTap<HeldInvoice>): Promise<void> {
    if (key === 'View') await this.#open(record);
    if (key !== 'selectItem') return;
    record.selectedVoucher = record.selectedVoucher ? 0 : 1;
    this.store.refresh();
  }

  /** The counter says when he comes back from it, and whether the invoice was sold or given up there. */
  async #open({ CustomerID, featureCode, InvoiceID }: HeldInvoice): Promise<void> {
    await this.#screen.core.addPanel('sales-posinvoice', {
      featureCode,
      isHoldingVoucher: true,
      InvoiceData: { CustomerID, InvoiceID },
      // An invoice that is gone leaves the list before it is drawn anew. If it is still held, the
      // list is only shown again, with whatever changed at the counter.
      CloseWorkingDayCallback: (isClosed: boolean, isGone: boolean) => {
        if (isClosed && isGone) this.#drop((one) => one.InvoiceID === InvoiceID);
        if (isClosed) this.show();
      },
    });
  }

  #drop(isGone: (invoice: HeldInvoice) => boolean): void {
    this.#list.Invoices = this.#list.Invoices.filter((invoice) => !isGone(invoice));
    // There may be no other of the kind that was shown.
    this.FilterValue = ALL;
  }

  // What becomes of the marked ones -------------------------------------------------------------------------------------

  get #selected(): readonly HeldInvoice[] {
    // Taken from the whole list, so marked invoices that a filter hides are included, and also
    // counted in the question he is asked.
    return this.#list.Invoices.filter(({ selectedVoucher }) => selectedVoucher);
  }

  async delete(): Promise<unknown> {
    const { app, core } = this.#screen;
    const last = this.#selected.at(-1);
    if (!last) return core.showMessage('NoSelectedVoucher');
    if ((await core.showConfirmMessage('DeleteVoucherMsg', [this.#selected.length])) !== true)
      return undefined;
    // A supervisor is asked only where the setting is 2. The list is untouched up to here, so each
    // refusal leaves everything as it was.
    if (this.#void === Void.approved && !(await this.#allows('ALLWVOIDRTNITMS', last))) return undefined;
    this.#drop(({ selectedVoucher }) => selectedVoucher === 1);
    this.show();
    core.onPanelChange('heldInvoices', {});
    return storeHeldInvoices(app);
  }

  async keep(): Promise<unknown> {
    const { app, core } = this.#screen;
    const last = this.#selected.at(-1);
    if (!last) return core.showMessage('NoSelectedVoucher');
    if (!this.mayWait || (await core.showConfirmMessage('KeepVoucherMsg', [this.#selected.length])) !== true)
      return undefined;
    // Unlike giving up, keeping needs an approval in every case, even where the setting lets
    // invoices wait.
    if (!(await this.#allows('ALLWKEEPVOUEOD', last))) return undefined;
    // `#selected` builds its array once before the loop, so clearing the marks on the way skips
    // none. The invoices stay in the list, and `keepVoucher` is what lets `areSettled` pass.
    for (const invoice of this.#selected) Object.assign(invoice, { keepVoucher: 1, selectedVoucher: 0 });
    this.show();
    return storeHeldInvoices(app);
  }

  /** A supervisor sees the last one of them. */
  async #allows(operation: string, invoice: HeldInvoice): Promise<boolean> {
    const { app, core } = this.#screen;
    // The message code is made from the operation: `ALLWKEEPVOUEOD` asks with `ALLWKEEPVOUEODMsg`,
    // which must exist among the messages in `texts.ts`.
    const approval = await new Approvals(app).ask(operation, {
      messageCode: `${operation}Msg`,
      reasons: 'ifWanted',
      ACCustomField3: invoice.CustomerID,
      ACCustomField4: '',
      ACCustomField6: toTolkaString(core.getDate()),
      ACCustomField9: JSON.stringify(describe(invoice)),
    });
    return approval !== undefined;
  }
}

function describe(invoice: HeldInvoice): object {
  const { InvoiceDetail, IsInvoice } = invoice;
  // A line has separate fields for sold and returned amounts; `IsInvoice` picks the pair for the
  // whole invoice.
  const Items = InvoiceDetail.map((item) => ({
    ItemQty: IsInvoice ? item.InvoiceItemQty : item.ReturnItemQty,
    ItemVal: IsInvoice ? item.InvoiceItemTotalVal : item.ReturnItemTotalVal,
    ...namesFrom(item, 'ItemName'),
    ItemNumber: item.ItemNumber,
    NumberOfUnits: item.NumberOfUnits,
    ItemPackSize12: item.ItemPackSize12,
    ItemPackSize23: item.ItemPackSize23,
    ItemPackSize34: item.ItemPackSize34,
  }));
  // The quantity, value and pack sizes at this level are fixed at zero; the real ones are in
  // `Items`. `NoOfItem` counts lines and `TotalQty` adds up quantities: lines of 2 and 3 give 2
  // and 5. An invoice without lines gets an empty name and zeros.
  return {
    ...namesFrom(invoice, 'VouTypeName'),
    ...namesFrom(invoice, 'HHUserDesc'),
    Items,
    ItemQty: 0,
    ItemVal: 0,
    ItemNameLan1: InvoiceDetail[0]?.ItemNameLan1 ?? '',
    ItemNameLan2: '',
    ItemNameLan3: '',
    ItemNameLan4: '',
    NumberOfUnits: 0,
    ItemPackSize12: 0,
    ItemPackSize23: 0,
    ItemPackSize34: 0,
    NoOfItem: Items.length,
    TotalValue: invoice.InvoiceTotalVal,
    TotalQty: sumOf(Items, ({ ItemQty }) => ItemQty),
  };
}
