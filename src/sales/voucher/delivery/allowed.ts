/** What the company wants to have allowed before something is done with an order that waits. */
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import type { Held } from '../../../ui/access-card/Approvals.ts';
import type { WaitingOrder } from '../../model/sources/ordersInVan.ts';
import { kindOf } from '../../model/voucherKinds.ts';
import type { InvoiceController } from '../InvoiceController.ts';

/** By `DeliveryRestriction`, for orders that are delivered outside of a visit. */
const Restriction = { none: 1, refused: 2, approved: 3 };

const OUTSIDE_VISIT = 'ALLOWDELIVERY';

/** Once that was allowed, it is for all orders of the list. Whatever else was, was for one of them. */
export const lastingApprovals = ({ asker }: InvoiceController, ...others: string[]): Held =>
  asker.approvals.held.filter(([operation]) => [OUTSIDE_VISIT, ...others].includes(operation));

export async function mayDeliverHere(
  screen: InvoiceController,
  { CustomerID }: WaitingOrder,
): Promise<boolean> {
  const { asker, core, featureCode, menu, tolka } = screen;
  const isVisiting = menu.menuLevel === JourneyLevel.Customer;
  if (!kindOf(featureCode).isOrderDelivery || isVisiting) return true;
  const restriction = tolka.getCustomerSetting('DeliveryRestriction', CustomerID, Restriction.none);
  if (restriction === Restriction.refused) {
    await core.showMessage('DeliveryNotAllowed');
    return false;
  }
  if (restriction !== Restriction.approved) return true;
  const details = { covers: 'all', messageCode: 'DeliveryNotAllowed', ACCustomField3: CustomerID } as const;
  return (await asker.approvals.ask(OUTSIDE_VISIT, details)) !== undefined;
}
