/** What was written down of the shop is corrected, as long as the company has not got it. */
import { texts } from '../../../base/translations.ts';
import { readStoredDistribution } from '../../model/distribution/storedDistribution.ts';
import type { VoucherAction } from '../actions.ts';

const { correct } = texts({ correct: ['Correct the last', 'تصحيح الأخير', 'Corriger le dernier'] });

const lastFound: VoucherAction = {
  key: 'LastDistribution',
  icon: 'edit',
  text: correct,
  // `lastFound` being there is also what the `!` in `tap` relies on. While a stored voucher is
  // edited the key is hidden.
  isOffered: ({ context, voucher }) => context.lastFound !== undefined && !voucher.header.edited,
  async tap(screen) {
    const { app, context, core, voucher } = screen;
    // Loading replaces what is on the screen, so filled lines are asked about first; an empty
    // voucher goes straight on.
    if (voucher.filled.length > 0 && (await core.showConfirmMessage('cancelInvoice')) !== true) return;
    const { kind, terms } = voucher;
    // Looked up for the same customer and kind as the open voucher. No result is an expected case:
    // the user hears that it cannot be edited, and the screen stays as it is.
    const stored = await readStoredDistribution(app, terms.CustomerID, kind, context.lastFound!);
    if (stored) await screen.load(stored);
    else await core.showMessage('VoucherNotEditable');
  },
};
export default lastFound;
