/** What can be typed on a line of a voucher: its quantities, prices, discounts and taxes. */
import { type Text, type Translations, texts as textsOf } from '../../base/translations.ts';
import { MinIntValue } from '../../core/utils/units.ts';
import { type PlacedQuantities, trackingOf } from '../../documents/places.ts';
import {
  type Answered,
  answerInRun,
  type EntryHandlers,
  type KeypadField,
} from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { piecesOf } from '../model/entries/catchWeight.ts';
import { type Discount, enterDiscount, hasLineDiscount } from '../model/entries/discountRules.ts';
import type { FoundUse } from '../model/entries/foundQuantity.ts';
import { enterPrices, enterRate } from '../model/entries/linePrices.ts';
import { enterOrderQuantity, type OrderedUse } from '../model/entries/orderQuantity.ts';
import { canHaveBonus } from '../model/entries/quantityChecks.ts';
import {
  enterReturnedPieces,
  enterReturnedQuantity,
  findReturnedSerial,
  type ReturnEntry,
  type ReturnedUse,
} from '../model/entries/returnedQuantity.ts';
import { findSerial } from '../model/entries/serials.ts';
import {
  enterSoldPieces,
  enterSoldQuantity,
  enterWantedQuantity,
  isOrderedFirst,
  isReplaced,
  quantityForTotal,
  type SoldEntry,
  type SoldUse,
} from '../model/entries/soldQuantity.ts';
import type { Line } from '../model/lines.ts';
import { hasTiedPrices } from '../model/unitPrices.ts';
import { kindNames, type Part, type PricedPart, type VoucherKind } from '../model/voucherKinds.ts';
import { countedPlaces, foundField } from './distribution/foundGoods.ts';
import texts from './texts.ts';
import type { VoucherScreen } from './VoucherScreen.ts';

/** The fields for a kind of voucher, in the order of its keypad. */
export function keypadFields(screen: VoucherScreen, kind: VoucherKind): KeypadField<Line>[] {
  // The list is put together inside the function because `wantedQuantity` and `lineTotal` are
  // constants declared further down: they cannot be read while the module is still loading.
  const fields: readonly VoucherField[] = [
    wantedQuantity,
    soldQuantity('InvoiceItemQty', 'ItemQty'),
    soldPieces('InvoiceItemCWQty', 'ItemQty'),
    soldQuantity('InvoiceBonusQty', 'BonusQty'),
    soldPieces('InvoiceItemBonusCWQty', 'BonusQty'),

    returnedQuantity('ReturnItemQty', 'ItemQty'),
    returnedPieces('ReturnItemCWQty', 'ItemQty'),
    returnedQuantity('ReturnBonusQty', 'BonusQty'),
    returnedPieces('ReturnItemBonusCWQty', 'BonusQty'),

    orderedQuantity('OrderItemQty', 'ItemQty', 'BonusQty'),
    orderedQuantity('OrderItemCWQty', 'ItemCWQty', 'ItemBonusCWQty'),
    orderedQuantity('OrderBonusQty', 'BonusQty', 'ItemQty'),
    orderedQuantity('OrderItemBonusCWQty', 'ItemBonusCWQty', 'ItemCWQty'),

    found('ShelfQty'),
    found('StoreQty'),

    price('InvoiceItemPriceUnit', 'Invoice'),
    price('OrderItemPriceUnit', 'Order'),
    price('ReturnItemPriceUnit', 'Return'),

    discountRate('InvoiceItemDiscountPer', 'Invoice', 'ItemDiscount'),
    discountAmount('InvoiceItemDiscountVal', 'Invoice', 'ItemDiscount'),
    discountRate('OrderItemDiscountPer', 'Order', 'ItemDiscount'),
    discountAmount('OrderItemDiscountVal', 'Order', 'ItemDiscount'),
    discountRate('ReturnItemDiscountPer', 'Return', 'ItemDiscount'),
    discountAmount('ReturnItemDiscountVal', 'Return', 'ItemDiscount'),
    discountRate('InvoiceCashDiscountPer', 'Invoice', 'CashDiscount'),
    discountAmount('InvoiceCashDiscountVal', 'Invoice', 'CashDiscount'),
    discountRate('OrderCashDiscountPer', 'Order', 'CashDiscount'),
    discountAmount('OrderCashDiscountVal', 'Order', 'CashDiscount'),
    discountRate('ReturnCashDiscountPer', 'Return', 'CashDiscount'),
    discountAmount('ReturnCashDiscountVal', 'Return', 'CashDiscount'),

    extraCharge('InvoiceExtrachargePer', 'Invoice'),
    extraCharge('OrderExtrachargePer', 'Order'),
    tax('InvoiceItemTaxPer', 'Invoice'),
    tax('OrderItemTaxPer', 'Order'),
    tax('ReturnItemTaxPer', 'Return'),

    lineTotal,
  ];
  // The part is checked before `make` runs, so nothing is made for parts that the kind does not
  // have.
  const offered = fields
    .filter(({ part }) => kind.parts.includes(part))
    .map(({ make }) => make(screen, kind));
  // Both filters keep the order of the list. With the parts Invoice and Return, the wanted, sold
  // and returned quantities lead, and the pieces sold come next. Whether a line really shows a
  // field is decided later by its `isOffered`.
  return [...offered.filter(isMain), ...offered.filter((field) => !isMain(field))];
}

