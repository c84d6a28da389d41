/** Equipment that stands at customers of other salesmen, found by its serial. */
import { inLan } from '../data.ts';
import { barcodeOf, COUNTER_COOLER, equipment, FRIDGE, numberOf } from '../demo/equipment.ts';
import { operations } from '../operation.ts';
import { customersOfOthers } from '../standbyCustomers.ts';

const SERIAL_ITEM = 6;

const customers = customersOfOthers();
const lent = [
  ...customers.map((customer) => ({ customer, itemId: FRIDGE, serial: `FR${customer.CustomerID}` })),
  // Two makers have given the same one.
  { customer: customers[0]!, itemId: FRIDGE, serial: '100045' },
  { customer: customers[1]!, itemId: COUNTER_COOLER, serial: '100045' },
];

export default operations(() => ({
  GetOnlineFixtures: ({ barcode }) => ({
    success: true,
    data: lent
      .filter(({ serial }) => serial === barcode?.toUpperCase())
      .map(({ customer, itemId, serial }) => {
        const item = equipment.find(({ id }) => id === itemId)!;
        return {
          ...customer,
          ItemID: itemId,
          ItemBatch: serial,
          ItemNumber: numberOf(item),
          ...inLan('ItemName', item.name),
          ItemUnitBarcode1: barcodeOf(item),
          ItemUnitListID: 1,
          ItemTypeID: SERIAL_ITEM,
        };
      }),
  }),
}));
