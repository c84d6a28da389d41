/**
 * What the company knows from its devices shows in the master data of the next download. Each file in `effects/` does
 * that for one subject, in the order of their names:
 *
 *   export default effect((data, { uploaded }) => {
 *     for (const note of uploaded('bfruCustomerNote')) …
 *   });
 */
import type { ChangedUserTask } from '../src/data/tables/exceptions.ts';
import type { RefusedWork } from '../src/data/tables/sync.ts';
import type { CompanyData } from './data.ts';
import type { Owner } from './operation.ts';
import { CANCELLED, type Uploaded } from './records.ts';

export interface Work {
  /** The rows of a table that this owner's devices have uploaded, in the order of their first arrival. */
  uploaded<Row extends object = Uploaded>(table: string): Row[];
  /** The same of one of the others. */
  uploadedBy<Row extends object = Uploaded>(ownerId: number, table: string): Row[];
  /** What the company does not want of this owner's work. */
  refused(): RefusedWork[];
  /** What everybody has done about tasks, the latest last: two people may act on the same one again and again. */
  changedTasks(): (ChangedUserTask & { OwnerID: number })[];
  /** Whose devices they are. */
  owner: Owner;
  /** The next free serial of each kind of voucher, as far as uploaded documents tell. */
  nextSerials: ReadonlyMap<number, number>;
  now: Date;
}

/** Changes the data in place. They are copies, made for this download. */
export type Effect = (data: CompanyData, work: Work) => void;

export const effect = (change: Effect) => change;

/** The type of notes about money off an invoice. They are stored as returns, but no goods have come back. */
export const DISCOUNT_NOTE = 80;

/** The vouchers that count no longer, each by its type and number. */
export const cancelledDocuments = (uploaded: Work['uploaded']): Set<string> =>
  new Set(
    ['Invoice', 'Return', 'Receipt', 'AdvanceNote'].flatMap((name) =>
      uploaded(`bfru${name}Header`)
        .filter((row) => row[`${name}StatusID`] === CANCELLED)
        .map((row) => `${row[`${name}Type`]} ${row[`${name}Number`]}`),
    ),
  );
