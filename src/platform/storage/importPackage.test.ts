/*
 * Runs package imports and exports against the real database engine over a disk in memory. Small
 * databases are built as bytes, zipped, written to the storage's files and then imported over the
 * data in use. A fresh disk with a first imported package stands ready before each test, and the
 * helpers and tests share it through `disk` and `storage`. Opening a second storage on the same
 * disk acts as a restart and shows what was really saved. Refused imports are judged by their
 * error and by the old rows, which must still be there.
 */
import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { unzipSync, zipSync } from 'fflate';
import { beforeEach, describe, expect, test } from 'vitest';
import { MemoryDisk, memoryStorage } from './memoryStorage.ts';
import type { SelectedRow } from './packedRows.ts';
import type { Storage } from './Storage.ts';

const PACKAGE = 'sync/download.zip';
/**
 * Ends with a semicolon, so that tests can put more SQL directly behind it.
 */
const MASTER = 'CREATE TABLE sysVersion (Version TEXT); CREATE TABLE bfrdItem (ItemID NUMERIC);';
/** The size of a page of the engine's files. */
const PAGE = 8192;
/**
 * The date has the form of `_InsertDate`, and the day itself is kept: an uploaded invoice of
 * 20260307 comes over, one of 20260101 does not.
 */
const KEEP = { useUploadData: true, keepFrom: 20260307 };

/**
 * The database lives only in memory, so its bytes have to be taken before it is closed.
 */
async function database(sql: string): Promise<Uint8Array<ArrayBuffer>> {
  const { oo1, capi } = await sqlite3InitModule();
  const db = new oo1.DB(':memory:');
  db.exec(sql);
  const bytes = capi.sqlite3_js_db_export(db) as Uint8Array<ArrayBuffer>;
  db.close();
  return bytes;
}
const archive = (content: Uint8Array, level: 0 | 6 = 6) => zipSync({ 'KyData.db': content }, { level });

/**
 * Answers one flat list, row by row: two rows of two columns become four entries. It takes a
 * single statement, and rolls back so that reading leaves nothing to commit.
 */
async function rows(storage: Storage, sql: string) {
  const [result] = await storage.run([{ sql, rows: true }]);
  await storage.rollback();
  return (result as SelectedRow[]).flatMap(Object.values);
}

let disk: MemoryDisk;
let storage: Storage;

/**
 * Tests that open the disk again count on the commit: they read what was saved, not what this
 * connection holds.
 */
const execute = async (...statements: string[]) => {
  await storage.run(statements.map((sql) => ({ sql })));
  await storage.commit([]);
};

// Item 1 marks the data in use. A refused package must leave exactly this row.
beforeEach(async () => {
  disk = new MemoryDisk();
  storage = await memoryStorage(disk);
  await storage.files.write(PACKAGE, archive(await database(`${MASTER} INSERT INTO bfrdItem VALUES (1)`)));
  await storage.importPackage(PACKAGE, KEEP);
});

test.each([0, 6] as const)(
  'a package takes the place of the data in use, at compression %i',
  async (level) => {
    // The numbers 1 to 50000 add up to 50000 * 50001 / 2 = 1250025000. An item left over from the
    // first package would make the count 50001.
    const content = await database(`${MASTER}
    WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 50000) INSERT INTO bfrdItem SELECT i FROM n`);
    await storage.files.write(PACKAGE, archive(content, level));
    await storage.importPackage(PACKAGE, KEEP);
    for (const now of [storage, await memoryStorage(disk)]) {
      expect(await rows(now, 'SELECT count(*), sum(ItemID) FROM bfrdItem')).toEqual([50000, 1250025000]);
    }
  },
);

