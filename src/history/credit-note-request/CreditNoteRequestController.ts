/**
 * The visited customer wants money back, for goods that were too dear or never came. The salesman asks the company for a credit note: for items of
 * an earlier invoice, all or a part of each, or for a sum without an invoice.
 */
import { addDays, getDateMonth, toTolkaString } from '../../base/dates.ts';
import { namesOf } from '../../base/names.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { round } from '../../core/utils/numbers.ts';
import { type Compare, RecordStore } from '../../data/RecordStore.ts';
import { confirmDocument } from '../../documents/confirmDocument.ts';
import { itemsWithCode, type ListedItem } from '../../documents/ItemList.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import type { Approval } from '../../ui/access-card/Approvals.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { Form } from '../../ui/form/Form.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import { itemOrders } from '../itemOrders.ts';
import { CreditNote, type InvoicedItem } from './CreditNote.ts';
import { type ListedInvoice, readInvoiceLeft, readInvoices, searchInvoices } from './readInvoice.ts';
import texts from './texts.ts';
import { type CreditNoteDraft, writeCreditNoteRequest } from './writeCreditNoteRequest.ts';

/**
 * Both words serve also as the keys of the labels that `onInvoicesLabelTap` handles, so a renaming
 * has to reach the screen's labels and the kept work as well.
 */
type RequestKind = 'ReferenceInvoice' | 'DirectRequest';

// What may stand in the way ---------------------------------------------------------------------------------------------

interface Facts {
  screen: CreditNoteRequestController;
}

/** The values of `CreditNoteRequestOpenScreen` that keep him out, or let a supervisor decide. */
const CLOSED = 2;
const ON_APPROVAL = 3;

/**
 * The order goes from what nobody can lift to what a supervisor can: the first two offer no
 * `approval`, the third does. The customer is looked at first because `access` reads a setting of
 * that customer.
 */
const opening: readonly Check<Facts>[] = [
  ({ screen }) => (screen.CustomerID === 0 ? { message: 'notAtCustomer' } : undefined),
  ({ screen: { access, tolka } }) =>
    tolka.isHoliday() || access === CLOSED ? { message: 'NoPrivilegeToAccess' } : undefined,
  ({ screen }) =>
    screen.access === ON_APPROVAL
      ? { message: 'ALLOWCNRequest', approval: 'ALLOWCNRequest', covers: 'all' }
      : undefined,
];

/** The value of `CreditNoteRequestInvoiceNumber` with which every request names an invoice, unless a supervisor allows it. */
const NEEDS_INVOICE = 1;

/**
 * The setting falls back to `NEEDS_INVOICE`, so a company that has set nothing gets the stricter
 * way. Both `#begin` and `confirmCNR` put this check to him.
 */
const mayBeDirect: Check<Facts> = ({ screen: { tolka } }) =>
  tolka.getSetting('CreditNoteRequestInvoiceNumber', NEEDS_INVOICE) === NEEDS_INVOICE
    ? {
        message: 'ALLOWDrctCNRst',
        approval: 'ALLOWDrctCNRst',
        covers: 'all',
        details: { reasons: 'ifWanted' },
      }
    : undefined;

/**
 * Without a credit, `undefined === 0` is false and the check passes. It stops only a request with
 * an open invoice of which nothing is ticked.
 */
const isChosen: Check<CreditNoteDraft> = ({ credit }) =>
  credit?.chosen.length === 0 ? { message: 'SelectItemFirst' } : undefined;

/**
 * Ticked items alone are not enough, since their total may still be 0. The message tells which way
 * he came: by an invoice, or by a sum that he has to type.
 */
const isWorthSomething: Check<CreditNoteDraft> = ({ credit, total }) =>
  total > 0 ? undefined : { message: credit ? 'nothingLeftToRequest' : 'InsertCorrectCNRValue' };

// Lists -----------------------------------------------------------------------------------------------------------------

const reversed =
  <Row>(compare: Compare<Row>): Compare<Row> =>
  (a, b) =>
    compare(b, a);
/**
 * The dates are compared as text, which gives the order of time only as long as they are written
 * from the year down to the smaller parts.
 */
const byDate: Compare<ListedInvoice> = (a, b) => a.InvoiceDate.localeCompare(b.InvoiceDate);
/**
 * This too compares text, not amounts: "10" comes before "9".
 */
