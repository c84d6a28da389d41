/** What was found in a customer's shop before: the dates of goods there, and the last count, as long as it can be corrected. */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import { toDMYString } from '../../../base/dates.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import { IS_ONLY_HERE, isOwn } from '../../../data/sync/upload/queries.ts';
import type {
  DistributionDetail,
  DistributionHeader,
  ItemSerialFormat,
  SuggestedBatch,
} from '../../../data/tables/distributions.ts';
import type { OwnerVou } from '../../../data/tables/vouchers.ts';
import { byItem } from '../../../documents/places.ts';
import { type EditedDocument, madeByOf } from '../header.ts';
import type { DistributionEntries, FoundCount } from '../lines.ts';
import type { KeptVoucher } from '../Voucher.ts';
import type { VoucherKind } from '../voucherKinds.ts';
import '../save/messages.ts';

type FoundDate = Pick<SuggestedBatch, 'ItemID' | 'ItemBatch'>;

const KNOWN = sql<FoundDate, [customerId: number]>`
  SELECT ItemID, ItemBatch FROM bfrdDistributionSuggestedBatch WHERE CustomerID = ? ORDER BY Id`;

/** The dates of his last count on this device. */
const OWN = sql<FoundDate, [customerId: number]>`
  SELECT d.ItemID, d.ItemBatch FROM bfruDistributionDetail d
  JOIN (SELECT DistType, DistNumber FROM bfruDistributionHeader
    WHERE CustomerID = ? AND DistStatusID = 'A' AND DistributionIsDateBatched = 1 ORDER BY DistDate DESC LIMIT 1) h
    ON h.DistType = d.DistType AND h.DistNumber = d.DistNumber
  WHERE d.DistShelfQty + d.DistStoreQty > 0 AND d.ItemBatch LIKE '__-__-____ %' ORDER BY d.Id`;

/** How many dates of an item the company wants: two settings say it. */
export const datesWanted = ({ tolka }: App, otherwise: number): readonly number[] =>
  ['DistributionDateListSize', 'AdvancedDistributionMaxDetRows'].map((code) =>
    tolka.getSetting(code, otherwise),
  );

/** The dates of the goods in a customer's shop, as they were counted last: by anybody, or on this device since. */
export async function readFoundBefore(
  app: App,
  tx: Transaction,
  customerId: number,
): Promise<ReadonlyMap<number, readonly FoundCount[]>> {
  const [known, own] = await Promise.all([tx.getData(KNOWN, customerId), tx.getData(OWN, customerId)]);
  const dates = new Map([...byItem(known), ...byItem(own)]);
  const most = Math.min(...datesWanted(app, Number.POSITIVE_INFINITY));
  return new Map(
    [...dates].map(([ItemID, rows]) => [
      ItemID,
      rows.slice(0, most).map(({ ItemBatch }) => ({ ItemBatch, isDated: true, ShelfQty: 0, StoreQty: 0 })),
    ]),
  );
}

// The last count ------------------------------------------------------------------------------------------------------

type Stored = DistributionHeader & Pick<OwnerVou, 'VouTypeCode'>;

/** A count that the company has not got. */
const UNSENT = `SELECT h.*, v.VouTypeCode FROM bfruDistributionHeader h JOIN bfrdOwnerVou v ON v.VouTypeID = h.DistType
  WHERE v.VouTypeCode = ? AND h.DistStatusID = 'A' AND ${IS_ONLY_HERE} AND ${isOwn('h.')}`;
const LAST = sql<Stored, [code: string, customerId: number, since: string]>`
  ${UNSENT} AND h.CustomerID = ? AND h.DistDate >= ? ORDER BY h.Id DESC LIMIT 1`;
const BY_NUMBER = sql<Stored, [code: string, number: string]>`${UNSENT} AND h.DistNumber = ?`;

