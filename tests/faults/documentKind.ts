/**
 * A kind of document that takes part in the simulation of faults. Each file in `documents/` adds one:
 *
 *   export default documentKind(async (app, random) => {
 *     await app.tolka.saveDocument(async (tx, save) => { … });
 *   });
 *
 * It saves one new document, as its screen does, with whatever belongs to it. How documents are changed and deleted, and
 * what has to be at the company in the end, follows from the definitions of their tables.
 */
import type { App } from '../../src/app.ts';
import type { DeviceRow } from '../../src/data/sync/upload/deviceRows.ts';
import type { Random } from './random.ts';

export interface DocumentKind {
  (app: App, random: Random): Promise<unknown>;
  /** Looks at what the company has in the end, without rows that were taken back, and throws what is wrong with it. */
  check?: Check | undefined;
  /** How many documents it may change that were saved before. */
  changesEarlier?: number;
}
type Check = (rowsOf: (table: string) => DeviceRow[]) => void;

export const documentKind = (save: DocumentKind, check?: Check, { changesEarlier = 0 } = {}): DocumentKind =>
  Object.assign(save, { check, changesEarlier });
