/*
 * Runs every check in `takenLimits` against one fixed set of payments and one fixed standing, and
 * compares the approvals they ask for and the figures they pass on. Each case starts an app of its
 * own from a few settings and overlays the standing with what differs. Amounts sit right at a
 * limit or just beyond it, so changing a shared number can shift several cases at once.
 */
import { expect, test } from 'vitest';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { startRules } from '../../core/product/testRules.ts';
import type { Owner } from '../../data/tables/owner.ts';
import { type TakenMoney, takenLimits } from './limits.ts';
import type { HandedPayment } from './transfer.ts';

/**
 * Only the two fields that the limits read are filled in; the cast hides the rest.
 */
const pay = (PaymentType: number, TransferredPaymentValue: number) =>
  ({ PaymentType, TransferredPaymentValue }) as HandedPayment;

/** He holds 100 in cash, and takes 200 in cash and cheques, and 500 by card. */
const payments = [pay(1, 150), pay(2, 50), pay(3, 500)];
/**
 * Credit is one hundredth below zero, the smallest step at which it counts as used up.
 */
const standing = {
  cashInHand: 100,
  vanValue: 1000,
  outstanding: 100,
  credit: -0.01,
  owner: { OwnerCreditLimitValue: 1000, OwnerComprehensiveCreditLimitValue: 800 } as Owner,
};
const names = {
  VouTypeNameLan1: 'Transfer',
  VouTypeNameLan2: null,
  VouTypeNameLan3: null,
  VouTypeNameLan4: null,
};

const CREDIT = 'AllowExceedSalesmanCreditLimit';
const COMPREHENSIVE = 'AllowExceedSalesmanComprehensiveCreditLimit';
const CASH = 'AllowExceedSalesmanFieldCashLimit';

// Each row has a name, settings, changes to the standing and the expected approval. Cash and
// cheques come to 100 + 200 = 300; the 500 by card stays out. Against the comprehensive limit of
// 800, setting 1 compares 1000, setting 2 compares 1000 - 300 = 700, and setting 3 compares 100 +
// 300 + 401 = 801. Reaching a limit exactly is still allowed.
test.each<[string, Record<string, number>, Partial<TakenMoney['standing']>, string | undefined]>([
  ['a company that limits nothing', {}, {}, undefined],
  ['credit that is only looked at', { [CREDIT]: 1 }, {}, undefined],
  ['credit that is used up', { [CREDIT]: 5 }, {}, 'EXDSALESMANCRD'],
  ['credit that is not', { [CREDIT]: 5 }, { credit: 0 }, undefined],
  ['his goods', { [COMPREHENSIVE]: 1 }, {}, 'EXDSALESMANCCRD'],
  ['his goods less the cash', { [COMPREHENSIVE]: 2 }, {}, undefined],
  ['goods, cash and debts', { [COMPREHENSIVE]: 3 }, { vanValue: 401 }, 'EXDSALESMANCCRD'],
  ['goods, cash and debts up to the limit', { [COMPREHENSIVE]: 3 }, { vanValue: 400 }, undefined],
  ['cash and cheques', { [CASH]: 0, SalesmanMaxFieldCashVal: 299 }, {}, 'NEGLECTSETTELE'],
  ['cash and cheques up to the limit', { [CASH]: 0, SalesmanMaxFieldCashVal: 300 }, {}, undefined],
])('%s', async (_, settings, differs, operation) => {
  const app = await startRules({
    bfrdSetting: Object.entries({ MoneyRound: 2, ...settings }).map(([SettingCode, Value]) => ({
      SettingCode,
      Value: String(Value),
      ValueType: 'int',
    })),
  });
  const draft = { app, payments, standing: { ...standing, ...differs }, vou: names as NumberedVoucher };
  // A check without objection returns undefined, which adds nothing to the list.
  const objections = takenLimits.flatMap((check) => check(draft) ?? []);
  // The whole list is compared, so an unexpected second objection fails the case too.
  expect(objections.map(({ approval }) => approval)).toEqual(operation ? [operation] : []);
});

test('a supervisor reads how far it goes beyond his credit', async () => {
  const app = await startRules({
    bfrdSetting: [CREDIT, COMPREHENSIVE].map((SettingCode) => ({
      SettingCode,
      Value: '2',
      ValueType: 'int',
    })),
  });
  // Goods of 2000 are needed here: less 300 in cash and cheques they leave 1700, above 800,
  // whereas 1000 would leave 700 and raise no objection.
  const draft = { app, payments, standing: { ...standing, vanValue: 2000 }, vou: names as NumberedVoucher };
  const details = takenLimits.flatMap((check) => check(draft)?.details ?? []);
  // The full 700 is added, card included: 1000.01 becomes 1700.01, which is 700.01 beyond 1000.
  const beyond = (outstanding: number, limit: number) => ({
    ExtraValue: Math.abs(limit - outstanding - 700),
    NewBalance: outstanding + 700,
    NewExtraBalance: '',
  });
  // These are compared as JSON text, so the order of the keys matters, and it differs between the
  // two. The percentage is a ratio: 2600 / 800 = 3.25.
  expect(details.map(({ ACCustomField9 }) => ACCustomField9)).toEqual([
    JSON.stringify({
      ...names,
      VoucherValue: 700,
      ...beyond(1000.01, 1000),
      OutstandingValue: 1000.01,
      NewExtraPercentage: 1.70001,
    }),
    JSON.stringify({
      ...names,
      OutstandingValue: 1900,
      VoucherValue: 700,
      ...beyond(1900, 800),
      NewExtraPercentage: 3.25,
    }),
  ]);
  expect(details.map(({ ACCustomField4 }) => ACCustomField4)).toEqual([1000, 800]);
});