const LINES = sql<DistributionDetail, [type: number, number: string]>`
  SELECT * FROM bfruDistributionDetail WHERE DistType = ? AND DistNumber = ? ORDER BY Id`;

const codeOf = ({ isSalesOut }: VoucherKind): string => (isSalesOut ? 'SALESOUTCHK' : 'DISTRIBUTION');

/** The number of the customer's last one, as long as the company has not got it. */
export const readLastNumber = async (
  tx: Transaction,
  customerId: number,
  kind: VoucherKind,
  /** Leaves out those of earlier days. */
  since = '',
): Promise<string | undefined> => (await tx.getRecord(LAST, codeOf(kind), customerId, since))?.DistNumber;

/** What was found in a customer's shop and is still on the device, made ready to be corrected. */
export function readStoredDistribution(
  app: App,
  kind: VoucherKind,
  number: string,
): Promise<KeptVoucher | undefined> {
  return app.data.transaction(async (tx) => {
    const header = await tx.getRecord(BY_NUMBER, codeOf(kind), number);
    const numbered = header && (await app.tolka.getOwnerVou(tx, header.VouTypeCode));
    if (!header || !numbered?.ok) return undefined;
    const { CustomerID, DistNumber, DistributionIsDateBatched, DistNote, DistSerial, DistType } = header;
    const edited: EditedDocument = {
      ...numbered.vou,
      madeBy: madeByOf({ ...header, HHLogJourneyNo: header.JourneyNo, HHLogVisitNo: header.VisitNo }),
      found: { CustomerID, date: header.DistDate, fiscDate: header.DistFiscDate },
      VouNumber: DistNumber,
      CurrentSerial: DistSerial,
      VouSerial: String(DistSerial),
    };
    const lines = byItem(await tx.getData(LINES, DistType, DistNumber));
    const noBatch = app.tolka.getSetting('ItemBatchStaticValue', '');
    return {
      header: { edited, Notes: DistNote, DistItemIsBatch: DistributionIsDateBatched },
      lines: [...lines].map(([ItemID, rows]) => [
        ItemID,
        { Distribution: foundIn(rows, noBatch, DistributionIsDateBatched === 1) },
      ]),
    };
  });
}

/** What was not told by serial or date has a row of its own. */
function foundIn(
  rows: readonly DistributionDetail[],
  noBatch: string,
  isDated: boolean,
): Partial<DistributionEntries> {
  const sum = (column: 'DistShelfQty' | 'DistStoreQty') => sumOf(rows, (row) => row[column]);
  const counts = rows
    .filter(({ ItemBatch }) => ItemBatch !== noBatch)
    .map(
      ({ DistShelfQty, DistStoreQty, ItemBatch }): FoundCount => ({
        ItemBatch,
        isDated,
        ShelfQty: DistShelfQty,
        StoreQty: DistStoreQty,
      }),
    );
  const { PictureID = null } = rows[0] ?? {};
  const pictures = PictureID === null ? [] : [PictureID];
  return { ShelfQty: sum('DistShelfQty'), StoreQty: sum('DistStoreQty'), IsExist: 1, counts, pictures };
}

// Dates and serials ---------------------------------------------------------------------------------------------------

/** The text by which documents name a date: "14-03-2026 00:00:00". */
export const dateBatch = (date: Date): string => `${toDMYString(date).replaceAll('/', '-')} 00:00:00`;

/** How the serials of each item are written. A format that cannot be read says nothing. */
export function serialFormats(rows: readonly ItemSerialFormat[]): Map<number, RegExp[]> {
  const formats = new Map<number, RegExp[]>();
  for (const { ItemID, ItemSerialExpressionText } of rows) {
    const format = readFormat(ItemSerialExpressionText);
    if (format) formats.set(ItemID, [...(formats.get(ItemID) ?? []), format]);
  }
  return formats;
}

function readFormat(text: string): RegExp | undefined {
  try {
    return new RegExp(text, 'i');
  } catch {
    return undefined;
  }
}
