/**
 * The books of money between two salesmen. What is offered is set aside at once, so that nobody hands it to a third one meanwhile: it is in neither
 * hand until the colleague has answered. Then either both have a voucher of it, or it is his again.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { dayTransfer } from '../../core/product/dayCounters.ts';
import { type HandedOn, moneyHandedOn, moneyInHand } from '../../core/product/heldMoney.ts';
import { unpost } from '../../core/product/ledger.ts';
import { type Source, sourceIn } from '../../core/product/posting.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { type CashOffer, sysCashOffer } from '../../data/tables/cashTransfers.ts';
import type { Currency } from '../../data/tables/settings.ts';
import type { Answered, Given, Ledger, Offer, Unfinished } from '../../documents/handshake/Handshake.ts';
import type { Approvals } from '../../ui/access-card/Approvals.ts';
import { handOn } from '../money/handOn.ts';
import {
  type HandedPayment,
  handedPayment,
  insertTransfer,
  type Person,
  type Remarks,
  sentPayments,
  TransferStatus,
  toldApart,
  totalOf,
} from './transfer.ts';

/** What an own offer keeps until it is answered. */
interface Content extends Remarks {
  partner: Person;
  handed: readonly HandedOn[];
}

const transferSource = sourceIn('bfruCashTransferHeader');
const offerSource = (OfferID: string): Source => ({ table: sysCashOffer.name, type: 0, number: OfferID });

const isHis = (standing: string): boolean => standing === 'released' || standing === 'back';

const BY_ID = sql<CashOffer, [id: string, ownerId: number]>`
  SELECT * FROM sysCashOffer WHERE OfferID = ? AND OwnerID = ?`;
/** Offers of which the two do not know the same yet. */
const OPEN = sql<CashOffer, [ownerId: number]>`
  SELECT * FROM sysCashOffer WHERE OwnerID = ?
    AND (Standing IN ('offered', 'withdrawn', 'released') OR Standing = 'taken' AND IsAnswered = 0)
  ORDER BY Standing = 'released', Id DESC`;
const RATES = sql<Currency>`SELECT * FROM bfrdCurrency`;

const ownerIdOf = ({ core }: App): number => core.getIntSetting('ownerId', 0);
const contentOf = ({ Content }: CashOffer): Content => JSON.parse(Content!);

/** So many of them later, nobody asks for an answer any more. By the clock, which may be wrong for a while, even the last one would be old. */
const KEPT = 500;

async function note(
  app: App,
  tx: Transaction,
  offer: Pick<CashOffer, 'OfferID' | 'PartnerID'> & { Standing: Given | Answered; Content?: Content },
): Promise<void> {
  const { core } = app;
  await tx.executeSql(
    `DELETE FROM sysCashOffer WHERE Standing NOT IN ('offered', 'withdrawn')
      AND Id <= (SELECT max(Id) FROM sysCashOffer) - ?`,
    [KEPT],
  );
  const row = {
    ...offer,
    OwnerID: ownerIdOf(app),
    IsAnswered: 0,
    OfferDate: toTolkaString(core.getDate()),
    Content: offer.Content ? JSON.stringify(offer.Content) : null,
  };
  await tx.insertData({ sysCashOffer: [row] });
}

const change = (app: App, OfferID: string, dt: Partial<CashOffer>) => ({
  sysCashOffer: [{ pk: { OfferID, OwnerID: ownerIdOf(app) }, dt }],
});

// Given -----------------------------------------------------------------------------------------------------------------

/** Sets the money aside. False when he does not hold it any more, which he knows. */
export async function noteOffer(
  app: App,
  id: string,
  content: Content,
  whenSaved?: (tx: Transaction) => void,
): Promise<boolean> {
  const isSaved = await app.tolka.saveDocument(async (tx, save) => {
    await save.demandRight({ makes: ['CASHTRANSFER'] });
    await note(app, tx, {
      OfferID: id,
      PartnerID: content.partner.OwnerID,
      Standing: 'offered',
      Content: content,
    });
    await handOn(app, tx, save, offerSource(id), content.handed);
    whenSaved?.(tx);
    return true;
  });
  return isSaved ?? false;
}

