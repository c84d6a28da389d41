/** What the main warehouse asks Sami to take, where the company works that way (`LoadScreenMode` 2): also fresh milk, and a device. */
import {
  bfrdLoadRequestDetail,
  bfrdLoadRequestHeader,
  LOAD_REQUEST,
} from '../../src/data/tables/loadRequests.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';
import { STORE } from './stores.ts';

const MILK = 2011;

export default demo(({ days }) => {
  const request = {
    YearID: Number(String(days.at(0, 6)).slice(0, 4)),
    LoadRequestType: LOAD_REQUEST,
    LoadRequestNumber: 'LR-3071',
  };
  const goods = (ItemID: number, ItemQty: number, place: object = {}) => ({
    ...request,
    TransferorStoreID: STORE.main,
    RecipientStoreID: STORE.van,
    ItemID,
    ItemQty,
    ItemStatusID: 0,
    ItemBatch: '0',
    BatchID: 0,
    ...place,
  });
  // The newest of its batches, which the van does not hold yet.
  const BatchNumber = `L${days.number(34 - 45)}`;
  return [
    rows(bfrdLoadRequestHeader, [
      { ...request, LoadRequestBarcode: 'LR-3071', LoadRequestDate: days.at(0, 6), LoadRequestStatusID: 'N' },
    ]),
    rows(bfrdLoadRequestDetail, [
      goods(1013, 48),
      goods(1033, 24),
      goods(MILK, 24, {
        BatchID: MILK * 10 + 2,
        BatchNumber,
        ItemBatch: BatchNumber,
        ProductionDate: days.at(-11, 0),
        ExpiryDate: days.at(34, 0),
      }),
      goods(6071, 12),
      goods(12011, 1, { ItemBatch: 'WD-6120' }),
    ]),
  ];
});
