import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { settings, startRules } from './testRules.ts';

/** A Thursday. */
const now = new Date(2026, 2, 5, 10, 30);
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now }));
afterEach(() => void vi.useRealTimers());

const VIEW = 2;
const CANCEL = 8;
const PRINT = 16;
const workHours = { StartTime: '19000101080000000', EndTime: '19000101170000000' };
const kind = (VouTypeID: number, VouTypeCode: string) => ({ VouTypeID, VouTypeCode, CurrentSerial: 1 });

test.each([
  ['within the window', {}, {}, [], [true, false, true]],
  ['outside of it', { EndTime: '19000101100000000' }, {}, [], [false, false, false]],
  [
    'on a weekday off, although it is worked',
    {},
    { WeekEnd2: 'Thursday', CanWorkInWeekEnds: 1 },
    [],
    [false, true, false],
  ],
  ['four weeks after a holiday', {}, {}, ['20260205120000000'], [false, true, false]],
  ['later', {}, {}, ['20260205100000000'], [true, false, true]],
  ['before a holiday', {}, {}, ['20260306000000000'], [true, false, true]],
  ['of another user', { HHUserID: 6 }, {}, [], [true, true, true]],
])('privileges %s', async (_, changes, rules, holidays, allowed) => {
  const app = await startRules({
    bfrdSetting: settings(rules),
    bfrdHoliday: holidays.map((HolidayDate) => ({ HolidayDate })),
    bfrdOwnerVou: [kind(4, 'CASHINV')],
    bfrdHHUserPrivilegeVou: [
      {
        HHUserID: 5,
        VouType: 4,
        Privilege: VIEW + PRINT,
        HolidayPrivilege: CANCEL,
        ...workHours,
        ...changes,
      },
    ],
  });
  app.core.setSetting('HHUserID', 5);
  const answers = [VIEW, CANCEL, PRINT].map((privilege) => app.tolka.getVouPri('CASHINV', privilege));
  expect(await Promise.all(answers)).toEqual(allowed);
});

test('papers list the kinds of vouchers in the order of their privileges, each once', async () => {
  const privilege = { HHUserID: 0, Privilege: 1, HolidayPrivilege: 1, ...workHours };
  const { tolka } = await startRules({
    bfrdOwnerVou: [kind(4, 'CASHINV'), kind(5, 'RETURN'), kind(6, 'RECEIPT'), kind(7, 'ORDER')],
    bfrdHHUserPrivilegeVou: [
      { VouType: 4, Sequence: 2, ...privilege },
      { VouType: 5, Sequence: 1, ...privilege },
      { VouType: 6, Sequence: null, ...privilege },
    ],
  });
  for (const code of ['CASHINV', 'RETURN', 'RECEIPT', 'ORDER', 'CASHINV']) await tolka.getVouPri(code, 1);
  expect(tolka.VoucherSequence).toEqual([
    { VoucherType: 'RECEIPT', Sequence: 0, VouType: 6 },
    { VoucherType: 'RETURN', Sequence: 1, VouType: 5 },
    { VoucherType: 'CASHINV', Sequence: 2, VouType: 4 },
  ]);
});
