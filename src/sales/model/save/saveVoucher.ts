/**
 * A voucher becomes a document of the company: numbered, stored for good and on its way, or not at all.
 *
 * Everything that may ask comes first, over rows that are complete. Then all is written in one short transaction. When a number
 * has gone in the meantime, the voucher gets another stamp, and its rows are built again.
 */
import type { App } from '../../../app.ts';
import type { Choice } from '../../../core/messages/Messages.ts';
import type { DocumentSave } from '../../../core/product/saveDocument.ts';
import { rememberSaved, savedAs } from '../../../core/product/savedVouchers.ts';
import { endRehearsal, rehearse } from '../../../documents/confirmDocument.ts';
import type { Approvals } from '../../../ui/access-card/Approvals.ts';
import { type AnyCheck, type Asker, agree } from '../../../ui/asking/agree.ts';
import { isPaidBackOnce } from '../returns/isPaidBackOnce.ts';
import type { Voucher } from '../Voucher.ts';
import type { CommitStep, Draft } from './draft.ts';
import { eInvoicesOf, eInvoiceTerms } from './eInvoices.ts';
import { replaceEdited } from './replaceEdited.ts';
import { readStamp, type Stamp, takeNumbers } from './stamp.ts';
import { contentsOf } from './voucherContents.ts';
import { type DocumentRole, mainOf } from './voucherDocuments.ts';
import { movePoints } from './voucherPoints.ts';
import { voucherRows } from './voucherRows.ts';
import './messages.ts';
import { customerChecks } from './checks/customerChecks.ts';
import {
  isNothingNegative,
  isReasoned,
  isReturnAvailable,
  isSomethingSold,
  isWorthSomething,
  promotionsMatch,
  valuesFit,
} from './checks/goodsChecks.ts';
import { isMoneyWithinLimits, isSettled, paymentsMatch } from './checks/moneyChecks.ts';
import {
  areDiscountsApproved,
  areStatesApproved,
  isDelayApproved,
  isSaleApproved,
} from './checks/supervisorChecks.ts';
import {
  countGifts,
  countPromotions,
  dateLastWork,
  keepSold,
  keepToDiscountBalance,
  lowerSuggestions,
  refuseUnsold,
} from './commit/customerHistory.ts';
import {
  closeOrder,
  closeQuotation,
  closeStockRequests,
  collectRequested,
  endPickupRequest,
} from './commit/fulfilment.ts';
import { moveVan } from './commit/moveVan.ts';
import { logChanges, logDocuments, saveApprovals, showDone } from './commit/voucherLog.ts';
import { countDay, leaveDebt, settleReturn, takePayments } from './commit/voucherMoney.ts';

const checks: readonly AnyCheck<Draft>[] = [
  isSettled,
  isWorthSomething,
  isSomethingSold,
  isNothingNegative,
  isReturnAvailable,
  isPaidBackOnce,
  areStatesApproved,
  isReasoned,
  areDiscountsApproved,
  isSaleApproved,
  isDelayApproved,
  ...isMoneyWithinLimits,
  paymentsMatch,
  promotionsMatch,
  valuesFit,
  ...customerChecks,
];

/** What changes together with the rows. */
const commitSteps: readonly CommitStep[] = [
  refuseUnsold,
  closeOrder,
  moveVan,
  countGifts,
  closeStockRequests,
  closeQuotation,
  collectRequested,
  lowerSuggestions,
  countPromotions,
  dateLastWork,
  endPickupRequest,
  leaveDebt,
  settleReturn,
  takePayments,
  movePoints,
  countDay,
  keepSold,
  keepToDiscountBalance,
  saveApprovals,
  logChanges,
  logDocuments,
  showDone,
];

type Saver = Asker<Draft> & { approvals: Approvals; paper?: Choice | undefined };