/** What is wanted, what is sold and what comes back are typed more often than anything else about them. */
const MAIN: readonly unknown[] = ['InvoiceItemOrderedQty', 'InvoiceItemQty', 'ReturnItemQty'];
/**
 * The ordered quantity needs no place in `MAIN`: it already comes first among the fields of the
 * part Order.
 */
const isMain = ({ fieldName }: KeypadField<Line>): boolean => MAIN.includes(fieldName);

/** The name of a value on a line. */
type Name = Extract<keyof Line, `${PricedPart}${string}${'Per' | 'Qty' | 'Val'}`>;

/**
 * A field is chosen in two steps: `part` settles it for the whole voucher, and `isOffered` of the
 * field that is made settles it for each line.
 */
interface VoucherField {
  /** Vouchers of a kind with this part offer it. */
  part: Part;
  /** Made when the screen opens. Which voucher it has may change with a download: ask the screen for it. */
  make: (screen: VoucherScreen, kind: VoucherKind) => KeypadField<Line>;
}

/**
 * Passing the literals through this function lets TypeScript check them as a `KeypadField`, so
 * values like 'unitQty' are not widened to plain strings.
 */
function field(part: Part, make: VoucherField['make']): VoucherField {
  return { part, make };
}

/** Where goods are sold and taken back on one voucher, the name of a value tells for which of them it is. */
function titleOf(title: Translations, part: Part, { parts }: VoucherKind): Text {
  // A voucher that has no part besides Return keeps the plain title. Otherwise 'Price' becomes
  // 'Price · ' and the English name of a return, and likewise in the other two languages.
  return part === 'Return' && parts.length > 1
    ? [beside(title, 0), beside(title, 1), beside(title, 2)]
    : title;
}

/**
 * Title and kind name are joined by position, so both have to list their languages in the same
 * order.
 */
function beside(title: Translations, language: 0 | 1 | 2): string {
  return `${title[language]} · ${kindNames.return[language]}`;
}

// What is sold ----------------------------------------------------------------------------------------------------

/** Where the warehouse is asked online, the customer says first how much he wants. */
const wantedQuantity = field('Invoice', (screen) => ({
  fieldName: 'InvoiceItemOrderedQty',
  fieldType: 'unitQty',
  title: texts.ordered,
  // Both conditions have to hold, so goods that are only exchanged are not asked for here either.
  isOffered: (line) => isOrderedFirst(screen) && mayHaveSold(screen, 'ItemQty')(line),
  focusUnitFieldName: 'DefaultSalesUnit',
  // A service has no stock to count, which null stands for. Unlike in the field for what is sold,
  // the bonus is not taken off here.
  available: ({ ItemIsService, VanQty }) => (ItemIsService ? null : VanQty),
  confirm: (line, value) =>
    enterWantedQuantity({ ...screen.entry(line, value), use: 'ItemQty' }, screen.asker),
}));

const soldTitles = { ItemQty: texts.sold, BonusQty: texts.bonus };

/**
 * Both uses draw on the same stock in the van, so each has to know the other. `as const` keeps the
 * names literal, which lets them serve as keys of `Invoice` and `piecesOf`.
 */
const others = { ItemQty: 'BonusQty', BonusQty: 'ItemQty' } as const;

