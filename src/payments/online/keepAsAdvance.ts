/** Money that was taken for a document that is not made after all is the customer's: it becomes an advance payment. */
import type { App } from '../../app.ts';
import { messages } from '../../base/translations.ts';
import { advanceNoteRows } from '../../core/product/advanceNotes.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import { isOpen, settleAttempt } from './attempts.ts';

// {0} is the sum and {1} the customer's name, in the order in which they are passed at the end of
// `keepAsAdvance`.
messages({
  AdvanceNoteMomkn: [
    '{1} has paid {0} in advance',
    'المبلغ {0} محفوظ كدفعة مقدمة للعميل {1}',
    'Les {0} payés par {1} sont gardés comme acompte',
  ],
  'AdvanceNoteMomkn.more': [
    'It was paid on a terminal, and no document was saved for it. The customer can pay with it next time.',
    'دُفع المبلغ إلكترونيًا دون حفظ مستند. يمكن للعميل استخدامه في الدفع لاحقًا.',
    "Ils ont été payés sans qu'un document soit enregistré. Le client pourra s'en servir.",
  ],
});

export async function keepAsAdvance(app: App, attempt: PaymentAttempt): Promise<void> {
  const { core, customer, data, tolka, utils } = app;
  const {
    CustomerID,
    PaymentResponseBody,
    PaymentType,
    PaymentVal,
    VoucherPaymentTransactionID: id,
  } = attempt;
  // Taking the money and writing the note share one transaction. "spent" means that the money was
  // no longer free, and then no note is made.
  const kept = await tolka.saveDocument(async (tx, save): Promise<'kept' | 'spent'> => {
    if (!(await isOpen(tx, id))) return 'spent';
    const vou = await save.takeNumberAlong('ADVANCENOTE');
    // From here on the stored attempt carries the number of the advance note, so no other document
    // can tell of the same money.
    await settleAttempt(tx, id, vou);
    const payment = {
      PaymentType,
      CurrencyID: tolka.getSetting('BaseCurrencyID', 0),
      MomknPaymentInfo: PaymentResponseBody,
    };
    // The row has just been changed, but the `attempt` object has not: it still names the receipt
    // that the money was first taken for, and the note refers to that.
    const document = { VouTypeID: attempt.VoucherType, VouNumber: attempt.VoucherNumber };
    const { note, rows } = advanceNoteRows(save, vou, { CustomerID, value: PaymentVal, document, payment });
    await save.insertData(rows);
    await save.post([note]);
    const { VouNumber, VouTypeID } = vou;
    await save.demand(app.action.onConfirmAdvancePayment(tx, PaymentVal, VouTypeID, VouNumber, save.date));
    return 'kept';
  });
  // Where nothing was kept, nobody is told anything.
  if (kept !== 'kept') return;
  // The name is read only after saving, just for the message. If it is not found, the message
  // appears with an empty name.
  const names = await data.transaction((tx) => customer.getCustomerNames(tx, CustomerID));
  await core.showMessage('AdvanceNoteMomkn', [
    utils.moneyText(PaymentVal),
    names ? core.lan(names, 'CustomerDesc') : '',
  ]);
}
