/** The company's delivery notes, and the invoices that it has made of some. Only the company knows both lists: colleagues may have delivered. */
import type { App } from '../../app.ts';
import type { Failure, Outcome } from '../../data/outcomes.ts';
import { asRows } from '../../data/sync/asRows.ts';
import {
  bit,
  dateTime,
  guid,
  inLanguages,
  int,
  type Row,
  type Table,
  text,
} from '../../data/tables/table.ts';

/** What both lists tell of a document. */
const listed = {
  VoucherGuid: guid.null,
  VoucherNumber: text,
  VoucherType: int,
  VoucherBarcode: text.null,
  CustomerID: int,
  CustomerNumber: text.null,
  ...inLanguages('CustomerDesc'),
  ...inLanguages('VouTypeName'),
};

const deliveryNote = {
  ...listed,
  DeliveryNoteNumber: text,
  /** 119: goods went out, 125: they came back. */
  DeliveryNoteType: int,
  LineOfBusinessID: int.null,
  /** Whether the company numbers each line of business apart. */
  ItemLineOfBusinessMode: int.null,
  // What a tax invoice tells of its buyer.
  CustomerVatNumber: text.null,
  City: text.null,
  CountryID: int.null,
  District: text.null,
  Street: text.null,
  BuildingNumber: text.null,
  AdditionalNumber: text.null,
  PostalCode: text.null,
};
export type DeliveryNote = Row<Table<typeof deliveryNote>>;

const convertedNote = {
  ...listed,
  VoucherDate: dateTime.null,
  ZatcaStatusID: int.null,
  ZatcaVoucherTypeID: int.null,
  ZatcaErrorCode: text.null,
  ZatcaErrorMessage: text.null,
  /** The company has its e-invoice. Until then the device knows better how that stands. */
  ConvertedAndSynced: bit.null,
};
export type ConvertedNote = Row<Table<typeof convertedNote>>;

/** No two documents of a type have the same number. */
export const idOf = ({
  VoucherNumber,
  VoucherType,
}: Pick<DeliveryNote, 'VoucherNumber' | 'VoucherType'>): string => `${VoucherType} ${VoucherNumber}`;

type Answered<Note> = { ok: true; notes: Note[] } | Failure;

const standard = ['dbVersion', 'CompanyID', 'OwnerID'] as const;

/** Deliveries come before what came back. */
async function ask(
  { sync }: App,
  operation: string,
  fields: Record<string, string | number | null>,
): Promise<Outcome<{ data: unknown[] }>> {
  const asked = await sync.request<{ data: unknown[]; data1?: unknown[] }>(operation, fields, {
    silent: true,
    standard,
  });
  if (!asked.ok) return asked;
  const { data, data1 } = asked.reply;
  return { ok: true, reply: { ...asked.reply, data: [...data, ...(Array.isArray(data1) ? data1 : [])] } };
}

/** What was delivered to a customer and is not invoiced yet; with 0, to all. */
export async function getDeliveryNotes(app: App, CustomerID: number): Promise<Answered<DeliveryNote>> {
  const asked = await ask(app, 'GetDeliveryNotes', { CustomerID });
  if (!asked.ok) return asked;
  const needed = ['DeliveryNoteNumber', 'DeliveryNoteType', 'VoucherType'] as const;
  const notes = asRows({ columns: deliveryNote }, asked.reply.data, needed);
  return {
    ok: true,
    notes: notes.map((note) => ({ ...note, VoucherNumber: note.VoucherNumber || note.DeliveryNoteNumber })),
  };
}

export interface Days {
  FromDate: string | null;
  ToDate: string | null;
}

/** The invoices that the company has made of delivery notes in these days. */
export async function getConvertedDeliveryNotes(
  app: App,
  CustomerID: number,
  days: Days,
): Promise<Answered<ConvertedNote>> {
  const asked = await ask(app, 'GetConvertedDeliveryNotes', { CustomerID, ...days });
  if (!asked.ok) return asked;
  const needed = ['VoucherNumber', 'VoucherType'] as const;
  return { ok: true, notes: asRows({ columns: convertedNote }, asked.reply.data, needed) };
}
