/**
 * The box that tells what the tax authority has said of e-invoices: one, or several at once. Its heading says whether they count, a few words
 * below it what is to be done. Then come the remarks, which are the authority's own. One that it would refuse is told of before it is saved.
 */
import { html, nothing, type TemplateResult } from 'lit';
import type { App } from '../app.ts';
import { toDMYString } from '../base/dates.ts';
import { messages, type Text, texts } from '../base/translations.ts';
import type { NewMessageBoxController } from '../core/messages/core-newmessagebox.ts';
import { question, templates } from '../core/messages/question.ts';
import {
  type Complaint,
  complaintRows,
  complaintsEntry,
  copyEntry,
} from '../core/messages/questionEntries.ts';
import { type IconName, icon } from '../kit/icon.ts';
import { code } from '../kit/number.ts';

/**
 * The first two count as valid, the last two do not. It is not the Standing of
 * rejectedInvoices.ts, which knows 'waiting' but not 'remarked'.
 */
export type Standing = 'cleared' | 'remarked' | 'rejected' | 'cancelled';

export interface Result {
  VoucherNumber: string;
  VoucherDate: string | null;
  standing: Standing;
  remarks: readonly Complaint[];
}

/**
 * Both are off unless the caller sets them: the box then has a single key and showResults answers
 * false.
 */
interface Shown {
  /** The user may have what is rejected cancelled. */
  mayCancel?: boolean;
  /** He may not remember them: they are not what he has just done. */
  isOldInvoice?: boolean;
}

/** The values of `ZatcaRejectedVoucherCancellationModeID`: a rejected voucher is cancelled by itself, or when the user wants it. */
export const Cancelled = { byItself: 2, ifWanted: 3 } as const;

/**
 * What the box carries while it is open. The remarks are in it twice: directly, for drawing them,
 * and under zatca, for the keys that copy them.
 */
interface LabelData {
  /** With the remarks as the keys find them that copy those of one e-invoice. */
  data: (Result & { zatca: { validationResults: { errorMessages: readonly Complaint[] } } })[];
  /**
   * Matters only for a single e-invoice, whose date is then shown. In a list each one has its date
   * anyway.
   */
  isOldInvoice: boolean;
  /**
   * showResults sets either ifWanted or 0 here, and the drawing looks for ifWanted alone.
   */
  ZatcaRejectedVoucherCancellationModeID: number;
}
type Box = NewMessageBoxController<LabelData>;

/** Answers whether the user wants them cancelled. */
export async function showResults(
  { core }: App,
  results: readonly Result[],
  { isOldInvoice = false, mayCancel = false }: Shown = {},
): Promise<boolean> {
  const LabelData: LabelData = {
    data: results.map((result) => ({
      ...result,
      zatca: { validationResults: { errorMessages: result.remarks } },
    })),
    isOldInvoice,
    ZatcaRejectedVoucherCancellationModeID: mayCancel ? Cancelled.ifWanted : 0,
  };
  // Every name that templateOf can give is drawn by the same resultBox. The name decides the
  // wording.
  const answer = await core.showNewMessageBox({ tplMessage: templateOf(results), LabelData });
  // Without mayCancel, ok merely closes the box, so it must not be taken for a wish to cancel.
  // With it, anything but ok keeps the e-invoices, also when no answer comes back.
  return mayCancel && answer?.key === 'ok';
}

const isRejected = ({ standing }: Result): boolean => standing === 'rejected' || standing === 'cancelled';

/**
 * Picks the message by the worst that has happened, so the order of the tests matters. One cleared
 * and one rejected give ZatcaMixMessage, one cleared and one remarked give
 * MultipleZatcaWarningMessage. It needs at least one result, because every() holds for an empty
 * list, which would be reported as rejected.
 */
function templateOf(results: readonly Result[]): string {
  const isOne = results.length === 1;
  if (results.every(isRejected)) return isOne ? 'ZatcaErrorMessage' : 'MultipleZatcaErrorsMessage';
  if (results.some(isRejected)) return 'ZatcaMixMessage';
  // By now none is rejected, so a single remark among many cleared ones is enough for the warning.
  if (results.some(({ standing }) => standing === 'remarked'))
    return isOne ? 'ZatcaWarningMessage' : 'MultipleZatcaWarningMessage';
  return isOne ? 'ZatcaClearedMessage' : 'MultipleZatcaClearedMessage';
}

// How it looks --------------------------------------------------------------------------------------------------------

