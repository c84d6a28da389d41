/**
 * Goods for a business are delivered with a note, and invoiced later: here. The salesman sees what was delivered to the visited customer, or to
 * all outside of a visit, has invoices made of it, and sees what the tax authority says of them. Both lists are the company's.
 */
import { addDays, getEndOfDayDate, toToday, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { namesOf } from '../../base/names.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Failure } from '../../data/outcomes.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import { isNewestEInvoice, type ZatcaVoucher } from '../../data/tables/einvoice.ts';
import { Scope } from '../../data/tables/sync.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import type { PrintRecord } from '../../printing/printedDocument.ts';
import { tellStored } from '../answers.ts';
import { RETURNS } from '../completeInvoice.ts';
import { ClearanceStatus } from '../taxGateways.ts';
import { RETURNED, seriesOf } from './askedNotes.ts';
import {
  type ConvertedNote,
  type DeliveryNote,
  getConvertedDeliveryNotes,
  getDeliveryNotes,
  idOf,
} from './companyNotes.ts';
import { convertNotes, findConverted } from './convertNotes.ts';
import './texts.ts';

interface ConversionConfig {
  /** 0 opens the list of what is invoiced. */
  isDeliveryNote?: 0 | 1;
}

/** What the device knows of a document: the company does not say when it was made, and what it is worth. */
interface Known {
  type: number;
  number: string;
  date: string;
  value: number;
}
const KNOWN = sql<Known>`
  SELECT InvoiceType AS type, InvoiceNumber AS number, InvoiceDate AS date, InvoiceTotalVal AS value FROM bfruInvoiceHeader
  UNION ALL SELECT ReturnType, ReturnNumber, ReturnDate, ReturnTotalVal FROM bfruReturnHeader`;

type EInvoice = Pick<
  ZatcaVoucher,
  | 'VoucherGuid'
  | 'VoucherNumber'
  | 'VoucherType'
  | 'ZatcaStatusID'
  | 'ZatcaVoucherTypeID'
  | 'ZatcaErrorCode'
  | 'ZatcaErrorMessage'
>;
const E_INVOICES = sql<EInvoice>`
  SELECT VoucherGuid, VoucherNumber, VoucherType, ZatcaStatusID, ZatcaVoucherTypeID, ZatcaErrorCode,
    coalesce(ZatcaErrorMessage, _Remarks) AS ZatcaErrorMessage
  FROM bfruZatcaVoucher z WHERE ${isNewestEInvoice('z')}`;

/**
 * What the company does not know, or has refused: it could give their numbers once more. Returns have the same numbers as notes and as tax
 * documents.
 */
const UNSENT = sql<{ Count: number }, [isReturned: number]>`
  SELECT count(*) AS Count FROM (SELECT Id FROM bfruZatcaVoucher WHERE _IsUploaded <> 1 AND ${isOwn()}
    UNION ALL SELECT Id FROM bfruReturnHeader WHERE _IsUploaded <> 1 AND ${isOwn()} AND ?1 = 1)`;

/** The value of `ZatcaDNConvertingModeID` with which salesmen have invoices made. */
const BY_SALESMEN = 2;

export class DeliveryNoteConversionController extends ScreenController<ConversionConfig> {
  /** 1 while what is to be invoiced is shown. */
  isDeliveryNote: 0 | 1 = 1;
  readonly deliveryNotesStore = new RecordStore<DeliveryNote>();
  readonly convertedDNStore = new RecordStore<ConvertedNote>();
  /** In the order in which they were chosen. */
  readonly selectedVouchers = new Set<string>();
  fromDateFilter: string | null = null;
  toDateFilter: string | null = null;
  /** Why the lists may be out of date. */
  failure: Pick<Failure, 'message' | 'params'> | undefined;
  #known = new Map<string, Known>();

  async initPanel(config: ConversionConfig) {
    const refusal = this.#refusal;
    return refusal ? this.refuse(refusal) : this.reloadScreen(config);
  }

  /** Why nothing is converted here. New data may say so while the list is open. */
  get #refusal(): string | undefined {
    const { tolka } = this;
    if (!tolka.isEInvoicing()) return 'ZatcaNotActivated';
    return tolka.zatcaSetting?.ZatcaDNConvertingModeID === BY_SALESMEN ? undefined : 'NotAllowedToConvert';
  }

  get CustomerID(): number {
    return this.core.getIntSetting('VisitCustomerID', 0);
  }

  get allSelected(): boolean {
    const { totalCount } = this.deliveryNotesStore;
    return totalCount > 0 && this.selectedVouchers.size === totalCount;
  }

  /** When a document was made and what it is worth, where this device has made it. */
  knownOf(note: Parameters<typeof idOf>[0]): Known | undefined {
    return this.#known.get(idOf(note));
  }

  // What is listed --------------------------------------------------------------------------------------------------

  /** The company makes invoices of what it knows: so it hears first of what was delivered just now. */
  async reloadScreen({ isDeliveryNote = 1 }: ConversionConfig = {}): Promise<void> {
    this.isDeliveryNote = isDeliveryNote;
    this.fromDateFilter = null;
    this.toDateFilter = null;
    this.selectedVouchers.clear();
    this.failure = (await this.#upload()) ?? (await this.#readNotes()) ?? (await this.#readConverted());
  }

  /** More may have been delivered since. */
  refreshPanel(config: ConversionConfig): Promise<void> {
    this.core.endSearch();
    return this.reloadScreen(config);
  }

  /** The record of a customer was corrected here, and the company has not told anew what it says. */
  async onPanelChange(): Promise<void> {
    const { customer, data, deliveryNotesStore: notes } = this;
    const corrected = new Map<number, object>();
    await data.transaction(async (tx) => {
      for (const CustomerID of new Set(notes.allRows.map((note) => note.CustomerID))) {
        const record = await customer.getCustomer(tx, CustomerID);
        if (!record) continue;
        const { AdditionalNumber, BuildingNumber, City, CountryID, CustomerVatNumber } = record;
        const { District, PostalCode, Street } = record;
        const told = { AdditionalNumber, BuildingNumber, City, CountryID, CustomerVatNumber };
        corrected.set(CustomerID, { ...told, District, PostalCode, Street });
      }
    });
    notes.load(notes.allRows.map((note) => ({ ...note, ...corrected.get(note.CustomerID) })));
  }

  async #upload(): Promise<Pick<Failure, 'message' | 'params'> | undefined> {
    const { documents, others } = await this.sync.waitingWork();
    if (documents + others === 0) return undefined;
    const ended = await this.sync.runScope(Scope.Upload, { IncludeMedia: 0, uploadImage: 0 });
    if (ended.ok) return undefined;
    return { message: ended.message ?? 'missingSyncData', ...(ended.params && { params: ended.params }) };
  }

  async #readNotes(): Promise<Failure | undefined> {
    const { CustomerID, app, core } = this;
    const asked = await core.busy('Loading', () => getDeliveryNotes(app, CustomerID));
    if (!asked.ok) return asked;
    await findConverted(app, CustomerID, asked.notes);
    const { eInvoices, known } = await this.data.transaction(async (tx) => ({
      eInvoices: await tx.getData(E_INVOICES),
      known: await tx.getData(KNOWN),
    }));
    this.#known = new Map(known.map((one) => [`${one.type} ${one.number}`, one]));
    const made = new Set(eInvoices.map(({ VoucherGuid }) => VoucherGuid));
    this.deliveryNotesStore.load(
      asked.notes.filter(({ VoucherGuid }) => VoucherGuid === null || !made.has(VoucherGuid)),
    );
    return undefined;
  }

  async #readConverted(): Promise<Failure | undefined> {
    const { CustomerID, app, core, fromDateFilter: FromDate, toDateFilter: ToDate } = this;
    const asked = await core.busy('Loading', () =>
      getConvertedDeliveryNotes(app, CustomerID, { FromDate, ToDate }),
    );
    if (!asked.ok) return asked;
    this.convertedDNStore.load(asked.notes);
    await this.#mergeEInvoices();
    return undefined;
  }

  /** Until the company has an e-invoice, and while the authority has not decided, the device knows better how it stands. */
  async #mergeEInvoices(): Promise<void> {
    const own = await this.data.transaction((tx) => tx.getData(E_INVOICES));
    const merged = this.convertedDNStore.allRows.map((note) => {
      if (note.ConvertedAndSynced && note.ZatcaStatusID !== ClearanceStatus.waiting) return note;
      const { VoucherGuid: _, ...known } =
        own.find((one) => one.VoucherNumber === note.VoucherNumber && one.VoucherType === note.VoucherType) ??
        {};
      return { ...note, ...known };
    });
    this.convertedDNStore.load(merged);
    this.convertedDNStore.sort(['VoucherDate', 'VoucherNumber'], 'DESC');
  }

  #show(isDeliveryNote: 0 | 1): void {
    this.core.endSearch();
    this.isDeliveryNote = isDeliveryNote;
  }

  /** Asks the company anew for the list in sight. What was listed stays while it does not answer. */
  async #refresh(): Promise<void> {
    this.failure =
      (await this.#upload()) ?? (this.isDeliveryNote ? await this.#readNotes() : await this.#readConverted());
    const listed = new Set(this.deliveryNotesStore.allRows.map(idOf));
    for (const id of this.selectedVouchers) if (!listed.has(id)) this.selectedVouchers.delete(id);
  }

  geTitlebarSearchData(text: string): void {
    const store = this.isDeliveryNote ? this.deliveryNotesStore : this.convertedDNStore;
    store.clearFilter(true);
    const find = noteSearch(text);
    if (this.isDeliveryNote) this.deliveryNotesStore.search(find);
    else this.convertedDNStore.search(find);
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  onHeaderContainerTap = async ({ element, key }: KeyTap): Promise<void> => {
    if (key === 'new') this.#show(1);
    if (key === 'converted') {
      this.#show(0);
      await this.#mergeEInvoices();
    }
    if (key === 'refreshAndShow') await this.#refresh();
    if (key === 'fromDate' || key === 'toDate') await this.#askDay(key, element);
    if (key === 'clearFrom') await this.#narrow({ from: null });
    if (key === 'clearTo') await this.#narrow({ to: null });
    if (key === 'selectAll') this.#selectAll();
    if (key === 'Confirm') await this.convertSelected();
  };

  async #askDay(key: 'fromDate' | 'toDate', dom: Element | undefined): Promise<void> {
    const now = this.core.getDate();
    const isFrom = key === 'fromDate';
    const known = toTolkaDate(isFrom ? this.fromDateFilter : this.toDateFilter);
    const chosen = await this.tolka.showDatePicker({
      dateValue: known ?? (isFrom ? addDays(now, -1) : now),
      dom,
    });
    if (!chosen) return;
    await this.#narrow(
      isFrom ? { from: toTolkaString(toToday(chosen)) } : { to: toTolkaString(getEndOfDayDate(chosen)) },
    );
  }

  async #narrow({
    from = this.fromDateFilter,
    to = this.toDateFilter,
  }: {
    from?: string | null;
    to?: string | null;
  }): Promise<void> {
    if (from && to && from > to) return this.core.showMessage('invalidSelectedDate');
    this.fromDateFilter = from;
    this.toDateFilter = to;
    this.failure = await this.#readConverted();
  }

  /** All of them, also those that a search hides: so it waits until the search is over. */
  #selectAll(): void {
    if (this.core.searchIsActive) return;
    const { allSelected, deliveryNotesStore, selectedVouchers } = this;
    if (allSelected) selectedVouchers.clear();
    else for (const note of deliveryNotesStore.allRows) selectedVouchers.add(idOf(note));
    deliveryNotesStore.refresh();
  }

  onDeliveryNotesListItemTap = ({ record }: RecordTap<DeliveryNote>): void => {
    const id = idOf(record);
    if (!this.selectedVouchers.delete(id)) this.selectedVouchers.add(id);
    this.deliveryNotesStore.refresh();
  };

  onConvertedDNsListItemTap = async ({ key, record }: RecordTap<ConvertedNote>): Promise<void> => {
    if (key === 'Open') await this.#open(record);
    if (key === 'Print') await this.#print(record);
    if (key === 'Response') await tellStored(this.app, record);
  };

  // What is done ----------------------------------------------------------------------------------------------------

  async convertSelected(): Promise<void> {
    const { app, core, data, deliveryNotesStore, selectedVouchers } = this;
    const all = deliveryNotesStore.allRows;
    const notes = [...selectedVouchers].flatMap((id) => all.find((note) => idOf(note) === id) ?? []);
    if (notes.length === 0) return core.showMessage('PleaseSelectDN');
    const refusal = this.#refusal;
    if (refusal) return core.showMessage(refusal);
    // The company numbers invoices behind those that it knows.
    const failure = await this.#upload();
    if (failure) return core.showMessage(failure.message, failure.params);
    const isReturned = notes.some(({ DeliveryNoteType }) => DeliveryNoteType === RETURNED);
    const unsent = await data.transaction((tx) => tx.getRecord(UNSENT, isReturned ? 1 : 0));
    if (unsent?.Count) return core.showMessage('PleaseSyncUnsentVouchers');
    if ((await core.showConfirmMessage('convertNotes', [notes.length])) !== true) return;
    core.endSearch();
    // The tax authority gets them in their order. One that it answers with an error holds up no other.
    const sent = await app.einvoice.resendPendingZatcaInvoices({ isResendAllPendingInvoice: true });
    if (!sent.ok) {
      await sent.tell();
      if (sent.isSilent) return;
    }
    const converted = await convertNotes(app, notes);
    await this.reloadScreen({ isDeliveryNote: converted > 0 ? 0 : 1 });
    // What has become of nothing stays chosen.
    const left = deliveryNotesStore.allRows.filter((note) => notes.some((one) => idOf(one) === idOf(note)));
    for (const note of left) selectedVouchers.add(idOf(note));
  }

  /** By what its paper is found. What the authority has not cleared yet is still a delivery note. */
  async #find({
    VoucherNumber,
    VoucherType,
    ZatcaStatusID,
  }: ConvertedNote): Promise<PrintRecord | undefined> {
    const isReturn = RETURNS.includes(VoucherType);
    const series = await this.data.transaction((tx) => seriesOf(tx, VoucherType));
    // The company tells all that came back alike.
    const isAlike = isReturn && !this.knownOf({ VoucherNumber, VoucherType });
    return this.app.printing.find({
      VoucherNumber,
      VoucherType,
      ZatcaStatusID,
      VoucherCode: (isAlike ? undefined : series?.VouTypeCode) ?? (isReturn ? 'RETURN' : 'CASHINV'),
      IsDeliveryNote: ZatcaStatusID === ClearanceStatus.cleared ? 0 : 1,
    });
  }

  async #open(note: ConvertedNote): Promise<void> {
    const { core, tolka } = this;
    const record = await this.#find(note);
    if (!record) return;
    const { held, VoucherCode, VoucherNumber, VoucherType } = record;
    if (!(await tolka.getVouPri(VoucherCode, tolka.VouPrivilegView)))
      return core.showMessage('NoPrivilegeToAccess');
    const printData = held && record;
    await (RETURNS.includes(VoucherType)
      ? core.addPanel('sales-viewreturn', {
          ReturnType: VoucherType,
          ReturnNumber: VoucherNumber,
          printData,
        })
      : core.addPanel('sales-viewinvoice', {
          InvoiceType: VoucherType,
          InvoiceNumber: VoucherNumber,
          printData,
        }));
  }

  async #print(note: ConvertedNote): Promise<void> {
    const { app, core, tolka } = this;
    const record = await this.#find(note);
    if (!record) return;
    if (await tolka.getVouPri(record.VoucherCode, tolka.VouPrivilegPrint)) await app.printing.print(record);
    else await core.showMessage('NoPrivilegeToAccess');
  }
}

const noteSearch = searchBy<DeliveryNote | ConvertedNote>((note) => [
  note.VoucherNumber,
  note.VoucherBarcode,
  note.CustomerNumber,
  ...namesOf(note, 'VouTypeName'),
  ...namesOf(note, 'CustomerDesc'),
]);
