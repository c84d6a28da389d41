/** Draws one conversation: own messages on one side, those of the others on the other, and below them what is being written. */
import { html, nothing, type TemplateResult } from 'lit';
import { keyed } from 'lit/directives/keyed.js';
import { live } from 'lit/directives/live.js';
import { ref } from 'lit/directives/ref.js';
import { repeat } from 'lit/directives/repeat.js';
import { toTolkaDate } from '../base/dates.ts';
import type { Text } from '../base/translations.ts';
import { icon } from '../kit/icon.ts';
import { label } from '../kit/label.ts';
import { blank, ghosts } from '../kit/parts.ts';
import type { Message } from './Conversations.ts';
import { LONGEST } from './messages.ts';
import type { NotificationListController } from './NotificationListController.ts';
import { offline } from './notificationListView.ts';
import { hasRoomFor, type Letter, OTHERS_READ, type Outgoing } from './Outbox.ts';
import texts from './texts.ts';

type Screen = NotificationListController;
/** What the company does not have yet tells how far it is. */
type Shown = Message & Partial<Pick<Outgoing, 'refusal'>>;

const isArrived = ({ refusal }: Shown): boolean => refusal === undefined;

export function conversationView(screen: Screen, letter: Letter): TemplateResult {
  const { company, messages, shown } = screen;
  const arrived = new Set(messages?.map(({ NotificationID }) => NotificationID));
  const sent = letter.sent.filter(({ NotificationID }) => !arrived.has(NotificationID));
  const all: Shown[] = [...(messages ?? []), ...sent.map((one) => ({ ...one, SenderID: company.me }))];
  return html`${offline(screen)}
    <div class="body talks" tabindex="0">${
      all.length > 0
        ? talk(screen, letter, all.slice(-shown), all.length > shown)
        : messages
          ? blank('message', screen.text(texts.firstMessage))
          : company.failure
            ? blank('offline', screen.text(texts.notHere))
            : ghosts(screen.text(texts.loading))
    }</div>
    ${entryView(screen, letter)}`;
}

const talk = (screen: Screen, letter: Letter, all: readonly Shown[], hasMore: boolean): TemplateResult =>
  html`<div class="talk" ${label({ tap: screen.onItemListLabelTap })}>
    ${hasMore ? html`<button class="btn" key="earlier">${screen.text(texts.earlier)}</button>` : nothing}
    ${keyed(screen.shown, log(screen, letter, all))}
  </div>`;

/** Screen readers say what is added to it. Earlier messages are not new: with them it is another one. */
const log = (screen: Screen, letter: Letter, all: readonly Shown[]): TemplateResult =>
  html`<div role="log" aria-label=${screen.namesOf(letter)}>
    <ol>${repeat(
      all,
      ({ NotificationID }) => NotificationID,
      (message, index) => [
        isNewDay(message, all[index - 1])
          ? html`<li class="day">${screen.utils.dayText(message.NotificationDate)}</li>`
          : nothing,
        bubble(screen, letter, message),
      ],
    )}</ol>
  </div>`;

/** Whoever has read what was said before sees what he has just written. Places are counted from the end here. */
const showEnd = (written: Element | undefined): void =>
  queueMicrotask(() => written?.closest('.talks')?.scrollTo({ top: 0 }));

const isNewDay = ({ NotificationDate }: Shown, before: Shown | undefined): boolean =>
  NotificationDate !== null && NotificationDate.slice(0, 8) !== before?.NotificationDate?.slice(0, 8);

/** Who, what and when. Between two people the sides tell who speaks, and screen readers the name. */
function bubble(screen: Screen, letter: Letter, message: Shown): TemplateResult {
  const { ImageSrc, MessageText, NotificationID, SenderID } = message;
  const isOwn = SenderID === screen.company.me;
  const name = screen.text(texts.says, isOwn ? screen.text(texts.you) : screen.nameOf(SenderID));
  const isNamed = !isOwn && letter.people.length > 1;
  return html`<li class=${isOwn ? 'own' : ''} ${isArrived(message) || screen.showsEarlier ? nothing : ref(showEnd)}>
    <b class=${isNamed ? '' : 'spoken'}>${name}</b>
    ${
      ImageSrc
        ? html`<button key="picture ${NotificationID}" aria-label=${screen.text(texts.showPicture)}><img alt="" src=${ImageSrc} /></button>`
        : nothing
    }
    ${MessageText ? html`<p dir="auto">${MessageText}</p>` : nothing}
    ${ImageSrc || MessageText ? nothing : html`<p class="quiet">${screen.text(texts.unreadable)}</p>`}
    ${about(screen, letter, message)}
  </li>`;
}

