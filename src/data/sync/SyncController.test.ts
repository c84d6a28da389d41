import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { type Company, createCompany } from '../../../sandbox/company.ts';
import { App } from '../../app.ts';
import { testPhone } from '../../platform/device/testPhone.ts';
import { MemoryDisk, memoryStorage } from '../../platform/storage/memory.ts';
import { sql } from '../sql.ts';
import type { Customer } from '../tables/customers.ts';
import type { SyncUpdate } from '../tables/sync.ts';

const LOGS = sql<{ GpsLogDate: string; _IsUploaded: number }>`
  SELECT GpsLogDate, _IsUploaded FROM bfruGpsLog ORDER BY Id`;
const BATCHES = sql<SyncUpdate>`SELECT * FROM sysSyncUpdate ORDER BY SyncUpdateIndex`;
const CUSTOMERS = sql<{ Count: number }>`SELECT COUNT(*) AS Count FROM bfrdCustomer`;

const device = { ...testPhone, identifier: 'device-1' };

let company: Company;
let disk: MemoryDisk;
let app: App;
/** The requests since the last look, as "host operation". */
let requests: string[];

async function startDevice(from = disk, hasFiles = true): Promise<App> {
  disk = new MemoryDisk(from);
  const storage = await memoryStorage(disk, hasFiles);
  const fetch: typeof globalThis.fetch = (input, init) => {
    const { host, pathname } = new URL(String(input));
    requests.push(`${host} ${pathname.split('/').at(-1)}`);
    if (host === 'dead') return Promise.reject(new TypeError('fetch failed'));
    return company.fetch(input, init);
  };
  const started = new App({ storage, device, fetch });
  await started.data.checkDatabaseStructure();
  if (!started.core.getSetting('url1')) started.core.setSetting('url1', 'http://company');
  return started;
}

/** The device as it was when the app was killed now. */
const restart = async () => {
  app = await startDevice(new MemoryDisk(disk));
};

const take = () => requests.splice(0);
const logs = () => app.data.transaction((tx) => tx.getData(LOGS));
const batches = () => app.data.transaction((tx) => tx.getData(BATCHES));
const customers = async () => (await app.data.transaction((tx) => tx.getRecord(CUSTOMERS)))?.Count ?? 0;
const flags = async () => (await logs()).map((row) => row._IsUploaded);

/** Positions are the plainest rows that a device makes. */
const addLogs = (count: number, from = 0, GpsFullInfo = 'x') =>
  app.data.transaction((tx) =>
    tx.insertData({
      bfruGpsLog: Array.from({ length: count }, (_, i) => ({
        GpsLogDate: `202601010000${String(from + i).padStart(5, '0')}`,
        HHUserID: '1',
        Latitude: 31.9,
        Longitude: 35.9,
        Accuracy: null,
        GpsFullInfo,
      })),
    }),
  );

interface Moment {
  disk: MemoryDisk;
  /** What the company had received by then. */
  received: Parameters<typeof fetch>[];
}

/** What a killed app would leave behind, after each request and each thing that was written. */
function recordMoments(): Moment[] {
  const moments: Moment[] = [];
  const received: Moment['received'] = [];
  const from = disk;
  const record = () => moments.push({ disk: new MemoryDisk(from), received: [...received] });
  const { fetch } = app.platform;
  app.platform.fetch = async (...request) => {
    const response = await fetch(...request);
    received.push(request);
    record();
    return response;
  };
  from.save = async (changes) => {
    await MemoryDisk.prototype.save.call(from, changes);
    record();
  };
  return moments;
}

/** One batch for each call. */
async function addBatches(count: number) {
  for (let i = 0; i < count; i++) {
    await addLogs(1, i);
    await app.sync.getUploadData();
  }
}

afterEach(() => vi.useRealTimers());

beforeEach(async () => {
  company = createCompany();
  disk = new MemoryDisk();
  requests = [];
  app = await startDevice();
});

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