describe('rows that were made on the device', () => {
  const INVOICES = `CREATE TABLE bfruInvoice (Id INTEGER PRIMARY KEY AUTOINCREMENT,
    _InsertDate INTEGER DEFAULT (strftime('%Y%m%d','now')), _IsUploaded INTEGER DEFAULT 0, Number TEXT, Note TEXT DEFAULT 'none')`;

  // Runs after the outer `beforeEach`, on its imported data. The invoices get the Ids 1 to 5;
  // deleting 5 leaves the AUTOINCREMENT counter at 5 while the highest row is 4.
  beforeEach(async () => {
    await execute(
      INVOICES,
      `INSERT INTO bfruInvoice (_InsertDate, _IsUploaded, Number) VALUES
        (20260101, 1, 'old'), (20260101, 0, 'waiting'), (20260101, 2, 'in a batch'), (20260307, 1, 'recent'), (20260307, 1, 'last')`,
      `DELETE FROM bfruInvoice WHERE Number = 'last'`,
      'CREATE TABLE sysSyncUpdate (Id INTEGER PRIMARY KEY AUTOINCREMENT, SyncUpdateID TEXT, SyncUpdateStatusID NUMERIC)',
      `INSERT INTO sysSyncUpdate (SyncUpdateID, SyncUpdateStatusID) VALUES ('done', 3), ('sent', 2), ('new', 1)`,
    );
  });

  test.each([
    ['has the same table', INVOICES],
    ['does not have the table', ''],
    [
      'has the table with other columns and with rows',
      `
      CREATE TABLE bfruinvoice (Total NUMERIC, Number TEXT, Id INTEGER PRIMARY KEY AUTOINCREMENT, _IsUploaded INTEGER);
      INSERT INTO bfruinvoice (Number, _IsUploaded) VALUES ('from the company', 1)`,
    ],
  ])('go over to a package that %s', async (_, tables) => {
    // The expected rows are the same for all three packages. In the last one the table's name
    // differs in case, `Note` is missing and a row is there already: the device's columns and rows
    // must win.
    await storage.files.write(PACKAGE, archive(await database(MASTER + tables)));
    await storage.importPackage(PACKAGE, KEEP);
    // Only Id 1 is gone, being uploaded and older than `keepFrom`. Ids 2 and 3 are as old but do
    // not have `_IsUploaded` 1, and 4 is from the first day that is kept.
    expect(await rows(storage, 'SELECT Id, Number, _IsUploaded, Note FROM bfruInvoice ORDER BY Id')).toEqual([
      2,
      'waiting',
      0,
      'none',
      3,
      'in a batch',
      2,
      'none',
      4,
      'recent',
      1,
      'none',
    ]);
    expect(await rows(storage, 'SELECT SyncUpdateID FROM sysSyncUpdate ORDER BY Id')).toEqual([
      'done',
      'sent',
      'new',
    ]);
    // The highest invoice that came over is 4, so counting on from the rows would give 5. The
    // counter has to come over too.
    await execute(`INSERT INTO bfruInvoice (Number) VALUES ('next')`);
    // The company knows number 5 as another invoice.
    expect(await rows(storage, `SELECT Id FROM bfruInvoice WHERE Number = 'next'`)).toEqual([6]);
  });

  test('stay behind when the device has not been connected before', async () => {
    await storage.importPackage(PACKAGE, { ...KEEP, useUploadData: false });
    expect(await rows(storage, `SELECT name FROM sqlite_master WHERE name LIKE 'bfru%'`)).toEqual([]);
  });

  test.each([
    ['all that there are', undefined, ['old', 'waiting', 'in a batch', 'recent']],
    ['those that are named', { bfruInvoice: { f: ['Id', 'Number'], d: [[2, 'waiting']] } }, ['waiting']],
  ])('leave in a package: %s', async (_, chosen, expected) => {
    await storage.exportPackage('sync/out.zip', chosen);
    // The archive's first entry is taken, whatever its name.
    const [content] = Object.values(unzipSync((await storage.files.read('sync/out.zip'))!));
    const { oo1, capi, wasm } = await sqlite3InitModule();
    const db = new oo1.DB();
    // Deserializing takes a pointer, so the bytes go into the engine's own memory first. Both
    // sizes are the content's length: enough for reading, with no room to grow.
    const bytes = wasm.allocFromTypedArray(content!);
    capi.sqlite3_deserialize(db.pointer!, 'main', bytes, content!.length, content!.length, 0);
    expect(db.selectValues('SELECT Number FROM bfruInvoice ORDER BY Id')).toEqual(expected);
    db.close();
  });
});

