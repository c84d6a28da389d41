/** What a supervisor looks at as a whole before a voucher is saved. Her approval covers the figures that she has seen. */
import { namesFrom } from '../../../../base/names.ts';
import '../../entries/messages.ts';
import type { App } from '../../../../app.ts';
import { sumOf } from '../../../../base/arrays.ts';
import { messages } from '../../../../base/translations.ts';
import { exact } from '../../../../core/utils/numbers.ts';
import { trackingOf } from '../../../../documents/places.ts';
import type { Figures } from '../../../../ui/access-card/Approvals.ts';
import type { Check, Objection } from '../../../../ui/asking/agree.ts';
import { isAskedAtSave } from '../../entries/discountRules.ts';
import { unitTotalOf } from '../../entries/lineEntry.ts';
import type { Line } from '../../lines.ts';
import { isSaleRestricted } from '../../terms.ts';
import { startPrices } from '../../unitPrices.ts';
import type { Voucher } from '../../Voucher.ts';
import { dueOf, isPaidLater } from '../../voucherPayment.ts';
import type { Draft } from '../draft.ts';

// Builds the objections that call for a supervisor: returned goods in certain states, changed
// discounts, restricted sales and cash invoices to be paid later. Each check reads the voucher and
// gives undefined when there is nothing to approve, or else an objection with the kind of
// approval, the figures it covers and a JSON text of details. The figures are worked out anew on
// each call, so they follow changes to the voucher. The rules for paying later can also be asked
// with just the app and a voucher, without a whole draft.
messages({
  ALLOWDELCSHINV: [
    'This cash invoice is to be paid later',
    'سيتم دفع هذه الفاتورة النقدية لاحقًا',
    'Cette facture au comptant sera payée plus tard',
  ],
  EditItemStatus: [
    'Goods in this state come back with an approval only',
    'لا تُسترجع البضاعة بهذه الحالة إلا بموافقة',
    'Dans cet état, les articles ne reviennent que sur autorisation',
  ],
  CustomerRestrictionSales: [
    'Sales to this customer need an approval',
    'البيع لهذا العميل يحتاج إلى موافقة',
    'Vendre à ce client demande une autorisation',
  ],
});

/** In some states goods only come back when a supervisor has seen how many, and what they are worth. */
export const areStatesApproved: Check<Pick<Draft, 'app' | 'voucher'>> = ({ app, voucher }) => {
  const items = returnedStates(voucher);
  // A place without a mark was given 0 by `returnedStates`, so it never asks for an approval. One
  // marked place is enough for the objection, and its details then list the unmarked ones too.
  const approved = items.filter(({ ItemStatusMustUseAC }) => ItemStatusMustUseAC === 1);
  if (approved.length === 0) return undefined;
  // These totals are for all returned goods of the voucher, not just for those that need the
  // approval.
  const TotalQty = unitTotalOf(app, voucher, 'Return');
  const { ReturnItemTotalVal: TotalValue } = voucher.totals;
  return {
    message: 'EditItemStatus',
    approval: 'EditItemStatus',
    covers: Object.fromEntries(approved.flatMap(stateFigures)),
    document: 'return',
    details: { reasons: 'never', ACCustomField9: JSON.stringify({ TotalQty, TotalValue, items }) },
  };
};

/** How much of an item comes back in a state, and what it is worth. */
const stateFigures = (goods: ReturnType<typeof returnedStates>[number]): [string, number][] => {
  const { BonusQty, ItemNumber, ProQty, Qty, StatusLan1, Value } = goods;
  // The state is part of the key because the same item may come back in several states, each with
  // its own quantity and value.
  const name = `${ItemNumber} ${StatusLan1}`;
  return [
    [`${name} quantity`, Qty + BonusQty + ProQty],
    [`${name} value`, Value],
  ];
};

/**
 * Only lines tracked by state are taken, and of those only places that hold something. A line
 * spread over three filled places gives three entries that repeat the item's description.
 */
