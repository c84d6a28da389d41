/**
 * What else can be done with a voucher on its item list, besides filling it: keys under the thumb on a phone, and always in sight
 * on wide screens. Each is a file in `actions/`.
 */
import { listKeys } from '../../documents/ItemList.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import byDate from './actions/byDate.ts';
import cashOnDelivery from './actions/cashOnDelivery.ts';
import changeDelivery from './actions/changeDelivery.ts';
import discount from './actions/discount.ts';
import earlierOnes from './actions/earlierOnes.ts';
import editQuotation from './actions/editQuotation.ts';
import endCustomer from './actions/endCustomer.ts';
import fullReturn from './actions/fullReturn.ts';
import lastFound from './actions/lastFound.ts';
import options from './actions/options.ts';
import referenceInvoice from './actions/referenceInvoice.ts';
import reset from './actions/reset.ts';
import saleType from './actions/saleType.ts';
import scanDocument from './actions/scanDocument.ts';
import spokenOrder from './actions/spokenOrder.ts';
import suggestedQuantities from './actions/suggestedQuantities.ts';
import unpaid from './actions/unpaid.ts';
import vanStock from './actions/vanStock.ts';
import type { InvoiceController } from './InvoiceController.ts';

export type VoucherAction = ScreenAction<InvoiceController>;

const { categories, entered, orderBy } = listKeys<InvoiceController>(({ itemList }) => itemList);

/** Where all items are listed, those that are entered can be seen as they are. */
const enteredLines: VoucherAction = {
  ...entered,
  isOffered: ({ itemList }) => itemList.isSearched || itemList.isEnteredOnly,
};

const actions: readonly VoucherAction[] = [
  endCustomer,
  saleType,
  cashOnDelivery,
  fullReturn,
  referenceInvoice,
  changeDelivery,
  editQuotation,
  discount,
  unpaid,
  suggestedQuantities,
  enteredLines,
  categories,
  vanStock,
  earlierOnes,
  orderBy,
  byDate,
  lastFound,
  options,
  spokenOrder,
  scanDocument,
  reset,
];

export const actionsOf = (screen: InvoiceController): VoucherAction[] =>
  actions.filter(({ isOffered }) => isOffered?.(screen) ?? true);
