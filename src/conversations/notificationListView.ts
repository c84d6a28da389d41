/** Draws the list of conversations, and the one that is open. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../kit/icon.ts';
import { label } from '../kit/label.ts';
import { list } from '../kit/list.ts';
import { blank, ghosts, offlineStrip } from '../kit/parts.ts';
import { conversationView } from './conversationView.ts';
import type { Listed, NotificationListController } from './NotificationListController.ts';
import { isWritten } from './Outbox.ts';
import texts from './texts.ts';

type Screen = NotificationListController;

export const notificationListView = (screen: Screen): TemplateResult =>
  screen.open ? conversationView(screen, screen.open) : listView(screen);

/** What was told last stays, and what is written as well. */
export function offline(screen: Screen): TemplateResult | typeof nothing {
  const { failure } = screen.company;
  if (!failure) return nothing;
  // Of a device that belongs to nobody, the company needs the number.
  const title =
    failure.reason === 'noConnection'
      ? screen.text(texts.offline)
      : screen.text(failure.message, ...(failure.params ?? []));
  const again = html`<button class="btn" key="Refresh">${screen.text(texts.again)}</button>`;
  return html`<div ${label({ tap: screen.onNotificationButtonLabelTap })}>
    ${offlineStrip(title, screen.text(texts.offlineHint), again)}
  </div>`;
}

function listView(screen: Screen): TemplateResult {
  const { company, isLoading } = screen;
  const isNobody = !isLoading && !company.failure && !company.me;
  return html`${offline(screen)}
    <div class="body">${
      isLoading
        ? ghosts(screen.text(texts.loading))
        : isNobody
          ? blank('message', screen.text(texts.isNobody), screen.text(texts.isNobodyHint))
          : list({
              rows: screen.conversations,
              key: ({ NotificationSession }) => NotificationSession,
              row: (conversation) => conversationRow(screen, conversation),
              tap: screen.onNotificationListItemTap,
              blank: noConversations(screen),
            })
    }</div>
    ${
      isNobody
        ? nothing
        : html`<footer class="foot" ${label({ tap: screen.onNotificationButtonLabelTap })}>
            <button class="btn main" key="Add">${icon('edit')}${screen.text(texts.newMessage)}</button>
          </footer>`
    }`;
}

function noConversations(screen: Screen): TemplateResult {
  if (screen.core.searchIsActive) return blank('search', screen.text(texts.noneFound));
  return blank('message', screen.text(texts.noConversations), screen.text(texts.noConversationsHint));
}

/** With whom, when, and what was written last; before it, what the company does not have. */
function conversationRow(screen: Screen, conversation: Listed): TemplateResult {
  const { last, people, unread = 0 } = conversation;
  const names = screen.namesOf(conversation);
  return html`<button class="row" key="conversation">
    ${icon(people.length > 1 ? 'users' : 'user', 'lead')}
    ${unread > 0 ? html`<b class="name">${names}</b>` : html`<span class="name">${names}</span>`}
    <span class="end quiet">${last?.NotificationDate ? screen.utils.getTimeStamp(last.NotificationDate) : nothing}</span>
    <span class="meta">
      <span class="short">${stateOf(screen, conversation)}<bdi>${lastWords(screen, conversation)}</bdi></span>
      ${unread > 0 ? html`<b class="badge">${unread}<span class="spoken"> ${screen.text(texts.unread)}</span></b>` : nothing}
    </span>
  </button>`;
}

function stateOf(screen: Screen, { letter }: Listed): TemplateResult | typeof nothing {
  if (!letter) return nothing;
  const [name, word] =
    letter.sent.length > 0 ? (['warn', texts.notSent] as const) : (['edit', texts.draft] as const);
  return html`<span class="state warn">${icon(name)}${screen.text(word)}</span> `;
}

function lastWords(screen: Screen, { last, letter, people }: Listed): string {
  const own = letter && [...letter.sent, letter.entry].findLast(isWritten);
  if (own) return own.MessageText || screen.text(texts.picture);
  if (!last) return '';
  const words = last.MessageText || screen.text(last.hasPicture ? texts.picture : texts.unreadable);
  // Of one colleague it is plain who has written.
  if (last.SenderID !== screen.company.me && people.length === 1) return words;
  const who = last.SenderID === screen.company.me ? screen.text(texts.you) : screen.nameOf(last.SenderID);
  return `${screen.text(texts.says, who)} ${words}`;
}
