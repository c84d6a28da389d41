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
import type { PrintRecord } from '../printing/printedDocument.ts';
import { type AnyCheck, agree, type Check, type SlowCheck } from '../ui/asking/agree.ts';
import { UserAsker } from '../ui/asking/UserAsker.ts';

messages({
  ConfirmInvoice: ['Saving', 'جارٍ الحفظ', 'Enregistrement'],
  ConfirmVoucher: ['{0} {1}: {2}', '{0} {1}: {2}', '{0} {1} : {2}'],
  'ConfirmVoucher.more': ['{3}', '{3}', '{3}'],
  'ConfirmVoucher.yes': ['Save', 'حفظ', 'Valider'],
  'ConfirmVoucher.no': ['Back', 'رجوع', 'Revenir'],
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
  /** Reads those facts again in the transaction that can have changed since, such as how full the van is. If they have, the checks ask anew. */
  readAgain?: (tx: Transaction) => Promise<Partial<Facts>>;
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
  /** What its print has to know besides, such as the payment whose slip follows. */
  printed?: () => Partial<PrintRecord>;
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
  const { asker = new UserAsker(app), checks = [], events = [], facts, follow = [], lastChecks = [] } = plan;
  const { vou: given } = plan;
  const numbered =
    typeof given === 'string'
      ? await data.transaction((tx) => tolka.getOwnerVou(tx, given))
      : { ok: true as const, vou: given };
  if (!numbered.ok) return void (await core.showMessage(numbered.message));
  const { vou: shown } = numbered;
  const paper = plan.isPrinted && (await app.printing.offer(shown.VouTypeCode));
  const document = new ConfirmedDocument(screen, plan, { asker, paper, vou: shown });
  const { isConfirmed, isSigned, title } = document;

  const draft = {
    ...facts!,
    app,
    vou: shown,
    title,
    rehearse: () => rehearse(() => document.write(endRehearsal)),
  };
  const allChecks = [...checks, isSigned, isConfirmed, ...lastChecks];
  const agreed = new Set<AnyCheck<typeof draft>>();
  let vou: NumberedVoucher | undefined | 'changed' = 'changed';
  while (vou === 'changed') {
    if (!(await agree(allChecks, draft, asker, agreed))) return undefined;
    vou = await core
      .busy('ConfirmInvoice', () => document.write())
      .catch((error: unknown) => {
        if (!(error instanceof Changed)) throw error;
        Object.assign(draft, error.facts);
        // He has said that he wants it. What supervisors have allowed may not be enough any more.
        for (const check of allChecks) if (check !== isConfirmed) agreed.delete(check);
        return 'changed';
      });
  }
  if (!vou) return undefined;
  await followUp(core, vou.VouNumber, [
    () => core.removePanel(screen),
    () => menu.reloadMenuStatus(),
    () => core.tell('documentSaved', [title[0], vou.VouNumber, title[2]]),
    // Nobody waits for these.
    () =>
      core.run(async () => {
        for (const event of events) await sync.checkSyncEvent(event);
      }),
    ...follow.map((step) => () => step(vou)),
    () => paper?.isOn && (() => app.printing.printVoucher(vou, plan.printed?.())),
  ]);
  return vou;
}

interface Asked {
  /** The number that is shown. Its own may be another one by then. */
  vou: NumberedVoucher;
  asker: UserAsker;
  /** Whether he wants it on paper, where that is asked. */
  paper: Choice | undefined;
}

/** A document between the last question and its rows: what was agreed to, signed and prepared is what is written. */
class ConfirmedDocument<Facts extends object> {
  readonly title: DocumentDraft['title'];
  readonly #screen: ScreenController;
  readonly #plan: DocumentPlan<Facts>;
  readonly #asked: Asked;
  /** What he signs for. */
  readonly #content: string;
  #signed: NumberedDocument['signed'];
  #hasAgreed = false;
  /** The moment of what was prepared. */
  #madeAt: Date | undefined;

  constructor(screen: ScreenController, plan: DocumentPlan<Facts>, asked: Asked) {
    const { vou } = asked;
    this.#screen = screen;
    this.#plan = plan;
    this.#asked = asked;
    this.title = [screen.core.lan(vou, 'VouTypeName'), vou.VouNumber, plan.total()];
    this.#content = JSON.stringify([this.title, plan.signedFor]);
    const kept = signatures.get(screen);
    this.#signed = kept?.content === this.#content ? kept.signed : {};
  }

  // The last questions ------------------------------------------------------------------------------------------------

  readonly isSigned: Check<object> = () =>
    this.#plan.isSigned && this.#asked.vou.UseDigitalSignature === 1 && !this.#signed.DigitalSignature
      ? { message: 'Loading', fetch: () => this.#sign() }
      : undefined;

  async #sign(): Promise<boolean> {
    const { app } = this.#screen;
    const signed = await askSignature(app, [...this.title, await this.#tellMore()], this.#asked.paper);
    if (!signed) return false;
    this.#signed = signed;
    signatures.set(this.#screen, { content: this.#content, signed });
    // Who has signed has agreed.
    this.#hasAgreed = true;
    return true;
  }

  readonly isConfirmed: SlowCheck<object> = async () => {
    const { question } = this.#plan;
    if (this.#hasAgreed || question === 'none') return undefined;
    const asked = question ?? {
      message: 'ConfirmVoucher',
      params: [...this.title, await this.#tellMore()],
    };
    return { ...asked, isQuestion: true, choice: this.#asked.paper };
  };

  async #tellMore(): Promise<string> {
    const { more } = this.#plan;
    return more ? this.#screen.data.transaction(more) : '';
  }

  // Its rows ----------------------------------------------------------------------------------------------------------

  /** Prepares and writes it, again and again until what was prepared still holds. `last` may end the transaction. */
  async write(last?: () => never): Promise<NumberedVoucher | undefined> {
    for (;;) {
      if (this.#plan.prepare && !this.#madeAt && !(await this.#prepare())) return undefined;
      try {
        return await this.#tryToWrite(last);
      } catch (error) {
        if (!(error instanceof Outdated)) throw error;
        this.#madeAt = undefined;
      }
    }
  }

  async #prepare(): Promise<boolean> {
    const { core } = this.#screen;
    const at = core.getDate();
    const isMade = await core.busy('ConfirmInvoice', () => this.#plan.prepare!(at));
    this.#madeAt = isMade ? at : undefined;
    return isMade;
  }

  #lookAgain(now: Partial<Facts>): void {
    const facts = this.#plan.facts!;
    const before = Object.keys(now).map((name) => [name, facts[name as keyof Facts]]);
    if (JSON.stringify(Object.fromEntries(before)) === JSON.stringify(now)) return;
    Object.assign(facts, now);
    throw new Changed(now);
  }

  #tryToWrite(last?: () => never): Promise<NumberedVoucher | undefined> {
    const { core, menu, tolka } = this.#screen;
    const { isEdit, isNumbered, menuCode, readAgain, total, write } = this.#plan;
    const { asker, vou: shown } = this.#asked;
    const [name, , agreed] = this.title;
    return tolka.saveDocument(async (tx, save) => {
      if (isEdit) await save.demandRight({ changes: [shown.VouTypeCode] });
      if (isNumbered) await save.demandRight({ makes: [shown.VouTypeCode] });
      if (readAgain && !last) this.#lookAgain(await readAgain(tx));
      const vou = isEdit || isNumbered ? shown : await save.takeNumber(shown);
      await write(tx, save, { vou, signed: this.#signed });
      // New data may have come in the midst of this.
      if (total() !== agreed) save.refuse('totalHasChanged', total(), agreed);
      if (!isEdit)
        await asker.approvals.save(tx, { type: vou.VouTypeID, number: vou.VouNumber, date: save.date });
      if (menuCode) menu.storeOperationState(tx, menuCode, MenuState.Finished, vou);
      core.screens.runtime.saved(tx, this.#screen, [name, vou.VouNumber, agreed]);
      last?.();
      return vou;
    }, this.#madeAt);
  }
}

class Outdated extends Error {}

/** Ends a save whose checks have looked at something else than there is now. */
class Changed extends Error {
  readonly facts: object;

  constructor(facts: object) {
    super();
    this.facts = facts;
  }
}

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
