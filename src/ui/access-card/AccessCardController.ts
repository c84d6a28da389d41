/**
 * Asks for the approval of a supervisor. He gives it by a card, by a code over the phone, or online. Whichever comes first
 * closes the dialog, and the work that needed it goes on.
 */
import type { App } from '../../app.ts';
import { addDays, toTolkaString } from '../../base/dates.ts';
import { readObject } from '../../base/encodings.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Failure } from '../../data/outcomes.ts';
import type { ACTransaction } from '../../data/tables/accessCards.ts';
import type { Owner } from '../../data/tables/owner.ts';
import type { KeyTap, LabelChange } from '../../kit/label.ts';
import { CodeEntry } from '../pad/CodeEntry.ts';
import type { Approval, ApprovalDetails } from './Approvals.ts';
import {
  codeRules,
  codesHaveLetters,
  drawChallenge,
  type ReadAnswer,
  readAnswer,
  writeRequest,
} from './approvalCodes.ts';
import { isEnough } from './approvalLimits.ts';
import { OnlineRequest } from './OnlineRequest.ts';
import {
  getACPrivileges,
  getACTransaction,
  getAccessCard,
  getNamesOfCustomer,
  getReasonUseAC,
  hasLetterCards,
} from './queries.ts';
import { ReasonChoice } from './ReasonChoice.ts';
import texts from './texts.ts';

/** Reasons for customers who were not visited are asked before, each for itself. */
const UNVISITED = 19;
/** A company's `AllowSendACCodeRequest`. */
const NEVER = 0;
const AT_ONCE = 2;

type AccessCardConfig = ApprovalDetails & { ACTransCode: string };

