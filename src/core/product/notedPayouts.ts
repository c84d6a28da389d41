/**
 * Rewards that a salesman pays to technicians, in cash or in gifts. He notes one before the loyalty service hears of it, and from that moment it is
 * out of his box: whatever is lost on the way, he has not got the money any more. Once the technician has confirmed it, it is a document like
 * all others, and no longer noted.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { ownerOfData } from '../../data/sync/upload/deviceRows.ts';
import type { GiveawayStock } from '../../data/tables/giveaways.ts';
import { round } from '../utils/numbers.ts';

/** A technician's request, as the loyalty service tells it. */
export interface RewardRequest {
  RequestID: string;
  RequestNumber: string;
  RequestDateTime: string;
  /** An amount of cash, or how many of a gift. */
  RequestValue: number;
  RequestStatusID: number;
  IsGiveaway: number | boolean;
  GiveawayReferenceItemID: number | null;
  /** The technician. */
  SystemUserID: string;
  SystemUserName: string | null;
  /** Where he works. */
  ReferenceCustomerID: number;
  /** Who has taken it in hand; not every service tells. */
  ResponseBySystemUserID?: string | null;
  ModifiedOn: string;
}

/** The device setting that holds them. Others ask only whether there are any: the company waits until they are confirmed. */
const NOTED = 'pendingFoilRequest';

export interface Payout extends RewardRequest {
  /** The loyalty service has known it as his. What it says of it since holds. */
  isHeard?: boolean;
  /** He has paid it with another phone, or before this one has lost its data: the service has told of it. */
  isFromElsewhere?: boolean;
  /** He has not paid it after all, and the service is to hear of that. */
  isBack?: boolean;
}

/** What he has paid, and nobody has confirmed yet. */
export const notedPayouts = (settings: Settings): readonly Payout[] =>
  JSON.parse(settings.getSetting(NOTED) || '[]') as Payout[];
/** Those of a transaction, or of the core. */
type Settings = { getSetting(key: string): string | undefined };

/** Each is noted once, as it stands now. */
export function notePayout(tx: Transaction, payout: Payout): void {
  keep(tx, [...without(tx, payout), payout]);
}

/** It was never paid, or a document tells of it. */
export function forgetPayout(tx: Transaction, payout: RewardRequest): void {
  keep(tx, without(tx, payout));
}

const without = (tx: Transaction, { RequestID }: RewardRequest) =>
  notedPayouts(tx).filter((noted) => noted.RequestID !== RequestID);

const keep = (tx: Transaction, payouts: readonly Payout[]): void =>
  tx.setSetting(NOTED, JSON.stringify(payouts));

/** Whose payouts are noted: his whose data are in use. */
const PAYER = 'pendingFoilRequestOwner';

/** Another salesman's data have come: what the one before him has paid waits here until he is back. */
export async function turnToOwnPayouts(_: App, tx: Transaction): Promise<void> {
  const owner = String(await ownerOfData(tx));
  const before = tx.getSetting(PAYER) ?? owner;
  tx.setSetting(PAYER, owner);
  if (before === owner) return;
  tx.setSetting(`${NOTED} ${before}`, tx.getSetting(NOTED) ?? null);
  tx.setSetting(NOTED, tx.getSetting(`${NOTED} ${owner}`) ?? null);
}

// What is left to pay with ----------------------------------------------------------------------------------------------

const CASH = sql<{ value: number }>`
  SELECT coalesce((SELECT FoilCashBoxValue FROM bfrdOwnerFoilCashBox WHERE _RequestID IS NULL ORDER BY Id LIMIT 1), 0)
    + (SELECT TOTAL(FoilCashBoxValue) FROM bfrdOwnerFoilCashBox WHERE _RequestID IS NOT NULL) AS value`;
const GIFTS = sql<GiveawayStock>`
  SELECT ItemID, SUM(ItemStockQty) AS ItemStockQty FROM bfrdOwnerFoilItemStockQty GROUP BY ItemID ORDER BY ItemID`;

export interface RewardFunds {
  cash: number;
  /** By the items' ids; without those that he has never had. */
  gifts: Map<number, number>;
}

/** What the company knows of, less all that he has paid since. */
export async function rewardFunds(tx: Transaction): Promise<RewardFunds> {
  const gifts = new Map((await tx.getData(GIFTS)).map(({ ItemID, ItemStockQty }) => [ItemID, ItemStockQty]));
  let cash = (await tx.getRecord(CASH))!.value;
  for (const { GiveawayReferenceItemID: item, IsGiveaway, RequestValue } of notedPayouts(tx)) {
    if (!IsGiveaway) cash -= RequestValue;
    else if (item !== null && gifts.has(item)) gifts.set(item, gifts.get(item)! - RequestValue);
  }
  return { cash: round(cash, 6), gifts };
}

// At the loyalty service ------------------------------------------------------------------------------------------------

const USER = sql<{ Token: string; ReferenceUserID: string | null }>`
  SELECT Token, (SELECT ReferenceUserID FROM bfrdOwner ORDER BY Id LIMIT 1) AS ReferenceUserID
  FROM bfrdUserToken ORDER BY Id LIMIT 1`;

/** Who the salesman is there, and what lets him in. Nothing where he has no part in the programme. */
export async function loyaltyUser(tx: Transaction) {
  const user = await tx.getRecord(USER);
  return user?.Token ? user : undefined;
}
