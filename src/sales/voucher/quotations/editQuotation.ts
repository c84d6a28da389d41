/** An order stays as it was quoted until the salesman wants to change it. */
import type { Line } from '../../model/lines.ts';
import { isAsQuoted } from '../../model/sources/quotedOrder.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import './messages.ts';

/** The value of `AllowEditSalesOrderFromPriceQuotation` with which a supervisor decides. */
const APPROVED = 3;

/** Whether he may, and wants to. */
export async function editQuotation(screen: InvoiceController): Promise<boolean> {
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
function updatePriceQuotationValues({ itemList, voucher }: InvoiceController): void {
  voucher.quote({ ...voucher.quotation!, isPriceQuotationEditable: true });
  itemList.filter();
}

export async function openQuotedLine(screen: InvoiceController, line: Line): Promise<unknown> {
  return isAsQuoted(screen.voucher) && !(await editQuotation(screen)) ? undefined : screen.keypad.show(line);
}
