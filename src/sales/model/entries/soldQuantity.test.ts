/*
 * Puts the entry of sold and given quantities through tables of cases, on vouchers that
 * `startVoucher` builds afresh for each case. A case first lays down what the line already holds,
 * then enters its steps in order on that same line, so a later step meets what an earlier one
 * left. Two things are judged: what the user was told or asked at each step, and what the line
 * holds after the last. The tests after the big table look at entering too much, at the weights
 * allowed for a number of pieces, and at filling lines from suggested quantities.
 */
import { expect, test } from 'vitest';
import type { Objection } from '../../../ui/asking/agree.ts';
import type { Header } from '../header.ts';
import type { PartEntries } from '../lines.ts';
import { startVoucher, type TestItem } from '../testVoucher.ts';
import {
  enterSoldPieces,
  enterSoldQuantity,
  enterWantedQuantity,
  fillInvoiceItemsSuggestedQty,
  type SoldUse,
} from './soldQuantity.ts';

/**
 * One entry by the user. The loop takes out what only steers the test (`asked`, `at`,
 * `isOfPieces`, `isWanted`); the rest goes into the entry as it is, so a field added here reaches
 * the checks unless it is taken out there too.
 */
interface Step {
  value: number;
  /**
   * Left out, it is `ItemQty`: sold, not given.
   */
  use?: SoldUse;
  /** The place it is entered for; else the line. */
  at?: number;
  /**
   * A step with a place but without this stands for a scanned serial.
   */
  isByHand?: boolean;
  isTyped?: boolean;
  /** It is what the customer wants of an online warehouse, or what another document says that he does. */
  isWanted?: boolean;
  /**
   * Unlike `isWanted` it stays in the entry, where `isInStock` then takes the ordered quantity as
   * unlimited. So 12 can be entered on an online voucher though nothing was ordered before.
   */
  isRequested?: true;
  /** It counts what is sold by weight. */
  isOfPieces?: boolean;
  /** What the user is told or asked. He agrees to all that one can agree to. */
  asked?: string[];
}

/**
 * What a voucher starts from, the steps on it and the outcome. All but `steps` and `entered` may
 * be left out.
 */
interface Case {
  featureCode?: string;
  item?: TestItem;
  settings?: Record<string, string | number>;
  header?: Partial<Header>;
  /**
   * Goes onto the line without a check, so a case can start from what could not be entered now,
   * such as 3 of an item that has no price any more.
   */
  before?: Partial<PartEntries>;
  /**
   * What is left for the customer, sold and given together: with 5 left and a bonus of 2, selling
   * 4 makes 6 and is refused, selling 3 makes 5 and passes.
   */
  gifts?: number;
  ordered?: number;
  isOnline?: boolean;
  steps: Step[];
  /**
   * Only the fields named here are compared. A case that should prove that something else stayed
   * as it was has to name that as well.
   */
  entered: Partial<PartEntries>;
}

/**
 * A case of a single step for the whole line. Without messages `asked` is empty, which demands
 * that nothing is said.
 */
const sold = (value: number, ...asked: string[]) => ({ steps: [{ value, asked }] });
/**
 * `as const` keeps the literal type. The object is built apart from `Case`, so `use` would
 * otherwise widen to `string` and not fit `SoldUse`.
 */
const given = (value: number, ...asked: string[]) => ({
  steps: [{ use: 'BonusQty' as const, value, asked }],
});
/**
 * Fits only where the line should end with nothing sold. It also serves the case that takes 3 off,
 * where nothing is refused and 0 is the wish.
 */
const refused = { entered: { ItemQty: 0 } };

/**
 * Together they make the 30 of the van, so a place can run out while the line still has enough.
 */
const twoStates = { places: [{ ExistQty: 12 }, { ExistQty: 18 }] };
/**
 * The same places behave differently as batches. With 10 on the line, 4 in the first place leave
 * the line at 10, and 7 more in the second raise it to 11; as states, the 4 alone set the line to
 * 4.
 */
const twoBatches = { ...twoStates, BatchTrackingModeID: 2 };
/**
 * Each exists once. When A is sold and then given too, `isInStock` counts 1 + 1 - 0 = 2 against
 * the 1 that is there and refuses.
 */
