/**
 * How far the company is with what he has sent. Only the company knows, so it is asked each time; its last answer about everything is kept, and
 * shown until a new one comes.
 */
import type { App } from '../../app.ts';
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { namesOf } from '../../base/names.ts';
import type { Text } from '../../base/translations.ts';
import { askFigures, keptFigures } from '../../core/product/keptFigures.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Failure } from '../../data/outcomes.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { CANCELLED } from '../../documents/saved/savedKind.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import { orderNames } from '../../ui/pick-list/orderNames.ts';
import { TrackingFilter } from './TrackingFilter.ts';
import texts from './texts.ts';
import {
  hasLines,
  kindOf,
  readCustomers,
  readLines,
  readVouchers,
  type TrackedCustomer,
  type TrackedLine,
  type TrackedVoucher,
  type VoucherList,
} from './trackedVouchers.ts';
import { type ListedVoucher, openWaiting, readWaiting, together } from './waitingVouchers.ts';

/** The name under which the answer is kept. */
const KEPT = 'VoucherTracking';

/**
 * A search looks in the customer's name and in the number. Waiting vouchers go through it too,
 * since they lie in the same store.
 */
const voucherSearch = searchBy<ListedVoucher>((one) => [...namesOf(one, 'CustomerDesc'), one.VouNumber]);
const lineSearch = searchBy<TrackedLine>((line) => [...namesOf(line, 'ItemName'), line.ItemNumber]);

/** The first one is that of the company. */
const lineOrders: readonly [name: Text, by?: 'ItemName' | keyof TrackedLine, way?: 'ASC' | 'DESC'][] = [
  [texts.asSent],
  [orderNames.nameUp, 'ItemName', 'ASC'],
  [orderNames.nameDown, 'ItemName', 'DESC'],
  [orderNames.numberUp, 'ItemNumber', 'ASC'],
  [orderNames.numberDown, 'ItemNumber', 'DESC'],
  [orderNames.quantityUp, 'TotalItemQty', 'ASC'],
  [orderNames.quantityDown, 'TotalItemQty', 'DESC'],
  [orderNames.valueUp, 'VouTotalVal', 'ASC'],
  [orderNames.valueDown, 'VouTotalVal', 'DESC'],
];

/**
 * Rows from two sources meet here: what the company told, in #told, and what waits on the device,
 * read anew by #list at each load. A change of filter or a request ends in #list, which fills the
 * store that the view draws. The open voucher has a store of its own, so its lines come and go
 * without touching the list.
 */
export class VoucherTrackingController extends ScreenController {
  readonly voucherTrackingStore = new RecordStore<ListedVoucher>();
  readonly filter = new TrackingFilter(this);
  /**
   * Only the company's rows, apart from the store, so that waiting ones can be joined to them
   * again without piling up.
   */
  #told: readonly TrackedVoucher[] = [];
  #customers: readonly TrackedCustomer[] = [];
  /** When the company has said what is listed. */
  toldAt: string | undefined;
  isAsking = false;
  /** Why it has not said more. */
  failure: Failure | undefined;
  /**
   * The number of the latest request. An answer that carries a lower one is dropped.
   */
  #asked = 0;

  selectedRecord: TrackedVoucher | undefined;
  readonly vouDetailsStore = new RecordStore<TrackedLine>();
  /**
   * The lines in the order in which they were sent. The store is sorted, this is not, so the first
   * order can be restored.
   */
  #lines: readonly TrackedLine[] = [];
  isReading = false;
  linesFailure: Failure | undefined;
  readonly order = new ListOrder(
    this,
    lineOrders.map(([name]) => name),
  );
  typed = '';

  async initPanel(): Promise<void> {
    this.openPage({ name: 'list', titlebar: this.definition.titlebar });
    await this.#showKept();
    // Not awaited here: the panel is ready with the kept rows, and the answer replaces them when
    // it comes.
    this.run(() => this.refreshData());
  }

  // The list --------------------------------------------------------------------------------------------------------

