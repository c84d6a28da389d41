/*
 * Fills the voucher with the quantities suggested for this customer. One `BulkAsker` accompanies
 * the whole run and speaks at the end, and the list then turns to what was entered.
 */
import { fillInvoiceItemsSuggestedQty } from '../../model/entries/suggestedQuantity.ts';
import type { Line } from '../../model/lines.ts';
import type { VoucherAction } from '../actions.ts';
import { BulkAsker } from '../asking/BulkAsker.ts';
import { offers } from '../list/filters.ts';
import { isRequested } from '../requests/openRequestedLine.ts';

/** Fills the invoice with what the customer usually needs. */
const suggested: VoucherAction = {
  key: 'SuggestedQty',
  icon: 'list',
  text: ['Suggested', 'المقترح', 'Conseillé'],
  // Suggestions that were never told count as 0, which hides the key just as an empty set does.
  isOffered: ({ voucher }) => (voucher.told.InvocieItemSuggestedQty?.size ?? 0) > 0 && !isRequested(voucher),
  async tap(screen) {
    const { core, itemList, voucher } = screen;
    // Asked only when lines are filled already, and only true goes on.
    if (voucher.filled.length > 0 && (await core.showConfirmMessage('ConfirmResetItem')) !== true) return;
    const asker = new BulkAsker(screen);
    const isOffered = (line: Line) => offers(screen, line);
    await core.busy('Loading', () => fillInvoiceItemsSuggestedQty(screen, isOffered, asker));
    // If nothing was filled, the list stays as it is instead of showing an empty selection.
    if (voucher.filled.length > 0) itemList.showEntered();
    // Comes after the busy message has ended, so that what the asker has to say is not held behind
    // it.
    await asker.tell();
  },
};
export default suggested;
