/** What a supervisor has allowed is what she was asked for, or less. */
import { expect, test } from 'vitest';
import type { TestApp } from '../../../../tests/app.ts';
import { enterDiscount, enterVoucherDiscount } from '../../model/entries/discountRules.ts';
import { enterPrices, enterRate } from '../../model/entries/linePrices.ts';
import { enterOrderQuantity } from '../../model/entries/orderQuantity.ts';
import { enterReturnedQuantity } from '../../model/entries/returnedQuantity.ts';
import { enterSoldPieces, enterSoldQuantity } from '../../model/entries/soldQuantity.ts';
import type { Line } from '../../model/lines.ts';
import { PRICES, startPrices } from '../../model/unitPrices.ts';
import type { PricedPart } from '../../model/voucherKinds.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { openVoucherScreen, screenOf } from '../testScreen.ts';

/**
 * Gets the screen that is open when the step starts, and allow, for steps that need approvals
 * given midway. What it returns is awaited, not looked at.
 */
type Step = (screen: InvoiceController, t: TestApp, allow: () => Promise<void>) => unknown;

const WATER = 'Still water 600 ml';
const CHICKEN = 'Whole chicken';
/**
 * Looked up by name in each step, because a restart or a reopened order may bring another voucher
 * with other line objects.
 */
const lineOf = ({ voucher }: InvoiceController, name = WATER): Line =>
  [...voucher.lines].find(({ ItemNameLan1 }) => ItemNameLan1 === name)!;

/** As a share of what the price list says. */
const price =
  (share: number, part: PricedPart = 'Invoice', name = WATER): Step =>
  (screen) => {
    const line = lineOf(screen, name);
    // The share is taken of the start prices, not of what was entered before: price(0.8) after
    // price(0.7) means 80% of the list, not 56%. One price is typed for each unit that the item
    // has.
    const listed = startPrices(line, part, screen.voucher.terms);
    const typed = PRICES.slice(0, line.NumberOfUnits).map((unit) => listed[unit]! * share);
    return enterPrices({ ...screen.entry(line, typed), part }, screen.asker);
  };
const discount =
  (value: number): Step =>
  (screen) =>
    enterDiscount(
      { ...screen.entry(lineOf(screen), value), part: 'Invoice', discount: 'ItemDiscount', isAmount: false },
      screen.asker,
    );
/**
 * Without isAmount the value is a share: onAll(0.1) takes off a tenth, onAll(1, true) one unit of
 * money.
 */
const onAll =
  (value: number, isAmount = false): Step =>
  ({ app, asker, voucher }) =>
    enterVoucherDiscount({ app, voucher, part: 'Invoice', isAmount, value }, asker);
const tax =
  (value: number): Step =>
  (screen) =>
    enterRate({ ...screen.entry(lineOf(screen), value), part: 'Invoice', rate: 'ItemTaxPer' }, screen.asker);
const sell =
  (value: number, use: 'ItemQty' | 'BonusQty' = 'ItemQty', name = WATER): Step =>
  (screen) =>
    enterSoldQuantity({ ...screen.entry(lineOf(screen, name), value), use }, screen.asker);
const sellPieces =
  (value: number): Step =>
  (screen) =>
    enterSoldPieces({ ...screen.entry(lineOf(screen, CHICKEN), value), use: 'ItemQty' }, screen.asker);
const takeBack =
  (value: number): Step =>
  (screen) =>
    enterReturnedQuantity({ ...screen.entry(lineOf(screen), value), use: 'ItemQty' }, screen.asker);
/**
 * The next step gets its screen from screenOf, so a voucher must be open again after signing in.
 */
const restart: Step = async (_, t) => {
  await t.restart();
  await t.signIn('sami');
};
/** As far as the last question, which he answers with no. */
const save: Step = async (screen, t, allow) => {
  // The page is noted before the tap, since the tap may turn it. The loop ends when Next was
  // tapped on the summary and a message stands open. If an approval came up instead, allow gives
  // it and the next round looks again.
  for (let last = ''; last !== 'summary' || !t.message(); await allow()) {
    last = screen.page!.name;
    await t.tap('Next');
  }
  // With no as the answer the voucher stays open, so later steps can go back, change it and try
  // once more.
  await t.tap('no');
};
const order =
  (value: number): Step =>
  (screen) =>
    enterOrderQuantity({ ...screen.entry(lineOf(screen), value), use: 'ItemQty' }, screen.asker);
