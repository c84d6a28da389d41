import { beforeEach, describe, expect, test } from 'vitest';
import type { App } from '../app.ts';
import { MemoryDisk, memoryStorage } from '../platform/storage/memoryStorage.ts';
import { DataController } from './DataController.ts';
import type { Transaction } from './database/Transaction.ts';
import { sql } from './sql.ts';
import { catalogue } from './tables/catalogue.ts';
import { int, table } from './tables/table.ts';

const NOTES = sql<{ Note: string }>`SELECT Note FROM Notes ORDER BY rowid`;

let disk: MemoryDisk;
let data: DataController;

const start = async (from: MemoryDisk) =>
  new DataController({ platform: { storage: await memoryStorage(from) } } as App);
const note = (tx: Transaction, Note: string) => tx.insertData({ Notes: [{ Note }] });
const notes = async (of = data) => (await of.transaction((tx) => tx.getData(NOTES))).map((row) => row.Note);
const anotherTurn = () => new Promise((resolve) => setTimeout(resolve, 1));

beforeEach(async () => {
  disk = new MemoryDisk();
  data = await start(disk);
  await data.transaction((tx) => tx.executeSql('CREATE TABLE Notes (Note TEXT, Count NUMERIC)'));
});

test('no table is defined twice: one definition would lack the columns of the other', () => {
  const subject = { a: table('bfrdA', { A: int }), b: table('bfrdB', { B: int }) };
  expect(catalogue([subject]).tables).toHaveLength(2);
  expect(() => catalogue([subject, { other: table('bfrda', { C: int }) }])).toThrow('bfrda is defined twice');
});

test('queries find what is written in another way', async () => {
  await data.transaction((tx) => note(tx, 'بقالة الأمل ٢٣'));
  const found = sql<{ Note: string }, [string]>`SELECT Note FROM Notes WHERE instr(fold(Note), fold(?))`;
  const find = (text: string) => data.transaction((tx) => tx.getData(found, text));
  expect([await find('الامل 23'), await find('سمك')]).toEqual([[{ Note: 'بقالة الأمل ٢٣' }], []]);
});

describe('rows that are kept', () => {
  const kept = () => data.transaction((tx) => tx.getKept(NOTES));

  test.each<[string, (tx: Transaction) => Promise<unknown>]>([
    ['a row is inserted', (tx) => note(tx, 'new')],
    ['a row is changed', (tx) => tx.updateData({ Notes: [{ pk: { Note: 'old' }, dt: { Note: 'new' } }] })],
    ['a query writes', (tx) => tx.getData({ text: "UPDATE notes SET Note = 'new' RETURNING Note" })],
    ['the table is made anew', (tx) => tx.executeSql('ALTER TABLE Notes RENAME COLUMN Note TO Old')],
  ])('are read once, and anew when %s', async (_, write) => {
    await data.transaction(async (tx) => {
      await tx.executeSql('CREATE TABLE Others (Count NUMERIC)');
      await note(tx, 'old');
    });
    const rows = await kept();
    await data.transaction((tx) => tx.insertData({ Others: [{ Count: 1 }] }));
    expect(await kept()).toBe(rows);
    await data.transaction(write);
    expect(await kept().catch(() => 'no such column')).not.toEqual(rows);
  });

  test('are read anew after a download', async () => {
    const storage = await memoryStorage(disk);
    storage.importPackage = async () => {};
    data = new DataController({ platform: { storage } } as App);
    const rows = await kept();
    await data.importPackage('package.zip', { useUploadData: true, keepFrom: 0 });
    expect(await kept()).not.toBe(rows);
  });

  test('are not those that a transaction has taken back', async () => {
    const undone = data.transaction(async (tx) => {
      await note(tx, 'lost');
      await tx.getKept(NOTES);
      throw new Error('refused');
    });
    await expect(undone).rejects.toThrow('refused');
    expect(await kept()).toEqual([]);
  });

  test('are only so many', async () => {
    await data.transaction((tx) =>
      tx.executeEach('INSERT INTO Notes (Count) VALUES (?)', Array(9000).fill([1])),
    );
    const read = (least: number) =>
      data.transaction((tx) =>
        tx.getKept(sql<object, [number]>`SELECT Count FROM Notes WHERE Count >= ?`, least),
      );
    const [first, second] = [await read(0), await read(1)];
    expect([await read(0), await read(1)]).toEqual([first, second]);
    await read(-1);
    const again = await read(1);
    expect([again === second, (await read(0)) === first]).toEqual([true, false]);
  });
});

