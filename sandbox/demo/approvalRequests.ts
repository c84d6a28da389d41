/** What the others have asked their supervisor this morning, with the lists and figures that their devices send along. */
import { addItemUnitQty, type UnitTotals, unitTotalsText } from '../../src/core/utils/units.ts';
import { inLan } from '../data.ts';
import { type OperationCode, reasonsOf } from './approvals.ts';
import { items } from './catalogue.ts';
import { buysOnCredit, customerOnRoute, everyCustomer } from './customers.ts';
import { daysFrom } from './days.ts';
import { nameOf, type Person, staff } from './owners.ts';

/**
 * Only `by`, `operation` and `minutesAgo` are required, because some operations concern no
 * customer, such as NEGLECTSETTELE, and some bring no figures, such as BRKGPS. A request without
 * `status` is still open.
 */
export interface DemoRequest {
  /** One of her team. */
  by: Person;
  operation: OperationCode;
  minutesAgo: number;
  /**
   * Left out where the request is about the van, the cash or a whole document. Requests about
   * credit, debts or a blocked customer take theirs from `onCredit`, the others from a place on
   * the route of the day.
   */
  customer?: number;
  /** His reason, and the amount. */
  fields?: { 7?: string; 8?: string };
  /**
   * Its shape depends on `operation`, down to the name of its list, which is `items`, `Items`,
   * `ItemInfo` or `itemNotMetValidationData`. The type is a plain object, so a misspelled field
   * passes the type check unnoticed.
   */
  details?: object;
  /** It has been decided already. */
  status?: 'A' | 'R';
}

const { carla, maya, omar, walid, youssef } = staff;

/**
 * Having two packs or more gives every line a quantity that splits into several units. `item` and
 * `priceOf` take each seventh of these, and the highest index used below is 9, so at least 64
 * goods have to pass this filter.
 */
const goods = items.filter(({ free, grams, packs }) => !free && !grams && packs.length > 1);
/**
 * The requests use places 1, 4 and 6, so at least seven customers have to buy on credit. With
 * fewer, the `!` behind those places would let an undefined customer through.
 */
const onCredit = everyCustomer.filter(buysOnCredit);

/** An item as lines name it, with its units. */
function item(index: number) {
  // The step of 7 spreads a few small indexes over the catalogue: index 4 is `goods[28]`.
  // `priceOf` has to use the same step, or a line would name one item and carry the price of
  // another. An index past the end throws here.
  const { ItemID, names, packs, units } = goods[index * 7]!;
  // An item with two packs gets null for the third, as the defaults stand in for what is missing.
  // A fourth pack would be dropped.
  const [ItemPackSize12 = null, ItemPackSize23 = null, ItemPackSize34 = null] = packs;
  return {
    ...inLan('ItemName', names),
    ItemNumber: String(ItemID),
    NumberOfUnits: units.length,
    ItemPackSize12,
    ItemPackSize23,
    ItemPackSize34,
  };
}
const priceOf = (index: number): number => goods[index * 7]!.price;
/**
 * Rounded to two decimals for each line, so that the lines show the very amounts that `sum` adds
 * up.
 */
const worth = (index: number, quantity: number): number => Math.round(priceOf(index) * quantity * 100) / 100;
/**
 * Rounds once more, since adding decimals leaves traces: 0.1 + 0.2 gives 0.30000000000000004,
 * which becomes 0.3. An empty list gives 0.
 */
const sum = (values: readonly number[]): number => Math.round(values.reduce((a, b) => a + b, 0) * 100) / 100;

/** As the devices of salesmen count goods of all kinds. */
function unitTotal(lines: readonly (readonly [index: number, quantity: number, status?: object])[]): string {
  // One place for each of up to four units. `addItemUnitQty` adds to this array itself, so it has
  // to be a new one for each call.
  const totals: UnitTotals = [0, 0, 0, 0];
  // The last argument names the property that holds the quantity, so it has to match the one added
  // to the item here. A status in third place is passed over, which lets `returned` be given as it
  // is.
  for (const [index, quantity] of lines) addItemUnitQty({ ...item(index), quantity }, totals, 'quantity');
  return unitTotalsText(totals, '/');
}

/**
 * These are spread into a line as StatusLan1 to StatusLan3. The exchange of goods names its
 * columns ItemStatusDesc instead and therefore writes its texts out.
 */
const good = inLan('Status', ['Good', 'سليم', 'Bon']);
const damaged = inLan('Status', ['Damaged', 'تالف', 'Abîmé']);
const expired = inLan('Status', ['Expired', 'منتهي الصلاحية', 'Périmé']);

/**
 * The list runs from the newest request to the oldest, from 2 to 110 minutes ago, and the three at
 * its end are decided already. Dates and the customers on the route follow from `now`, so the same
 * moment gives the same requests.
 */