/**
 * Never calls allow, so a case can use it only where everything has been approved by then.
 */
const saveAndEdit: Step = async (screen, t) => {
  while (screen.page!.name !== 'summary') await t.tap('Next');
  for (const key of ['Next', 'yes']) await t.tap(key);
  // The query names no order: it serves as long as a case keeps to a single one.
  const [saved] = await t.rows<{ OrderNumber: string }>('SELECT OrderNumber FROM bfruOrderHeader');
  await t.open('sales-invoice', { featureCode: 'O', OrderType: 1, OrderNumber: saved!.OrderNumber });
};
const goBack: Step = (_, t) => t.tap('backButton');

/** Does it, and answers for what a supervisor was asked meanwhile. She allows everything. */
async function askedFor(t: TestApp, step: Step): Promise<string> {
  const asked: string[] = [];
  const allow = async () => {
    // The active dialog is read again after each approval, since one step can raise several cards
    // in a row. Any other kind of dialog ends the loop and is left open.
    for (let dialog = t.app.core.getActiveModal(); dialog?.type === 'accesscard'; ) {
      const { ACTransCode } = dialog.config as { ACTransCode: string };
      asked.push(ACTransCode);
      await t.approve(ACTransCode);
      dialog = t.app.core.getActiveModal();
    }
  };
  const work = () => step(screenOf(t), t, allow);
  // The listed steps tap or restart the app themselves and are awaited directly; the others call
  // the model and go through t.run. They are told apart by identity, so a step made by a call,
  // such as sell(24), would not be recognised in this list.
  await ([goBack, restart, save, saveAndEdit].includes(step) ? work() : t.run(work));
  // Cards raised by a step inside t.run are answered only here, so t.run has to return while they
  // are open.
  await allow();
  // A message still open is added to the codes, so one that the case does not expect makes it
  // fail.
  return [...asked, ...(t.message() ? [t.message()] : [])].join(' ');
}

/**
 * What is expected of a step is the codes asked for, joined by spaces, or an empty string where
 * nobody had to be asked.
 */
type Case = { featureCode?: string; settings?: Record<string, number>; steps: [Step, asked: string][] };

/**
 * The steps of a case build on each other, so their order matters. In the first, 0.7 of the price
 * is approved for 24 pieces: 0.8 then passes, 0.6 asks again, and after the restart 0.7 passes
 * because 0.6 was allowed. A price of 1.1 lies on the other side of the list price and asks anew.
 * With it 12 and 24 pieces pass, but 36 are more than was approved. Discounts and bonuses follow
 * the same pattern; ceilings and restrictions are also checked on saving, so there the code
 * appears at save.
 */
