/** Whatever comes back, and whatever is sold with it: the papers say what was saved, to the cent. */
import { expect, test } from 'vitest';
import { createCompany } from '../../sandbox/company.ts';
import { setting, tableOf } from '../../sandbox/data.ts';
import { startTestApp, type TestApp } from '../../tests/app.ts';
import { Random } from '../../tests/faults/random.ts';
import { sumOf } from '../base/arrays.ts';
import type { Item } from '../data/tables/items.ts';
import type { Setting } from '../data/tables/settings.ts';
import type { SpecialDiscount } from '../data/tables/specialDiscounts.ts';
import { isToldOneByOne } from '../documents/places.ts';
import { openVoucher } from '../sales/model/openVoucher.ts';
import { readStamp } from '../sales/model/save/stamp.ts';
import { voucherRows } from '../sales/model/save/voucherRows.ts';
import type { Voucher } from '../sales/model/Voucher.ts';
import { type FeatureCode, kindOf } from '../sales/model/voucherKinds.ts';
import { openVoucherScreen, tapAll } from '../sales/voucher/testScreen.ts';
import type { PrintRow } from './printData.ts';
import type { PrintRecord } from './printedDocument.ts';
import { paperOf } from './testPaper.ts';

/**
 * paperOf gives undefined when nothing was printed. The `!` hides that from the compiler, so a
 * refused paper shows up as a TypeError where a caller destructures the result.
 */
const print = async (t: TestApp, record: PrintRecord) =>
  (await paperOf(t, () => t.app.printing.print(record, true)))!;

/** What a voucher would be saved as, and what names the return on it. */
async function savedAs({ app }: TestApp, voucher: Voucher, number: number) {
  // The stamp is read but nothing is saved here; the caller decides whether to print the rows as a
  // draft, insert them, or both.
  const stamped = await readStamp(app, voucher);
  if (!stamped.ok) throw new Error(stamped.message);
  // Each number is replaced by its type code and the number given, so RETURN with 1 becomes
  // RETURN1. Tests can then name a paper in advance, and rounds that save into the same data get
  // different numbers as long as their seeds differ.
  const numbers = Object.entries(stamped.stamp.numbers).map(([role, vou]) => [
    role,
    { ...vou, VouNumber: `${vou.VouTypeCode}${number}` },
  ]);
  const stamp = { ...stamped.stamp, numbers: Object.fromEntries(numbers) };
  // A voucher without a return has no such entry. The empty object then leaves the three fields of
  // the record undefined instead of throwing, which suits callers that only save an invoice.
  const { VouNumber, VouTypeCode, VouTypeID } = stamp.numbers.return ?? {};
  return {
    rows: voucherRows(voucher, stamp),
    record: { VoucherCode: VouTypeCode, VoucherType: VouTypeID, VoucherNumber: VouNumber },
  };
}

/**
 * The customer is taken from VisitCustomerID, or 0 when it is not set, so the tests call
 * `t.visitCustomer()` before they open a voucher.
 */
const open = async ({ app }: TestApp, featureCode: FeatureCode, isRequest = false): Promise<Voucher> =>
  (await openVoucher(app, kindOf(featureCode, isRequest), app.core.getIntSetting('VisitCustomerID', 0)))!
    .voucher;

// Any returns ---------------------------------------------------------------------------------------------------------

// To search for longer: ROUNDS=2000 npx vitest run printing/returns. To repeat a failure: SEED=… with its number.
const { ROUNDS = '60', SEED = '1' } = process.env;

/** Excise by the piece, by the box and by the value, and taxes of all sorts. */
function taxOddly(item: Item): void {
  // The rules overlap on purpose of the divisors: item 77 gets both excises, while item 6011 gets
  // neither, counts in its first unit because it is odd, and is taxed 0.155 because 6011 % 4 is 3.
  item.ItemTaxExciseVal = item.ItemID % 7 === 0 ? 0.37 : 0;
  item.ItemTaxExcisePer = item.ItemID % 11 === 0 ? 0.5 : 0;
  item.ItemTaxExciseUnitID = item.ItemID % 2 ? item.ItemUnitID1 : item.ItemUnitID2;
  item.ItemTax1 = [0, 0.05, 0.15, 0.155][item.ItemID % 4]!;
}

