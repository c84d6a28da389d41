import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { viewerConfig } from './lastVoucher.ts';
import { type DocumentKind, type LastDocument, lastWork, type MadeDocument } from './lastWork.ts';

const [EARLIER, LATER] = ['20260301100000000', '20260302100000000'];
const told = {
  ...{ LastVisitDateTime: EARLIER, LastVisitOwner: 101 },
  ...{ LastInvoiceID: 7, LastInvoiceNumber: 'I7', LastInvoiceDate: EARLIER },
  ...{ LastDistributionNumber: 'D1', LastDistributionDate: EARLIER },
  // Without a date there was none.
  ...{ LastReturnID: 0, LastReturnNumber: null, LastReturnDate: '' },
};
const madeAt = (kind: DocumentKind, date: string): MadeDocument => ({ kind, date, type: 4, number: 'mine' });

test.each<[what: string, made: MadeDocument[], params: string | undefined, seen: string[]]>([
  ['what the company told', [], undefined, ['visit', 'Invoice I7 7', 'Distribution D1']],
  [
    'a newer one of this device',
    [madeAt('Invoice', LATER)],
    '{}',
    ['visit', 'Invoice mine', 'Distribution D1'],
  ],
  [
    'an older one is not the last',
    [madeAt('Invoice', '20260201100000000')],
    '{"LastInvoice":1}',
    ['Invoice I7 7'],
  ],
  ['the first return', [madeAt('Return', LATER)], '{"LastReturn":"1","LastVisit":0}', ['Return mine']],
])('%s', (_, made, params, seen) => {
  const { documents, visit } = lastWork(told, made, params);
  const texts = documents.map(({ id, kind, number }) => [kind, number, id].filter(Boolean).join(' '));
  expect([...(visit ? ['visit'] : []), ...texts]).toEqual(seen);
});

const of = (kind: DocumentKind): LastDocument => ({
  key: `last${kind}`,
  kind,
  number: '1',
  date: LATER,
  id: 1,
});

test("viewers get the header from the first row, a receipt what was paid in the company's currency", () => {
  const names = { CustomerDescLan1: 'Al Noor', VouTypeCode: 'RETURN' };
  const back = { ...names, ReturnType: 10, ReturnNumber: 'R1', ReturnTotalVal: 23, ReturnItemQty: 4 };
  expect(viewerConfig(of('Return'), { data: [{ ...back, ReturnInvoiceNumber: 'I1' }] })).toMatchObject({
    ...{ ReturnType: 10, ReturnNumber: 'R1', featureCode: 'IR' },
    LastReturnData: {
      ...{ isDashboardVou: 1, CustomerDescLan1: 'Al Noor', CustomerDescLan2: '', ReturnTotalVal: 23 },
      ...{ ReturnItemQty: 0, ReturnTaxVal: null, InvNumber: 'I1', ReturnDate: '02/03/2026' },
    },
    LastReturnStore: [{ ReturnItemQty: 4 }],
  });
  expect(viewerConfig(of('Return'), { data: [back] })).toMatchObject({ featureCode: 'R' });
  const payment = { ReceiptType: 3, ReceiptNumber: 'C1', CurrConvRate: 3.75, PaymentVal: 100 };
  expect(viewerConfig(of('Collection'), { data: [payment], data1: [{ InvoiceNumber: 'I1' }] })).toMatchObject(
    {
      ...{ ReceiptType: 3, ReceiptNumber: 'C1' },
      LastRecieptData: { ReceiptPaymentVal: 100, PaymentVal: null },
      LastRecieptStore: [{ TotalCurrencyValue: 375 }],
      LastRecieptInvoiceStore: [{ InvoiceNumber: 'I1' }],
    },
  );
  expect(viewerConfig(of('Order'), {})).toMatchObject({
    LastOrderData: { OrderNumber: null, VouTypeNameLan1: '', OrderItemQty: 0 },
    LastOrderStore: [],
  });
});

test('the company shows the last voucher, which then opens without a network as well; another one does not', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer('Old Palace Grocery');
  for (const isOnline of [true, false]) {
    t.isOnline = isOnline;
    await t.tap('lastInvoice');
    expect(t.shown()).toContain('This screen is not there yet');
    await t.tap('ok');
  }
  await t.tap('lastOrder');
  expect(t.message()).toBe('InvalidConnection');
});
