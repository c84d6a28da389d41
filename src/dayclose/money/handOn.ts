/** Money leaves the salesman's hand, in the transaction of the document that tells of it. */
import type { App } from '../../app.ts';
import { messages } from '../../base/translations.ts';
import {
  CASH,
  type HandedOn,
  heldLineKey,
  heldLines,
  moneyHandedOn,
  paymentNumber,
} from '../../core/product/heldMoney.ts';
import type { Source } from '../../core/product/posting.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';

messages({
  HoldsLessCash: [
    'You only have {0} in cash by now',
    'لديك الآن {0} نقدًا فقط',
    "Vous n'avez plus que {0} en espèces",
  ],
  PaymentIsGone: [
    'You do not hold payment {0} any more',
    'لم تعد الدفعة {0} لديك',
    "Vous n'avez plus le paiement {0}",
  ],
});

/** A receipt may have been cancelled since the money was counted, or the money has gone another way: then nothing is saved. */
export async function handOn(
  { tolka, utils }: App,
  tx: Transaction,
  save: DocumentSave,
  source: Source,
  handed: readonly HandedOn[],
): Promise<void> {
  const held = heldLines(await tolka.getSettlementVouchersData(tx));
  const values = new Map(held.map((line) => [heldLineKey(line), line.TotalCurrencyValue]));
  for (const { line, value } of handed) {
    const left = values.get(heldLineKey(line)) ?? 0;
    if (left >= value) continue;
    if (line.PaymentType === CASH) save.refuse('HoldsLessCash', utils.moneyText(Math.max(0, left)));
    save.refuse('PaymentIsGone', paymentNumber(line.PaymentNumber) || line.VoucherNumber);
  }
  await save.post(moneyHandedOn(save.date, source, handed));
}
