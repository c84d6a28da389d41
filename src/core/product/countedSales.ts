/** What counts as sold, and as given back, wherever sales are summed. For queries of the documents as `h`. */
import { IS_GIFT } from './waitingOrders.ts';

/** Of invoices. A gift is worth something, but nobody has sold it. */
export const IS_SOLD = `${IS_GIFT} IS NOT TRUE`;

/** Of returns. With a note about a discount no goods have come back. */
export const ARE_GOODS_BACK =
  "h.ReturnType NOT IN (SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode = 'DISCOUNTCN')";
