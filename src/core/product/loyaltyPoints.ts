/** What a customer has collected in the loyalty programmes that he is a member of, and those that he can still join. */
import { sumOf } from '../../base/arrays.ts';
import { addDays, addMonths, diffDays, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type {
  LoyaltyProgram,
  LoyaltyProgramCustomer,
  LoyaltyProgramTier,
  PointTransaction,
} from '../../data/tables/loyaltyProgrammes.ts';
import { round } from '../utils/numbers.ts';
import type { UtilsController } from '../utils/UtilsController.ts';

/** Most programmes know whole points only. */
export const pointText = (utils: UtilsController, points: number, decimals = 2): string =>
  utils.numberText(points, Number.isInteger(points) ? 0 : decimals);

type Names = `LoyaltyProgramDescLan${1 | 2 | 3 | 4}`;
type TierPeriod = Pick<
  LoyaltyProgram,
  'LoyaltyProgramTierPeriodTypeID' | 'LoyaltyProgramTierPeriodTypeValue' | 'LoyaltyProgramTierPeriodStartDate'
>;

/** A programme with the tier in which a new member begins. */
export type OpenProgramme = Pick<LoyaltyProgram, 'LoyaltyProgramID' | Names> &
  Pick<LoyaltyProgramTier, 'LoyaltyProgramTierID'>;

export interface CustomerProgramme
  extends Pick<LoyaltyProgram, 'LoyaltyProgramID' | Names>,
    TierPeriod,
    Pick<LoyaltyProgramTier, 'LoyaltyProgramTierID' | 'LoyaltyProgramTierColor'> {
  /** What he has, and what it is worth. */
  PointQty: number;
  PointValue: number;
  /** The next day on which points expire, and how many do. */
  PointExpiryDate: string | null;
  ExpiredPointQty: number;
  /** Since the tier period began. */
  AccumulatedPointQty: number;
  /** When he last collected some, and spent some. */
  LastPointCollection: string | null;
  LastPointRedemption: string | null;
}

const IS_RUNNING = `p.LoyaltyProgramIsActive = 1 AND p.LoyaltyProgramFromDate <= ?2
  AND (COALESCE(p.LoyaltyProgramToDate, '') = '' OR p.LoyaltyProgramToDate > ?2)`;

/**
 * The programmes that a customer can join, with their lowest tier: of a group SQLite takes the other columns from the row with the
 * least value.
 */
const OPEN_PROGRAMMES = sql<OpenProgramme, [customerId: number, now: string]>`
  SELECT p.LoyaltyProgramID, p.LoyaltyProgramDescLan1, p.LoyaltyProgramDescLan2, p.LoyaltyProgramDescLan3,
    p.LoyaltyProgramDescLan4, t.LoyaltyProgramTierID, MIN(t.LoyaltyProgramTierPointFrom)
  FROM bfrdLoyaltyProgram p
  JOIN bfrdLoyaltyProgramTier t ON t.LoyaltyProgramID = p.LoyaltyProgramID AND t.LoyaltyProgramTierIsActive = 1
  WHERE ${IS_RUNNING} AND NOT EXISTS (SELECT 1 FROM bfrdLoyaltyProgramCustomer c
    WHERE c.CustomerID = ?1 AND c.LoyaltyProgramID = p.LoyaltyProgramID AND c.LoyaltyProgramCustomerIsActive = 1)
  GROUP BY p.LoyaltyProgramID ORDER BY p.Id`;

export const getOpenProgrammes = (tx: Transaction, customerId: number, now: Date): Promise<OpenProgramme[]> =>
  tx.getData(OPEN_PROGRAMMES, customerId, toTolkaString(now));

type Member = Omit<CustomerProgramme, 'ExpiredPointQty' | 'AccumulatedPointQty' | keyof Points>;
type Points = ReturnType<typeof pointsOf>;

const HIS_PROGRAMMES = sql<Member, [customerId: number, now: string]>`
  SELECT p.LoyaltyProgramID, p.LoyaltyProgramDescLan1, p.LoyaltyProgramDescLan2, p.LoyaltyProgramDescLan3,
    p.LoyaltyProgramDescLan4, p.LoyaltyProgramTierPeriodTypeID, p.LoyaltyProgramTierPeriodTypeValue,
    p.LoyaltyProgramTierPeriodStartDate, c.LoyaltyProgramTierID, t.LoyaltyProgramTierColor
  FROM bfrdLoyaltyProgramCustomer c
  JOIN bfrdLoyaltyProgram p ON p.LoyaltyProgramID = c.LoyaltyProgramID
  LEFT JOIN bfrdLoyaltyProgramTier t ON t.LoyaltyProgramTierID = c.LoyaltyProgramTierID
  WHERE c.CustomerID = ?1 AND c.LoyaltyProgramCustomerIsActive = 1 AND ${IS_RUNNING} ORDER BY p.Id`;

const HIS_POINTS = sql<PointTransaction, [customerId: number]>`
  SELECT * FROM bfrdLoyaltyProgramCustomerPointBalance WHERE CustomerID = ?`;

/** The programmes that a customer is a member of, with his points. */
export async function getCustomerProgrammes(
  tx: Transaction,
  customerId: number,
  now: Date,
): Promise<CustomerProgramme[]> {
  const members = await tx.getData(HIS_PROGRAMMES, customerId, toTolkaString(now));
  if (members.length === 0) return [];
  const points = await tx.getData(HIS_POINTS, customerId);
  return members.map((member) => {
    const own = points.filter(({ LoyaltyProgramID }) => LoyaltyProgramID === member.LoyaltyProgramID);
    const start = presentPeriod(member, now)?.start;
    return { ...member, ...pointsOf(own, start ? toTolkaString(start) : '') };
  });
}

function pointsOf(rows: readonly PointTransaction[], since: string) {
  const sum = (of: readonly PointTransaction[], column: 'PointQty' | 'PointValue') =>
    round(
      sumOf(of, (row) => row[column]),
      6,
    );
  const latest = (of: readonly PointTransaction[]) =>
    of
      .map(({ PointTransactionDate }) => PointTransactionDate)
      .sort()
      .at(-1) ?? null;
  // Points without an end come first: then nothing is about to expire.
  const PointExpiryDate = rows.map((row) => row.PointExpiryDate || '').sort()[0] || null;
  const day = PointExpiryDate?.slice(0, 8) ?? '';
  const collected = rows.filter(({ PointQty }) => PointQty > 0);
  return {
    PointQty: sum(rows, 'PointQty'),
    PointValue: sum(rows, 'PointValue'),
    PointExpiryDate,
    ExpiredPointQty: sum(
      rows.filter((row) => day && row.PointExpiryDate!.slice(0, 8) <= day),
      'PointQty',
    ),
    AccumulatedPointQty: sum(
      collected.filter((row) => !row.RefPointTransactionID && row.PointTransactionDate >= since),
      'PointQty',
    ),
    LastPointCollection: latest(collected),
    LastPointRedemption: latest(rows.filter(({ PointQty }) => PointQty < 0)),
  };
}

// The period for which a tier is held ------------------------------------------------------------------------------------

/** The date so many units later, by their type: 1 months, 2 days, 3 years. */
const LATER: Readonly<Record<number, (date: Date, units: number) => Date>> = {
  1: addMonths,
  2: addDays,
  3: (date, years) => addMonths(date, 12 * years),
};

/** How many whole units lie between two moments. */
function wholeUnits(type: number, from: Date, to: Date): number {
  const months = 12 * (to.getFullYear() - from.getFullYear()) + to.getMonth() - from.getMonth();
  const most = { 1: months, 2: diffDays(to, from), 3: Math.floor(months / 12) }[type] ?? 0;
  return LATER[type]!(from, most) > to ? most - 1 : most;
}

/** The present period. The first one begins with the programme, each further one at the end of the last. */
function presentPeriod(period: TierPeriod, now: Date): { start: Date; end?: Date } | undefined {
  const first = toTolkaDate(period.LoyaltyProgramTierPeriodStartDate);
  const { LoyaltyProgramTierPeriodTypeID: type, LoyaltyProgramTierPeriodTypeValue: length } = period;
  const later = LATER[type ?? 0];
  if (!first) return undefined;
  if (!type || !later || !length) return { start: first };
  const periods = first > now ? 0 : Math.floor(wholeUnits(type, first, now) / length);
  return { start: later(first, periods * length), end: later(first, (periods + 1) * length) };
}

/** When the first period ends; nothing when that lies behind. */
export function tierPeriodEnd(period: TierPeriod, now: Date): string | null {
  const start = toTolkaDate(period.LoyaltyProgramTierPeriodStartDate);
  const later = LATER[period.LoyaltyProgramTierPeriodTypeID ?? 0];
  if (!start || !later) return null;
  const end = later(start, period.LoyaltyProgramTierPeriodTypeValue ?? 0);
  return diffDays(end, now) < 0 ? null : toTolkaString(end);
}

// When points expire -------------------------------------------------------------------------------------------------------

type Expiry = TierPeriod &
  Pick<
    LoyaltyProgram,
    | 'LoyaltyProgramToDate'
    | 'LoyaltyProgramExpiryTypeID'
    | 'LoyaltyProgramExpiryTypeValue'
    | 'LoyaltyProgramExpiryCalculationTypeID'
  >;

/** As long as nobody will have to think of it. */
const FOR_GOOD = 12 * 300;

/** Here 1 are days and 2 months, the other way round than for the periods of a tier. */
const EXPIRES_AFTER: Readonly<Record<number, (date: Date, units: number) => Date>> = {
  1: addDays,
  2: addMonths,
  3: (date, years) => addMonths(date, 12 * years),
};

/** By `LoyaltyProgramExpiryCalculationTypeID`. */
const expiries: Readonly<Record<number, (programme: Expiry, now: Date) => Date | undefined>> = {
  1: (_, now) => addMonths(now, FOR_GOOD),
  2: (programme, now) => afterUnits(programme, now),
  3: (programme) => afterUnits(programme, toTolkaDate(programme.LoyaltyProgramToDate)),
  // Not that of the first one, which may be over: nobody gets points that have expired.
  4: (programme, now) => presentPeriod(programme, now)?.end,
};

const afterUnits = (programme: Expiry, from: Date | undefined): Date | undefined =>
  from &&
  EXPIRES_AFTER[programme.LoyaltyProgramExpiryTypeID ?? 0]?.(
    from,
    programme.LoyaltyProgramExpiryTypeValue ?? 0,
  );

/** When points expire that he gets now; nothing where the programme does not say. */
export function pointExpiry(programme: Expiry, now: Date): string | null {
  const date = expiries[programme.LoyaltyProgramExpiryCalculationTypeID ?? 0]?.(programme, now);
  return date ? toTolkaString(date) : null;
}

// Membership -----------------------------------------------------------------------------------------------------------------

/**
 * After a download: who has reached a tier here that the company has not heard of is in it all the same, or he would get the points for it
 * once more.
 */
export const keepReachedTiers = (_: unknown, tx: Transaction): Promise<number> =>
  tx.executeSql(`UPDATE bfrdLoyaltyProgramCustomer AS c SET
      LoyaltyProgramTierID = u.LoyaltyProgramTierID, LoyaltyProgramTierUpdateDate = u.LoyaltyProgramTierUpdateDate
    FROM bfruLoyaltyProgramCustomer u
    WHERE u.CustomerID = c.CustomerID AND u.LoyaltyProgramID = c.LoyaltyProgramID AND u._IsUploaded IS NOT 1
      AND u.LoyaltyProgramTierID > c.LoyaltyProgramTierID`);

/** The row with which he joins a programme. */
export const newMember = (
  CustomerID: number,
  {
    LoyaltyProgramID,
    LoyaltyProgramTierID,
  }: Pick<OpenProgramme, 'LoyaltyProgramID' | 'LoyaltyProgramTierID'>,
  date: string,
): LoyaltyProgramCustomer => ({
  CustomerID,
  LoyaltyProgramID,
  LoyaltyProgramTierID,
  LoyaltyProgramCustomerEnrollmentDate: date,
  LoyaltyProgramCustomerIsActive: 1,
  LoyaltyProgramTierUpdateDate: null,
});