describe('the data in use stay when', () => {
  // A function, since building a database is asynchronous and the table of cases is made before
  // any test runs.
  const whole = async () => archive(await database(MASTER));
  // Cutting 100 bytes takes the zip's directory at the end, 77 bytes for this one entry, and some
  // of the content. The next case changes a single bit and keeps the length.
  test.each([
    ['the package is cut off', async () => (await whole()).slice(0, -100), 'damagedPackage'],
    [
      'the package is damaged',
      async () => (await whole()).map((byte, i) => (i === 200 ? byte ^ 1 : byte)),
      'damagedPackage',
    ],
    [
      'the package is an error page',
      async () => new TextEncoder().encode('<html>502</html>'),
      'damagedPackage',
    ],
    [
      'something else is inside',
      async () => archive(new TextEncoder().encode('{"success": false}')),
      'foreignPackage',
    ],
    [
      'another database is inside',
      async () => archive(await database('CREATE TABLE Songs (Title)')),
      'foreignPackage',
    ],
    [
      'a trigger is inside',
      async () =>
        archive(
          await database(
            `${MASTER} CREATE TRIGGER t AFTER INSERT ON bfrdItem BEGIN DELETE FROM sysVersion; END`,
          ),
        ),
      'foreignPackage',
    ],
    [
      'a view is inside',
      async () => archive(await database(`${MASTER} CREATE VIEW bfrdCustomer AS SELECT * FROM bfrdItem`)),
      'foreignPackage',
    ],
  ])('%s', async (_, content, message) => {
    await storage.files.write(PACKAGE, await content());
    await expect(storage.importPackage(PACKAGE, KEEP)).rejects.toThrow(message);
    expect(await rows(storage, 'SELECT ItemID FROM bfrdItem')).toEqual([1]);
    expect(await rows(await memoryStorage(disk), 'SELECT ItemID FROM bfrdItem')).toEqual([1]);
  });

  test('any page of the database was damaged before it was packed', async () => {
    const content = await database(`${MASTER} CREATE INDEX ByItem ON bfrdItem (ItemID);
      WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 5000) INSERT INTO bfrdItem SELECT i FROM n`);
    const pages = content.length / PAGE;
    expect(pages).toBeGreaterThan(15);
    // The zip is made after the damage, so its checksum fits and only the database itself can give
    // the damage away. Page 0 holds the header by which SQLite knows its files; without it the
    // content counts as foreign.
    for (let page = 0; page < pages; page++) {
      const damaged = content.slice();
      damaged.fill(0xa5, page * PAGE, (page + 1) * PAGE);
      await storage.files.write(PACKAGE, archive(damaged, 0));
      await expect(storage.importPackage(PACKAGE, KEEP)).rejects.toThrow(
        page === 0 ? 'foreignPackage' : 'damagedPackage',
      );
    }
    expect(await rows(storage, 'SELECT ItemID FROM bfrdItem')).toEqual([1]);
  });

  test('the device is full', async () => {
    // Only the blocks of the databases go through `save`. The package itself is written to
    // `disk.files`, so the failure comes in the import and not before.
    const { save } = disk;
    disk.save = async () => {
      throw new DOMException('No room', 'QuotaExceededError');
    };
    await storage.files.write(PACKAGE, archive(await database(MASTER)));
    await expect(storage.importPackage(PACKAGE, KEEP)).rejects.toThrow('storageFull');
    disk.save = save;
    expect(await rows(storage, 'SELECT ItemID FROM bfrdItem')).toEqual([1]);
    // Once there is room, the failed import must not hinder later commits: the new row has to
    // survive a restart.
    await execute('INSERT INTO bfrdItem VALUES (2)');
    expect(await rows(await memoryStorage(disk), 'SELECT ItemID FROM bfrdItem')).toEqual([1, 2]);
  });
});

test('a database with pages that were never written can be read after a restart', async () => {
  await execute('CREATE TABLE Old (v)', 'CREATE TABLE Large (v)', 'CREATE TABLE Small (v)');
  // Pages at the end that are free again before the commit leave a gap in the file.
  for (const spare of ['', 'CREATE TABLE Spare1 (v)', 'CREATE TABLE Spare2 (v)', 'CREATE TABLE Spare3 (v)']) {
    // The pass before has dropped `Old`, so it is made again. One more table each time shifts
    // where the free pages lie.
    if (spare) await execute(spare, 'CREATE TABLE Old (v)');
    // At 8192 bytes a page, the large text needs more than four pages and the small one more than
    // one. Both are written, and the large one's pages freed, before the single commit.
    await execute(
      `INSERT INTO Large VALUES ('${'x'.repeat(40_000)}')`,
      `INSERT INTO Small VALUES ('${'y'.repeat(9_000)}')`,
      'DROP TABLE Old',
      'DELETE FROM Large',
    );
    expect(await rows(await memoryStorage(disk), 'PRAGMA integrity_check')).toEqual(['ok']);
  }
});