  async #showKept(): Promise<void> {
    const kept = await keptFigures<VoucherList>(this.app, KEPT);
    this.toldAt = kept?.toldAt;
    // The kept answer is about everything, so the filter has to be applied here. Without a kept
    // answer the company's part is empty and toldAt is undefined.
    this.#told = kept ? readVouchers(kept).filter((one) => this.filter.admits(one)) : [];
    this.#customers = kept ? readCustomers(kept) : [];
    await this.#list();
  }

  /** Asks up to now. What is listed stays until there is an answer. */
  async refreshData(): Promise<void> {
    const { app, core, filter, sync } = this;
    const { fields } = filter;
    const asked = ++this.#asked;
    const [operation, silent] = ['GetVoucherList', { silent: true }];
    this.isAsking = true;
    // Only an answer about everything goes through askFigures under the kept name. A narrowed one,
    // or one for a visited customer, is asked directly, so that it does not take the place of the
    // full answer.
    const isAll = !filter.isNarrowed && filter.visited === undefined;
    const answer = isAll
      ? await askFigures<VoucherList>(app, { kpiName: KEPT, operation, fields }, silent)
      : await sync.request<VoucherList>(operation, fields, silent);
    // If he taps twice, the requests are 1 and 2. When answer 1 arrives #asked is 2, so it is
    // left, and isAsking stays true until answer 2 is there.
    if (asked !== this.#asked) return; // he has chosen something else since
    this.isAsking = false;
    this.failure = answer.ok ? undefined : answer;
    if (answer.ok) {
      this.toldAt = toTolkaString(core.getDate());
      this.#told = readVouchers(answer.reply);
      this.#customers = readCustomers(answer.reply);
    }
    // Runs after a failure too: the told rows and their time stay as they were, but the waiting
    // vouchers may have changed.
    await this.#list();
  }

  async #list(): Promise<void> {
    const waiting = await readWaiting(this.app);
    this.voucherTrackingStore.load(
      together(
        this.#told,
        waiting.filter((one) => this.filter.admits(one)),
      ),
    );
  }

  /** Something was saved, cancelled or sent. */
  onPanelChange(): Promise<void> {
    return this.refreshData();
  }

  /** The key that asks anew says how old the list is. */
  refreshInterval(): void {}

  /**
   * The kept rows are narrowed first, so the new choice shows at once and still holds if the
   * company can't be reached.
   */
  async #narrow(): Promise<void> {
    await this.#showKept();
    await this.refreshData();
  }

  geTitlebarSearchData(text: string): void {
    this.typed = text;
    const { vouDetailsStore: lines, voucherTrackingStore: vouchers } = this;
    // One search field serves both pages. Both filters are cleared before the new one is set, so
    // an empty text brings back all rows and no search stays behind on the other page.
    lines.clearFilter();
    vouchers.clearFilter();
    if (!text) return;
    if (this.page?.name === 'details') lines.search(lineSearch(text));
    else vouchers.search(voucherSearch(text));
  }

  // One of them -----------------------------------------------------------------------------------------------------

  onVoucherTrackingListItemTap({ record }: RecordTap<ListedVoucher>): unknown {
    // The property `saved` tells a waiting voucher from a told one. A waiting one is opened
    // elsewhere and does not become selectedRecord.
    if ('saved' in record) return openWaiting(this, record);
    this.selectedRecord = record;
    // Set before #showLines, which sorts by it. The lines are emptied before the page opens, or
    // those of the voucher seen before would show under this one.
    this.order.OrderID = 0;
    this.linesFailure = undefined;
    this.#showLines([]);
    const isSearched = hasLines(record);
    this.openPage({
      name: 'details',
      titlebar: {
        title: kindOf(record)?.name ?? '',
        subtitle: record.VouNumber,
        ...(isSearched && { option2: 'titlebarSearch' }),
      },
    });
    if (isSearched) this.run(() => this.getVoucherDetailsData(record));
    return undefined;
  }

  async getVoucherDetailsData(voucher: TrackedVoucher): Promise<void> {
    this.isReading = true;
    this.linesFailure = undefined;
    const answer = await readLines(this.app, voucher);
    // Compares the record itself, which the tap has put in selectedRecord. A late answer then
    // can't put its lines or its failure under another voucher.
    if (voucher !== this.selectedRecord) return; // he looks at another one by now
    this.isReading = false;
    this.linesFailure = answer.ok ? undefined : answer;
    if (answer.ok) this.#showLines(answer.reply.lines);
  }

  #showLines(lines: readonly TrackedLine[]): void {
    this.#lines = lines;
    this.#sort();
  }
  #sort(): void {
    // OrderID is the place in lineOrders: 5 gives TotalItemQty and ASC, and 0 gives no field, so
    // the lines stay as loaded. A name is sorted by the column of his language.
    const [, field, way] = lineOrders[this.order.OrderID]!;
    this.vouDetailsStore.load(this.#lines);
    if (field)
      this.vouDetailsStore.sort([field === 'ItemName' ? `ItemName${this.core.LangTag}` : field], way);
  }

  // Keys ------------------------------------------------------------------------------------------------------------

  async onVoucherTrackingLabelTap({ element, key }: KeyTap): Promise<unknown> {
    const { filter, selectedRecord: voucher } = this;
    if (key === 'Refresh') return this.refreshData();
    if (key === 'Filter') return (await filter.ask(this.#customers)) && this.#narrow();
    if (key === 'ShowAll') {
      filter.clear();
      return this.#narrow();
    }
    if (key === 'OrderBy') return (await this.order.ask(element)) && this.#sort();
    // The keys below act on the open voucher, those above need none.
    if (!voucher) return undefined;
    if (key === 'Again') return this.getVoucherDetailsData(voucher);
    if (key === 'MoreDetails')
      return this.core.showNewMessageBox({ tplMessage: 'vocherTrackingDetailsMessage', LabelData: voucher });
    // A print key counts only if it is the one of this kind, so #print may rely on a kind being
    // found.
    return key === kindOf(voucher)?.print ? this.#print(voucher, key) : undefined;
  }

  async #print(voucher: TrackedVoucher, key: string): Promise<void> {
    const { app, core, tolka } = this;
    const { VouNumber: VoucherNumber, VouStatusID, VouType: VoucherType } = voucher;
    const { code: VoucherCode } = kindOf(voucher)!;
    // Only kinds printed with the key Print are stopped when cancelled. The privilege is asked per
    // voucher code, after this check.
    if (key === 'Print' && VouStatusID === CANCELLED) return core.showMessage('printNotAllowed');
    if (!(await tolka.getVouPri(VoucherCode, tolka.VouPrivilegPrint)))
      return core.showMessage('NoPrivilegeToAccess');
    const record = { VoucherCode, VoucherNumber, VoucherType };
    // A credit note hands over its whole content, while the others are printed from code, number
    // and type.
    if (key === 'PrintCN') await app.printing.print({ ...record, ...paperOf(app, voucher) });
    else await app.printing.printListed(record);
  }
}

/** What the paper of a credit note says: the company has told all of it. */
function paperOf({ utils }: App, note: TrackedVoucher) {
  // VouTotalVal includes the tax: a total of 115 with 15 tax gives 100 before VAT. A missing tax
  // counts as 0, and then both values are equal.
  const [tax, value] = [note.VouVatVal ?? 0, note.VouTotalVal];
  return {
    ...note,
    VouTypeCode: 'CREDITNOTE',
    VoucherName: note.InvoiceNumber,
    CreditNoteNumber: note.VouNumber,
    CreditNoteDate: toTolkaDate(note.VouDate),
    CreditNoteRequestDate: toTolkaDate(note.VouCNRDate),
    CreditNoteValueBeforeVAT: utils.toMoney(value - tax),
    CreditNoteValueWithVAT: value,
    CreditNoteVATValue: tax,
    InvoiceReferenceNumber: note.InvoiceNumber ?? note.InvoiceID,
  };
}
