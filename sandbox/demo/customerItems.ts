/** What some customers want otherwise: items they do not take, own numbers, gifts, suggestions, and where goods go. */
import { toTolkaDate } from '../../src/base/dates.ts';
import {
  bfrdCustomerGiftItemLimits,
  bfrdCustomerGroupDetail,
  bfrdCustomerGroupItemInfo,
  bfrdCustomerItemInfo,
  bfrdCustomerShippingAddress,
  bfrdCustomerSuggestedOrder,
  bfrdOwnerItemGroupLimitation,
} from '../../src/data/tables/customerItems.ts';
import { bfrdDistributionSuggestedBatch } from '../../src/data/tables/distributions.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { bfrdItemStatusReason } from '../../src/data/tables/stock.ts';
import { dateBatch } from '../../src/sales/model/sources/foundBefore.ts';
import { inLan, rows, setting } from '../data.ts';
import { items } from './catalogue.ts';
import { everyCustomer } from './customers.ts';
import { demo } from './demo.ts';

/**
 * Joins the customers in the group to the item numbers and units that hold for the group. Its
 * members are every sixth customer from the second on, so 102, 108, 114 and so forth; the same
 * condition gives them a store room as second shipping address.
 */
export const MALLS = 1;
/** In how many days the goods expire that were counted in each shop the last time. */
const FOUND = [4, 11];
/**
 * Each customer gets a limit for each of these. Every fifth customer, from the first on, has -1 in
 * place of a limit; the others have 6 if the item comes in packs and 12 if not. What has been
 * given already runs through 0, 1 and 2: the customer at index 7 has had 1 of his 6 or 12. The
 * period began ten days ago and lasts 30, so it is still running.
 */
const gifts = items.filter(({ free }) => free === 'gift');

/** Which dates the vendor wants to know of goods: both or the last day, of all of them or where somebody knows. */
const Dates = { both: 1, none: 2, bothIfKnown: 3, lastDay: 4, lastDayIfKnown: 5 };

/**
 * The status says for which goods a reason is meant, and several reasons may share one: 1, 2 and 8
 * all belong to status 2. Ids are given by hand and do not follow the order of the list, so a new
 * reason needs a number that is not taken yet. A reason without a date mode gets Dates.none, which
 * is 2 and not 0, as 'Broken in transport' does.
 */
const reason = (
  ItemStatusReasonID: number,
  ItemStatusID: number,
  names: Parameters<typeof inLan>[1],
  ItemStatusReasonDateModeID = Dates.none,
) => ({
  ItemStatusReasonID,
  ItemStatusID,
  ...inLan('ItemStatusReasonName', names),
  ItemStatusReasonDateModeID,
});

/**
 * Items are picked by their place in the catalogue, so reordering it changes who gets what.
 * Suggestions go round in forties: the customer at index 3 gets the items at 3, 43, 83 as far as
 * there are any, and the one at 43 gets the same. The quantity is twice the first pack, so 48 for
 * a pack of 24, or 2 without packs. Batches found in shops are named by the app's own dateBatch,
 * so both sides write a date alike. Address ids are ten times the CustomerID, which leaves room
 * for ten each: 102 has 1020 and 1021.
 */
