/** Colleagues have written. Where nobody has, nothing is seen of it. */
import { html } from 'lit';
import { toTolkaDate } from '../../../base/dates.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel, MESSAGES } from '../../../core/menu/menuEntries.ts';
import { askUnreadMessages, unreadMessages } from '../../../core/product/unreadMessages.ts';
import { hasPendingRequests } from '../../../data/sync/connect.ts';
import { icon } from '../../../kit/icon.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

const words = texts({
  unread: [
    '{0|1 new message|# new messages}',
    '{0|رسالة جديدة|رسالتان جديدتان|# رسائل جديدة|# رسالة جديدة}',
    '{0|# nouveau message|# nouveaux messages}',
  ],
});

/** Nobody stands and waits for an answer here. */
const MINUTES = 10;

export default homeBlock<{ count: number }>({
  name: 'messages',
  apps: ['KySupervisor', 'KyMerchandising', 'KyStore', ...SALES],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling, JourneyLevel.Customer],
  // With a technician's reward still to be confirmed, every question leads there: not one that nobody has asked.
  isOld: (home) =>
    !hasPendingRequests(home.app) &&
    home.now().getTime() - (toTolkaDate(unreadMessages(home.app)?.toldAt)?.getTime() ?? 0) >=
      MINUTES * 60_000,
  refresh: ({ app }) => askUnreadMessages(app, { silent: true }),
  // It is there without any, so that home goes on asking.
  read: ({ app, menu }) => (menu.offers(MESSAGES) ? { count: unreadMessages(app)?.count ?? 0 } : undefined),
  view: (home, { count }) =>
    count === 0
      ? html``
      : html`<button class="row" key="ShowMessages">
          ${icon('message', 'lead')}<b class="name">${home.text(words.unread, count)}</b>${icon('next', 'end')}
        </button>`,
  keys: { ShowMessages: ({ core }) => core.addPanel(MESSAGES) },
});
