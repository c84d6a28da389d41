import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { CustomerInfoController } from './CustomerInfoController.ts';

const ON_CREDIT = 'SELECT * FROM bfrdCustomer WHERE CustomerBalance > 0 AND CustomerCreditLimit > 0 LIMIT 1';

test('the card of a customer tells what he owes, with what was not sent yet, and what was last done by whom', async () => {
  const t = await startTestApp({ user: 'sami' });
  const [customer] = await t.rows<Customer>(ON_CREDIT);
  const { CustomerBalance: balance, CustomerCreditLimit: limit, CustomerID } = customer!;
  const document = (start: string, number: string, value: number, rest: object = {}) => ({
    [`${start}Type`]: 4,
    [`${start}Number`]: number,
    [`${start}StatusID`]: 'A',
    [`${start}TotalVal`]: value,
    CustomerID,
    ...rest,
  });
  await t.app.data.transaction(async (tx) => {
    await tx.insertData({ bfruInvoiceHeader: [document('Invoice', 'A', 100)] });
    await tx.insertData({ bfruInvoiceHeader: [document('Invoice', 'B', 900, { InvoiceStatusID: 'C' })] });
    await tx.insertData({ bfruInvoiceHeader: [document('Invoice', 'C', 900, { _IsUploaded: 1 })] });
    await tx.insertData({ bfruReceiptHeader: [document('Receipt', 'A', 30)] });
    await tx.updateData({
      bfrdDashboard: [
        { pk: { CustomerID, DashboardKey: 'LastInvoiceOwner' }, dt: { DashboardValue: '999' } },
        { pk: { CustomerID, DashboardKey: 'LastInvoiceValue' }, dt: { DashboardValueType: 'Float' } },
      ],
    });
  });
  await t.open('tolka-customerinfo', { CustomerID });
  const card = t.app.core.activePanel as CustomerInfoController;
  expect([card.CustomerInProcessBalance, card.creditLeft]).toEqual([70, limit - balance - 70]);
  const [invoice] = card.documents;
  expect(invoice).toMatchObject({ kind: 'Invoice', value: expect.any(Number), by: 'Sami Haddad' });
  expect(t.shown()).toContain(t.app.utils.moneyText(balance));
  expect(t.shown()).toMatch(/Visit .*? · you/);
});

test('of a customer out of use there is less to tell, of an unknown one nothing', async () => {
  const t = await startTestApp({ user: 'sami' });
  const [inactive] = await t.rows<{ CustomerID: number }>('SELECT CustomerID FROM bfrdCustomerInactive');
  await t.open('tolka-customerinfo', inactive!);
  expect(t.shown()).toContain('Last time');
  expect(t.shown()).not.toContain('Balance');
  await t.tap('backButton');
  await t.open('tolka-customerinfo');
  expect(t.message()).toBe('customerNotHere');
});

test('merchandisers see their own documents, of the visited customer unless said otherwise', async () => {
  const t = await startTestApp({ user: 'maya', role: 'merchandiser', hhType: 'KyMerchandising' });
  await t.visitCustomer();
  await t.open('tolka-customerinfo');
  const card = t.app.core.activePanel as CustomerInfoController;
  expect(card.documents.map(({ kind, value }) => [kind, typeof value])).toEqual([
    ['Order', 'number'],
    ['Distribution', 'undefined'],
    ['Pricing', 'undefined'],
  ]);
  expect(t.shown()).not.toContain('Balance');
  expect(card.customerData.CustomerID).toBe(t.app.core.getIntSetting('VisitCustomerID'));
});
