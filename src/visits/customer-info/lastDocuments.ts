/** The last document of each kind, as the card lists them, from what the company tells in two forms. */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Owner } from '../../data/tables/owner.ts';
import type { CustomerLastVoucher } from '../../data/tables/visits.ts';
import { type CustomerDashboard, DOCUMENTS } from './dashboard.ts';
import texts from './texts.ts';

export interface LastDocument {
  kind: keyof typeof texts;
  number: string;
  date: Date | string | undefined;
  value?: number | undefined;
  /** Who made it. */
  by?: string;
}

/** His name; of the user's own work, that it was he. */
function personOf(
  screen: ScreenController,
  values: CustomerDashboard,
  start: string,
  owner: Owner | undefined,
): string {
  const isOwn = owner !== undefined && values[`${start}Owner`] === owner.OwnerID;
  return isOwn ? screen.text(texts.you) : screen.lan(values, `${start}UserName`);
}

export function lastVisit(screen: ScreenController, values: CustomerDashboard, owner: Owner | undefined) {
  if (!values.LastVisitOwner) return undefined;
  return { date: values.LastVisitDateTime as Date, by: personOf(screen, values, 'LastVisit', owner) };
}

export const lastDocuments = (
  screen: ScreenController,
  values: CustomerDashboard,
  owner: Owner | undefined,
): LastDocument[] =>
  DOCUMENTS.filter((kind) => values[`Last${kind}Number`]).map((kind) => ({
    kind,
    number: String(values[`Last${kind}Number`]),
    date: values[`Last${kind}Date`] as Date,
    value: values[`Last${kind}Value`] as number | undefined,
    by: personOf(screen, values, `Last${kind}`, owner),
  }));

/** What merchandisers leave at a customer, by the types of their vouchers. */
const VOUCHERS: Record<number, keyof typeof texts> = {
  1: 'Order',
  16: 'Distribution',
  43: 'Expiry',
  18: 'Pricing',
  42: 'Rotation',
};

/** Given in the order of their dates: of two of one type the later one counts. */
export function lastVouchers(rows: readonly CustomerLastVoucher[]): LastDocument[] {
  const last = new Map(rows.map((row) => [row.VouType, row]));
  return Object.entries(VOUCHERS).flatMap(([type, kind]) => {
    const row = last.get(Number(type));
    return row
      ? [{ kind, number: row.VouNumber, date: row.VouDate, value: row.VouTotalVal ?? undefined }]
      : [];
  });
}
