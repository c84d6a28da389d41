/** Money as terminals, gateways and wallets have taken it, and as documents tell of it: "so much, of whom, under which number". */
import type { Company } from '../../sandbox/company.ts';
import type { Role } from '../../sandbox/demo/owners.ts';
import type { Charged } from '../../sandbox/operations/terminals.ts';
import type { DeviceRow } from '../../src/data/sync/upload/deviceRows.ts';
import type { Customer } from '../../src/data/tables/customers.ts';
import type { PaymentAttempt } from '../../src/data/tables/onlinePayments.ts';
import { AttemptStatus } from '../../src/payments/online/attempts.ts';
import { readReply, services } from '../../src/payments/online/services.ts';
import { SPAN, WALLET } from '../../src/ui/payment/paymentKinds.ts';
import { documentsAtCompany } from '../faults/documents.ts';
import type { MachinePayment } from './CardMachine.ts';
import type { WalletPayment } from './Wallet.ts';

/** Who has sold is known of wallets only: each lies beside his phone. */
const sumOf = (value: unknown, CustomerID: unknown, type: number, seller: Role, reference: unknown): string =>
  `${value} of ${CustomerID} by ${type === WALLET ? `the wallet of the ${seller}` : services[type]!.kind}, ${reference}`;

/**
 * Gathers what was taken from three sources: the company's ledger for gateways and terminals, and
 * the lists that wallets and the card machine keep themselves. Each sum becomes one line of text
 * in the form that sumsDocumented also gives, so the two lists can be compared as they are.
 */
export async function sumsTaken(
  company: Company,
  byWallets: readonly WalletPayment[],
  byMachine: readonly MachinePayment[],
  customers: readonly Customer[],
): Promise<string[]> {
  const ledger = (await company.uploaded('PaymentLedger')) as object[] as Charged[];
  // Money that went back stands in the ledger as a second row with a negative amount, whose
  // OrderID is "back " and the number of the charge. With 50 under 101_7 and -50 under "back
  // 101_7", neither is listed. The pair is found by number alone, so the amount that went back is
  // not compared.
  const isBack = new Set(ledger.filter(({ Amount }) => Amount < 0).map(({ OrderID }) => OrderID));
  const charged = ledger.filter(({ Amount, OrderID }) => Amount > 0 && !isBack.has(`back ${OrderID}`));
  // Terminals know a payment by a number that begins with the customer's.
  const payerOf = ({ OrderID, Phone }: Charged) =>
    customers.find(({ CustomerMobile1 }) => CustomerMobile1 === Phone)?.CustomerID ?? OrderID.split('_')[0];
  // The seller shows in the text for wallets only, so "salesman" merely fills the place for the
  // others. Sorting makes the order of the sources irrelevant, and equal lines stay, so a sum
  // taken twice is listed twice.
  return [
    ...charged.map((one) => sumOf(one.Amount, payerOf(one), one.PaymentType, 'salesman', one.Reference)),
    ...byWallets.map(({ amount, CustomerID, id, seller }) => sumOf(amount, CustomerID, WALLET, seller, id)),
    ...byMachine.map(({ amount, CustomerID, id }) => sumOf(amount, CustomerID, SPAN, 'salesman', id)),
  ].sort();
}

/**
 * Sums stand on the detail rows, the customer and the status on the header. Rows of tables that
 * are not named here count as no payment.
 */
const headers = { bfruReceiptDetail: 'bfruReceiptHeader', bfruAdvanceNoteDetail: 'bfruAdvanceNoteHeader' };

export async function sumsDocumented(company: Company, people: readonly Role[]): Promise<string[]> {
  const sums: string[] = [];
  for (const role of people) {
    const documents = [...(await documentsAtCompany(company, [role])).values()];
    // Pooled over all documents of this role, because a receipt and the attempt that paid it are
    // matched by voucher number, not by lying in the same document.
    const attempts = documents
      .flat()
      .filter(({ table }) => table === 'bfruVoucherPaymentTransaction')
      .map(({ row }) => row as object as PaymentAttempt);
    for (const document of documents) {
      for (const { row, table } of document) {
        const service = services[Number(row.PaymentType)];
        const header = headers[table as keyof typeof headers];
        if (!service || !header) continue;
        // A detail row must come with its header in the same document, or this throws.
        const made = document.find((one) => one.table === header)!.row;
        if (made.ReceiptStatusID === 'C') continue;
        const { CustomerID } = made;
        // A row that carries the reply itself needs no attempt, and the status of one is then not
        // asked.
        const late = row.MomknPaymentInfo ? undefined : attemptFor(row, attempts);
        // The company wants some documents before a terminal has answered, and hears later that they were not paid.
        if (late && late.PaymentTransactionStatusID > AttemptStatus.approved) continue;
        const reply = readReply(service, String(row.MomknPaymentInfo ?? late?.PaymentResponseBody));
        // A row without a readable reference is still listed, ending in "undefined", so it cannot
        // pass for a sum that was taken under a real number.
        sums.push(sumOf(row.PaymentVal, CustomerID, service.PaymentType, role, reply?.reference));
      }
    }
  }
  return sums.sort();
}

/**
 * Of several attempts of one kind for a receipt, the last in the list decides: after a refused one
 * and then an approved one, the row counts as paid.
 */
const attemptFor = (
  { PaymentType, ReceiptNumber }: DeviceRow,
  attempts: readonly PaymentAttempt[],
): PaymentAttempt | undefined =>
  attempts.findLast((one) => one.VoucherNumber === ReceiptNumber && one.PaymentType === PaymentType);
