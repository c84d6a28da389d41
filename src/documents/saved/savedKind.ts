/**
 * Documents that were saved on this device, of whatever kind. A feature says for each kind how it is found, shown, changed and cancelled; lists
 * and viewers need nothing else. A file in a folder `kinds/` is found by its being there:
 *
 *   export default savedKind({
 *     lists: ['stock'],
 *     codes: ['LOADORDER'],
 *     rows: "SELECT LoadType AS VoucherType, … FROM bfruLoadHeader",
 *     view: (screen, { VoucherNumber, VoucherType }) => screen.core.addPanel('store-viewmanualload', { … }),
 *   });
 */
import type { App } from '../../app.ts';
import { type InLanguages, LANGUAGES } from '../../base/names.ts';
import type { Text, Translations } from '../../base/translations.ts';
import type { DocumentName } from '../../core/product/posting.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { type Statement, sql } from '../../data/sql.ts';
import { isNewestEInvoice } from '../../data/tables/einvoice.ts';
import type { PaperLook } from './paperLook.ts';

/** What only some kinds tell, for their `tells`. All others have nothing there. A subject is what a document is called by, in place of its kind. */
interface Told extends InLanguages<'Subject'> {
  ItemCount: number | null;
  /** Of documents that people know by whom they were made with, and for how much. Below 0 it has gone. */
  VoucherValue: number | null;
  LineOfBusinessID: number | null;
  /** 1 where it was saved as a delivery note. */
  IsDeliveryNote: number | null;
  /** 1 where an invoice has reversed it: what came back is the customer's again. */
  IsReversed: number | null;
  /** The invoice that was saved together with goods that came back. */
  InvType: number | null;
  InvNumber: string | null;
  /** The document that it belongs to, or has come from. */
  DocumentNumber: string | null;
  /** What was paid at a terminal has an id of its own. */
  VoucherPaymentTransactionID: string | null;
}

/** Of kinds that the tax authority gets to see: where their e-invoice stands, and that of the invoice saved with it. */
interface Taxed {
  VoucherGuid: string | null;
  /** 1 waits to be sent, 2 cleared or reported, 3 rejected; nothing without an e-invoice. */
  ZatcaStatusID: number | null;
  /** 1 a tax invoice, 2 a simplified one. */
  ZatcaVoucherTypeID: number | null;
  InvoiceZatcaStatusID: number | null;
  InvoiceZatcaVoucherTypeID: number | null;
  InvoiceIsDeliveryNote: number | null;
  /** Where the customer is: 1 at home, 2 abroad, 3 another part of the company. */
  SalesDirectionID: number | null;
}

export interface SavedDocument
  extends InLanguages<'VouTypeName'>,
    InLanguages<'PartyDesc'>,
    Told,
    Partial<Taxed> {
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
  PartyID: number | null;
  /** The same, where it is about a customer. */
  CustomerID: number | null;
}

/** Whom or what documents are about: where the names of its `PartyID` stand. */
const parties = {
  warehouse: { table: 'bfrdStore', id: 'StoreID', name: 'StoreDesc' },
  colleague: { table: 'bfrdOwnerExchange', id: 'ToOwnerID', name: 'ToOwnerDesc' },
  customer: { table: 'bfrdCustomer', id: 'CustomerID', name: 'CustomerDesc' },
} as const;

/** The lists of saved documents: of the van's stock, of what was sold, paid and asked for, and of what was looked at in shops. */
export type SavedList = 'stock' | 'sales' | 'merch';

