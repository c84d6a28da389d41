/**
 * Confirms a document: first everything that may ask, then its rows with all that changes with them in one transaction, then what follows
 * each document.
 *
 *   await confirmDocument(this, {
 *     vou: this.waterDeliveryVou,
 *     total: () => this.text('itemCount', items.length),
 *     write: (tx, save, { vou }) => writeWaterDelivery(this.app, tx, save, vou, coupons),
 *   });
 *
 * Between the last check and the commit anything may have happened: `write` looks again at what it relies on, and refuses.
 */
import type { App } from '../app.ts';
import { messages } from '../base/translations.ts';
import type { CoreController } from '../core/CoreController.ts';
import { MenuState } from '../core/menu/menuEntries.ts';
import type { Choice } from '../core/messages/Messages.ts';
import type { NumberedVoucher } from '../core/numbering/numbering.ts';
import type { DocumentSave } from '../core/product/saveDocument.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import type { VoucherCode } from '../data/tables/vouchers.ts';
import { type AnyCheck, agree, type Check, type SlowCheck } from '../ui/asking/agree.ts';
import { UserAsker } from '../ui/asking/UserAsker.ts';

messages({
  ConfirmInvoice: ['Saving', 'جارٍ الحفظ', 'Enregistrement'],
  ConfirmVoucher: ['{0} {1}: {2}', '{0} {1}: {2}', '{0} {1} : {2}'],
  'ConfirmVoucher.more': ['{3}', '{3}', '{3}'],
  'ConfirmVoucher.yes': ['Save', 'حفظ', 'Valider'],
  'ConfirmVoucher.no': ['Back', 'رجوع', 'Revenir'],
  totalHasChanged: [
    'It comes to {0} now, not to {1}',
    'أصبح المجموع {0} بدلًا من {1}',
    'Le total est maintenant {0} au lieu de {1}',
  ],
  'totalHasChanged.more': [
    'New data have come meanwhile. Look at it again before you save.',
    'وصلت بيانات جديدة في هذه الأثناء. راجعه مرة أخرى قبل الحفظ.',
    "De nouvelles données sont arrivées entre-temps. Vérifiez avant d'enregistrer.",
  ],
  savedAllTheSame: [
    '{0} is saved, but something after that went wrong',
    'تم حفظ {0}، لكن حدث خطأ بعد ذلك',
    '{0} est enregistré, mais un problème est survenu ensuite',
  ],
  'savedAllTheSame.more': [
    'Do not enter it again.',
    'لا تُدخله مرة أخرى.',
    'Ne le saisissez pas une deuxième fois.',
  ],
});

/** A document as it is about to be saved, for its checks. */
export interface DocumentDraft {
  app: App;
  vou: NumberedVoucher;
  /** The kind, the number, and what it comes to. */
  title: readonly [name: string, number: string, total: string];
  /** Saves it, and takes everything back. Whatever would stop it then is told now: before a customer is charged. */
  rehearse(): Promise<boolean>;
}

/** What `write` gets: the number that the document has, and its customer's signature as columns of its header. */
export interface NumberedDocument {
  vou: NumberedVoucher;
  signed: { DigitalSignature?: string; DigitalSignatureCode?: string };
}

