/** Where the salesman stands with his company, told in one sentence, and what comes next. */
import type { App } from '../../app.ts';
import { diffDays, toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import texts from './texts.ts';

/**
 * A snapshot: the counts stay as they were until readSyncState is called again, as fullSync does
 * after a failure.
 */
export interface SyncState {
  /** Documents that go with the next synchronisation. */
  waiting: number;
  /** Documents that the company does not want. */
  refused: number;
  /**
   * Counted apart from the documents: nextStepOf adds them to what waits, while sentenceOf does
   * not mention them.
   */
  photos: number;
  /** When the company's data came. */
  lastSync: Date | undefined;
}

export async function readSyncState({ core, sync }: App): Promise<SyncState> {
  return {
    waiting: (await sync.waitingWork()).documents,
    refused: (await sync.refusedDocuments()).length,
    photos: core.images.waiting.length,
    lastSync: core.getDateSetting('lastSync'),
  };
}

/**
 * The capital and the full stop are added here, after joining, so that either clause can stand
 * alone or in a pair. Without a lastSync only the first one is left.
 */
export function sentenceOf(app: App, state: SyncState): string {
  const { core } = app;
  const [sent, data] = [sentClause(app, state), dataClause(app, state)];
  const sentence = data ? core.getText(texts.and, [sent, data]) : sent;
  return `${sentence.charAt(0).toUpperCase()}${sentence.slice(1)}.`;
}

function sentClause({ core }: App, { waiting, refused }: SyncState): string {
  // Both counts are tested together first, since the tests below each tell only one of them. The
  // refused number goes in front.
  if (waiting > 0 && refused > 0) return core.getText(texts.refusedAndWaiting, [refused, waiting]);
  if (refused > 0) return core.getText(texts.refused, [refused]);
  return waiting > 0 ? core.getText(texts.waiting, [waiting]) : core.getText(texts.allSent);
}

function dataClause({ core, utils }: App, { lastSync }: SyncState): string | undefined {
  if (!lastSync) return undefined;
  const days = diffDays(core.getDate(), lastSync);
  if (days === 0) return core.getText(texts.dataOfToday, [utils.toLocalizationString(lastSync, true)]);
  // Whatever is neither 0 nor 1 gets the date itself.
  return days === 1
    ? core.getText(texts.dataOfYesterday)
    : core.getText(texts.dataOfBefore, [toDMYString(lastSync)]);
}

/**
 * The first match wins. Online with 1 refused and 3 waiting, the answer is askCompany, not
 * sendNow. Data that never came count as not of today and lead to getNow.
 */
export function nextStepOf({ core, device }: App, { waiting, refused, photos, lastSync }: SyncState): Text {
  if (!device.isOnline) return texts.goOnOffline;
  if (refused > 0) return texts.askCompany;
  if (waiting + photos > 0) return texts.sendNow;
  const isOfToday = lastSync !== undefined && diffDays(core.getDate(), lastSync) === 0;
  return isOfToday ? texts.nothingToDo : texts.getNow;
}
