import { expect, test } from 'vitest';
import { dueWork } from '../../../sandbox/demo/visits.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

const FRIDGES = 'Integer_101';

async function atShop(place: number = dueWork.survey): Promise<TestApp> {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer(place);
  return t;
}

const valueIn = (t: TestApp, key: string) =>
  (t.keyed.find((one) => one.getAttribute('key') === key) as HTMLInputElement).value;

test('an answer leads to other questions, and the customer can be left when all are answered', async () => {
  const t = await atShop();
  await t.open('merch-marketsurvey');
  const progress = () => /\d+ ?%/.exec(t.shown())?.[0];
  await t.type(FRIDGES, '3');
  expect(progress()).toBe('33 %');
  await t.tap('next');
  await t.tap('Radio_103_1031', 'Ours');
  expect(progress()).toBe('66 %');
  await t.tap('Radio_104_1041', 'Yes');
  expect(progress()).toBe('100 %');

  await t.tap('question_101');
  await t.type(FRIDGES, '0');
  expect(t.message()).toBe('changeChoice');
  await t.tap('no');
  expect([valueIn(t, FRIDGES), progress()]).toEqual(['3', '100 %']);
  await t.type(FRIDGES, '0');
  await t.tap('yes');
  expect(progress()).toBe('33 %');
  await t.tap('next');
  await t.type('Text_102', 'No room');
  expect(progress()).toBe('100 %');
  await t.tap('Confirm');
  expect(t.message()).toBe('ConfirmMarketSurvey');
  await t.tap('yes');
  expect(
    await t.rows('SELECT MSIssueID, MSChoiceVal, MSIssueReportSequence AS place FROM bfruMSReportDetail'),
  ).toEqual([
    { MSIssueID: 101, MSChoiceVal: '0', place: 0 },
    { MSIssueID: 102, MSChoiceVal: 'No room', place: 1 },
  ]);
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'after it' }));
  await t.run(() => t.app.customer.exitCustomer());
  expect([t.message(), t.app.menu.menuLevel]).toEqual([undefined, 2]);
});
