/** Who buys at the company's counter. What nobody has asked him is not there. */
import { type EndCustomer, nobody } from '../../src/sales/model/header.ts';
import { type Fields, operations, received } from '../operation.ts';

/**
 * Keeps a small list of counter customers in memory and lets it be searched, added to and changed.
 * Each call of the factory starts from copies of these entries, numbered from 1, so changes last
 * as long as that set of operations and never reach this constant.
 */
const known: readonly Partial<EndCustomer>[] = [
  { POSCustomerName: 'Ali Hassan', POSCustomerMobileNo: '0550001201', POSCustomerCustom2: '34' },
  {
    POSCustomerName: 'Mona Al Otaibi',
    POSCustomerMobileNo: '0550001202',
    POSCustomerCustom3: '1',
    POSCustomerAddress: 'Olaya, 14 King Fahd Road',
  },
  {
    POSCustomerName: 'Corner Café',
    POSCustomerCustom1: 'orders@corner-cafe.example',
    CustomerVatNumber: '300000000200003',
  },
];

/** Fields arrive with their names in small letters. */
const customerOf = (fields: Fields): EndCustomer =>
  Object.fromEntries(
    Object.keys(nobody).map((name) => [name, fields[name.toLowerCase()] ?? '']),
  ) as unknown as EndCustomer;

export default operations(() => {
  const customers = known.map((one, index): Partial<EndCustomer> => ({ ...one, POSCustomerID: index + 1 }));
  return {
    GetPOSCustomer: async ({ searchtext = '' }) => {
      // Name and number are searched as one text, and an empty search returns everybody.
      const wanted = searchtext.toLowerCase();
      const data = customers.filter(({ POSCustomerMobileNo, POSCustomerName }) =>
        `${POSCustomerName} ${POSCustomerMobileNo}`.toLowerCase().includes(wanted),
      );
      return { success: true, data };
    },
    AddPOSCustomer: async (fields) => {
      // The next number is the length plus one, which stays unique because no operation removes a
      // customer. It is set after the spread so that nothing sent can replace it.
      const POSCustomerID = customers.length + 1;
      customers.push({ ...customerOf(fields), POSCustomerID });
      return { success: true, data: [{ POSCustomerID }] };
    },
    UpdatePOSCustomer: async (fields) => {
      const customer = customers.find(({ POSCustomerID }) => String(POSCustomerID) === fields.poscustomerid);
      // All fields are overwritten: one that was not sent becomes empty and does not keep its old
      // value.
      if (customer) Object.assign(customer, customerOf(fields));
      return received();
    },
  };
});
