/** What the signed-in user may do now: his rights to each kind of voucher, and invoices that keep him from going on. */
import type { App } from '../../app.ts';
import { TimeBetween, toDateTolkaString, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { VoucherCode } from '../../data/tables/vouchers.ts';
import { isWeekEnd } from './daysOff.ts';
import { HOLIDAYS, INVOICE_DUE_AT_ONCE, VOUCHER_PRIVILEGE } from './queries.ts';

/** The place of a kind of voucher on the papers that sum up several. */
export interface VoucherPlace {
  VoucherType: string;
  Sequence: number;
  VouType: number;
}

/** What a document asks of its user: that he may make one of these kinds, or change what was saved of them. */
export type Right = { readonly makes: readonly VoucherCode[] } | { readonly changes: readonly VoucherCode[] };

const HOUR_MS = 60 * 60_000;
/** The rights of a holiday go on for four weeks. */
const AFTER_HOLIDAY_MS = 28 * 24 * HOUR_MS;
/** How long somebody may be at work on what he has begun. */
const AT_WORK_MS = 6 * HOUR_MS;

/**
 * Whether he has a privilege on a kind of voucher now: others hold on days off, and there may be a window of the day. With
 * `isBegun`, work that was begun in time may be finished: after hours, and on a day off that has begun meanwhile.
 */
export async function havePrivilegeVou(
  app: App,
  tx: Transaction,
  code: string,
  privilege: number,
  isBegun = false,
): Promise<boolean> {
  const { core, tolka } = app;
  const now = core.getDate();
  const holidays = await tx.getData(HOLIDAYS);
  const granted = await tx.getRecord(VOUCHER_PRIVILEGE, core.getIntSetting('HHUserID', 0), code);
  if (!granted) return true;

  const { VouType, Sequence } = granted;
  const others = tolka.VoucherSequence.filter(({ VoucherType }) => VoucherType !== code);
  tolka.VoucherSequence = [...others, { VoucherType: code, Sequence: Sequence ?? 0, VouType }].sort(
    (one, other) => one.Sequence - other.Sequence,
  );

  const isAfterHoliday = (moment: Date): boolean =>
    holidays.some(({ HolidayDate }) => {
      const passed = moment.getTime() - (toTolkaDate(HolidayDate)?.getTime() ?? 0);
      return passed > 0 && passed < AFTER_HOLIDAY_MS;
    });
  const isGrantedAt = (moment: Date): boolean => {
    const isDayOff = isWeekEnd(app, moment) || isAfterHoliday(moment);
    const privileges = isDayOff ? granted.HolidayPrivilege : granted.Privilege;
    return (privileges & privilege) === privilege;
  };
  return isBegun
    ? isGrantedAt(now) || isGrantedAt(new Date(now.getTime() - AT_WORK_MS))
    : isGrantedAt(now) && TimeBetween(now, granted.StartTime, granted.EndTime);
}

/** Whether he has the right that a document needs. One of several kinds is enough. */
export async function hasRight(app: App, tx: Transaction, right: Right, isBegun = false): Promise<boolean> {
  const { VouPrivilegEdit, VouPrivilegNew } = app.tolka;
  const [codes, privilege] =
    'makes' in right ? [right.makes, VouPrivilegNew] : [right.changes, VouPrivilegEdit];
  for (const code of codes) if (await havePrivilegeVou(app, tx, code, privilege, isBegun)) return true;
  return false;
}

/** Why an invoice that was to be paid at once keeps the salesman from going on, if one does. */
export const DUE = { none: 0, overdue: 1, today: 2 } as const;
export type Due = (typeof DUE)[keyof typeof DUE];

export async function dueAtOnce({ core, tolka }: App, tx: Transaction): Promise<Due> {
  if (tolka.getSetting('MustDueTodayInvoices', 0) === 0) return DUE.none;
  const now = core.getDate();
  const invoice = await tx.getRecord(INVOICE_DUE_AT_ONCE, toTolkaString(now));
  if (!invoice) return DUE.none;
  return invoice.InvoiceDueDate.slice(0, 8) < toDateTolkaString(now) ? DUE.overdue : DUE.today;
}
