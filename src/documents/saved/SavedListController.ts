/**
 * The documents of this device, of several kinds, in one list: narrowed by kind and day, searched and scanned. One of them is marked; below
 * stands what can be done with it.
 */
import { diffDays, toDateTolkaString, toDMYString, toTolkaDate } from '../../base/dates.ts';
import { namesFrom, namesOf } from '../../base/names.ts';
import { type Text, texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { type Compare, compareValues, RecordStore } from '../../data/RecordStore.ts';
import type { Statement } from '../../data/sql.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import type { ListSeek, RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import { orderNames } from '../../ui/pick-list/orderNames.ts';
import { paperOf, printThroughGate } from './printGate.ts';
import {
  CANCELLED,
  type Cancelling,
  kindOf,
  nameOfSaved,
  readSavedDocument,
  type SavedDocument,
  type SavedKind,
  savedSince,
  UPLOADED,
} from './savedKind.ts';

const ALL = 'All';
/** Goods that came back on the same voucher as an invoice are looked for apart from others. */
const WITH_INVOICE = 'RETURNANDINVOICE';

const names = texts({
  all: ['All', 'الكل', 'Tous'],
  withInvoice: ['Return and invoice', 'مرتجع وفاتورة', 'Retour et facture'],
  highestNumber: ['Highest number', 'الرقم الأعلى', 'Numéro le plus haut'],
  lowestNumber: ['Lowest number', 'الرقم الأدنى', 'Numéro le plus bas'],
});

const byNumber: Compare<SavedDocument> = (a, b) => compareValues(a.VoucherNumber, b.VoucherNumber);
const byDate: Compare<SavedDocument> = ({ VoucherDate: a }, { VoucherDate: b }) =>
  a < b ? -1 : a > b ? 1 : 0;
/** Of what was saved together the invoice comes before its receipt, by their numbers. */
const newestFirst: Compare<SavedDocument> = (a, b) => byDate(b, a) || byNumber(a, b);

/** The orders by the numbers that the company knows them by. */
const savedOrders: readonly { name: Text; compare: Compare<SavedDocument>; isByDay?: true }[] = [
  { name: orderNames.newest, compare: newestFirst, isByDay: true },
  { name: orderNames.oldest, compare: byDate, isByDay: true },
  { name: names.highestNumber, compare: (a, b) => byNumber(b, a) },
  { name: names.lowestNumber, compare: byNumber },
];

const partyNames = (document: SavedDocument) => namesOf(document, 'PartyDesc');

const documentSearch = searchBy<SavedDocument>((document) => [
  ...(document.VoucherValue === null && document.CustomerID === null ? [] : partyNames(document)),
  ...namesOf(document, 'VouTypeName'),
  ...namesOf(document, 'Subject'),
  document.VoucherNumber,
  document.VoucherBarcode,
  document.VoucherCode,
]);

export type DocumentKey = 'View' | 'Edit' | 'Print' | 'Delete';
export type DocumentTest = (document: SavedDocument) => boolean;

const choiceOf = ({ InvNumber, VoucherCode }: SavedDocument): string =>
  InvNumber ? WITH_INVOICE : VoucherCode;

function choicesIn(documents: readonly SavedDocument[]): Map<string, SavedDocument> {
  const choices = new Map<string, SavedDocument>();
  for (const document of documents) {
    const choice = choiceOf(document);
    if (!choices.has(choice)) choices.set(choice, document);
  }
  const last = choices.get(WITH_INVOICE);
  if (last && choices.delete(WITH_INVOICE)) choices.set(WITH_INVOICE, last);
  return choices;
}

export abstract class SavedListController<Config extends object = object> extends ScreenController<Config> {
  abstract readonly kinds: readonly SavedKind[];
  /** A list that new ones are made from. It opens empty as well. */
  readonly create?: { text: Text; none: Text; hint: Text; tap: () => unknown };
  readonly voucherStore = new RecordStore<SavedDocument>();
  FilterValue = ALL;
  readonly order = new ListOrder(
    this,
    savedOrders.map(({ name }) => name),
  );
  /** Narrowed to these days at a desk, where the list is long. */
  fromDate = this.core.getDate();
  toDate = this.core.getDate();
  voucher: SavedDocument | undefined;
  seek: ListSeek<SavedDocument> = {};
  typed = '';

  #statement: Statement<SavedDocument, [date: string]> | undefined;
  /** One document of each choice, the one with the newest first. */
  #choices: ReadonlyMap<string, SavedDocument> = new Map();

  async initPanel(): Promise<unknown> {
    await this.refreshVoucher();
    return this.voucherStore.totalCount === 0 && !this.create ? this.refuse('NoVouchers') : undefined;
  }

  /** Reads them anew: some may have been changed, or sent. */
  async refreshVoucher(): Promise<void> {
    const { data, voucher } = this;
    this.#statement ??= savedSince(this.kinds);
    const statement = this.#statement;
    const read = await data.transaction((tx) => tx.getData(statement, this.since));
    const documents = this.listed(read.sort(newestFirst));
    this.voucherStore.load(documents);
    this.#choices = choicesIn(documents);
    if (!this.#choices.has(this.FilterValue)) this.FilterValue = ALL;
    this.show();
    this.mark(documents.find((one) => isSame(one, voucher)) ?? this.voucherStore.rows[0]);
  }

  /** Which of them are listed, and how. */
  protected listed(documents: SavedDocument[]): SavedDocument[] {
    return documents;
  }

  onPanelChange(): Promise<void> {
    return this.refreshVoucher();
  }

  get isAtDesk(): boolean {
    return this.core.deviceType === 'Desktop';
  }

  /** What the rows are known by: whom they are about, or of which kind they are where that is the same for all. If nothing is said, money decides. */
  get knownBy(): 'party' | 'kind' | undefined {
    return undefined;
  }

  /** What the company has is listed from this day on. */
  protected get since(): string {
    return '';
  }

  /** Whether it is narrowed to days. */
  get hasDays(): boolean {
    return this.isAtDesk;
  }

  /** The kinds that there are; none where all are of one kind. */
  get choices(): readonly { key: string; text: string }[] {
    if (this.#choices.size < 2) return [];
    const kinds = [...this.#choices].map(([key, document]) => ({
      key,
      text: key === WITH_INVOICE ? this.text(names.withInvoice) : this.lan(document, 'VouTypeName'),
    }));
    return [{ key: ALL, text: this.text(names.all) }, ...kinds];
  }

  /** A search looks through all kinds. */
  get chosen(): string {
    return this.typed ? ALL : this.FilterValue;
  }

  /** Shows what passes all tests, in the chosen order. */
  protected show(): void {
    const store = this.voucherStore;
    store.clearFilter(true);
    store.sort(savedOrders[this.order.OrderID]!.compare);
    if (this.typed) store.search(documentSearch(this.typed));
    else for (const test of this.tests) store.filter(test);
    if (!this.voucher || !store.rows.includes(this.voucher)) this.mark(store.rows[0]);
  }

  get isByDay(): boolean {
    return !this.typed && savedOrders[this.order.OrderID]!.isByDay === true;
  }

  /** The day that begins with this row, where they are listed by days. */
  newDayOf({ VoucherDate }: SavedDocument, index: number): string | undefined {
    if (!this.isByDay) return undefined;
    const before = this.voucherStore.rows[index - 1];
    return before && dayOf(before.VoucherDate) === dayOf(VoucherDate)
      ? undefined
      : this.utils.dayText(VoucherDate);
  }

  /** What the list is narrowed by. */
  protected get tests(): readonly DocumentTest[] {
    const { FilterValue } = this;
    return [
      ...(FilterValue === ALL ? [] : [(document: SavedDocument) => choiceOf(document) === FilterValue]),
      ...(this.hasDays ? [this.#isOfTheseDays()] : []),
    ];
  }

  #isOfTheseDays(): DocumentTest {
    const [from, to] = [toDateTolkaString(this.fromDate), toDateTolkaString(this.toDate)].map(dayOf);
    return ({ VoucherDate }) => dayOf(VoucherDate) >= from! && dayOf(VoucherDate) <= to!;
  }

  protected mark(document: SavedDocument | undefined): void {
    this.voucher = document && this.voucherStore.rows.includes(document) ? document : undefined;
    this.seek = { record: this.voucher };
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  async onVoucherLabelHeaderTap({ key, element }: KeyTap): Promise<void> {
    if (key === 'OrderBy') await this.order.ask(element);
    else if (key === 'fromDate' || key === 'toDate') await this.#askDay(key, element);
    else if (key) this.FilterValue = key;
    if (key !== 'OrderBy') this.endSearch();
    this.show();
  }

  /** Whoever narrows the list wants to see that, and no longer what he has searched for. */
  protected endSearch(): void {
    this.typed = '';
    this.core.endSearch();
  }

  /** What is typed above the list, where it has such a field. */
  onVoucherLabelHeaderChange(_change: LabelChange): void {}

  /** So many days can be looked at together, where there is a limit. */
  protected readonly mostDays: number = Number.POSITIVE_INFINITY;

  async #askDay(name: 'fromDate' | 'toDate', dom: Element | undefined): Promise<void> {
    const chosen = await this.tolka.showDatePicker({ dateValue: this[name], dom });
    if (!chosen) return;
    const days = { fromDate: this.fromDate, toDate: this.toDate, [name]: chosen };
    const between = diffDays(days.toDate, days.fromDate);
    if (between < 0) await this.core.showMessage('invalidSelectedDate');
    else if (name === 'fromDate' && between > this.mostDays)
      await this.core.showMessage('exceedavailabledays', [this.mostDays]);
    else this[name] = chosen;
  }

  /** Looks through all of them, whatever else they are narrowed by. */
  geTitlebarSearchData(text: string): void {
    this.typed = text;
    this.show();
    this.mark(this.voucherStore.rows[0]);
  }

  async readBarcode(text: string): Promise<void> {
    const wanted = text.toLowerCase();
    const found = this.voucherStore.find(
      ({ VoucherBarcode }) => VoucherBarcode?.toLowerCase().startsWith(wanted) === true,
    );
    if (!found) return this.core.showMessage('InvalidBarcode', [text]);
    if (!this.voucherStore.rows.includes(found)) this.widen(found);
    this.mark(found);
  }

  /** Whoever holds its paper in his hand wants to see this one, whatever the list was narrowed by. */
  protected widen({ VoucherDate }: SavedDocument): void {
    this.endSearch();
    this.FilterValue = ALL;
    const date = toTolkaDate(VoucherDate)!;
    if (date < this.fromDate) this.fromDate = date;
    if (date > this.toDate) this.toDate = date;
    this.show();
  }

  // What is done with one -------------------------------------------------------------------------------------------

  onVoucherListItemTap({ record }: RecordTap<SavedDocument>): void {
    this.mark(record);
  }

  /** What its kind has. Whether he may is asked when he wants to. */
  hasKey(key: DocumentKey): boolean {
    const { voucher } = this;
    const kind = voucher && kindOf(this.kinds, voucher);
    if (!kind) return false;
    if (key === 'View') return kind.view !== undefined;
    if (voucher.StatusID === CANCELLED) return false;
    return key === 'Print' ? !kind.hasNoPaper : (key === 'Edit' ? kind.edit : kind.cancel) !== undefined;
  }

  async onVoucherLabelBottomTap({ key }: KeyTap): Promise<void> {
    const { core, create, tolka, voucher } = this;
    if (key === 'New') return void (await create?.tap());
    if (!voucher || !(key in RIGHTS)) return;
    const name = key as DocumentKey;
    const document = name === 'Delete' ? this.#leaderOf(voucher) : voucher;
    const kind = kindOf(this.kinds, document)!;
    if (name === 'Edit' && document._IsUploaded === UPLOADED) return core.showMessage('VoucherIsUploaded');
    const isClosed = this.workingDayKeys.includes(name) && tolka.isHoliday();
    // A return and its invoice are two papers: he needs the right to the one that he chooses.
    const isAskedLater = name === 'Print' && kind.isTaxed;
    const mayDo = isAskedLater || (await tolka.getVouPri(document.VoucherCode, tolka[RIGHTS[name]]));
    if (isClosed || !mayDo) return core.showMessage('NoPrivilegeToAccess');
    await this.#keys[name](document, kind);
  }

  /** What cannot be done on a day off. */
  protected readonly workingDayKeys: readonly DocumentKey[] = [];

  /** Goods that were exchanged go with their invoice: that is what he needs the right and the approval for. */
  #leaderOf(document: SavedDocument): SavedDocument {
    const { InvNumber, InvType } = document;
    const invoice = this.voucherStore.allRows.find(
      ({ VoucherNumber, VoucherType }) => VoucherNumber === InvNumber && VoucherType === InvType,
    );
    return invoice && kindOf(this.kinds, invoice)?.cancel ? invoice : document;
  }

  readonly #keys: Record<DocumentKey, (document: SavedDocument, kind: SavedKind) => unknown> = {
    View: (document, kind) => kind.view?.(this, document),
    Edit: (document, kind) => kind.edit?.(this, document),
    Print: (document, kind) => this.print(document, kind),
    Delete: (document, kind) => this.cancel(document, kind),
  };

  protected print(document: SavedDocument, kind: SavedKind): Promise<unknown> {
    if (!kind.isTaxed) return this.app.printing.print(paperOf(document), kind.isPrintedAtOnce);
    const read = () => this.data.transaction((tx) => readSavedDocument(tx, kind, nameOfSaved(document)));
    return printThroughGate(this.app, document, { gate: this.isAtDesk ? 'desk' : 'row', read });
  }

  /** Says why, and is gone for the company as well. */
  protected async cancel(document: SavedDocument, { cancel }: SavedKind): Promise<void> {
    const { app, core, menu } = this;
    if (!cancel) return;
    const name = nameOfSaved(document);
    const isUnsent = !cancel.isAfterUpload;
    if (isUnsent && document._IsUploaded === UPLOADED) return core.showMessage('VoucherNotCancable');
    if (!cancel.write && !(await app.sales.mayCancel(name))) return;
    const others = cancel.write ? [] : await app.sales.cancelledAlong(name);
    const title = this.utils.series([
      `${this.lan(document, 'VouTypeName')} ${document.VoucherNumber}`,
      ...others,
    ]);
    if ((await core.showConfirmMessage('CancelVoucherConfirmation', [title])) !== true) return;
    const approvals = this.#approvalsOf(document);
    if (!(await isAllowed(approvals, document, cancel))) return;
    const isCancelled = cancel.write
      ? await this.#write(document, cancel.write, { approvals, isUnsent })
      : await app.sales.cancelVoucher(name, { approvals, isUnsent });
    if (!isCancelled) return;
    menu.reloadMenuStatus();
    // Data that came since it was sent still count it: what it has delivered waits no more, and what it took back cannot come back.
    const isCounted =
      document._IsUploaded === UPLOADED && document.VoucherDate < core.getSetting('lastSync', '');
    if (isCounted && !cancel.write) await app.sync.fullSync();
  }

  #asked: { document: SavedDocument; approvals: Approvals } | undefined;

  /** With what was allowed for it before, if it could not be cancelled then: the network may have gone, or the app. */
  #approvalsOf(document: SavedDocument): Approvals {
    const { app, core } = this;
    const before = this.#asked;
    if (before && isSame(before.document, document) && before.document.VoucherValue === document.VoucherValue)
      return before.approvals;
    const approvals = new Approvals(app, app.sales.allowedForCancelling(core, nameOfSaved(document)));
    this.#asked = { document, approvals };
    return approvals;
  }

  async #write(
    document: SavedDocument,
    write: NonNullable<Cancelling['write']>,
    { approvals, isUnsent }: { approvals: Approvals; isUnsent: boolean },
  ): Promise<true | undefined> {
    return this.tolka.saveDocument(async (tx, save) => {
      // The company may have got it while he gave his reasons.
      const now = await readSavedDocument(tx, kindOf(this.kinds, document)!, nameOfSaved(document));
      const isLate = isUnsent && now?._IsUploaded === UPLOADED;
      if (!now || now.StatusID === CANCELLED || isLate) save.refuse('VoucherNotCancable');
      await write(this.app, tx, save, document);
      const name = nameOfSaved(document);
      await approvals.save(tx, { type: name.VouTypeID, number: name.VouNumber, date: save.date });
      this.menu.reopenOperation(tx, name);
      return true;
    });
  }
}

