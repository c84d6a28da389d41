/**
 * What speaks against cancelling a voucher: later documents that were built on it, money and goods that are gone, and what its customer may owe.
 * It is looked at before anybody is asked for his reasons, and again as the voucher is cancelled.
 */
import type { App } from '../app.ts';
import { toTolkaString } from '../base/dates.ts';
import { messages } from '../base/translations.ts';
import { handedOnOf } from '../core/product/heldMoney.ts';
import { type StockMove, shortItem } from '../core/product/vanStock.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { asMoney, sql } from '../data/sql.ts';
import type { Customer } from '../data/tables/customers.ts';
import type { Objection } from '../ui/asking/agree.ts';
import { ordersOnCredit } from '../ui/figures/credit.ts';
import { readCustomerCard } from '../ui/payment/customerStanding.ts';
import '../ui/payment/texts.ts';
import { leaderOf, type Sale } from './savedSale.ts';

export interface Cancelling {
  app: App;
  tx: Transaction;
  sale: Sale;
  /** What it had moved has gone back already: below 0 it has left the van again. */
  moved: readonly StockMove[];
  /** The tax authority has not taken it, so it has to go. Nobody asks what its customer may owe. */
  isRejected: boolean;
}

export type Reason = (of: Cancelling) => Promise<Objection | undefined>;

const namesOf = ({ sale }: Cancelling): string =>
  JSON.stringify(sale.documents.map(({ VouNumber, VouTypeID }) => ({ VouTypeID, VouNumber })));

const NAMES = `(SELECT value ->> '$.VouTypeID' AS VouTypeID, value ->> '$.VouNumber' AS VouNumber FROM json_each(?1))`;

/** Geidea, Nearpay and SPAN machines pay nothing back here. */
const PAID_BY_CARD = sql<{ Id: number }, [documents: string]>`
  SELECT d.Id FROM (SELECT Id, ReceiptType AS VouTypeID, ReceiptNumber AS VouNumber, PaymentType FROM bfruReceiptDetail
    UNION ALL SELECT Id, AdvanceNoteType, AdvanceNoteNumber, PaymentType FROM bfruAdvanceNoteDetail) d
  JOIN ${NAMES} s ON s.VouTypeID = d.VouTypeID AND s.VouNumber = d.VouNumber
  WHERE d.PaymentType IN (13, 34, 35) LIMIT 1`;

/** The tax authority has taken it, or may do so: what waits is sent, whatever becomes of its voucher. */
const TAXED = sql<{ VoucherNumber: string; ZatcaStatusID: number }, [documents: string]>`
  SELECT z.VoucherNumber, z.ZatcaStatusID FROM bfruZatcaVoucher z
  JOIN ${NAMES} s ON s.VouTypeID = z.VoucherType AND s.VouNumber = z.VoucherNumber
  WHERE z.ZatcaStatusID IN (1, 2, 5) ORDER BY z.ZatcaStatusID = 2 DESC LIMIT 1`;

/**
 * Later documents rely on it: goods or money have come back from it, or were asked for, it was signed for at the door, a return is reversed, an order
 * was delivered or has come from a quotation.
 */
const RELATED = sql<{ VouNumber: string }, [documents: string]>`
  WITH sale AS ${NAMES}, others AS (
    SELECT h.ReturnType AS VouTypeID, h.ReturnNumber AS VouNumber, d.InvoiceNumber AS Source
      FROM bfruReturnHeader h JOIN bfruReturnDetail d ON d.ReturnType = h.ReturnType AND d.ReturnNumber = h.ReturnNumber
      WHERE h.ReturnStatusID <> 'C'
    UNION ALL SELECT ReturnType, ReturnNumber, ReturnInvoiceNumber FROM bfruReturnHeader WHERE ReturnStatusID <> 'C'
    UNION ALL SELECT ReturnType, ReturnNumber, DocumentNumber FROM bfruReturnHeader WHERE ReturnStatusID <> 'C'
    UNION ALL SELECT h.ReturnRequestType, h.ReturnRequestNumber, d.InvoiceNumber
      FROM bfruReturnRequestHeaderV2 h JOIN bfruReturnRequestDetailV2 d
        ON d.ReturnRequestType = h.ReturnRequestType AND d.ReturnRequestNumber = h.ReturnRequestNumber
      WHERE h.ReturnRequestStatusID <> 'C'
    UNION ALL SELECT r.CreditNoteRequestTypeID, r.CreditNoteRequestNumber, k.InvoiceNumber
      FROM bfruCreditNoteRequest r JOIN bfrdInvoiceHistory k ON k.InvoiceID = r.InvoiceID WHERE r.CreditNoteRequestStatusID <> 'C'
    UNION ALL SELECT InvoiceDeliveryType, InvoiceDeliveryNumber, DocumentNumber FROM bfruInvoiceDeliveryHeader
      WHERE InvoiceDeliveryStatusID <> 'C'
    UNION ALL SELECT OrderType, OrderNumber, DocumentNumber FROM bfruOrderHeader WHERE OrderStatusID <> 'C'
    UNION ALL SELECT InvoiceType, InvoiceNumber, OrderNumber FROM bfruInvoiceHeader WHERE InvoiceStatusID <> 'C'
    UNION ALL SELECT h.InvoiceType, h.InvoiceNumber, r.VoucherNumber FROM bfruReversalVoucher r
      JOIN bfruInvoiceHeader h ON h.InvoiceType = r.InvoiceType AND h.InvoiceNumber = r.InvoiceNumber
      WHERE h.InvoiceStatusID <> 'C')
  SELECT VouNumber FROM others WHERE Source IN (SELECT VouNumber FROM sale)
    AND NOT EXISTS (SELECT 1 FROM sale s WHERE s.VouTypeID = others.VouTypeID AND s.VouNumber = others.VouNumber) LIMIT 1`;

