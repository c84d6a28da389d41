/**
 * What a screen explains about itself, element by element. The names are those of keys, or of attributes `help` on what has
 * no key:
 *
 *   export default screen({
 *     …,
 *     help: { VisitCustomer: texts.helpVisit, customer: [texts.helpChoose, texts.helpHold] },
 *   });
 */
import type { Text } from '../../base/translations.ts';

export type Help = Readonly<Record<string, Text | readonly Text[]>>;

/** A text is a list too: of its translations. */
const isOneText = (entry: Text | readonly Text[]): entry is Text =>
  !Array.isArray(entry) || typeof entry[0] === 'string';

export const textsOf = (entry: Text | readonly Text[]): readonly Text[] =>
  isOneText(entry) ? [entry] : entry;
