/**
 * Cancels a saved voucher with all that was saved together with it: its receipt, the return or the credit note beside it, what was made into
 * gifts for it, what its promotions gave. Afterwards everything is as if the sale had never been; only its numbers stay used.
 *
 * Whatever speaks against it is found first. A sale that the company has received is then cancelled there, and here once the company has
 * agreed. From that question on it is written down: where the answer is lost, or the app is killed over it, the company is asked again before
 * any new data come. So these never lack a sale that is still in force here.
 */
import type { App } from '../app.ts';
import { messages } from '../base/translations.ts';
import type { DocumentName } from '../core/product/posting.ts';
import type { DocumentSave } from '../core/product/saveDocument.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { type Done, done, failed, tellWhy } from '../data/outcomes.ts';
import { sql } from '../data/sql.ts';
import { ROW_IN_BATCH, ROW_UPLOADED } from '../data/sync/upload/deviceRows.ts';
import { settleSentBatches } from '../data/sync/upload/uploadBatches.ts';
import { endRehearsal, rehearse } from '../documents/confirmDocument.ts';
import { Approvals } from '../ui/access-card/Approvals.ts';
import { askedToCancel, endAsked, noteAsked } from './openCancellations.ts';
import { isCancelledThere } from './rejectedVouchers.ts';
import { isCancelled, readSale, type Sale } from './savedSale.ts';
import { oweAgain } from './undoReceipts.ts';
import { type Undoing, undo } from './undoSale.ts';

// The way of a cancellation -------------------------------------------------------------------------------------------

export interface CancelOptions extends Pick<Undoing, 'isRejected' | 'isUnsent'> {
  /** Who has allowed it, and why. */
  approvals?: Approvals;
}

/** Two have signed for them, and the other one keeps what he has got. */
const WITH_PARTNER = sql<{ Id: number }, [type: number]>`
  SELECT Id FROM bfrdOwnerVou WHERE VouTypeID = ? AND VouTypeCode IN ('ITEMEXCHANGE', 'CASHTRANSFER')`;

/** Whether nothing speaks against it, as far as this device knows. If not, the user knows why. */
export async function mayCancel(app: App, voucher: DocumentName): Promise<boolean> {
  const { core, data, sync } = app;
  const { hasPartner, sale } = await data.transaction(async (tx) => ({
    hasPartner: (await tx.getRecord(WITH_PARTNER, voucher.VouTypeID)) !== undefined,
    sale: await readSale(tx, voucher),
  }));
  const refuse = async (message: string) => {
    await core.showMessage(message, [voucher.VouNumber]);
    return false;
  };
  if (hasPartner) return refuse('CancelVoucherNotAllowed');
  if (sale && isCancelled(sale)) return refuse('CanceldVouchre');
  if (sale && !(await rehearseIt(app, voucher, {}))) return false;
  if (!sale || !isAgreedOn(sale) || !isIn(sale, ROW_UPLOADED)) return true;
  // Without the company his reasons would be given in vain.
  const connected = await sync.connect({ silent: true });
  if (!connected.ok) await tellWhy(core, connected);
  return connected.ok;
}

const rehearseIt = (app: App, voucher: DocumentName, { approvals, isRejected }: CancelOptions) =>
  rehearse(() =>
    takeBack(app, voucher, {
      ...(isRejected && { isRejected }),
      end: async (tx, save) => {
        await log(app, tx, save, voucher, approvals);
        endRehearsal();
      },
    }),
  );

/** Answers whether it is cancelled. If it is not, nothing has changed, and the user knows why. No synchronisation may run meanwhile. */
export async function cancelVoucher(
  app: App,
  voucher: DocumentName,
  options: CancelOptions = {},
): Promise<boolean> {
  const { core, data, sync } = app;
  const read = () => data.transaction((tx) => readSale(tx, voucher));
  let sale = await read();
  if (sale && isCancelled(sale)) return true;
  if (sale && isAgreedOn(sale) && isIn(sale, ROW_IN_BATCH)) {
    // Nobody knows whether the company has it.
    const settled = await settleSentBatches(app);
    if (!settled.ok) {
      if (settled.message) await core.showMessage(settled.message, settled.params);
      return false;
    }
    sale = await read();
  }
  const { approvals, isRejected = false, isUnsent = false } = options;
  const end = (tx: Transaction, save: DocumentSave) => log(app, tx, save, voucher, approvals);
  if (sale && !(isAgreedOn(sale) && isIn(sale, ROW_UPLOADED)))
    return (await takeBack(app, voucher, { end, isRejected, isUnsent })) !== undefined;

  if (sale && !(await rehearseIt(app, voucher, options))) return false;
  const connected = await sync.connect({ silent: true });
  if (!connected.ok) {
    await tellWhy(core, connected);
    return false;
  }
  const { documents } = sale ?? {};
  if (documents)
    await data.transaction(async (tx) => noteAsked(tx, voucher, documents, approvals?.held ?? []));
  const answer = await cancelAtCompany(app, voucher);
  if (answer === 'cancelled') {
    await takeBack(app, voucher, { isCancelledThere: true, end });
    return true;
  }
  if (answer === 'refused') await data.transaction(async (tx) => endAsked(tx, voucher));
  const message = answer === 'refused' ? 'UploadedInvoiceNotCancable' : 'CancellationUnanswered';
  await core.showMessage(message, [voucher.VouNumber]);
  return false;
}