/** What he has paid in advance, or had left over, he may have spent on another phone. */
const SPENT_NOTES = sql<{ VouNumber: string }, [documents: string]>`
  SELECT s.VouNumber FROM bfruAdvanceNoteHeader h JOIN ${NAMES} s ON s.VouTypeID = h.AdvanceNoteType AND s.VouNumber = h.AdvanceNoteNumber
  WHERE NOT EXISTS (SELECT 1 FROM bfrdAdvanceNote n WHERE n.AdvanceNoteType = h.AdvanceNoteType
    AND n.AdvanceNoteNumber = h.AdvanceNoteNumber AND ${asMoney('h.AdvanceNotePaymentVal - n.AdvanceNoteRemainingVal')} <= 0) LIMIT 1`;

/** So may he have paid there what the sale had left to pay. */
const PAID_DEBTS = sql<{ VouNumber: string }, [documents: string]>`
  SELECT s.VouNumber FROM bfruInvoiceAging a JOIN ${NAMES} s ON s.VouTypeID = a.InvoiceType AND s.VouNumber = a.InvoiceNumber
  JOIN bfrdInvoiceAging d ON d.InvoiceType = a.InvoiceType AND d.InvoiceNumber = a.InvoiceNumber
  WHERE ${asMoney('d.InvoicePaidVal + d.NewPaymentVal - a.InvoicePaidVal')} > 0 LIMIT 1`;

const RELYING = [RELATED, SPENT_NOTES, PAID_DEBTS];

/** The goods of an earlier owner of the device cannot come back into the van of the present one, nor is the money his. */
const isOfColleague: Reason = async ({ isRejected, sale: { voucher } }) =>
  voucher.IsOwn || isRejected ? undefined : { message: 'VoucherOfColleague', params: [voucher.VouNumber] };

// Taxes and money -------------------------------------------------------------------------------------------------------

const isTaxed: Reason = async (of) => {
  const taxed = await of.tx.getRecord(TAXED, namesOf(of));
  if (taxed)
    return {
      message: taxed.ZatcaStatusID === 2 ? 'ClearedVoucherNotCancable' : 'WaitingVoucherNotCancable',
      params: [taxed.VoucherNumber],
    };
  // The company may have made an invoice of it by now.
  const converted = of.sale.documents.find((document) => of.app.einvoice.isConverting(of.tx, document));
  return converted && { message: 'WaitingVoucherNotCancable', params: [converted.VouNumber] };
};

const RETURNS = 'bfruReturnHeader';

/** What a card has paid for a rejected invoice becomes an advance payment of its customer. */
const isPaidByCard: Reason = async (of) => {
  const staysHis = of.isRejected && of.sale.voucher.TableName !== RETURNS;
  return !staysHis && (await of.tx.getRecord(PAID_BY_CARD, namesOf(of)))
    ? { message: 'cancellationNotAllowedForOnlinePayments' }
    : undefined;
};

const isHandedOn: Reason = async ({ sale, tx }) => {
  const payment = await handedOnOf(tx, sale.documents);
  return payment === undefined ? undefined : { message: 'PaymentHandedOn', params: [payment] };
};

// Other documents ---------------------------------------------------------------------------------------------------------

const isReliedOn: Reason = async (of) => {
  for (const relying of RELYING) if (await of.tx.getRecord(relying, namesOf(of))) return builtOn(of.sale);
  return undefined;
};

/** Something was built on it that stays. */
export const builtOn = ({ voucher }: Sale): Objection => ({
  message: voucher.TableName === 'bfruInvoiceHeader' ? 'NotNewVoucher' : 'CancelVoucherNotAllowed',
});