function soldQuantity(fieldName: Name, use: SoldUse): VoucherField {
  return field('Invoice', (screen) => ({
    fieldName,
    fieldType: 'unitQty',
    title: soldTitles[use],
    isOffered: mayHaveSold(screen, use),
    focusUnitFieldName: 'DefaultSalesUnit',
    // What the other use has taken is gone from the van, but the field's own quantity is not taken
    // off. With 10 in the van, 4 sold and 2 as bonus, this gives 8 for the sale and 6 for the
    // bonus.
    available: ({ Invoice, ItemIsService, VanQty }) => (ItemIsService ? null : VanQty - Invoice[others[use]]),
    ...soldHandlers(screen, use, enterSoldQuantity),
  }));
}

/** Of what is sold by weight, the pieces are typed as well. */
function soldPieces(fieldName: Name, use: SoldUse): VoucherField {
  return field('Invoice', (screen) => ({
    fieldName,
    fieldType: 'unitQty',
    title: use === 'ItemQty' ? texts.pieces : texts.bonusPieces,
    // The pieces follow the same rule as the quantity they belong to: bonus pieces need a bonus
    // that is allowed or already there.
    isOffered: (line) => Boolean(line.IsCWItem) && mayHaveSold(screen, use)(line),
    focusUnitFieldName: 'ItemCWDefaultSellUnitID',
    UseItemCWUnitList: true,
    // The same sum as for the quantity, but in pieces. Where the van has no finite number of them,
    // null is given instead of a result like NaN.
    available: ({ Invoice, VanCWQty }) =>
      Number.isFinite(VanCWQty) ? VanCWQty - Invoice[piecesOf[others[use]]] : null,
    ...soldHandlers(screen, use, enterSoldPieces),
  }));
}

/** Whether such a quantity can be typed. What is only exchanged leaves as it comes back. */
function mayHaveSold(screen: VoucherScreen, use: SoldUse) {
  // A bonus that is already on the line keeps its field even where `canHaveBonus` says no, so it
  // can still be changed.
  return (line: Line): boolean =>
    !isReplaced(screen.voucher.kind, line) &&
    (use === 'ItemQty' || line.InvoiceBonusQty > 0 || canHaveBonus(screen.app, line));
}

/**
 * Quantity and pieces share these handlers and differ just in `enter`. The total of a line and the
 * entries of its list both go through `take`.
 */
function soldHandlers(screen: VoucherScreen, use: SoldUse, enter: typeof enterSoldQuantity) {
  // `screen.entry` is called at each entry and not when the field is made, because a download may
  // have changed the voucher since. `more` is spread last, so it can add the place and how it was
  // entered.
  const take = (line: Line, value: number, more?: Partial<SoldEntry>) =>
    enter({ ...screen.entry(line, value), use, ...more }, screen.asker);
  // `trackingOf` picks which of the line's lists is meant, and `index` has to be a position in
  // that same list.
  const ofPlace: EntryHandlers<Line> = {
    // What is filled in bulk is not marked as entered by hand, and `answerInRun` is told of it as
    // well.
    confirm: async (line, index, value, isBulk) => {
      const place = line[`invoiceItem${trackingOf(line)}`][index]!;
      return answerInRun(await take(line, value, { place, isByHand: !isBulk }), isBulk);
    },
  };
  // A serial that is already listed is confirmed like any other place. What is new is that one can
  // be added.
  const ofSerial: EntryHandlers<Line> = {
    ...ofPlace,
    // Each serial counts as 1. If `findSerial` gives no place, the answer is false and nothing is
    // entered. One that was not typed is not marked as entered by hand.
    add: async (line, { ItemBatch: serial, isTyped = false }) => {
      const place = await findSerial({ line, serial }, screen.asker);
      return place !== undefined && take(line, 1, { place, isTyped, isByHand: isTyped });
    },
  };
  // Coupons are confirmed here like batches and cannot be added, while on the return side they are
  // handled like serials.
  return {
    confirm: (line: Line, value: number) => take(line, value),
    list: { feature: 'invoice', Status: ofPlace, Batch: ofPlace, Serial: ofSerial, Coupone: ofPlace },
  };
}

// What comes back -------------------------------------------------------------------------------------------------

function returnedQuantity(fieldName: Name, use: ReturnedUse): VoucherField {
  // The bonus is called a returned one just where the voucher has other parts too; on a voucher of
  // returns alone the plain word is enough.
  return field('Return', (screen, { parts }) => ({
    fieldName,
    fieldType: 'unitQty',
    title: use === 'ItemQty' ? texts.returned : parts.length > 1 ? texts.bonusReturned : texts.bonus,
    isOffered: (line) => mayHaveReturned(screen, use, line),
    focusUnitFieldName: 'DefaultReturnUnit',
    ...returnedHandlers(screen, use, enterReturnedQuantity),
  }));
}

