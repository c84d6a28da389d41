/**
 * What the tax authority has rejected, of the visited customer or, outside of a visit, of all. The salesman sees why, has the mistake corrected,
 * and issues the e-invoices again. Only the company knows the whole list, so it has to be reached.
 */
import { namesOf } from '../../base/names.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { Scope } from '../../data/tables/sync.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { type Answered, noteHeard, tellStored } from '../answers.ts';
import { ClearanceStatus } from '../taxGateways.ts';
import { reissue } from './reissue.ts';
import { getRejectedInvoices, type RejectedInvoice } from './rejectedInvoices.ts';
import './texts.ts';

/** The values of `FilterID`. */
export const Filter = { New: 0, Processed: 1 } as const;

const keyOf = ({ VoucherNumber, VoucherType }: RejectedInvoice): string => `${VoucherType} ${VoucherNumber}`;

export class ZatcaRejectVoucherController extends ScreenController {
  FilterID: (typeof Filter)[keyof typeof Filter] = Filter.New;
  /** Those that are listed. */
  readonly zatcaVoucherStore = new RecordStore<RejectedInvoice>();
  #all: readonly RejectedInvoice[] = [];
  #ticked: ReadonlySet<string> = new Set();
  searchText = '';

  /** What was rejected a moment ago the company does not know yet. */
  async initPanel() {
    await this.#upload();
    return (await this.getZatcaVoucher()) ? undefined : this.refuse();
  }

  // What is listed --------------------------------------------------------------------------------------------------

  /** Asks the company. False when it has not told, which the user knows. */
  async getZatcaVoucher(): Promise<boolean> {
    const { app, core } = this;
    const listed = await getRejectedInvoices(app, core.getIntSetting('VisitCustomerID', 0));
    if (listed.ok) {
      this.#all = listed.rows;
      this.#list();
    } else if (listed.reason !== 'diverted') {
      const isRefused = listed.reason === 'refused';
      await core.showMessage(isRefused ? 'ServerNotAvailable' : listed.message, listed.params);
    }
    return listed.ok;
  }

  #list(): void {
    const { FilterID, searchText, zatcaVoucherStore: store } = this;
    store.clearFilter(true);
    store.load(this.#all.filter(({ standing }) => (standing === 'rejected') === (FilterID === Filter.New)));
    if (searchText) store.search(voucherSearch(searchText));
  }

  /** How many are still rejected. */
  get countNew(): number {
    return this.#all.filter(({ standing }) => standing === 'rejected').length;
  }

  geTitlebarSearchData(text: string): void {
    this.searchText = text;
    this.#list();
  }

  onZatcaRejectVoucherLabelTap = ({ key }: KeyTap): void => {
    this.core.endSearch();
    this.searchText = '';
    this.FilterID = key === 'Processed' ? Filter.Processed : Filter.New;
    this.#list();
  };

  // What is ticked --------------------------------------------------------------------------------------------------

  isTicked(voucher: RejectedInvoice): boolean {
    return this.#ticked.has(keyOf(voucher));
  }
  /** Nothing is issued that is not in sight. */
  get selectedVouchers(): RejectedInvoice[] {
    return this.FilterID === Filter.New
      ? this.zatcaVoucherStore.rows.filter((voucher) => this.isTicked(voucher))
      : [];
  }
  get areAllTicked(): boolean {
    const { count } = this.zatcaVoucherStore;
    return count > 0 && this.selectedVouchers.length === count;
  }

  onZatcaRejectVoucherTap = async ({ key, record }: RecordTap<RejectedInvoice>): Promise<void> => {
    if (key === 'Select') this.#tick([record], !this.isTicked(record));
    if (key === 'Response') await tellStored(this.app, record, record.standing === 'cancelled');
    if (key === 'Print') await this.onPrintButtonTap(record);
    // Most often the mistake is there.
    if (key === 'Customer') await this.core.addPanel('tolka-customeredit', { CustomerID: record.CustomerID });
  };

  #tick(vouchers: readonly RejectedInvoice[], isOn: boolean): void {
    const ticked = new Set(this.#ticked);
    for (const key of vouchers.map(keyOf)) {
      if (isOn) ticked.add(key);
      else ticked.delete(key);
    }
    this.#ticked = ticked;
    this.zatcaVoucherStore.refresh();
  }

