/**
 * Saves the voucher, and then what follows: each is a file in `saved/`. The voucher is stored by then, and none can undo it: where one
 * fails, the others follow all the same, and the screen closes. Nobody may save the same goods again.
 */
import { toTolkaString } from '../../base/dates.ts';
import { followUp } from '../../documents/confirmDocument.ts';
import type { Stamp } from '../model/save/stamp.ts';
import { mainOf } from '../model/save/voucherDocuments.ts';
import '../model/save/messages.ts';
import { reserveNumber } from './delivery/reservedNumber.ts';
import type { InvoiceController } from './InvoiceController.ts';
import clearance from './saved/clearance.ts';
import close from './saved/close.ts';
import deliveryNumber from './saved/deliveryNumber.ts';
import endCustomer from './saved/endCustomer.ts';
import menuState from './saved/menuState.ts';
import nextScreen from './saved/nextScreen.ts';
import onlineUpload from './saved/onlineUpload.ts';
import otherVouchers from './saved/otherVouchers.ts';
import paymentTaken from './saved/paymentTaken.ts';
import quotation from './saved/quotation.ts';
import stockRequest from './saved/stockRequest.ts';
import syncEvents from './saved/syncEvents.ts';
import told from './saved/told.ts';

/** It may answer what the user is told when all others have run. */
export type Follow = (screen: InvoiceController, stamp: Stamp) => unknown;

const follow: readonly Follow[] = [
  endCustomer,
  menuState,
  clearance,
  deliveryNumber,
  onlineUpload,
  close,
  told,
  otherVouchers,
  stockRequest,
  quotation,
  syncEvents,
  nextScreen,
  paymentTaken,
];

export async function save(screen: InvoiceController): Promise<void> {
  const { app, asker, core, voucher } = screen;
  const { ConfirmLogStr, savePriceQuotation } = voucher.header;
  if (!savePriceQuotation) {
    voucher.change({ ConfirmLogStr: `${ConfirmLogStr ?? ''}C-${toTolkaString(core.getDate())},` });
  }
  if (!(await reserveNumber(screen))) return;
  // Loading it takes a moment for the first time, in which an impatient second tap must reach nothing.
  const stamp = await core.busy('ConfirmInvoice', async () => {
    const { saveVoucher } = await import('../model/save/saveVoucher.ts');
    return saveVoucher(app, voucher, asker);
  });
  if (!stamp) return void (voucher.isOutdated && (await screen.renew()));
  await followUp(
    core,
    mainOf(stamp)?.VouNumber,
    follow.map((step) => () => step(screen, stamp)),
  );
}