/** Some goods, some of them free, in any states. */
function fill(voucher: Voucher, part: 'Invoice' | 'Return', random: Random): void {
  // The lines are copied into an array to pick from. Those that isToldOneByOne names are left out,
  // because the loop enters bare quantities.
  const lines = [...voucher.lines].filter((line) => !isToldOneByOne(line));
  for (let count = 1 + random.below(4); count > 0; count--) {
    const line = random.pick(lines);
    // A quantity of 0 can be drawn, so a voucher may end up with nothing in this part. The same
    // line may also be picked more than once.
    const [ItemQty, BonusQty] = [random.below(40), random.pick([0, 0, 5])];
    const discounts = { ItemDiscountPer: random.pick([0, 0.1]), CashDiscountPer: random.pick([0, 0.033]) };
    voucher.enter(line, part, { ItemQty, BonusQty, ...discounts });
    // Places are picked only after the quantity has been entered. With no place, or the same one
    // twice, there is nothing to divide and the line stays as entered.
    const [some, more] = [random.pick(line[part].places), random.pick(line[part].places)];
    if (!some || !more || some === more) continue;
    // The two places together take exactly what was entered: of 10 pieces with 4 drawn here, 4 go
    // to the first place and 6 to the second, which also takes the whole bonus.
    const first = random.below(ItemQty + 1);
    voucher.take(line, part, some, { ItemQty: first });
    voucher.take(line, part, more, { ItemQty: ItemQty - first, BonusQty });
  }
}

/** What lines come to, with the totals of their header that say the same. */
const TOTALS = {
  ItemTotalValueWithoutBonus: 'TotalValueWithoutBonus',
  ItemTotalValue: 'TotalValue',
  ItemNetDiscount: 'TotalDiscount',
  ItemNetTax: 'TotalTax',
  ItemNetValue: 'NetValue',
};

/**
 * A null counts as 0, but a field that a row lacks becomes NaN, so a missing column fails the
 * comparison instead of passing unnoticed.
 */
const sum = (rows: readonly PrintRow[], field: string) => sumOf(rows, (row) => Number(row[field]));

test('papers of returns say what was saved, and so do their drafts', async () => {
  const company = createCompany();
  // The taxes are changed in the company's data before the app starts with it, so entry, saving
  // and printing all work with the same odd rates.
  company.change((data) => tableOf<Item>(data, 'bfrdItem').forEach(taxOddly));
  const t = await startTestApp({ user: 'sami', company });
  await t.visitCustomer();
  const { data, printing, tolka } = t.app;
  const seen = { alone: 0, withInvoice: 0 };
  // Both values are texts from the environment and need Number, or the plus would join them. By
  // default the seeds run from 1 to 60.
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    // Each seed has a generator of its own, so its draws do not depend on how many rounds went
    // before.
    const random = new Random(seed);
    const settings = tolka.setting as Map<string, Setting>;
    // The rounding is changed in the running app before the voucher is opened, so that the voucher
    // and its papers are worked out with the same setting.
    settings.set('MoneyRound', setting('MoneyRound', random.pick([0, 2, 3])) as Setting);
    const voucher = await open(t, random.pick(['R', 'IR']), random.isOnceIn(4));
    for (const part of voucher.kind.parts) fill(voucher, part as 'Invoice' | 'Return', random);
    const { totals } = voucher;
    // Without returned goods there is no return to compare. Such a round is not counted in `seen`
    // either.
    if (totals.ReturnTotalQty === 0) continue;
    const { record, rows } = await savedAs(t, voucher, seed);
    // The draft is printed before the rows are inserted, and gets the same rows through its
    // callback. Printed after the insert, it could find the saved return and would prove nothing
    // about drafts.
    const draft = await paperOf(t, () => printing.printDraft(record, (tx) => tx.insertData(rows)));
    await data.transaction((tx) => tx.insertData(rows));
    const { printData } = await print(t, record);

    const why = `seed ${seed}`;
    // A return by itself has an empty InvoiceHeader, so `invoice` is undefined and its value is
    // taken as 0 below.
    const [header, invoice] = [printData.ReturnHeader![0]!, printData.InvoiceHeader![0]];
    const [returned, sold] = [totals.ReturnItemTotalVal, totals.InvoiceItemTotalVal];
    // These two must match exactly, without any tolerance. The seed goes along as the message, so
    // a failure can be repeated.
    expect([header.ReturnNetValue, invoice?.InvoiceNetValue ?? 0], why).toEqual([returned, sold]);
    // The difference is what was sold less what came back, and may be negative: 30 sold and 50
    // returned makes -20.
    if (invoice) expect(header.InvRetNetValue, why).toBeCloseTo(sold - returned, 6);
    for (const document of invoice ? ['Return', 'Invoice'] : ['Return']) {
      const total = document === 'Return' ? header : invoice!;
      // The paper has its lines in two forms, and a layout may show either, so both have to add up
      // to the same totals.
      for (const lines of ['Detail', 'DetailWithBonusLine'].map((name) => printData[document + name]!)) {
        // The cast only satisfies the compiler; at run time the key is ReturnTotalQty or
        // InvoiceTotalQty.
        expect(sum(lines, 'ItemTotalQty'), why).toBe(totals[`${document as 'Return'}TotalQty`]);
        // For a return, the ItemNetTax of its lines is compared with ReturnTotalTax in the header,
        // and so on. Adding fractions leaves tiny binary errors, hence the comparison to six
        // decimals.
        for (const [ofLines, name] of Object.entries(TOTALS))
          expect(sum(lines, ofLines), `${why}: ${document}${name}`).toBeCloseTo(
            total[document + name] as number,
            6,
          );
      }
    }
    expect(draft!.printData.ReturnDetailWithBonusLine, why).toEqual(printData.ReturnDetailWithBonusLine);
    seen[invoice ? 'withInvoice' : 'alone']++;
  }
  // With 60 rounds, returns alone and returns with an invoice must each occur more than 12 times.
  // Otherwise the loop could pass while hardly testing one of them.
  expect(Math.min(...Object.values(seen))).toBeGreaterThan(Number(ROUNDS) / 5);
}, 3_600_000);

