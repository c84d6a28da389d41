/** What the salesman has received he hands over at the end of his day: cash and cheques, by currency. */
import { sql } from '../../../../data/sql.ts';
import type { ReceiptDetail } from '../../../../data/tables/receipts.ts';
import { CASH, CHEQUE } from '../../../payment/paymentKinds.ts';
import type { CommitStep } from '../saveVoucher.ts';

const ADD = sql<never, [currencyId: number, cash: number, cheques: number]>`
  UPDATE bfrdRemainingCashSettlement
  SET TotalCashValue = round(TotalCashValue + ?2, 6), TotalChecksValue = round(TotalChecksValue + ?3, 6)
  WHERE CurrencyID = ?1`;

const takeCash: CommitStep = async (tx, _, { rows }) => {
  const payments = ((rows.bfruReceiptDetail ?? []) as ReceiptDetail[]).filter(({ PaymentType }) =>
    [CASH, CHEQUE].includes(PaymentType),
  );
  for (const CurrencyID of new Set(payments.map((payment) => payment.CurrencyID))) {
    const sum = (type: number) =>
      payments
        .filter((payment) => payment.CurrencyID === CurrencyID && payment.PaymentType === type)
        .reduce((total, { PaymentVal }) => total + PaymentVal, 0);
    const [TotalCashValue, TotalChecksValue] = [sum(CASH), sum(CHEQUE)];
    const changed = await tx.executeSql(ADD.text, [CurrencyID, TotalCashValue, TotalChecksValue]);
    if (changed > 0) continue;
    await tx.insertData({ bfrdRemainingCashSettlement: [{ CurrencyID, TotalCashValue, TotalChecksValue }] });
  }
};
export default takeCash;
