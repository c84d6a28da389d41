/*
 * Tests the practice company from the outside, mostly by the requests that a device sends. They go
 * straight to the fetch method of a company made anew for each test, so no network is needed and
 * no state passes from one test to the next. Downloads are opened as real databases and queried,
 * while uploads are checked by what the company then reports or puts into its next package. The
 * last two tests start the company's code in a Node process of its own.
 */
import { execFile, spawnSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { unzipSync } from 'fflate';
import { describe, expect, test, vi } from 'vitest';
import { toTolkaString } from '../src/base/dates.ts';
import { storedPassword } from '../src/data/device/password.ts';
import { type CompanyOptions, createCompany } from './company.ts';
import { largeData } from './large.ts';
import { openDatabase } from './sqlite.ts';

const SERVICE = 'http://company.example/TolkaService.svc';
const OWNER = { companyId: 1, ownerId: 101 };

/**
 * Fields given by a test are spread after OWNER and so win over it: ownerId 7 or 102 makes the
 * same helper speak for somebody else. Everything is turned into text, as a form demands.
 */
function practice(options?: CompanyOptions) {
  const company = createCompany(options);
  const send = (operation: string, fields: Record<string, unknown> = {}) =>
    company.fetch(`${SERVICE}/${operation}`, {
      method: 'POST',
      body: new URLSearchParams(Object.entries({ ...OWNER, ...fields }).map(([k, v]) => [k, String(v)])),
    });
  return {
    company,
    send,
    call: async (operation: string, fields?: Record<string, unknown>) =>
      (await send(operation, fields)).json(),
    // The syncGuid is fixed, so a test has to ask for SyncDownload with g1 before there is
    // anything to stream.
    stream: () => company.fetch(`${SERVICE}/GetSyncStream?companyId=1&ownerId=101&syncGuid=g1`),
    /** Downloads a package as a device does, and opens the database in it. */
    async download() {
      // With the default options one request is enough to have the package ready. It needs the
      // object itself as this, so download is called on the object and not taken out of it like
      // send or call.
      await this.call('SyncDownload', { syncGuid: 'g1' });
      const files = Object.values(unzipSync(new Uint8Array(await (await this.stream()).arrayBuffer())));
      expect(files).toHaveLength(1);
      return openDatabase(files[0]);
    },
  };
}

/**
 * The content is JSON within JSON: the list is one string, and the data of each batch in it is a
 * string again. The id is what the company recognises a batch by when it comes twice.
 */
const batch = (SyncUpdateID: string, content: object) => ({
  dataJson: JSON.stringify([
    { SyncUpdateID, SyncUpdateData: JSON.stringify(content), SyncUpdateStatusID: 1 },
  ]),
});
/**
 * A table travels as its column names in f and its rows in d, so the values of a row must follow
 * the order of f: type, number, serial, total.
 */
const invoices = (...rows: [number, string, number, number][]) => ({
  bfruInvoiceHeader: { f: ['InvoiceType', 'InvoiceNumber', 'InvoiceSerial', 'InvoiceTotalVal'], d: rows },
});

describe('connecting', () => {
  test('names the owner of the device; fields in any case, as a form or as JSON', async () => {
    // Months count from 0 in a Date, so 4 is May and the expected serverDate begins with 20260503.
    const { company, call } = practice({ now: () => new Date(2026, 4, 3, 9, 30) });
    // A device assigned to null still connects, but as owner 0, while one that the company has
    // never heard of becomes owner 101.
    company.assign('nobody', null);
    company.assign('shelves', 'merchandiser');
    expect(await call('Connect', { deviceId: 'new' })).toMatchObject({
      ownerId: 101,
      serverDate: '20260503093000000',
    });
    expect(await call('Connect', { DEVICEID: 'shelves' })).toMatchObject({ success: true, ownerId: 102 });
    const json = await company.fetch(`${SERVICE}/Connect`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ DeviceID: 'nobody' }),
    });
    expect(await json.json()).toMatchObject({ success: true, ownerId: 0 });
  });

  test('refuses what it does not know', async () => {
    const { call } = practice();
    // Every plain object inherits a toString, so a careless lookup of operations by name would
    // find one here.
    expect(await call('toString')).toEqual({ success: false, messageCode: 'OperationNotSupported' });
    expect(await call('GetOwnerHHUsers', { ownerId: 7 })).toEqual({
      success: false,
      messageCode: 'OwnerNotAssigned',
    });
  });
});

