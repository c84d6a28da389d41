/*
 * Runs a practice company in the same process, under a clock that the tests can set, and reads its
 * sales figures as a supervisor's device would. Each test starts its own company and works through
 * the helpers that startCompany returns. Rows go straight into the company's records, while
 * questions pass through company.fetch as JSON.
 */
import { expect, test } from 'vitest';
import { toTolkaString } from '../src/base/dates.ts';
import { createCompany } from './company.ts';
import { owners } from './demo/owners.ts';

/**
 * Months count from 0, so this is 2 March 2026, in local time.
 */
const NOON = new Date(2026, 2, 2, 12, 0);

async function startCompany() {
  let now = NOON;
  // The company asks this function for the time, so a later setTime takes effect without a new
  // company.
  const company = createCompany({ now: () => now });
  /** A row of each table, as a device sends it. */
  const tell = async (ownerId: number, sent: Record<string, object>) => {
    // Names and values come in the same order, so { ItemID: 1031, ItemStatusID: 0 } becomes f:
    // ['ItemID', 'ItemStatusID'] and d: [[1031, 0]].
    const batch = Object.entries(sent).map(([name, row]) => [
      name,
      { f: Object.keys(row), d: [Object.values(row)] },
    ]);
    await (await company.records).take(ownerId, crypto.randomUUID(), Object.fromEntries(batch));
  };
  return {
    tell,
    setTime: (time: Date) => {
      now = time;
    },
    ask: async (operation: string, fields: Record<string, string | number> = {}) => {
      // Given fields come last, so a test can ask as another owner.
      const asked = { ownerId: owners.supervisor.OwnerID, ...fields };
      const body = JSON.stringify(asked);
      const headers = { 'Content-Type': 'application/json' };
      const address = `http://company.example/TolkaService.svc/${operation}`;
      const response = await company.fetch(address, { method: 'POST', body, headers });
      return (await response.json()) as Record<`data${'' | 1 | 2 | 3 | 4}`, Record<string, number>[]>;
    },
    /** An invoice of Sami's over 230, of which 30 are tax. */
    sell: async (InvoiceNumber: string, InvoiceStatusID = 'A') => {
      const header = { InvoiceType: 5, InvoiceNumber, InvoiceStatusID, InvoiceDate: toTolkaString(now) };
      const values = { CustomerID: 101, InvoiceTotalVal: 230, InvoiceTaxVal: 30 };
      // Type and number must equal those of the header, or the line is not found for its invoice.
      const line = { InvoiceType: 5, InvoiceNumber, ItemID: 1031, ItemStatusID: 0, ItemBatch: '0' };
      const worth = { InvoiceItemTotalVal: 230, InvoiceItemTaxVal: 30 };
      await tell(owners.salesman.OwnerID, {
        bfruInvoiceHeader: { ...header, ...values },
        bfruInvoiceDetail: { ...line, ...worth },
      });
    },
  };
}

test('what a salesman sells, his supervisor sees in her team, until he cancels it', async () => {
  const { ask, sell } = await startCompany();
  const look = async () => {
    const [team] = (await ask('GetSupervisorDashboadWorkSummary')).data;
    const [sami] = (await ask('GetSupervisorDashboadData', { DashboardType: 0 })).data;
    const [target] = (await ask('GetSupervisorSalesTargetAchievment')).data3;
    const juices = (await ask('GetSupervisorDashboadSalesByCategory')).data.find(
      ({ ItemCategoryID }) => ItemCategoryID === 1,
    )!;
    const month = (await ask('GetMTDSalesSummaryKPI', { ownerId: owners.salesman.OwnerID })).data[1]!;
    return [
      team!.InvoiceCount!,
      team!.NetSalesValueWithoutTax!,
      sami!.InvoiceTotalVal!,
      target!.MTDAch!,
      juices.InvoiceValWithoutTax!,
      month.ValueWithTax!,
    ];
  };
  // Remembered days already fill these figures, so only their growth can be compared.
  const before = await look();
  await sell('CRD1');
  await sell('CRD2');
  await sell('CRD2', 'C');
  const more = (await look()).map((value, index) => Math.round(value - before[index]!));
  // Only CRD1 counts, as the cancelled CRD2 takes the place of the first: one invoice, 230 - 30 =
  // 200 without tax in four figures, and 230 with tax for the month.
  expect(more).toEqual([1, 200, 200, 200, 200, 230]);
});

test('the day of her team goes on, and ends as the sum of its parts', async () => {
  const { ask, setTime } = await startCompany();
  const sold = async (fields = {}) =>
    (await ask('GetSupervisorDashboadWorkSummary', fields)).data[0]!.InvoiceValueWithoutTax!;
  const day: number[] = [];
  for (const hour of [1, 8, 12, 23]) {
    setTime(new Date(2026, 2, 2, hour));
    day.push(await sold());
  }
  // The first value is compared with 0, so something must be sold by one at night.
  expect(day.every((value, index) => value > (day[index - 1] ?? 0))).toBe(true);
  const [year, three] = [
    (await ask('GetSupervisorDashboadYTD')).data,
    '20260228,20260301,20260302'.split(','),
  ];
  // Both ends of a period belong to it, so a single day is its own start and end.
  const days = await Promise.all(three.map((one) => sold({ salesFromDate: one, salesToDate: one })));
  const whole = await sold({ salesFromDate: three[0], salesToDate: three[2] });
  expect(whole).toBeCloseTo(
    days.reduce((sum, value) => sum + value, 0),
    1,
  );
  expect(year.map(({ SalesDate }) => SalesDate)).toEqual([202601, 202602, 202603]);
});

test('a colleague whose device is in use has sold today what it has told', async () => {
  const { ask, tell } = await startCompany();
  const omar = async () =>
    (await ask('GetSupervisorDashboadData', { DashboardType: 0 })).data.find(
      ({ OwnerDescLan1 }) => String(OwnerDescLan1) === owners.colleague.OwnerDescLan1,
    )!.InvoiceTotalVal!;
  expect(await omar()).toBeGreaterThan(0);
  // Action 1 is no visit; today's date alone makes salesOf leave out the remembered vouchers.
  const step = { HHLogSerial: 1, HHActionID: 1, HHLogDate: toTolkaString(NOON) };
  await tell(owners.colleague.OwnerID, { bfruHHUserLog: step });
  expect(await omar()).toBe(0);
});
