/** What has come into the van or left it without being bought or sold. It is changed and cancelled where it is made. */
import { messages } from '../../../base/translations.ts';
import { savedKind } from '../../../documents/saved/savedKind.ts';
import { Status } from '../../adjustment/adjustment.ts';
import texts from '../../adjustment/texts.ts';

export default savedKind({
  lists: ['stock'],
  codes: ['STOCKADJUSTMENT'],
  rows: `
    SELECT h.StockAdjustmentRequestType AS VoucherType, h.StockAdjustmentRequestNumber AS VoucherNumber,
      h.StockAdjustmentRequestSerial AS VoucherSerial, h.StockAdjustmentRequestBarcode AS VoucherBarcode, h.StockAdjustmentRequestDate AS VoucherDate,
      h.StockAdjustmentRequestStatusID AS StatusID, h._IsUploaded, NULL AS PartyID,
      (SELECT count(DISTINCT ItemID) FROM bfruStockAdjustmentRequestDetail
        WHERE StockAdjustmentRequestType = h.StockAdjustmentRequestType
          AND StockAdjustmentRequestNumber = h.StockAdjustmentRequestNumber) AS ItemCount
    FROM bfruStockAdjustmentRequestHeader h`,
  state: ({ StatusID }) => (StatusID === Status.draft ? texts.isDraft : undefined),
  view: ({ core }, { VoucherNumber, VoucherSerial, VoucherType }): unknown =>
    core.deviceType === 'Desktop'
      ? core.addPanel('store-viewstockadjustment', {
          StockAdjustmentType: VoucherType,
          StockAdjustmentNumber: VoucherNumber,
          StockAdjustmentSerial: VoucherSerial,
        })
      : core.showMessage('PreviewNotAvailable'),
});

messages({
  PreviewNotAvailable: [
    'It can only be opened at a desk',
    'يمكن فتحه على الحاسوب فقط',
    "Il ne s'ouvre que sur un ordinateur",
  ],
  'PreviewNotAvailable.more': [
    'Here you find it among the stock adjustments.',
    'تجده هنا ضمن تسويات المخزون.',
    'Ici, il se trouve parmi les ajustements de stock.',
  ],
});