const returnedStates = ({ filled, terms }: Voucher) =>
  filled
    .filter((line) => trackingOf(line) === 'Status')
    .flatMap((line) => {
      // The line's value is divided among its places by `ItemQty`, without bonus goods: of 90 for
      // 3 pieces, a place with 2 gets 60. Each share is rounded on its own, so the shares may
      // differ from the line's value by a small amount. Without `ItemQty` the value is 0, which
      // avoids dividing by zero.
      const { ItemQty, ItemTotalVal, places } = line.Return;
      return places
        .filter(({ TotalQty }) => TotalQty > 0)
        .map((place) => ({
          ...describedLine(line),
          ...namesFrom(place, 'ItemStatusDesc', 'Status'),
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
  ItemNumber,
  ItemNameLan1,
  ItemNameLan2,
  ItemNameLan3,
  ItemNameLan4,
  NumberOfUnits,
  ItemPackSize12,
  ItemPackSize23,
  ItemPackSize34,
});

/** With this company rule a salesman discounts as he likes, and a supervisor sees all of it at once before the invoice counts. */
export const areDiscountsApproved: Check<Draft> = ({ app, voucher }) => {
  // Applies to invoices only, and only where the app's rules leave the question until saving.
  if (!voucher.kind.isInvoice || !isAskedAtSave(app)) return undefined;
  const ItemInfo = voucher.filled
    .filter(({ Invoice }) => Invoice.TotalQty > 0)
    .map((line) => discountOf(voucher, line));
  // The approval covers the changed lines alone, while `ItemInfo` in the details keeps every line
  // that has a quantity. If no discount differs from the list, nobody is asked.
  const updated = ItemInfo.filter(({ IsUpdated }) => IsUpdated);
  if (updated.length === 0) return undefined;
  return {
    message: 'CHNGITMDISCOUNT',
    approval: 'CHNGITMDISCOUNT',
    covers: Object.fromEntries(updated.map(changeOf)),
    document: 'invoice',
    details: {
      ACCustomField4: app.core.getIntSetting('HHUserID', 0),
      ACCustomField9: JSON.stringify({
        isConfirmInvoiceClassDisc: true,
        ItemInfo,
        HeaderInfo: {
          HeaderTotalQty: unitTotalOf(app, voucher, 'Invoice'),
          ...discountSums(voucher, ItemInfo),
        },
      }),
    },
  };
};

type LineDiscount = ReturnType<typeof discountOf>;

/** So much more or less than the price list gives. */
function changeOf({ ItemNumber, OriginalDiscount, RequestedDiscount }: LineDiscount): [string, number] {
  // With 5 listed and 8 requested, the entry is the item number with "true" and 3. With 8 listed
  // and 5 requested, it is "false" and 3.
  const more = exact(RequestedDiscount - OriginalDiscount);
  // The direction stands in the key and the size is always positive, so a raised and a lowered
  // discount of the same size remain different figures.
  return [`${ItemNumber} ${more > 0}`, Math.abs(more)];
}

function discountOf({ terms }: Voucher, line: Line) {
  // `values` keeps the remaining fields of the invoice part, among them the plain `ItemQty`. The
  // prices below rely on that one even where the quantity shown is the CW quantity.
  const { BonusQty, ItemBonusCWQty, ItemCWQty, ItemProCWQty, ProQty, ...values } = line.Invoice;
  const ItemQty = line.IsCWItem ? ItemCWQty : values.ItemQty;
  const Bonus = line.IsCWItem ? ItemBonusCWQty + ItemProCWQty : BonusQty + ProQty;
  // An item without a listed discount counts as 0, so whatever discount it bears is taken as a
  // change.
  const listed = startPrices(line, 'Invoice', terms).ItemDiscountPer ?? 0;
  // The listed rate is a fraction of the value before discount: 0.1 of 200 gives 20. A requested
  // 25 then sets `IsUpdated`, since the two amounts are compared exactly. That is why this one is
  // rounded to money first. `OriginalPrice` is the value per piece, 200 for 4 being 50, and falls
  // back on `ItemPriceUnit1` when there is no quantity to divide by.
  const OriginalDiscount = terms.toMoney(listed * values.ItemQtyPriceVal);
  const RequestedDiscount = values.ItemDiscountVal;
  return {
    ItemNameLan1: line.ItemNameLan1,
    ItemNumber: line.ItemNumber,
    ItemQty,
    Bonus,
    ItemAndBonusQty: ItemQty + Bonus,
    OriginalPrice: values.ItemQty ? exact(values.ItemQtyPriceVal / values.ItemQty) : values.ItemPriceUnit1,
    OriginalDiscount,
    RequestedDiscount,
    NewValue: values.ItemTotalVal,
    IsUpdated: OriginalDiscount !== RequestedDiscount,
  };
}

/**
 * The original discount has no total on the voucher and is added up from the lines, so `lines` has
 * to be the full list and not just the changed ones. The other two sums come from the voucher's
 * totals.
 */
const discountSums = ({ terms, totals }: Voucher, lines: readonly LineDiscount[]) => ({
  HeaderOriginalDiscountValue: terms.toMoney(sumOf(lines, ({ OriginalDiscount }) => OriginalDiscount)),
  HeaderRequestedDiscountValue: totals.InvoiceItemDiscountVal,
  HeaderTotalNewVal: totals.InvoiceItemTotalVal,
});

/** Some customers may only buy in a certain way when a supervisor has seen what. */
export const isSaleApproved: Check<Draft> = ({ app, voucher }) =>
  voucher.kind.isInvoice &&
  voucher.totals.InvoiceTotalQty > 0 &&
  isSaleRestricted(voucher.terms.restrictions, voucher.header.invoiceType)
    ? {
        message: 'CustomerRestrictionSales',
        approval: 'ALLOWSALES',
        covers: saleFigures(voucher),
        document: 'invoice',
        details: {
          reasons: 'ifWanted',
          ACCustomField9: JSON.stringify(describeSale(app, voucher)),
        },
      }
    : undefined;

/** What is sold, and for how much. Whoever may buy for cash may not owe it. */
const saleFigures = ({ filled, header, totals }: Voucher): Figures => ({
  [header.invoiceType]: totals.InvoiceItemTotalVal,
  ...Object.fromEntries(filled.map(({ Invoice, ItemNumber }) => [ItemNumber, Invoice.TotalQty])),
});

/** The values of `AllowPaymentDelayForCashInvoices`. */
const Delay = { refused: 1, allowed: 2, approved: 3 };
/**
 * The setting is read for the customer of this voucher, with `refused` as the fallback.
 */
const delayOf = ({ tolka }: App, { terms }: Voucher): number =>
  tolka.getCustomerSetting('AllowPaymentDelayForCashInvoices', terms.CustomerID, Delay.refused);

/** Whether this customer may pay a cash invoice later at all. */
export const mayPayLater = (app: App, voucher: Voucher): boolean =>
  [Delay.allowed, Delay.approved].includes(delayOf(app, voucher));

export function delayObjection({ app, voucher }: Pick<Draft, 'app' | 'voucher'>): Objection | undefined {
  // Undefined means only that no approval is needed. It is the answer for `refused` as well as for
  // `allowed`, so whether he may pay later at all has to be asked of `mayPayLater`.
  if (delayOf(app, voucher) !== Delay.approved) return undefined;
  // The approval covers the amount due at this moment. `isDelayApproved` comes through here again
  // at saving, so an amount that has changed since then is put forward with its new figure.
  const HeaderNetValue = dueOf(voucher);
  return {
    message: 'ALLOWDELCSHINV',
    approval: 'ALLOWDELCSHINV',
    covers: { HeaderNetValue },
    details: { reasons: 'ifWanted', ACCustomField9: JSON.stringify({ HeaderNetValue }) },
  };
}

/** More may have been sold since he was allowed to pay later. */
export const isDelayApproved: Check<Draft> = (draft) =>
  isPaidLater(draft.voucher) ? delayObjection(draft) : undefined;

/**
 * Describes the sale for the supervisor, while `saleFigures` gives what the approval covers. Lines
 * without a quantity are left out here but stand there with their `TotalQty`.
 */
function describeSale(app: App, voucher: Voucher) {
  const { filled, totals } = voucher;
  // The same total is sent as the net value and as the total value of the header.
  const { InvoiceItemTotalVal: value } = totals;
  const HeaderTotalQty = unitTotalOf(app, voucher, 'Invoice');
  return {
    isConfirmInvoiceAC: true,
    ItemInfo: filled
      .filter(({ Invoice }) => Invoice.TotalQty > 0)
      .map(({ IsCWItem, ItemNameLan1, ItemNumber, Invoice }) => ({
        ItemNameLan1,
        ItemNumber,
        NetValue: Invoice.ItemTotalVal,
        Qty: IsCWItem ? Invoice.ItemCWQty : Invoice.ItemQty,
        Bonus: IsCWItem ? Invoice.ItemBonusTotalCWQty : Invoice.BonusQty + Invoice.ProQty,
      })),
    HeaderInfo: { HeaderNetValue: value, HeaderTotalVal: value, HeaderTotalQty },
  };
}