export class AccessCardController extends ScreenController<AccessCardConfig, Approval> {
  ACTransRecord!: ACTransaction;
  reasons!: ReasonChoice;
  /** The code of a card, or the answer of a supervisor: typed, scanned or received. */
  readonly code = new CodeEntry();
  /** Whether codes may have letters, as some cards and some companies have. They are typed on the keyboard of the device. */
  hasLetters = false;
  isSpelling = false;
  /** Whether the keypad is there. Reasons need its room until they are chosen. */
  isTyping = false;
  readonly request = new OnlineRequest(this.app, (code) => this.#onDecision(code));

  /** Digits that an answer has to repeat. */
  #challenge = '';
  /** The digits that the answer of the online request has to repeat, and that answer once it is there. */
  #requested = '';
  #received: string | undefined;
  #owner: Owner | undefined;

  async initPanel({ ACTransCode, HHEntryReasonsMode }: AccessCardConfig) {
    const { app, core, data, tolka } = this;
    const { operation, owner, reasons, hasLetters } = await core.busy('LoadingAC', () =>
      data.transaction(async (tx) => {
        const operation = await getACTransaction(tx, ACTransCode);
        const hasReasons = this.#asksReasons && operation?.IsHaveReasons;
        return {
          operation,
          owner: await tolka.getOwner(tx),
          reasons: hasReasons ? await getReasonUseAC(tx, operation.ACTransID) : [],
          hasLetters: await hasLetterCards(tx),
        };
      }),
    );
    if (!operation) return this.refuse('ACNotSetUp', ACTransCode);
    const mode = HHEntryReasonsMode ?? tolka.getSetting('HHEntryReasonsMode', 0);
    const rules = codeRules(app);
    this.ACTransRecord = operation;
    this.reasons = new ReasonChoice(reasons, this.#asksReasons ? mode : 0);
    this.hasLetters = hasLetters || codesHaveLetters(app);
    this.isTyping = reasons.length === 0;
    this.#owner = owner;
    if (rules) this.#challenge = drawChallenge(app, rules);
    // The dialog is there meanwhile: he may call as well.
    if (this.onlineMode === AT_ONCE && !this.#needsReasonFirst) this.run(() => this.#send());
    return undefined;
  }

  /** Whether she wants to know why, where there are reasons to choose from. */
  get #asksReasons(): boolean {
    const { reasons } = this.config;
    return reasons === 'ifWanted'
      ? this.tolka.getSetting('MustSelectCancelVouReason', 0) === 1
      : reasons !== 'never';
  }

  /** The request ends with the dialog, whoever closes that. */
  onRemovePanel(): void {
    this.request.leave();
  }

  onBackButtonTap(): true {
    this.close();
    return true;
  }

  /** The code that the salesman reads out: that of today, also after midnight. None where the company has no codes. */
  get Code(): string | undefined {
    const rules = codeRules(this.app);
    const ownerKey = this.#owner?.OwnerACKey;
    if (!rules || !this.#challenge || !ownerKey) return undefined;
    return writeRequest(rules, {
      ownerKey,
      transKey: this.ACTransRecord.TransACKey,
      challenge: this.#challenge,
      values: this.config.AcParams ?? [],
    });
  }

  /** The name of whom he calls. */
  get supervisor(): string {
    return (this.#owner && this.lan(this.#owner, 'SupervisorName')) || this.text(texts.yourSupervisor);
  }

  get onlineMode(): number {
    return this.Code ? this.tolka.getSetting('AllowSendACCodeRequest', 1) : NEVER;
  }

  // Keys and typing -------------------------------------------------------------------------------------------------

  async onAccessCardLabelTap({ key }: KeyTap): Promise<void> {
    if (key.startsWith('reason_')) {
      this.isTyping = false;
      this.reasons.turn(key);
    } else if (key === 'AcCodeValue') this.isTyping = true;
    else if (key === 'request') await this.#turnRequest();
    else if (key === 'barcode') await this.device.showBarcodeScanner();
    else if (key === 'letters') this.isSpelling = !this.isSpelling;
    else if (key === 'cancel') this.close();
    else if (key === 'ok') await this.confirmAccessCard();
  }

  onAccessCardLabelChange({ key, value }: LabelChange): void {
    if (key === 'CustomReason') this.reasons.CustomReason = value;
    if (key === 'AcCodeValue') this.code.take(value);
  }

  accessNumpadByKeyboard(keyCode: number): void {
    this.code.press(keyCode, this.core.LangDir);
  }

  /** A card that is held before the scanner is meant. */
  readBarcode(text: string): Promise<void> {
    this.code.take(text);
    return this.confirmAccessCard();
  }

  // The online request ----------------------------------------------------------------------------------------------

  async #turnRequest(): Promise<void> {
    const { core, reasons, request } = this;
    if (reasons.allowsOneOnly && reasons.count > 1) return core.showMessage('OneReasonOnly');
    if (request.state === 'waiting')
      return this.#explain(await core.busy('cancelOnlineAc', () => request.cancel()));
    if (this.#needsReasonFirst) return core.showMessage('OnlineACReasonFirst');
    return this.#explain(await this.#send());
  }

  /** Whether a reason is due before the request: the company may want the supervisor to be told why. */
  get #needsReasonFirst(): boolean {
    return (
      this.tolka.getSetting('OnlineACReasonFirst', 0) === 1 &&
      this.ACTransRecord.ACTransID !== UNVISITED &&
      this.reasons.isPossible &&
      this.reasons.count === 0
    );
  }

  async #send(): Promise<Failure | undefined> {
    const { Code, config, core, data, reasons } = this;
    if (!Code) return undefined;
    this.#requested = this.#challenge;
    const texts = reasons.ReasonList.map(({ ReasonUseACDescLan1 }) => ReasonUseACDescLan1);
    // Her device may not know him: he may be of today, or of another team.
    const customer = await data.transaction((tx) =>
      getNamesOfCustomer(tx, Number(config.ACCustomField3) || 0),
    );
    return this.request.send(Code, {
      userId: core.getIntSetting('HHUserID', 0),
      acTransId: this.ACTransRecord.ACTransID,
      acCustomField3: config.ACCustomField3,
      acCustomField4: config.ACCustomField4,
      acCustomField5: config.ACCustomField5,
      acCustomField6: config.ACCustomField6,
      acCustomField7: reasons.CustomReason.trim() ? [...texts, reasons.CustomReason.trim()] : texts,
      acCustomField8: config.ACCustomField8 ?? toTolkaString(core.getDate()),
      acCustomField9: customer
        ? JSON.stringify({ ...customer, ...readObject(config.ACCustomField9) })
        : config.ACCustomField9,
    });
  }

  async #explain(failure: Failure | undefined): Promise<void> {
    if (!failure || failure.reason === 'diverted') return;
    const isUnassigned = failure.reason === 'notAssigned';
    await this.core.showMessage(isUnassigned ? failure.message : 'ServerNotAvailable', failure.params);
  }

  async #onDecision(code: string | undefined): Promise<void> {
    if (code === undefined) return this.core.showMessage('RequestIsRejected');
    this.code.take(code);
    this.#received = this.code.text;
    await this.confirmAccessCard();
  }