/** Before new data come: what the company was asked to cancel is settled. It fails where the company does not answer. */
export async function finishCancellations(app: App): Promise<Done> {
  const { core, data } = app;
  for (const voucher of askedToCancel(core)) {
    const answer = await cancelAtCompany(app, voucher);
    if (answer === 'silent') return failed('ServerNotAvailable');
    if (answer === 'cancelled')
      await takeBack(app, voucher, {
        isCancelledThere: true,
        end: (tx, save) => log(app, tx, save, voucher, new Approvals(app, voucher.approvals)),
      });
    else {
      await data.transaction(async (tx) => endAsked(tx, voucher));
      core.run(() => core.showMessage('UploadedInvoiceNotCancable', [voucher.VouNumber]));
    }
  }
  return done;
}

// The company ---------------------------------------------------------------------------------------------------------

/** It says 0 where all went well, in one field or the other. */
interface Ended {
  StatusID?: number | string | null;
  Successfull?: number | string | null;
}

/** Sales and returns are cancelled there first, once it has them, and it says where they stand. Of all others it hears with the next upload. */
const AGREED_ON: Partial<Record<string, 'Invoice' | 'Return'>> = {
  bfruInvoiceHeader: 'Invoice',
  bfruReturnHeader: 'Return',
};
const isAgreedOn = ({ voucher }: Sale): boolean => voucher.TableName in AGREED_ON;
const isIn = ({ documents }: Sale, state: number): boolean =>
  documents.some(({ _IsUploaded }) => _IsUploaded === state);

/** "silent": nobody knows whether it is cancelled there. */
async function cancelAtCompany(
  app: App,
  { VouNumber: voucherNumber, VouTypeID: voucherType }: DocumentName,
): Promise<'cancelled' | 'refused' | 'silent'> {
  const outcome = await app.sync.request<{ data: Ended[] }>(
    'CanclelVoucher',
    { voucherType, voucherNumber },
    { silent: true, standard: ['hhVersion', 'hhDbVersion', 'dbVersion', 'companyId', 'ownerId'] },
  );
  if (!outcome.ok && outcome.reason !== 'refused') return 'silent';
  const [ended] = outcome.ok ? outcome.reply.data : [];
  if ([ended?.StatusID, ended?.Successfull].map(String).includes('0')) return 'cancelled';
  // Somebody there may have done it before, or this device, which has not heard the answer.
  const sale = await app.data.transaction((tx) =>
    readSale(tx, { VouNumber: voucherNumber, VouTypeID: voucherType }),
  );
  const kind = AGREED_ON[sale?.voucher.TableName ?? ''];
  const isCancelled = kind ? await isCancelledThere(app, kind, voucherNumber) : false;
  if (isCancelled === undefined) return 'silent';
  return isCancelled ? 'cancelled' : 'refused';
}

// Taking back ---------------------------------------------------------------------------------------------------------

interface Ending extends Undoing {
  /** Without the payment that it was earned by. */
  isAlone?: boolean;
  end(tx: Transaction, save: DocumentSave): Promise<unknown>;
}

/** What customers get for paying names the receipt. */
const EARNED = sql<{ number: string }, [type: number, number: string]>`
  SELECT InvoiceNumber AS number FROM bfruInvoiceHeader WHERE InvoiceType = ?1 AND InvoiceNumber = ?2 AND _ReceiptNumber IS NOT NULL
  UNION ALL SELECT ReturnNumber FROM bfruReturnHeader WHERE ReturnType = ?1 AND ReturnNumber = ?2 AND _ReceiptNumber IS NOT NULL`;

/** All in one transaction. Nothing when it was refused, which the user knows. */
export async function takeBack(
  app: App,
  name: DocumentName,
  { end, isAlone = false, ...undoing }: Ending,
): Promise<true | undefined> {
  const { core, menu, sales, tolka } = app;
  let released = 0;
  const ended = await tolka.saveDocument(async (tx, save) => {
    endAsked(tx, name);
    const sale = await readSale(tx, name);
    if (!sale || isCancelled(sale)) return true;
    const { voucher } = sale;
    const gone =
      isAlone && (await tx.getRecord(EARNED, name.VouTypeID, name.VouNumber)) ? [voucher] : sale.documents;
    if (sale.owedAgain) await oweAgain(app, tx, save, voucher);
    released = await undo(app, tx, save, { voucher, documents: gone }, undoing);
    await end(tx, save);
    return true;
  });
  if (!ended) return undefined;
  menu.reloadMenuStatus();
  if (released > 0) core.run(() => sales.settlePayments(0));
  return true;
}

/** That it was cancelled, who has allowed it, and why. */
async function log(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  name: DocumentName,
  approvals?: Approvals,
): Promise<void> {
  await approvals?.save(tx, { type: name.VouTypeID, number: name.VouNumber, date: save.date });
  const { action } = app;
  const sale = await readSale(tx, name);
  if (!sale) return;
  const { CustomerID, DocumentDate, TableName, TotalVal, VouNumber, VouTypeID } = sale.voucher;
  const document = [VouTypeID, VouNumber, save.date] as const;
  const steps: Partial<Record<string, () => ReturnType<typeof action.onCancelVoucher>>> = {
    bfruReturnRequestHeaderV2: () => action.onCancelReturnRequest(tx, ...document, false),
    bfruAdvanceNoteHeader: () => action.onCancelAdvancePayment(tx, TotalVal, ...document, false),
  };
  const step =
    steps[TableName] ??
    (() => action.onCancelVoucher(tx, CustomerID, TotalVal, VouTypeID, VouNumber, DocumentDate));
  await save.demand(step());
}

messages({
  CancelVoucher: ['Cancelling', 'جارٍ الإلغاء', 'Annulation'],
  UploadedInvoiceNotCancable: [
    'The company does not want {0} cancelled',
    'لم توافق الشركة على إلغاء {0}',
    "L'entreprise refuse l'annulation de {0}",
  ],
});