// The papers ----------------------------------------------------------------------------------------------------------

const AT_ONCE = 1;
/**
 * Like AT_ONCE, a value for the customer's PaymentMethodID.
 */
const ON_CREDIT = 3;

// The layouts stand in the order return, delivery note, request. Mode 2 depends on how the
// customer pays: on credit it gives the layouts of mode 1, at once those of mode 3.
test.each([
  { mode: 1, pays: AT_ONCE, layouts: [2, 59, 53] },
  { mode: 2, pays: ON_CREDIT, layouts: [2, 59, 53] },
  { mode: 2, pays: AT_ONCE, layouts: [43, 43, 43] },
  { mode: 3, pays: ON_CREDIT, layouts: [43, 43, 43] },
])('returns, their delivery notes and requests: %o', async ({ mode, pays, layouts }) => {
  const t = await startTestApp({
    user: 'sami',
    settings: { ReturnPrintMode: mode, QRCodeFormat: '{VoucherNumber}', QRCodeValue: 2 },
  });
  await t.visitCustomer();
  const { core, data, printing } = t.app;
  // A placeholder cannot stand for a column name, so the name is put into the statement itself.
  // There is no WHERE: all customers change, the visited one among them.
  const change = (column: string, value: number) =>
    data.transaction((tx) => tx.executeSql(`UPDATE bfrdCustomer SET ${column} = ?`, [value]));
  // This comes before the vouchers are opened, so that they already belong to a customer who pays
  // this way.
  await change('PaymentMethodID', pays);
  const give = async (isRequest: boolean) => {
    const voucher = await open(t, 'R', isRequest);
    voucher.enter(voucher.line(6011)!, 'Return', { ItemQty: 3 });
    return savedAs(t, voucher, 1);
  };
  const [returned, request] = [await give(false), await give(true)];
  const draft = await paperOf(t, () =>
    printing.printDraft(request.record, (tx) => tx.insertData(request.rows)),
  );
  // Rows are grouped by table, and the spread keeps only the request's rows for a table that both
  // name. It works because a return and a request go to different tables.
  await data.transaction((tx) => tx.insertData({ ...returned.rows, ...request.rows }));
  const paper = await print(t, returned.record);
  // The note is no document of its own: it is the same saved return, asked for with another flag.
  const note = await print(t, { ...returned.record, IsDeliveryNote: 1 });
  const requested = await print(t, request.record);
  expect([paper, note, requested].map(({ LayoutDocID }) => LayoutDocID)).toEqual(layouts);
  // A draft of a request has this layout in all four cases, even where the saved request is
  // printed with 43.
  expect(draft!.LayoutDocID).toBe(53);
  // Nobody limits how often a request is printed.
  expect([paper.isOriginal, requested.isOriginal]).toEqual([1, undefined]);

  // The date is compared exactly, so the test's clock must not move between giving the return and
  // this line.
  const ReturnDate = core.getDate();
  expect(paper.printData.ReturnHeader).toMatchObject([{ ReturnDate }]);
  expect(paper.printData.EReturnQRCode).toMatchObject([{ VoucherDate: ReturnDate, QRCodeData: 'RETURN1' }]);
  // With this direction the code's row is still there, but its data is empty. The change comes
  // last because it would affect the earlier papers too.
  await change('CustomerSalesDirectionID', 3);
  expect((await print(t, returned.record)).printData.EReturnQRCode).toMatchObject([{ QRCodeData: '' }]);
});