const byNumber: Compare<ListedInvoice> = (a, b) => a.InvoiceNumber.localeCompare(b.InvoiceNumber);
/**
 * `OrderID` is the index into this list, so it must keep the same sequence as the captions given
 * to `invoiceOrder`: newest first is 0, the highest number first is 2.
 */
const invoiceOrders = [reversed(byDate), byDate, reversed(byNumber), byNumber] as const;

const invoiceSearch = searchBy<ListedInvoice>(({ InvoiceNumber }) => [InvoiceNumber]);
/**
 * `ItemNumber` is taken from the row and not from `item`, which can be missing for goods that are
 * no longer sold.
 */
const itemSearch = searchBy<InvoicedItem>(({ item, ItemNumber }) => [
  ...namesOf(item, 'ItemName'),
  ItemNumber,
]);

/** From when on the company is asked, by the keys of these periods. All go on until today. */
const periods = {
  // Yesterday is a start and not a single day: on 15 March this period runs from 14 to 15 March.
  GetYesterdayDate: (today: Date) => addDays(today, -1),
  GetTodayDate: (today: Date) => today,
  GetMTDDate: getDateMonth,
};
export type Period = keyof typeof periods;
/**
 * Narrows the key of a tap, so that `#choosePeriod` gets nothing but a key of `periods`.
 */
const isPeriod = (key: string): key is Period => key in periods;

interface InvoiceSearch {
  invoiceNumber: string | null;
  dateFrom: string;
  dateTo: string;
}

/**
 * Two ways lead to one end. By an invoice, `#open` builds `credit`, the items page changes it and
 * the summary confirms it; without one, `#begin` and the keypad fill `direct`. Both meet in
 * `confirmCNR`, which turns either into a draft, checks it, asks for the reasons and has it signed
 * and written. Whatever changes an entry calls `unsaved.keep()` afterwards, so that the work can
 * be taken up again in `initPanel`.
 */
export class CreditNoteRequestController extends ScreenController {
  readonly asker = new UserAsker(this.app);
  readonly CustomerID = this.core.getIntSetting('VisitCustomerID', 0);
  FilterID: RequestKind = 'ReferenceInvoice';

  /**
   * Holds either what the device knows or what the company has found, never both: `#list` replaces
   * the rows as a whole.
   */
  readonly invoicesStore = new RecordStore<ListedInvoice>();
  readonly invoiceOrder = new ListOrder(this, [
    texts.invoiceDateDesc,
    texts.invoiceDateAsc,
    texts.invoiceNumberDesc,
    texts.invoiceNumberAsc,
  ]);
  /** The company has found what is listed. */
  onlineSearchActive = false;
  /**
   * Made by the first `#showSearch` and undefined until then, in spite of the `!`. Code that can
   * run earlier has to use `?.`, as `readBarcode` does.
   */
  search!: Form<InvoiceSearch>;
  /**
   * Names the period that the dates of the search stand for. It becomes undefined as soon as he
   * picks a date that differs.
   */
  period: Period | undefined;

  /** What is asked back of the open invoice. */
  credit: CreditNote<ListedInvoice> | undefined;
  readonly itemStore = new RecordStore<InvoicedItem>();
  /**
   * Filled by `#showSummary` from what is ticked at that moment. Later ticks show up here only
   * after the next tap on `Next`.
   */
  readonly itemSummaryStore = new RecordStore<InvoicedItem>();
  /**
   * One order serves both the items and the summary, so `#sortItems` sorts the two stores
   * together.
   */
  readonly itemOrder = new ListOrder(
    this,
    itemOrders.map(({ name }) => name),
  );
  /** What was typed into the title bar. */
  typed = '';

  /** What is asked for without an invoice. */
  readonly direct = { TotalCreditNoteRequestVal: 0 };
  /** Why: each request has reasons of its own. */
  #reasons: Approval | undefined;