export function demoRequests(now: Date): DemoRequest[] {
  const days = daysFrom(now);
  const shop = (place: number) => customerOnRoute(days, place);
  // Pairs of an index for `item` and a quantity, shared by most requests about selling; a change
  // here shows in all of them. `as const` keeps them as pairs, which the destructuring below
  // relies on.
  const sold = [
    [1, 48],
    [4, 72],
    [6, 24],
    [9, 144],
  ] as const;
  // The third value holds the status columns that are spread into the line.
  const returned = [
    [2, 18, damaged],
    [5, 36, expired],
    [8, 6, damaged],
  ] as const;
  // The two figures after the index are read in two ways: as quantity and minimum load when
  // unloading, and as MinQty and MinOrderQty in EXCMINQTYORDQTY.
  const kept = [
    [0, 96, 120],
    [3, 48, 40],
  ] as const;
  // Adds the rounded lines rather than rounding one big product, so the total agrees with the
  // values shown above it.
  const soldValue = sum(sold.map(([index, quantity]) => worth(index, quantity)));
  const returnedValue = sum(returned.map(([index, quantity]) => worth(index, quantity)));
  // TotalQty is written by hand as 96 + 48 = 144 and has to be changed together with `kept`. The
  // first item stays below its minimum load, 96 of 120, while the second is above it, 48 against
  // 40. Two requests share this one object.
  const unloading = {
    TotalQty: 144,
    TotalValue: sum(kept.map(([index, quantity]) => worth(index, quantity))),
    items: kept.map(([index, Qty, MinLoadQty]) => ({
      ...item(index),
      ...good,
      Qty,
      MinLoadQty,
      TotalItemQty: Qty,
      VanQty: Qty + 24,
    })),
  };
  // NoOfItem counts the lines, here 4, and not the 288 pieces in them. The emptied invoice and the
  // emptied return share this object.
  const emptied = {
    NoOfItem: sold.length,
    TotalValue: soldValue,
    Items: sold.map(([index, ItemQty]) => ({ ...item(index), ItemQty, ItemVal: worth(index, ItemQty) })),
  };

  // Several figures depend on each other. The price asked for is 85 % of the old one and the limit
  // 90 %, so a price of 2.00 gives 1.70 against 1.80. The cash on hand and the voucher make 4620 +
  // 980.5 = 5600.5, which is 600.5 over the limit of 5000 and 1.1201 times it. The bonus of 12 on
  // the first item is added to the total quantity of the discount request as a line of its own.
  return [
    {
      by: omar,
      operation: 'EXDCUSTCREDIT',
      minutesAgo: 2,
      customer: onCredit[1]!,
      fields: { 8: '1850' },
      details: {
        items: sold.map(([index, ItemQty]) => ({ ...item(index), ItemQty, Value: worth(index, ItemQty) })),
      },
    },
    {
      by: youssef,
      operation: 'CHNGITMPRICE',
      minutesAgo: 4,
      customer: shop(6),
      fields: { 7: reasonsOf('CHNGITMPRICE')[0]! },
      details: {
        ...item(4),
        OldPriceUnit1: priceOf(4),
        NewPriceUnit1: Math.round(priceOf(4) * 85) / 100,
        MinPrice: Math.round(priceOf(4) * 90) / 100,
        Qty: '3/0/0',
      },
    },
    {
      by: omar,
      operation: 'CHNGITMDISCOUNT',
      minutesAgo: 7,
      customer: shop(2),
      details: {
        isConfirmInvoiceClassDisc: true,
        ItemInfo: sold.map(([index, ItemQty], place) => ({
          ItemNameLan1: item(index).ItemNameLan1,
          ItemNumber: item(index).ItemNumber,
          ItemQty,
          Bonus: place === 0 ? 12 : 0,
          ItemAndBonusQty: ItemQty + (place === 0 ? 12 : 0),
          OriginalPrice: priceOf(index),
          OriginalDiscount: 0,
          RequestedDiscount: place < 2 ? Math.round(worth(index, ItemQty) * 8) / 100 : 0,
          NewValue: worth(index, ItemQty),
          IsUpdated: place < 2,
        })),
        HeaderInfo: {
          HeaderTotalQty: unitTotal([...sold, [sold[0][0], 12]]),
          HeaderOriginalDiscountValue: 0,
          HeaderRequestedDiscountValue: sum(sold.slice(0, 2).map(([index, qty]) => worth(index, qty) * 0.08)),
          HeaderTotalNewVal: soldValue,
        },
      },
    },
    {
      by: youssef,
      operation: 'NEGLECTSETTELE',
      minutesAgo: 11,
      details: {
        SalesmanMaxFieldCashVal: 5000,
        SalesmanCashOnHand: 4620,
        VoucherValue: 980.5,
        ExtraValue: 600.5,
        NewBalance: 5600.5,
        NewExtraPercentage: 1.1201,
        ...inLan('VouTypeName', ['Receipt', 'سند قبض', 'Reçu']),
      },
    },
    {
      by: omar,
      operation: 'LISTCUSTOVERDUE',
      minutesAgo: 16,
      customer: onCredit[4]!,
      details: {
        totalOverDueRecord: 3,
        OverDueInvoicesRecords: [40, 26, 12].map((age, index) => ({
          InvoiceNumber: `INV0${4100 + index}`,
          InvoiceDueDate: days.at(-age),
          InvoiceTotalVal: 640.25 + 215 * index,
          InvoicePaidVal: index === 0 ? 200 : 0,
        })),
      },
    },
    {
      by: youssef,
      operation: 'ALLOWSALES',
      minutesAgo: 21,
      customer: onCredit[6]!,
      details: {
        isConfirmInvoiceAC: true,
        ItemInfo: sold.map(([index, Qty]) => ({
          ItemNameLan1: item(index).ItemNameLan1,
          ItemNumber: item(index).ItemNumber,
          NetValue: worth(index, Qty),
          Qty,
          Bonus: 0,
        })),
        HeaderInfo: { HeaderNetValue: soldValue, HeaderTotalQty: unitTotal(sold), HeaderTotalVal: soldValue },
      },
    },
    {
      by: omar,
      operation: 'EditItemStatus',
      minutesAgo: 28,
      customer: shop(1),
      details: {
        TotalQty: unitTotal(returned),
        TotalValue: returnedValue,
        items: returned.map(([index, Qty, status]) => ({
          ...item(index),
          ...status,
          Qty,
          BonusQty: 0,
          ProQty: 0,
          Value: worth(index, Qty),
          ItemStatusMustUseAC: 1,
        })),
      },
    },
    {
      by: omar,
      operation: 'EDITORDDELV',
      minutesAgo: 33,
      customer: shop(11),
      details: {
        items: sold.map(([index, OrderItemQty], place) => ({
          ...item(index),
          OrderItemQty,
          InvoiceItemQty: place === 1 ? OrderItemQty / 2 : OrderItemQty,
        })),
      },
    },
    {
      by: youssef,
      operation: 'ALLWITEMXCHANGE',
      minutesAgo: 40,
      details: {
        ...inLan('receiverDesc', nameOf(omar)),
        items: sold.slice(0, 2).map(([index, ItemQty]) => ({
          ...item(index),
          ItemQty,
          ...inLan('ItemStatusDesc', ['Good', 'سليم', 'Bon']),
        })),
      },
    },
    { by: walid, operation: 'ALLOWUNLOADING', minutesAgo: 47, details: unloading },
    { by: walid, operation: 'UNLOADEXMINLQTY', minutesAgo: 52, details: unloading },
    {
      by: walid,
      operation: 'EXCMINQTYORDQTY',
      minutesAgo: 58,
      details: {
        itemNotMetValidationData: kept.map(([index, MinQty, MinOrderQty]) => ({
          ...item(index),
          ItemQty: 12,
          VanQty: 24,
          MinQty,
          MinOrderQty,
        })),
      },
    },
    { by: carla, operation: 'ALLWVOIDINVITMS', minutesAgo: 63, details: emptied },
    { by: carla, operation: 'ALLWVOIDRTNITMS', minutesAgo: 71, details: emptied },
    { by: maya, operation: 'BRKVISITSEQ', minutesAgo: 85, customer: shop(8), status: 'A' },
    {
      by: omar,
      operation: 'BRKGPS',
      minutesAgo: 96,
      customer: shop(4),
      status: 'A',
      fields: { 7: reasonsOf('BRKGPS')[0]! },
    },
    { by: youssef, operation: 'EXDMAXVISITS', minutesAgo: 110, customer: shop(14), status: 'R' },
  ];
}

/** How often this month something was allowed before today. */
export const earlierCounts = () => ({
  hours: [0, 0, 0, 0, 0, 0, 2, 9, 17, 24, 31, 28, 19, 11, 8, 14, 12, 6, 3, 0, 0, 0, 0, 0],
  online: 131,
  byCode: 53,
  /** In the order of her team. */
  owners: [48, 21, 17, 9, 55, 34],
  operations: [
    ['BRKGPS', 52],
    ['EXDCUSTCREDIT', 41],
    ['CHNGITMPRICE', 30],
    ['CHNGITMDISCOUNT', 22],
    ['BRKVISITSEQ', 15],
    ['LISTCUSTOVERDUE', 11],
    ['EditItemStatus', 6],
    ['NEGLECTSETTELE', 4],
    ['ALLOWSALES', 2],
    ['EXDMAXVISITS', 1],
    ['ALLOWUNLOADING', 0],
  ] satisfies [OperationCode, number][] as [OperationCode, number][],
});