const cases: Record<string, Case> = {
  'a price': {
    settings: { EnableUserDefineItemPrice: 2 },
    steps: [
      [sell(24), ''],
      [price(0.7), 'CHNGITMPRICE'],
      [price(0.8), ''],
      [price(0.6), 'CHNGITMPRICE'],
      [restart, ''],
      [price(0.7), ''],
      [price(1.1), 'CHNGITMPRICE'],
      [sell(12), ''],
      [sell(24), ''],
      [sell(36), 'CHNGITMPRICE'],
    ],
  },
  'a price by weight': {
    settings: { EnableUserDefineItemPrice: 2 },
    steps: [
      [sellPieces(2), ''],
      [price(0.9, 'Invoice', CHICKEN), 'CHNGITMPRICE'],
      [sellPieces(1), ''],
      [sellPieces(2), ''],
      [sellPieces(3), 'CHNGITMPRICE'],
    ],
  },
  'a price beyond its limits': {
    settings: { EnableUserDefineItemPrice: 4 },
    steps: [
      [(screen) => Object.assign(lineOf(screen).selling!, { PListMinSellPrice1: 0.5 }), ''],
      [sell(1), ''],
      [price(0.1), 'EXDITMPRCMINMAX'],
      [price(0.2), ''],
      [sell(24), 'EXDITMPRCMINMAX'],
    ],
  },
  'what is sold, not what comes back': {
    featureCode: 'IR',
    settings: { EnableUserDefineItemPrice: 2 },
    steps: [
      [sell(24), ''],
      [price(1.1), 'CHNGITMPRICE'],
      [takeBack(24), ''],
      [price(1.1, 'Return'), 'CHNGITMPRICE'],
      [price(1.05), ''],
    ],
  },
  'a discount on a line': {
    settings: { EnableUserDefineClassDiscount: 2 },
    steps: [
      [sell(24), ''],
      [discount(0.1), 'CHNGITMDISCOUNT'],
      [discount(0.05), ''],
      [discount(0.2), 'CHNGITMDISCOUNT'],
      [sell(25), 'CHNGITMDISCOUNT'],
    ],
  },
  'a discount on everything': {
    settings: { EnableUserDefineClassDiscount: 2 },
    steps: [
      [sell(24), ''],
      [onAll(0.1), 'CHNGINVDISCOUNT'],
      [onAll(0.05), ''],
      [onAll(1, true), 'CHNGINVDISCOUNT'],
      [onAll(0), ''],
    ],
  },
  'a discount over its ceiling, which grows with the goods': {
    settings: { MaxClassDiscountVal: 1 },
    steps: [
      [sell(24), ''],
      [onAll(0.1), 'BREAKVALDESCMAX'],
      [save, ''],
      [goBack, ''],
      [sell(12), ''],
      [save, ''],
      [goBack, ''],
      [sell(36), ''],
      [save, 'BREAKVALDESCMAX'],
      [save, ''],
    ],
  },
  'a share over its ceiling': {
    settings: { MaxClassDiscountPer: 0.05 },
    steps: [
      [sell(24), ''],
      [onAll(0.1), 'BREAKPERDESCMAX'],
      [sell(7, 'ItemQty', 'Still water 200 ml'), ''],
      [save, 'BREAKPERDESCMAX'],
      [goBack, ''],
      [sell(23), ''],
      [save, ''],
    ],
  },
  'a tax': {
    steps: [
      [sell(24), ''],
      [tax(0.05), 'CHNITMTAX'],
      [tax(0.1), ''],
      [tax(0), 'CHNITMTAX'],
    ],
  },
  'a bonus': {
    settings: { EnableUserDefineBonus: 2 },
    steps: [
      [sell(3, 'BonusQty'), 'BONUSQTY'],
      [sell(2, 'BonusQty'), ''],
      [sell(4, 'BonusQty'), 'BONUSQTY'],
      [sell(4, 'BonusQty', 'Still water 200 ml'), 'BONUSQTY'],
    ],
  },
  'an order that is changed later': {
    featureCode: 'O',
    settings: { EnableUserDefineItemPrice: 2, EnableUserDefineClassDiscount: 2 },
    steps: [
      [order(24), ''],
      [price(0.8, 'Order'), 'CHNGITMPRICE'],
      [saveAndEdit, ''],
      [order(12), ''],
      [price(0.9, 'Order'), ''],
      [order(24), ''],
      [order(36), 'CHNGITMPRICE'],
      [price(0.8, 'Order'), 'CHNGITMPRICE'],
      [saveAndEdit, ''],
      [order(36), ''],
      [async (_, t) => expect(await t.rows('SELECT 1 FROM bfruACReason')).toHaveLength(2), ''],
    ],
  },
  'a sale to somebody who may not buy': {
    steps: [
      [({ voucher: { terms } }) => Object.assign(terms, { restrictions: [{ RestrictionSales: 7 }] }), ''],
      [sell(24), ''],
      [save, 'ALLOWSALES'],
      [save, ''],
      [sell(12), ''],
      [save, ''],
      [sell(36), ''],
      [save, 'ALLOWSALES'],
      [sell(1, 'ItemQty', 'Still water 200 ml'), ''],
      [save, 'ALLOWSALES'],
      [({ voucher }) => voucher.change({ invoiceType: 'creditInvoice' }), ''],
      [save, 'ALLOWSALES'],
    ],
  },
};

test.each(Object.entries(cases))('%s', async (_, { featureCode = 'I', settings, steps }) => {
  // Only t is kept, since steps may replace the screen; askedFor fetches the current one each
  // time.
  const { t } = await openVoucherScreen({ featureCode }, settings);
  const asked: string[] = [];
  for (const [step] of steps) asked.push(await askedFor(t, step));
  // Compared after the last step, so that a failure shows the answers of the whole sequence and
  // not just the first that differs.
  expect(asked).toEqual(steps.map(([, expected]) => expected));
});
