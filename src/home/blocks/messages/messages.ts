/** Colleagues have written. Where nobody has, nothing is seen of it. */
import { html, nothing } from 'lit';
import { toTolkaDate } from '../../../base/dates.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel, MESSAGES } from '../../../core/menu/menuEntries.ts';
import { askUnreadMessages, newMessages, unreadMessages } from '../../../core/product/unreadMessages.ts';
import { hasPendingRequests } from '../../../data/sync/connect.ts';
import { icon } from '../../../kit/icon.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

const words = texts({
  unsent: [
    '{0|1 message|# messages} not sent yet',
    '{0|رسالة واحدة لم تُرسل|رسالتان لم تُرسلا|# رسائل لم تُرسل|# رسالة لم تُرسل} بعد',
    '{0|# message|# messages} pas encore {0|envoyé|envoyés}',
  ],
});

/** Nobody stands and waits for an answer here. */
const MINUTES = 10;

export default homeBlock<{ count: number; unsent: number }, number>({
  name: 'messages',
  apps: ['KySupervisor', 'KyMerchandising', 'KyStore', ...SALES],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling, JourneyLevel.Customer],
  told: ({ app }) => app.conversations.unsent(),
  // With a technician's reward still to be confirmed, every question leads there: not one that nobody has asked.
  isOld: (home, unsent) =>
    !hasPendingRequests(home.app) &&
    (unsent > 0 ||
      // Also where the clock was ahead.
      Math.abs(home.now().getTime() - (toTolkaDate(unreadMessages(home.app)?.toldAt)?.getTime() ?? 0)) >=
        MINUTES * 60_000),
  async refresh({ app }) {
    await app.conversations.sendWaiting();
    return askUnreadMessages(app, { silent: true });
  },
  // It is there without any, so that home goes on asking.
  read: ({ app, menu }, _, unsent) =>
    menu.offers(MESSAGES) ? { count: unreadMessages(app)?.count ?? 0, unsent } : undefined,
  view: (home, { count, unsent }) =>
    count + unsent === 0
      ? html``
      : html`<button class="row" key="ShowMessages">
          ${icon('message', 'lead')}
          <span class="name">
            ${count > 0 ? html`<b>${home.text(newMessages, count)}</b>` : nothing}
            ${unsent > 0 ? html`<span class="state warn">${icon('warn')}${home.text(words.unsent, unsent)}</span>` : nothing}
          </span>
          ${icon('next', 'end')}
        </button>`,
  keys: { ShowMessages: ({ core }) => core.addPanel(MESSAGES) },
});
