/**
 * What the warehouse has prepared for Sami: this morning's load, with devices, fresh goods and a carton that was damaged, and an unload of what
 * is past its time.
 */
import { bfrdStockIODetail, bfrdStockIOHeader, PreparedKind } from '../../src/data/tables/preparedLoads.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';
import { STORE } from './stores.ts';

/**
 * Type and number together tie the lines to their header. Both sides spread this one object, so
 * they cannot drift apart.
 */
const load = { StockIOType: PreparedKind.load, StockIONumber: 'PL-20418' };
const unload = { StockIOType: PreparedKind.unload, StockIONumber: 'PU-20033' };

/**
 * The place comes last, so it replaces the defaults of status 0 and batch '0'. Thus item 1033 has
 * two lines in the load: 24 pieces with status 0, and 2 with status 2.
 */
const goods = (order: typeof load | typeof unload, ItemID: number, quantity: number, place: object = {}) => ({
  ...order,
  ItemID,
  ItemStatusID: 0,
  ItemBatch: '0',
  BatchID: 0,
  StockIOItemQty: quantity,
  StockIOItemCWQty: 0,
  PASItemQty: quantity,
  PASItemCWQty: 0,
  ...place,
});

export default demo(({ days }) => {
  const at = days.at(0, 6);
  // The stores are left to the caller, since an unload goes the opposite way to a load. The serial
  // is passed apart from the number, and nothing checks that they agree: 20418 belongs to
  // PL-20418.
  const header = (order: typeof load | typeof unload, serial: number) => ({
    ...order,
    StockIOSerial: serial,
    StockIOBarcode: order.StockIONumber,
    StockIOStatusID: 'R',
    StockIODate: at,
    StockIOPrepareDate: at,
    StockIOApproveDate: null,
    TransferorOwnerID: null,
    RecipientOwnerID: null,
  });
  return [
    rows(bfrdStockIOHeader, [
      { ...header(load, 20418), TransferorStoreID: STORE.main, RecipientStoreID: STORE.van },
      { ...header(unload, 20033), TransferorStoreID: STORE.van, RecipientStoreID: STORE.main },
    ]),
    rows(bfrdStockIODetail, [
      goods(load, 1013, 96),
      goods(load, 1033, 24),
      goods(load, 1033, 2, { ItemStatusID: 2 }),
      goods(load, 6071, 30),
      goods(load, 12011, 1, { ItemBatch: 'WD-5501' }),
      goods(load, 12011, 1, { ItemBatch: 'WD-5502' }),
      goods(unload, 4082, 2, { ItemStatusID: 2 }),
    ]),
  ];
});