export interface DocumentPlan<Facts extends object> {
  /** The number that the screen has shown since it was opened, or the code of its kind. */
  vou: NumberedVoucher | VoucherCode;
  total: () => string;
  /** It was saved before, and changes: it keeps its number, and those who approved it then stand with it. */
  isEdit?: boolean;
  /** Somebody else has made and numbered it, such as a warehouse; here it is answered. */
  isNumbered?: true;
  checks?: readonly AnyCheck<Facts & DocumentDraft>[];
  /** What the checks look at, besides the draft. */
  facts?: Facts;
  asker?: UserAsker;
  /** The last question before it counts, where it is another one than what the document comes to. Nobody is asked about a draft. */
  question?: { message: string; params: readonly unknown[] } | 'none';
  /** What else that question tells, such as points that it costs the customer. */
  more?: (tx: Transaction) => Promise<string>;
  /** Its header has columns for the customer's signature, which the company may want on this kind. */
  isSigned?: true;
  /** What he signs for, as plain data, where the total may stay the same although that changes. */
  signedFor?: unknown;
  /** It has a paper, which he may want at once. */
  isPrinted?: true;
  /** What comes after that question: the customer's code, or the charge of his card. */
  lastChecks?: readonly AnyCheck<Facts & DocumentDraft>[];
  /**
   * Makes what is saved along and takes its time, such as e-invoices, when all is agreed and before the customer is charged. All of it is made
   * at this moment. False when it cannot be made, which the user knows. `write` ends with `makeAgain` where it does not hold any more.
   */
  prepare?: (at: Date) => Promise<boolean>;
  write: (tx: Transaction, save: DocumentSave, document: NumberedDocument) => Promise<unknown>;
  /** The entry of the menu that is done with it. */
  menuCode?: string;
  /** Moments at which the company may want a synchronisation. */
  events?: readonly string[];
  /** What else follows, when the screen has closed. */
  follow?: readonly ((vou: NumberedVoucher) => unknown)[];
}

/** Its number; nothing when it was not saved, which the user knows. */
export async function confirmDocument<Facts extends object = object>(
  screen: ScreenController,
  plan: DocumentPlan<Facts>,
): Promise<NumberedVoucher | undefined> {
  const { app, core, data, menu, sync, tolka } = screen;
  const { asker = new UserAsker(app), checks = [], lastChecks = [], menuCode } = plan;
  const numbered =
    typeof plan.vou === 'string'
      ? await data.transaction((tx) => tolka.getOwnerVou(tx, plan.vou as string))
      : undefined;
  if (numbered?.ok === false) return void (await core.showMessage(numbered.message));
  const shown = numbered?.vou ?? (plan.vou as NumberedVoucher);
  const title = [core.lan(shown, 'VouTypeName'), shown.VouNumber, plan.total()] as const;
  const paper = plan.isPrinted && (await app.printing.offer(shown.VouTypeCode));

  const content = JSON.stringify([title, plan.signedFor]);
  const kept = signatures.get(screen);
  let signed = kept?.content === content ? kept.signed : {};
  let hasAgreed = false;
  /** The moment of what was prepared. */
  let madeAt: Date | undefined;
  const prepare = async () => {
    const at = core.getDate();
    madeAt = (await core.busy('ConfirmInvoice', () => plan.prepare!(at))) ? at : undefined;
    return madeAt !== undefined;
  };
  const tryToWrite = (isRehearsal: boolean) =>
    tolka.saveDocument(async (tx, save) => {
      if (plan.isEdit) await save.demandRight({ changes: [shown.VouTypeCode] });
      if (plan.isNumbered) await save.demandRight({ makes: [shown.VouTypeCode] });
      const vou = plan.isEdit || plan.isNumbered ? shown : await save.takeNumber(shown);
      await plan.write(tx, save, { vou, signed });
      // What was agreed to, and perhaps signed, is what is saved. New data may have come in the midst of this.
      if (plan.total() !== title[2]) save.refuse('totalHasChanged', plan.total(), title[2]);
      if (!plan.isEdit)
        await asker.approvals.save(tx, { type: vou.VouTypeID, number: vou.VouNumber, date: save.date });
      if (menuCode) menu.storeOperationState(tx, menuCode, MenuState.Finished, vou);
      core.screens.runtime.saved(tx, screen, [title[0], vou.VouNumber, title[2]]);
      if (isRehearsal) endRehearsal();
      return vou;
    }, madeAt);
  const write = async (isRehearsal = false): Promise<NumberedVoucher | undefined> => {
    for (;;) {
      if (plan.prepare && !madeAt && !(await prepare())) return undefined;
      try {
        return await tryToWrite(isRehearsal);
      } catch (error) {
        if (!(error instanceof Outdated)) throw error;
        madeAt = undefined;
      }
    }
  };

  const tellMore = async () => (plan.more ? data.transaction(plan.more) : '');
  const isSigned: Check<object> = () =>
    plan.isSigned && shown.UseDigitalSignature === 1 && !signed.DigitalSignature
      ? {
          message: 'Loading',
          fetch: async () => {
            const signature = await askSignature(app, [...title, await tellMore()], paper);
            if (signature) {
              signed = signature;
              hasAgreed = true;
              signatures.set(screen, { content, signed });
            }
            return signature !== undefined;
          },
        }
      : undefined;
  // Who has signed has agreed.
  const isConfirmed: SlowCheck<object> = async () => {
    if (hasAgreed || plan.question === 'none') return undefined;
    return {
      ...(plan.question ?? { message: 'ConfirmVoucher', params: [...title, await tellMore()] }),
      isQuestion: true,
      choice: paper,
    };
  };

  const draft = { ...plan.facts!, app, vou: shown, title, rehearse: () => rehearse(() => write(true)) };
  if (!(await agree([...checks, isSigned, isConfirmed, ...lastChecks], draft, asker))) return undefined;
  const vou = await core.busy('ConfirmInvoice', () => write());
  if (!vou) return undefined;
  await followUp(core, vou.VouNumber, [
    () => menu.reloadMenuStatus(),
    () => core.removePanel(screen),
    () => core.tell('documentSaved', [title[0], vou.VouNumber, title[2]]),
    // Other screens have read what this document has changed.
    () => core.onPanelChange('voucherSaved', {}),
    // Nobody waits for these.
    () =>
      core.run(async () => {
        for (const event of plan.events ?? []) await sync.checkSyncEvent(event);
      }),
    ...(plan.follow ?? []).map((step) => () => step(vou)),
    () => paper?.isOn && (() => app.printing.printVoucher(vou)),
  ]);
  return vou;
}

