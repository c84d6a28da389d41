import { unzipSync, zipSync } from 'fflate';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { type Company, createCompany } from '../../../sandbox/company.ts';
import { fileOf, openDatabase } from '../../../sandbox/sqlite.ts';
import type { App } from '../../app.ts';
import { MemoryDisk } from '../../platform/storage/memoryStorage.ts';
import { sql } from '../sql.ts';
import type { Customer } from '../tables/customers.ts';
import type { Company as CompanyRow, Owner } from '../tables/owner.ts';
import type { SyncUpdate } from '../tables/sync.ts';
import { positions, TestDevice } from './testDevice.ts';

const LOGS = sql<{ GpsLogDate: string; _IsUploaded: number }>`
  SELECT GpsLogDate, _IsUploaded FROM bfruGpsLog ORDER BY Id`;
const BATCHES = sql<SyncUpdate>`SELECT * FROM sysSyncUpdate ORDER BY SyncUpdateIndex`;
const MEDIA = sql<{ MediaID: string }>`SELECT MediaID FROM bfrdMedia ORDER BY Id`;
const CUSTOMERS = sql<{ Count: number }>`SELECT COUNT(*) AS Count FROM bfrdCustomer`;

let device: TestDevice;
let company: Company;
let app: App;

async function start(options?: ConstructorParameters<typeof TestDevice>[0]): Promise<void> {
  device = await TestDevice.start(options);
  ({ app, company } = device);
}

const take = () => device.requests.splice(0);
const batches = () => app.data.transaction((tx) => tx.getData(BATCHES));
const customers = async () => (await app.data.transaction((tx) => tx.getRecord(CUSTOMERS)))?.Count ?? 0;
const logs = () => app.data.transaction((tx) => tx.getData(LOGS));
const flags = async () => (await logs()).map((row) => row._IsUploaded);
const addLogs = (count: number, from?: number) => device.save(positions(count, from));

afterEach(() => vi.useRealTimers());

beforeEach(() => start());

describe('connect', () => {
  test.each([
    [
      'the first is dead: it is tried twice, then the second',
      ['dead', 'second'],
      ['dead', 'dead', 'second'],
      'second',
    ],
    ['the third is reached last', ['dead', 'dead', 'third'], ['dead', 'dead', 'dead', 'third'], 'third'],
    ['an empty one ends the list', ['dead', '', 'third'], ['dead', 'dead'], undefined],
  ])('addresses: %s', async (_, hosts, tried, inUse) => {
    for (const [i, host] of hosts.entries()) app.core.setSetting(`url${i + 1}`, host && `http://${host}`);
    const outcome = await app.sync.connect();
    expect(take()).toEqual(tried.map((host) => `${host} Connect`));
    if (!inUse) {
      expect(outcome).toMatchObject({ ok: false, reason: 'noConnection', message: 'InvalidConnection' });
      return;
    }
    expect(outcome.ok).toBe(true);
    expect((await app.sync.connect()).ok).toBe(true);
    expect(take()).toEqual([`${inUse} Connect`]);
  });

  test('a device of nobody is told its number, and nothing is stored', async () => {
    company.assign('device-1', null);
    expect(await app.sync.connect()).toMatchObject({
      reason: 'notAssigned',
      message: 'OwnerNotAssigned',
      params: ['device-1'],
    });
    expect(app.core.getSetting('ownerId')).toBeUndefined();
  });
});

test.each([
  [
    'its settings are taken',
    '{"url1":"http://new","dbVersion":"Field","customerId":7}',
    { ok: true },
    'http://new',
  ],
  ['a page in its place is refused', '<html></html>', { ok: false, message: 'InvalidDeployment' }, undefined],
])('deployment: %s', async (_, text, result, url) => {
  app.core.setSetting('url1', null);
  app.platform.fetch = async () => new Response(text);
  expect(await app.sync.loadDeployment()).toEqual(result);
  expect(app.core.getSetting('url1')).toBe(url);
  app.platform.fetch = async () => new Response('{"url1":"http://other"}');
  await app.sync.loadDeployment();
  expect(app.core.getSetting('url1')).toBe(url ?? 'http://other');
});

