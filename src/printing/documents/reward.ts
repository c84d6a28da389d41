/** What a technician has got for his points, in cash or as gifts: he keeps the paper. */
import { toTolkaDate } from '../../base/dates.ts';
import { namesAs, sql } from '../../data/sql.ts';
import type { CashPayout, GiftPayout } from '../../data/tables/giveaways.ts';
import { inWords, typeNames } from '../headers.ts';
import type { PrintRow } from '../printData.ts';
import { type PaperReader, printedDocument } from '../printedDocument.ts';

type Key = [type: number, number: string];
type Payout = Pick<GiftPayout, 'VouDate' | 'RequestID' | 'ReferenceUserID'> &
  Partial<Pick<CashPayout, 'FoilCashBoxValue'>>;

const CASH = sql<Payout, Key>`SELECT * FROM bfruOwnerFoilCashBox WHERE VouType = ? AND VouNumber = ?`;
const GIFTS = sql<Payout, Key>`SELECT * FROM bfruOwnerFoilStockHeader WHERE VouType = ? AND VouNumber = ?`;
const ITEMS = sql<PrintRow, Key>`
  SELECT d.ItemID, i.ItemNumber, ${namesAs('i.ItemName', 'ItemName')}, -d.ItemStockQty AS ItemQty
  FROM bfruOwnerFoilStockDetail d JOIN bfrdItem i ON i.ItemID = d.ItemID WHERE d.VouType = ? AND d.VouNumber = ?`;
const TECHNICIAN = sql<PrintRow, [referenceId: string]>`
  SELECT ${namesAs('CustomerUserName', 'CustomerName')} FROM bfrdCustomerUser WHERE ReferenceUserID = ? LIMIT 1`;

async function header(reader: PaperReader, payout: Payout): Promise<PrintRow> {
  const { app, tx, VoucherNumber, VoucherType } = reader;
  const value = -(payout.FoilCashBoxValue ?? 0);
  return {
    ...(await typeNames(reader, 'FoilRedeemType', VoucherType)),
    ...(await tx.getRecord(TECHNICIAN, payout.ReferenceUserID)),
    FoilRedeemTypeID: VoucherType,
    FoilRedeemNumber: VoucherNumber,
    FoilRedeemDate: toTolkaDate(payout.VouDate),
    RequestID: payout.RequestID,
    // Gifts have no price.
    ...(value && { FoilRedeemValue: value, ...inWords(app, 'FoilRedeemValue', value) }),
  };
}

const reward = {
  layout: 57,
  log: { saved: 'technicianRedemption', type: 'FoilRedeemTypeID', date: 'FoilRedeemDate' },
} as const;

export default [
  printedDocument({
    ...reward,
    codes: ['FREDEEM'],
    needs: ['FoilRedeem'],
    async read(reader) {
      const payout = await reader.tx.getRecord(CASH, reader.VoucherType, reader.VoucherNumber);
      return { FoilRedeem: payout ? [await header(reader, payout)] : [], FoilRedeemItem: [] };
    },
    log: { ...reward.log, value: 'FoilRedeemValue', number: 'RequestID' },
  }),
  printedDocument({
    ...reward,
    codes: ['FUNLOAD'],
    needs: ['FoilRedeem', 'FoilRedeemItem'],
    async read(reader) {
      const { tx, VoucherNumber, VoucherType } = reader;
      const payout = await tx.getRecord(GIFTS, VoucherType, VoucherNumber);
      return {
        FoilRedeem: payout ? [await header(reader, payout)] : [],
        FoilRedeemItem: await tx.getData(ITEMS, VoucherType, VoucherNumber),
      };
    },
    log: { ...reward.log, number: 'FoilRedeemNumber' },
  }),
];