class Outdated extends Error {}

/** Ends a save whose preparations do not hold any more: they are made anew, and it begins again. */
export function makeAgain(): never {
  throw new Outdated();
}

/** Whoever has signed need not do it again when something else has held the document up, as long as it says the same. */
const signatures = new WeakMap<ScreenController, { content: string; signed: NumberedDocument['signed'] }>();

/** The customer's signature below a document, as columns of its header. Nothing when he has not signed. */
export async function askSignature(
  { core }: App,
  title: readonly unknown[],
  choice?: Choice,
): Promise<NumberedDocument['signed'] | undefined> {
  const signed = await core.addPanelModal('core-signature', {
    confirmMessage: 'ConfirmVoucher',
    confirmValue: [...title],
    choice,
  });
  return signed && { DigitalSignature: signed.signatureData, DigitalSignatureCode: signed.signatureNote };
}

class Rehearsed extends Error {}

/** Ends a save that was only tried. */
export function endRehearsal(): never {
  throw new Rehearsed();
}

/** Whether a save would succeed that ends with `endRehearsal`. Where not, the user knows why. */
export async function rehearse(save: () => Promise<unknown>): Promise<boolean> {
  try {
    await save();
    return false;
  } catch (error) {
    if (error instanceof Rehearsed) return true;
    throw error;
  }
}

/**
 * What follows a saved document. None of it can undo the save: where a step fails, the others follow all the same, and the screen closes.
 * Nobody may enter the same again. What a step answers as a function is told last.
 */
export async function followUp(
  core: CoreController,
  number: string | undefined,
  steps: readonly (() => unknown)[],
): Promise<void> {
  let hasFailed = false;
  const attempt = async (work: () => unknown): Promise<unknown> => {
    try {
      return await work();
    } catch (error) {
      core.messages.logDefect(error);
      hasFailed = true;
      return undefined;
    }
  };
  const last: unknown[] = [];
  // Until it has closed, nothing on the screen can be tapped.
  await core.busy('ConfirmInvoice', async () => {
    for (const step of steps) last.push(await attempt(step));
  });
  for (const tell of last) if (typeof tell === 'function') await attempt(() => tell());
  if (hasFailed) await core.showMessage('savedAllTheSame', [number]);
}