const serials = {
  ItemTypeID: 6,
  places: ['A', 'B', 'C'].map((ItemBatch) => ({ ItemBatch, ItemStatusID: 0, ExistQty: 1 })),
};
/**
 * The figures agree with each other: 12 pieces of 500 make 6000. A tolerance of 0.1 around 1000
 * gives the 900-1100 that one case expects. With 2 pieces given, 12 - 2 = 10 are left to sell, so
 * 11 are too many.
 */
const chicken: TestItem = {
  IsCWItem: 1,
  ItemCWNominalQty: 500,
  ItemCWTolerance: 0.1,
  VanQty: 6000,
  VanCWQty: 12,
  places: [{ ExistQty: 6000, ExistCWQty: 12 }],
};
/**
 * The cases tell the modes apart: with 2 a pick by hand is refused but a typed serial passes, with
 * 4 the typed one is refused too, and with 6 either needs an approval.
 */
const picking = (SerialNumberSelectionAndEntryMode: number) => ({
  item: serials,
  settings: { SerialNumberSelectionAndEntryMode },
});
const pick = (at: number, ...asked: string[]): Step => ({ value: 1, at, isByHand: true, asked });
/**
 * Counts pieces, where `weigh` gives a weight. The two go through different functions, so the same
 * number means something else in each.
 */
const count = (value: number, ...asked: string[]): Step => ({ value, isOfPieces: true, asked });
const weigh = (value: number, ...asked: string[]): Step => ({ value, asked });

