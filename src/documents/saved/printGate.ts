/**
 * May a saved document be printed? What the tax authority has to clear is no invoice before that: where it still waits it is sent first, where
 * it was rejected there is no paper. Goods that came back together with an invoice are two papers, of which the user chooses one.
 *
 * The list, the list at a desk and the viewers have rules of their own, which stand side by side in `gates`.
 */
import type { App } from '../../app.ts';
import { messages, texts } from '../../base/translations.ts';
import type { HeldDocument } from '../../printing/heldDocuments.ts';
import type { PrintRecord } from '../../printing/printedDocument.ts';
import { CANCELLED, type SavedDocument } from './savedKind.ts';

/** What the rules look at. Of documents without an e-invoice there is no state. */
interface Facts {
  state: number | null | undefined;
  type: number | null | undefined;
  /** Of the invoice that was saved with a return; nothing where there is none. */
  invoice: { state: number | null | undefined; type: number | null | undefined } | undefined;
  direction: number | null | undefined;
  /** Simplified invoices are cleared before they count, too. */
  isDirect: boolean;
  /** It is to be printed as a delivery note, since it could not be sent. */
  isNote: boolean;
}

/** "choose": one of its two papers. "none": nothing is printed, neither now nor after sending it. */
type Verdict = 'print' | 'choose' | 'send' | 'rejected' | 'none';

const [WAITING, CLEARED, REJECTED] = [1, 2, 3];
const [TAX_INVOICE, SIMPLIFIED] = [1, 2];
const [ABROAD, INTERNAL] = [2, 3];

const paper = ({ invoice }: Facts): Verdict => (invoice ? 'choose' : 'print');
const isOpen = (state: number | null | undefined): boolean => Boolean(state) && state !== CLEARED;

export const gates = {
  /** A document of a list. */
  row(facts) {
    const { invoice, isDirect, isNote, state, type } = facts;
    const isCleared = state === CLEARED && (!invoice || invoice.state === CLEARED);
    const isForAuthority = type === TAX_INVOICE || isDirect || invoice?.type === TAX_INVOICE;
    if (state && !isCleared && isForAuthority && !isNote) {
      if (state === WAITING || invoice?.state === WAITING) return 'send';
      if (invoice) return 'choose';
      return state === REJECTED ? 'rejected' : 'none';
    }
    if (state === REJECTED && type === SIMPLIFIED && !isDirect) return invoice ? 'choose' : 'rejected';
    return paper(facts);
  },
  /** The marked document of a list at a desk: simplified ones are printed in any state. */
  desk(facts) {
    const { isNote, state, type } = facts;
    if (!isOpen(state) || type !== TAX_INVOICE || isNote) return paper(facts);
    return state === WAITING ? 'send' : state === REJECTED ? 'rejected' : 'none';
  },
  /** An opened invoice. */
  invoice({ direction, isDirect, isNote, state, type }) {
    const isForAuthority = type === TAX_INVOICE || isDirect || direction === ABROAD;
    if (isOpen(state) && !isNote && direction !== INTERNAL && isForAuthority)
      return state === WAITING ? 'send' : state === REJECTED ? 'rejected' : 'none';
    const isRefused = state === REJECTED && (type === SIMPLIFIED || direction !== ABROAD) && !isDirect;
    return isRefused ? 'rejected' : 'print';
  },
  /** Opened goods that came back. */
  return(facts) {
    const { direction, invoice, isDirect, isNote, state, type } = facts;
    const isCleared = (of: number | null | undefined) =>
      of === TAX_INVOICE || isDirect || direction === ABROAD;
    const [own, sold] = [isCleared(type), invoice !== undefined && isCleared(invoice.type)];
    const isDone = state === CLEARED && (!invoice || invoice.state === CLEARED);
    if (state && direction !== INTERNAL && !isDone && (own || sold)) {
      if (!isNote && ((state === WAITING && own) || (invoice?.state === WAITING && sold))) return 'send';
      if (invoice) return 'choose';
      if (state === REJECTED) return 'rejected';
      return isNote ? 'print' : 'none';
    }
    const isRefused = state === REJECTED && (type === SIMPLIFIED || direction !== ABROAD) && !isDirect;
    return isRefused && !invoice ? 'rejected' : paper(facts);
  },
} as const satisfies Record<string, (facts: Facts) => Verdict>;