  readonly percentKeypad = new UnitQuantity<CreditNote>(this, {
    title: () => this.text(texts.CNRPercentMessage),
    fieldList: [
      {
        fieldName: 'share',
        fieldType: 'percent',
        title: texts.percent,
        // The share is a fraction, 1 being the whole. It is rounded before it is compared: 1.004
        // becomes 1 and is accepted, 1.006 becomes 1.01 and is refused, with the old share left in
        // place.
        confirm: (credit, value) => {
          const share = round(value, 2);
          if (share > 1) return this.refuse('PercentMoreThanMax');
          credit.share = share;
          this.unsaved.keep();
          return true;
        },
      },
    ],
  });
  readonly totalKeypad = new UnitQuantity<CreditNoteRequestController['direct']>(this, {
    title: () => this.text(texts.howMuch),
    fieldList: [
      {
        fieldName: 'TotalCreditNoteRequestVal',
        fieldType: 'money',
        title: texts.amount,
        // The sum passes `toMoney` before it is stored, so the checks, the question and the
        // written request all start from the same amount.
        confirm: (direct, value) => {
          direct.TotalCreditNoteRequestVal = this.utils.toMoney(value);
          this.unsaved.keep();
          return true;
        },
      },
    ],
  });

  /**
   * `entered` holds the header of the invoice and what was typed, but not what is left of its
   * items: `#open` reads that anew, as it may have changed in the meantime.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({
      FilterID: this.FilterID,
      total: this.direct.TotalCreditNoteRequestVal,
      invoice: this.credit && { header: this.credit.invoice, entered: this.credit.entered },
    }),
    // Ticked items or a typed sum count as work that would be lost. A share typed with nothing
    // ticked does not.
    isMissed: () => (this.credit?.chosen.length ?? 0) > 0 || this.direct.TotalCreditNoteRequestVal > 0,
  });

  right = (): Right => ({ makes: ['CREDITNOTEREQ'] });

  /**
   * Read at each use instead of being stored, so a check sees the setting as it is when it runs.
   * Without a setting it is 0, which neither closes the screen nor asks for an approval.
   */
  get access(): number {
    return this.tolka.getCustomerSetting('CreditNoteRequestOpenScreen', this.CustomerID, 0);
  }

  async initPanel(): Promise<unknown> {
    const kept = this.unsaved.takeUp();
    if (!(await agree(opening, { screen: this }, this.asker))) return this.refuse();
    await this.#listKnown();
    // The list opens even when an invoice is about to be taken up again, because the page of its
    // items is opened on top of this one.
    this.openPage({ name: 'invoices', titlebar: this.definition.titlebar });
    if (!kept) return true;
    this.FilterID = kept.FilterID;
    this.direct.TotalCreditNoteRequestVal = kept.total;
    // The invoice may have become unreadable or have nothing left. Then `#open` returns without a
    // credit, and he goes on from the list with the kept kind and sum.
    if (kept.invoice) await this.#open(kept.invoice.header, kept.invoice.entered);
    return true;
  }

  /** The company may have told of more of them. */
  async onPanelChange(): Promise<void> {
    // What the company has found stays. Loading the known invoices here would replace the result
    // of his search while he is looking at it.
    if (!this.onlineSearchActive) await this.#listKnown();
  }

  // The invoices ----------------------------------------------------------------------------------------------------------

