/**
 * What else can be done with a voucher on its item list, besides filling it: keys under the thumb on a phone, and always in sight
 * on wide screens. Each is a file in `actions/`.
 */
import type { Text } from '../../base/translations.ts';
import type { IconName } from '../../kit/icon.ts';
import type { KeyTap } from '../../kit/label.ts';
import byDate from './actions/byDate.ts';
import cashOnDelivery from './actions/cashOnDelivery.ts';
import category from './actions/category.ts';
import changeDelivery from './actions/changeDelivery.ts';
import discount from './actions/discount.ts';
import earlierOnes from './actions/earlierOnes.ts';
import editQuotation from './actions/editQuotation.ts';
import endCustomer from './actions/endCustomer.ts';
import entered from './actions/entered.ts';
import fullReturn from './actions/fullReturn.ts';
import lastFound from './actions/lastFound.ts';
import options from './actions/options.ts';
import orderBy from './actions/orderBy.ts';
import referenceInvoice from './actions/referenceInvoice.ts';
import reset from './actions/reset.ts';
import saleType from './actions/saleType.ts';
import scanDocument from './actions/scanDocument.ts';
import spokenOrder from './actions/spokenOrder.ts';
import suggestedQuantities from './actions/suggestedQuantities.ts';
import unpaid from './actions/unpaid.ts';
import vanStock from './actions/vanStock.ts';
import type { InvoiceController } from './InvoiceController.ts';
import type { VoucherPage } from './VoucherPage.ts';

export interface VoucherAction {
  key: string;
  icon: IconName;
  text: Text;
  /** Of what is switched on and off. */
  isOn?: (screen: InvoiceController) => boolean;
  isOffered?: (screen: InvoiceController) => boolean;
  tap: (screen: InvoiceController, element: Element | undefined) => unknown;
}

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
  entered,
  category,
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

/** The keys fold away when one has done its work, and the list is in sight again. Those of a switch stay: they show how it stands. */
export async function tapAction(
  page: VoucherPage & { showsMore: boolean },
  actions: readonly VoucherAction[],
  { element, key }: Pick<KeyTap, 'element' | 'key'>,
): Promise<void> {
  const action = actions.find((one) => one.key === key);
  await action?.tap(page.screen, element);
  if (!action?.isOn) page.showsMore = false;
}