export type Gate = keyof typeof gates;

/** Of a document as it was read, and as it is to be printed. */
function verdictOn(app: App, gate: Gate, document: SavedDocument, isNote = false): Verdict {
  return gates[gate]({
    state: document.ZatcaStatusID,
    type: document.ZatcaVoucherTypeID,
    direction: document.SalesDirectionID,
    invoice: document.InvNumber
      ? { state: document.InvoiceZatcaStatusID, type: document.InvoiceZatcaVoucherTypeID }
      : undefined,
    isDirect: app.tolka.zatcaSetting?.ZatcaB2CDirectClearanceModeID === 2,
    isNote,
  });
}

interface Print {
  gate: Gate;
  /** Reads it anew, since sending it changes it. */
  read: () => Promise<SavedDocument | undefined>;
  isNote?: boolean;
  /** What the company has answered for one that the device does not have. */
  held?: HeldDocument | undefined;
  /** Without being looked at first. */
  isAtOnce?: boolean | undefined;
  /** What only whoever prints it knows, such as that the next customer waits. */
  more?: Partial<PrintRecord> | undefined;
}

/** Prints it where that may be, and tells why not otherwise. Answers as `print` does. */
export async function printThroughGate(
  app: App,
  document: SavedDocument,
  print: Print,
): Promise<boolean | undefined> {
  const { core } = app;
  const { gate, isNote, read } = print;
  const refuse = async (message: string): Promise<undefined> =>
    void (await core.showMessage(message, [document.VoucherNumber]));
  if (document.StatusID === CANCELLED) return refuse('printNotAllowed');
  const verdict = verdictOn(app, gate, document, isNote);
  if (verdict === 'rejected')
    return refuse(
      document.VoucherType === RETURN ? 'NotAllowPrintRejectedReturn' : 'NotAllowPrintRejectedInvoice',
    );
  if (verdict === 'none') return refuse('NotAllowPrintNewInvoice');
  if (verdict === 'print') return printOne(app, document, print);
  if (verdict === 'choose') return printOneOfTwo(app, document, print);

  const sent = await app.einvoice.resendPendingZatcaInvoices({ LOBID: document.LineOfBusinessID });
  if (!sent.ok && sent.isTooEarly) return void (await sent.tell());
  const now = (await read()) ?? document;
  if (now.StatusID === CANCELLED) return undefined;
  // What the authority has taken is printed. What waits on would be sent without end.
  if (verdictOn(app, gate, now) !== 'send') return printThroughGate(app, now, print);
  if (sent.ok) return refuse('NotAllowPrintNewInvoice');
  const isWanted = await core.showConfirmMessage('printAsDeliveryNote', [document.VoucherNumber]);
  return isWanted === true ? printThroughGate(app, now, { ...print, isNote: true }) : undefined;
}

const RETURN = 10;

async function printOne(
  app: App,
  document: SavedDocument,
  { held, isAtOnce, isNote, more }: Print,
): Promise<boolean | undefined> {
  const { core, printing, tolka } = app;
  if (!(await tolka.getVouPri(document.VoucherCode, tolka.VouPrivilegPrint)))
    return void (await core.showMessage('NoPrivilegeToAccess'));
  const record = { ...more, ...paperOf(document), ...(isNote && { IsDeliveryNote: 1 }), held };
  return printing.print(record, isAtOnce);
}