describe('the package', () => {
  test('takes its steps to prepare and is then a database in use at once', async () => {
    const guid = { syncGuid: 'g1' };
    const device = practice({ preparationSteps: 2 });
    // Nothing can be streamed before it is prepared. With two steps the first two requests then
    // report 0 and 50 percent, and the third says that it is finished.
    expect((await device.stream()).status).toBe(404);
    expect(await device.call('SyncDownload', guid)).toMatchObject({ Status: 'None', StatusProgress: 0 });
    expect(await device.call('SyncDownload', guid)).toMatchObject({ Status: 'None', StatusProgress: 50 });
    expect(await device.call('SyncDownload', guid)).toMatchObject({ Status: 'Finished' });

    const response = await device.stream();
    expect(Number(response.headers.get('Content-Length'))).toBe((await response.arrayBuffer()).byteLength);

    const database = await device.download();
    const today = database.selectValues(
      `SELECT c.CustomerID FROM bfrdRoute r JOIN bfrdCustomer c USING (CustomerID)
       WHERE r.RouteDate = strftime('%Y%m%d', 'now', 'localtime') + 0 AND c.InTodayRoute = 1 ORDER BY r.CustomerSequence`,
    );
    expect(today).toHaveLength(14);
    // Only one column is given; the package's own schema has to supply the Id and mark the row as
    // not uploaded.
    database.exec('INSERT INTO bfruHHUserLog (HHActionID) VALUES (1)');
    expect(database.selectArray('SELECT Id, _IsUploaded FROM bfruHHUserLog')).toEqual([1, 0]);
  });

  test('holds the large company whole', async () => {
    const database = await practice({ data: largeData }).download();
    const tables = database.selectValues(
      "SELECT name FROM sqlite_master WHERE name LIKE 'bfr%' AND type = 'table'",
    );
    // A table name cannot be bound as a parameter, so it is put into the statement; the names come
    // from the database itself.
    const rows = tables.reduce(
      (sum: number, name) => sum + Number(database.selectValue(`SELECT count(*) FROM ${name}`)),
      0,
    );
    expect(rows).toBeGreaterThan(200_000);
    expect(database.selectValue('SELECT count(*) FROM bfrdInvoiceAging')).toBe(26_000);
  }, 30_000);
});

test('the text streams fill the same tables', async () => {
  const { send } = practice();
  const database = await openDatabase();
  for (const statement of (await (await send('DatabaseSchema')).text()).split('\0')) database.exec(statement);
  const fields = (await (await send('FullDownloadJS')).text()).split('\0');
  while (fields.length) {
    // Five fields introduce each table, and rows times columns values follow: 3 rows of 2 columns
    // take 5 + 6 fields. Each splice takes its fields off the front, so the loop ends only if the
    // counts are right, and a separator too many at the end would fail as a table without a name.
    const [name = '', types = '', insert = '', rows, columns] = fields.splice(0, 5);
    expect(types.split(',')).toHaveLength(Number(columns));
    // Rows made on the device are not the company's to replace.
    expect(name).toMatch(/^bfrd/);
    for (let i = 0; i < Number(rows); i++) database.exec(insert, { bind: fields.splice(0, Number(columns)) });
  }
  expect(database.selectValue('SELECT CurrencySymbol FROM bfrdCurrency WHERE CurrencyID = 1')).toBe('SAR');
  expect(database.selectValue('SELECT count(*) FROM bfrdCustomer')).toBe(60);
});