test('a return names the invoice that its goods were sold with', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  const give = async (featureCode: FeatureCode, part: 'Invoice' | 'Return', ItemQty: number) => {
    const voucher = await open(t, featureCode);
    voucher.enter(voucher.line(6011)!, part, { ItemQty });
    const { record, rows } = await savedAs(t, voucher, 1);
    await t.app.data.transaction((tx) => tx.insertData(rows));
    return record;
  };
  const InvoiceDate = t.app.core.getDate();
  await give('I', 'Invoice', 12);
  // The return has to be later than the invoice, so that the invoice counts as an earlier sale.
  await t.wait(60_000);
  const { printData } = await print(t, await give('MULR', 'Return', 5));
  // ItemSoldQty is 5, the quantity that came back, although the invoice was for 12.
  expect(printData).toMatchObject({
    ReturnHeader: [{ InvoiceRefNumber: 'CASHINV1' }],
    ReturnDetail: [{ ItemLastInvoiceNumber: 'CASHINV1', ItemLastInvoiceDate: InvoiceDate }],
    ReturnInvoiceDetail: [{ InvoiceNumber: 'CASHINV1', InvoiceDate, ItemSoldQty: 5 }],
    // None was made with it.
    InvoiceHeader: [],
  });
});

test('the credit note for a discount says what is given back, and for which invoice', async () => {
  const { t, screen } = await openVoucherScreen();
  await t.run(() => screen.voucher.enter(screen.voucher.line(4011)!, 'Invoice', { ItemQty: 12 }));
  await tapAll(t, 'Next', 'Next', 'confirm', 'Next', 'yes');
  // Only goods were sold, yet a row is found among the returns: the discount is saved as a credit,
  // and its value is what the note must show.
  const [saved] = await t.rows<{ ReturnTotalVal: number }>('SELECT * FROM bfruReturnHeader');
  const record = { VoucherCode: 'DISCOUNTCN', VoucherType: 80, VoucherNumber: 'DCN00001' };
  const { printData, ...request } = await print(t, record);
  // The request carries the number of the invoice, while the note's own number appears only in the
  // printed data.
  expect(request).toMatchObject({ LayoutDocID: 214, VouNumber: 'INV00007' });
  const note = { InvoiceNumber: 'INV00007', CNTotalVal: saved!.ReturnTotalVal };
  expect(printData).toMatchObject({
    DiscountCreditNoteHeader: [{ ...note, VoucherNumber: 'DCN00001' }],
    DiscountCreditNotDetail: [{ ...note, ItemNameLan1: expect.stringMatching('Tuna') }],
  });
});

// The first entry is both the title of the case and the VoucherCode to print; the taps lead
// through the screen, and the last entry is what the paper must contain.
test.each([
  [
    'Item Discount',
    44,
    ['Item', ['ItemQty', 'Black tea'], '3', '1', 'ok'],
    { bfruSpecialDiscountItem: [{ ItemQty: 372, ItemQtyStr: '10/1/0' }] },
  ],
  [
    'Invoice Discount',
    45,
    ['Invoice', 'SpecialDiscountInvoiceDiscountVal', '9', 'ok'],
    { bfruSpecialDiscount: [{ SpecialDiscountInvoiceDiscountVal: 9 }] },
  ],
  [
    'Promotion Discount',
    46,
    [
      ['ProQty', 'Orange juice'],
      '2',
      '4',
      'ok',
      ['SelectProItem', 'Orange juice'],
      ['ItemQtyAdd', 'Black tea'],
    ],
    {
      bfruSpecialDiscountPromotion: [{ PromotionQty: 24, ProDescLan1: 'Orange juice: 12 + 3' }],
      bfruSpecialDiscountPromotionItem: [{ ItemNameLan1: expect.stringMatching('Black tea') }],
      SpecialDiscountPromotionsItemsDetail: [{ StandardPromotionID: 1, ItemID: 6011 }],
    },
  ],
])('%s: the paper says what was granted, and to whom', async (VoucherCode, layout, taps, expected) => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-specialdiscount');
  // A tap is a text, or a pair such as ItemQty and Black tea that also names the row. The cast
  // only quiets the compiler about this mixture.
  await tapAll(t, ...(taps as string[]), 'Confirm', 'yes');
  // The discount gets its Guid when it is saved, so it is read back here to serve as the
  // VoucherNumber.
  const [saved] = await t.rows<SpecialDiscount>('SELECT * FROM bfruSpecialDiscount');
  const { CustomerID, SpecialDiscountGuid, SpecialDiscountTypeID } = saved!;
  const record = { VoucherCode, VoucherType: SpecialDiscountTypeID, VoucherNumber: SpecialDiscountGuid };
  const { LayoutDocID, printData } = await print(t, record);
  expect(LayoutDocID).toBe(layout);
  expect(printData).toMatchObject(expected);
  // The paper writes the second word small: Item Discount is printed as Item discount.
  const SpecialDiscountTypeDescLan1 = VoucherCode.replace('Discount', 'discount');
  expect(printData.bfruSpecialDiscount).toMatchObject([
    { SpecialDiscountTypeDescLan1, CustomerID, PrintDate: t.app.core.getDate() },
  ]);
});
