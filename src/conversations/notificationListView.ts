/** Draws the list of conversations, and the one that is open. */
import { html, nothing, type TemplateResult } from 'lit';
import { keyed } from 'lit/directives/keyed.js';
import { toDateTolkaString } from '../base/dates.ts';
import { newMessages } from '../core/product/unreadMessages.ts';
import { icon } from '../kit/icon.ts';
import { label } from '../kit/label.ts';
import { list } from '../kit/list.ts';
import { blank, ghosts, offlineStrip } from '../kit/parts.ts';
import { conversationView } from './conversationView.ts';
import type { Listed, NotificationListController } from './NotificationListController.ts';
import { isWritten } from './Outbox.ts';
import texts from './texts.ts';

type Screen = NotificationListController;

/**
 * An open conversation comes first on every device. With none open, a desktop keeps its two
 * columns as long as there are conversations or a search is on, so a search without results does
 * not make the layout jump. In all other cases the list has the screen to itself.
 */
export function notificationListView(screen: Screen): TemplateResult {
  const { conversations, core, open } = screen;
  // Keyed by session, so another conversation gets new elements and does not inherit the scroll
  // position or focus of the one before.
  if (open) return html`${others(screen)}${keyed(open.NotificationSession, conversationView(screen, open))}`;
  // The list is where it will be.
  return core.deviceType === 'Desktop' && (conversations.length > 0 || core.searchIsActive)
    ? html`${others(screen)}${offline(screen)}
        <div class="body talks">${blank('message', screen.text(texts.noneOpen))}</div>`
    : listView(screen);
}

/** Where there is room, the list stays beside the conversation. */
const others = (screen: Screen): TemplateResult | typeof nothing =>
  screen.core.deviceType === 'Phone'
    ? nothing
    : html`<aside class="others" aria-label=${screen.text(texts.title)}>
        <div class="pack acts" ${label({ tap: screen.onNotificationButtonLabelTap })}>
          <button class="btn ${screen.open ? '' : 'main'}" key="Add">${icon('edit')}${screen.text(texts.newMessage)}</button>
        </div>
        ${news(screen)}${conversationList(screen)}
      </aside>`;

/** For those who do not see the rows change. */
const news = (screen: Screen): TemplateResult => {
  const { unread } = screen.company;
  // The paragraph stays in place with nothing unread, and only its text comes and goes: screen
  // readers announce changes within a status region that is already there.
  return html`<p class="spoken" role="status">${unread > 0 ? screen.text(newMessages, unread) : nothing}</p>`;
};

/** What was told last stays, and what is written as well. */
export function offline(screen: Screen): TemplateResult | typeof nothing {
  const { failure } = screen.company;
  if (!failure) return nothing;
  // Of a device that belongs to nobody, the company needs the number.
  const title =
    failure.reason === 'noConnection'
      ? screen.text(texts.offline)
      : screen.text(failure.message, ...(failure.params ?? []));
  // It has no handler of its own. The tap is taken by the element around it, with the same handler
  // that serves "Add", so the key has to tell the two apart.
  const again = html`<button class="btn" key="Refresh">${screen.text(texts.again)}</button>`;
  return html`<div ${label({ tap: screen.onNotificationButtonLabelTap })}>
    ${offlineStrip(title, screen.text(texts.offlineHint), again)}
  </div>`;
}

function listView(screen: Screen): TemplateResult {
  const { company, isLoading } = screen;
  // A missing number alone does not prove that the device belongs to nobody: while loading, or
  // after a failure, it may just not be known yet. Only a finished attempt without failure allows
  // that conclusion.
  const isNobody = !isLoading && !company.failure && !company.me;
  // The strip stands above the body and does not replace it, so after a failure the conversations
  // known so far can still be read. The button for a new message is left out only where nobody
  // could be its writer.
  return html`${offline(screen)}
    <div class="body">${
      isLoading
        ? ghosts(screen.text(texts.loading))
        : isNobody
          ? blank('message', screen.text(texts.isNobody), screen.text(texts.isNobodyHint))
          : html`${news(screen)}${conversationList(screen)}`
    }</div>
    ${
      isNobody
        ? nothing
        : html`<footer class="foot" ${label({ tap: screen.onNotificationButtonLabelTap })}>
            <button class="btn main" key="Add">${icon('edit')}${screen.text(texts.newMessage)}</button>
          </footer>`
    }`;
}