/** The van holds 30. */
const cases: Record<string, Case> = {
  'all that the van holds': { ...sold(30), entered: { ItemQty: 30 } },
  'one more': { ...sold(31, 'QtyOverVan'), ...refused },
  'too much with the bonus': { before: { BonusQty: 3 }, ...sold(28, 'QtyOverVan'), ...refused },
  'a bonus that is too much': {
    before: { ItemQty: 28 },
    ...given(3, 'QtyOverVan'),
    entered: { BonusQty: 0 },
  },
  'a service has no stock': {
    item: { ItemIsService: 1, VanQty: -1 },
    ...sold(500),
    entered: { ItemQty: 500 },
  },
  'only given with promotions': { item: { ItemKindID: 2 }, ...sold(1, 'CantSellPromotedItem'), ...refused },
  'not for this customer': { item: { ViewInSales: 0 }, ...sold(1, 'CantSellItem'), ...refused },
  'blocked, whatever there is of it': {
    item: { prices: null, VanQty: 0 },
    ...sold(1, 'ItemIsBlock'),
    ...refused,
  },
  'blocked by now, and taken off': { item: { prices: null }, before: { ItemQty: 3 }, ...sold(0), ...refused },
  'not on credit': {
    item: { AllowCreditSales: 0 },
    header: { invoiceType: 'creditInvoice' },
    ...sold(1, 'NotAllowCreditSales'),
    ...refused,
  },
  'on credit, where the payment decides': {
    item: { AllowCreditSales: 0 },
    header: { invoiceType: 'creditInvoice' },
    settings: { FilterItemsByInvoiceType: 2 },
    ...sold(1),
    entered: { ItemQty: 1 },
  },
  'no whole carton': {
    item: { DefaultSalesUnit: 2 },
    settings: { EnforceMinUnitPolicy: 1 },
    ...sold(13, 'EnforceMinUnit'),
    ...refused,
  },
  'as much as a line may hold': { settings: { MaxQuantity: 20 }, ...sold(20), entered: { ItemQty: 20 } },
  'more than a line may hold': { settings: { MaxQuantity: 20 }, ...sold(21, 'MaxQuantity'), ...refused },

  'a bonus that is approved each time': {
    settings: { EnableUserDefineBonus: 2 },
    steps: [1, 2].map((value) => ({ use: 'BonusQty', value, asked: [`BONUSQTY ${value}`] })),
    entered: { BonusQty: 2 },
  },
  'a gift without a limit of its own': { featureCode: 'GT', ...sold(1, 'QtyExceedLimit'), ...refused },
  'as many gifts as are left': {
    featureCode: 'GT',
    gifts: 5,
    before: { BonusQty: 2 },
    steps: [
      { value: 4, asked: ['QtyExceedLimit'] },
      { value: 3, asked: [] },
    ],
    entered: { ItemQty: 3 },
  },

  'more than was ordered': {
    featureCode: 'Y',
    settings: { AllowCancelChangeDeliveredOrders: 1 },
    ordered: 5,
    ...sold(6, 'QtyExceedDeliveryOrderQty'),
    ...refused,
  },
  'an order that the van was loaded for': {
    featureCode: 'Y',
    settings: { AllowCancelChangeDeliveredOrders: 4 },
    ordered: 40,
    ...sold(40),
    entered: { ItemQty: 40 },
  },
  'more than the warehouse has': {
    isOnline: true,
    item: { VanQty: 6 },
    before: { ItemOrderedQty: 10 },
    ...sold(7, 'QtyOverOnlineWHQty'),
    ...refused,
  },
  'a service, which no warehouse has': {
    isOnline: true,
    item: { ItemIsService: 1, VanQty: -1 },
    before: { ItemOrderedQty: 5 },
    ...sold(5),
    entered: { ItemQty: 5 },
  },
  'more than the warehouse has in the batch': {
    isOnline: true,
    item: twoBatches,
    before: { ItemOrderedQty: 20 },
    steps: [{ value: 13, at: 0, asked: ['QtyOverOnlineWHQty'] }],
    ...refused,
  },
  'more than was asked for': {
    isOnline: true,
    item: { VanQty: 6 },
    before: { ItemOrderedQty: 5 },
    ...sold(6, 'QtyOverOrderedQty'),
    ...refused,
  },
  'what another document asks for': {
    isOnline: true,
    steps: [{ value: 12, isRequested: true }],
    entered: { ItemOrderedQty: 12, ItemQty: 12 },
  },
  'as much as the warehouse has of what is wanted': {
    isOnline: true,
    item: { VanQty: 8 },
    before: { BonusQty: 1 },
    steps: [{ value: 12, isWanted: true }],
    entered: { ItemOrderedQty: 12, ItemQty: 7 },
  },
  'a line is what its states hold': {
    item: twoStates,
    before: { ItemQty: 10 },
    steps: [{ value: 4, at: 0 }],
    entered: { ItemQty: 4 },
  },
  'batches fill the line first, and then it grows': {
    item: twoBatches,
    before: { ItemQty: 10 },
    steps: [
      { value: 4, at: 0 },
      { value: 7, at: 1 },
    ],
    entered: { ItemQty: 11 },
  },
  'more than there is in the batch': {
    item: twoBatches,
    steps: [{ value: 13, at: 0, asked: ['QtyOverVan'] }],
    ...refused,
  },
  'a serial goes once, sold or given': {
    item: serials,
    steps: [
      { value: 1, at: 0 },
      { value: 1, at: 0, use: 'BonusQty', asked: ['QtyOverVan'] },
      { value: 1, at: 1, use: 'BonusQty' },
      { value: 0, at: 0 },
    ],
    entered: { ItemQty: 0, BonusQty: 1 },
  },
  'serials that are scanned': {
    ...picking(2),
    steps: [pick(0, 'ManualselectionNotAllow'), { value: 1, at: 0 }],
    entered: { ItemQty: 1 },
  },
  'serials that are approved one by one': {
    ...picking(6),
    steps: [
      pick(0, 'ChangeSerialStatusMsg', 'CHANGESERSTATUS'),
      { value: 0, at: 0 },
      pick(0, 'ChangeSerialStatusMsg'),
      pick(1, 'ChangeSerialStatusMsg', 'CHANGESERSTATUS'),
    ],
    entered: { ItemQty: 2 },
  },

  'serials that are typed': {
    ...picking(2),
    steps: [{ ...pick(0), isTyped: true }],
    entered: { ItemQty: 1 },
  },
  'serials that are typed where they have to be scanned': {
    ...picking(4),
    steps: [{ ...pick(0, 'ManualselectionNotAllow'), isTyped: true }],
    entered: { ItemQty: 0 },
  },
  'serials that are typed where each is approved': {
    ...picking(6),
    steps: [{ ...pick(0, 'ChangeSerialStatusMsg', 'CHANGESERSTATUS'), isTyped: true }],
    entered: { ItemQty: 1 },
  },

  'pieces bring their usual weight': {
    item: chicken,
    steps: [count(3)],
    entered: { ItemCWQty: 3, ItemQty: 1500 },
  },
  'a weight is taken for its pieces': {
    item: chicken,
    steps: [weigh(1600)],
    entered: { ItemCWQty: 3, ItemQty: 1600 },
  },
  'another weight of the same pieces': {
    item: chicken,
    steps: [count(10), weigh(4751), weigh(4249, 'WeightOutOfTolerance')],
    entered: { ItemCWQty: 10, ItemQty: 4751 },
  },
  'other pieces are weighed anew': {
    item: chicken,
    steps: [weigh(1000), count(2), count(3), count(0, 'CWQuantityCantBeZero'), weigh(0)],
    entered: { ItemCWQty: 0, ItemQty: 0 },
  },
  'other pieces of the same weight are approved': {
    item: chicken,
    settings: { AllowChangeCWQty: 3 },
    steps: [weigh(1000), count(3, 'BRKITMTOL 900-1100')],
    entered: { ItemCWQty: 3, ItemQty: 1000 },
  },
  'more pieces than the van has': {
    item: chicken,
    before: { ItemBonusCWQty: 2 },
    steps: [count(11, 'QtyOverVan')],
    entered: { ItemCWQty: 0 },
  },
};

