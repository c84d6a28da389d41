/** What follows a sale at the counter, in its order. It counts by then: where a step fails, the others are done all the same. */
import type { PrintRecord } from '../../printing/printedDocument.ts';
import { isForBusiness, type Stamp } from '../model/save/stamp.ts';
import { mainOf } from '../model/save/voucherDocuments.ts';
import { voucherPayment } from '../model/voucherPayment.ts';
import {
  clearEInvoice,
  closeScreen,
  showDone,
  tellCompany,
  tellPayment,
  tellSaved,
  tellWarehouse,
} from '../voucher/afterSave.ts';
import { printSaved } from '../voucher/papers.ts';
import type { Follow } from '../voucher/VoucherScreen.ts';
import type { POSInvoiceController } from './POSInvoiceController.ts';

type Step = (screen: POSInvoiceController, stamp: Stamp) => unknown;

const steps: readonly Step[] = [
  forgetHeld,
  keepForReprint,
  showDone,
  clearEInvoice,
  tellWarehouse,
  // Before this one closes: whatever is scanned finds a counter.
  openNext,
  closeScreen,
  tellSaved,
  tellChange,
  tellCompany,
  tellPayment,
  printAtOnce,
];
export const following = steps as readonly Follow[];

function forgetHeld({ held }: POSInvoiceController) {
  held.drop();
}

/** The drawer may open only now. */
function tellChange({ core, utils, voucher }: POSInvoiceController) {
  const { change } = voucherPayment(voucher);
  if (change > 0) core.tell('ChangeIsDue', [utils.moneyText(change)]);
}

/** The customer may want his receipt again. */
const LAST = 'LastCounterVoucher';
function keepForReprint({ core }: POSInvoiceController, stamp: Stamp) {
  const vou = mainOf(stamp);
  if (!vou) return;
  const { VouNumber: VoucherNumber, VouTypeCode: VoucherCode, VouTypeID: VoucherType } = vou;
  core.setSetting(LAST, JSON.stringify({ VoucherCode, VoucherNumber, VoucherType } satisfies PrintRecord));
}
export function lastSale({ core }: POSInvoiceController): PrintRecord | undefined {
  const record = core.getObjectSetting<PrintRecord>(LAST);
  return record && { ...record, isFromPOSinvoice: true };
}

/** The next customer waits already. After him the cashier is asked what to do. */
async function openNext({ config, core, held, scans }: POSInvoiceController) {
  const { CloseWorkingDayCallback, isHoldingVoucher } = config;
  CloseWorkingDayCallback?.(true, held.isGone);
  const next = isHoldingVoucher
    ? undefined
    : await core.addPanel('sales-posinvoice.{featureCode:"I"}', { isHoldingVoucher: true });
  const waiting = scans.handOver();
  for (const code of waiting) void next?.readBarcode(code);
  return next || waiting.length === 0
    ? undefined
    : () => core.showMessage('ScannedTooLate', [waiting.join('\n')]);
}

/** The values of `PaymentInPOSMode` with which each sale is printed. */
const PRINTED = [1, 3, 5, 7, 9, 11];

async function printAtOnce(screen: POSInvoiceController, stamp: Stamp) {
  const { app, asker, core, data, tolka, voucher } = screen;
  const vou = mainOf(stamp);
  if (!vou) return undefined;
  if (!(await tolka.getVouPri(vou.VouTypeCode, tolka.VouPrivilegPrint)))
    return () => core.showMessage('NoPrivilegeToAccess');
  const isEmpty = !screen.kind.isInvoice && voucher.totals.ReturnTotalQty === 0;
  if (isEmpty || !PRINTED.includes(tolka.getSetting('PaymentInPOSMode', 0))) return undefined;
  const { eInvoice } = stamp;
  const isPaper =
    !eInvoice ||
    (await data.transaction((tx) => app.einvoice.isPaper(tx, vou, isForBusiness(app, voucher, eInvoice))));
  if (!isPaper) return undefined;
  asker.paper = { text: 'boxPrint', isOn: true };
  return printSaved(screen, stamp);
}
