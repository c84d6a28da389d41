/**
 * What a tap on a line of a voucher opens: mostly its keypad. A voucher that was filled from an order, a quotation or a request stays as it was
 * agreed until the salesman wants to change it.
 */
import { isChosen } from '../../documents/places.ts';
import type { ApprovalDetails } from '../../ui/access-card/Approvals.ts';
import type { Line } from '../model/lines.ts';
import { quantityOf } from '../model/returns/soldBefore.ts';
import { describedLine } from '../model/save/checks/supervisorChecks.ts';
import { isRequested } from '../model/sources/customerRequests.ts';
import { canBeChanged, hasPolicy, isAsOrdered } from '../model/sources/orderDelivery.ts';
import { isAsQuoted } from '../model/sources/quotedOrder.ts';
import type { Voucher } from '../model/Voucher.ts';
import { choosePlaces } from './stock/allocate.ts';
import type { VoucherScreen } from './VoucherScreen.ts';
import './delivery/texts.ts';
import './quotations/openQuotation.ts';
import { isOnlySeen, tickFound } from './distribution/foundGoods.ts';

export function openLine(screen: VoucherScreen, line: Line): unknown {
  const { keypad, voucher } = screen;
  if (isAsOrdered(screen.app, voucher, line)) return openOrderedLine(screen, line);
  if (choosesInvoices(voucher, line)) return screen.pages.selectInvoice.showSelectInvoiceScreen(line);
  if (isRequested(voucher)) return openRequestedLine(screen, line);
  if (isAsQuoted(voucher)) return openQuotedLine(screen, line);
  if (isOnlySeen(screen)) return tickFound(screen, line);
  // What stands on the invoice has been brought back.
  const isBrought = voucher.kind.isReplacement && line.rfi !== undefined && !keypad.itemRecord;
  return isBrought ? keypad.show(line, 'ReturnItemQty') : keypad.show(line);
}

/** Whether the salesman says from which invoices an item comes back. */
export function choosesInvoices({ kind }: Voucher, { rfmi }: Line): boolean {
  return kind.isMultiInvoiceReturn && quantityOf(rfmi ?? []) > 0;
}

// What was ordered ------------------------------------------------------------------------------------------------

/** A tap on a line that is delivered as it was ordered: of which batch it is can be told all the same. */
async function openOrderedLine(screen: VoucherScreen, line: Line): Promise<unknown> {
  const { app, core, keypad, voucher } = screen;
  if (isChosen(false, line.Invoice.places, line)) return choosePlaces(screen, line, 'Invoice');
  if (canBeChanged(app, voucher) && !(await changeDelivery(screen))) return undefined;
  return isAsOrdered(app, voucher, line) ? core.showMessage('DeliveredAsOrdered') : keypad.show(line);
}

/** The delivery becomes a sale of today, which can be changed. Answers whether the salesman may do that, and wants to. */
export async function changeDelivery(screen: VoucherScreen): Promise<boolean> {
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
      ACCustomField3: CustomerID,
      ACCustomField4: OrderNumber,
      ACCustomField5: OrderType,
      ACCustomField9: JSON.stringify({ items }),
    };
    if (!(await asker.approvals.ask('EDITORDDELV', details, OrderID))) return false;
  }
  voucher.deliver({ ...delivery, holds: 'changed' });
  itemList.filter();
  return true;
}

// What was offered ------------------------------------------------------------------------------------------------

async function openQuotedLine(screen: VoucherScreen, line: Line): Promise<unknown> {
  return (await editQuotation(screen)) ? screen.keypad.show(line) : undefined;
}

/** The value of `AllowEditSalesOrderFromPriceQuotation` with which a supervisor decides. */
const APPROVED = 3;

/** Answers whether the salesman may change what was offered, and wants to. */
export async function editQuotation(screen: VoucherScreen): Promise<boolean> {
  const { asker, core, tolka, voucher } = screen;
  const { quotation } = voucher;
  if (!quotation || (await core.showConfirmMessage('EditQuotedOrder')) !== true) return false;
  if (tolka.getSetting('AllowEditSalesOrderFromPriceQuotation', 0) === APPROVED) {
    const details = {
      covers: 'all',
      messageCode: 'ALOWEDITORDQUO',
      ACCustomField3: voucher.terms.CustomerID,
    } as const;
    const { OrderNumber } = quotation.quotation;
    if (!(await asker.approvals.ask('ALOWEDITORDQUO', details, OrderNumber))) return false;
  }
  updatePriceQuotationValues(screen);
  return true;
}

/** What was offered can be changed; its prices hold until somebody types others. */
function updatePriceQuotationValues({ itemList, voucher }: VoucherScreen): void {
  voucher.quote({ ...voucher.quotation!, isPriceQuotationEditable: true });
  itemList.filter();
}

// What was requested ----------------------------------------------------------------------------------------------

/** What was requested is brought or fetched as it is. In which state, or of which batch, can be told all the same. */
function openRequestedLine(screen: VoucherScreen, line: Line): unknown {
  const part = screen.voucher.kind.isInvoice ? 'Invoice' : 'Return';
  return isChosen(part === 'Return', line[part].places, line) && line[part].TotalQty > 0
    ? choosePlaces(screen, line, part)
    : screen.core.showMessage('RequestedQtyFixed');
}
