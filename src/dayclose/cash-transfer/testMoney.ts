/** The money of two salesmen, for tests. */
import { tableOf } from '../../../sandbox/data.ts';
import type { Role } from '../../../sandbox/demo/owners.ts';
import type { TestApp } from '../../../tests/app.ts';
import type { HeldPayment, RemainingCash } from '../../data/tables/journey.ts';
import { type Phones, two } from '../../documents/handshake/testPhones.ts';

/**
 * The value fills both total columns, so they agree by default. `more` is spread last and
 * therefore overrides any default, which is how the cheques below get their BankID and due date.
 */
export const payment = (
  PaymentType: number,
  PaymentNumber: string,
  value: number,
  VoucherNumber: string,
  more = {},
) => ({
  VoucherType: 9,
  VoucherNumber,
  PaymentType,
  PaymentNumber,
  PaymentDate: '20260301100000000',
  CurrencyID: 1,
  TotalPaymentValue: value,
  TotalCurrencyValue: value,
  PaymentInfo: null,
  BankID: null,
  BankBranchID: null,
  BankAccountID: null,
  CheckDueDate: null,
  CreditCardTypeID: null,
  CommissionRatio: 0,
  CommissionValue: 0,
  ...more,
});

/** What each of them has collected yesterday: two banks' cheques have the same number. */
const HELD: Partial<Record<Role, readonly HeldPayment[]>> = {
  salesman: [
    payment(1, 'REC7', 300.05, 'REC7'),
    payment(1, 'REC8', 160, 'REC8'),
    payment(2, '1001', 240, 'REC7', { BankID: 1, CheckDueDate: '20260401000000000' }),
    payment(2, '1001', 99.5, 'REC9', { BankID: 2, CheckDueDate: '20260402000000000' }),
  ],
  colleague: [payment(1, 'REC7', 50, 'REC7')],
};

/** Two phones in one company, with some money. */
export const twoWithMoney = (
  settings: Record<string, string | number> = {},
  /** What Sami has besides. */
  more: readonly HeldPayment[] = [],
): Promise<Phones> =>
  two(settings, (data, role) => {
    // A role without an entry in HELD starts with nothing, and `more` reaches the salesman alone.
    const held = [...(HELD[role] ?? []), ...(role === 'salesman' ? more : [])];
    // Each row is copied, so a change to a phone's table can't leak into the HELD constant that
    // other tests share.
    tableOf<HeldPayment>(data, 'bfrdCashSettlementVouchers').push(...held.map((one) => ({ ...one })));
    // The sums come from the very rows pushed above, so the check in moneyOf holds from the start:
    // without `more`, the salesman has 300.05 + 160 = 460.05 in cash and 240 + 99.5 = 339.5 in
    // cheques.
    const sum = (kind: number) =>
      held.reduce((total, one) => total + (one.PaymentType === kind ? one.TotalCurrencyValue : 0), 0);
    tableOf<RemainingCash>(data, 'bfrdRemainingCashSettlement').push({
      CurrencyID: 1,
      TotalCashValue: sum(1),
      TotalChecksValue: sum(2),
    });
  });

/** His cash, his cheques, and what the sums of both say. */
export async function moneyOf(t: TestApp) {
  // SQLite's total() gives 0 for an empty table where sum() would give null, and rounding to 2
  // places drops floating-point noise that would upset the exact comparison below.
  const [held] = await t.rows<{ cash: number; cheques: number }>(
    `SELECT round(total(iif(PaymentType = 1, TotalCurrencyValue, 0)), 2) AS cash,
      round(total(iif(PaymentType = 2, TotalCurrencyValue, 0)), 2) AS cheques FROM bfrdCashSettlementVouchers`,
  );
  const [sums] = await t.rows<{ cash: number; cheques: number }>(
    'SELECT round(total(TotalCashValue), 2) AS cash, round(total(TotalChecksValue), 2) AS cheques FROM bfrdRemainingCashSettlement',
  );
  // Comparing as JSON needs both queries to name their columns in the same order.
  if (JSON.stringify(held) !== JSON.stringify(sums))
    throw new Error(`He holds ${JSON.stringify(held)}, and ${JSON.stringify(sums)} in sum`);
  return [held!.cash, held!.cheques];
}

/** Sami begins to give, and Omar to receive. */
export async function meet({ omar, sami }: Phones): Promise<void> {
  await sami.open('sales-cashtransfer');
  await sami.tap('Radio', 'Omar Khalil');
  await sami.tap('TransferOut');
  await omar.open('sales-cashtransfer');
  await omar.tap('Radio', 'Sami Haddad');
  await omar.tap('TransferIn');
  // Sami waits again after Omar, so his phone gets a turn once Omar's has had one.
  for (const phone of [sami, omar, sami]) await phone.wait(12_000);
}