export default demo(({ days }) => [
  rows(
    bfrdCustomerItemInfo,
    everyCustomer.slice(0, 6).flatMap((CustomerID) => [
      { CustomerID, ItemID: items[0]!.ItemID, CustomerItemNumber: `A-${CustomerID}` },
      { CustomerID, ItemID: items[4]!.ItemID, ViewInSales: 0, ViewInOrderTaking: 0 },
    ]),
  ),
  rows(
    bfrdCustomerGroupDetail,
    everyCustomer
      .filter((_, index) => index % 6 === 1)
      .map((CustomerID) => ({ CustomerID, CustomerGroupID: MALLS })),
  ),
  rows(bfrdCustomerGroupItemInfo, [
    {
      CustomerGroupID: MALLS,
      ItemID: items[1]!.ItemID,
      CustomerGroupItemNumber: 'M-0002',
      CustomerUnit1: 'EA',
      CustomerUnit1ToSmallest: 1,
      CustomerUnit2: 'CS',
      CustomerUnit2ToSmallest: 48,
    },
  ]),
  rows(
    bfrdDistributionSuggestedBatch,
    everyCustomer.flatMap((CustomerID) =>
      items
        .filter(({ batches }) => batches === 'chosen')
        .flatMap(({ ItemID }) =>
          FOUND.map((day) => ({ CustomerID, ItemID, ItemBatch: dateBatch(toTolkaDate(days.at(day))!) })),
        ),
    ),
  ),
  rows(
    bfrdCustomerSuggestedOrder,
    everyCustomer.flatMap((CustomerID, index) =>
      items
        .filter((_, item) => item % 40 === index % 40)
        .map(({ ItemID, packs }) => ({ CustomerID, ItemID, SuggestedQuantity: 2 * (packs[0] ?? 1) })),
    ),
  ),
  rows(
    bfrdCustomerGiftItemLimits,
    everyCustomer.flatMap((CustomerID, index) =>
      gifts.map(({ ItemID, packs }) => ({
        CustomerID,
        ItemID,
        // What comes singly is given by the dozen.
        ItemGiftQuantityLimit: index % 5 === 0 ? -1 : packs.length > 0 ? 6 : 12,
        ItemIssuedGiftQuantity: index % 3,
        ItemGiftLimitPeriodStartDate: days.at(-10),
        ItemGiftLimitPeriod: 30,
        RepeateItemGiftPeriod: 1 as const,
      })),
    ),
  ),
  rows(
    bfrdCustomerShippingAddress,
    everyCustomer.flatMap((CustomerID, index) => [
      {
        ShippingAddressID: CustomerID * 10,
        CustomerID,
        ...inLan('ShippingAddressDesc', ['The shop', 'المتجر', 'Le magasin']),
      },
      ...(index % 6 === 1
        ? [
            {
              ShippingAddressID: CustomerID * 10 + 1,
              CustomerID,
              ...inLan('ShippingAddressDesc', ['The store room', 'المخزن', 'La réserve']),
            },
          ]
        : []),
    ]),
  ),
  rows(bfrdOwnerItemGroupLimitation, [
    {
      ItemGroupLimitationID: 1,
      ItemGroupLimitationDescription: 'Fresh goods',
      ItemGroupLimitationActiveFromDate: days.at(-30),
      ItemGroupLimitationActiveToDate: days.at(300),
      ReturnLimitDailyAbsolute: 500,
      ReturnLimitMonthlyPercent: 0.05,
      ReturnDailyAmount: 0,
      ReturnWeeklyAmount: 120,
      ReturnMonthlyAmount: 410,
      SalesDailyAmount: 0,
      SalesWeeklyAmount: 8_400,
      SalesMonthlyAmount: 31_200,
      ReturnRequestDailyAmount: 0,
      ReturnRequestWeeklyAmount: 0,
      ReturnRequestMonthlyAmount: 60,
      LastDownloadDate: days.at(0),
    },
  ]),
  rows(bfrdItemStatusReason, [
    reason(1, 2, ['Broken in transport', 'تلف أثناء النقل', 'Cassé au transport']),
    reason(2, 2, ['Damaged packing', 'عبوة تالفة', 'Emballage abîmé'], Dates.bothIfKnown),
    reason(
      8,
      2,
      ['Called back by its maker', 'سحبه المُصنّع من السوق', 'Rappelé par le fabricant'],
      Dates.both,
    ),
    reason(3, 3, ['Past its date', 'انتهت صلاحيته', 'Date dépassée'], Dates.lastDay),
    reason(4, 0, ['Not sold', 'لم يُبع', 'Invendu'], Dates.lastDayIfKnown),
    reason(5, 0, ['Delivered by mistake', 'سُلّم بالخطأ', 'Livré par erreur']),
    reason(6, 0, ['Not wanted any more', 'لم يعد مطلوبًا', 'Plus souhaité']),
    reason(7, 0, ['Not in the delivery', 'غير موجود ضمن الشحنة', 'Absent de la livraison']),
  ]),
  // What may be changed on a voucher, and how far.
  rows(bfrdSetting, [
    setting('EnableUserDefineBonus', 1),
    setting('EnableUserDefineCashDiscount', 1),
    setting('EnableUserDefineClassDiscount', 1),
    setting('EnableUserDefineExtraCharge', 1),
    setting('EnableUserDefineItemTax', 2),
    setting('InvoiceClassDiscountMode', 1),
    setting('OrderClassDiscountMode', 1),
    setting('PriceListOverItem', 1),
    // On the order screen
    setting('DefaultDeliveryPeriod', 2),
    setting('AllowNotApplayPromotion', 1),
    setting('AllowDecreaseProOutput', 1),
    setting('ShowItemsWithNoPrice', 0),
    setting('ItemUnitUsedInTotalQTYCalculation', 1),
    // Shelf and store room
    setting('DefaultDistributionType', 4),
  ]),
]);
