/** What the company adds to each paper: its own data, and the layout. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import { namesFrom } from '../../base/names.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { PrintLayoutRecord } from '../../data/tables/printing.ts';
import type { PrintData, PrintRequest, PrintRow } from '../printData.ts';

/** The papers of e-invoices, by layout, type and who buys: they take the place of the usual ones once the tax authority asks for them. */
const E_INVOICE_LAYOUTS: Readonly<Record<string, number>> = {
  '1_4_B2B': 61,
  '1_4_B2C': 62,
  '1_5_B2B': 63,
  '1_5_B2C': 64,
  '36_9_B2B': 65,
  '36_9_B2C': 66,
  '2_10_B2B': 67,
  '2_10_B2C': 68,
};

/** Where these papers name their type. */
const TYPES: Readonly<Record<number, readonly [dataSet: string, type: string]>> = {
  1: ['InvoiceHeader', 'InvoiceTypeID'],
  2: ['ReturnHeader', 'ReturnTypeID'],
  36: ['tblHeader', 'InvoiceTypeID'],
};

/** The layout of the e-invoice, for what has one. */
export function getZatcaLayoutDocID(LayoutDocID: number, printData: PrintData): number | undefined {
  const [dataSet, type] = TYPES[LayoutDocID] ?? [];
  const header = dataSet && printData[dataSet]?.[0];
  return header ? E_INVOICE_LAYOUTS[`${LayoutDocID}_${header[type!]}_${header.BusinessType}`] : undefined;
}

/** That of the e-invoice before the usual one, and that of the line of business before the company's. */
const LAYOUTS = sql<PrintLayoutRecord, [eInvoice: number, layout: number, lineOfBusiness: number]>`
  SELECT * FROM bfrdPrintLayout
  WHERE LayoutDocID IN (?1, ?2) AND (LineOfBusinessID IS NULL OR LineOfBusinessID = ?3)
  ORDER BY LayoutDocID = ?1 DESC, LineOfBusinessID IS NULL, Id`;

export interface DesignedPaper {
  /** As the company sends it; nothing where it has none for this paper. */
  stream: string | undefined;
  /** In inches; 0 for a paper without end. */
  pageHeight: number;
}

/** The layout in the user's language, or else in the first one. */
export async function readLayout(
  { core, tolka }: App,
  tx: Transaction,
  { LayoutDocID, printData, LOBID }: PrintRequest,
): Promise<DesignedPaper> {
  const start = tolka.zatcaSetting?.ZatcaStartDate;
  const isEInvoiced = Boolean(start) && toTolkaString(core.getDate()) > start!;
  const eInvoice = (isEInvoiced && getZatcaLayoutDocID(LayoutDocID, printData)) || LayoutDocID;
  for (const record of await tx.getData(LAYOUTS, eInvoice, LayoutDocID, lineOf(tolka, LOBID) ?? 0)) {
    const stream = record[`LayoutDesign${core.LangTag}`] || record.LayoutDesignLan1;
    if (stream) return { stream, pageHeight: record.LayoutPageHeight };
  }
  return { stream: undefined, pageHeight: 0 };
}

/** The line of business under which a paper appears, where the company prints in their names. */
const lineOf = (tolka: App['tolka'], LOBID: number | null | undefined): number | undefined =>
  tolka.getSetting('ItemLineOfBusinessMode', 0) !== 0 && LOBID && LOBID !== -1 ? LOBID : undefined;

/** The data set `Company`. A line of business invoices under a name and a tax number of its own. */
export async function readCompany(
  { core, tolka }: App,
  tx: Transaction,
  { LOBID }: PrintRequest,
): Promise<PrintRow[]> {
  const company = await tolka.getCompany(tx);
  if (!company) return [];
  const { ZatcaToken, ...known } = company;
  const line = lineOf(tolka, LOBID);
  const own = line ? await tolka.getLOBCompany(tx, line) : undefined;
  const named = own && {
    ...namesFrom(own, 'LOBDesc'),
    ...namesFrom(own, 'LOBDesc', 'CompanyDesc'),
    CompanyVatNumber: own.TaxNo || known.CompanyVatNumber,
  };
  return [{ ...known, ...named, PrintDate: core.getDate() }];
}