/** By what the paper of a saved document is found. */
export const paperOf = (document: SavedDocument): PrintRecord => {
  const { IsDeliveryNote, VoucherCode, VoucherNumber, VoucherPaymentTransactionID, VoucherType } = document;
  return { VoucherCode, VoucherNumber, VoucherType, IsDeliveryNote, VoucherPaymentTransactionID };
};

/** The codes of the invoices that goods come back with. */
const INVOICES: Partial<Record<number, string>> = { 4: 'CASHINV', 5: 'CREDITINV', 9: 'FREEINV' };

/** A return and the invoice that was saved with it, each as a document of its own. */
const halves = {
  invoice: (both: SavedDocument): SavedDocument => ({
    ...both,
    VoucherCode: INVOICES[both.InvType!] ?? '',
    VoucherNumber: both.InvNumber!,
    VoucherType: both.InvType!,
    IsDeliveryNote: both.InvoiceIsDeliveryNote ?? null,
    ZatcaStatusID: both.InvoiceZatcaStatusID,
    ZatcaVoucherTypeID: both.InvoiceZatcaVoucherTypeID,
    InvNumber: null,
  }),
  return: (both: SavedDocument): SavedDocument => ({ ...both, InvNumber: null }),
} as const;

async function printOneOfTwo(app: App, document: SavedDocument, print: Print): Promise<boolean | undefined> {
  const { core } = app;
  const { gate, held, isNote, read } = print;
  const chosen = await core.showMenuList({
    rows: [
      { paper: 'invoice', name: core.getText(words.invoice, [document.InvNumber]) },
      { paper: 'return', name: core.getText(words.return, [document.VoucherNumber]) },
    ] as const,
    valueField: 'paper',
    displayField: 'name',
    title: core.getText(words.which),
  });
  if (!chosen) return undefined;
  const half = halves[chosen.paper];
  const one = half(document);
  return printThroughGate(app, one, {
    ...print,
    gate: gate === 'desk' ? 'row' : gate,
    // The other one may be cleared, or rejected.
    isNote: isNote === true && one.ZatcaStatusID === WAITING,
    held: held && (chosen.paper === 'invoice' ? app.printing.invoiceBeside(held) : held),
    async read() {
      const now = await read();
      return now && half(now);
    },
  });
}

const words = texts({
  which: ['Which paper?', 'أي مستند؟', 'Quel document ?'],
  invoice: ['Invoice {0}', 'الفاتورة {0}', 'Facture {0}'],
  return: ['Return {0}', 'المرتجع {0}', 'Retour {0}'],
});

messages({
  NotAllowPrintNewInvoice: [
    '{0} is not cleared yet, so it has no paper',
    'لم تُعتمد {0} بعد، فلا يمكن طباعتها',
    "{0} n'est pas encore validée : pas d'impression",
  ],
  'NotAllowPrintNewInvoice.more': [
    'The tax authority has not answered. It is sent again by itself.',
    'لم ترد هيئة الضرائب بعد. ستُرسل مجددًا تلقائيًا.',
    "L'administration fiscale n'a pas répondu. Le renvoi est automatique.",
  ],
  NotAllowPrintRejectedInvoice: [
    'The tax authority has rejected {0}, so it is not printed',
    'رفضت هيئة الضرائب {0}، فلا يمكن طباعتها',
    "L'administration fiscale a refusé {0} : pas d'impression",
  ],
  NotAllowPrintRejectedReturn: [
    'The tax authority has rejected the return {0}, so it is not printed',
    'رفضت هيئة الضرائب المرتجع {0}، فلا يمكن طباعته',
    "L'administration fiscale a refusé le retour {0} : pas d'impression",
  ],
  printAsDeliveryNote: [
    '{0} could not be sent. Print it as a delivery note?',
    'تعذر إرسال {0}. هل تريد طباعته كسند تسليم؟',
    "{0} n'a pas pu être envoyé. L'imprimer comme bon de livraison ?",
  ],
  'printAsDeliveryNote.yes': ['Print', 'طباعة', 'Imprimer'],
});