  // The code --------------------------------------------------------------------------------------------------------

  async confirmAccessCard(): Promise<void> {
    const { ACTransRecord, config, core, reasons } = this;
    const checked = await core.busy('ConfirmingAC', () => this.#check(this.code.text));
    if (!checked.ok) {
      this.code.refuse();
      return this.refuseField('AcCodeValue', checked.message, checked.params);
    }
    if (reasons.refusal && this.#demandsReason(checked.by.IsOnline === 0)) {
      return core.showMessage(reasons.refusal);
    }
    const { TransACKey, ...operation } = ACTransRecord;
    // What he has opened above it while he waited goes with it.
    while (core.modalPanels.includes(this) && core.getActiveModal() !== this) core.removePanelModal();
    this.close({
      IsUsingAC: 1,
      ACMessage: config.messageCode ?? config.ACTransCode,
      ACTransRecord: operation,
      ...checked.by,
      ReasonList: reasons.ReasonList,
      CustomReason: reasons.CustomReason.trim(),
    });
  }

  /** Who has tried a few has to answer another code then. What the company has sent is no try. */
  async #check(text: string) {
    const { app, config, core } = this;
    const { ACTransID } = this.ACTransRecord;
    const check = (challenge: string) =>
      checkApprovalCode(app, text.trim(), { ACTransID, challenge, details: config });
    if (text === this.#received) return check(this.#requested);
    if (!text.trim()) return check(this.#challenge);
    const checked = await core.tries.test('approval', () => check(this.#challenge));
    const rules = codeRules(app);
    if (!checked.ok && 'isNew' in checked && checked.isNew && rules)
      this.#challenge = drawChallenge(app, rules);
    return checked;
  }

  /** Whether a reason is due. With a card the company decides; with a supervisor's code it is where reasons may be typed as well. */
  #demandsReason(isCard: boolean): boolean {
    const { ACTransID, IsHaveReasons } = this.ACTransRecord;
    if (!IsHaveReasons || ACTransID === UNVISITED || !this.reasons.isPossible) return false;
    return isCard ? this.tolka.getSetting('MustSelectAccessCardReason', 0) === 1 : this.reasons.allowsText;
  }
}

// What a code is worth -------------------------------------------------------------------------------------------------

/** What a code has to be good for. */
interface Asked {
  ACTransID: number;
  /** What an answer has to repeat; empty where there are no codes. */
  challenge: string;
  details: ApprovalDetails;
}

/** Who has allowed it, or why the code does not count. */
type Checked =
  | { ok: true; by: Pick<Approval, 'ACCode' | 'ACRecord' | 'UserID' | 'IsOnline'> }
  | { ok: false; message: string; params?: readonly unknown[] };

/** The code is that of a card, or a supervisor's answer to the request that is shown. */
async function checkApprovalCode(app: App, code: string, asked: Asked): Promise<Checked> {
  if (!code) return { ok: false, message: 'InvalidAC' };
  const { card, isAllowed } = await app.data.transaction(async (tx) => {
    const card = await getAccessCard(tx, code);
    return { card, isAllowed: card && (await getACPrivileges(tx, card.ACID, asked.ACTransID)) };
  });
  if (!card) return checkAnswer(app, code, asked);
  if (!isAllowed) return { ok: false, message: 'ACCardNotAllowed' };
  const { ACID, ACBarcode } = card;
  return { ok: true, by: { ACCode: code, ACRecord: { ACID, ACBarcode }, UserID: null, IsOnline: 0 } };
}

function checkAnswer(app: App, code: string, { ACTransID, challenge, details }: Asked): Checked {
  const answerOf = (day: Date): ReadAnswer | undefined => {
    const rules = codeRules(app, day);
    const answer = rules && readAnswer(rules, code);
    return challenge && answer?.challenge === challenge ? answer : undefined;
  };
  const today = app.core.getDate();
  const answer = answerOf(today);
  if (!answer) return { ok: false, message: answerOf(addDays(today, -1)) ? 'ACOfYesterday' : 'InvalidAC' };
  if (!isEnough(answer.values, ACTransID, details)) return { ok: false, message: 'InvalidAC' };
  const { userKey } = answer;
  const noCard = { ACID: 0, ACBarcode: '' };
  return { ok: true, by: { ACCode: userKey, ACRecord: noCard, UserID: Number(userKey), IsOnline: 1 } };
}
