/** What the van holds now, in its states and batches: `app.printing.print(VAN_STOCK)`. */
import { sumOf } from '../../base/arrays.ts';
import { type Statement, sql } from '../../data/sql.ts';
import type { Owner } from '../../data/tables/owner.ts';
import { goodsLine, type PrintedGoods, people, vanOf } from '../goods.ts';
import { inAll, named } from '../headers.ts';
import { totalUnitText } from '../lines.ts';
import { printedDocument } from '../printedDocument.ts';

/** Each place where goods lie, with as much as there is. Services lie nowhere. */
const heldIn = (
  table: string,
  columns: string,
  joined = '',
): Statement<PrintedGoods, [classId: number]> => sql`
  SELECT i.*, q.OwnerItemQty AS ItemQtyInt, q.ItemBatch, q.ItemStatusID, ${named('s.ItemStatusDesc', 'ItemStatus')},
    max(coalesce(p.PListSellPrice1, 0), 0) AS ItemPrice, ${columns}
  FROM ${table} q
  JOIN bfrdItem i ON i.ItemID = q.ItemID AND i.ItemIsService = 0
  LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = q.ItemStatusID
  LEFT JOIN bfrdPriceList p ON p.ItemID = q.ItemID AND p.ClassID = ?
  ${joined}
  WHERE q.OwnerItemQty > 0 ORDER BY i.SalesSequence, i.ItemID, s.ItemStatusSequence, q.Id`;

/**
 * One row for each stored quantity above zero. An item without a price in the class asked for
 * stays in the list at price 0, and a negative price counts as 0 too.
 */
const GOODS = heldIn('bfrdOwnerItemQty', 'q.ItemBatchTo');
/** Several batches may have the same number. */
const BATCHES = heldIn(
  'bfrdOwnerItemBatchQty',
  'q.BatchID, b.ExpiryDate, b.ProductionDate',
  'LEFT JOIN bfrdItemBatch b ON b.ItemID = q.ItemID AND b.BatchID = q.BatchID',
);

/**
 * The paper can be filled in two ways: `read` queries the local tables, while `held` builds the
 * same three lists from rows handed to it. A layout finds the same list names either way, so a
 * list added to one belongs in the other.
 */
export default printedDocument({
  codes: ['VANSTOCK'],
  layout: 13,
  needs: ['VanStockHeader', 'VanStockDetail'],
  async read({ app, tx }) {
    const { core, tolka } = app;
    // Both statements take this one class, so goods and batches are priced alike.
    const classId = tolka.getSetting('VanStockValClass', 0);
    // None of these needs another's result, so they are started together. The names on the left
    // must keep the order of the calls, and if one call fails the whole read fails.
    const [salesman, van, goods, batches, { CurrentVanValue }] = await Promise.all([
      people(app, tx, 'OwnerName'),
      vanOf(app, tx),
      tx.getData(GOODS, classId),
      tx.getData(BATCHES, classId),
      tolka.getCurrentVanSize(tx),
    ]);
    // Quantities are summed over the goods alone, so the batch rows add nothing to them. The value
    // comes from `getCurrentVanSize`, not from the prices on the lines.
    return {
      VanStockHeader: [
        {
          ...salesman,
          ...van,
          PrintDate: core.getDate(),
          TotalQty: sumOf(goods, ({ ItemQtyInt }) => ItemQtyInt),
          TotalQtyStr: totalUnitText(app, goods, 'ItemQtyInt'),
          VanStockValue: CurrentVanValue,
        },
      ],
      VanStockDetail: goods.map((line) => goodsLine(app, line)),
      VanStockBatchDetail: batches.map((line) => goodsLine(app, line)),
    };
  },
  /** The van of a salesman, for his supervisor. She may have none herself. */
  held: {
    operation: 'GetSupervisorTeamVanStockDetails',
    standard: ['dbVersion', 'companyId', 'ownerId'],
    // `data` has a row for an item and `data1` its quantities by state. The defaults replace
    // undefined but not null; with both empty the header is still made, with a value summed from
    // nothing.
    async read({ app, salesman, tx }, { data = [], data1 = [] }) {
      const { core, tolka, utils } = app;
      const owner = salesman as Owner;
      const supervisor = await tolka.getOwner(tx);
      // If an `ItemID` comes twice, the later row wins. The lookup is strict: 7 does not find "7".
      const items = new Map(data.map((item) => [item.ItemID, item]));
      // A state is dropped if its item is unknown or its quantity is not above zero, which
      // includes one that is no number. Where both rows have a field, the state's wins. `Number`
      // turns "3" into 3, so that later sums add instead of joining text.
      const goods = data1.flatMap((state) => {
        const item = items.get(state.ItemID);
        return item && Number(state.OwnerItemQty) > 0
          ? [
              {
                ...item,
                ...state,
                ...inAll('ItemStatus', (n) => state[`ItemStatusDescLan${n}`]),
                ItemStatus: state.ItemStatusDescLan1,
                ItemQtyInt: Number(state.OwnerItemQty),
              } as unknown as PrintedGoods,
            ]
          : [];
      });
      const lines = goods.map((line) => goodsLine(app, line));
      // The value is summed over `data`, so an item counts even when none of its states is
      // printed.
      return {
        VanStockHeader: [
          {
            OwnerName: owner.OwnerDescLan1,
            ...inAll('OwnerName', (n) => owner[`OwnerDescLan${n}`]),
            SupervisorName: supervisor?.OwnerDescLan1,
            ...inAll('SupervisorName', (n) => supervisor?.[`OwnerDescLan${n}`]),
            ...(await vanOf(app, tx)),
            PrintDate: core.getDate(),
            TotalQty: sumOf(goods, ({ ItemQtyInt }) => ItemQtyInt),
            TotalQtyStr: totalUnitText(app, goods, 'ItemQtyInt'),
            VanStockValue: utils.toMoney(sumOf(data, ({ TotalStockVal }) => Number(TotalStockVal))),
          },
        ],
        VanStockDetail: lines,
        VanStockBatchDetail: lines,
      };
    },
  },
  log: { saved: 'vanStock' },
});