test('the company learns by which token its messages reach the device: once, and again when that changes', async () => {
  const told = async () => (await company.uploaded('DeviceInfo')).map((row) => row.devicepushtoken);
  await app.sync.updatePushRegistrationId();
  expect(take()).toEqual([]);
  app.core.setSetting('PushRegistrationId', 'one');
  company.fail('UpdateDeviceInfo', 'drop');
  for (let i = 0; i < 3; i++) await app.sync.updatePushRegistrationId();
  expect(await told()).toEqual(['one']);
  app.core.setSetting('PushRegistrationId', 'two');
  await app.sync.updatePushRegistrationId();
  expect(await told()).toEqual(['one', 'two']);
  expect(app.core.getSetting('UpdateDeviceInfo')).toBe('false');
});

describe('request', () => {
  test('posts the standard fields in the spelling of the operation, then its own', async () => {
    let sent = '';
    const { fetch } = app.platform;
    app.platform.fetch = (input, init) => {
      if (String(input).endsWith('GetDeliveryNotes')) sent = String(init?.body);
      return fetch(input, init);
    };
    const outcome = await app.sync.request<{ data: object[] }>(
      'GetDeliveryNotes',
      { CustomerID: 7, Note: null },
      { standard: ['dbVersion', 'CompanyID', 'OwnerID'] },
    );
    expect(outcome).toMatchObject({ ok: true, reply: { data: [] } });
    const { companyId, ownerId } = {
      companyId: app.core.getSetting('companyId'),
      ownerId: app.core.getSetting('ownerId'),
    };
    expect(sent).toBe(`dbVersion=Tolka&CompanyID=${companyId}&OwnerID=${ownerId}&CustomerID=7&Note=`);
  });

  test.each([
    ['drop', 'noConnection', 'ServerNotAvailable'],
    ['garbage', 'noConnection', 'InvalidServerReply'],
    ['cut', 'noConnection', 'ServerNotAvailable'],
    ['refuse:StockClosed', 'refused', 'StockClosed'],
  ] as const)('an answer that fails by %s is a value', async (fault, reason, message) => {
    company.fail('GetDeliveryNotes', fault);
    expect(await app.sync.request('GetDeliveryNotes')).toMatchObject({ ok: false, reason, message });
    expect(app.core.messages.mask).toBeUndefined();
  });
});

test.each([
  ['{"success":true}', []],
  ['{"success":true,"data":null}', []],
  ['{"success":true,"data":[null,{"ItemID":7}]}', [{ ItemID: 7 }]],
  ['{"success":true,"data":"none"}', undefined],
])('results are a list of records, or the answer is none: %s', async (text, data) => {
  const { fetch } = app.platform;
  app.platform.fetch = async (input, init) =>
    String(input).endsWith('GetOrderWHQty') ? new Response(text) : fetch(input, init);
  const outcome = await app.sync.request<{ data: object[] }>('GetOrderWHQty');
  expect(outcome.ok ? outcome.reply.data : undefined).toEqual(data);
});

test.each([
  ['OK', true],
  ['', true],
  ['{"success":null}', true],
  ['{"success":false,"messageCode":"StockClosed"}', false],
  ['<html><body>Sign in to the network</body></html>', false],
])('where nobody has fixed the answer, all but a page and a refusal will do: %s', async (text, ok) => {
  const { fetch } = app.platform;
  app.platform.fetch = async (input, init) =>
    String(input).endsWith('UpdatePOSCustomer') ? new Response(text) : fetch(input, init);
  expect((await app.sync.request('UpdatePOSCustomer', {}, { takesAnyAnswer: true })).ok).toBe(ok);
});

/** The package of a company whose tables lack the columns that say whose the data are. */
async function withoutOwners(response: Response): Promise<Response> {
  const [file] = Object.values(unzipSync(new Uint8Array(await response.arrayBuffer())));
  const database = await openDatabase(file);
  database.exec('ALTER TABLE bfrdOwner DROP COLUMN OwnerID; ALTER TABLE bfrdCompany DROP COLUMN CompanyID');
  const content = await fileOf(database);
  database.close();
  return new Response(zipSync({ 'KyData.db': content }) as Uint8Array<ArrayBuffer>);
}

