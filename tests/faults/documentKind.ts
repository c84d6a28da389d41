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
import type { Random } from './random.ts';

export type DocumentKind = (app: App, random: Random) => Promise<unknown>;

export const documentKind = (save: DocumentKind) => save;
