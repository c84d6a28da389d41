/**
 * The company's new data know nothing of the work that it has not received. Here stands which of its tables this work changes, and
 * what adds it to them again, whether all tables are new or a few.
 *
 * After a full download that happens once: at its end, or by a document that is saved before that, since from then on each document
 * adds its own. What changes a table of the company with a document needs a line here, or the next download forgets it.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { UNCOUNTED } from '../../platform/storage/carryOver.ts';
import { rememberEarlierWork } from './earlierWork.ts';
import { putFoundFixtures } from './foundFixtures.ts';
import { postAgain } from './ledger.ts';
import { keepReachedTiers } from './loyaltyPoints.ts';
import { turnToOwnPayouts } from './notedPayouts.ts';
import { putOwnRowsBack, WITH_OWN_ROWS } from './ownRows.ts';
import { POSTED } from './posting.ts';
import { numberPayoutsAnew } from './refusedPayouts.ts';
import { noteAnsweredAfterSync } from './surveyGroups.ts';
import { putTechniciansBack } from './technicians.ts';
import { COMES_COUNTED, noteCounted, outstandingAfterSync } from './uncountedWork.ts';
import { putChangedTasksBack } from './userTasks.ts';
import { takeBackDoubledAnswers, tellPiecesApart, updateVanStockAfterSync } from './vanStock.ts';
import {
  closeLoadRequestsAfterSync,
  closeOrdersAfterSync,
  closePreparedAfterSync,
  closeRequestsAfterSync,
  markCustomersAfterSync,
} from './waitingOrders.ts';
import { followWorkingDay } from './workingDay.ts';

/** It adds to the given tables only: the others have the work already. */
type Add = (app: App, tx: Transaction, tables: readonly string[]) => Promise<unknown>;

/** Those that rely on another table come after it: a new customer is there before his debts, and these before his balance. */
const EFFECTS: readonly (readonly [tables: readonly string[], add: Add])[] = [
  [['bfrdCustomer', 'bfrdCustomerNew', 'bfrdRoute'], ({ customer }, tx) => customer.keepNewCustomers(tx)],
  [WITH_OWN_ROWS, putOwnRowsBack],
  [['bfrdOwnerWorkingDay'], followWorkingDay],
  [['bfrdSpanMachine'], ({ sales }, tx) => sales.keepDefaultMachine(tx)],
  [
    ['bfrdLocation', 'bfrdLocationItem', 'bfrdMSGroupLocation', 'bfrdAllocatedLocationID'],
    ({ customer }, tx) => customer.putOwnLocations(tx),
  ],
  [['bfrdCustomerFixture'], putFoundFixtures],
  [['bfrdMSCustomerLastFrequency'], noteAnsweredAfterSync],
  [['bfrdUserTask', 'bfrdExceptionTrackingResult'], putChangedTasksBack],
  [['bfrdLoyaltyProgramCustomer'], keepReachedTiers],
  [['bfrdOwnerItemQty'], tellPiecesApart],
  [['bfrdOwnerItemQty', 'bfrdOwnerItemBatchQty'], updateVanStockAfterSync],
  [['bfrdOwnerItemQty', 'bfrdOwnerItemBatchQty'], takeBackDoubledAnswers],
  [['bfrdCustomerUser'], putTechniciansBack],
  [['bfrdOwnerFoilCashBox'], turnToOwnPayouts],
  [['bfrdOwnerFoilCashBox'], numberPayoutsAnew],
  [POSTED, postAgain],
  [['bfrdDeliveryHeader', 'bfrdDeliveryDetail'], closeOrdersAfterSync],
  [['bfrdReturnToVendorHeader'], closeRequestsAfterSync],
  [['bfrdStockIOHeader'], closePreparedAfterSync],
  [['bfrdLoadRequestHeader'], closeLoadRequestsAfterSync],
  [['bfrdCustomer', 'bfrdDeliveryHeader'], markCustomersAfterSync],
  [['bfrdOutstandingInvoiceDetail'], outstandingAfterSync],
  [COMES_COUNTED, noteCounted],
];

/** What a download must not forget. */
export const CHANGED_BY_WORK: readonly string[] = [...new Set(EFFECTS.flatMap(([tables]) => tables))];

/** Other tables of the company that are written to here, and why a download may bring them as the company knows them. */
export const KNOWN_BETTER: Readonly<Record<string, string>> = {
  bfrdCertificate: 'the company numbers certificates, and sends them again',
  bfrdHHUser: 'a password that was chosen here is read from its own row',
  bfrdItemBatch: 'the company sends the batches of what a van holds',
  bfrdInvoiceHistory: 'the company has cancelled the invoices that leave it',
  bfrdOwner: 'the certificate that a device signs with comes from the company, once it knows it',
  bfrdOwnerLOBCertificate: 'so does that of a line of business',
  bfrdOwnerLOBVou: 'the device keeps marks of its own',
  bfrdOwnerVou: 'the device keeps marks of its own',
  bfrdRoute: 'new customers are planned by the company',
  bfrdScoreCardScoreElementKPI: 'a new day begins with nothing',
};

/** For tests, in which a save fails that changes what the next download would forget. */
export function refuseForgetful({ written }: Transaction): void {
  const known = [...CHANGED_BY_WORK, ...Object.keys(KNOWN_BETTER)].map((table) => table.toLowerCase());
  const forgotten = [...written].filter((table) => table.startsWith('bfrd') && !known.includes(table));
  if (forgotten.length > 0)
    throw new Error(
      `The next download forgets what was changed in ${forgotten}: post it, or see waitingWork.ts`,
    );
}

const MARK = sql<{ name: string }, [table: string]>`SELECT name FROM main.sqlite_master WHERE name = ?`;

/** Adds the waiting work to the tables that were replaced just now, and to all where nobody has done that since the last download. */
export async function countWaitingWork(
  app: App,
  tx: Transaction,
  replaced: readonly string[] = [],
): Promise<void> {
  await rememberEarlierWork(app, tx);
  const areAllNew = (await tx.getRecord(MARK, UNCOUNTED)) !== undefined;
  if (areAllNew) await tx.executeSql(`DROP TABLE main.${UNCOUNTED}`);
  const isNew = new Set(replaced.map((table) => table.toLowerCase()));
  for (const [tables, add] of EFFECTS) {
    const renewed = areAllNew ? tables : tables.filter((table) => isNew.has(table.toLowerCase()));
    if (renewed.length > 0) await add(app, tx, renewed);
  }
}