async function settle(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  offer: CashOffer,
  standing: Given,
): Promise<void> {
  const { OfferID, Standing: before } = offer;
  await tx.updateData(change(app, OfferID, { Standing: standing }));
  if (standing === 'offered' || standing === 'withdrawn') return;
  if (!isHis(before))
    await unpost(app, tx, [{ VouTypeID: 0, VouNumber: OfferID }], { sources: [sysCashOffer.name] });
  const isRejected = standing === 'back' && before === 'offered';
  // What nobody has read, or he has taken back himself, was nothing.
  if (standing !== 'given' && !isRejected) return;
  const { handed, ...content } = contentOf(offer);
  const vou = await save.takeNumberAlong('CASHTRANSFER');
  const payments = handed.map(handedPayment);
  await insertTransfer(save, vou, {
    ...content,
    id: OfferID,
    isSender: true,
    ownerId: offer.OwnerID,
    payments,
    status: isRejected ? TransferStatus.rejected : TransferStatus.accepted,
  });
  if (isRejected) return void (await save.demand(logRejection(app, tx, save, vou)));
  const source = transferSource(vou);
  await save.post([
    ...moneyHandedOn(save.date, source, handed),
    dayTransfer(save.date, source, 'CashTransferOut', totalOf(payments)),
  ]);
}

const logRejection = (
  { action }: App,
  tx: Transaction,
  { date }: DocumentSave,
  { VouNumber, VouTypeID }: { VouNumber: string; VouTypeID: number },
) => action.onRejectCashTransfer(tx, VouNumber, VouTypeID, date);

// Taken -----------------------------------------------------------------------------------------------------------------

export interface BetweenTwo {
  /** His partner, as his messages tell of him. */
  partner: () => Person;
  remarks: () => Remarks;
  approvals: () => Approvals;
}

export interface MoneyLedger extends Ledger<HandedPayment> {
  /** He has counted it and does not want it: that is a voucher too. False when it could not be saved, which he knows. */
  reject(offer: Offer<HandedPayment>): Promise<boolean>;
}