/** A return goes with the invoice that it was exchanged for, and takes it along. Anything else waits for the document that it came with. */
const isPart: Reason = async ({ sale }) => {
  const leader = leaderOf(sale);
  const isExchange = sale.voucher.TableName === RETURNS && leader?.TableName === 'bfruInvoiceHeader';
  return leader && !isExchange ? { message: 'CancelledWithAnother', params: [leader.VouNumber] } : undefined;
};

/** Since the tax authority hears of it, what a customer has earned by paying stands for itself. */
const hasEarned: Reason = async ({ app, sale: { documents, voucher } }) => {
  const earned = documents.some(
    ({ TableName, WithNumber }) => TableName !== 'bfruAdvanceNoteHeader' && WithNumber === voucher.VouNumber,
  );
  return earned && app.tolka.isEInvoicing() ? { message: 'CancelNotAllowedWithRelatedVouchers' } : undefined;
};

// What the customer may owe -----------------------------------------------------------------------------------------------

const CUSTOMER = sql<Customer, [customerId: number]>`SELECT * FROM bfrdCustomer WHERE CustomerID = ?`;

const customerOf = async ({ sale, tx }: Cancelling): Promise<Customer | undefined> =>
  tx.getRecord(CUSTOMER, sale.voucher.CustomerID ?? 0);

const NO_ORDERS = 0;

/** What was paid he owes again. */
const staysInLimits: Reason = async (of) => {
  const { app, sale, tx } = of;
  const customer = await customerOf(of);
  if (!customer) return undefined;
  const { utils } = app;
  const card = await readCustomerCard(app, tx, customer);
  const value = sale.voucher.TotalVal;
  const credit = utils.toMoney(
    customer.CustomerCreditLimit - card.OutstandingCredit - ordersOnCredit(app, customer, NO_ORDERS),
  );
  if (!customer.AllowOverCreditLimit && value > credit)
    return { message: 'OverCreditLimit', params: [utils.moneyText(Math.max(0, credit))] };
  if (customer.AllowOverEngagementLimit || customer.CustomerEngagementLimit === null) return undefined;
  // His cheque goes back to him.
  const { Cheques } = (await tx.getRecord(OWN_CHEQUES, namesOf(of), toTolkaString(app.core.getDate())))!;
  const left = utils.toMoney(customer.CustomerEngagementLimit - card.ValueAtRisk + Cheques);
  return value > left
    ? { message: 'OverEngagementLimit', params: [utils.moneyText(Math.max(0, left))] }
    : undefined;
};

const OWN_CHEQUES = sql<{ Cheques: number }, [documents: string, now: string]>`
  SELECT TOTAL(d.PaymentVal) AS Cheques FROM bfruReceiptDetail d
  JOIN ${NAMES} s ON s.VouTypeID = d.ReceiptType AND s.VouNumber = d.ReceiptNumber
  WHERE d.PaymentType = 2 AND d.CheckDueDate > ?2`;

/** The value of `AllowExceedOutStandingCountLimit` with which he may leave any number of invoices open. */
const ANY_NUMBER = 1;

/** Invoices that a return has settled are open again without it. */
const leavesFewOpen: Reason = async (of) => {
  const { app, isRejected, tx } = of;
  const { CustomerID, CustomerOutstandingInvoice: most } = (await customerOf(of)) ?? {};
  const isCounted =
    !isRejected &&
    app.tolka.getSetting('AllowExceedOutStandingCountLimit', 0) !== ANY_NUMBER &&
    app.tolka.getSetting<number>('SettleOutstandingByReturn') !== 0;
  if (!isCounted || !CustomerID || !most) return undefined;
  const { length: open } = await app.customer.getCustomerOutstandingInvoice(tx, CustomerID);
  return open < most ? undefined : { message: 'EXDOUTSTANDINV', params: [open, most] };
};

// Goods -------------------------------------------------------------------------------------------------------------------

/** What came back goes again: all of it together, wherever it lies. */
const isInVan: Reason = async ({ app, moved, tx }) => {
  const leaving = moved.filter(({ Qty }) => Qty < 0);
  const short = await shortItem(tx, leaving);
  return short && { message: 'ReturnQtyOverVan', params: [app.core.lan(short, 'ItemName')] };
};

// By the kinds of vouchers ------------------------------------------------------------------------------------------------

/** What counts for money and goods, whoever takes them back. */
export const ofMoneyAndGoods: readonly Reason[] = [isTaxed, isHandedOn, isReliedOn, isInVan];