function resultBox(box: Box): TemplateResult {
  const { data: results, isOldInvoice, ZatcaRejectedVoucherCancellationModeID: mode } = box.LabelData;
  const [first, ...others] = results;
  // The heading is about those that do not count, if there are any.
  const meant = results.some(isRejected) ? results.filter(isRejected) : results;
  // Fills {0} of the heading. With three results of which one is rejected, that one's number
  // stands there; with two rejected it says "2 e-invoices".
  const name = meant.length === 1 ? meant[0]!.VoucherNumber : box.text(words.eInvoices, meant.length);
  const isAsked = mode === Cancelled.ifWanted;
  // All have to be cancelled. If one is only rejected, the heading stays with the rejection, and
  // the list tells which of them were cancelled.
  const isCancelled = results.every(({ standing }) => standing === 'cancelled');
  // The question comes before the statement: while the user is still being asked, the wording must
  // match the two keys below.
  const wording = isAsked ? 'ZatcaErrorCancel' : isCancelled ? 'ZatcaErrorCancelled' : box.config.tplMessage;
  // What keeps everything as it is is the main key.
  const keys = isAsked ? ['ok', 'cancel'] : ['ok'];
  // Several become a list, each with its own head and remarks. A single one is named by the
  // heading already, so its remarks follow directly, and its copy key has the fixed index 0.
  const entries =
    others.length > 0
      ? html`<ul class="fields">${results.map((result, index) => entryOf(box, result, index))}</ul>`
      : [
          isOldInvoice && first ? html`<p class="quiet">${toDMYString(first.VoucherDate)}</p>` : nothing,
          complaintsEntry(box, 'MultiErrorCopy_0', first?.remarks),
        ];
  return question(box, keys, [name], entries, wording);
}

/**
 * The satisfies clause makes the compiler ask for an entry here for each Standing, and for a sign
 * that exists as an icon. The look becomes a CSS class, and is empty for what is simply cleared.
 */
const standings = {
  cleared: ['', 'check', ['Cleared', 'معتمدة', 'Validée']],
  remarked: ['warn', 'warn', ['Cleared, with remarks', 'معتمدة مع ملاحظات', 'Validée, avec remarques']],
  rejected: ['bad', 'stop', ['Rejected', 'مرفوضة', 'Refusée']],
  cancelled: ['bad', 'ban', ['Rejected and cancelled', 'مرفوضة وملغاة', 'Refusée et annulée']],
} as const satisfies Record<Standing, [look: string, sign: IconName, text: Text]>;

/** Which one it is, and what has become of it. */
function headOf(box: Box, { standing, VoucherDate, VoucherNumber }: Result): TemplateResult {
  const [look, sign, text] = standings[standing];
  return html`<b>${code(VoucherNumber)}</b> <span class="quiet">${toDMYString(VoucherDate)}</span><br />
    <span class="state ${look}">${icon(sign)}${box.text(text)}</span>`;
}

/**
 * The index is the position in LabelData.data, so MultiErrorCopy_2 belongs to the third e-invoice.
 * It must count over all results, not only the rejected ones. Without remarks there is nothing to
 * copy, and the key is left out.
 */
const entryOf = (
  box: Box,
  result: Result,
  index: number,
): TemplateResult => html`<li>${headOf(box, result)}</li>
  ${complaintRows(result.remarks)}
  ${result.remarks.length > 0 ? html`<li>${copyEntry(box, `MultiErrorCopy_${index}`)}</li>` : nothing}`;

// Before it is saved --------------------------------------------------------------------------------------------------

interface Refused {
  /**
   * Directly at the top, not under zatca as in LabelData, and copied by the key ErrorCopy, which
   * has no index.
   */
  errorMessages: readonly Complaint[];
}

/** Tells what keeps the tax authority from taking an e-invoice that is not saved yet. */
export async function showZatcaValidationErrorMessage(
  { core }: App,
  errorMessages: readonly Complaint[],
): Promise<void> {
  // The answer is not used: the box has one key, and the caller only waits until it is closed.
  await core.showNewMessageBox<Refused>({
    tplMessage: 'ZatcaValidationErrorMessage',
    LabelData: { errorMessages },
  });
}

// Runs when the module is loaded, so it has to be imported before one of these boxes is opened.
// The names must be those that templateOf returns. The words further down are read only when a box
// is drawn.
templates({
  ZatcaClearedMessage: resultBox,
  MultipleZatcaClearedMessage: resultBox,
  ZatcaWarningMessage: resultBox,
  MultipleZatcaWarningMessage: resultBox,
  ZatcaErrorMessage: resultBox,
  MultipleZatcaErrorsMessage: resultBox,
  ZatcaMixMessage: resultBox,
  // No parameters, since its wording has no {0}: an e-invoice that is not saved yet is not named.
  ZatcaValidationErrorMessage: (box: NewMessageBoxController<Refused>) =>
    question(box, ['ok'], [], complaintsEntry(box, 'ErrorCopy', box.LabelData.errorMessages)),
});

// What it says --------------------------------------------------------------------------------------------------------

