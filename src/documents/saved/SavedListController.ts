/**
 * The documents of this device, of several kinds, in one list: narrowed by kind and day, searched and scanned. One of them is marked; below
 * stands what can be done with it.
 */
import { toDateTolkaString } from '../../base/dates.ts';
import { type Text, texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { Statement } from '../../data/sql.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { ListSeek, RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import {
  CANCELLED,
  kindOf,
  type SavedDocument,
  type SavedKind,
  savedDocuments,
  UPLOADED,
} from './savedKind.ts';

const ALL = 'All';

const names = texts({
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
    const documents = await core.busy('LoadingItem', () => data.transaction((tx) => tx.getData(statement)));
    this.voucherStore.load(documents);
    if (!documents.some(({ VoucherCode }) => VoucherCode === this.FilterValue)) this.FilterValue = ALL;
    this.#narrow();
    this.#mark(documents.find((one) => isSame(one, voucher)) ?? this.voucherStore.rows[0]);
  }

  async onPanelChange(): Promise<void> {
    await this.refreshVoucher();
  }

  get isAtDesk(): boolean {
    return this.core.deviceType === 'Desktop';
  }

  /** Those that there are, in the order in which they first appear. */
  get codes(): readonly { code: string; document?: SavedDocument }[] {
    const first = new Map<string, SavedDocument>();
    for (const document of this.voucherStore.allRows)
      if (!first.has(document.VoucherCode)) first.set(document.VoucherCode, document);
    return [{ code: ALL }, ...[...first].map(([code, document]) => ({ code, document }))];
  }

  #narrow(): void {
    const { field, way } = savedOrders[this.order.OrderID]!;
    const { FilterValue, voucherStore: store } = this;
    store.clearFilter(true);
    store.sort([field], way);
    if (this.typed) store.search(documentSearch(this.typed));
    else {
      if (FilterValue !== ALL) store.filter(({ VoucherCode }) => VoucherCode === FilterValue);
      if (this.isAtDesk) store.filter(this.#isOfTheseDays());
    }
  }

  #isOfTheseDays(): (document: SavedDocument) => boolean {
    const [from, to] = [toDateTolkaString(this.fromDate), toDateTolkaString(this.toDate)].map(dayOf);
    return ({ VoucherDate }) => dayOf(VoucherDate) >= from! && dayOf(VoucherDate) <= to!;
  }

  #mark(document: SavedDocument | undefined): void {
    this.voucher = document && this.voucherStore.rows.includes(document) ? document : undefined;
    this.seek = { record: this.voucher };
  }

  // What is shown ---------------------------------------------------------------------------------------------------

  async onVoucherLabelHeaderTap({ key, element }: KeyTap): Promise<void> {
    if (key === 'OrderBy') await this.order.ask(element);
    else if (key === 'fromDate' || key === 'toDate') await this.#askDay(key, element);
    else if (key) this.FilterValue = key;
    this.#narrow();
    if (!this.voucher || !this.voucherStore.rows.includes(this.voucher))
      this.#mark(this.voucherStore.rows[0]);
  }

  async #askDay(name: 'fromDate' | 'toDate', dom: Element | undefined): Promise<void> {
    const chosen = await this.tolka.showDatePicker({ dateValue: this[name], dom });
    if (!chosen) return;
    const days = { fromDate: this.fromDate, toDate: this.toDate, [name]: chosen };
    if (dayOf(toDateTolkaString(days.fromDate)) > dayOf(toDateTolkaString(days.toDate)))
      await this.core.showMessage('invalidSelectedDate');
    else this[name] = chosen;
  }

  /** Looks through all of them, whatever else they are narrowed by. */
  geTitlebarSearchData(text: string): void {
    this.typed = text;
    this.#narrow();
    this.#mark(this.voucherStore.rows[0]);
  }

  async readBarcode(text: string): Promise<void> {
    const wanted = text.toLowerCase();
    const found = this.voucherStore.rows.find(({ VoucherBarcode }) =>
      VoucherBarcode?.toLowerCase().startsWith(wanted),
    );
    if (found) this.#mark(found);
    else await this.core.showMessage('InvalidBarcode', [text]);
  }

  // What is done with one -------------------------------------------------------------------------------------------

  onVoucherListItemTap({ record }: RecordTap<SavedDocument>): void {
    this.#mark(record);
  }

  /** What its kind has. Whether he may is asked when he wants to. */
  hasKey(key: DocumentKey): boolean {
    const { voucher } = this;
    const kind = voucher && kindOf(this.kinds, voucher);
    if (!kind) return false;
    if (key === 'Print') return true;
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
    Print: ({ VoucherCode, VoucherNumber, VoucherType }) =>
      this.app.printing.print({ VoucherCode, VoucherNumber, VoucherType }),
    Delete: (document, kind) => this.cancel(document, kind),
  };

  /** Says why, and is gone for the company as well. */
  protected async cancel(document: SavedDocument, { cancel }: SavedKind): Promise<void> {
    const { app, core, tolka } = this;
    if (!cancel) return;
    if (document._IsUploaded === UPLOADED) return core.showMessage('VoucherNotCancable');
    if ((await core.showConfirmMessage('CancelVoucherConfirmation')) !== true) return;
    const approvals = new Approvals(app);
    if (!(await approvals.askReasons(cancel.operation))) return;
    const isCancelled = await tolka.saveDocument(async (tx, save) => {
      // The company may have got it while he gave his reasons.
      const now = (await tx.getData(this.#statement!)).find((one) => isSame(one, document));
      if (!now || now.StatusID === CANCELLED || now._IsUploaded === UPLOADED)
        save.refuse('VoucherNotCancable');
      await cancel.write(app, tx, save, document);
      await approvals.save(tx);
      return true;
    });
    if (!isCancelled) return;
    core.onPanelChange('voucherSaved', {});
    await this.refreshVoucher();
  }
}

const RIGHTS = {
  View: 'VouPrivilegView',
  Edit: 'VouPrivilegEdit',
  Print: 'VouPrivilegPrint',
  Delete: 'VouPrivilegCancel',
} as const satisfies Record<DocumentKey, string>;

const dayOf = (date: string): string => date.slice(0, 8);

const isSame = (one: SavedDocument, other: SavedDocument | undefined): boolean =>
  one.VoucherNumber === other?.VoucherNumber && one.VoucherType === other.VoucherType;
