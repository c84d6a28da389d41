/*
 * Plays one side of handing money between the device's user and a fixed colleague. Open offers are
 * read first, and an earlier one may be answered instead of starting anything new. Otherwise the
 * run either takes money through the ledger or notes an offer of money that `someMoney` gives.
 */
import { moneyLedger, noteOffer, openOffers } from '../../../src/dayclose/cash-transfer/moneyLedger.ts';
import type { HandedPayment } from '../../../src/dayclose/cash-transfer/transfer.ts';
import type { Given } from '../../../src/documents/handshake/Handshake.ts';
import { Approvals } from '../../../src/ui/access-card/Approvals.ts';
import { documentKind } from '../documentKind.ts';
import { someMoney } from '../heldMoney.ts';

/** What may become of an offer, by how it stands. */
const NEXT: Record<string, readonly Given[]> = {
  offered: ['given', 'given', 'back', 'withdrawn'],
  withdrawn: ['given', 'back', 'released'],
  released: ['given', 'back'],
};

const partner = { OwnerID: 106, HHUserID: 6, RouteID: 2 };
const remarks = { Note: null, RefNo: null };

/** He takes money of a colleague, or offers him some. Of those offers before, one is answered. */
export default documentKind(async (app, random) => {
  const ledger = moneyLedger(app, {
    partner: () => partner,
    remarks: () => remarks,
    approvals: () => new Approvals(app),
  });
  const open = await app.data.transaction((tx) => openOffers(app, tx));
  // `NEXT` has no entry for taken offers, so picking one would leave no list to choose from.
  const earlier = random.pick(open.filter(({ Standing }) => Standing !== 'taken'));
  // 'given' stands twice among the four answers to an offered one, which doubles its weight.
  if (earlier && random.below(3) > 0)
    return ledger.settle(earlier.OfferID, random.pick(NEXT[earlier.Standing]!));
  const id = `transfer ${random.next()}`;
  if (random.isOnceIn(2)) {
    const payment = { CurrencyID: 1, PaymentType: 1 + random.below(3), PaymentNumber: '17' };
    const details = { BankID: 0, BankBranchID: 0, BankAccountID: 0, CheckDueDate: '', CreditCardTypeID: 0 };
    const of = { VoucherType: 0, VoucherNumber: '', CommissionRatio: 0, CommissionValue: 0 };
    const line: HandedPayment = {
      ...payment,
      ...details,
      ...of,
      TransferredPaymentValue: 1 + random.below(90),
    };
    // The same line goes in twice, so a value of 40 is handed over as two equal payments, 80 in
    // all.
    return ledger.take({ id, lines: [line, line] });
  }
  const handed = await someMoney(app, random);
  // With no money to hand over, no offer is noted and the result is false.
  return handed.length > 0 && noteOffer(app, id, { ...remarks, handed, partner });
});
