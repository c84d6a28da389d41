/** What the company tells of a day of her salesmen: the figures of each, and whom he has visited. */
import { grouped } from '../../base/arrays.ts';
import { diffMinutes } from '../../base/dates.ts';
import type { TeamQuestion } from '../../core/product/askTeam.ts';
import {
  readSalesmen,
  type SalesmanDay,
  type ShownFigures,
  salesmenStatus,
} from '../../core/product/teamFigures.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { dateTime, decimal, inLanguages, int, type Row, type Table, text } from '../../data/tables/table.ts';

const visit = {
  ownerID: int,
  customerID: int,
  ...inLanguages('customerDesc'),
  customerVisitDate: dateTime.null,
  customerExitDate: dateTime.null,
  InvoiceTotalVal: decimal,
  BadReturnTotalVal: decimal,
  ReturnPercent: decimal,
  ReturnColore: text.null,
  NumberOfFractionDigits: int,
};

export interface Visit extends Row<Table<typeof visit>> {
  /** Its place in the day: he may have come back to a customer. */
  place: number;
  /** The customer's record and his last documents, as they came. */
  customer: object;
}

export interface VisitingSalesman extends SalesmanDay {
  visits: Visit[];
}

export interface TeamVisits {
  salesmen: VisitingSalesman[];
  shows: ShownFigures;
}

/** Of one day. */
export const teamVisits: TeamQuestion<TeamVisits> = {
  ...salesmenStatus,
  fields: ({ to }) => ({ DashboardType: 2, StatusDate: to }),
  team: 'data',
  read(answer, team) {
    const { all, shows } = readSalesmen(answer, team);
    const visits = grouped(readVisits(answer.data1), ({ ownerID }) => ownerID);
    const salesmen = all.map((day) => ({ ...day, visits: visits.get(day.OwnerID) ?? [] }));
    return salesmen.length > 0 && shows ? { salesmen, shows } : undefined;
  },
};

function readVisits(rows: unknown): Visit[] {
  const told = Array.isArray(rows) ? (rows as ({ customerDashboardData?: object } | null)[]) : [];
  return told.flatMap((row, place) =>
    asRows({ columns: visit }, [row], ['ownerID', 'customerID']).map((read) => ({
      ...read,
      place,
      customer: row?.customerDashboardData ?? {},
    })),
  );
}

/** How many minutes he stayed. Nothing while he is there, or where his clock went back. */
export function minutesOf({
  customerExitDate,
  customerVisitDate,
}: Pick<Visit, 'customerExitDate' | 'customerVisitDate'>): number | undefined {
  const minutes = diffMinutes(customerExitDate, customerVisitDate);
  return minutes >= 0 ? minutes : undefined;
}
