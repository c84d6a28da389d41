/**
 * The paper of a stock document before it counts. It is read through; and where the company wants that, its code is scanned, which confirms the
 * document: so whoever hands over the goods has signed the paper first.
 */
import { DocumentSave } from '../../core/product/saveDocument.ts';
import type { StockDocumentController as Screen, StockDraft } from './StockDocumentController.ts';

/** The value of `ConfirmLoadOrderMode` and `ConfirmUnloadOrderMode` with which the draft confirms. */
const BY_DRAFT = 2;

export const isConfirmedByDraft = ({ kind, tolka }: Screen): boolean =>
  kind.confirmMode !== undefined && tolka.getSetting(kind.confirmMode, 1) === BY_DRAFT;

async function print({ app, draft, kind, vou }: Screen): Promise<void> {
  // A blank for a number is what a draft shows, and no saved document has it. Its code is that of the number which it will get.
  const unnumbered = { ...vou, VouNumber: ' ', VouBarcode: vou.VouNumber };
  const record = { VoucherCode: kind.code, VoucherType: vou.VouTypeID, VoucherNumber: ' ' };
  const printed: StockDraft = { ...draft, isEdit: false, isForPaper: true };
  await app.printing.printDraft(record, (tx) =>
    kind.write(tx, new DocumentSave(app, tx), printed, { vou: unnumbered, signed: {} }),
  );
}

export async function printDraft(screen: Screen): Promise<void> {
  const { core, kind, tolka } = screen;
  if (!(await screen.isComplete())) return;
  if (await tolka.getVouPri(kind.code, tolka.VouPrivilegPrintDraft)) await print(screen);
  else await core.showMessage('NoPrivilegeToAccess');
}

/** Who may make the document may print it for that. */
export async function printToConfirm(screen: Screen): Promise<void> {
  if (!(await screen.isComplete())) return;
  await print(screen);
  await screen.core.showMessage('EnterLoadOrderBarcode');
}
