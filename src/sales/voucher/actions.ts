/**
 * What else can be done with a voucher on its item list, besides filling it: keys under the thumb on a phone, and always in sight
 * on wide screens. Each is a file in `actions/`.
 */
import type { Text } from '../../base/texts.ts';
import type { IconName } from '../../kit/icon.ts';
import type { KeyTap } from '../../kit/label.ts';
import { inOrder } from '../model/inOrder.ts';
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

const actions = inOrder(
  [
    'endCustomer',
    'saleType',
    'cashOnDelivery',
    'fullReturn',
    'referenceInvoice',
    'changeDelivery',
    'editQuotation',
    'discount',
    'unpaid',
    'suggestedQuantities',
    'entered',
    'category',
    'vanStock',
    'earlierOnes',
    'orderBy',
    'byDate',
    'lastFound',
    'options',
    'spokenOrder',
    'scanDocument',
    'reset',
  ],
  import.meta.glob<{ default: VoucherAction }>('./actions/*.ts', { eager: true }),
);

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