describe('transaction', () => {
  test('transactions run one after another, and each sees what those before it have written', async () => {
    const slow = data.transaction(async (tx) => {
      await note(tx, 'first');
      await note(tx, 'second');
      return tx.getData(NOTES);
    });
    const quick = data.transaction((tx) => tx.getData(NOTES));
    expect([(await slow).length, (await quick).length]).toEqual([2, 2]);
  });

  test.each([
    [
      'the work throws',
      async (tx: Transaction) => {
        await note(tx, 'lost');
        throw new Error('refused');
      },
      'refused',
    ],
    [
      'a statement fails, though the work catches it',
      async (tx: Transaction) => {
        await note(tx, 'lost');
        await tx.executeSql('INSERT INTO Missing VALUES (1)').catch(() => {});
      },
      'no such table: Missing',
    ],
    [
      'a statement fails that nobody waits for',
      async (tx: Transaction) => {
        void tx.insertData({ Missing: [{ Note: 'x' }] });
        void note(tx, 'lost');
      },
      'no such table: Missing',
    ],
    [
      'it waits for a timer',
      async (tx: Transaction) => {
        await note(tx, 'lost');
        await anotherTurn();
        await anotherTurn();
      },
      'waited for something other',
    ],
    [
      'it waits for a dialog before its first statement',
      () => new Promise(() => {}),
      'waited for something other',
    ],
    [
      'it opens another one and waits for it',
      async (tx: Transaction) => {
        await note(tx, 'lost');
        await data.transaction((inner) => note(inner, 'inner'));
      },
      'waited for something other',
    ],
  ])('is rolled back when %s', async (_, work, message) => {
    await expect(data.transaction(work)).rejects.toThrow(message);
    expect(await notes()).not.toContain('lost');
  });

  test('work that goes on after its transaction was given up reaches nothing', async () => {
    let late: Promise<unknown> | undefined;
    await data
      .transaction(async (tx) => {
        await anotherTurn();
        await anotherTurn();
        late = note(tx, 'late');
        await late;
      })
      .catch(() => {});
    await anotherTurn();
    await anotherTurn();
    await expect(late).rejects.toThrow('has ended');
    expect(await notes()).toEqual([]);
  });

  test('settings change with the rows of their transaction, or not at all', async () => {
    data.settings.setSetting('alone', 1);
    await expect(
      data.transaction((tx) => {
        tx.setSetting('serial', 7);
        throw new Error('refused');
      }),
    ).rejects.toThrow();
    expect([data.settings.getIntSetting('serial'), data.settings.getIntSetting('alone')]).toEqual([
      undefined,
      1,
    ]);

    await data.transaction(async (tx) => {
      await note(tx, 'INV00007');
      tx.setSetting('serial', 8);
    });
    // The app dies here.
    const restarted = await start(new MemoryDisk(disk));
    expect(await notes(restarted)).toEqual(['INV00007']);
    expect([restarted.settings.getIntSetting('serial'), restarted.settings.getIntSetting('alone')]).toEqual([
      8, 1,
    ]);
  });

  test('a commit that the device cannot store changes nothing', async () => {
    const save = disk.save;
    disk.save = async () => {
      throw new Error('full');
    };
    await expect(
      data.transaction(async (tx) => {
        tx.setSetting('serial', 8);
        await note(tx, 'lost');
      }),
    ).rejects.toThrow('full');
    disk.save = save;
    await data.transaction((tx) => note(tx, 'kept'));
    expect([await notes(), await notes(await start(disk))]).toEqual([['kept'], ['kept']]);
    expect(data.settings.getSetting('serial')).toBeUndefined();
  });

  test('a full device can still be read, with settings that wait for room', async () => {
    const save = disk.save;
    disk.save = async () => {
      throw new Error('full');
    };
    data.settings.setSetting('level', 3);
    expect([await notes(), await notes()]).toEqual([[], []]);
    await expect(data.saveSettings()).rejects.toThrow('full');
    disk.save = save;
    await data.saveSettings();
    expect((await start(new MemoryDisk(disk))).settings.getIntSetting('level')).toBe(3);
  });

  test('a setting changed during a commit keeps its last value, whether the commit succeeds or not', async () => {
    const save = disk.save;
    const commitWhileChanging = (isStored: boolean) => {
      disk.save = async (changes) => {
        disk.save = save;
        data.settings.setSetting('level', isStored ? 3 : 5);
        if (!isStored) throw new Error('full');
        await save.call(disk, changes);
      };
      return data.transaction((tx) => tx.setSetting('level', 4));
    };
    await commitWhileChanging(true);
    expect(data.settings.getIntSetting('level')).toBe(3);
    await expect(commitWhileChanging(false)).rejects.toThrow('full');
    await data.saveSettings();
    expect((await start(new MemoryDisk(disk))).settings.getIntSetting('level')).toBe(5);
  });

  test('changed settings are stored soon, without a transaction', async () => {
    data.settings.setSetting('LangCode', 'ar');
    await anotherTurn();
    await anotherTurn();
    expect((await start(new MemoryDisk(disk))).settings.getSetting('LangCode')).toBe('ar');
  });
});