export interface SavedKind {
  lists: readonly SavedList[];
  /** The kinds of vouchers that it is about. */
  codes: readonly string[];
  /** How it is called where the company does not number it. Then it has one code. */
  name?: Translations;
  /** Nor is it known by the number of another document: nobody reads its id. */
  hasNoNumber?: true;
  /**
   * Selects all there are: `VoucherType`, `VoucherNumber`, `VoucherSerial`, `VoucherBarcode`, `VoucherDate`, `StatusID`, `_IsUploaded`,
   * `PartyID`, and what it `tells`.
   */
  rows: string;
  /** Their number of items, if nothing else is said. */
  tells?: readonly (keyof Told)[];
  /** What its `ItemCount` counts, where these are no items. */
  counted?: Text;
  /** The warehouse, if nothing else is said. */
  party?: keyof typeof parties;
  /** The tax authority gets to see it. */
  isTaxed?: true;
  /** How its party is named, where that tells more: "To {0}". */
  partyText?: (document: SavedDocument) => Text;
  /** What is to be said of it besides whether it was sent or cancelled. */
  state?: (document: SavedDocument) => Text | undefined;
  /** How its paper is told on the screen, for the common viewer. */
  look?: PaperLook | ((document: SavedDocument) => PaperLook);
  /** It cannot be printed. All that is told of it on the screen its look reads (`complete`). */
  hasNoPaper?: true;
  /** It is short, and printed without being looked at first. */
  isPrintedAtOnce?: true;
  view?: (screen: ScreenController, document: SavedDocument) => unknown;
  /** What the company does not have yet can be changed. */
  edit?: (screen: ScreenController, document: SavedDocument) => unknown;
  cancel?: Cancelling;
}

export interface Cancelling {
  /** Under which reasons are given; without it nobody asks for any. */
  operation?: string | ((document: SavedDocument) => string);
  /** A supervisor allows it. */
  isApproved?: true;
  /**
   * Writes the end of it, in the transaction that also says why. Without this it is a sale or a payment: all that was saved with it goes along,
   * and nothing may speak against it (`app.sales.cancelVoucher`).
   */
  write?: (app: App, tx: Transaction, save: DocumentSave, document: SavedDocument) => Promise<unknown>;
  /** Also what the company has: it hears of the end as it has heard of the document, or agrees first. */
  isAfterUpload?: true;
}

export const savedKind = (kind: SavedKind): SavedKind => kind;

export const CANCELLED = 'C';
export const UPLOADED = 1;

const SUBJECT = ['SubjectLan1', 'SubjectLan2', 'SubjectLan3', 'SubjectLan4'] as const;
const TOLD: readonly (keyof Told)[] = [
  ...SUBJECT,
  'ItemCount',
  'VoucherValue',
  'LineOfBusinessID',
  'IsDeliveryNote',
  'IsReversed',
  'InvType',
  'InvNumber',
  'DocumentNumber',
  'VoucherPaymentTransactionID',
];

/** What the tax authority has made of them. */
const TAXED = {
  columns: `, z.VoucherGuid, z.ZatcaStatusID, z.ZatcaVoucherTypeID, iz.ZatcaStatusID AS InvoiceZatcaStatusID,
    iz.ZatcaVoucherTypeID AS InvoiceZatcaVoucherTypeID, i.IsDeliveryNote AS InvoiceIsDeliveryNote, d.SalesDirectionID`,
  joins: `
    LEFT JOIN bfruZatcaVoucher z ON z.VoucherNumber = d.VoucherNumber AND z.VoucherType = d.VoucherType AND d.OwnCode IS NULL
      AND ${isNewestEInvoice('z')}
    LEFT JOIN bfruZatcaVoucher iz ON iz.VoucherNumber = d.InvNumber AND iz.VoucherType = d.InvType AND ${isNewestEInvoice('iz')}
    LEFT JOIN bfruInvoiceHeader i ON i.InvoiceNumber = d.InvNumber AND i.InvoiceType = d.InvType`,
};

const COMMON =
  'VoucherType VoucherNumber VoucherSerial VoucherBarcode VoucherDate StatusID _IsUploaded PartyID'.split(
    ' ',
  );

