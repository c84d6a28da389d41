/**
 * What a downloaded database must be before it may take the place of the one in use: sound in every page, this app's, and
 * nothing but data.
 */
import type { Connection } from './Connection.ts';
import { DAMAGED_PACKAGE, FOREIGN_PACKAGE } from './failures.ts';

/** Triggers and views would run as part of the app's own statements, on the rows that were made on the device too. */
export const BRINGS_STATEMENTS = `
  SELECT EXISTS (SELECT 1 FROM main.sqlite_master WHERE type IN ('trigger', 'view'))
    OR EXISTS (SELECT 1 FROM temp.sqlite_master WHERE type IN ('trigger', 'view')) AS BringsStatements`;

/** A database of another application, however sound, is not taken. */
const KINDS_OF_TABLES = `
  SELECT count(DISTINCT name LIKE 'bfrd%') FROM main.sqlite_master
  WHERE type = 'table' AND (name LIKE 'bfrd%' OR name LIKE 'sysVersion')`;

export function checkContent(connection: Connection): void {
  if (!isSound(connection)) throw new Error(DAMAGED_PACKAGE);
  const [kinds] = connection.values(KINDS_OF_TABLES);
  const [bringsStatements] = connection.values(BRINGS_STATEMENTS);
  if (kinds !== 2 || bringsStatements) throw new Error(FOREIGN_PACKAGE);
}

/** The archive's own checksum only tells that the file came as it was sent. */
function isSound(connection: Connection): boolean {
  try {
    return connection.values('PRAGMA main.quick_check(1)')[0] === 'ok';
  } catch {
    return false;
  }
}