describe('upload batches', () => {
  test('a batch is closed by the row that takes it beyond 500,000 characters', async () => {
    await addLogs(1, 0, 'x'.repeat(300_000));
    await addLogs(1, 1, 'x'.repeat(300_000));
    await addLogs(1, 2);
    expect(await app.sync.getUploadData()).toEqual({ ok: true });
    const stored = await batches();
    const contents = stored.map((batch) => JSON.parse(batch.SyncUpdateData));
    expect(contents.map((content) => content.bfruGpsLog.d.length)).toEqual([2, 1]);
    expect(contents[1].bfruGpsLog.f).toEqual(contents[0].bfruGpsLog.f);
    expect(contents[0].bfruGpsLog.f).not.toContain('_IsUploaded');
    expect(stored.map((batch) => JSON.stringify(JSON.parse(batch.SyncUpdateData)))).toEqual(
      stored.map((batch) => batch.SyncUpdateData),
    );
    expect(await flags()).toEqual([2, 2, 2]);
    await app.sync.getUploadData();
    expect(await batches()).toHaveLength(2);
  });

  test('the service stops after two of five batches: the rest goes out later, nothing twice and nothing lost', async () => {
    await addBatches(5);
    company.fail('InsertUploadRecords', 'stop', { after: 2 });
    expect(await app.sync.fullUpload()).toEqual({ ok: false, message: 'ServerNotAvailable' });
    company.start();
    take();
    await restart();
    expect(await app.sync.fullUpload()).toEqual({ ok: true });
    expect(take().filter((request) => request.endsWith('InsertUploadRecords'))).toHaveLength(3);
    expect(await company.uploaded('bfruGpsLog')).toHaveLength(5);
    expect(await flags()).toEqual([1, 1, 1, 1, 1]);
    expect(await app.data.objects.get('SyncUpload', 'SYNCREC')).toBeUndefined();
  });

  test('a batch whose answer was lost is not sent again', async () => {
    await addLogs(1);
    company.fail('InsertUploadRecords', 'lose');
    expect((await app.sync.fullUpload()).ok).toBe(false);
    take();
    expect(await app.sync.fullUpload()).toEqual({ ok: true });
    expect(take().filter((request) => request.endsWith('InsertUploadRecords'))).toEqual([]);
    expect(await flags()).toEqual([1]);
  });

  test('killed at any moment of an upload, the device has every row, and the next upload delivers all', async () => {
    await addLogs(3);
    const moments = recordMoments();
    await app.sync.fullUpload();
    expect(moments.length).toBeGreaterThan(5);
    for (const moment of moments) {
      company = createCompany();
      for (const request of moment.received) await company.fetch(...request);
      app = await startDevice(moment.disk);
      expect(await app.sync.fullUpload()).toEqual({ ok: true });
      expect(await company.uploaded('bfruGpsLog')).toHaveLength(3);
      expect(await flags()).toEqual([1, 1, 1]);
    }
  });

  test('a row changed while its batch waits goes out again, and its newest state wins', async () => {
    const change = (text: string) =>
      app.data.transaction((tx) =>
        tx.updateData({ bfruGpsLog: [{ pk: { Id: 1 }, dt: { GpsFullInfo: text, _IsUploaded: 0 } }] }),
      );
    await addLogs(1);
    await app.sync.getUploadData();
    await change('second');
    await app.sync.getUploadData();
    // The company refuses the old state and takes the new one.
    company.fail('InsertUploadRecords', 'refuse:Busy');
    expect(await app.sync.fullUpload()).toEqual({ ok: true });
    expect(await company.uploaded('bfruGpsLog')).toMatchObject([{ GpsFullInfo: 'second' }]);
    expect(await flags()).toEqual([1]);

    await change('third');
    await app.sync.getUploadData();
    await app.sync.InsertUploadRecords();
    await change('fourth');
    await app.sync.checkUploadRecord();
    expect(await flags()).toEqual([0]);
  });

  test('a batch over which the company stumbles does not hold up the others', async () => {
    await addBatches(3);
    const { fetch } = app.platform;
    let isFirst = true;
    app.platform.fetch = async (input, init) => {
      if (!isFirst || !String(input).endsWith('InsertUploadRecords')) return fetch(input, init);
      isFirst = false;
      return new Response('Internal error', { status: 500 });
    };
    expect(await app.sync.fullUpload()).toEqual({ ok: false, message: 'uploadNotTaken' });
    expect(await flags()).toEqual([2, 1, 1]);
  });

  test('rows whose batch is gone go out again', async () => {
    await addBatches(1);
    await app.data.transaction((tx) => tx.executeSql('DELETE FROM sysSyncUpdate'));
    await app.data.objects.delete('SyncUpload', 'SYNCREC');
    await addLogs(1, 1);
    await app.sync.fullUpload();
    await app.sync.fullUpload();
    expect(await company.uploaded('bfruGpsLog')).toHaveLength(2);
    expect(await flags()).toEqual([1, 1]);
  });

  test('what the company does not take is not reported as uploaded', async () => {
    await addLogs(1);
    company.fail('InsertUploadRecords', 'refuse:InvalidData');
    expect(await app.sync.fullUpload()).toEqual({ ok: false, message: 'uploadNotTaken' });
    expect(await flags()).toEqual([2]);
  });

  test('batches come back from their copies when the database was lost', async () => {
    await addLogs(2);
    await app.sync.getUploadData();
    await app.data.transaction((tx) => tx.executeSql('DELETE FROM sysSyncUpdate'));
    expect(await app.sync.fullUpload()).toEqual({ ok: true });
    expect(await company.uploaded('bfruGpsLog')).toHaveLength(2);
  });

  test('an old state that was never sent does not come back after a download', async () => {
    await addLogs(1);
    await app.sync.getUploadData();
    await app.data.transaction((tx) =>
      tx.updateData({ bfruGpsLog: [{ pk: { Id: 1 }, dt: { GpsFullInfo: 'newest', _IsUploaded: 0 } }] }),
    );
    company.fail('InsertUploadRecords', 'refuse:Busy');
    await app.sync.fullUpload();
    await app.sync.firstDownload();
    expect(await app.sync.fullUpload()).toEqual({ ok: true });
    expect(await company.uploaded('bfruGpsLog')).toMatchObject([{ GpsFullInfo: 'newest' }]);
  });

  test('a batch has time for a slow line', async () => {
    const timeout = vi.spyOn(AbortSignal, 'timeout');
    await addLogs(1, 0, 'x'.repeat(400_000));
    await app.sync.fullUpload();
    expect(Math.max(...timeout.mock.calls.map(([time]) => time))).toBeGreaterThan(200_000);
    timeout.mockRestore();
  });

  test('a run that the user stops ends after the step at hand, and says nothing', async () => {
    await addLogs(1);
    const { fetch } = app.platform;
    app.platform.fetch = (input, init) => {
      app.core.messages.mask?.abort?.();
      return fetch(input, init);
    };
    expect(await app.sync.fullUpload()).toEqual({ ok: false });
    expect(app.core.messages.mask).toBeUndefined();
  });
});