const statement = (kinds: readonly SavedKind[], where = ''): string => {
  const { columns, joins } = kinds.some(({ isTaxed }) => isTaxed) ? TAXED : { columns: '', joins: '' };
  return `
  SELECT ${[...COMMON, 'CustomerID', ...TOLD, ...LANGUAGES.map((n) => `PartyDescLan${n}`)].map((name) => `d.${name}`).join(', ')},
    coalesce(d.OwnCode, v.VouTypeCode) AS VoucherCode,
    ${LANGUAGES.map((n) => `coalesce(d.OwnNameLan${n}, v.VouTypeNameLan${n}) AS VouTypeNameLan${n}`).join(', ')}${columns}
  FROM (${kinds.map(rowsOf).join(' UNION ALL ')}) d
  LEFT JOIN bfrdOwnerVou v ON d.OwnCode IS NULL AND v.VouTypeID = d.VoucherType${joins}
  WHERE coalesce(d.OwnCode, v.VouTypeCode) IS NOT NULL ${where}`;
};

/** All documents of these kinds. Whoever lists them has an order of his own, which costs the database more. */
export const savedDocuments = (kinds: readonly SavedKind[]): Statement<SavedDocument, []> =>
  sql`${statement(kinds)}`;

/** Those since then, and older ones that the company does not have yet. */
export const savedSince = (kinds: readonly SavedKind[]): Statement<SavedDocument, [date: string]> =>
  sql`${statement(kinds, `AND (d.VoucherDate >= ? OR d._IsUploaded IS NOT ${UPLOADED})`)}`;

/** One of them. */
export const readSavedDocument = (
  tx: Transaction,
  kind: SavedKind,
  { VouNumber, VouTypeID }: DocumentName,
): Promise<SavedDocument | undefined> => tx.getRecord(oneOf(kind), VouTypeID, VouNumber);

type One = Statement<SavedDocument, [type: number, number: string]>;
const statementsOfOne = new WeakMap<SavedKind, One>();

function oneOf(kind: SavedKind): One {
  const known = statementsOfOne.get(kind);
  if (known) return known;
  const one: One = sql`${statement([kind], 'AND d.VoucherType = ? AND d.VoucherNumber = ?')}`;
  statementsOfOne.set(kind, one);
  return one;
}

/** Several kinds may have one table. */
const typesOf = (codes: readonly string[]): string =>
  `SELECT VouTypeID FROM bfrdOwnerVou WHERE VouTypeCode IN (${codes.map(quoted).join(', ')})`;

const quoted = (text: string): string => `'${text.replaceAll("'", "''")}'`;

function rowsOf({ codes, name, party = 'warehouse', rows, tells = ['ItemCount'] }: SavedKind): string {
  const { id, name: partyName, table } = parties[party];
  const own = [
    name ? `${quoted(codes[0]!)} AS OwnCode` : 'NULL AS OwnCode',
    ...LANGUAGES.map((n) => `${name ? quoted(name[n - 1] ?? name[0]) : 'NULL'} AS OwnNameLan${n}`),
    ...TOLD.map((column) => (tells.includes(column) ? `r.${column}` : `NULL AS ${column}`)),
    ...LANGUAGES.map((n) => `p.${partyName}Lan${n} AS PartyDescLan${n}`),
  ];
  const isOfCustomer = party === 'customer';
  return `SELECT ${COMMON.map((column) => `r.${column}`).join(', ')}, ${isOfCustomer ? 'r.PartyID' : 'NULL'} AS CustomerID,
    ${isOfCustomer ? 'p.CustomerSalesDirectionID' : 'NULL'} AS SalesDirectionID, ${own.join(', ')}
    FROM (${rows}) r LEFT JOIN ${table} p ON p.${id} = r.PartyID${name ? '' : ` WHERE r.VoucherType IN (${typesOf(codes)})`}`;
}

/** What people call it. */
export const titleOfSaved = (screen: ScreenController, document: SavedDocument): string =>
  screen.lan(document, 'Subject') || screen.lan(document, 'VouTypeName');

export const nameOfSaved = ({
  VoucherNumber,
  VoucherType,
}: Pick<SavedDocument, 'VoucherNumber' | 'VoucherType'>): DocumentName => ({
  VouTypeID: VoucherType,
  VouNumber: VoucherNumber,
});

export const kindOf = (
  kinds: readonly SavedKind[],
  { VoucherCode }: Pick<SavedDocument, 'VoucherCode'>,
): SavedKind | undefined => kinds.find(({ codes }) => codes.includes(VoucherCode));
