/** What the signed-in user may do with a kind of voucher now: rights of its own hold on days off, and a window of the day. */
import type { App } from '../../app.ts';
import { TimeBetween, toTolkaDate } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/types.ts';
import { isWeekEnd } from './daysOff.ts';
import { HOLIDAYS, VOUCHER_PRIVILEGE } from './queries.ts';

/** The place of a kind of voucher on the papers that sum up several. */
export interface VoucherPlace {
  VoucherType: string;
  Sequence: number;
  VouType: number;
}

/** The rights of a holiday go on for four weeks. */
const AFTER_HOLIDAY_MS = 28 * 24 * 60 * 60_000;

export async function havePrivilegeVou(
  app: App,
  tx: Transaction,
  code: string,
  privilege: number,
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

  const isAfterHoliday = holidays.some(({ HolidayDate }) => {
    const passed = now.getTime() - (toTolkaDate(HolidayDate)?.getTime() ?? 0);
    return passed > 0 && passed < AFTER_HOLIDAY_MS;
  });
  const isDayOff = isWeekEnd(app, now) || isAfterHoliday;
  const privileges = isDayOff ? granted.HolidayPrivilege : granted.Privilege;
  return (privileges & privilege) === privilege && TimeBetween(now, granted.StartTime, granted.EndTime);
}
