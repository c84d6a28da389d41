/** Puts the buyer's name on the voucher. Its items come next. */
import type { EndCustomer } from '../../model/header.ts';
import type { InvoiceController } from '../InvoiceController.ts';

export async function choose(screen: InvoiceController, customer: EndCustomer | null): Promise<void> {
  screen.voucher.change({ selectedPOSCustomerDetail: customer && { ...customer } });
  await screen.lead('items');
  screen.nameVoucher();
}

/** The visited customer is the account of a counter. */
export const isPOSCustomer = ({ tolka, voucher }: InvoiceController): boolean =>
  tolka.getSetting('POSCustomerID', 0) === voucher.terms.CustomerID;