describe('rows', () => {
  const COUNTS = sql<{ Note: string; Count: number | null }>`SELECT Note, Count FROM Notes ORDER BY rowid`;

  test('are written and read by the names of their columns', async () => {
    const read = await data.transaction(async (tx) => {
      await tx.insertData({
        Notes: [
          { Note: 'a', Count: 1 },
          { Count: 2.5, Note: 'b' },
          { Note: 'ج', Count: null },
        ],
        Empty: [],
      });
      await tx.updateData({
        Notes: [
          { pk: { Note: 'a' }, dt: { Count: 10 } },
          { pk: { Note: 'b' }, dt: { Note: 'B' } },
        ],
      });
      await tx.deleteData({ Notes: { Note: 'ج', Count: 3 } });
      return {
        rows: await tx.getData(COUNTS),
        first: await tx.getRecord(COUNTS),
        byNote: (await tx.getHash('Note', COUNTS)).get('B'),
        store: (await tx.getStore(COUNTS))?.count,
        none: await tx.getStore(sql<{ One: number }>`SELECT 1 AS One WHERE 0`),
      };
    });
    expect(read).toEqual({
      rows: [
        { Note: 'a', Count: 10 },
        { Note: 'B', Count: 2.5 },
        { Note: 'ج', Count: null },
      ],
      first: { Note: 'a', Count: 10 },
      byNote: { Note: 'B', Count: 2.5 },
      store: 3,
      none: undefined,
    });
  });

  test('what is empty is found by null', async () => {
    await data.transaction(async (tx) => {
      await tx.insertData({ Notes: [1, null, null].map((Count, index) => ({ Note: `${index}`, Count })) });
      await tx.updateData({ Notes: [{ pk: { Note: '1', Count: null }, dt: { Count: 2 } }] });
      await tx.deleteData({ Notes: { Count: null } });
      expect(await tx.getData(COUNTS)).toMatchObject([{ Count: 1 }, { Count: 2 }]);
    });
  });

  test('an update without a key changes every row', async () => {
    await data.transaction(async (tx) => {
      await tx.executeEach('INSERT INTO Notes (Note) VALUES (?)', [['a'], ['b']]);
      await tx.updateData({ Notes: [{ pk: {}, dt: { Note: 'same' } }] });
    });
    expect(await notes()).toEqual(['same', 'same']);
  });

  test('whole numbers that JavaScript would round are read as texts', async () => {
    const read = await data.transaction((tx) =>
      tx.getRecord(sql`SELECT 20260307120000123 AS Big, 9007199254740991 AS Safe`),
    );
    expect(read).toEqual({ Big: '20260307120000123', Safe: 9007199254740991 });
  });

  test.each([
    ['a date', { Note: new Date(0) }, 'a Date'],
    ['no value', { Note: undefined }, 'undefined'],
    ['no number', { Note: Number.NaN }, 'NaN'],
    ['SQL as a name', { 'Note) VALUES (1); --': 1 }, 'Not a name'],
  ])('%s is refused with a reason', async (_, row, message) => {
    await expect(data.transaction((tx) => tx.insertData({ Notes: [row] }))).rejects.toThrow(message);
  });

  test('rows of one table with different columns are refused', async () => {
    const save = data.transaction((tx) => tx.insertData({ Notes: [{ Note: 'a' }, { Note: 'b', Count: 1 }] }));
    await expect(save).rejects.toThrow('columns of the first');
    expect(await notes()).toEqual([]);
  });
});

