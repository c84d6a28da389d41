/*
 * Plays counter sales and returns through a started test app and compares the stock table before
 * and after saving. Each test calls `open`, which starts its own app and hands back closures over
 * one voucher and one water line. `scan` puts boxes on that voucher, `save` books it and `stock`
 * reads the database, so a test has to read the stock first if it wants to compare.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { saveAgreed } from '../../../tests/faults/saveAgreed.ts';
import { addUnit } from './entries/addUnit.ts';
import { openVoucher } from './openVoucher.ts';
import { kindAtCounter } from './voucherKinds.ts';

/** Still water 600 ml, twelve to a box, and somebody who has come to the shop by himself. */
const WATER = 1013;
const BOX = 2;
const CUSTOMER = 101;

/** The cashier at her counter, with an open voucher for that customer. */
async function open(featureCode: string, settings = {}) {
  const t = await startTestApp({ user: 'carla', settings });
  const { app } = t;
  const { voucher } = (await openVoucher(app, kindAtCounter(featureCode), CUSTOMER))!;
  voucher.change({ invoiceType: 'cashInvoice' });
  const line = voucher.line(WATER)!;
  const code = line[`ItemUnitBarcode${BOX}`]!;
  // The code is looked up anew on each scan and the first match is taken. `settle` resolves to
  // false, so nothing here waits for a person.
  const scan = () =>
    addUnit({ app, voucher, ...voucher.linesWithCode(code)[0]! }, { settle: async () => false });
  const stock = async () =>
    (await t.rows(`SELECT OwnerItemQty FROM bfrdOwnerItemQty WHERE ItemID = ${WATER}`)).map((row) =>
      Number((row as { OwnerItemQty: number }).OwnerItemQty),
    );
  const save = async () => (await t.run(() => saveAgreed(app, voucher))).answer;
  return { t, app, line, save, scan, stock, voucher };
}

test('a box is found by its code, and by the further codes of its item', async () => {
  const { line, voucher } = await open('I');
  expect(voucher.linesWithCode(line.ItemUnitBarcode2!)).toEqual([{ line, unit: 2 }]);
  // This further code stands for unit 1, not the box, so the unit has to come from the matched
  // code and not from the line.
  expect(voucher.linesWithCode(`2${WATER}`)).toEqual([{ line, unit: 1 }]);
  expect(voucher.linesWithCode('nothing')).toEqual([]);
});

test('where the shop counts later, more is sold than there is, and the log names who has bought it', async () => {
  // 4 is not among the values 1 and 3 that hold sales to the stock, so `sellsBelowZero` is true.
  const { line, save, scan, stock, t } = await open('I', { ValidateStockOnPOSOperations: 4 });
  const [before] = await stock();
  // The `<=` gives one box too many even if the stock is a multiple of twelve: with 24 pieces it
  // scans at 0, 12 and 24, which sells 36.
  for (let sold = 0; sold <= before!; sold += 12) await scan();
  expect(await save()).toBeDefined();
  expect(await stock()).toEqual([before! - line.InvoiceItemQty]);
  expect(before! - line.InvoiceItemQty).toBeLessThan(0);
  expect(
    await t.rows(
      'SELECT HHActionID, HHLogCustomCharField1 FROM bfruHHUserLog WHERE HHActionID IN (21, 55) ORDER BY HHActionID',
    ),
  ).toEqual([21, 55].map((HHActionID) => ({ HHActionID, HHLogCustomCharField1: String(CUSTOMER) })));
});

test('else what was sold to somebody else meanwhile is not sold twice', async () => {
  const { app, save, scan, stock } = await open('I');
  await scan();
  // This has to come after the scan: the box went on the voucher under the old stock, and only the
  // save meets 5 pieces where 12 are needed.
  await app.data.transaction((tx) => tx.executeSql('UPDATE bfrdOwnerItemQty SET OwnerItemQty = 5'));
  expect(await save()).toBeUndefined();
  expect((await stock())[0]).toBe(5);
});

test('what comes back is put in its usual state without a question', async () => {
  const { line, save, scan, stock } = await open('R');
  const [before] = await stock();
  expect(await scan()).toBe('added');
  expect(await save()).toBeDefined();
  expect(line.DefaultReturnStatusID).toBe(0);
  expect((await stock())[0]).toBe(before! + 12);
});
