/** In some states goods only come back when a supervisor has seen how many, and what they are worth. */
import { messages } from '../../../../base/translations.ts';
import { trackingOf } from '../../../../documents/places.ts';
import type { Check } from '../../../../ui/asking/agree.ts';
import { unitTotalOf } from '../../items/unitTotals.ts';
import type { Line } from '../../lines.ts';
import type { Voucher } from '../../Voucher.ts';
import type { Draft } from '../saveVoucher.ts';

// Looks through the returned goods that are tracked by state and objects when at least one place
// is marked as needing an approval. `returnedStates` makes one entry for each place with goods,
// `figuresOf` turns the marked entries into the figures to be covered, and the whole list goes
// along as JSON.
messages({
  EditItemStatus: [
    'Goods in this state come back with an approval only',
    'لا تُسترجع البضاعة بهذه الحالة إلا بموافقة',
    'Dans cet état, les articles ne reviennent que sur autorisation',
  ],
});

const isApproved: Check<Draft> = ({ app, voucher }) => {
  const items = returnedStates(voucher);
  // Only the marked entries are covered by the approval. The details still show `items` in full,
  // so the supervisor also sees the states that need none.
  const approved = items.filter(({ ItemStatusMustUseAC }) => ItemStatusMustUseAC === 1);
  if (approved.length === 0) return undefined;
  const TotalQty = unitTotalOf(app, voucher, 'Return');
  const { ReturnItemTotalVal: TotalValue } = voucher.totals;
  return {
    message: 'EditItemStatus',
    approval: 'EditItemStatus',
    covers: Object.fromEntries(approved.flatMap(figuresOf)),
    document: 'return',
    details: { ReasonIsHidden: 1, ACCustomField9: JSON.stringify({ TotalQty, TotalValue, items }) },
  };
};
export default isApproved;

/** How much of an item comes back in a state, and what it is worth. */
const figuresOf = (goods: ReturnType<typeof returnedStates>[number]): [string, number][] => {
  // The quantity counts goods, bonus and promotion together: 5, 1 and 2 make 8. The value stands
  // under a key of its own.
  const { BonusQty, ItemNumber, ProQty, Qty, StatusLan1, Value } = goods;
  // Item and state together make the key, so one item that comes back in two states has separate
  // figures for each.
  const name = `${ItemNumber} ${StatusLan1}`;
  return [
    [`${name} quantity`, Qty + BonusQty + ProQty],
    [`${name} value`, Value],
  ];
};

const returnedStates = ({ filled, terms }: Voucher) =>
  filled
    .filter((line) => trackingOf(line) === 'Status')
    .flatMap((line) => {
      // A place gets its share of the line's value by quantity: of 100 for 4 pieces, a place with
      // 1 piece gets 25. When `ItemQty` is 0, as with bonus goods alone, the value is 0 instead of
      // a division by zero.
      const { ItemQty, ItemTotalVal, places } = line.Return;
      return places
        .filter(({ TotalQty }) => TotalQty > 0)
        .map((place) => ({
          ...describedLine(line),
          StatusLan1: place.ItemStatusDescLan1,
          StatusLan2: place.ItemStatusDescLan2,
          StatusLan3: place.ItemStatusDescLan3,
          StatusLan4: place.ItemStatusDescLan4,
          Qty: place.ItemQty,
          BonusQty: place.BonusQty,
          ProQty: place.ProQty,
          Value: ItemQty ? terms.toMoney((ItemTotalVal * place.ItemQty) / ItemQty) : 0,
          ItemStatusMustUseAC: place.ItemStatusMustUseAC ?? 0,
        }));
    });

/** What supervisors read of an item. */
export const describedLine = ({
  ItemNumber,
  ItemNameLan1,
  ItemNameLan2,
  ItemNameLan3,
  ItemNameLan4,
  NumberOfUnits,
  ItemPackSize12,
  ItemPackSize23,
  ItemPackSize34,
}: Line) => ({
  ...{ ItemNumber, ItemNameLan1, ItemNameLan2, ItemNameLan3, ItemNameLan4 },
  ...{ NumberOfUnits, ItemPackSize12, ItemPackSize23, ItemPackSize34 },
});
