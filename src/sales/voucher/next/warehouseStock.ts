/** Before an order goes on, the warehouse is asked whether it has the goods: once for each way to the summary. */
import { messages } from '../../../base/translations.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { isChecked, isStrict, overStock, updateOrderWhItemQty } from '../stock/orderable.ts';

messages({
  orderItemsExceedWHqty: [
    'The warehouse has less:\n{0}',
    'المتوفر في المستودع أقل:\n{0}',
    "L'entrepôt en a moins :\n{0}",
  ],
  orderItemsExceedWHqtyMessage: [
    'The warehouse has less. Order it all the same?\n{0}',
    'المتوفر في المستودع أقل. هل تريد الطلب رغم ذلك؟\n{0}',
    "L'entrepôt en a moins. Commander quand même ?\n{0}",
  ],
  'orderItemsExceedWHqtyMessage.yes': ['Order it', 'طلب', 'Commander'],
});

/**
 * `ask` moves `warehouse` away from `unasked` whatever comes of it, so this check stays quiet
 * until that state is set again.
 */
const isAsked: Check<InvoiceController> = (screen) =>
  isChecked(screen) && screen.pages.items.warehouse === 'unasked'
    ? { message: 'OutdatedQtys', fetch: () => ask(screen) }
    : undefined;
export default isAsked;

async function ask(screen: InvoiceController): Promise<boolean> {
  const { core, itemList, itemStore, keypad, pages, utils, voucher } = screen;
  const stocked = await core.busy('Loading', () => updateOrderWhItemQty(screen));
  pages.items.warehouse = stocked.ok ? 'known' : 'unreachable';
  // Silence from the warehouse stops the order where the stock is strict. Elsewhere it goes on
  // after the message, with the quantities unchecked.
  if (!stocked.ok) {
    await core.showMessage(stocked.message, stocked.params);
    return !isStrict(screen);
  }
  const short = overStock(voucher);
  // With nothing short, `first` is undefined and the order passes.
  const [first] = short;
  if (!first) return true;
  // A stock below zero is told as zero: a `WHQty` of -3 reads like an empty shelf.
  const names = short
    .map((line) => `${core.lan(line, 'ItemName')}: ${utils.unitText(line, Math.max(0, line.WHQty))}`)
    .join('\n');
  // Where the stock is not strict, the salesman may order more than there is, but he has to say
  // yes to it.
  if (!isStrict(screen))
    return (await core.showConfirmMessage('orderItemsExceedWHqtyMessage', [names])) === true;
  await core.showMessage('orderItemsExceedWHqty', [names]);
  // The first of them is where he goes on.
  if (!itemStore.rows.includes(first)) itemList.showAll();
  // A filter or search may have hidden the line, so the whole list is brought back before the
  // keypad is sent to it.
  keypad.seek = { record: first };
  return false;
}
