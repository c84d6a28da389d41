/**
 * What the company service can be asked for. Each file in `operations/` answers the operations of one subject, by their
 * names:
 *
 *   export default operations(({ records }) => ({
 *     GetLastOrder: async ({ customerid }, owner) => ({ success: true, data: … }),
 *   }));
 *
 * What such a file keeps between requests stands in the outer function: each company has its own.
 */
import type { Colleague } from './Colleague.ts';
import type { CompanyData } from './data.ts';
import type { Role } from './demo/owners.ts';
import { type Batch, type Records, type Refusal, rowsOf, type WorkRow } from './records.ts';
import type { TaxAuthority } from './taxAuthority/TaxAuthority.ts';

/** The person in the field whose device asks. */
export interface Owner {
  id: number;
  role: Role;
}

/** By their names in small letters. */
export type Fields = Partial<Record<string, string>>;
export type Reply = { success: boolean; messageCode?: string } & Record<string, unknown>;
export type Operation = (
  fields: Fields,
  owner: Owner,
  /** What was sent with the fields, where it was a file. */
  file: Uint8Array,
  /** For what does not stand in its fields. */
  request: Request,
) => Reply | Response | Promise<Reply | Response>;
export type Operations = Record<string, Operation>;

/** What the company lets its operations reach. */
export interface Company {
  /** What its devices have uploaded. */
  records: Promise<Records>;
  /** Master data as it stands now, after what the owner's devices have uploaded. */
  masterData(owner: Owner): Promise<CompanyData>;
  /** The same as a download sends it. */
  packageFor(owner: Owner): Promise<Uint8Array<ArrayBuffer>>;
  /** The documents that it does not want, by their numbers, with its reasons. */
  refusals: ReadonlyMap<string, string>;
  /** What gets its e-invoices. */
  taxAuthority: TaxAuthority;
  /** Answers who hands him money. */
  colleague: Colleague;
  /** Whose device it is; nobody's when null. */
  roleOf(deviceId: string): Role | null;
  /** To be told after every change, so that the next download is made anew. */
  changed(): void;
  now(): Date;
  /** Groups of tables that devices may fetch, besides the usual ones. */
  groups: Readonly<Record<string, readonly string[]>>;
  /** How often a device has to ask before its package is ready. */
  preparationSteps: number;
}

/**
 * Why the company does not take work: it does not want a document in it, another device has used the number of one, or another van
 * has delivered an order.
 */
export function refusalOf(
  { refusals, records }: { refusals: Company['refusals']; records: Records },
  work: Batch,
  { id }: Owner,
  deviceId?: string,
): Refusal | undefined {
  // What it has it cannot refuse any more: the device has not heard of it.
  if (records.holds(id, work)) return undefined;
  const why = (told: WorkRow | undefined, messageCode: string) =>
    told && { TableName: told.name, Id: Number(told.row.Id), messageCode };
  const reasonFor = ({ row, table }: WorkRow) =>
    table?.document.map((column) => refusals.get(String(row[column]))).find(Boolean);
  const unwanted = rowsOf(work).find(reasonFor);
  return (
    why(unwanted, (unwanted && reasonFor(unwanted)) ?? '') ??
    why(records.withTakenNumber(id, work, deviceId), 'numberTaken') ??
    why(records.deliveredAgain(id, work), 'orderDelivered')
  );
}

export const operations = (answers: (company: Company) => Operations) => answers;

/** The answer where nobody reads one: no more than that it has come. */
export const received = () => new Response('OK');

export const fileResponse = (content: Uint8Array<ArrayBuffer>, type: string) =>
  new Response(content, { headers: { 'Content-Type': type, 'Content-Length': String(content.length) } });