/** When it was written, and as what; of an own one, whether the company has it. */
function about(screen: Screen, letter: Letter, message: Shown): TemplateResult {
  const { NotificationDate, NotificationTypeID, refusal, SenderID } = message;
  const { company, outbox, utils } = screen;
  if (refusal === null && outbox.isSending)
    return html`<small><span class="state">${icon('clock')}${screen.text(texts.sending)}</span></small>`;
  if (!isArrived(message)) return notSent(screen, letter, message);
  const type = company.types.find((one) => one.NotificationTypeID === NotificationTypeID);
  const date = toTolkaDate(NotificationDate);
  const parts = [
    type && screen.lan(type, 'NotificationTypeDesc'),
    date && utils.toLocalizationString(date, true),
  ];
  return html`<small>
    ${parts.filter(Boolean).join(' · ')}
    ${SenderID === company.me ? html`<span class="state">${icon('check')}<span class="spoken">${screen.text(texts.sent)}</span></span>` : nothing}
  </small>`;
}

/** What nobody has answered goes by itself as soon as somebody does. What the company does not want may be changed. */
function notSent(screen: Screen, letter: Letter, message: Shown): TemplateResult {
  const { NotificationID: id, refusal } = message;
  const state = (text: Text) => html`<span class="state warn">${icon('warn')}${screen.text(text)}</span>`;
  if (!refusal) return html`<small role="status">${state(texts.notSent)}</small>`;
  return html`<small role="status">${state(refusal === OTHERS_READ ? texts.notSent : texts.notTaken)}</small>
    ${refusal === 'ServerNotAvailable' ? nothing : html`<small>${screen.text(refusal)}</small>`}
    <span class="chips">
      ${hasRoomFor(letter, message) ? html`<button class="chip" key="change ${id}">${screen.text(texts.change)}</button>` : nothing}
      <button class="chip" key="tryAgain ${id}">${screen.text(texts.again)}</button>
    </span>`;
}

// What is being written ---------------------------------------------------------------------------------------------------

/** With a keyboard Enter sends, and with Shift it begins a new line. */
function sendByEnter(event: KeyboardEvent): void {
  if (event.key !== 'Enter' || event.shiftKey || event.isComposing) return;
  event.preventDefault();
  const send = (event.target as Element).closest('.acts')!.querySelector<HTMLElement>('.main')!;
  if (!event.repeat) send.click();
}

/** Whoever types goes on with it after he has sent something: the keyboard stays. */
const keepFocus = (event: Event): void => event.preventDefault();

function entryView(screen: Screen, { entry }: Letter): TemplateResult {
  const { ImageSrc, MessageText } = entry;
  const write = ({ target }: Event): void => screen.write((target as HTMLTextAreaElement).value);
  // Its key is not "Send": a second tap on that is taken for a slip, and answers are short.
  return html`<footer class="foot" ${label({ tap: screen.onNotificationDetailsBottomLabelTap })}>
    ${typeChips(screen)}
    ${
      ImageSrc
        ? html`<div class="enclosed">
            <img class="photo" alt=${screen.text(texts.picture)} src=${ImageSrc} />
            <button class="btn" key="dropPicture">${icon('close')}${screen.text(texts.dropPicture)}</button>
          </div>`
        : nothing
    }
    <div class="acts">
      <div class="entry">
        <textarea key="MessageText" dir="auto" rows="2"
          placeholder=${screen.text(texts.message)} aria-label=${screen.text(texts.message)}
          maxlength=${LONGEST} .value=${live(MessageText)} @input=${write}
          @keydown=${screen.core.deviceType === 'Desktop' ? sendByEnter : nothing}></textarea>
        <button class="tool" key="Camera" aria-label=${screen.text(texts.camera)}>${icon('camera')}</button>
      </div>
      <button class="btn main" key="SendMessage" aria-label=${screen.text(texts.send)} @mousedown=${keepFocus}>
        ${icon('send')}
      </button>
    </div>
  </footer>`;
}

/** What the message is: one tap, which holds for those that follow. */
const typeChips = (screen: Screen): TemplateResult | typeof nothing =>
  screen.company.types.length > 1
    ? html`<div class="chips" role="group" aria-label=${screen.text(texts.type)}>${screen.company.types.map(
        (type) => html`<button class="chip" key="Action_${type.NotificationTypeID}"
          aria-pressed=${type.NotificationTypeID === screen.NotificationTypeID} @mousedown=${keepFocus}>${screen.lan(type, 'NotificationTypeDesc')}</button>`,
      )}</div>`
    : nothing;