describe.each([
  ['package', true, 'GetSyncStream'],
  ['text', false, 'FullDownloadJS'],
])('download as %s', (_, hasFiles, operation) => {
  beforeEach(() => start({ hasFiles }));

  test('brings the data, and the rows made on the device stay', async () => {
    expect(await app.sync.firstDownload()).toEqual({ ok: true });
    expect(await customers()).toBeGreaterThan(0);
    expect(app.core.getIntSetting('isConnected')).toBe(1);
    expect(app.tolka.setting.size).toBeGreaterThan(0);
    await addLogs(1);
    await app.sync.getUploadData();
    await addLogs(1, 1);
    company.change((data) => data.set('bfrdCustomer', []));
    expect(await app.sync.download({ syncDownloadGuid: 'second' })).toEqual({ ok: true });
    expect(await customers()).toBe(0);
    expect(await flags()).toEqual([2, 0]);
    expect(await batches()).toHaveLength(1);
  });

  test('work done at a customer stays done, unless the company knows of newer', async () => {
    const [older, newer] = ['20260101090000000', '20990101090000000'];
    await app.sync.firstDownload();
    await app.data.transaction((tx) =>
      tx.updateData({
        bfrdCustomer: [{ pk: { CustomerID: 101 }, dt: { _LastInvoiceDate: newer, LastFixtureCheck: older } }],
      }),
    );
    company.change((data) => {
      const [first] = data.get('bfrdCustomer') as Partial<Customer>[];
      Object.assign(first!, { CustomerDescLan1: 'New name', LastFixtureCheck: newer });
    });
    expect(await app.sync.download({ syncDownloadGuid: 'second' })).toEqual({ ok: true });
    const customer = await app.data.transaction((tx) =>
      tx.getRecord(sql<Customer>`SELECT * FROM bfrdCustomer WHERE CustomerID = 101`),
    );
    expect(customer).toMatchObject({
      CustomerDescLan1: 'New name',
      _LastInvoiceDate: newer,
      LastFixtureCheck: newer,
      _LastOrderDate: null,
    });
  });

  test.each(['drop', 'cut', 'garbage'] as const)(
    'an answer that fails by %s leaves the old data in use',
    async (fault) => {
      await app.sync.firstDownload();
      const before = await customers();
      company.fail(operation, fault);
      const result = await app.sync.download({ syncDownloadGuid: 'second' });
      expect(result.ok).toBe(false);
      expect(app.core.locale.findText((result as { message: string }).message)).toBeTruthy();
      expect(await customers()).toBe(before);
      expect(app.sync.checkIfSyncComplete('tolka-customerlist')).toBe(true);
    },
  );

  test.each([
    ['of another salesman', 'bfrdOwner', [{ OwnerID: 4711 }], 'foreignPackage'],
    ['of another company', 'bfrdCompany', [{ CompanyID: 4711 }], 'foreignPackage'],
    ['without anybody who could sign in', 'bfrdHHUser', [], 'noUsersSent'],
  ])('data %s are refused', async (_, table, rows, message) => {
    await app.sync.firstDownload();
    const before = await customers();
    company.change((data) => {
      data.set(table, rows);
      data.set('bfrdCustomer', []);
    });
    expect(await app.sync.download({ syncDownloadGuid: 'second' })).toEqual({ ok: false, message });
    expect(await customers()).toBe(before);
  });

  test('data that do not say whose they are belong to the salesman and the company of the device', async () => {
    company.change((data) => {
      for (const row of data.get('bfrdOwner') as Partial<Owner>[]) delete row.OwnerID;
      for (const row of data.get('bfrdCompany') as Partial<CompanyRow>[]) delete row.CompanyID;
    });
    const { fetch } = app.platform;
    app.platform.fetch = async (input, init) => {
      const response = await fetch(input, init);
      return String(input).includes('GetSyncStream') ? withoutOwners(response) : response;
    };
    expect(await app.sync.firstDownload()).toEqual({ ok: true });
    const { core, tolka } = app;
    const found = await app.data.transaction(async (tx) => [
      await tolka.getOwner(tx),
      await tolka.getCompany(tx),
    ]);
    expect(found).toMatchObject([
      { OwnerID: core.getIntSetting('ownerId'), OwnerTypeID: expect.any(Number) },
      { CompanyID: core.getIntSetting('companyId') },
    ]);
  });

  test('killed at any moment, the app starts with complete data, old or new, and every row of its own', async () => {
    await app.sync.firstDownload();
    const before = await customers();
    await addLogs(1);
    await app.sync.getUploadData();
    await addLogs(1, 1);
    company.change((data) => data.set('bfrdCustomer', data.get('bfrdCustomer')!.slice(1)));
    const moments = device.recordMoments();
    expect(await app.sync.download({ syncDownloadGuid: 'second' })).toEqual({ ok: true });
    const found = new Set<number>();
    for (const moment of moments) {
      await start({ company, disk: moment.disk, hasFiles });
      expect(await app.sync.resume()).toEqual({ ok: true });
      found.add(await customers());
      expect(app.sync.checkIfSyncComplete('tolka-customerlist')).toBe(true);
      expect(await flags()).toEqual([2, 0]);
      expect(await batches()).toHaveLength(1);
    }
    expect([...found]).toEqual([before, before - 1]);
  });

  test('no screen works with data that could not be put in order', async () => {
    vi.spyOn(app.tolka, 'initTolka').mockRejectedValueOnce(new Error('no such column'));
    expect(await app.sync.firstDownload()).toEqual({ ok: false, message: 'syncNotCompleted' });
    expect(app.sync.checkIfSyncComplete('tolka-customerlist')).toBe(false);
    expect(app.sync.checkIfSyncComplete('core-synchronization')).toBe(true);
    expect(await app.sync.download({ syncDownloadGuid: 'second' })).toEqual({ ok: true });
    expect(app.sync.checkIfSyncComplete('tolka-customerlist')).toBe(true);
  });
});

