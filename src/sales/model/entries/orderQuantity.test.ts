/*
 * Runs a table of cases through enterOrderQuantity, each on a fresh voucher with one line. A case
 * may fill the line beforehand, then enters one quantity and compares both what the user was told,
 * in order, and what the order holds afterwards. The asker notes every objection and agrees to
 * notices and approvals, so a plain refusal leaves the line as it was.
 */
import { expect, test } from 'vitest';
import { MinIntValue } from '../../../core/utils/units.ts';
import type { Objection } from '../../../ui/asking/agree.ts';
import type { PartEntries } from '../lines.ts';
import { startVoucher, type TestItem } from '../testVoucher.ts';
import { enterOrderQuantity, type OrderedUse } from './orderQuantity.ts';

interface Case {
  featureCode?: string;
  item?: TestItem;
  settings?: Record<string, string | number>;
  before?: Partial<PartEntries>;
  use?: OrderedUse;
  value: number;
  /** What the user is told or asked; he agrees to what can be agreed to. */
  asked?: string[];
  /**
   * Only the fields named here are compared; others may hold anything.
   */
  entered: Partial<PartEntries>;
}

/**
 * Mode 1 takes the order silently, 2 tells the user, 3 asks for an approval and 4 refuses.
 */
const over = (SalesOrderWHStockValidationMode: number) => ({ settings: { SalesOrderWHStockValidationMode } });
/**
 * Each piece brings 250 of weight, so 4 pieces enter 1000. Quota and warehouse are compared with
 * the pieces, not with that weight.
 */
const chicken = { IsCWItem: 1, ItemCWNominalQty: 250 } as const;

/** The warehouse has 12. */
const cases: Record<string, Case> = {
  'all that the warehouse has': { ...over(4), value: 12, entered: { ItemQty: 12 } },
  'with the bonus it is too much': {
    ...over(4),
    before: { ItemQty: 10 },
    use: 'BonusQty',
    value: 3,
    asked: ['ExceedWHQty'],
    entered: { ItemQty: 10, BonusQty: 0 },
  },
  'the rest as a bonus': {
    ...over(4),
    before: { ItemQty: 10 },
    use: 'BonusQty',
    value: 2,
    entered: { BonusQty: 2 },
  },
  'more, after a word': { ...over(2), value: 20, asked: ['ExceedWHQty'], entered: { ItemQty: 20 } },
  'more, as a supervisor allows': { ...over(3), value: 20, asked: ['EXDWHQTY 20'], entered: { ItemQty: 20 } },
  'more, which nobody minds': { ...over(1), value: 20, entered: { ItemQty: 20 } },
  'a price can be asked for any quantity': {
    ...over(4),
    featureCode: 'QUO',
    value: 20,
    entered: { ItemQty: 20 },
  },
  'without a limit': { ...over(4), item: { WHQty: MinIntValue }, value: 20, entered: { ItemQty: 20 } },
  'over the quota': {
    item: { QuotaQty: 5 },
    before: { BonusQty: 2 },
    value: 4,
    asked: ['EXDQUOTAQTY 6'],
    entered: { ItemQty: 4 },
  },
  'only given with promotions': {
    item: { ItemKindID: 2 },
    value: 1,
    asked: ['CantSellPromotedItem'],
    entered: { ItemQty: 0 },
  },
  'no price': { item: { prices: null }, value: 1, asked: ['ItemIsBlock'], entered: { ItemQty: 0 } },
  'no price any more, and taken off': {
    item: { prices: null },
    before: { ItemQty: 3 },
    value: 0,
    entered: { ItemQty: 0 },
  },
  'pieces have their usual weight': {
    item: chicken,
    use: 'ItemCWQty',
    value: 4,
    entered: { ItemCWQty: 4, ItemQty: 1000 },
  },
  'a bonus that is approved each time': {
    settings: { EnableUserDefineBonus: 2 },
    use: 'BonusQty',
    value: 1,
    asked: ['BONUSQTY 1'],
    entered: { BonusQty: 1 },
  },
  'no bonus of this item': {
    item: { AllowChangeBonus: 0 },
    use: 'BonusQty',
    value: 1,
    asked: ['CantEditBouns'],
    entered: { BonusQty: 0 },
  },
  'no bonus by weight': {
    settings: { EnableUserDefineBonus: 4 },
    item: chicken,
    use: 'ItemBonusCWQty',
    value: 1,
    asked: ['BonusNotAllowedForCWItems'],
    entered: { ItemBonusCWQty: 0 },
  },
};

test.each(Object.entries(cases))('%s', async (_, { item, before = {}, use = 'ItemQty', value, ...of }) => {
  const { featureCode = 'O', settings = {}, asked = [], entered } = of;
  // The item comes after the 12, so a case can put its own stock in place of it, such as
  // MinIntValue for no limit.
  const { app, voucher, lines } = await startVoucher([{ WHQty: 12, ...item }], { featureCode, settings });
  const line = lines[0]!;
  // Entered directly, past the checks of enterOrderQuantity: that is how a line without a price
  // can already have 3.
  voucher.enter(line, 'Order', before);
  const told: string[] = [];
  const settle = async ({ approval, details, isNotice, message }: Objection) => {
    // An approval is noted with its quantity, which includes what stands beside it: 4 on top of a
    // bonus of 2 gives 'EXDQUOTAQTY 6'.
    told.push(approval ? `${approval} ${details?.ACCustomField8}` : message);
    return isNotice === true || approval !== undefined;
  };
  await enterOrderQuantity({ app, voucher, line, value, use }, { settle });
  // The whole list has to match, so a case without `asked` also proves that nobody was disturbed.
  expect(told).toEqual(asked);
  expect(line.Order).toMatchObject(entered);
});