  async onPrintButtonTap(record: RejectedInvoice): Promise<void> {
    const { app, core, data, tolka } = this;
    const code = record.VoucherCode ?? '';
    if (!(await tolka.getVouPri(code, tolka.VouPrivilegPrint)))
      return core.showMessage('NoPrivilegeToAccess');
    const { voucherPaymentTransactionID, ...voucher } = record;
    const name = { VouTypeID: record.VoucherType, VouNumber: record.VoucherNumber };
    const isUncleared = await data.transaction((tx) => app.einvoice.isUncleared(tx, name));
    await app.printing.printListed({
      ...voucher,
      VoucherCode: code,
      IsDeliveryNote: isUncleared ? 1 : record.IsDeliveryNote,
      voucherPaymentTransactionID: voucherPaymentTransactionID ?? undefined,
    });
  }

  // Issuing them again ----------------------------------------------------------------------------------------------

  onZatcaRejectVoucherBottomLabelTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'SelectAll') this.#tick(this.zatcaVoucherStore.rows, !this.areAllTicked);
    if (key === 'Reissue') await this.#reissue();
  };

  async #reissue(): Promise<void> {
    const { app, core, selectedVouchers: selected } = this;
    if (selected.length === 0) return core.showMessage('PleaseSelectZatcaVoucher');
    if ((await core.showConfirmMessage('reissueVouchers', [selected.length])) !== true) return;
    // The tax authority gets all in their order. One that it answers with an error holds up no other.
    const sent = await app.einvoice.resendPendingZatcaInvoices({ isResendAllPendingInvoice: true });
    if (!sent.ok) await sent.tell();
    if (sent.ok || !sent.isSilent) await this.recreationSelected();
  }

  /** One after the other. What another device has issued again in the meantime is not among them any more. */
  async recreationSelected(): Promise<void> {
    const { app, core, selectedVouchers: selected } = this;
    // What the salesman has corrected the company has to know before it says it again.
    await this.#upload();
    if (!(await this.getZatcaVoucher())) return;
    const vouchers = this.selectedVouchers;
    if (vouchers.length === 0) {
      const numbers = selected.map(({ VoucherNumber }) => VoucherNumber);
      return core.tell('notRejectedAnyMore', [this.utils.series(numbers)]);
    }
    const answers: Answered[] = [];
    const progress = (index: number) => [
      Math.round((100 * index) / vouchers.length),
      vouchers[index]?.VoucherNumber,
      index + 1,
      vouchers.length,
    ];
    let isStopped = false;
    const work = async (): Promise<void> => {
      for (const [index, voucher] of vouchers.entries()) {
        if (isStopped) return;
        core.setMask('reissuing', progress(index));
        const eInvoice = await reissue(app, voucher);
        if (!eInvoice) continue;
        const options = { isAll: true, allowAutoCancellation: false, answers };
        if (!(await app.einvoice.send([eInvoice], options)).ok) return;
      }
    };
    const abort = () => {
      isStopped = true;
    };
    await core.busy('reissuing', work, { params: progress(0), abort });
    // Nobody else shall issue them once more.
    await this.#upload();
    await this.getZatcaVoucher();
    this.#tellAnswers(answers);
    await noteHeard(app, answers);
  }

  async #upload(): Promise<void> {
    const { documents, others } = await this.sync.waitingWork();
    if (documents + others > 0) await this.sync.runScope(Scope.Upload, { IncludeMedia: 0, uploadImage: 0 });
  }

  /** Why some are rejected again stands in the list. */
  #tellAnswers(answers: readonly Answered[]): void {
    const cleared = answers.filter(({ reply }) => reply.invoiceStatusID === ClearanceStatus.cleared).length;
    const rejected = answers.filter(({ reply }) => reply.invoiceStatusID === ClearanceStatus.rejected).length;
    if (rejected > 0) this.core.tell('reissuedAndRejected', [rejected, cleared]);
    else if (cleared > 0) this.core.tell('reissued', [cleared]);
  }
}

const voucherSearch = searchBy<RejectedInvoice>((voucher) => [
  voucher.VoucherNumber,
  voucher.CustomerNumber,
  String(voucher.VoucherValue),
  ...namesOf(voucher, 'CustomerDesc'),
]);
