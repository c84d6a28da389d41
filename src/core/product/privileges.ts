/** What the signed-in user may do with a kind of voucher now: rights of its own hold on days off, and a window of the day. */
import type { App } from '../../app.ts';
import { TimeBetween, toTolkaDate } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { isWeekEnd } from './daysOff.ts';
import { HOLIDAYS, VOUCHER_PRIVILEGE } from './queries.ts';

/** The place of a kind of voucher on the papers that sum up several. */
export interface VoucherPlace {
  VoucherType: string;
  Sequence: number;
  VouType: number;
}

/** What a document asks of its user: that he may make one of these kinds, or change what was saved of them. */
export type Right = { readonly makes: readonly string[] } | { readonly changes: readonly string[] };

const HOUR_MS = 60 * 60_000;
/** The rights of a holiday go on for four weeks. */
const AFTER_HOLIDAY_MS = 28 * 24 * HOUR_MS;
/** So long somebody may be at work on what he has begun. */
const AT_WORK_MS = 6 * HOUR_MS;

/** With `isBegun`, work that was begun in time may be finished: after hours, and on a day off that has begun meanwhile. */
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

/** One of several kinds is enough. */
export async function hasRight(app: App, tx: Transaction, right: Right, isBegun = false): Promise<boolean> {
  const { VouPrivilegEdit, VouPrivilegNew } = app.tolka;
  const [codes, privilege] =
    'makes' in right ? [right.makes, VouPrivilegNew] : [right.changes, VouPrivilegEdit];
  for (const code of codes) if (await havePrivilegeVou(app, tx, code, privilege, isBegun)) return true;
  return false;
}
