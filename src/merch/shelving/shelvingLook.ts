/** How it is told where a shop has the company's goods. */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { sql } from '../../data/sql.ts';
import type { Item } from '../../data/tables/items.ts';
import { byName, byNumber, bySale } from '../../documents/ItemList.ts';
import type { PaperLook } from '../../documents/saved/paperLook.ts';
import type { SavedDocument } from '../../documents/saved/savedKind.ts';
import { num } from '../../kit/number.ts';
import type { PrintRow } from '../../printing/printData.ts';
import { readable } from '../../ui/pad/pad.ts';
import type { FoundOnShelf, Standing } from './ShelfCheck.ts';
import { readShelfTypes, readShelving, type ShelfType } from './savedShelving.ts';
import texts from './texts.ts';

/** Nothing where it was seen and not read. */
export const readingText = ({ utils }: ScreenController, { ShelfReading }: Standing): string =>
  ShelfReading === null ? '' : readable(String(ShelfReading), utils.separators);

const HEADER = sql<PrintRow, [type: number, number: string]>`
  SELECT ShelvingNote FROM bfruShelvingHeader WHERE ShelvingType = ? AND ShelvingNumber = ?`;

type ShownItem = Item & FoundOnShelf & { place: ShelfType | undefined } & PrintRow;

export const shelvingLook = ({ VoucherNumber, VoucherType }: SavedDocument): PaperLook => {
  const placeOf = (screen: ScreenController, { place }: ShownItem): string =>
    place ? screen.lan(place, 'ShelfTypeDesc') : screen.text(texts.otherPlace);
  return {
    header: 'ShelvingHeader',
    parts: [
      {
        list: 'ShelvingDetail',
        line: (screen, item: ShownItem) => ({
          name: screen.lan(item, 'ItemName'),
          end: item.ShelfReading === null ? '' : num(readingText(screen, item)),
          meta: [item.ItemNumber, placeOf(screen, item)],
        }),
        choice: (screen, item) => ({
          key: Number(item.ShelfTypeID),
          text: placeOf(screen, item as ShownItem),
        }),
        orders: [bySale, byName, byNumber],
      },
    ],
    async complete(_, tx) {
      const types = await readShelfTypes(tx);
      const items = await readShelving(tx, VoucherType, VoucherNumber);
      return {
        ShelvingHeader: await tx.getData(HEADER, VoucherType, VoucherNumber),
        ShelvingDetail: items.map((item) => ({
          ...item,
          place: types.find(({ ShelfTypeID }) => ShelfTypeID === item.ShelfTypeID),
        })),
      };
    },
    facts: (screen, { ShelvingNote }) => [[screen.text(texts.note), ShelvingNote as string | null]],
  };
};
