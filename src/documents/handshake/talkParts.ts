/** What two salesmen see who hand something over: whom they choose, and below what is handed over, how it stands. Only who has to act has a green key. */
import { html, nothing, type TemplateResult } from 'lit';
import { namesOf } from '../../base/names.ts';
import type { NewMessageBoxController } from '../../core/messages/core-newmessagebox.ts';
import { question } from '../../core/messages/question.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Titlebar } from '../../core/screens/screen.ts';
import type { RecordStore } from '../../data/RecordStore.ts';
import type { ExchangePartner } from '../../data/tables/itemExchanges.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { blank, initials, offlineStrip, pick, scale } from '../../kit/parts.ts';
import { searchBy } from '../../kit/search.ts';
import type { Ended, Talk } from './Talk.ts';
import texts from './texts.ts';

// With whom -------------------------------------------------------------------------------------------------------------

export interface ChoosesColleague extends ScreenController {
  /**
   * Its allRows decide what colleagues shows: rows under a heading, or just the blank with its
   * hint. colleagueOf looks people up in it by ToOwnerID.
   */
  readonly ToOwnersData: RecordStore<ExchangePartner>;
  readonly partner: ExchangePartner | undefined;
  /**
   * Handed to the list without its screen, so an implementation that uses `this` has to be bound.
   */
  onToOwnerListTap(tap: RecordTap<ExchangePartner>): unknown;
}

export const colleagues = (screen: ChoosesColleague): TemplateResult => html`<div class="body">
  ${screen.ToOwnersData.allRows.length > 0 ? html`<h2 class="head">${screen.text(texts.withWhom)}</h2>` : nothing}
  ${list({
    store: screen.ToOwnersData,
    key: ({ ToOwnerID }: ExchangePartner) => ToOwnerID,
    row: (one: ExchangePartner) => {
      const isOn = one === screen.partner;
      const name = screen.lan(one, 'ToOwnerDesc');
      return html`<button class="row ${isOn ? 'on' : ''}" key="Radio" role="radio" aria-checked=${isOn}>
        <span class="lead" aria-hidden="true">${initials(name)}</span><span class="name">${name}</span>${pick(isOn)}
      </button>`;
    },
    tap: screen.onToOwnerListTap,
    blank: blank('user', screen.text(texts.nobody), screen.text(texts.nobodyHint)),
  })}
</div>`;

/** With whom something was begun. The company may not list him any more. */
export const colleagueOf = (
  { ToOwnersData }: ChoosesColleague,
  ToOwnerID: number,
  names: Pick<ExchangePartner, `ToOwnerDescLan${1 | 2 | 3 | 4}`>,
): ExchangePartner =>
  ToOwnersData.allRows.find((one) => one.ToOwnerID === ToOwnerID) ?? {
    ToOwnerID,
    ...names,
    DeviceSerial: null,
    DeviceIrAddress: null,
    DeviceBTAddress: null,
    DeviceWiFiAddress: null,
    AllowItemExchange: null,
    ToOwnerItemStatusID: null,
  };

/** Who of the two gives, and who receives. */
export function talkTitle(
  screen: ScreenController & { partnerName: string },
  isSender: boolean,
): Pick<Titlebar, 'title' | 'subtitle'> {
  // Both are entries of the table, not yet words: the title is passed on as it is, and only the
  // subtitle goes through screen.text here.
  const [title, whom] = isSender ? [texts.youGive, texts.to] : [texts.youReceive, texts.from];
  return {
    title,
    // In the language of the moment.
    get subtitle() {
      // The name is read at each access too, so a partner who is set later still appears.
      // Spreading the returned object would run the getter once and freeze the subtitle.
      return screen.text(whom, screen.partnerName);
    },
  };
}

/**
 * This namesOf comes from base/names.ts and takes the stem of the field as well. The one in
 * companyMailbox.ts takes a record alone and returns Lan1 to Lan4.
 */
export const colleagueSearch = searchBy<ExchangePartner>((one) => namesOf(one, 'ToOwnerDesc'));

/** Who gives and who receives, by the names that the two keys have. */
export function roles(
  screen: ChoosesColleague,
  firstName: string,
  [give, receive]: readonly [give: string, receive: string],
  tap: (tap: KeyTap) => unknown,
): TemplateResult {
  // The keys below are drawn without a partner as well; merely the hint changes. Whoever handles
  // the tap has to cope with a partner who is still undefined.
  const hint = screen.partner ? screen.text(texts.otherChooses, firstName) : screen.text(texts.chooseFirst);
  return html`<footer class="foot" ${label({ tap })}>
    <p class="quiet">${hint}</p>
    <div class="acts even">
      <button class="btn" key=${give}>${icon('up')}${screen.text(texts.give)}</button>
      <button class="btn" key=${receive}>${icon('down')}${screen.text(texts.receive)}</button>
    </div>
  </footer>`;
}

// Handed over -----------------------------------------------------------------------------------------------------------

