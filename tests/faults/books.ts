/**
 * The books of a salesman, added up from his documents alone. At every moment the device has to come to the same: what is in his van
 * and in his hand, and what the customer has had, has paid, owes and has paid in advance.
 */
import type { Company } from '../../sandbox/company.ts';
import type { App } from '../../src/app.ts';
import { exact } from '../../src/core/utils/numbers.ts';
import type { DeviceRow } from '../../src/data/sync/upload/documents.ts';
import { documentsAtCompany, documentsOnDevice } from './documents.ts';

const CASH = 1;
const CHEQUE = 2;
const ADVANCE_NOTE = 69;

export async function checkBooks(app: App, company: Company): Promise<void> {
  // The device has the last word about what the company may not have heard of.
  const documents = new Map([
    ...(await documentsAtCompany(company, ['salesman'])),
    ...(await documentsOnDevice(app)),
  ]);
  const rows = [...documents.values()].flat();
  const rowsOf = (name: string) => rows.filter(({ table }) => table === name).map(({ row }) => row);
  const sum = (all: readonly DeviceRow[], ...columns: string[]) =>
    exact(
      all.reduce((total, row) => total + columns.reduce((of, name) => of + Number(row[name] ?? 0), 0), 0),
    );

  const payments = rowsOf('bfruReceiptDetail');
  const paidBy = (type: number) => payments.filter(({ PaymentType }) => PaymentType === type);
  const money = exact(
    sum(payments, 'PaymentVal') -
      sum(paidBy(ADVANCE_NOTE), 'PaymentVal') +
      sum(rowsOf('bfruAdvanceNoteDetail'), 'PaymentVal'),
  );
  const goods = exact(
    sum(rowsOf('bfruInvoiceHeader'), 'InvoiceTotalVal') - sum(rowsOf('bfruReturnHeader'), 'ReturnTotalVal'),
  );
  const device = await deviceBooks(app);
  expectSame('cash', device.cash, sum(paidBy(CASH), 'PaymentVal'));
  expectSame('cheques', device.cheques, sum(paidBy(CHEQUE), 'PaymentVal'));
  expectSame(
    'goods in the van',
    device.van,
    exact(
      sum(rowsOf('bfruReturnDetail'), 'ReturnItemQty') - sum(rowsOf('bfruInvoiceDetail'), 'InvoiceItemQty'),
    ),
  );
  expectSame('what the customer has had', exact(money + device.owed - device.inAdvance), goods);
  if (device.least < -0.001)
    throw new Error(`More was paid than owed, or spent than there was: ${device.least}`);
}

async function deviceBooks({ data }: App) {
  const [books] = await data.transaction((tx) =>
    tx.getData<Record<'cash' | 'cheques' | 'inAdvance' | 'least' | 'owed' | 'van', number>, []>({
      text: `SELECT (SELECT TOTAL(TotalCashValue) FROM bfrdRemainingCashSettlement) AS cash,
        (SELECT TOTAL(TotalChecksValue) FROM bfrdRemainingCashSettlement) AS cheques,
        (SELECT TOTAL(OwnerItemQty) FROM bfrdOwnerItemQty) AS van,
        (SELECT TOTAL(InvoiceTotalVal - InvoicePaidVal - NewPaymentVal) FROM bfrdInvoiceAging) AS owed,
        (SELECT TOTAL(AdvanceNoteRemainingVal) FROM bfrdAdvanceNote) AS inAdvance,
        (SELECT MIN(v) FROM (SELECT InvoiceTotalVal - InvoicePaidVal - NewPaymentVal AS v FROM bfrdInvoiceAging
          UNION SELECT AdvanceNoteRemainingVal FROM bfrdAdvanceNote UNION SELECT 0)) AS least`,
    }),
  );
  return books!;
}

function expectSame(what: string, device: number, documents: number): void {
  if (Math.abs(device - documents) > 0.001)
    throw new Error(`The device has ${device} as ${what}, but its documents come to ${documents}`);
}
