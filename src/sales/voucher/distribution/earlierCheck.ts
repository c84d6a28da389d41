/** The saved check of a shop that the screen goes on with, in place of a new one: it is corrected under its number. */
import { toDateTolkaString } from '../../../base/dates.ts';
import { readLastNumber, readStoredDistribution } from '../../model/sources/foundBefore.ts';
import type { KeptVoucher } from '../../model/Voucher.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

type Earlier = { ok: true; kept?: KeptVoucher } | { ok: false; message: string };

export async function earlierCheck(screen: VoucherScreen, customerId: number): Promise<Earlier> {
  const { app, config, kind } = screen;
  const named = config.DistributionNumber ?? config.SalesOutNumber;
  const number = named ?? (await todaysNumber(screen, customerId));
  if (number === undefined) return { ok: true };
  if (!named && !(await mayChange(screen))) return { ok: false, message: 'NoPrivilegeToAccess' };
  const kept = await readStoredDistribution(app, kind, number);
  return kept ? { ok: true, kept } : { ok: false, message: 'VoucherNotEditable' };
}

const ONCE_A_DAY = 1;

/** Where the company wants one a day, today's is opened again until the company has it. */
async function todaysNumber({ core, data, kind, tolka }: VoucherScreen, customerId: number) {
  if (!kind.isDistribution || tolka.getSetting('DistributionDailyFrequency', 0) !== ONCE_A_DAY)
    return undefined;
  const today = toDateTolkaString(core.getDate());
  return data.transaction((tx) => readLastNumber(tx, customerId, kind, today));
}

const mayChange = ({ data, isBegun, tolka }: VoucherScreen): Promise<boolean> =>
  data.transaction((tx) => tolka.hasRight(tx, { changes: ['DISTRIBUTION'] }, isBegun));