/** Of what is taken back by weight, the pieces are typed as well. */
function returnedPieces(fieldName: Name, use: ReturnedUse): VoucherField {
  return field('Return', (screen) => ({
    fieldName,
    fieldType: 'unitQty',
    title: use === 'ItemQty' ? texts.piecesReturned : texts.bonusPieces,
    isOffered: (line) => Boolean(line.IsCWItem) && mayHaveReturned(screen, use, line),
    focusUnitFieldName: 'ItemCWDefaultReturnUnitID',
    UseItemCWUnitList: true,
    ...returnedHandlers(screen, use, enterReturnedPieces),
  }));
}

/**
 * Other than in `mayHaveSold`, goods that are only exchanged are not ruled out: their quantity is
 * typed here, on the side that comes back.
 */
function mayHaveReturned(screen: VoucherScreen, use: ReturnedUse, line: Line): boolean {
  return use === 'ItemQty' || line.ReturnBonusQty > 0 || canHaveBonus(screen.app, line);
}

function returnedHandlers(screen: VoucherScreen, use: ReturnedUse, enter: typeof enterReturnedQuantity) {
  const take = (line: Line, value: number, more?: Partial<ReturnEntry>) =>
    enter({ ...screen.entry(line, value), use, ...more }, screen.asker);
  // All places of a return are in one list, `Return.places`, whatever the tracking. The sale has a
  // list for each kind of tracking instead.
  const ofPlace: EntryHandlers<Line> = {
    confirm: async (line, index, value, isBulk) => {
      const isTaken = await take(line, value, { place: line.Return.places[index]!, isByHand: !isBulk });
      return answerInRun(isTaken, isBulk);
    },
  };
  // The serials get `ofPlace` for changes to what is listed, and a way to take a found place with
  // a quantity of 1.
  const ofSerial = returnedSerials(screen, ofPlace, (line, place) => take(line, 1, { place }));
  return {
    confirm: (line: Line, value: number) => take(line, value),
    list: { feature: 'return', Status: ofPlace, Batch: ofPlace, Serial: ofSerial, Coupone: ofSerial },
  };
}

/** What the list enters for a serial that is taken off. */
const REMOVE = -1;

/** The list of the serials that come back: any can be added, put into another state, and taken off again. */
export function returnedSerials(
  screen: VoucherScreen,
  ofPlace: EntryHandlers<Line>,
  take: (line: Line, place: PlacedQuantities) => Answered,
): EntryHandlers<Line> {
  // Nothing is entered here directly: new serials go through `take` and listed ones through
  // `ofPlace`, so whoever calls this decides what an entry means.
  return {
    // The voucher is read from the screen at each call, since a download may have replaced it.
    // Where no place is found, the answer is false and `take` is not called.
    add: async (line, { ItemBatch: serial, isTyped }) => {
      const { app, asker, voucher } = screen;
      const place = await findReturnedSerial({ app, voucher, line, serial, isTyped }, asker);
      return place ? take(line, place) : false;
    },
    canRemove: true,
    // Taking off has two steps: the quantity is first set to 0 by the usual way, which may refuse,
    // and then the place itself may go. For -1, `ofPlace` is called with 0.
    confirm: async (line, index, value, isBulk) => {
      // Any other value is an ordinary quantity and passes unchanged. The -1 must not get through,
      // as it is a sign and not a quantity.
      if (value !== REMOVE) return ofPlace.confirm(line, index, value, isBulk);
      // The serial is kept from before the entry, because the place is searched for again
      // afterwards and `index` is not relied on then.
      const { ItemBatch } = line.Return.places[index]!;
      // If the 0 is refused, the place stays as it is and the list learns that nothing was taken
      // off.
      if (!(await ofPlace.confirm(line, index, 0, isBulk))) return false;
      // It stays as long as anything else comes back with it.
      const left = line.Return.places.find((place) => place.ItemBatch === ItemBatch);
      // A place that is already gone gives undefined here, which is not 0, so it is not removed a
      // second time.
      if (left?.TotalQty === 0) screen.voucher.remove(line, left);
      // This also holds where the place stays for another quantity: for this use it has been set
      // to 0.
      return true;
    },
    states: {
      // A function and not a value, so that the states come from the voucher that the screen has
      // at that moment.
      of: () => screen.voucher.states,
      change: (line, index, state) => screen.voucher.putInState(line, line.Return.places[index]!, state),
    },
  };
}