/**
 * Serves both the column beside a conversation and the list that fills the screen, so rows and
 * empty states are the same in both.
 */
const conversationList = (screen: Screen) =>
  list({
    rows: screen.conversations,
    // The session identifies a row, not its place, so a row stays the same one when a new message
    // changes the order.
    key: ({ NotificationSession }) => NotificationSession,
    row: (conversation) => conversationRow(screen, conversation),
    tap: screen.onNotificationListItemTap,
    blank: noConversations(screen),
  });

/**
 * The order of the checks matters. An empty result during a search is explained by the search,
 * even without a connection. After a failure nobody knows whether there are conversations, so
 * "none" is told only when neither applies.
 */
function noConversations(screen: Screen): TemplateResult {
  if (screen.core.searchIsActive) return blank('search', screen.text(texts.noneFound));
  if (screen.company.failure) return blank('offline', screen.text(texts.notHere));
  return blank('message', screen.text(texts.noConversations), screen.text(texts.noConversationsHint));
}

/** With whom, when, and what was written last; before it, what the company does not have. */
function conversationRow(screen: Screen, conversation: Listed): TemplateResult {
  // An absent count is taken as 0, so the name is not bold and no badge is drawn.
  const { last, people, unread = 0 } = conversation;
  const names = screen.namesOf(conversation);
  const isOpen = conversation.NotificationSession === screen.open?.NotificationSession;
  // With nothing, lit leaves the attribute out altogether, while false would be written as the
  // text "false".
  return html`<button class="row ${isOpen ? 'on' : ''}" key="conversation" aria-current=${isOpen || nothing}>
    ${icon(people.length > 1 ? 'users' : 'user', 'lead')}
    ${unread > 0 ? html`<b class="name">${names}</b>` : html`<span class="name">${names}</span>`}
    <span class="end quiet">${timeOf(screen, last?.NotificationDate)}</span>
    <span class="meta">
      <span class="short">${stateOf(screen, conversation)}${lastWords(screen, conversation)}</span>
      ${unread > 0 ? html`<b class="badge">${unread}<span class="spoken"> ${screen.text(texts.unread)}</span></b>` : nothing}
    </span>
  </button>`;
}

/** Of today's messages the time, of others the day. */
function timeOf({ core, utils }: Screen, moment: string | null | undefined): string {
  // A moment begins with its day, so comparing the beginning is enough. Without a moment the
  // result is undefined, which counts as not today, and dayText gets the missing value.
  const isToday = moment?.startsWith(toDateTolkaString(core.getDate()));
  return isToday ? utils.toLocalizationString(moment, true) : utils.dayText(moment);
}

function stateOf(screen: Screen, { letter }: Listed): TemplateResult | typeof nothing {
  if (!letter) return nothing;
  // Messages that are not sent go before a draft: with one waiting message and something in the
  // entry, the row warns of the message.
  const [name, word] =
    letter.sent.length > 0 ? (['warn', texts.notSent] as const) : (['edit', texts.draft] as const);
  return html`<span class="state warn">${icon(name)}${screen.text(word)}</span>`;
}

/** Who is named before what he has written, unless he is the only one. */
function lastWords(screen: Screen, { last, letter, people }: Listed): TemplateResult | typeof nothing {
  // Each text finds its direction from its own letters, so a message in Arabic reads properly in a
  // list that runs from left to right, and the other way round.
  const words = (text: string) => html`<span dir="auto">${text}</span>`;
  // The entry is put last and the search runs from the end, so a draft wins over posted messages.
  // With "A" and "B" posted and an empty entry it is "B"; once "C" is in the entry it is "C".
  const own = letter && [...letter.sent, letter.entry].findLast(isWritten);
  // What the company does not have goes before its last message. A picture without words has an
  // empty text, so a word stands in for it.
  if (own) return words(own.MessageText || screen.text(texts.picture));
  if (!last) return nothing;
  const isOwn = last.SenderID === screen.company.me;
  const who = isOwn ? screen.text(texts.you) : screen.nameOf(last.SenderID);
  // The people do not include the user, so more than one means a group, where the name is needed.
  // Between two, only his own words are marked, and unmarked ones are the other's. If a message
  // has neither text nor picture, its form was not understood, and the row says so.
  return html`${isOwn || people.length > 1 ? html`<span>${screen.text(texts.says, who)}</span>` : nothing}
    ${words(last.MessageText || screen.text(last.hasPicture ? texts.picture : texts.unreadable))}`;
}
