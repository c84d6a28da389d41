/**
 * Named moments of the working day, such as the start of a visit, at which the company may want a synchronisation. Its table
 * says at which, how much, and whether the work may go on without it.
 */
import type { App } from '../../app.ts';
import { sql } from '../sql.ts';
import type { SynchEvent } from '../tables/sync.ts';
import { MUST_STOP } from './outcomes.ts';

export type SyncEventAnswer =
  { ok: true } | { ok: false; message: string; params?: readonly unknown[] | undefined; mode: number };

const EVENT = sql<SynchEvent, [code: string]>`
  SELECT * FROM bfrdSynchEvent WHERE SynchEventCode = ? ORDER BY Id LIMIT 1`;

/** Where a moment stands that was interrupted. */
const UNFINISHED = 'syncEventConnectionMsg';

export async function checkSyncEvent(app: App, code: string, customer?: object): Promise<SyncEventAnswer> {
  const { core, data, sync } = app;
  const event = await data.transaction((tx) => tx.getRecord(EVENT, code));
  if (!event) return { ok: true };
  core.setSetting(UNFINISHED, JSON.stringify({ SynchEventCode: code, customerData: customer }));
  const ended = await sync.runScope(event.SynchScopeID);
  // What the company refuses, no further synchronisation would bring it.
  if (ended.ok) {
    core.setSetting(UNFINISHED, null);
    return { ok: true };
  }
  const { message = 'ManualInterruption', params } = ended;
  const mode = event.SynchEventModeID ?? 0;
  if (mode === MUST_STOP) await core.showMessage('syncEventRequired', params, { because: message });
  return { ok: false, message, params, mode };
}
