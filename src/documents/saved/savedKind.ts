/**
 * Documents that were saved on this device, of whatever kind. A feature says for each kind how it is found, shown, changed and cancelled; lists
 * and viewers need nothing else:
 *
 *   export default savedKind({
 *     codes: ['LOADORDER'],
 *     rows: "SELECT LoadType AS VoucherType, … FROM bfruLoadHeader",
 *     view: (screen, { VoucherNumber, VoucherType }) => screen.core.addPanel('store-viewmanualload', { … }),
 *   });
 */
import type { App } from '../../app.ts';
import type { Text } from '../../base/translations.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { type Statement, sql } from '../../data/sql.ts';

type InLanguages<Name extends string> = Record<`${Name}Lan${1 | 2 | 3 | 4}`, string | null>;

export interface SavedDocument extends InLanguages<'VouTypeName'>, InLanguages<'PartyDesc'> {
  VoucherCode: string;
  VoucherType: number;
  VoucherNumber: string;
  VoucherSerial: string | number | null;
  VoucherBarcode: string | null;
  VoucherDate: string;
  /** "C" is cancelled. */
  StatusID: string;
  /** 1 when the company has it. */
  _IsUploaded: number | null;
  ItemCount: number | null;
  /** Of documents that people know by whom they were made with, and for how much. Below 0 it has gone. */
  VoucherValue: number | null;
}

/** Whom or what documents are about: where the names of its `PartyID` stand. */
const parties = {
  warehouse: { table: 'bfrdStore', id: 'StoreID', name: 'StoreDesc' },
  colleague: { table: 'bfrdOwnerExchange', id: 'ToOwnerID', name: 'ToOwnerDesc' },
} as const;

export interface SavedKind {
  /** The kinds of vouchers that it is about. */
  codes: readonly string[];
  /**
   * Selects all there are: `VoucherType`, `VoucherNumber`, `VoucherSerial`, `VoucherBarcode`, `VoucherDate`, `StatusID`, `_IsUploaded`,
   * `PartyID`, and their `ItemCount` or `VoucherValue`.
   */
  rows: string;
  /** The warehouse, if nothing else is said. */
  party?: keyof typeof parties;
  hasValue?: true;
  /** How its party is named, where that tells more: "To {0}". */
  partyText?: (document: SavedDocument) => Text;
  /** What is to be said of it besides whether it was sent or cancelled. */
  state?: (document: SavedDocument) => Text | undefined;
  view?: (screen: ScreenController, document: SavedDocument) => unknown;
  /** What the company does not have yet can be changed. */
  edit?: (screen: ScreenController, document: SavedDocument) => unknown;
  /** Cancels it in the transaction that also says why. */
  cancel?: {
    operation: string;
    write: (app: App, tx: Transaction, save: DocumentSave, document: SavedDocument) => Promise<unknown>;
  };
}

export const savedKind = (kind: SavedKind): SavedKind => kind;

export const CANCELLED = 'C';
export const UPLOADED = 1;

const LANGUAGES = [1, 2, 3, 4] as const;

/** All documents of these kinds, the newest first. */
export const savedDocuments = (kinds: readonly SavedKind[]): Statement<SavedDocument, []> => sql`
  SELECT d.*, v.VouTypeCode AS VoucherCode, ${LANGUAGES.map((n) => `v.VouTypeNameLan${n}`).join(', ')}
  FROM (${kinds.map(rowsOf).join(' UNION ALL ')}) d
  JOIN bfrdOwnerVou v ON v.VouTypeID = d.VoucherType
  ORDER BY d.VoucherDate DESC, d.VoucherNumber DESC`;

function rowsOf({ hasValue, party = 'warehouse', rows }: SavedKind): string {
  const { id, name, table } = parties[party];
  const names = LANGUAGES.map((n) => `p.${name}Lan${n} AS PartyDescLan${n}`).join(', ');
  return `SELECT r.VoucherType, r.VoucherNumber, r.VoucherSerial, r.VoucherBarcode, r.VoucherDate, r.StatusID, r._IsUploaded,
    ${hasValue ? 'NULL AS ItemCount, r.VoucherValue' : 'r.ItemCount, NULL AS VoucherValue'}, ${names}
    FROM (${rows}) r LEFT JOIN ${table} p ON p.${id} = r.PartyID`;
}

export const kindOf = (kinds: readonly SavedKind[], { VoucherCode }: SavedDocument): SavedKind | undefined =>
  kinds.find(({ codes }) => codes.includes(VoucherCode));