describe('uploads', () => {
  test('replace a document by its key and take a batch once', async () => {
    const { company, call } = practice();
    const first = batch('b1', invoices([4, 'INV00007', 7, 10], [4, 'INV00008', 8, 20]));
    await call('InsertUploadRecords', first);
    await call('InsertUploadRecords', batch('b2', invoices([4, 'INV00007', 7, 99])));
    // The first batch comes again after the second has changed the total to 99. If it were taken
    // twice, INV00007 would fall back to 10.
    await call('InsertUploadRecords', first);
    // The table is asked for in lower case on purpose, as its name counts in any case.
    expect(await company.uploaded('bfruinvoiceheader')).toMatchObject([
      { InvoiceNumber: 'INV00007', InvoiceTotalVal: 99 },
      { InvoiceNumber: 'INV00008', InvoiceTotalVal: 20 },
    ]);
    // b3 was never sent, so it must be absent from the answer. A colleague who asks about the same
    // ids gets none, because batches are known by owner.
    const ids = JSON.stringify(['b1', 'b2', 'b3']);
    expect(await call('CheckUploadRecords', { syncUpdateIds: ids })).toEqual({
      success: true,
      data: ['b1', 'b2'],
    });
    expect(await call('CheckUploadRecords', { syncUpdateIds: ids, ownerId: 102 })).toMatchObject({
      data: [],
    });
  });

  test('an order is delivered once, whoever does it', async () => {
    const { call } = practice();
    const delivered = (state: string, invoice: string) => ({
      bfruDeliveryStatus: {
        f: ['OrderType', 'OrderNumber', 'OrderStatusID', 'InvoiceType', 'InvoiceNumber'],
        d: [[1, 'ORD30001', state, 4, invoice]],
      },
    });
    const send = async (id: string, content: object, ownerId = 101) =>
      (await call('InsertUploadRecords', { ...batch(id, content), ownerId })).messageCode;
    expect(await send('b1', delivered('D', 'INV00007'))).toBeUndefined();
    // The same invoice is changed and sent again.
    expect(await send('b2', delivered('D', 'INV00007'))).toBeUndefined();
    // The order stays with the invoice and the owner that delivered it first: another invoice is
    // refused, and so is another owner with the same invoice number. Only after the state C from
    // the first owner can the other one deliver it.
    expect(await send('b3', delivered('D', 'INV00008'))).toBe('orderDelivered');
    expect(await send('b4', delivered('D', 'INV00007'), 102)).toBe('orderDelivered');
    await send('b5', delivered('C', 'INV00007'));
    expect(await send('b6', delivered('D', 'INV00007'), 102)).toBeUndefined();
  });

  test('show in the next download: used serials, a changed password and the visits of the day', async () => {
    // One moment serves the company's clock and the logged visit, so both fall on the same day
    // even if midnight passes during the test.
    const now = new Date();
    const device = practice({ now: () => now });
    const password = await storedPassword('new', { dbVersion: 'Tolka', CompanyID: 1, HHUserID: 1 });
    await device.call(
      'InsertUploadRecords',
      batch('b1', {
        ...invoices([4, 'INV00041', 41, 5]),
        bfruConfig: {
          f: ['ConfigCode', 'ConfigID', 'ConfigFieldNText1'],
          d: [['ChangePassword', 1, password]],
        },
        bfruHHUserLog: {
          f: ['HHLogSerial', 'HHActionID', 'HHLogCustomCharField1', 'HHLogDate'],
          d: [[1, 13, '101', toTolkaString(now)]],
        },
      }),
    );
    const database = await device.download();
    // The uploaded invoice used serial 41, so the next one to use is 42.
    expect(database.selectValue("SELECT CurrentSerial FROM bfrdOwnerVou WHERE VouTypeCode = 'CASHINV'")).toBe(
      42,
    );
    expect(database.selectValue('SELECT group_concat(CustomerID) FROM bfrdCustomer WHERE IsVisited')).toBe(
      '101',
    );
    const { data } = await device.call('GetOwnerHHUsers');
    expect(data[0]).toMatchObject({ HHUserID: 1, HHUserPassword: password });
  });

  test('are still there when the company is started again', async () => {
    const folder = mkdtempSync(join(tmpdir(), 'company-'));
    // The folder new does not exist yet, so the company has to make it before it can store
    // anything.
    const file = join(folder, 'new/company.db');
    await practice({ file }).call('InsertUploadRecords', batch('b1', invoices([4, 'INV00007', 7, 10])));
    expect(await practice({ file }).company.uploaded('bfruInvoiceHeader')).toHaveLength(1);
    rmSync(folder, { recursive: true });
  });

  test('a batch that cannot be read is refused whole', async () => {
    const { company, call } = practice();
    // The company is expected to log this failure once; only that one message is kept out of the
    // test's output.
    vi.spyOn(console, 'error').mockImplementationOnce(() => {});
    // The invoice in this batch is fine and the second table is not. Neither may remain, and the
    // id must stay unknown, so that the device does not take the batch for delivered.
    const broken = batch('b1', { ...invoices([4, 'INV00007', 7, 10]), bfruConfig: null });
    expect(await call('InsertUploadRecords', broken)).toMatchObject({ success: false });
    expect(await company.uploaded('bfruInvoiceHeader')).toEqual([]);
    expect(await call('CheckUploadRecords', { syncUpdateIds: '["b1"]' })).toMatchObject({ data: [] });
  });
});

