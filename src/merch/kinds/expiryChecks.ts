/** Which dates and how much damage somebody has found in a shop. */
import { toDMYString } from '../../base/dates.ts';
import { sql } from '../../data/sql.ts';
import type { ExpiryTrackDetail } from '../../data/tables/expiryChecks.ts';
import type { Item } from '../../data/tables/items.ts';
import { byName, byNumber, bySale } from '../../documents/ItemList.ts';
import type { PaperLook } from '../../documents/saved/paperLook.ts';
import { type SavedDocument, savedKind } from '../../documents/saved/savedKind.ts';
import type { PrintRow } from '../../printing/printData.ts';
import texts from '../expiry-damage/texts.ts';

const OF_CHECK = 'ExpiryTrackTypeID = ? AND ExpiryTrackNumber = ?';
const HEADER = sql<PrintRow, [type: number, number: string]>`
  SELECT * FROM bfruItemExpiryTrackHeader WHERE ${OF_CHECK}`;
const LINES = sql<PrintRow, [type: number, number: string]>`
  SELECT i.*, d.* FROM bfruItemExpiryTrackDetail d JOIN bfrdItem i ON i.ItemID = d.ItemID WHERE ${OF_CHECK} ORDER BY d.Id`;

type FoundGoods = ExpiryTrackDetail & Item & PrintRow;

const look = ({ VoucherNumber, VoucherType }: SavedDocument): PaperLook => ({
  header: 'ExpiryHeader',
  complete: async (_, tx) => ({
    ExpiryHeader: await tx.getData(HEADER, VoucherType, VoucherNumber),
    ExpiryDetail: await tx.getData(LINES, VoucherType, VoucherNumber),
  }),
  facts: (screen, header) => [[screen.text(texts.note), header.ExpiryTrackNotes as string | null]],
  parts: [
    {
      list: 'ExpiryDetail',
      line(screen, goods: FoundGoods) {
        const { ItemDamagedQty, ItemExpiryDate, ItemExpiryNotes, ItemRepackedQty, ItemValidQty } = goods;
        const amount = (name: typeof texts.damaged, quantity: number) =>
          quantity > 0 ? `${screen.text(name)} ${screen.utils.unitText(goods, quantity)}` : '';
        return {
          name: screen.lan(goods, 'ItemName'),
          end: toDMYString(ItemExpiryDate),
          meta: [
            amount(texts.valid, ItemValidQty),
            amount(texts.damaged, ItemDamagedQty),
            amount(texts.repacked, ItemRepackedQty),
            ItemExpiryNotes,
          ].filter(Boolean),
        };
      },
      orders: [bySale, byName, byNumber],
    },
  ],
});

export default savedKind({
  lists: ['merch'],
  codes: ['EXPIRYDAMAGE'],
  rows: `
    SELECT ExpiryTrackTypeID AS VoucherType, ExpiryTrackNumber AS VoucherNumber, ExpiryTrackSerial AS VoucherSerial,
      NULL AS VoucherBarcode, ExpiryTrackDate AS VoucherDate, ExpiryTrackStatusID AS StatusID, _IsUploaded, CustomerID AS PartyID,
      (SELECT count(DISTINCT ItemID) FROM bfruItemExpiryTrackDetail d
        WHERE d.ExpiryTrackTypeID = h.ExpiryTrackTypeID AND d.ExpiryTrackNumber = h.ExpiryTrackNumber) AS ItemCount
    FROM bfruItemExpiryTrackHeader h`,
  party: 'customer',
  hasNoPaper: true,
  look,
  view: ({ core }, { VoucherNumber, VoucherType }): unknown =>
    core.addPanel('merch-viewexpirydamage', {
      ExpiryTrackTypeID: VoucherType,
      ExpiryTrackNumber: VoucherNumber,
    }),
});