test.each([
  [{ SyncUpdateID: 'x', SyncUpdateStatusID: 1 }, undefined],
  [{ SyncUpdateStatusID: '2' }, undefined],
  [{ SyncUpdateStatusID: 1.5 }, 'SyncUpdateStatusID'],
  [{ SyncUpdateStatusID: 'sent' }, 'SyncUpdateStatusID'],
  [{ SyncUpdateID: null }, 'SyncUpdateID'],
  [{ SyncUpdateID: undefined }, 'SyncUpdateID'],
  [{ SyncUpdateID: 'x', Unknown: 1 }, 'Unknown'],
  [{ SyncUpdateID: 'x', _IsUploaded: 0 }, undefined],
])('checkData of %o names %s', (row, columnName) => {
  expect(data.checkData({ sysSyncUpdate: [row] })?.columnName).toBe(columnName);
});

describe('checkDatabaseStructure', () => {
  const COLUMNS = sql<{ name: string }, [table: string]>`SELECT name FROM pragma_table_info(?)`;
  const columnsOf = async (table: string) =>
    (await data.transaction((tx) => tx.getData(COLUMNS, table))).map(({ name }) => name);

  test('makes all tables on a device without data', async () => {
    expect(await data.checkDatabaseStructure()).toEqual({ ok: true });
    expect((await columnsOf('bfruInvoiceHeader')).slice(0, 3)).toEqual(['Id', '_InsertDate', '_IsUploaded']);
    const read = await data.transaction((tx) => tx.getData(sql`SELECT Version FROM sysVersion`));
    expect(read).toEqual([{ Version: data.getVersion() }]);
  });

  test.each([
    ['of an older version gets', `UPDATE sysVersion SET Version = 'older'`, true],
    ['of this version does not get', 'SELECT 1', false],
    ['that does not tell its version does not get', 'DELETE FROM sysVersion', false],
  ])('a database %s a missing column, though its name is part of another', async (_, version, isAdded) => {
    await data.checkDatabaseStructure();
    await data.transaction(async (tx) => {
      await tx.executeSql('DROP TABLE bfruInvoiceHeader');
      await tx.executeSql('CREATE TABLE bfruInvoiceHeader (_IsUploaded INTEGER, OldInvoiceNumber TEXT)');
      await tx.executeSql(`INSERT INTO bfruInvoiceHeader VALUES (2, 'INV1')`);
      await tx.executeSql(version);
    });
    await data.checkDatabaseStructure();
    expect((await columnsOf('bfruInvoiceHeader')).includes('InvoiceNumber')).toBe(isAdded);
    const kept = await data.transaction((tx) =>
      tx.getRecord(sql`SELECT _IsUploaded, OldInvoiceNumber FROM bfruInvoiceHeader`),
    );
    expect(kept).toEqual({ _IsUploaded: 2, OldInvoiceNumber: 'INV1' });
  });
});

test('a store is put in the order that people read: capitals do not matter, and numbers are numbers', () => {
  const store = data.createStore(['b2', 'B10', 'a'].map((name) => ({ name })));
  store.sortData('name', 'ASC');
  expect(store.rows.map(({ name }) => name)).toEqual(['a', 'b2', 'B10']);
  store.sortData('name', 'DESC');
  expect(store.rows.map(({ name }) => name)).toEqual(['B10', 'b2', 'a']);
});

test('a copied store has records of its own', () => {
  const store = data.createStore([{ a: 1 }]);
  data.copyStore(store).getAt(0)!.a = 2;
  expect(store.rows).toEqual([{ a: 1 }]);
});

test('the object store keeps what it was given, across a restart', async () => {
  const record = { POSINV: 'POSINV', data: [1] };
  await data.objects.put('InProcessInvoices', record);
  record.data.push(2);
  const restarted = await start(new MemoryDisk(disk));
  expect(await restarted.objects.get('InProcessInvoices', 'POSINV')).toEqual({ POSINV: 'POSINV', data: [1] });
  await restarted.objects.delete('InProcessInvoices', 'POSINV');
  expect(await restarted.objects.get('InProcessInvoices', 'POSINV')).toBeUndefined();
});
