import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

test('home leads to what the company refused and why, and from there it is sent again', async () => {
  const t = await startTestApp({ user: 'sami' });
  t.company.refuse('REC00018', 'Customer is closed');
  const [customer] = await t.rows<{ CustomerID: number }>('SELECT CustomerID FROM bfrdCustomer ORDER BY Id');
  await t.app.tolka.saveDocument(async (_, save) => {
    const { VouNumber, VouTypeID } = await save.takeNumber('RECEIPT');
    const { CustomerID } = customer!;
    const receipt = { ReceiptType: VouTypeID, ReceiptNumber: VouNumber, ReceiptDate: save.date };
    await save.insertData({ bfruReceiptHeader: [{ ...receipt, CustomerID, ReceiptTotalVal: 38.5 }] });
    return true;
  });
  await t.run(() => t.app.sync.fullUpload());
  await t.wait(60_000);
  expect(t.shown()).toContain('Refused by the company: 1');

  await t.tap('refused');
  expect(t.shown()).toContain('Receipt REC00018 38.50 SAR Al Noor Grocery');
  expect(t.shown()).toContain('Customer is closed');
  await t.tap('retry');
  expect(t.shown()).toContain('REC00018');

  t.company.refuse('REC00018');
  await t.tap('retry');
  expect(t.shown()).toContain('The company has taken everything');
  await t.tap('backButton');
  expect(t.shown()).toContain('Everything is sent');
});