const kinds: Readonly<Record<string, readonly Reason[]>> = {
  bfruReceiptHeader: [isTaxed, isPaidByCard, isPart, isReliedOn, hasEarned, staysInLimits, isHandedOn],
  bfruReturnHeader: [isTaxed, isPaidByCard, isInVan, leavesFewOpen, isPart, isReliedOn, isHandedOn],
};
const others = [isTaxed, isPaidByCard, isPart, isReliedOn, isHandedOn, isInVan];

/** The first that speaks against it. */
export async function objectionTo(
  of: Cancelling,
  reasons: readonly Reason[] = [isOfColleague, ...(kinds[of.sale.voucher.TableName] ?? others)],
): Promise<Objection | undefined> {
  for (const reason of reasons) {
    const objection = await reason(of);
    if (objection) return objection;
  }
  return undefined;
}

messages({
  CancelledWithAnother: [
    'It was made with {0}, so it cannot be cancelled alone',
    'لا يمكن إلغاؤه وحده لأنه أُنشئ مع {0}',
    'Créé avec {0}, il ne peut pas être annulé seul',
  ],
  'CancelledWithAnother.more': [
    'Cancel {0}, and it is cancelled too.',
    'ألغِ {0}، فيُلغى معه.',
    'Annulez {0} : il sera annulé aussi.',
  ],
  cancellationNotAllowedForOnlinePayments: [
    'The money went by card, so it cannot be cancelled',
    'لا يمكن الإلغاء لأن المبلغ انتقل بالبطاقة',
    "L'argent est passé par carte : annulation impossible",
  ],
  PaymentHandedOn: [
    'You have handed over payment {0}, so it cannot be cancelled',
    'لا يمكن الإلغاء لأنك سلّمت الدفعة {0}',
    'Vous avez remis le paiement {0} : annulation impossible',
  ],
  'PaymentHandedOn.more': [
    'Ask your company to cancel it.',
    'اطلب من شركتك إلغاءه.',
    "Demandez l'annulation à votre entreprise.",
  ],
  ClearedVoucherNotCancable: [
    'The tax authority has taken {0}, so it cannot be cancelled',
    'لا يمكن الإلغاء لأن هيئة الضرائب قبلت {0}',
    "L'administration fiscale a accepté {0} : annulation impossible",
  ],
  'ClearedVoucherNotCancable.more': [
    'Goods can still come back with a return.',
    'لا يزال بالإمكان إرجاع البضاعة بمستند مرتجع.',
    'Les articles peuvent encore revenir par un retour.',
  ],
  WaitingVoucherNotCancable: [
    'The tax authority still gets {0}, so it cannot be cancelled',
    'لا يمكن الإلغاء لأن {0} في طريقه إلى هيئة الضرائب',
    "{0} part encore à l'administration fiscale : annulation impossible",
  ],
  'WaitingVoucherNotCancable.more': [
    'Goods can still come back with a return.',
    'لا يزال بالإمكان إرجاع البضاعة بمستند مرتجع.',
    'Les articles peuvent encore revenir par un retour.',
  ],
  ReturnQtyOverVan: [
    'The van no longer holds what came back of {0}',
    'لم تعد السيارة تحتوي على الكمية المرتجعة من {0}',
    'Le véhicule ne contient plus la quantité retournée de {0}',
  ],
  NotNewVoucher: [
    'It was paid, or something of it was given or asked back, so it cannot be cancelled',
    'لا يمكن الإلغاء لأنها دُفعت أو أُعيد شيء منها أو طُلب ردّه',
    'Elle a été payée, ou un retour ou un avoir la concerne : annulation impossible',
  ],
  'NotNewVoucher.more': [
    'Cancel that payment, return or request first.',
    'ألغِ تلك الدفعة أو ذلك المرتجع أو الطلب أولًا.',
    "Annulez d'abord ce paiement, ce retour ou cette demande.",
  ],
  CancelNotAllowedWithRelatedVouchers: [
    'The customer has got something for this payment, so it cannot be cancelled',
    'لا يمكن الإلغاء لأن العميل حصل على مكافأة مقابل هذه الدفعة',
    'Le client a reçu un avantage pour ce paiement : annulation impossible',
  ],
  'CancelNotAllowedWithRelatedVouchers.more': [
    'The tax authority hears of what he has got. Ask your company.',
    'أُبلغت هيئة الضرائب بما حصل عليه. راجع شركتك.',
    "L'administration fiscale en est informée. Voyez avec votre entreprise.",
  ],
  OverCreditLimit: [
    'Without this payment the customer would owe too much',
    'دون هذه الدفعة يتجاوز العميل حده الائتماني',
    'Sans ce paiement, le client devrait trop',
  ],
  'OverCreditLimit.more': [
    'Of his credit {0} is left.',
    'المتبقي من ائتمانه {0}.',
    'Il lui reste {0} de crédit.',
  ],
});
