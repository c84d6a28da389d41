/** What has come into the van or left it without being bought or sold. It is changed and cancelled where it is made. */
import { html } from 'lit';
import { messages } from '../../../base/translations.ts';
import type { Item } from '../../../data/tables/items.ts';
import { byName, byNumber } from '../../../documents/ItemList.ts';
import type { PaperLook } from '../../../documents/saved/paperLook.ts';
import { savedKind } from '../../../documents/saved/savedKind.ts';
import { quantityAt, readVanPlaces } from '../../../documents/vanPlaces.ts';
import type { PrintRow } from '../../../printing/printData.ts';
import { Status } from '../../adjustment/adjustment.ts';
import texts from '../../adjustment/texts.ts';
import stock from '../../document/texts.ts';

/**
 * The rows of the paper are cast to this before OwnerItemQty is known; complete fills it in, and
 * line and the order by stock count on that.
 */
interface AdjustedGoods extends PrintRow, Item {
  ItemQty: number;
  ItemStatusID: number;
  AdjustmentTypeDescLan1: 'In' | 'Out';
  /** In this state on the van now. */
  OwnerItemQty: number;
}

/** Each state of an item is a line: it may have come in in one of them and gone out in another. */
const look: PaperLook = {
  header: 'StockAdjustmentHeader',
  parts: [
    {
      list: 'StockAdjustmentDetail',
      // Gives one row of the list: the name, the signed quantity at the end, and below them the
      // number with the state and what the van holds.
      line(screen, goods: AdjustedGoods) {
        const { utils } = screen;
        // The description in the first language serves as the code of the direction, whatever
        // language is shown, so it must not be replaced by the translated one. Whatever is not
        // 'In' gets the minus.
        const sign = goods.AdjustmentTypeDescLan1 === 'In' ? '+' : '−';
        const onVan = utils.unitText(goods, goods.OwnerItemQty);
        return {
          name: screen.lan(goods, 'ItemName'),
          end: html`${sign} ${utils.unitCounts(goods, goods.ItemQty)}`,
          meta: [
            `${goods.ItemNumber} · ${screen.lan(goods, 'ItemStatusDesc')}`,
            onVan ? screen.text(stock.onVan, onVan) : screen.text(stock.noneOnVan),
          ],
        };
      },
      orders: [
        { name: texts.byItemNumber, compare: byNumber.compare },
        { name: texts.byItemName, compare: byName.compare },
        {
          name: texts.byStock,
          // Puts the lines with the least on the van first, so 2 stands before 10. The language
          // plays no part, hence the outer function takes nothing.
          compare: () => (a: AdjustedGoods, b: AdjustedGoods) => a.OwnerItemQty - b.OwnerItemQty,
        },
      ],
    },
  ],
  // Adds to each line what the van holds at the time of reading, not at the time of the
  // adjustment, so the same document can show another figure later.
  async complete(_, tx, paper) {
    const van = await readVanPlaces(tx);
    // Only places in the state of the line count, so good pieces of an item do not appear on the
    // line of its damaged ones. An item that the van does not have goes on with an empty list.
    const inState = ({ ItemID, ItemStatusID }: AdjustedGoods) =>
      quantityAt((van.get(ItemID) ?? []).filter((place) => place.ItemStatusID === ItemStatusID));
    const lines = paper.StockAdjustmentDetail as AdjustedGoods[];
    return {
      ...paper,
      StockAdjustmentDetail: lines.map((line) => ({ ...line, OwnerItemQty: inState(line) })),
    };
  },
  // A lone dash stands for no reference and is turned into null, while any other value is made a
  // text.
  facts: (screen, header) => [
    [screen.text(texts.madeBy), screen.lan(header, 'HHUserDesc')],
    [screen.text(texts.reason), header.StockAdjustmentReason as string | null],
    [screen.text(texts.note), header.StockAdjustmentNote as string | null],
    [
      screen.text(texts.reference),
      header.StockAdjustmentReferenceNumber === '-' ? null : String(header.StockAdjustmentReferenceNumber),
    ],
  ],
};

/**
 * An item counts once in ItemCount however many lines it has: one that came in in one state and
 * went out in another gives 1.
 */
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
  look,
  isPrintedAtOnce: true,
  // The panel is opened at a desk only; any other device gets a message instead, and the document
  // stays in the list.
  view: ({ core }, { VoucherNumber, VoucherSerial, VoucherType }): unknown =>
    core.deviceType === 'Desktop'
      ? core.addPanel('store-viewstockadjustment', {
          StockAdjustmentType: VoucherType,
          StockAdjustmentNumber: VoucherNumber,
          StockAdjustmentSerial: VoucherSerial,
        })
      : core.showMessage('PreviewNotAvailable'),
});

// The first key must stay the same as the one that view hands to showMessage. The texts stand in
// the order English, Arabic, French.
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