test.each(Object.entries(cases))('%s', async (_, { before = {}, entered, header = {}, steps, ...of }) => {
  const { featureCode, gifts, isOnline = false, item = {}, ordered, settings } = of;
  const terms = { AllowOnlineInvoice: isOnline };
  const { app, voucher, lines } = await startVoucher([item], { featureCode, settings, terms });
  const line = lines[0]!;
  voucher.change(header);
  // Has to come before the steps, since the checks add the new value to what the line holds
  // already.
  voucher.enter(line, 'Invoice', before);
  // The key is the `ItemID` by which the checks look up gifts and orders, so 1 has to be that of
  // the only item here.
  if (gifts) voucher.gifts = new Map([[1, gifts]]);
  if (ordered) voucher.delivered = new Map([[1, { OrderItemQty: ordered, OrderItemBonusCustomCWQty: 0 }]]);

  // `told` starts empty for each step, so a message is held against the step that caused it.
  for (const { asked = [], at, isOfPieces, isWanted, use = 'ItemQty', ...step } of steps) {
    const told: string[] = [];
    // An approval is noted by its code, followed by its detail if it has one: `BONUSQTY 2`. The
    // empty array vanishes in `flat`, so no space trails behind a code or message without detail.
    const settle = async ({ approval, ask, details, isQuestion, message }: Objection) => {
      told.push([approval ?? message, details?.ACCustomField8 ?? []].flat().join(' '));
      // Questions and approvals are agreed to; a plain message is not, and the entry ends there.
      return isQuestion === true || ask !== undefined || approval !== undefined;
    };
    const enter = isOfPieces ? enterSoldPieces : isWanted ? enterWantedQuantity : enterSoldQuantity;
    // Looked up again for each step, as the line holds it by then.
    const place = at === undefined ? undefined : line.Invoice.places[at];
    await enter({ app, voucher, line, use, place, ...step }, { settle });
    // Order and number count: one message too many fails the case just as a missing one does.
    expect(told).toEqual(asked);
  }
  expect(line.Invoice).toMatchObject(entered);
});

test.each<[string, TestItem, Partial<Step>, there: RegExp]>([
  ['of the line, in its units', {}, {}, /^2\s+6\b/],
  ['in a state', twoStates, { at: 0 }, /^1\b/],
  ['in pieces', chicken, { isOfPieces: true }, /^12\b/],
  ['which may be nothing', { VanQty: 0 }, {}, /^0$/],
])('whoever enters too much hears how much there is %s', async (_, item, { at, isOfPieces }, there) => {
  const { app, voucher, lines } = await startVoucher([item]);
  const line = lines[0]!;
  const told: unknown[] = [];
  const settle = async ({ message, params }: Objection) => {
    told.push(message, ...params!);
    return false;
  };
  const enter = isOfPieces ? enterSoldPieces : enterSoldQuantity;
  const place = at === undefined ? undefined : line.Invoice.places[at];
  // 7000 is more than any of these items has, also the chicken with its weight of 6000 and its 12
  // pieces.
  await enter({ app, voucher, line, use: 'ItemQty', value: 7000, place }, { settle });
  expect(told).toEqual(['QtyOverVan', expect.stringMatching(there)]);
});

