/**
 * Which returns of this device the downloaded data counts: it tells how much of an invoice may still come back. Left out are those
 * made since, and those that the company had not received by then, even when it has them now. Nobody may return their goods again.
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/types.ts';
import { sql } from '../../data/sql.ts';

const SETTING = 'CountedReturns';

const NOT_RECEIVED = sql<{ name: string }>`
  SELECT ReturnType || '/' || ReturnNumber AS name FROM bfruReturnHeader WHERE _IsUploaded IS NOT 1`;

/** After a download. */
export async function noteCountedReturns({ core }: App, tx: Transaction): Promise<void> {
  const left = (await tx.getData(NOT_RECEIVED)).map(({ name }) => name);
  tx.setSetting(SETTING, JSON.stringify({ since: toTolkaString(core.getDate()), left }));
}

/** What queries with `IS_UNCOUNTED` are asked with. */
export const countedReturns = (tx: Transaction): string =>
  tx.getSetting(SETTING) ?? JSON.stringify({ since: tx.getSetting('lastSync') ?? '', left: [] });

/** As if the data counted all that the company has received, or nothing at all. */
export const ALL_COUNTED = JSON.stringify({ since: '9', left: [] });
export const NONE_COUNTED = JSON.stringify({ since: '', left: [] });

/** For queries of `bfruReturnHeader` as `h`, with the name of the parameter. */
export const isUncounted = (parameter: string): string => `h.ReturnStatusID = 'A' AND (h._IsUploaded IS NOT 1
  OR h.ReturnDate > json_extract(${parameter}, '$.since')
  OR h.ReturnType || '/' || h.ReturnNumber IN (SELECT value FROM json_each(${parameter}, '$.left')))`;
