/** What is done with a quotation: an order comes from it, or the customer does not want what he was offered. */
import { messages } from '../../../base/translations.ts';
import { tellWhy } from '../../../data/outcomes.ts';
import { linesOfItems } from '../../model/offerItems.ts';
import type { Quotation } from '../../model/sources/quotedOrder.ts';
import { fillFromQuotation, getOfflinePriceQuotationDetail } from '../../model/sources/readQuotations.ts';
import { renewPromotions } from '../promotions/promotionsOf.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';
import { getOnlinePriceQuotationDetail, tellFate } from './companyQuotations.ts';

/** The order is filled with what was offered, at those prices. */
export async function openQuotation(screen: VoucherScreen, quotation: Quotation): Promise<void> {
  const { app, asker, core, data, itemList, pages } = screen;
  // Whatever else was allowed, was for another one.
  asker.approvals.restore();
  // The callback answers false when there is no content, when the screen does not load and when no
  // line got filled. The items are shown only after a true.
  const isFilled = await core.busy('retrieveInvoice', async () => {
    const content = quotation.isOnline
      ? await getOnlinePriceQuotationDetail(app, quotation)
      : await data.transaction((tx) => getOfflinePriceQuotationDetail(app, tx, quotation));
    // The content is fetched before the screen is loaded with an empty voucher, so a quotation
    // that yields nothing does not cost the user the voucher he has.
    if (!content || !(await screen.load({ header: {}, lines: [] }))) return false;
    const { lines, promised } = content;
    const ids = [...lines, ...promised.outputs].map(({ ItemID }) => ItemID);
    await linesOfItems(screen, [...new Set(ids)]);
    // This has to come before the two calls below: `fillFromQuotation` is handed only the app and
    // the voucher, so it can find the offer nowhere else.
    screen.voucher.quote({ quotation, ...content });
    renewPromotions(screen);
    const missing = fillFromQuotation(app, screen.voucher);
    // Missing items do not stop the opening. The user is told which they are, and the order goes
    // on with the others.
    if (missing.length > 0)
      await core.showMessage('QuotedItemsGone', [screen.utils.series(missing.map(String))]);
    return screen.voucher.filled.length > 0;
  });
  if (!isFilled) return;
  await itemList.load();
  pages.items.noteFilled();
  itemList.showAll();
  screen.show('items');
}

/** The status of a quotation that the customer has rejected. Who has made it cancels it with "C". */
const REJECTED = 'L';

/** Answers whether the quotation is gone. */
export async function cancelQuotation(screen: VoucherScreen, quotation: Quotation): Promise<boolean> {
  const { action, app, core, tolka } = screen;
  if ((await core.showConfirmMessage('CancelPriceQuoConfirmation')) !== true) return false;
  const { isOnline, OrderNumber, OrderTotalVal, OrderType } = quotation;
  const isDone = await core.busy('RejectVoucher', async () => {
    // For an online quotation the company is told first. If that fails, the reason is shown and
    // nothing is saved on the device.
    if (isOnline) {
      const told = await tellFate(app, 'RejectPriceQuotation', quotation);
      if (!told.ok) {
        await tellWhy(core, told);
        return false;
      }
    }
    return tolka.saveDocument(async (tx, save) => {
      // Only an offline quotation has its header and promotions changed here; `onCancelVoucher`
      // runs for both kinds, in the same transaction.
      if (!isOnline) {
        const change = { pk: { OrderType, OrderNumber }, dt: { OrderStatusID: REJECTED } };
        await tx.updateData({ bfruOrderHeader: [change] });
        await app.promotion.withdrawPromotions(tx, OrderType, OrderNumber, REJECTED);
      }
      // The customer is taken from the open voucher and not from the quotation, so the screen must
      // still be on the customer to whom it was offered.
      const { CustomerID } = screen.voucher.terms;
      await save.demand(
        action.onCancelVoucher(tx, CustomerID, OrderTotalVal, OrderType, OrderNumber, save.date),
      );
      return true;
    });
  });
  // Anything but true counts as not rejected, and the caller then leaves its screen open.
  return isDone === true;
}

messages({
  CancelPriceQuoConfirmation: ['Reject this quotation?', 'هل تريد رفض عرض السعر؟', 'Refuser ce devis ?'],
  'CancelPriceQuoConfirmation.more': [
    'No order can be made from it any more.',
    'لن يمكن تحويله إلى طلبية بعد ذلك.',
    'Il ne pourra plus devenir une commande.',
  ],
  'CancelPriceQuoConfirmation.yes': ['Reject', 'رفض', 'Refuser'],
  EditQuotedOrder: [
    'Change what was offered?',
    'هل تريد تغيير ما ورد في العرض؟',
    'Modifier ce qui a été proposé ?',
  ],
  'EditQuotedOrder.more': [
    'The offered prices hold. Promotions are worked out again.',
    'تبقى أسعار العرض كما هي، وتُحسب العروض الترويجية من جديد.',
    'Les prix proposés restent valables. Les promotions sont recalculées.',
  ],
  'EditQuotedOrder.yes': ['Change', 'تغيير', 'Modifier'],
  ALOWEDITORDQUO: [
    'Changing what was offered needs an approval',
    'تغيير ما ورد في العرض يحتاج إلى موافقة',
    'Modifier ce qui a été proposé exige une autorisation',
  ],
  QuotedItemsGone: ['No longer on offer: {0}', 'لم تعد متوفرة: {0}', 'Ne sont plus proposés : {0}'],
});
