/** What can be typed of an item on a shelf: what is there and what is missing, its prices, and how old the goods are. */
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { EXPIRY_FIELDS, type ExpiryField, isFresh } from '../tracking/entries.ts';
import { expiryLimit, expiryTexts, isAsked } from '../tracking/expiryTexts.ts';
import type { PriceField, PriceRemark, QuantityField, TrackedItem } from '../tracking/Tracking.ts';
import { dateList } from './dateList.ts';
import type { LocationTrackingSmartController as Screen } from './LocationTrackingSmartController.ts';
import texts from './texts.ts';

/**
 * The keys are the remarks themselves: the keypad uses them as key names and passes them to
 * `remarkOnPrice`, and the shelves page looks up its wording here. `satisfies` makes the compiler
 * complain if a PriceRemark has no text.
 */
export const PRICE_REMARKS = {
  MatchPrice: texts.asExpected,
  NotMatchPrice: texts.another,
  NotExistPrice: texts.noPrice,
  PriceWithPro: texts.promotion,
} as const satisfies Record<PriceRemark, unknown>;
/**
 * `includes` is typed for ExpiryField alone, hence the cast; undefined, when no field is active,
 * simply gives false.
 */
const isExpiry = (name: string | undefined): name is ExpiryField =>
  EXPIRY_FIELDS.includes(name as ExpiryField);
const isPrice = (name: string | undefined): name is PriceField =>
  name === 'LocationTrackItemPrice' || name === 'ItemPriceAfterPro';

/**
 * Sets up one keypad for the fields of an item. Which fields appear depends on the item and on the
 * mode of the screen, which keys appear depends on the field that is active, and whatever is
 * entered goes to `screen.tracking`. The caller's `goOn` decides which item comes next, with step
 * 1 or -1.
 */
export function itemKeypad(
  screen: Screen,
  { goOn }: { goOn: (item: TrackedItem, step: 1 | -1) => unknown },
): UnitQuantity<TrackedItem> {
  // Shared by the fields that hold an amount in units. Callers spread the result and add their own
  // `isOffered`.
  const quantity = (
    fieldName: QuantityField,
    title: KeypadField<TrackedItem>['title'],
  ): KeypadField<TrackedItem> => ({
    fieldName,
    fieldType: 'unitQty',
    title,
    itemData: 'item',
    focusUnitFieldName: 'ItemDefaultLocationTrackingUnitID',
    confirm: (item: TrackedItem, value: number) => {
      screen.tracking.enter(item, fieldName, value);
      return true;
    },
  });
  // Like `quantity`, but for money: it stores through `enterPrice` and needs no units.
  const price = (
    fieldName: PriceField,
    title: KeypadField<TrackedItem>['title'],
  ): KeypadField<TrackedItem> => ({
    fieldName,
    fieldType: 'money',
    title,
    confirm: (item: TrackedItem, value: number) => {
      screen.tracking.enterPrice(item, fieldName, value);
      return true;
    },
  });
  // The callbacks below refer to `keypad` itself. They may do so because they run after the
  // assignment; the type is written out since it could not be inferred from an initialiser that
  // refers to itself.
  const keypad: UnitQuantity<TrackedItem> = new UnitQuantity<TrackedItem>(screen, {
    fieldList: [
      {
        ...quantity('BeforeQty', texts.found),
        // Where a state is wanted, a quantity belongs to one.
        isOffered: ({ ItemQtyBeforeStatusID }) =>
          !screen.tracking.isDated && (!screen.hasStates || ItemQtyBeforeStatusID !== null),
      },
      {
        ...quantity('BeforeQty', texts.found),
        // The counterpart of the field before it: both are called BeforeQty, but one demands that
        // tracking is not by dates and the other that it is, so they are not offered together.
        // Here the number pad is off and the quantity comes from the list of dates.
        isOffered: () => screen.tracking.isDated,
        disableNumpad: true,
        list: dateList<TrackedItem>(screen, 'trackingItemBeforeQty', (item) => item),
      },
      { ...quantity('ShortageQty', texts.missing), isOffered: () => !screen.hasStates },
      price('LocationTrackItemPrice', texts.price),
      price('ItemPriceAfterPro', texts.promotionPrice),
      ...EXPIRY_FIELDS.map((field) => ({
        ...quantity(field, expiryTexts[field]),
        // Fields for the age of goods are offered item by item, as `isAsked` decides.
        isOffered: ({ item }: TrackedItem) => isAsked(item, field),
      })),
    ],
    title: ({ item }) => screen.lan(item, 'ItemName'),
    // For a price the line tells what is expected, if a price is known; in the other cases
    // `expiryLimit` is asked, with the name of the active field.
    about: ({ item, place: { ItemPrice } }) =>
      isPrice(keypad.fieldName) && ItemPrice !== null
        ? screen.text(texts.expected, screen.utils.moneyText(ItemPrice))
        : expiryLimit(screen, item, keypad.fieldName),
    showNextRecord: goOn,
    // One set of keys for each kind of field: remarks for prices, "all fresh" for the age of
    // goods, and the rest for quantities. Without an expected price the key for a match is left
    // out, as there is nothing to match.
    keys: (item) => {
      const { fieldName } = keypad;
      const key = (name: string, text: string, isPressed?: boolean) => ({ key: name, text, isPressed });
      if (isPrice(fieldName))
        return Object.entries(PRICE_REMARKS)
          .filter(([name]) => name !== 'MatchPrice' || item.place.ItemPrice !== null)
          .map(([name, text]) => key(name, screen.text(text), screen.tracking.priceRemarkOf(item) === name));
      if (isExpiry(fieldName)) return [key('AllFresh', screen.text(texts.allFresh), isFresh(item))];
      // The key for a full shelf needs a wanted quantity above nothing, and is absent when
      // counting by dates, where one total would not say which dates it is made of.
      const { ItemDefaultQty } = item.place;
      // The key to uncount looks for the first value that is not null among the found quantity,
      // the missing quantity and the state. A 0 is such a value, so an item counted as 0 can be
      // uncounted.
      return [
        ...(ItemDefaultQty && !screen.tracking.isDated ? [key('OptimalQty', screen.text(texts.full))] : []),
        key('OutOfStock', screen.text(texts.outOfStock), item.IsItemQtyBeforeFillingOutOfStock === 1),
        ...((item.BeforeQty ?? item.ShortageQty ?? item.ItemQtyBeforeStatusID) === null
          ? []
          : [key('Empty', screen.text(texts.notCounted))]),
      ];
    },
    // The names tested here must match those given out in `keys`. The remarks are tested as a
    // group, the others one by one.
    onUnitQuantityTap: (key, item) => {
      const { tracking } = screen;
      if (key in PRICE_REMARKS) tracking.remarkOnPrice(item, key as PriceRemark);
      else if (key === 'AllFresh') tracking.toggleFresh(item);
      else if (key === 'OutOfStock') tracking.toggleOutOfStock(item);
      else if (key === 'OptimalQty') tracking.enter(item, 'BeforeQty', item.place.ItemDefaultQty);
      else if (key === 'Empty') tracking.uncount(item);
      // Runs after the change to the item, so that the field does not go on with the value from
      // before the key.
      keypad.resetFieldValue();
    },
  });
  return keypad;
}
