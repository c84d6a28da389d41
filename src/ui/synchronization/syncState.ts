/** Where the salesman stands with his company, told in one sentence, and what comes next. */
import type { App } from '../../app.ts';
import { diffDays, toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/texts.ts';
import texts from './texts.ts';

export interface SyncState {
  /** Documents that go with the next synchronisation. */
  waiting: number;
  /** Documents that the company does not want. */
  refused: number;
  photos: number;
  /** When the company's data came. */
  lastSync: Date | undefined;
}

export async function readSyncState({ core, sync }: App): Promise<SyncState> {
  const { documents } = await sync.waitingWork();
  const refused = (await sync.refusedDocuments()).length;
  return {
    waiting: Math.max(0, documents - refused),
    refused,
    photos: core.images.waiting.length,
    lastSync: core.getDateSetting('lastSync'),
  };
}

export function sentenceOf({ core, utils }: App, { waiting, refused, lastSync }: SyncState): string {
  const clauses: string[] = [];
  if (refused > 0) clauses.push(core.getText(texts.refused, [refused]));
  if (waiting > 0) clauses.push(core.getText(texts.waiting, [waiting]));
  if (clauses.length === 0) clauses.push(core.getText(texts.allSent));
  if (lastSync) {
    const days = diffDays(core.getDate(), lastSync);
    if (days === 0)
      clauses.push(core.getText(texts.dataOfToday, [utils.toLocalizationString(lastSync, true)]));
    else if (days === 1) clauses.push(core.getText(texts.dataOfYesterday));
    else clauses.push(core.getText(texts.dataOfBefore, [toDMYString(lastSync)]));
  }
  const sentence = clauses.reduceRight((rest, clause) => core.getText(texts.and, [clause, rest]));
  return `${sentence.charAt(0).toUpperCase()}${sentence.slice(1)}.`;
}

export function nextStepOf({ core, device }: App, { waiting, refused, photos, lastSync }: SyncState): Text {
  if (!device.isOnline) return texts.goOnOffline;
  if (refused > 0) return texts.askCompany;
  const isOfToday = lastSync !== undefined && diffDays(core.getDate(), lastSync) === 0;
  return waiting + photos === 0 && isOfToday ? texts.nothingToDo : texts.synchroniseNow;
}