interface Shown {
  /** What is handed over; nothing before that. */
  lines: TemplateResult | undefined;
  /**
   * Fills {0} in the waiting texts of the body and of both feet.
   */
  firstName: string;
  /** What he has to know before he takes it, and what else he can do. */
  beforeTaking?: TemplateResult;
  /**
   * Stands before "Reject", and so is seen only while the taker still has to decide.
   */
  moreKey?: TemplateResult | typeof nothing;
  /** What he takes, on the key. */
  total: string;
  /**
   * Gets the taps of whichever foot is drawn. "Confirm" has two meanings for it: accepting, and
   * telling the partner again once an answer exists. "Cancel" likewise stands under the word
   * "Leave" after a withdrawal.
   */
  tap: (tap: KeyTap) => unknown;
}

/**
 * Lines fill the body as soon as there are any; until then a blank says whom he waits for. The
 * foot depends on the side: giverFoot goes by the messages, takerFoot by the answer first.
 */
export function talkPage<Line>(screen: ScreenController, talk: Talk<Line>, shown: Shown): TemplateResult {
  const { firstName, lines, tap } = shown;
  // The page needs a talk whose handshake exists: the assertion checks nothing at run time, and
  // both feet rely on it again.
  const handshake = talk.handshake!;
  // A title and its hint. Only the title is given the name, so a {0} in one of these hints would
  // stay unfilled.
  const words = talk.isSender
    ? [texts.waitsForPartner, texts.waitsForPartnerHint]
    : [texts.waitsForLines, texts.waitsForLinesHint];
  return html`${handshake.isOnline ? nothing : offlineStrip(screen.text(texts.noNetwork))}
    <div class="body" aria-live="polite">
      ${lines ?? blank('mobile', screen.text(words[0]!, firstName), screen.text(words[1]!))}
    </div>
    <footer class="foot" ${label({ tap })}>${talk.isSender ? giverFoot(screen, talk, firstName) : takerFoot(screen, talk, shown)}</footer>`;
}

const cancelKey = (screen: ScreenController): TemplateResult =>
  html`<div class="acts"><button class="btn" key="Cancel">${screen.text(texts.cancel)}</button></div>`;

/**
 * Goes from no message of his own, through one that waits for an answer, to one that is withdrawn
 * but not yet let go by the other phone.
 */
function giverFoot<Line>(
  screen: ScreenController,
  { handshake }: Talk<Line>,
  firstName: string,
): TemplateResult {
  const { own, theirs } = handshake!;
  // Nothing of his is on its way yet, so a plain cancel is enough and no hint about goods set
  // aside is needed.
  if (!own) return html`${scale(screen.text(texts.waitsForPartner, firstName))}${cancelKey(screen)}`;
  const isWithdrawn = own.standing === 'withdrawn';
  const waits = screen.text(isWithdrawn ? texts.waitsForEnd : texts.waitsForAnswer, firstName);
  // A message from the partner comes before the withdrawal. With own withdrawn and theirs present,
  // the headline is still waitsForEnd, but the hint is bothGive.
  const hint = theirs ? texts.bothGive : isWithdrawn ? texts.waitsForEndHint : texts.asideHint;
  return html`<div><p class="sum"><b>${waits}</b></p>${scale(waits)}</div>
    <p class="quiet">${screen.text(hint, firstName)}</p>
    <div class="acts"><button class="btn" key="Cancel">${screen.text(isWithdrawn ? texts.leave : texts.cancel)}</button></div>`;
}

/**
 * The order of the cases matters: an answer is looked at before the message, so a taker who has
 * decided is not offered "Accept" and "Reject" again.
 */
function takerFoot<Line>(
  screen: ScreenController,
  { answer, handshake }: Talk<Line>,
  { beforeTaking, firstName, moreKey, total }: Shown,
): TemplateResult | typeof nothing {
  // He has answered and owes nothing more, so the foot stays empty.
  if (answer && !handshake!.hasToAnswer) return nothing;
  // The decision stands but still has to reach the partner. The key repeats the telling and leaves
  // no way to change the answer.
  if (answer)
    return html`<p class="sum"><b>${screen.text(answer === 'taken' ? texts.tellsHim : texts.tellsHimNo, firstName)}</b></p>
      <div class="acts"><button class="btn main" key="Confirm">${screen.text(texts.tellAgain)}</button></div>`;
  // No answer and no message: there is nothing to accept yet, so he can only cancel.
  if (!handshake!.theirs)
    return html`${scale(screen.text(texts.waitsForLines, firstName))}${cancelKey(screen)}`;
  return html`${beforeTaking}
    <div class="acts">${moreKey}
      <button class="btn" key="Reject">${screen.text(texts.reject)}</button>
      <button class="btn main" key="Confirm"><span>${screen.text(texts.accept)}<small>${total}</small></span></button>
    </div>`;
}

/** The box at the end: a template for the messages "given" and "taken". */
export const endedBox = (box: NewMessageBoxController<Ended>): TemplateResult =>
  question(box, [...box.LabelData.keys, 'ok'], [box.LabelData.total, box.LabelData.name]);
