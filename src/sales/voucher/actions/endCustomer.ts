/** Asks who buys, at a counter where one account stands for all customers. */
import type { VoucherAction } from '../actions.ts';
import { isPOSCustomer } from '../endCustomers/choose.ts';
import texts from '../endCustomers/texts.ts';

const endCustomer: VoucherAction = {
  key: 'POSCustomer',
  icon: 'user',
  text: texts.buyer,
  isOn: ({ voucher }) => voucher.header.selectedPOSCustomerDetail !== null,
  isOffered: isPOSCustomer,
  tap: (screen) => screen.show('endCustomers'),
};
export default endCustomer;
