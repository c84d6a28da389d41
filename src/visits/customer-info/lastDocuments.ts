/**
 * What was last done at a customer, as his card lists it. The company tells it in two forms: as values of his dashboard, such
 * as `LastInvoiceNumber`, and to merchandisers as a list of vouchers.
 */
import { type CustomerDashboard, LAST_DOCUMENTS, LAST_VISIT } from '../../core/product/customerDashboard.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Owner } from '../../data/tables/owner.ts';
import type { CustomerLastVoucher } from '../../data/tables/visits.ts';
import texts from './texts.ts';

export interface LastDocument {
  kind: keyof typeof texts;
  number: string;
  date: Date | string | undefined;
  value?: number | undefined;
  /** Who made it. */
  by?: string;
}

// The dashboard of a customer -----------------------------------------------------------------------------------------

export function lastVisit(screen: ScreenController, values: CustomerDashboard, owner: Owner | undefined) {
  if (!values[LAST_VISIT.owner]) return undefined;
  return { date: values[LAST_VISIT.date] as Date, by: personOf(screen, values, LAST_VISIT, owner) };
}

export const lastDocuments = (
  screen: ScreenController,
  values: CustomerDashboard,
  owner: Owner | undefined,
): LastDocument[] =>
  LAST_DOCUMENTS.filter(({ number }) => values[number]).map((keys) => ({
    kind: keys.kind,
    number: String(values[keys.number]),
    date: values[keys.date] as Date,
    value: values[keys.value] as number | undefined,
    by: personOf(screen, values, keys, owner),
  }));

/** The name of him who did it; of the user's own work, that it was he. */
function personOf(
  screen: ScreenController,
  values: CustomerDashboard,
  keys: { owner: string; userName: string },
  owner: Owner | undefined,
): string {
  const isOwn = owner !== undefined && values[keys.owner] === owner.OwnerID;
  return isOwn ? screen.text(texts.you) : screen.lan(values, keys.userName);
}

// The vouchers of merchandisers ---------------------------------------------------------------------------------------

/** What merchandisers leave at a customer, by the types of their vouchers. */
const VOUCHERS: Record<number, keyof typeof texts> = {
  1: 'Order',
  16: 'Distribution',
  43: 'Expiry',
  18: 'Pricing',
  42: 'Rotation',
};

/** The last voucher of each type. They are given in the order of their dates, so of two of one type the later one counts. */
export function lastVouchers(rows: readonly CustomerLastVoucher[]): LastDocument[] {
  const last = new Map(rows.map((row) => [row.VouType, row]));
  return Object.entries(VOUCHERS).flatMap(([type, kind]) => {
    const row = last.get(Number(type));
    return row
      ? [{ kind, number: row.VouNumber, date: row.VouDate, value: row.VouTotalVal ?? undefined }]
      : [];
  });
}
