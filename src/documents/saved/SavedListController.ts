/**
 * The documents of this device, of several kinds, in one list: narrowed by kind and day, searched and scanned. One of them is marked; below
 * stands what can be done with it.
 */
import { diffDays, toDateTolkaString } from '../../base/dates.ts';
import { type Text, texts } from '../../base/translations.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { Statement } from '../../data/sql.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { ListSeek, RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import { paperOf, printThroughGate } from './printGate.ts';
import {
  CANCELLED,
  type Cancelling,
  kindOf,
  nameOfSaved,
  readSavedDocument,
  type SavedDocument,
  type SavedKind,
  savedDocuments,
  UPLOADED,
} from './savedKind.ts';

const ALL = 'All';
/** Goods that came back on the same voucher as an invoice are looked for apart from others. */
const WITH_INVOICE = 'RETURNANDINVOICE';

const names = texts({
  all: ['All', 'الكل', 'Tous'],
  withInvoice: ['Return and invoice', 'مرتجع وفاتورة', 'Retour et facture'],
  newestDate: ['Newest first', 'الأحدث أولًا', 'Plus récents'],
  oldestDate: ['Oldest first', 'الأقدم أولًا', 'Plus anciens'],
  highestNumber: ['Highest number', 'الرقم الأعلى', 'Numéro le plus haut'],
  lowestNumber: ['Lowest number', 'الرقم الأدنى', 'Numéro le plus bas'],
});

/** The orders by the numbers that the company knows them by. */
const savedOrders: readonly {
  name: Text;
  field: 'VoucherDate' | 'VoucherNumber';
  way: 'ASC' | 'DESC';
}[] = [
  { name: names.newestDate, field: 'VoucherDate', way: 'DESC' },
  { name: names.oldestDate, field: 'VoucherDate', way: 'ASC' },
  { name: names.highestNumber, field: 'VoucherNumber', way: 'DESC' },
  { name: names.lowestNumber, field: 'VoucherNumber', way: 'ASC' },
];

const partyNames = (document: SavedDocument) => [
  ...[document.PartyDescLan1, document.PartyDescLan2, document.PartyDescLan3, document.PartyDescLan4],
];

const documentSearch = searchBy<SavedDocument>((document) => [
  ...(document.VoucherValue === null ? [] : partyNames(document)),
  document.VouTypeNameLan1,
  document.VouTypeNameLan2,
  document.VouTypeNameLan3,
  document.VouTypeNameLan4,
  document.VoucherNumber,
  document.VoucherBarcode,
  document.VoucherCode,
]);

export type DocumentKey = 'View' | 'Edit' | 'Print' | 'Delete';
export type DocumentTest = (document: SavedDocument) => boolean;

const choiceOf = ({ InvNumber, VoucherCode }: SavedDocument): string =>
  InvNumber ? WITH_INVOICE : VoucherCode;

export abstract class SavedListController extends ScreenController {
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

  #statement: Statement<SavedDocument, []> | undefined;

  async initPanel(): Promise<unknown> {
    await this.refreshVoucher();
    return this.voucherStore.totalCount === 0 && !this.create ? this.refuse('NoVouchers') : undefined;
  }

  /** Reads them anew: some may have been changed, or sent. */
  async refreshVoucher(): Promise<void> {
    const { core, data, voucher } = this;
    this.#statement ??= savedDocuments(this.kinds);
    const statement = this.#statement;
    const read = await core.busy('LoadingItem', () => data.transaction((tx) => tx.getData(statement)));
    const documents = this.listed(read);
    this.voucherStore.load(documents);
    if (!this.choices.some(({ key }) => key === this.FilterValue)) this.FilterValue = ALL;
    this.show();
    this.mark(documents.find((one) => isSame(one, voucher)) ?? this.voucherStore.rows[0]);
  }

  /** Which of them are listed, and how. */
  protected listed(documents: SavedDocument[]): SavedDocument[] {
    return documents;
  }

  async onPanelChange(): Promise<void> {
    await this.refreshVoucher();
  }

  get isAtDesk(): boolean {
    return this.core.deviceType === 'Desktop';
  }

  /** The kinds that there are, in the order in which they first appear. */
  get choices(): readonly { key: string; text: string }[] {
    const kinds = new Map<string, string>();
    for (const document of this.voucherStore.allRows) {
      const key = choiceOf(document);
      if (key !== WITH_INVOICE && !kinds.has(key)) kinds.set(key, this.lan(document, 'VouTypeName'));
    }
    if (this.voucherStore.allRows.some(({ InvNumber }) => InvNumber))
      kinds.set(WITH_INVOICE, this.text(names.withInvoice));
    return [{ key: ALL, text: this.text(names.all) }, ...[...kinds].map(([key, text]) => ({ key, text }))];
  }

  /** Shows what passes all tests, in the chosen order. */
  protected show(): void {
    const { field, way } = savedOrders[this.order.OrderID]!;
    const store = this.voucherStore;
    store.clearFilter(true);
    store.sort([field], way);
    if (this.typed) store.search(documentSearch(this.typed));
    else for (const test of this.tests) store.filter(test);
    if (!this.voucher || !store.rows.includes(this.voucher)) this.mark(store.rows[0]);
  }

  /** What the list is narrowed by. */
  protected get tests(): readonly DocumentTest[] {
    const { FilterValue } = this;
    return [
      ...(FilterValue === ALL ? [] : [(document: SavedDocument) => choiceOf(document) === FilterValue]),
      ...(this.isAtDesk ? [this.#isOfTheseDays()] : []),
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
    this.show();
  }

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
    const found = this.voucherStore.rows.find(({ VoucherBarcode }) =>
      VoucherBarcode?.toLowerCase().startsWith(wanted),
    );
    if (found) this.mark(found);
    else await this.core.showMessage('InvalidBarcode', [text]);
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
    if (key === 'Print') return !kind.hasNoPaper;
    if (key === 'View') return kind.view !== undefined;
    return voucher.StatusID !== CANCELLED && (key === 'Edit' ? kind.edit : kind.cancel) !== undefined;
  }

  async onVoucherLabelBottomTap({ key }: KeyTap): Promise<void> {
    const { core, create, tolka, voucher } = this;
    if (key === 'New') return void (await create?.tap());
    if (!voucher || !(key in RIGHTS)) return;
    const name = key as DocumentKey;
    const isClosed = (name === 'View' || name === 'Print') && tolka.isHoliday();
    if (isClosed || !(await tolka.getVouPri(voucher.VoucherCode, tolka[RIGHTS[name]])))
      return core.showMessage('NoPrivilegeToAccess');
    await this.#keys[name](voucher, kindOf(this.kinds, voucher)!);
  }

  readonly #keys: Record<DocumentKey, (document: SavedDocument, kind: SavedKind) => unknown> = {
    View: (document, kind) => kind.view?.(this, document),
    Edit: (document, kind) =>
      document._IsUploaded === UPLOADED
        ? this.core.showMessage('VoucherIsUploaded')
        : kind.edit?.(this, document),
    Print: (document, kind) => this.print(document, kind),
    Delete: (document, kind) => this.cancel(document, kind),
  };

  protected print(document: SavedDocument, kind: SavedKind): Promise<void> {
    if (!kind.isTaxed) return this.app.printing.print(paperOf(document));
    const read = () => this.data.transaction((tx) => readSavedDocument(tx, kind, nameOfSaved(document)));
    return printThroughGate(this.app, document, { gate: this.isAtDesk ? 'desk' : 'row', read });
  }

  /** Says why, and is gone for the company as well. */
  protected async cancel(document: SavedDocument, { cancel }: SavedKind): Promise<void> {
    const { app, core } = this;
    if (!cancel) return;
    const name = nameOfSaved(document);
    const isLate = document._IsUploaded === UPLOADED && !cancel.isAfterUpload;
    if (cancel.write && isLate) return core.showMessage('VoucherNotCancable');
    if ((await core.showConfirmMessage('CancelVoucherConfirmation')) !== true) return;
    const approvals = new Approvals(app);
    if (!(await isAllowed(approvals, document, cancel))) return;
    const sayWhy = (tx: Transaction, { date }: DocumentSave) =>
      approvals.save(tx, { type: name.VouTypeID, number: name.VouNumber, date });
    const isCancelled = cancel.write
      ? await this.#write(document, cancel.write, { isAfterUpload: cancel.isAfterUpload === true, sayWhy })
      : await app.sales.cancelVoucher(name, { write: sayWhy });
    if (!isCancelled) return;
    core.onPanelChange('voucherSaved', {});
    await this.refreshVoucher();
  }

  async #write(
    document: SavedDocument,
    write: NonNullable<Cancelling['write']>,
    { isAfterUpload, sayWhy }: { isAfterUpload: boolean; sayWhy: NonNullable<CancelWrite> },
  ): Promise<true | undefined> {
    return this.tolka.saveDocument(async (tx, save) => {
      // The company may have got it while he gave his reasons.
      const now = await readSavedDocument(tx, kindOf(this.kinds, document)!, nameOfSaved(document));
      const isLate = now?._IsUploaded === UPLOADED && !isAfterUpload;
      if (!now || now.StatusID === CANCELLED || isLate) save.refuse('VoucherNotCancable');
      await write(this.app, tx, save, document);
      await sayWhy(tx, save);
      return true;
    });
  }
}

type CancelWrite = (tx: Transaction, save: DocumentSave) => Promise<unknown>;

/** Where a supervisor has no say, he gives his reasons alone. */
async function isAllowed(
  approvals: Approvals,
  document: SavedDocument,
  { isApproved, operation }: Cancelling,
): Promise<boolean> {
  const code = typeof operation === 'string' ? operation : operation(document);
  const asked = isApproved
    ? await approvals.ask(code, {
        ...{ ACCustomField3: document.PartyID, ACCustomField5: document.VoucherType },
        ...{ ACCustomField6: document.VoucherNumber, ACCustomField8: document.VoucherValue },
      })
    : await approvals.askReasons(code);
  return asked !== undefined;
}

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
