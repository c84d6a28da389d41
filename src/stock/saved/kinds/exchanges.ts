/** Goods that he has given to a colleague, or got from one. They are on the other van, so nothing is cancelled here. */
import { texts } from '../../../base/translations.ts';
import { savedKind } from '../../../documents/saved/savedKind.ts';

const names = texts({ waits: ['waits for an answer', 'بانتظار الرد', 'attend une réponse'] });

export default savedKind({
  lists: ['stock', 'sales'],
  codes: ['ITEMEXCHANGE'],
  rows: `
    SELECT h.ItemExchangeType AS VoucherType, h.ItemExchangeNumber AS VoucherNumber, h.ItemExchangeSerial AS VoucherSerial,
      h.ItemExchangeBarcode AS VoucherBarcode, h.ItemExchangeDate AS VoucherDate,
      iif(h.ItemExchangeStatusID IN ('A', 'N'), h.ItemExchangeStatusID, 'C') AS StatusID, h._IsUploaded, NULL AS PartyID,
      (SELECT count(DISTINCT ItemID) FROM bfruItemExchangeDetail
        WHERE ItemExchangeType = h.ItemExchangeType AND ItemExchangeNumber = h.ItemExchangeNumber) AS ItemCount
    FROM bfruItemExchangeHeader h`,
  state: ({ StatusID }) => (StatusID === 'N' ? names.waits : undefined),
  view: (screen, { VoucherNumber, VoucherType }): unknown =>
    screen.core.addPanel('store-viewitemexchange', {
      ItemExchangeType: VoucherType,
      ItemExchangeNumber: VoucherNumber,
    }),
});
