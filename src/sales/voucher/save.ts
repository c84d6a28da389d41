/** Saves the voucher, and then what follows: each is a file in `saved/`. The voucher is stored by then, and none can undo it. */
import { toTolkaString } from '../../base/dates.ts';
import { inOrder } from '../model/inOrder.ts';
import type { Stamp } from '../model/save/stamp.ts';
import { reserveNumber } from './delivery/reservedNumber.ts';
import type { InvoiceController } from './InvoiceController.ts';

/** It may answer what the user is told when all others have run. */
export type Follow = (screen: InvoiceController, stamp: Stamp) => unknown;

const follow = inOrder<Follow>(
  [
    'clearance',
    'deliveryNumber',
    'endCustomer',
    'menuState',
    'onlineUpload',
    'close',
    'told',
    'otherVouchers',
    'stockRequest',
    'quotation',
    'syncEvents',
    'nextScreen',
    'print',
    'paymentTaken',
  ],
  import.meta.glob<{ default: Follow }>('./saved/*.ts', { eager: true }),
);

export async function save(screen: InvoiceController): Promise<void> {
  const { app, asker, core, voucher } = screen;
  const { ConfirmLogStr, savePriceQuotation } = voucher.header;
  if (!savePriceQuotation) {
    voucher.change({ ConfirmLogStr: `${ConfirmLogStr ?? ''}C-${toTolkaString(core.getDate())},` });
  }
  if (!(await reserveNumber(screen))) return;
  const { saveVoucher } = await import('../model/save/saveVoucher.ts');
  const stamp = await core.busy('ConfirmInvoice', () => saveVoucher(app, voucher, asker));
  if (!stamp) return void (voucher.isOutdated && (await screen.renew()));
  const last: unknown[] = [];
  for (const step of follow) last.push(await step(screen, stamp));
  for (const tell of last) if (typeof tell === 'function') await tell();
}
