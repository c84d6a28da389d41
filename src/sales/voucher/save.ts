/**
 * Saves the voucher, and then what follows (`afterSave.ts`). The voucher is stored by then, and none can undo it: where one
 * fails, the others follow all the same, and the screen closes. Nobody may save the same goods again.
 */
import { toTolkaString } from '../../base/dates.ts';
import { followUp } from '../../documents/confirmDocument.ts';
import type { Stamp } from '../model/save/stamp.ts';
import { documentCodes, mainOf } from '../model/save/voucherDocuments.ts';
import '../model/save/messages.ts';
import {
  clearEInvoice,
  closeScreen,
  confirmDeliveryNumber,
  keepEndCustomer,
  sendStockRequest,
  showDone,
  tellCompany,
  tellOfQuotation,
  tellOtherVouchers,
  tellPayment,
  tellSaved,
  tellWarehouse,
} from './afterSave.ts';
import { reserveNumber } from './delivery/reservedNumber.ts';
import { openFollower } from './distribution/distributionFirst.ts';
import { printSaved } from './papers.ts';
import type { VoucherScreen } from './VoucherScreen.ts';

/** It may answer what the user is told when all others have run. */
type Follow = (screen: VoucherScreen, stamp: Stamp) => unknown;

const follow: readonly Follow[] = [
  keepEndCustomer,
  showDone,
  clearEInvoice,
  confirmDeliveryNumber,
  tellWarehouse,
  closeScreen,
  tellSaved,
  tellOtherVouchers,
  sendStockRequest,
  tellOfQuotation,
  tellCompany,
  openFollower,
  tellPayment,
  printSaved,
];

export async function save(screen: VoucherScreen): Promise<void> {
  const { app, asker, core, voucher } = screen;
  const { ConfirmLogStr, savePriceQuotation } = voucher.header;
  if (!savePriceQuotation) {
    voucher.change({ ConfirmLogStr: `${ConfirmLogStr ?? ''}C-${toTolkaString(core.getDate())},` });
  }
  if (!(await reserveNumber(screen))) return;
  const [document] = documentCodes(voucher, false);
  asker.paper = document && (await app.printing.offer(document[1]));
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
