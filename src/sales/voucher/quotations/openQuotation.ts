/** A quotation becomes an order: filled with what was offered, at those prices. */
import { linesOfItems } from '../../model/offerItems.ts';
import type { Quotation } from '../../model/sources/quotedOrder.ts';
import { fillFromQuotation, getOfflinePriceQuotationDetail } from '../../model/sources/readQuotations.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { renewPromotions } from '../promotions/known.ts';
import { getOnlinePriceQuotationDetail } from './companyQuotations.ts';

export async function openQuotation(screen: InvoiceController, quotation: Quotation): Promise<void> {
  const { app, asker, core, data, itemList, pages } = screen;
  // Whatever else was allowed, was for another one.
  asker.restore([]);
  const isFilled = await core.busy('retrieveInvoice', async () => {
    const content = quotation.isOnline
      ? await getOnlinePriceQuotationDetail(app, quotation)
      : await data.transaction((tx) => getOfflinePriceQuotationDetail(tx, quotation));
    if (!content || !(await screen.load({ header: {}, lines: [] }))) return false;
    const { lines, promised } = content;
    const ids = [...lines, ...promised.outputs].map(({ ItemID }) => ItemID);
    await linesOfItems(screen, [...new Set(ids)]);
    screen.voucher.quote({ quotation, ...content });
    renewPromotions(screen);
    const missing = fillFromQuotation(screen.voucher);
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
