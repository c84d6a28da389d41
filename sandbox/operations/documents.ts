/**
 * Reads orders that customers have written. Of a text each line is a row, "B-1034; 3; Box", and "PO: 4711" its number. What stands in
 * a PDF the practice company makes up: all items for which the customer has a number, and one that nobody knows.
 */
import type { CustomerItemInfo } from '../../src/data/tables/customerItems.ts';
import { tableOf } from '../data.ts';
import { owners } from '../demo/owners.ts';
import { operations } from '../operation.ts';

export default operations(({ masterData }) => ({
  ScanDocumentBase64: async ({ companyname = '', filebase64 = '' }) => {
    const isText = /[^A-Za-z0-9+/=]/.test(filebase64);
    if (isText) {
      const rows = [...filebase64.matchAll(/^([^;\n]+); *([\d.]+) *;? *(.*)$/gm)];
      const OrderDetail = rows.map(([, ItemNumber, quantity, ItemUnit]) => ({
        ItemNumber: ItemNumber!.trim(),
        ItemQuantity: Number(quantity),
        ItemUnit,
      }));
      return {
        success: true,
        OrderDetail,
        OrderNumber: filebase64.match(/PO:\s*(\S+)/)?.[1] ?? '',
        OrderDate: '',
      };
    }
    const data = await masterData({ id: owners.salesman.OwnerID, role: 'salesman' });
    const known = tableOf<CustomerItemInfo>(data, 'bfrdCustomerItemInfo').filter(
      ({ CustomerID, CustomerItemNumber, CustomerUnit1 }) =>
        companyname === `GV-${CustomerID}` && CustomerItemNumber && CustomerUnit1,
    );
    const OrderDetail = known.map(({ CustomerItemNumber }, index) => ({
      ItemNumber: CustomerItemNumber,
      ItemQuantity: index + 1,
      ItemUnit: 'Box',
    }));
    return {
      success: true,
      OrderDetail: [...OrderDetail, { ItemNumber: 'X-9', ItemQuantity: 5, ItemUnit: 'Box' }],
      OrderNumber: `PO-${companyname.slice(3)}`,
      OrderDate: new Date().toISOString().slice(0, 10),
    };
  },
}));