// What is ordered, and what is found in a shop --------------------------------------------------------------------

function orderedQuantity(fieldName: Name, use: OrderedUse, other: OrderedUse): VoucherField {
  return field('Order', (screen) => {
    // The name of the use tells both things: 'ItemBonusCWQty' is a bonus in pieces, 'BonusQty' a
    // bonus but not in pieces, and 'ItemQty' neither.
    const isOfPieces = use.includes('CW');
    const isBonus = use.includes('Bonus');
    // An item sold by weight is ordered in pieces alone, and any other without them, so the two
    // sets of fields exclude each other. On a sale, both weight and pieces are typed.
    const has = (line: Line) =>
      Boolean(line.IsCWItem) === isOfPieces &&
      (!isBonus || line.Order[use] > 0 || canHaveBonus(screen.app, line));
    return {
      fieldName,
      fieldType: 'unitQty',
      title: isBonus ? texts.bonus : texts.ordered,
      isOffered: has,
      focusUnitFieldName: isOfPieces ? 'ItemCWDefaultSellUnitID' : 'DefaultSalesUnit',
      UseItemCWUnitList: isOfPieces,
      // `MinIntValue` is no stock to calculate with and gives null. Otherwise the other use is
      // taken off: 20 in the warehouse and 5 as bonus leave 15 for the order.
      available: ({ Order, WHQty }) => (WHQty === MinIntValue ? null : WHQty - Order[other]),
      confirm: (line, value) => enterOrderQuantity({ ...screen.entry(line, value), use }, screen.asker),
    };
  });
}

function found(use: FoundUse): VoucherField {
  return field('Distribution', (screen) => ({
    ...foundField(screen, use),
    // This stands after the spread, so it wins over an `isOffered` from `foundField`. It does not
    // look at the line: all lines get the same answer.
    isOffered: () => countedPlaces(screen.app).includes(use),
  }));
}

// Prices, discounts and taxes -------------------------------------------------------------------------------------

function price(
  fieldName: 'InvoiceItemPriceUnit' | 'OrderItemPriceUnit' | 'ReturnItemPriceUnit',
  part: PricedPart,
): VoucherField {
  return field(part, (screen, kind) => ({
    fieldName,
    fieldType: 'unitPrice',
    title: titleOf(priceTexts.price, part, kind),
    focusUnitFieldName: part === 'Return' ? 'DefaultReturnUnit' : 'DefaultSalesUnit',
    // A price of 0 can still be changed; a negative one hides the field. Tax follows the same
    // rule.
    isOffered: (line) => line[part].ItemPriceUnit1 >= 0,
    isTied: (line) => hasTiedPrices(line, part),
    confirm: (line, value) => enterPrices({ ...screen.entry(line, value), part }, screen.asker),
  }));
}

/**
 * The price is checked first, for both discounts. After that the discount on the item depends on
 * `hasLineDiscount` alone, and the cash discount on the header of the voucher.
 */
function mayHaveDiscount(
  { app, voucher }: VoucherScreen,
  part: PricedPart,
  discount: Discount,
  line: Line,
): boolean {
  const { invoiceType, allowDelayedChecks } = voucher.header;
  if (line[part].ItemPriceUnit1 < 0) return false;
  if (discount === 'ItemDiscount') return hasLineDiscount(app, voucher, part);
  // Orders and returns pass here at once. An invoice gets no cash discount if it is free or if
  // delayed checks are allowed on it.
  return part !== 'Invoice' || (invoiceType !== 'freeInvoice' && !allowDelayedChecks);
}

/**
 * The first call fixes what the field is about when it is made; the function it returns is the
 * field's `confirm`. `isAmount` tells `enterDiscount` whether the value is a sum of money or a
 * rate.
 */
const enterDiscountOn =
  (screen: VoucherScreen, part: PricedPart, discount: Discount, isAmount: boolean) =>
  (line: Line, value: number) =>
    enterDiscount({ ...screen.entry(line, value), part, discount, isAmount }, screen.asker);

function discountRate(fieldName: Name, part: PricedPart, discount: Discount): VoucherField {
  return field(part, (screen, kind) => ({
    fieldName,
    fieldType: 'percent',
    title: titleOf(discountTexts[discount].rate, part, kind),
    // A rate can be typed before there is a quantity, unlike an amount.
    isOffered: (line) => mayHaveDiscount(screen, part, discount, line),
    confirm: enterDiscountOn(screen, part, discount, false),
  }));
}

