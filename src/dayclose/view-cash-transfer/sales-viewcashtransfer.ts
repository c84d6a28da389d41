/** One transfer of money between two salesmen, as its paper says it. Nothing is changed here. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { CASH } from '../../core/product/heldMoney.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { CashTransfer } from '../../data/tables/cashTransfers.ts';
import { CANCELLED } from '../../documents/saved/savedKind.ts';
import { sentState } from '../../documents/saved/sentState.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import type { PrintRow } from '../../printing/printData.ts';
import { REJECTED } from '../kinds/cashTransfers.ts';
import texts from './texts.ts';

interface ViewCashTransferConfig {
  CashTransferType: number;
  CashTransferNumber: string;
}

/** What the paper says above its payments. */
type Header = PrintRow &
  Omit<CashTransfer, 'CashTransferType' | 'CashTransferDate'> & {
    CashTransferDate: Date;
    _IsUploaded: number | null;
  };
interface Line extends PrintRow {
  PaymentType: number;
  PaymentNumber: string;
  TransferredPaymentValue: number;
  CheckDueDate: Date | '';
  CurrencySymbol: string | null;
}

class ViewCashTransferController extends ScreenController<ViewCashTransferConfig> {
  viewCashTransferHeaderData!: Header;
  readonly viewCashTransferDetailStore = new RecordStore<Line>();

  get #record() {
    const { CashTransferNumber: VoucherNumber, CashTransferType: VoucherType } = this.config;
    return { VoucherCode: 'CASHTRANSFER', VoucherNumber, VoucherType };
  }

  async initPanel(): Promise<unknown> {
    const paper = await this.app.printing.read(this.#record);
    const header = paper?.CashTransferHeader?.[0] as Header | undefined;
    if (!header) return this.refuse('NoVouchers');
    this.viewCashTransferHeaderData = header;
    this.viewCashTransferDetailStore.load(paper!.CashTransferDetail as Line[]);
    this.titlebar = { ...this.definition.titlebar, subtitle: header.CashTransferNumber };
    return undefined;
  }

  get canPrint(): boolean {
    return this.viewCashTransferHeaderData.CashTransferStatusID !== CANCELLED;
  }

  async onViewCashTransferHeaderLabelTap({ key }: KeyTap): Promise<void> {
    const { app, core, tolka } = this;
    if (key !== 'Print') return;
    if (!this.canPrint) return core.showMessage('printNotAllowed');
    if (!(await tolka.getVouPri('CASHTRANSFER', tolka.VouPrivilegPrint)))
      return core.showMessage('NoPrivilegeToAccess');
    await app.printing.print(this.#record);
  }
}

declare global {
  interface Screens {
    'sales-viewcashtransfer': ViewCashTransferController;
  }
}

function view(viewer: ViewCashTransferController): TemplateResult {
  const { utils, viewCashTransferDetailStore: store, viewCashTransferHeaderData: header } = viewer;
  const { _IsUploaded, CashTransferDate, CashTransferStatusID: StatusID } = header;
  const isRejected = StatusID === REJECTED;
  const amount = isRejected ? texts.offered : header._IsSender ? texts.youGave : texts.youReceived;
  const fact = (name: (typeof texts)[keyof typeof texts], value: string | null) =>
    value
      ? html`<div><dt>${viewer.text(name)}</dt><dd class="lines"><bdi>${value}</bdi></dd></div>`
      : nothing;
  return html`<div class="body">
      <div class="pack"><div class="asks">
        <span class="state">${icon('clock')}${toDMYString(CashTransferDate)} ${utils.toLocalizationString(CashTransferDate, true)}</span>
        ${isRejected ? html`<span class="state warn">${icon('warn')}${viewer.text(texts.notMoved)}</span>` : nothing}
        ${sentState(viewer, { _IsUploaded, StatusID })}
      </div></div>
      <div class="pack"><dl class="facts fields">
        ${fact(texts.from, viewer.lan(header, 'SenderName'))}
        ${fact(texts.to, viewer.lan(header, 'RecipientName'))}
        ${fact(texts.reference, header.CashTransferRefNumber)}
        ${fact(texts.note, header.CashTransferNote)}
      </dl></div>
      ${list({
        store,
        row: (line: Line) => row(viewer, line),
        key: (line: Line) => store.allRows.indexOf(line),
        blank: blank('cash', viewer.text(texts.empty)),
      })}
    </div>
    <footer class="foot" ${label({ tap: viewer.onViewCashTransferHeaderLabelTap })}>
      <div class="figure hero"><span>${viewer.text(amount)}</span>${utils.money(header.CashTransferTotalValue)}</div>
      <div class="acts"><button class="btn main" key="Print">${icon('print')}${viewer.text('print')}</button></div>
    </footer>`;
}

/** Cash has no number, and is named with its currency where that is not the company's own. */
function row(viewer: ViewCashTransferController, line: Line): TemplateResult {
  const { CheckDueDate, CurrencySymbol, PaymentNumber, PaymentType, TransferredPaymentValue } = line;
  const bank = viewer.lan(line, 'BankName');
  return html`<div class="row">
    <span class="name">${viewer.lan(line, 'PaymentType')} ${code(PaymentType === CASH ? (CurrencySymbol ?? '') : PaymentNumber)}</span>
    <span class="end">${viewer.utils.money(TransferredPaymentValue)}</span>
    ${
      bank || CheckDueDate
        ? html`<span class="meta">
            <span>${bank}</span>
            ${CheckDueDate ? html`<span>${viewer.text(texts.due, toDMYString(CheckDueDate))}</span>` : nothing}
          </span>`
        : nothing
    }
  </div>`;
}

export default screen({
  type: 'viewcashtransfer',
  controller: ViewCashTransferController,
  view,
  titlebar: { title: texts.one },
});
