/** How documents about the van's goods are told: each item once, with the states and batches that it consists of. */
import { grouped, sumOf } from '../../base/arrays.ts';
import { texts } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Item } from '../../data/tables/items.ts';
import type { PaperLook, PaperPart } from '../../documents/saved/paperLook.ts';
import { quantityAt, readVanPlaces } from '../../documents/vanPlaces.ts';
import type { PrintRow } from '../../printing/printData.ts';
import { valueOfGoods } from '../document/queries.ts';
import { stockOrders } from '../document/stockOrders.ts';

const names = texts({
  goods: ['Goods', 'البضاعة', 'Marchandises'],
  value: ['Value', 'القيمة', 'Valeur'],
});

/** Goods of an item at one place, as the paper lists them. */
export interface StockRow extends PrintRow, Item {
  ItemQtyInt: number;
  ItemCWQtyInt?: number;
  /** Of loads: the pieces of the whole line, which each of its rows repeats. */
  LoadItemCWQty?: number;
  ItemStatusID: number | null;
  ItemBatch?: string;
  /** Of the whole item. */
  VanQty?: number;
}

export interface StockLine extends StockRow {
  ItemQty: number;
  ItemCWQty: number;
  VanQty: number;
  places: readonly StockRow[];
}

interface More<Row extends StockRow> extends Pick<PaperLook, 'complete' | 'facts' | 'sums'> {
  /** How much of an item the van holds, or has held. */
  inVan?(places: readonly Row[]): number;
  /** What is to be said of a line besides. */
  about?(screen: ScreenController, line: StockLine & { places: readonly Row[] }): string;
  orders?: PaperPart['orders'];
}

/** `header` and `list` are those of the paper. */
export function stockLook<Row extends StockRow = StockRow>(
  header: string,
  list: string,
  {
    about,
    complete = withVan(header, list),
    facts,
    inVan = ([first]) => first?.VanQty ?? 0,
    orders = stockOrders,
    sums,
  }: More<Row> = {},
): PaperLook {
  const linesOf = (rows: readonly PrintRow[]) =>
    [...grouped(rows as readonly Row[], ({ ItemID }) => ItemID).values()].map((places) => ({
      ...places[0]!,
      ItemQty: sumOf(places, ({ ItemQtyInt }) => ItemQtyInt),
      ItemCWQty: places[0]!.LoadItemCWQty ?? sumOf(places, ({ ItemCWQtyInt = 0 }) => ItemCWQtyInt),
      VanQty: inVan(places),
      places,
    }));
  return {
    header,
    parts: [
      {
        list,
        lines: (_, rows) => linesOf(rows),
        line: (screen, line: StockLine & { places: readonly Row[] }) => ({
          name: screen.lan(line, 'ItemName'),
          end: screen.utils.unitCounts(line, line.ItemQty),
          meta: [
            line.ItemNumber,
            [...placesOf(screen, line), about?.(screen, line)].filter(Boolean).join(' · '),
          ],
        }),
        choice: (screen, row) => ({
          key: Number(row.ItemStatusID ?? 0),
          text: screen.lan(row, 'ItemStatusDesc'),
        }),
        orders,
      },
    ],
    async complete(app, tx, paper) {
      const whole = await complete(app, tx, paper);
      const lines = linesOf(whole[list]!);
      const quantity = app.utils.unitSumText(lines, ({ ItemQty }) => ItemQty);
      return { ...whole, [header]: [{ ...whole[header]![0], items: lines.length, quantity }] };
    },
    sums: (screen, header, paper) => [
      [screen.text(names.goods), howMany(screen, header)],
      ...(sums?.(screen, header, paper) ?? []),
      [
        screen.text(names.value),
        typeof header.StockValue === 'number' ? screen.utils.money(header.StockValue) : null,
      ],
    ],
    ...(facts && { facts }),
  };
}

const howMany = (screen: ScreenController, { items, quantity }: PrintRow): string =>
  [screen.text('itemCount', items), quantity].filter(Boolean).join(' · ');

/** What the goods count against the limit of the van, and how much of them it holds now. */
const withVan =
  (header: string, list: string): NonNullable<PaperLook['complete']> =>
  async (app, tx, paper) => {
    const rows = paper[list] as StockRow[];
    const van = await readVanPlaces(tx);
    const goods = rows.map(({ ItemID, ItemQtyInt: ItemQty }) => ({ ItemID, ItemQty }));
    const StockValue = await valueOfGoods(app, tx, goods);
    return {
      ...paper,
      [header]: [{ ...paper[header]![0], StockValue }],
      [list]: rows.map((row) => ({ ...row, VanQty: quantityAt(van.get(row.ItemID) ?? []) })),
    };
  };

/** Where goods are in several states or batches, each of them is told. */
function placesOf(screen: ScreenController, line: StockLine): string[] {
  const { tolka, utils } = screen;
  const noBatch = tolka.getSetting('ItemBatchStaticValue', '');
  const batchOf = ({ ItemBatch = '' }: StockRow) => (ItemBatch === noBatch ? '' : ItemBatch);
  if (!line.places.some((place) => batchOf(place) || place.ItemStatusID)) return [];
  return line.places.map((place) => {
    const batch = batchOf(place);
    const state = place.ItemStatusID || !batch ? screen.lan(place, 'ItemStatusDesc') : '';
    const quantity = line.places.length > 1 ? utils.unitText(line, place.ItemQtyInt) : '';
    return [quantity, state, batch].filter(Boolean).join(' ');
  });
}
