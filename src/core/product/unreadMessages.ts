/**
 * How many messages of colleagues the user has not read yet. Home and the menu show what the company told last; home asks now and then,
 * and whoever writes to colleagues asks all the time.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { texts } from '../../base/translations.ts';
import type { Outcome } from '../../data/outcomes.ts';
import { asRows } from '../../data/sync/asRows.ts';
import type { RequestOptions } from '../../data/sync/companyService.ts';
import { int } from '../../data/tables/table.ts';

export const { newMessages } = texts({
  newMessages: [
    '{0|1 new message|# new messages}',
    '{0|رسالة جديدة|رسالتان جديدتان|# رسائل جديدة|# رسالة جديدة}',
    '{0|# nouveau message|# nouveaux messages}',
  ],
});

const UNREAD = 'UnreadMessages';

interface UnreadMessages {
  /** The salesman to whom the device belonged then. */
  ownerId: number;
  /** Under this number people write to him; 0 where the company lets nobody do so. */
  OwnerUserID: number;
  count: number;
  toldAt: string;
}

/** Nothing where the company has never told. */
export function unreadMessages({ core }: App): UnreadMessages | undefined {
  const told = core.getObjectSetting<UnreadMessages>(UNREAD);
  return told?.ownerId === core.getIntSetting('ownerId', 0) ? told : undefined;
}

function keep({ core }: App, told: Pick<UnreadMessages, 'OwnerUserID' | 'count'>): void {
  const [ownerId, toldAt] = [core.getIntSetting('ownerId', 0), toTolkaString(core.getDate())];
  core.setSetting(UNREAD, JSON.stringify({ ...told, ownerId, toldAt } satisfies UnreadMessages));
}

type Told = { data?: unknown };

/** Has the company tell under which number people write to him. */
export async function askOwnerUser(app: App, options?: RequestOptions): Promise<Outcome<object>> {
  const ownerId = app.core.getIntSetting('ownerId', 0);
  const asked = await app.sync.request<Told>('GetOwnerUserId', {}, options);
  // The device has gone to another salesman meanwhile: he must not get this one's number.
  if (app.core.getIntSetting('ownerId', 0) !== ownerId) return askOwnerUser(app, options);
  if (!asked.ok) return asked;
  const [user] = asRows({ columns: { OwnerUserID: int } }, asked.reply.data, ['OwnerUserID']);
  const before = unreadMessages(app);
  const OwnerUserID = user?.OwnerUserID ?? 0;
  keep(app, { OwnerUserID, count: OwnerUserID === before?.OwnerUserID ? before.count : 0 });
  return asked;
}

export async function askUnreadMessages(app: App, options?: RequestOptions): Promise<Outcome<object>> {
  if (!unreadMessages(app)?.OwnerUserID) {
    const asked = await askOwnerUser(app, options);
    if (!asked.ok) return asked;
  }
  const { OwnerUserID = 0 } = unreadMessages(app) ?? {};
  const asked = await app.sync.request<Told>('GetCountOfUnreadMessages', { OwnerUserID }, options);
  if (!asked.ok) return asked;
  const [told] = asRows({ columns: { UnRead: int } }, asked.reply.data, ['UnRead']);
  // That of another salesman, here as well.
  if (unreadMessages(app)?.OwnerUserID === OwnerUserID) keep(app, { OwnerUserID, count: told?.UnRead ?? 0 });
  return asked;
}