/** The stamp under which it was saved; nothing when it was not, which the user knows. */
export async function saveVoucher(app: App, voucher: Voucher, asker: Saver): Promise<Stamp | undefined> {
  const agreed = new Set<AnyCheck<Draft>>();
  for (;;) {
    const contents = contentsOf(voucher);
    try {
      const saved = await tryToSave(app, voucher, asker, agreed);
      if (saved !== 'again') return saved;
    } catch (error) {
      if (!(error instanceof Renewed)) throw error;
    }
    // A download has come while he was asked: nobody has agreed to what the voucher says now.
    if (contentsOf(voucher) !== contents) agreed.clear();
  }
}

async function tryToSave(
  app: App,
  voucher: Voucher,
  asker: Saver,
  agreed: Set<AnyCheck<Draft>>,
): Promise<Stamp | 'again' | undefined> {
  const { approvals, paper } = asker;
  const { terms } = voucher;
  const { payments, signature } = voucher.header;
  const contents = contentsOf(voucher);
  const stamped = await readStamp(app, voucher);
  if (!stamped.ok) return void (await app.core.showMessage(stamped.message));
  const { stamp } = stamped;
  if (!(await agree(eInvoiceTerms, { app, stamp, voucher }, asker as Asker<object>))) return undefined;
  const eInvoices =
    stamp.eInvoice && (await app.einvoice.make(stamp.eInvoice, eInvoicesOf(app, voucher, stamp)));
  if (eInvoices?.ok === false)
    return void (eInvoices.message && (await app.core.showMessage(eInvoices.message, eInvoices.params)));
  const draft: Draft = {
    app,
    voucher,
    terms,
    approvals,
    stamp,
    eInvoices,
    paper,
    rows: voucherRows(voucher, stamp),
    rehearse: () => rehearse(() => write(draft, true)),
  };
  if (!(await agree(checks, draft, asker, agreed))) return undefined;
  // What a terminal has answered stands with the payment.
  if (contentsOf(voucher) !== contents || voucher.header.payments !== payments) return 'again';
  // What the customer has signed stands on all papers.
  if (voucher.header.signature !== signature) draft.rows = voucherRows(voucher, stamp);
  const written = await write(draft);
  return written === 'saved' ? stamp : written && 'again';
}

/** New data have come under the voucher since its rows were made, or another e-invoice has taken the place of its own. */
class Renewed extends Error {}

/** What the salesman makes himself. Receipts and adjustments come along with it, and need no right of their own. */
const OWN_DOCUMENTS: readonly DocumentRole[] = ['invoice', 'return', 'order', 'distribution'];

async function demandRights(save: DocumentSave, { edited, numbers }: Stamp): Promise<void> {
  for (const role of OWN_DOCUMENTS) {
    const vou = numbers[role];
    if (!vou) continue;
    const codes = [vou.VouTypeCode];
    await save.demandRight(vou === edited ? { changes: codes } : { makes: codes });
  }
}

async function write(draft: Draft, isRehearsal = false): Promise<'saved' | 'numberGone' | undefined> {
  const { app, eInvoices, rows, stamp, terms, voucher } = draft;
  const written = await app.tolka.saveDocument<'saved' | 'numberGone'>(async (tx, save) => {
    const number = savedAs(tx, voucher.id);
    if (number !== undefined) save.refuse('savedBefore', number);
    await demandRights(save, stamp);
    // Another number will be found for it.
    if (!(await takeNumbers(app, tx, stamp)) && !isRehearsal) return 'numberGone';
    if (stamp.edited) await replaceEdited(tx, save, app, stamp.edited);
    await save.insertData(rows);
    if (eInvoices && !(await app.einvoice.keep(tx, eInvoices))) throw new Renewed();
    for (const step of commitSteps) await step(tx, save, draft);
    // Also in the midst of this: then rows and steps do not tell the same.
    if (voucher.terms !== terms) throw new Renewed();
    // Whoever kills the app now must not find it unsaved.
    rememberSaved(tx, app.core.screens.runtime, voucher.id, mainOf(stamp)?.VouNumber);
    if (isRehearsal) endRehearsal();
    return 'saved';
  });
  voucher.isOutdated = !written;
  return written;
}