// Tries whole weights one after another and compares those that pass with the range that the
// refusals name. For 4 pieces of 11 and a tolerance of 0.15 the limits are 37.4 and 50.6, no whole
// numbers, so the check and the text have to round alike.
test('whoever types a wrong weight hears the weights that are right', async () => {
  const settings = { AllowChangeCWQty: 3 };
  for (const [pieces, ItemCWTolerance] of [
    [1, 0],
    [4, 0.15],
    [7, 0.15],
    [10, 0.1],
  ] as const) {
    const item = { ...chicken, ItemCWNominalQty: 11, ItemCWTolerance, VanCWQty: 12 };
    const { app, voucher, lines } = await startVoucher([item], { settings });
    const line = lines[0]!;
    const [right, told]: [number[], Set<unknown>] = [[], new Set()];
    // `add` returns the set, which is truthy, so the negation is false each time: the range is
    // noted and the weight refused in one go.
    const settle = async ({ details }: Objection) => !told.add(details?.ACCustomField8);
    // The highest limit is 121, for 10 pieces with 0.1, so both ends of each range lie within the
    // loop and some weights are refused.
    for (let value = 1; value < 200; value++) {
      // Put back before each try, because a weight that passed stays on the line and the next one
      // would be judged from there.
      voucher.enter(line, 'Invoice', { ItemCWQty: pieces, ItemQty: pieces * 11 });
      const entry = { app, voucher, line, use: 'ItemQty' as const, value };
      if (await enterSoldQuantity(entry, { settle })) right.push(value);
    }
    // Demands one single range from all the refusals, from the first weight that passed to the
    // last. Without tolerance both ends are the same: `11-11`.
    expect([...told]).toEqual([`${right[0]}-${right.at(-1)}`]);
  }
});

/** Sold in packs of two only. */
const packs = { ItemUnitID2: 2, ItemPackSize12: 2, DefaultSalesUnit: 2 };

// Each row holds the suggestion and what should be entered of it. In packs of two, 3 become 4; but
// 7 or 5 with only 5 on the van also end at 4, since 6 would not be there.
test.each<[string, suggested: number, TestItem, entered: number]>([
  ['as much as is suggested', 7, {}, 7],
  ['no more than there is', 7, { VanQty: 5 }, 5],
  ['in whole packs, rather one more', 3, { ...packs, VanQty: 5 }, 4],
  ['but none that is not there', 7, { ...packs, VanQty: 5 }, 4],
  ['also when the last pack is broken', 5, { ...packs, VanQty: 5 }, 4],
  ['no more than a line may hold', 70, { VanQty: 90 }, 20],
  ['nothing without a price', 7, { prices: null }, 0],
  ['nothing that is not sold', 7, { ViewInSales: 0 }, 0],
  ['services, of which there is no stock', 3, { ItemIsService: 1, VanQty: -1 }, 3],
])('%s', async (_, suggested, item, entered) => {
  // Only the rows with packs are held to whole units. The maximum holds for all of them but
  // matters only where 70 are suggested.
  const settings = { EnforceMinUnitPolicy: 'DefaultSalesUnit' in item ? 2 : 0, MaxQuantity: 20 };
  const { app, voucher, lines } = await startVoucher([item, {}], { settings });
  // This line has 9 but no suggestion. It should end at 0, which shows that filling also clears
  // what is not suggested.
  voucher.enter(lines[1]!, 'Invoice', { ItemQty: 9 });
  voucher.told.InvocieItemSuggestedQty = new Map([[1, suggested]]);
  // Whatever is objected to is turned down here, so the rows show what goes in without anybody's
  // consent.
  await fillInvoiceItemsSuggestedQty({ app, voucher }, () => true, { settle: async () => false });
  expect(lines.map(({ InvoiceItemQty }) => InvoiceItemQty)).toEqual([entered, 0]);
});