test('what is kept in memory of the company is there after a restart without a network', async () => {
  const terminal = (PaymentType: number, parameters: object) => ({
    PaymentType,
    PaymentTypeParamJsonValue: JSON.stringify(parameters),
  });
  company.change((data) => {
    data.set('bfrdPaymentTypeConfig', [terminal(13, { TID: 'company', Timeout: 30, AdminPin: '1' })]);
    data.set('bfrdOwnerPaymentTypeConfig', [terminal(13, { TID: 'own', Timeout: 0 })]);
  });
  await app.data.objects.put('InProcessInvoices', { POSINV: 'POSINV', data: [{ held: 1 }] });
  await app.sync.firstDownload();
  const known = () => [
    app.tolka.geideaSetting,
    app.sync.Colors,
    app.tolka.inProcessInvoices,
    app.tolka.getSetting('MoneyRound'),
  ];
  const before = known();
  expect(before[0]).toEqual({ TID: 'own', Timeout: 30, AdminPin: '1' });
  await start({ company, disk: new MemoryDisk(device.disk) });
  await app.sync.readMasterData();
  expect(known()).toEqual(before);
});

const INSERT = 'INSERT INTO bfrdCurrency (CurrencyID, CurrencySymbol) VALUES (?, ?)';
const stream = (insert: string, table = 'bfrdCurrency', rows = 1) =>
  [table, 'int,nvarchar', insert, rows, 2, '7', 'JD'].join('\0');

test.each([
  ['more than an INSERT', stream(`${INSERT}; DROP TABLE bfrdCurrency`)],
  ['an INSERT of another form', stream('INSERT INTO bfrdCurrency SELECT * FROM bfrdCurrency')],
  ['an INSERT into another table', stream(INSERT.replace('bfrdCurrency', 'bfrdOwner'))],
  ['a column that is no name', stream(INSERT.replace('CurrencyID', 'CurrencyID"--'))],
  ['a table of the device', stream(INSERT.replace('bfrdCurrency', 'bfruGpsLog'), 'bfruGpsLog')],
  ['fewer places than columns', stream(INSERT.replace('?, ?', '?'))],
  ['fewer rows than promised', stream(INSERT, 'bfrdCurrency', 2)],
  ['nothing', ''],
])('a data stream with %s changes nothing', async (_, text) => {
  const SYMBOLS = sql<{ CurrencySymbol: string }>`SELECT CurrencySymbol FROM bfrdCurrency`;
  const symbols = () => app.data.transaction((tx) => tx.getData(SYMBOLS));
  await app.data.transaction((tx) => tx.executeSql('INSERT INTO bfrdHHUser (HHUserID) VALUES (1)'));
  expect(await app.sync.insertTables(stream(INSERT))).toEqual({ ok: true });
  expect(await app.sync.insertTables(text)).toEqual({ ok: false, message: 'InvalidDownload' });
  expect(await symbols()).toEqual([{ CurrencySymbol: 'JD' }]);
});

test('an empty field of a stream is no value, but for texts that every row has', async () => {
  const table = 'bfrdCashSettlementVouchers';
  const insert = `INSERT INTO ${table} (PaymentNumber, PaymentInfo, VoucherType) VALUES (?, ?, ?)`;
  const fields = [table, 'nvarchar,nvarchar,int', insert, 1, 3, '', '', '3'];
  await app.data.transaction((tx) => tx.executeSql('INSERT INTO bfrdHHUser (HHUserID) VALUES (1)'));
  expect(await app.sync.insertTables(fields.join('\0'))).toEqual({ ok: true });
  const FILLED = sql<object>`SELECT PaymentNumber, PaymentInfo FROM bfrdCashSettlementVouchers`;
  expect(await app.data.transaction((tx) => tx.getData(FILLED))).toEqual([
    { PaymentNumber: '', PaymentInfo: null },
  ]);
});

