/** An order is delivered as it was taken, until the salesman wants to change it: then it is a sale of today. */

import { isChosen } from '../../../documents/places.ts';
import type { ApprovalDetails } from '../../../ui/access-card/Approvals.ts';
import type { Line } from '../../model/lines.ts';
import { describedLine } from '../../model/save/checks/supervisorChecks.ts';
import { canBeChanged, hasPolicy, isAsOrdered } from '../../model/sources/orderDelivery.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { choosePlaces } from '../stock/allocate.ts';
import './texts.ts';

/** Whether he may, and wants to. */
export async function changeDelivery(screen: InvoiceController): Promise<boolean> {
  const { app, asker, core, itemList, voucher } = screen;
  const { delivery } = voucher;
  if (!delivery || (await core.showConfirmMessage('ConfirmChangeDelivery')) !== true) return false;
  const { CustomerID, OrderID, OrderNumber, OrderType } = delivery.order;
  if (hasPolicy(app, CustomerID, 'changedWithApproval')) {
    const items = delivery.lines.flatMap(({ ItemID, OrderItemQty }) => {
      const line = voucher.line(ItemID);
      return line ? { ...describedLine(line), OrderItemQty, InvoiceItemQty: line.InvoiceItemQty } : [];
    });
    const details: ApprovalDetails = {
      covers: 'all',
      messageCode: 'EDITORDDELV',
      ...{ ACCustomField3: CustomerID, ACCustomField4: OrderNumber, ACCustomField5: OrderType },
      ACCustomField9: JSON.stringify({ items }),
    };
    if (!(await asker.approvals.ask('EDITORDDELV', details, OrderID))) return false;
  }
  voucher.deliver({ ...delivery, holds: 'changed' });
  itemList.filter();
  return true;
}

/** A tap on a line that is delivered as it was ordered: of which batch it is can be told all the same. */
export async function openOrderedLine(screen: InvoiceController, line: Line): Promise<unknown> {
  const { app, core, keypad, voucher } = screen;
  if (isChosen(false, line.Invoice.places, line)) return choosePlaces(screen, line, 'Invoice');
  if (canBeChanged(app, voucher) && !(await changeDelivery(screen))) return undefined;
  return isAsOrdered(app, voucher, line) ? core.showMessage('DeliveredAsOrdered') : keypad.show(line);
}
