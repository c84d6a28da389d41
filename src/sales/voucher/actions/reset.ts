/*
 * Empties the voucher after a question and brings it back to how it began. An edited order is
 * opened afresh from what is stored, and the tap ends there. Any other voucher is cleared, filled
 * again from its quotation if it has one, and its list starts again.
 */
import { messages } from '../../../base/translations.ts';
import { agree } from '../../../ui/asking/agree.ts';
import { isLocked } from '../../model/delivery/delivery.ts';
import { fillFromQuotation } from '../../model/quotations/fillFromQuotation.ts';
import { isAsQuoted } from '../../model/quotations/quotation.ts';
import type { VoucherAction } from '../actions.ts';
import { dropVoucherPictures } from '../distribution/foundPictures.ts';
import { isAsRequested } from '../list/filters.ts';
import { knowsWarehouseStock } from '../opening.ts';
import texts from '../texts.ts';

// `suggestedQuantities.ts` asks with this same key before it fills a voucher, so new words here
// show there too.
messages({
  ConfirmResetItem: [
    'Clear everything that you have entered?',
    'هل تريد مسح كل ما أدخلته؟',
    'Effacer tout ce que vous avez saisi ?',
  ],
  'ConfirmResetItem.yes': ['Clear all', 'مسح الكل', 'Tout effacer'],
});

const reset: VoucherAction = {
  key: 'Reset',
  icon: 'eraser',
  text: texts.startAgain,
  // With nothing filled there is nothing to clear. Vouchers that are locked, or still as requested
  // or as quoted, are not cleared from here.
  isOffered: (screen) =>
    screen.voucher.filled.length > 0 &&
    !isLocked(screen.voucher) &&
    !isAsRequested(screen) &&
    !isAsQuoted(screen.voucher),
  async tap(screen) {
    const { asker, core, itemList, pages, voucher } = screen;
    if (!(await core.showConfirmMessage('ConfirmResetItem'))) return;
    // Done before the ways part, so that the pictures go in both cases.
    await dropVoucherPictures(screen.app, voucher);
    const { edited } = voucher.header;
    // What was ordered is there again, and so is what was offered.
    if (edited && voucher.kind.isOrder) {
      // The stored order is read again in place of clearing, which would leave an empty order
      // where an existing one is being changed.
      const isOpen = await screen.editOrder(edited.VouTypeID, edited.VouNumber);
      return isOpen ? undefined : core.showMessage('VoucherNotEditable');
    }
    voucher.clear();
    if (voucher.quotation) fillFromQuotation(voucher);
    // Forgets the earlier answer about the warehouse, so it has to be set before `agree` runs the
    // check. What `agree` answers is not looked at: the list starts again either way.
    pages.items.warehouse = 'unasked';
    await agree([knowsWarehouseStock], screen, asker);
    await itemList.startAgain();
  },
};
export default reset;