export function moneyLedger(app: App, between: BetweenTwo): MoneyLedger {
  const { data, tolka } = app;
  const find = (tx: Transaction, id: string) => tx.getRecord(BY_ID, id, ownerIdOf(app));
  /** Answers an offer with a voucher, once. */
  const answer = async (
    { id, lines }: Offer<HandedPayment>,
    Standing: Answered,
    follow: (
      tx: Transaction,
      save: DocumentSave,
      vou: Awaited<ReturnType<DocumentSave['takeNumber']>>,
      payments: HandedPayment[],
    ) => Promise<unknown>,
  ): Promise<boolean> => {
    const said = await tolka.saveDocument<string>(async (tx, save) => {
      const before = await find(tx, id);
      if (before) return before.Standing;
      const partner = between.partner();
      const vou = await save.takeNumber('CASHTRANSFER');
      const payments = toldApart(lines);
      const status = Standing === 'taken' ? TransferStatus.accepted : TransferStatus.rejected;
      await insertTransfer(save, vou, {
        ...between.remarks(),
        id,
        status,
        isSender: false,
        ownerId: ownerIdOf(app),
        partner,
        payments,
      });
      await note(app, tx, { OfferID: id, PartnerID: partner.OwnerID, Standing });
      await follow(tx, save, vou, payments);
      return Standing;
    });
    return said === Standing;
  };

  return {
    async find(id) {
      const offer = await data.transaction((tx) => find(tx, id));
      return offer?.Standing as Given | Answered | undefined;
    },
    async settle(id, standing) {
      const isSaved = await tolka.saveDocument(async (tx, save) => {
        const offer = await find(tx, id);
        if (offer) await settle(app, tx, save, offer, standing);
        return true;
      });
      if (!isSaved) throw new Error(`The money ${id} could not become "${standing}"`);
    },
    take: (offer) =>
      answer(offer, 'taken', async (tx, save, vou, payments) => {
        const rates = await tx.getHash('CurrencyID', RATES);
        const received = payments.map(({ TransferredPaymentValue: PaymentVal, ...payment }) => ({
          ...payment,
          PaymentVal,
          BankID: payment.BankID || null,
          BankBranchID: payment.BankBranchID || null,
          BankAccountID: payment.BankAccountID || null,
          CheckDueDate: payment.CheckDueDate || null,
          CreditCardTypeID: payment.CreditCardTypeID || null,
          CurrConvRate: rates.get(payment.CurrencyID)?.CurrencyLastConvRate ?? 1,
        }));
        await save.post([
          ...moneyInHand(save.date, vou, received, transferSource),
          dayTransfer(save.date, transferSource(vou), 'CashTransferIn', totalOf(payments)),
        ]);
        const document = { type: vou.VouTypeID, number: vou.VouNumber, date: save.date };
        await between.approvals().save(tx, document);
      }),
    reject: (offer) =>
      answer(offer, 'refused', (tx, save, vou) => save.demand(logRejection(app, tx, save, vou))),
    refuse: (id) =>
      data.transaction(async (tx) => {
        if (await find(tx, id)) return;
        await note(app, tx, { OfferID: id, PartnerID: between.partner().OwnerID, Standing: 'refused' });
      }),
    answered: (id) => data.transaction((tx) => tx.updateData(change(app, id, { IsAnswered: 1 }))),
  };
}

// Found again -----------------------------------------------------------------------------------------------------------

/** The last ones first; what is his again can wait until the two meet. */
export const openOffers = (app: App, tx: Transaction): Promise<CashOffer[]> =>
  tx.getData(OPEN, ownerIdOf(app));

/** As it came, though each has a number of its own on the voucher. */
const TAKEN = sql<HandedPayment, [id: string]>`
  SELECT CurrencyID, PaymentType, substr(PaymentNumber, 1, instr(PaymentNumber || '_', '_') - 1) AS PaymentNumber,
    PaymentValue AS TransferredPaymentValue, coalesce(BankID, 0) AS BankID, coalesce(BankBranchID, 0) AS BankBranchID,
    coalesce(BankAccountID, 0) AS BankAccountID, coalesce(CheckDueDate, '') AS CheckDueDate,
    coalesce(CreditCardTypeID, 0) AS CreditCardTypeID, DocumentType AS VoucherType, DocumentNumber AS VoucherNumber,
    CommissionRatio, CommissionValue
  FROM bfruCashTransferDetail WHERE CashTransferUniqueID = ? ORDER BY Id`;

/** What he has offered and nobody has answered yet: he may still have it in his pocket. */
export async function setAside(app: App, tx: Transaction): Promise<number> {
  const open = (await openOffers(app, tx)).filter(
    ({ Standing }) => Standing === 'offered' || Standing === 'withdrawn',
  );
  return totalOf(open.flatMap((offer) => contentOf(offer).handed.map(handedPayment)));
}

/** What the app has to go on with between these two. */
export async function unfinishedWith(
  app: App,
  tx: Transaction,
  partnerId: number,
): Promise<Unfinished<HandedPayment>> {
  const open = (await openOffers(app, tx)).filter(({ PartnerID }) => PartnerID === partnerId);
  const own = open.filter(({ Standing }) => Standing !== 'taken');
  const taken = [];
  for (const { OfferID: id, Standing } of open)
    if (Standing === 'taken') taken.push({ id, lines: await tx.getData(TAKEN, id) });
  return {
    own: own.map((offer) => ({
      id: offer.OfferID,
      lines: sentPayments(contentOf(offer).handed),
      standing: offer.Standing as Given,
    })),
    taken,
  };
}
