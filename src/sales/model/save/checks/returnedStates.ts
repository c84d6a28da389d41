/** In some states goods only come back when a supervisor has seen how many, and what they are worth. */
import { messages } from '../../../../base/texts.ts';
import type { Check } from '../../asking.ts';
import { unitTotalOf } from '../../items/unitTotals.ts';
import type { Line } from '../../lines.ts';
import { trackingOf } from '../../places.ts';
import type { Voucher } from '../../Voucher.ts';
import type { Draft } from '../saveVoucher.ts';

messages({
  EditItemStatus: [
    'Goods in this state come back with an approval only',
    'لا تُسترجع البضاعة بهذه الحالة إلا بموافقة',
    'Dans cet état, les articles ne reviennent que sur autorisation',
  ],
});

/** What the supervisor has seen. When more comes back afterwards, she is asked again. */
const isApproved: Check<Draft> = ({ app, approvals, stamp, voucher }) => {
  const items = returnedStates(voucher);
  const { return: vou } = stamp.numbers;
  if (!vou || !items.some(({ ItemStatusMustUseAC }) => ItemStatusMustUseAC === 1)) return undefined;
  const TotalQty = unitTotalOf(app, voucher, 'Return');
  const { ReturnItemTotalVal: TotalValue } = voucher.totals;
  const asked = JSON.stringify({ TotalQty, TotalValue, items });
  if (voucher.header.agreedStates === asked) return undefined;
  return {
    message: 'EditItemStatus',
    fetch: async () => {
      const approval = await approvals.askAnew('EditItemStatus', {
        messageCode: 'EditItemStatus',
        ReasonIsHidden: 1,
        ACCustomField3: voucher.terms.CustomerID,
        ACCustomField5: vou.VouTypeID,
        ACCustomField6: vou.VouNumber,
        ACCustomField9: asked,
      });
      if (approval) voucher.change({ agreedStates: asked });
      return approval !== undefined;
    },
  };
};
export default isApproved;

const returnedStates = ({ filled, terms }: Voucher) =>
  filled
    .filter((line) => trackingOf(line) === 'Status')
    .flatMap((line) => {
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
