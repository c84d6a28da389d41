/**
 * Saves the voucher, and then what follows (`afterSave.ts`). The voucher is stored by then, and none can undo it: where one
 * fails, the others follow all the same, and the screen closes. Nobody may save the same goods again.
 */
import { toTolkaString } from '../../base/dates.ts';
import { followUp } from '../../documents/confirmDocument.ts';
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
  tellPayment,
  tellSaved,
  tellWarehouse,
} from './afterSave.ts';
import { reserveNumber } from './delivery/reservedNumber.ts';
import { openFollower } from './distribution/distributionFirst.ts';
import { printSaved } from './papers.ts';
import type { Follow, VoucherScreen } from './VoucherScreen.ts';

const follow: readonly Follow[] = [
  keepEndCustomer,
  showDone,
  clearEInvoice,
  confirmDeliveryNumber,
  tellWarehouse,
  closeScreen,
  tellSaved,
  sendStockRequest,
  tellOfQuotation,
  tellCompany,
  openFollower,
  tellPayment,
  printSaved,
];

export async function save(screen: VoucherScreen): Promise<void> {
  screen.saving = saveAndFollow(screen);
  try {
    await screen.saving;
  } finally {
    screen.saving = undefined;
  }
}

async function saveAndFollow(screen: VoucherScreen): Promise<void> {
  const { app, asker, core, voucher } = screen;
  await screen.settled?.();
  const { ConfirmLogStr, savePriceQuotation } = voucher.header;
  if (!savePriceQuotation) {
    voucher.change({ ConfirmLogStr: `${ConfirmLogStr ?? ''}C-${toTolkaString(core.getDate())},` });
  }
  if (!(await reserveNumber(screen))) return;
  const [document] = documentCodes(voucher, false);
  // Whoever has steps of his own knows what is printed.
  asker.paper = document && !screen.following ? await app.printing.offer(document[1]) : undefined;
  // Loading it takes a moment for the first time, in which an impatient second tap must reach nothing.
  const stamp = await core.busy('ConfirmInvoice', async () => {
    const { saveVoucher } = await import('../model/save/saveVoucher.ts');
    return saveVoucher(app, voucher, asker);
  });
  if (!stamp) return void (voucher.isOutdated && (await screen.renew()));
  await followUp(
    core,
    mainOf(stamp)?.VouNumber,
    (screen.following ?? follow).map((step) => () => step(screen, stamp)),
  );
}
