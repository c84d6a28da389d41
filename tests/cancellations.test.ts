/**
 * Vouchers of all kinds, cancelled in any order while the company receives some of them and sends new data. Afterwards every table of the
 * company that is on the device has to be as it was, as if they had never been made.
 */
import { expect, test } from 'vitest';
import { type Company, createCompany } from '../sandbox/company.ts';
import type { App } from '../src/app.ts';
import type { DocumentName } from '../src/core/product/posting.ts';
import { round } from '../src/core/utils/numbers.ts';
import type { DeviceRow } from '../src/data/sync/upload/deviceRows.ts';
import { tables } from '../src/data/tables/index.ts';
import { isDeviceMade } from '../src/data/tables/table.ts';
import { SAVED } from '../src/payments/savedSale.ts';
import advances from './faults/documents/advances.ts';
import collections from './faults/documents/collections.ts';
import creditSales from './faults/documents/creditSales.ts';
import delays from './faults/documents/delays.ts';
import deliveries from './faults/documents/deliveries.ts';
import gifts from './faults/documents/gifts.ts';
import invoiceReturns from './faults/documents/invoiceReturns.ts';
import orders from './faults/documents/orders.ts';
import points from './faults/documents/points.ts';
import promotions from './faults/documents/promotions.ts';
import requests from './faults/documents/requests.ts';
import salesReturns from './faults/documents/salesReturns.ts';
import settledReturns from './faults/documents/settledReturns.ts';
import { MortalDevice } from './faults/MortalDevice.ts';
import { Random } from './faults/random.ts';
import { smallCompany } from './faults/smallCompany.ts';

// To search for longer: ROUNDS=1000 npx vitest run tests/cancellations. To repeat a failure: SEED=… with its number.
const { ROUNDS = '12', SEED = '1' } = process.env;

const kinds = [
  advances,
  collections,
  creditSales,
  creditSales,
  delays,
  deliveries,
  gifts,
  invoiceReturns,
  orders,
  points,
  promotions,
  requests,
  requests,
  salesReturns,
  settledReturns,
];

/** Numbers stay used, and so does the chain of e-invoices. A token that lies encrypted reads otherwise after each download. */
const STAYS = ['bfrdOwner', 'bfrdOwnerVou', 'bfrdUserToken'];
const AMOUNT = /(Qty|Quantity|Val|(?<!TierPoint)Value|Count|Balance)$/;
/** Points go back by rows of their own. */
const OF_ONE_ROW = /^(Id|PointTransaction\w+|.*Time)$/;

/** What each table comes to: its amounts by everything else that its rows say. What comes to nothing is not there. */
async function contentOf({ data }: App): Promise<Record<string, Record<string, string>>> {
  const content: Record<string, Record<string, string>> = {};
  for (const { name } of tables) {
    if (isDeviceMade(name) || !name.startsWith('bfrd') || STAYS.includes(name)) continue;
    const sums = new Map<string, Map<string, number>>();
    const rows = await data.transaction((tx) => tx.getData<DeviceRow, []>({ text: `SELECT * FROM ${name}` }));
    for (const row of rows) {
      const columns = Object.entries(row).filter(([column]) => !OF_ONE_ROW.test(column));
      const key = JSON.stringify(columns.filter(([column]) => !AMOUNT.test(column)));
      const of = sums.get(key) ?? new Map<string, number>();
      sums.set(key, of);
      for (const [column, value] of columns.filter(([column]) => AMOUNT.test(column)))
        of.set(column, round((of.get(column) ?? 0) + Number(value), 6));
    }
    const left = [...sums].filter(([, amounts]) => amounts.size === 0 || [...amounts.values()].some(Boolean));
    content[name] = Object.fromEntries(
      left.map(([key, amounts]) => [key, JSON.stringify([...amounts])]).sort(),
    );
  }
  return content;
}

/** New data that know of a sale only lose the last of it with the next: the card of its customer, its lines, an order that was delivered by then. */
function withoutTales(content: Record<string, object>): Record<string, object> {
  const figures = Object.entries(content.bfrdDashboard!).filter(([key]) => !key.includes('"Last'));
  const others = Object.entries(content).filter(([name]) => !TALES.test(name));
  return { ...Object.fromEntries(others), bfrdDashboard: Object.fromEntries(figures) };
}
const TALES = /^bfrd(Invoice\w+History|Delivery(Header|Detail)|ReturnToVendorHeader)$/;

const VALID = `SELECT VouTypeID, VouNumber FROM (${SAVED}) WHERE StatusID <> 'C'`;
const validVouchers = ({ data }: App) =>
  data.transaction((tx) => tx.getData<DocumentName, []>({ text: VALID }));

/** What others build on waits until they are gone, and what came along for what it came with. */
const BUILT_ON = /Refused: (CancelledWithAnother|CancelVoucherNotAllowed|NotNewVoucher)/;

/** Whatever stands in the way of it is said before anybody is asked. */
async function cancel({ sales }: App, voucher: DocumentName): Promise<void> {
  const may = await sales.mayCancel(voucher).catch((error) => {
    if (!BUILT_ON.test(String(error))) throw error;
    return false;
  });
  if (may) expect(await sales.cancelVoucher(voucher)).toBe(true);
}

async function live(company: Company, random: Random): Promise<void> {
  const device = new MortalDevice({ company, hasFiles: true });
  await device.start();
  const { app } = device;
  await app.sync.firstDownload();
  const before = await contentOf(app);
  let isRenewed = false;
  const send = () => {
    if (random.isOnceIn(2)) return app.sync.fullUpload();
    isRenewed = true;
    return app.sync.fullSync();
  };

  for (let left = 1 + random.below(8); left > 0; left--) {
    await random.pick(kinds)(app, random);
    if (random.isOnceIn(4)) await send();
  }
  for (let vouchers = await validVouchers(app); vouchers.length > 0; vouchers = await validVouchers(app)) {
    await cancel(app, random.pick(vouchers)!);
    if (random.isOnceIn(6)) await send();
  }
  const known = isRenewed ? withoutTales : (content: object) => content;
  expect(known(await contentOf(app)), 'at once').toEqual(known(before));
  await app.sync.fullSync();
  expect(await contentOf(app), 'with the next data').toEqual(before);
  await app.data.close();
}

test('sales that are cancelled leave no trace in the data of the company', async () => {
  for (let seed = Number(SEED); seed < Number(SEED) + Number(ROUNDS); seed++) {
    const company = createCompany({ data: smallCompany });
    await live(company, new Random(seed)).catch((error) => {
      throw new Error(`Seed ${seed}: ${error.message}`, { cause: error });
    });
    (await company.records).close();
  }
}, 3_600_000);
