/** How the company's fixtures were found in shops. Today's check is corrected there, by checking them again. */
import { sql } from '../../data/sql.ts';
import { FixtureAction, type FixtureCheckLine } from '../../data/tables/fixtures.ts';
import type { PaperLook } from '../../documents/saved/paperLook.ts';
import { type SavedDocument, savedKind } from '../../documents/saved/savedKind.ts';
import { num } from '../../kit/number.ts';
import type { PrintRow } from '../../printing/printData.ts';
import texts from '../fixture-check/texts.ts';

const OF_CHECK = 'FixtureCheckType = ? AND FixtureCheckNumber = ?';
const HEADER = sql<PrintRow, [type: number, number: string]>`
  SELECT * FROM bfruFixtureCheckHeader WHERE ${OF_CHECK}`;
const LINES = sql<PrintRow, [type: number, number: string]>`
  SELECT i.*, u.*, s.*, d.* FROM bfruFixtureCheckDetail d LEFT JOIN bfrdFixtureItem i ON i.ItemID = d.ItemID
  LEFT JOIN bfrdFixtureUsage u ON u.FixtureUsageID = d.FixtureUsageID
  LEFT JOIN bfrdFixtureStatus s ON s.FixtureStatusID = d.FixtureStatusID
  WHERE ${OF_CHECK} ORDER BY d.Id`;

type ShownFixture = FixtureCheckLine & PrintRow;

const look = ({ VoucherNumber, VoucherType }: SavedDocument): PaperLook => ({
  header: 'FixtureCheckHeader',
  complete: async (_, tx) => ({
    FixtureCheckHeader: await tx.getData(HEADER, VoucherType, VoucherNumber),
    FixtureCheckDetail: await tx.getData(LINES, VoucherType, VoucherNumber),
  }),
  facts: (screen, header) => [[screen.text(texts.note), header.FixtureCheckNote as string | null]],
  parts: [
    {
      list: 'FixtureCheckDetail',
      line(screen, fixture: ShownFixture) {
        const { FixtureCheckActionID, FixtureCheckActualQty, FixtureCheckNote, ItemBatch, ItemIsExist } =
          fixture;
        const isGone = FixtureCheckActionID === FixtureAction.removed;
        const state = isGone ? texts.takenBack : ItemIsExist ? undefined : texts.missing;
        const found = [screen.lan(fixture, 'FixtureUsageDesc'), screen.lan(fixture, 'FixtureStatusDesc')];
        const about = state ? screen.text(state) : found.filter(Boolean).join(' · ');
        return {
          name: screen.lan(fixture, 'ItemName') || ItemBatch,
          end: num(Math.abs(FixtureCheckActualQty)),
          meta: [ItemBatch, about, FixtureCheckNote ?? ''].filter(Boolean),
        };
      },
    },
  ],
});

export default savedKind({
  lists: ['merch'],
  codes: ['FIXTURECHECK'],
  rows: `
    SELECT FixtureCheckType AS VoucherType, FixtureCheckNumber AS VoucherNumber, FixtureCheckSerial AS VoucherSerial,
      NULL AS VoucherBarcode, FixtureCheckDate AS VoucherDate, FixtureCheckStatusID AS StatusID, _IsUploaded, CustomerID AS PartyID,
      (SELECT count(*) FROM bfruFixtureCheckDetail d
        WHERE d.FixtureCheckType = h.FixtureCheckType AND d.FixtureCheckNumber = h.FixtureCheckNumber) AS ItemCount
    FROM bfruFixtureCheckHeader h`,
  party: 'customer',
  hasNoPaper: true,
  look,
  view: ({ core }, { VoucherNumber, VoucherType }): unknown =>
    core.addPanel('merch-viewfixturecheck', {
      FixtureCheckType: VoucherType,
      FixtureCheckNumber: VoucherNumber,
    }),
});