  /** Lists what the device knows. */
  async #listKnown(): Promise<void> {
    const { core, CustomerID, data } = this;
    const invoices = await core.busy('LoadingItem', () =>
      data.transaction((tx) => readInvoices(tx, CustomerID)),
    );
    this.#list(invoices, false);
  }

  /**
   * Sole place that sets the rows and `onlineSearchActive`, so the two cannot contradict each
   * other. New rows are sorted at once by the order chosen before.
   */
  #list(invoices: readonly ListedInvoice[], isOnline: boolean): void {
    this.onlineSearchActive = isOnline;
    this.invoicesStore.load(invoices);
    this.#sortInvoices();
  }

  #sortInvoices(): void {
    this.invoicesStore.sort(invoiceOrders[this.invoiceOrder.OrderID]!);
  }

  async onInvoicesLabelTap({ element, key }: KeyTap): Promise<void> {
    // Going back to an invoice needs no consent, so the kind changes at once. The sum typed for a
    // direct request is kept.
    if (key === 'ReferenceInvoice') this.FilterID = key;
    else if (key === 'DirectRequest') await this.#begin(key);
    else if (key === 'TotalCreditNoteRequestVal') await this.totalKeypad.show(this.direct);
    else if (key === 'ConfirmDirect') await this.confirmCNR(false);
    else if (key === 'OnlineSearch') this.#showSearch();
    else if (key === 'KnownInvoices') await this.#listKnown();
    else if (key === 'OrderBy' && (await this.invoiceOrder.ask(element))) this.#sortInvoices();
  }

  /** The sum is what he has come for. */
  async #begin(kind: 'DirectRequest'): Promise<void> {
    // The kind changes after the consent: if it is denied, `FilterID` stays as it was.
    if (!(await agree([mayBeDirect], { screen: this }, this.asker))) return;
    this.FilterID = kind;
    // Reasons given for an earlier request must not pass over to this one, and `confirmCNR` asks
    // only while there are none.
    this.#reasons = undefined;
    if (this.direct.TotalCreditNoteRequestVal === 0) await this.totalKeypad.show(this.direct);
  }

  // The company knows older ones ------------------------------------------------------------------------------------------

  #showSearch(): void {
    // The form is made once. On a later visit it still has the number and the dates of the last
    // search.
    this.search ??= new Form<InvoiceSearch>(
      this,
      [
        {
          name: 'invoiceNumber',
          type: 'text',
          label: texts.invoiceNumber,
          isNullable: true,
          isScanned: true,
        },
        { name: 'dateFrom', key: 'ChangeFromDate', type: 'date', label: texts.from, isShort: true },
        { name: 'dateTo', key: 'ChangeToDate', type: 'date', label: texts.to, isShort: true },
      ],
      { invoiceNumber: null, dateFrom: '', dateTo: '' },
    );
    // Only empty dates are filled in, which is the case at the first visit. Dates he has chosen
    // are not overwritten.
    if (!this.search.values.dateFrom) this.#choosePeriod('GetYesterdayDate');
    this.openPage({ name: 'search', titlebar: { title: texts.searchTitle } });
  }

  #choosePeriod(period: Period): void {
    const today = this.core.getDate();
    this.period = period;
    // Writes into the existing `values` object of the form instead of putting a new one in its
    // place.
    Object.assign(this.search.values, {
      dateFrom: toTolkaString(periods[period](today)),
      dateTo: toTolkaString(today),
    });
  }

  onOnlineSearchLabelChange(change: LabelChange): void {
    this.search.onChange(change);
  }

  async onOnlineSearchLabelTap(tap: KeyTap): Promise<void> {
    const { key } = tap;
    if (isPeriod(key)) this.#choosePeriod(key);
    else if (key === 'Search') await this.#searchOnline();
    else {
      // The old dates are taken out before the form handles the tap, since it may change them
      // while it is awaited. If he leaves the date as it was, the chosen period remains marked.
      const { dateFrom, dateTo } = this.search.values;
      await this.search.onTap(tap);
      if (dateFrom !== this.search.values.dateFrom || dateTo !== this.search.values.dateTo)
        this.period = undefined;
    }
  }

  /** Opens the invoice with this number, wherever it is known, or ticks the item with this code. */
  async readBarcode(text: string): Promise<void> {
    // The meaning of a code depends on the page: an item on `items`, an invoice on `invoices`, and
    // on other pages the number to search for, provided the form exists.
    if (this.page?.name === 'items') return this.#tickScanned(text);
    if (this.page?.name !== 'invoices') return this.search?.onChange({ key: 'invoiceNumber', value: text });
    const known = this.invoicesStore.find(({ InvoiceNumber }) => InvoiceNumber === text);
    if (known) return this.#open(known);
    // This has to come before `onChange`, because it makes the form if there is none yet. The
    // search itself is left for him to start.
    this.#showSearch();
    this.search.onChange({ key: 'invoiceNumber', value: text });
  }

  async #tickScanned(code: string): Promise<void> {
    const { app, core, itemStore } = this;
    // Rows without `item` yield an empty list here and drop out, so their goods cannot be found by
    // code.
    const sold = itemStore.allRows.flatMap(({ item }) => item ?? []);
    const [found] = await itemsWithCode(app, code, sold);
    // If the code fits nothing, `found` is undefined and equals no `ItemID`; the message below
    // then answers for both cases, an unknown code and goods not on this invoice.
    const row = itemStore.find(({ ItemID }) => ItemID === found?.item.ItemID);
    if (!row) return core.showMessage('InvalidBarcode', [code]);
    // A row that is ticked already is left alone, so scanning the same piece twice does not alter
    // the choice. The tick goes the way of a tap and is kept like one.
    if (!this.credit!.isTicked(row)) this.onItemListItemTap({ key: 'Checked', record: row });
  }

  async #searchOnline(): Promise<void> {
    const { app, core, CustomerID } = this;
    const { dateFrom: fromDate, dateTo: toDate, invoiceNumber: filterText } = this.search.values;
    // Only the first eight characters are compared, so a difference further on does not matter,
    // and a search from and to the same day is allowed.
    if (fromDate.slice(0, 8) > toDate.slice(0, 8)) return core.showMessage('invalidSelectedDate');
    const found = await searchInvoices(app, CustomerID, { filterText, fromDate, toDate });
    // No answer differs from an empty one. Without an answer the page and the old list stay; an
    // empty answer is announced, empties the list and closes the page.
    if (!found) return;
    if (found.length === 0) await core.showMessage('NoResult');
    this.#list(found, true);
    await this.closePage();
  }

  // The items of an invoice -----------------------------------------------------------------------------------------------

  async onInvoicesListItemTap({ record }: RecordTap<ListedInvoice>): Promise<void> {
    await this.#open(record);
  }

  /**
   * Nothing of the screen changes until the invoice was read and found to have items, so a failure
   * leaves an earlier `credit` in place. `entered` comes only from kept work and is restored
   * before the rows are loaded into the store.
   */
  async #open(invoice: ListedInvoice, entered?: CreditNote['entered']): Promise<void> {
    const { app, core, CustomerID, tolka } = this;
    const left = await core.busy('Loading', () => readInvoiceLeft(app, CustomerID, invoice));
    if (!left) return;
    const validation = tolka.getCustomerSetting('CreditNoteRequestItemValidation', CustomerID, 0);
    const credit = new CreditNote(app, invoice, left, validation);
    if (credit.items.length === 0) return core.showMessage('InvoiceIsTotalyCreditNoteRequested');
    if (entered) credit.restore(entered);
    this.credit = credit;
    this.itemStore.load(credit.items);
    // Each invoice starts in the first order, whatever was chosen for the one before.
    this.itemOrder.OrderID = 0;
    this.#sortItems();
    this.openPage({
      name: 'items',
      titlebar: { title: invoice.InvoiceNumber, option2: 'titlebarSearch' },
      // The page asks this before it closes; false keeps him on the items.
      confirmContainer: () => this.#leaveInvoice(),
    });
  }

  /** What was entered there goes with it. */
  async #leaveInvoice(): Promise<boolean> {
    const isMissed = (this.credit?.chosen.length ?? 0) > 0;
    // Anything but a clear yes, a dismissed question included, counts as staying.
    if (isMissed && (await this.core.showConfirmMessage('cancelOrder')) !== true) return false;
    // The credit has to go before `keep()`, which reads `this.credit` through `entered`. The other
    // way round the dropped invoice would be kept and opened again next time.
    this.credit = undefined;
    this.unsaved.keep();
    return true;
  }

  #sortItems(): void {
    const compare = itemOrders[this.itemOrder.OrderID]!.compare(this.core.LangTag);
    // Of what is not sold any more only the number is known.
    const listed = ({ item, ItemNumber }: InvoicedItem) => item ?? ({ ItemNumber } as ListedItem);
    for (const store of [this.itemStore, this.itemSummaryStore])
      store.sort((a, b) => compare(listed(a), listed(b)));
  }

  onItemListItemTap({ record }: RecordTap<InvoicedItem>): void {
    // The page of items is opened after `credit` is set, which is what the `!` relies on here and
    // in the other handlers of that page.
    this.credit!.tick(record);
    this.unsaved.keep();
  }

  async onItemListLabelTap({ element, key }: KeyTap): Promise<void> {
    // Taken once, before anything is awaited, so that the whole tap works on the same credit.
    const credit = this.credit!;
    if (key === 'OrderBy') {
      if (await this.itemOrder.ask(element)) this.#sortItems();
    } else if (key === 'CNPer') await this.percentKeypad.show(credit);
    else if (key === 'Next') await this.#showSummary();
    else if (key === 'Apply') await this.#apply(credit);
    else if (key === 'SelectAll') credit.tickAll();
    else if (key === 'Reset' && (await this.core.showConfirmMessage('resetEnteredData')) === true)
      credit.reset();
    this.unsaved.keep();
  }

  async #apply(credit: CreditNote): Promise<void> {
    // The missing share is reported before the missing ticks, so with neither he is first sent to
    // the keypad.
    if (credit.share <= 0) return this.core.showMessage('PercentLessThanZero');
    if (credit.chosen.length === 0) return this.core.showMessage('SelectItemFirst');
    credit.apply();
  }

  async #showSummary(): Promise<void> {
    // Asks only whether something is ticked. Whether it is worth anything is left to `confirmCNR`.
    if (!(await agree([isChosen], this.#draft(true), this.asker))) return;
    this.itemSummaryStore.load(this.credit!.chosen);
    this.#sortItems();
    // Coming back to the summary may mean other items or another invoice, so the reasons are asked
    // for again.
    this.#reasons = undefined;
    this.openPage({ name: 'summary', titlebar: { title: texts.summary, option2: 'titlebarSearch' } });
  }

  async onItemSummaryLabelTap({ element, key }: KeyTap): Promise<void> {
    if (key === 'Confirm') await this.confirmCNR(true);
    else if (key === 'OrderBy' && (await this.itemOrder.ask(element))) this.#sortItems();
  }

  /** Hides rows only: what is ticked counts all the same. */
  geTitlebarSearchData(text: string): void {
    this.typed = text;
    const narrow = <Row extends object>(
      store: RecordStore<Row>,
      search: ReturnType<typeof searchBy<Row>>,
    ) => {
      // The old filter goes first, so a changed text is searched in all rows and not in the
      // remains of the last search. An empty text shows everything again.
      store.clearFilter();
      if (text) store.search(search(text));
    };
    if (this.page?.name === 'invoices') narrow(this.invoicesStore, invoiceSearch);
    else for (const store of [this.itemStore, this.itemSummaryStore]) narrow(store, itemSearch);
  }

  // The end ---------------------------------------------------------------------------------------------------------------

  #draft(hasInvoice: boolean): CreditNoteDraft {
    // The draft carries the credit itself but the total as a plain number, as it was at this call.
    // Without an open invoice it falls back to the typed sum, even if `hasInvoice` is true.
    const { credit, CustomerID, direct } = this;
    return hasInvoice && credit
      ? { CustomerID, credit, total: credit.total }
      : { CustomerID, credit: undefined, total: direct.TotalCreditNoteRequestVal };
  }

  /** Asks the company for it: for items of the open invoice, or for a sum. */
  async confirmCNR(hasInvoice: boolean): Promise<void> {
    const { app, asker } = this;
    const draft = this.#draft(hasInvoice);
    const { credit, total } = draft;
    // The company may have changed its mind since he has begun.
    const checks: readonly Check<CreditNoteDraft & Facts>[] = [
      credit ? isChosen : mayBeDirect,
      isWorthSomething,
    ];
    if (!(await agree(checks, { ...draft, screen: this }, asker))) return;
    // Reasons are asked for once per request: if he breaks off at the signature and confirms
    // again, those given before are used. If he closes the panel without any, nothing is stored
    // and the request ends here.
    this.#reasons ??= await this.#askReasons();
    const reasons = this.#reasons;
    if (!reasons) return;
    const amount = this.utils.amountText(total);
    await confirmDocument(this, {
      vou: 'CREDITNOTEREQ',
      asker,
      isSigned: true,
      menuCode: 'sales-creditnoterequest',
      // Who has signed for one invoice has not signed for another one.
      total: () =>
        credit ? `${this.utils.amountText(credit.total)} · ${credit.invoice.InvoiceNumber}` : amount,
      question: credit
        ? { message: 'TotalCNRMsg', params: [amount, this.utils.amountText(credit.invoice.InvoiceTotalVal)] }
        : { message: 'confirmCNRMsg', params: [amount] },
      write: (tx, save, document) => writeCreditNoteRequest(app, tx, save, draft, reasons, document),
    });
  }

  async #askReasons(): Promise<Approval | undefined> {
    const { asker, core } = this;
    // Both kinds of request use this panel with the same codes, so they offer the same reasons.
    const reasons = await core.addPanelModal('tolka-accesscardreason', {
      ACTransCode: 'ALLOWCNRequest',
      messageCode: 'ALLOWCNRequestReason',
    });
    return reasons && asker.approvals.add(reasons, 'reasons');
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}
