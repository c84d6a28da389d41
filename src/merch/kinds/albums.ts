/** Albums of pictures. Those of a day share one number: each is known by that and its place among them. */
import { texts } from '../../base/translations.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { PaperLook } from '../../documents/saved/paperLook.ts';
import { type SavedDocument, savedKind } from '../../documents/saved/savedKind.ts';
import { num } from '../../kit/number.ts';
import type { PrintData, PrintRow } from '../../printing/printData.ts';

const words = texts({
  pictures: ['{0|picture|pictures}', '{0|صورة|صورتان|صور|صورة|صورة}', '{0|photo|photos}'],
  place: ['Place', 'المكان', 'Lieu'],
  address: ['Address', 'العنوان', 'Adresse'],
});

/** As `numberOfAlbum` makes it. */
const NUMBER = "SideImageNumber || '-' || SideImageGroupID";
const HEADER = sql<PrintRow, [type: number, number: string]>`
  SELECT * FROM bfruSideImageHeader WHERE SideImageTypeID = ? AND ${NUMBER} = ?`;
const PICTURES = sql<PrintRow, [type: number, number: string]>`
  SELECT * FROM bfruSideImageDetail WHERE SideImageTypeID = ? AND ${NUMBER} = ? ORDER BY PictureTakeTime, Id`;

const readAlbum = async (
  tx: Transaction,
  { VoucherNumber, VoucherType }: SavedDocument,
): Promise<PrintData> => ({
  SideImageHeader: await tx.getData(HEADER, VoucherType, VoucherNumber),
  SideImageDetail: await tx.getData(PICTURES, VoucherType, VoucherNumber),
});

const look = (document: SavedDocument): PaperLook => ({
  header: 'SideImageHeader',
  complete: (_, tx) => readAlbum(tx, document),
  facts: (screen, header) => [
    [screen.text(words.place), header.SideImageLocationNote as string | null],
    [screen.text(words.address), header._SideImageLocationAddress as string | null],
  ],
  parts: [
    {
      list: 'SideImageDetail',
      line: (screen, row) => ({
        name: screen.utils.toLocalizationString(String(row.PictureTakeTime), true),
        end: row.PictureRate ? num(Number(row.PictureRate), '★') : undefined,
        meta: row.PictureNotes ? [String(row.PictureNotes)] : [],
        pictures: [String(row.PictureID)],
      }),
    },
  ],
});

export default savedKind({
  lists: ['merch'],
  codes: ['MERCHIMAGE'],
  rows: `
    SELECT SideImageTypeID AS VoucherType, ${NUMBER} AS VoucherNumber, SideImageSerial AS VoucherSerial, NULL AS VoucherBarcode,
      SideImageDate AS VoucherDate, 'A' AS StatusID, _IsUploaded, CustomerID AS PartyID,
      (SELECT count(*) FROM bfruSideImageDetail d WHERE d.SideImageTypeID = h.SideImageTypeID
        AND d.SideImageNumber = h.SideImageNumber AND d.SideImageGroupID = h.SideImageGroupID) AS ItemCount
    FROM bfruSideImageHeader h`,
  party: 'customer',
  counted: words.pictures,
  hasNoPaper: true,
  look,
  view: ({ core }, { VoucherNumber }): unknown => core.addPanel('merch-sideimage', { album: VoucherNumber }),
});
