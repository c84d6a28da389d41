/** The device keeps who has bought, since the papers of an invoice name him. */
import type { EndCustomer } from '../../model/customer/endCustomer.ts';
import type { Follow } from '../save.ts';

interface Kept {
  POSCUS: 'POSCUS';
  data: EndCustomer[];
}

const keepEndCustomer: Follow = async ({ data: { objects }, voucher }) => {
  const { selectedPOSCustomerDetail: customer } = voucher.header;
  if (!customer) return;
  const kept = await objects.get<Kept>('POSCustomers', 'POSCUS');
  const { POSCustomerID } = customer;
  // An entry with the same id is replaced and moves to the end: 5, 7 and a new 5 give 7, 5.
  // Without an id nothing can be matched, so all others stay and this one is added.
  const others = (kept?.data ?? []).filter((one) => !POSCustomerID || one.POSCustomerID !== POSCustomerID);
  const named = { ...customer, POSCustomerName: customer.POSCustomerName || 'Anonymous' };
  await objects.put('POSCustomers', { POSCUS: 'POSCUS', data: [...others, named] } satisfies Kept);
};
export default keepEndCustomer;