test('a stream that ends between two tables is refused, unless the company has no more of them', async () => {
  await start({ hasFiles: false });
  const { fetch } = app.platform;
  const withoutLast = (text: string, mark: string) => text.slice(0, text.lastIndexOf(mark));
  let marks: Record<string, string> = { FullDownloadJS: '\0bfrd' };
  app.platform.fetch = async (input, init) => {
    const response = await fetch(input, init);
    const mark = marks[String(input).split('/').at(-1)!];
    return mark ? new Response(withoutLast(await response.text(), mark)) : response;
  };
  const refused = { ok: false, message: 'InvalidDownload' };
  expect(await app.sync.firstDownload()).toEqual(refused);
  marks = {};
  expect(await app.sync.firstDownload()).toEqual({ ok: true });
  const before = await customers();
  company.change((data) => data.set('bfrdCustomer', []));
  marks = { FullDownloadJS: '\0bfrd' };
  expect(await app.sync.download({})).toEqual(refused);
  expect(await customers()).toBe(before);
  marks.DatabaseSchema = '\0CREATE TABLE IF NOT EXISTS bfrd';
  expect(await app.sync.download({})).toEqual({ ok: true });
  expect(await customers()).toBe(0);
});

test('a schema may bring tables, but nothing that runs by itself', async () => {
  await start({ hasFiles: false });
  await addLogs(1);
  const { fetch } = app.platform;
  const trigger = 'CREATE TRIGGER Clean AFTER DELETE ON bfrdCustomer BEGIN DELETE FROM bfruGpsLog; END';
  app.platform.fetch = async (input, init) => {
    const response = await fetch(input, init);
    if (!String(input).endsWith('DatabaseSchema')) return response;
    return new Response(`${await response.text()}\0/* all new */ ${trigger}`);
  };
  expect(await app.sync.firstDownload()).toEqual({ ok: false, message: 'foreignPackage' });
  app.platform.fetch = fetch;
  expect(await app.sync.firstDownload()).toEqual({ ok: true });
  expect(await logs()).toHaveLength(1);
});

test('the app waits for the company to prepare the package, and says how far it is', async () => {
  await start({ company: createCompany({ preparationSteps: 2 }) });
  const shown = vi.spyOn(app.core, 'setMask');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  let result: object | undefined;
  void app.sync.firstDownload().then((ended) => {
    result = ended;
  });
  while (!result) {
    await new Promise((resolve) => setImmediate(resolve));
    await vi.advanceTimersByTimeAsync(100);
  }
  expect(result).toEqual({ ok: true });
  const prepared = shown.mock.calls.filter(([key]) => key === 'syncDownloadPrepare');
  expect(prepared.map(([, params]) => params)).toEqual([[0], [50]]);
});

test('a picture that the company lacks keeps back no other', async () => {
  await app.sync.firstDownload();
  const [lacking, ...others] = (await app.data.transaction((tx) => tx.getData(MEDIA))).map(
    (media) => media.MediaID,
  );
  for (const after of [0, others.length]) {
    company.fail('GetMedia', 'drop', { after });
    expect(await app.sync.downloadMedia()).toMatchObject({ ok: false });
  }
  const files = await app.platform.storage.files.list('media');
  expect([files.length, files.some((name) => name.endsWith(String(lacking)))]).toEqual([
    others.length,
    false,
  ]);
});

test('media follow the company’s list, and an id cannot lead out of its folder', async () => {
  await app.sync.firstDownload();
  expect(await app.sync.downloadMedia()).toEqual({ ok: true });
  const before = await app.platform.storage.files.list('media');
  expect(before.length).toBeGreaterThan(1);
  company.change((data) => {
    const [first, second] = data.get('bfrdMedia') as { MediaID: string; LastUpdateDate: string }[];
    data.set('bfrdMedia', [
      { ...first, LastUpdateDate: '20990101000000000' },
      { ...second, MediaID: '../sync/x' },
    ]);
  });
  take();
  expect(await app.sync.download({ syncDownloadGuid: 'second', IncludeMedia: 1 })).toEqual({ ok: true });
  expect(take().filter((request) => request.endsWith('GetMedia'))).toHaveLength(1);
  expect(await app.platform.storage.files.list('media')).toHaveLength(1);
  expect(await app.platform.storage.files.read('sync/x')).toBeUndefined();
});