test('nobody fills the company up with one request', async () => {
  const { send } = practice();
  // The shift makes 33 times 1,048,576 characters, about 34.6 million.
  expect((await send('InsertUploadRecords', { dataJson: 'x'.repeat(33 << 20) })).status).toBe(413);
});

test('things go wrong on order, and only then', async () => {
  const { company, send, call, stream } = practice();
  // Orders for the same operation wait in line: the first Connect passes because of after, the
  // second is dropped, the third is refused and the fourth works again.
  company.fail('Connect', 'drop', { after: 1 });
  company.fail('Connect', 'refuse:DeviceBlocked');
  await call('Connect');
  await expect(send('Connect')).rejects.toThrow(TypeError);
  expect(await call('Connect')).toEqual({ success: false, messageCode: 'DeviceBlocked' });
  await expect(call('Connect')).resolves.toMatchObject({ success: true });

  // The company has a batch although its answer never came.
  company.fail('InsertUploadRecords', 'lose');
  await expect(send('InsertUploadRecords', batch('b1', invoices([4, 'INV00007', 7, 10])))).rejects.toThrow(
    TypeError,
  );
  expect(await call('CheckUploadRecords', { syncUpdateIds: '["b1"]' })).toMatchObject({ data: ['b1'] });

  await call('SyncDownload', { syncGuid: 'g1' });
  // The answer itself still arrives; it breaks off while its body is read, so the rejection is
  // expected from arrayBuffer.
  company.fail('GetSyncStream', 'cut');
  await expect((await stream()).arrayBuffer()).rejects.toThrow();

  // Unlike the failures before, this one lasts and hits other operations too, until start is
  // called.
  company.fail('Connect', 'stop');
  await expect(send('Connect')).rejects.toThrow(TypeError);
  await expect(send('GetOwnerHHUsers')).rejects.toThrow(TypeError);
  company.start();
  await expect(call('Connect')).resolves.toMatchObject({ success: true });
});

test('changed master data reaches the next download', async () => {
  const device = practice();
  const setting = async () =>
    (await device.download()).selectValue(
      "SELECT Value FROM bfrdSetting WHERE SettingCode = 'CashCreditSerialMode'",
    );
  expect(await setting()).toBe('0');
  device.company.setSetting('CashCreditSerialMode', 1);
  expect(await setting()).toBe('1');
  // Undefined takes the setting away altogether, so the query finds no row, which is different
  // from a value of 0.
  device.company.setSetting('CashCreditSerialMode', undefined);
  expect(await setting()).toBeUndefined();
});

test('starts on Node alone too, as `npm start` does it', () => {
  // The import is relative to the working directory, so the tests must be run from the root of the
  // project.
  const program = `const { createCompany } = await import('./sandbox/company.ts');
    const reply = await createCompany().fetch('http://company.example/TolkaService.svc/Connect', { method: 'POST' });
    console.log((await reply.json()).success);`;
  const { stdout, stderr } = spawnSync(
    process.execPath,
    ['--import', 'tsx', '--input-type=module', '-e', program],
    {
      encoding: 'utf8',
    },
  );
  // Both outputs are compared as one, so a warning on stderr fails the test as well as a wrong
  // answer.
  expect(stderr + stdout).toBe('true\n');
});

test('it runs on a machine that has Node.js and nothing else, which knows nothing of the ways in which the app finds its files', async () => {
  const starts = promisify(execFile)(process.execPath, ['--import', 'tsx', 'sandbox/company.ts']);
  // The promise settles when the process has ended and rejects on an exit code other than 0, so
  // the program has to finish by itself without writing an error.
  await expect(starts).resolves.toMatchObject({ stderr: '' });
});