/** Where a supervisor has no say, he gives his reasons alone. */
async function isAllowed(
  approvals: Approvals,
  document: SavedDocument,
  { isApproved, operation }: Cancelling,
): Promise<boolean> {
  if (operation === undefined) return true;
  const code = typeof operation === 'string' ? operation : operation(document);
  const asked = isApproved
    ? await approvals.ask(code, {
        ACCustomField3: document.PartyID,
        ACCustomField5: document.VoucherType,
        ACCustomField6: document.VoucherNumber,
        ACCustomField8: document.VoucherValue,
        ACCustomField9: JSON.stringify(described(document)),
      })
    : await approvals.askReasons(code);
  return asked !== undefined;
}

/** What she knows it by. */
const described = (document: SavedDocument) => ({
  TotalValue: document.VoucherValue,
  VoucherNumber: document.VoucherNumber,
  VoucherDate: toDMYString(document.VoucherDate),
  ...namesFrom(document, 'VouTypeName'),
});

const RIGHTS = {
  View: 'VouPrivilegView',
  Edit: 'VouPrivilegEdit',
  Print: 'VouPrivilegPrint',
  Delete: 'VouPrivilegCancel',
} as const satisfies Record<DocumentKey, string>;

const dayOf = (date: string): string => date.slice(0, 8);

const isSame = (one: SavedDocument, other: SavedDocument | undefined): boolean =>
  one.VoucherNumber === other?.VoucherNumber &&
  one.VoucherType === other.VoucherType &&
  one.VoucherCode === other.VoucherCode;
