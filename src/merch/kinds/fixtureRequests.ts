/** Fridges, stands and the like that customers want to be lent. */
import { texts as textsOf } from '../../base/translations.ts';
import { sql } from '../../data/sql.ts';
import { endSaved } from '../../documents/saved/endSaved.ts';
import type { PaperLook } from '../../documents/saved/paperLook.ts';
import { type SavedDocument, savedKind } from '../../documents/saved/savedKind.ts';
import { num } from '../../kit/number.ts';
import type { PrintRow } from '../../printing/printData.ts';
import texts from '../fixture-request/texts.ts';

const words = textsOf({
  pieces: ['{0|piece|pieces}', '{0|قطعة|قطعتان|قطع|قطعة|قطعة}', '{0|pièce|pièces}'],
});

const nameOf = ({ VoucherNumber, VoucherType }: { VoucherNumber: string; VoucherType: number }) => ({
  FixtureRequestType: VoucherType,
  FixtureRequestNumber: VoucherNumber,
});

const OF_REQUEST = 'FixtureRequestType = ? AND FixtureRequestNumber = ?';
const HEADER = sql<PrintRow, [type: number, number: string]>`
  SELECT * FROM bfruFixtureRequestHeader WHERE ${OF_REQUEST}`;
const LINES = sql<PrintRow, [type: number, number: string]>`
  SELECT i.*, r.FixtureRequestQty FROM bfruFixtureRequestDetail r JOIN bfrdFixtureItem i ON i.ItemID = r.ItemID
  WHERE ${OF_REQUEST} ORDER BY r.Id`;

const look = ({ VoucherNumber, VoucherType }: SavedDocument): PaperLook => ({
  header: 'FixtureRequestHeader',
  complete: async (_, tx) => ({
    FixtureRequestHeader: await tx.getData(HEADER, VoucherType, VoucherNumber),
    FixtureRequestDetail: await tx.getData(LINES, VoucherType, VoucherNumber),
  }),
  facts: (screen, header) => [[screen.text(texts.note), header.FixtureRequestNote as string | null]],
  parts: [
    {
      list: 'FixtureRequestDetail',
      line: (screen, row) => ({
        name: screen.lan(row, 'ItemName'),
        end: num(Number(row.FixtureRequestQty)),
        meta: [String(row.ItemNumber)],
      }),
    },
  ],
});

export default savedKind({
  lists: ['merch'],
  codes: ['FIXTUREREQ'],
  rows: `
    SELECT FixtureRequestType AS VoucherType, FixtureRequestNumber AS VoucherNumber, FixtureRequestSerial AS VoucherSerial,
      NULL AS VoucherBarcode, FixtureRequestDate AS VoucherDate, FixtureRequestStatusID AS StatusID, _IsUploaded, CustomerID AS PartyID,
      (SELECT total(FixtureRequestQty) FROM bfruFixtureRequestDetail d
        WHERE d.FixtureRequestType = h.FixtureRequestType AND d.FixtureRequestNumber = h.FixtureRequestNumber) AS ItemCount
    FROM bfruFixtureRequestHeader h`,
  party: 'customer',
  counted: words.pieces,
  hasNoPaper: true,
  look,
  view: ({ core }, document): unknown => core.addPanel('merch-viewfixturerequest', nameOf(document)),
  edit: ({ core }, document): unknown => core.addPanel('merch-fixturerequest', nameOf(document)),
  cancel: { write: endSaved({ prefix: 'FixtureRequest' }) },
});