const words = texts({
  eInvoices: [
    '{0|1 e-invoice|# e-invoices}',
    '{0|فاتورة إلكترونية واحدة|فاتورتين إلكترونيتين|# فواتير إلكترونية|# فاتورة إلكترونية}',
    '{0|1 facture|# factures}',
  ],
});

/**
 * Here and in the wordings below, {0} is either a voucher number or a counted phrase such as "3
 * e-invoices", so the sentence has to read well with both.
 */
const cleared: Text = [
  'The tax authority has cleared {0}',
  'اعتمدت هيئة الضرائب {0}',
  "L'administration fiscale a validé {0}",
];
const remarked: Text = [
  'The tax authority has cleared {0}, with remarks',
  'اعتمدت هيئة الضرائب {0} مع ملاحظات',
  "L'administration fiscale a validé {0}, avec des remarques",
];
const isValid: Text = [
  'Valid: go on as usual. The office should read the remarks.',
  'كل شيء سارٍ، تابع كالمعتاد. على المكتب قراءة الملاحظات.',
  'Tout est valable, continuez normalement. Le bureau devrait lire les remarques.',
];
/**
 * Serves the mixed message too, where {0} covers the rejected ones alone: with two of five
 * rejected it says "has rejected 2 e-invoices".
 */
const rejected: Text = [
  'The tax authority has rejected {0}',
  'رفضت هيئة الضرائب {0}',
  "L'administration fiscale a refusé {0}",
];
const isCorrected: Text = [
  'Saved, but not valid yet. Do not enter it again: once the mistake is corrected, issue it anew from the rejected invoices.',
  'تم الحفظ، لكن المستند غير سارٍ بعد. لا تُدخله مرة أخرى، بل أعد إصداره من الفواتير المرفوضة بعد تصحيح الخطأ.',
  "Enregistré, mais pas encore valable. Ne le ressaisissez pas : une fois l'erreur corrigée, réémettez-le depuis les factures refusées.",
];

// ZatcaErrorCancel and ZatcaErrorCancelled have no template of their own; resultBox puts them in
// place of the template's name. The endings .ok and .cancel label the keys of the same names. A
// cleared result has no .more, as nothing is left to do.
messages({
  ZatcaClearedMessage: cleared,
  MultipleZatcaClearedMessage: cleared,
  ZatcaWarningMessage: remarked,
  'ZatcaWarningMessage.more': isValid,
  MultipleZatcaWarningMessage: remarked,
  'MultipleZatcaWarningMessage.more': isValid,
  ZatcaErrorMessage: rejected,
  'ZatcaErrorMessage.more': isCorrected,
  MultipleZatcaErrorsMessage: rejected,
  'MultipleZatcaErrorsMessage.more': isCorrected,
  ZatcaMixMessage: rejected,
  'ZatcaMixMessage.more': isCorrected,
  ZatcaErrorCancelled: [
    'Cancelled: the tax authority has rejected {0}',
    'تم الإلغاء: رفضت هيئة الضرائب {0}',
    "Annulé : l'administration fiscale a refusé {0}",
  ],
  'ZatcaErrorCancelled.more': [
    'It does not count any more. Goods and money go back.',
    'لم يعد المستند محتسبًا. تُعاد البضاعة والمبلغ.',
    "Cela ne compte plus. Les articles et l'argent sont rendus.",
  ],
  ZatcaErrorCancel: [
    'The tax authority has rejected {0}. Cancel it?',
    'رفضت هيئة الضرائب {0}. هل تريد الإلغاء؟',
    "L'administration fiscale a refusé {0}. Annuler ?",
  ],
  'ZatcaErrorCancel.more': [
    'If you cancel, goods and money go back. If you keep it, it is issued anew from the rejected invoices, once the mistake is corrected.',
    'عند الإلغاء تُعاد البضاعة والمبلغ. وعند الإبقاء يُعاد إصداره من الفواتير المرفوضة بعد تصحيح الخطأ.',
    "Si vous annulez, les articles et l'argent sont rendus. Sinon, réémettez-le depuis les factures refusées, une fois l'erreur corrigée.",
  ],
  'ZatcaErrorCancel.ok': ['Cancel it', 'إلغاء المستند', "L'annuler"],
  'ZatcaErrorCancel.cancel': ['Keep it', 'الإبقاء عليه', 'Le garder'],
  ZatcaValidationErrorMessage: [
    'The tax authority would not take this invoice',
    'لن تقبل هيئة الضرائب هذه الفاتورة',
    "L'administration fiscale refuserait cette facture",
  ],
  'ZatcaValidationErrorMessage.more': [
    'Nothing is issued yet. Correct what is wrong, or tell the office.',
    'لم يصدر شيء بعد. صحّح الخطأ أو أبلغ المكتب.',
    "Rien n'est encore émis. Corrigez l'erreur ou signalez-la au bureau.",
  ],
});