describe.each([
  ['package', true, 'GetSyncStream'],
  ['text', false, 'FullDownloadJS'],
])('download as %s', (_, hasFiles, operation) => {
  beforeEach(async () => {
    app = await startDevice(new MemoryDisk(), hasFiles);
  });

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

  test('killed at any moment, the app starts with complete data, old or new, and every row of its own', async () => {
    await app.sync.firstDownload();
    const before = await customers();
    await addLogs(1);
    await app.sync.getUploadData();
    await addLogs(1, 1);
    company.change((data) => data.set('bfrdCustomer', data.get('bfrdCustomer')!.slice(1)));
    const moments = recordMoments();
    expect(await app.sync.download({ syncDownloadGuid: 'second' })).toEqual({ ok: true });
    const found = new Set<number>();
    for (const moment of moments) {
      app = await startDevice(moment.disk, hasFiles);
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
  const terminal = (PaymentTypeID: number, parameters: object) => ({
    PaymentTypeID,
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
  await restart();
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

test('a schema may bring tables, but nothing that runs by itself', async () => {
  app = await startDevice(new MemoryDisk(), false);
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
  company = createCompany({ preparationSteps: 2 });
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
  const prepared = shown.mock.calls.filter(([, key]) => key === 'syncDownloadPrepare');
  expect(prepared.map(([, , params]) => params)).toEqual([[0], [50]]);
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