/** Without a quantity there is nothing that an amount could be a part of. */
function discountAmount(fieldName: Name, part: PricedPart, discount: Discount): VoucherField {
  return field(part, (screen, kind) => ({
    fieldName,
    fieldType: 'money',
    title: titleOf(discountTexts[discount].amount, part, kind),
    isOffered: (line) => line[part].ItemQtyPriceVal > 0 && mayHaveDiscount(screen, part, discount, line),
    confirm: enterDiscountOn(screen, part, discount, true),
  }));
}

/** Whether a pack can be broken: not where every piece is sold as it is. */
function hasPacks({ ItemUnitID1, selling }: Line): boolean {
  // Without `selling` nothing is known of the units, so the answer is no. It is also no where the
  // smallest selling unit is the item's first unit.
  return selling !== undefined && selling.PListSmallSellingUnit !== ItemUnitID1;
}

/**
 * Returns have no such charge, so the title needs no addition from `titleOf`.
 */
function extraCharge(fieldName: Name, part: 'Invoice' | 'Order'): VoucherField {
  return field(part, (screen) => ({
    fieldName,
    fieldType: 'percent',
    title: rateTexts.charge,
    isOffered: hasPacks,
    confirm: (line, value) =>
      enterRate({ ...screen.entry(line, value), part, rate: 'ExtrachargePer' }, screen.asker),
  }));
}

function tax(fieldName: Name, part: PricedPart): VoucherField {
  return field(part, (screen, kind) => ({
    fieldName,
    fieldType: 'percent',
    title: titleOf(rateTexts.tax, part, kind),
    isOffered: (line) => line[part].ItemPriceUnit1 >= 0,
    // Tax and extra charge are both entered by `enterRate`; `rate` says which of the two is meant.
    confirm: (line, value) =>
      enterRate({ ...screen.entry(line, value), part, rate: 'ItemTaxPer' }, screen.asker),
  }));
}

const lineTotal = field('Invoice', (screen) => ({
  fieldName: 'InvoiceItemTotalVal',
  fieldType: 'money',
  title: ['Line total', 'إجمالي السطر', 'Total de la ligne'],
  // Rates are parts of 1 here. Discounts of 0.1 and 0.05 make 0.15 and leave something to pay, but
  // 0.75 and 0.25 make 1, and then no quantity could lead to a total. The same goes for a price of
  // 0, which is why it has to be above 0 and not just 0 or more.
  isOffered: ({ Invoice: { CashDiscountPer, ItemDiscountPer, ItemPriceUnit1 } }) =>
    ItemPriceUnit1 > 0 &&
    CashDiscountPer + ItemDiscountPer < 1 &&
    screen.voucher.header.invoiceType !== 'freeInvoice',
  // The total is not written to the line. It is turned into a quantity, which is then entered like
  // one typed in the field for what is sold, with the same checks and questions.
  confirm: (line, value) => {
    const quantity = quantityForTotal(screen.voucher, line, value);
    // Compared with undefined, so that a quantity of 0 is still entered and not taken for a
    // failure.
    if (quantity === undefined) return false;
    return enterSoldQuantity({ ...screen.entry(line, quantity), use: 'ItemQty' }, screen.asker);
  },
}));

// What the user reads ---------------------------------------------------------------------------------------------

const priceTexts = textsOf({
  price: ['Price', 'السعر', 'Prix'],
});
const rateTexts = textsOf({
  charge: ['Extra for opened packs %', 'زيادة لفتح العبوات %', 'Supplément au détail %'],
  tax: ['Tax %', 'الضريبة %', 'Taxe %'],
});
/**
 * The keys are the names that the fields pass as `discount`, so the title is found directly. The
 * texts are read inside `make`, which runs after the module has loaded, so they may stand below
 * the fields.
 */
const discountTexts: Record<Discount, { rate: Translations; amount: Translations }> = {
  ItemDiscount: {
    rate: ['Discount %', 'الخصم %', 'Remise %'],
    amount: ['Discount amount', 'مبلغ الخصم', 'Montant de la remise'],
  },
  CashDiscount: {
    rate: ['Cash discount %', 'الخصم النقدي %', 'Escompte %'],
    amount: ['Cash discount amount', 'مبلغ الخصم النقدي', "Montant de l'escompte"],
  },
};
