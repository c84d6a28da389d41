import { beforeEach, describe, expect, test } from 'vitest';
import type { App } from '../app.ts';
import { MemoryDisk, memoryStorage } from '../platform/storage/memory.ts';
import { DataController } from './DataController.ts';
import type { Transaction } from './database/types.ts';
import { sql } from './sql.ts';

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
    ['the work throws', async (tx: Transaction) => { await note(tx, 'lost'); throw new Error('refused'); }, 'refused'],
    ['a statement fails, though the work catches it', async (tx: Transaction) => {
      await note(tx, 'lost');
      await tx.executeSql('INSERT INTO Missing VALUES (1)').catch(() => {});
    }, 'no such table: Missing'],
    ['a statement fails that nobody waits for', async (tx: Transaction) => {
      void tx.insertData({ Missing: [{ Note: 'x' }] });
      void note(tx, 'lost');
    }, 'no such table: Missing'],
    ['it waits for a timer', async (tx: Transaction) => { await note(tx, 'lost'); await anotherTurn(); await anotherTurn(); }, 'waited for something other'],
    ['it waits for a dialog before its first statement', () => new Promise(() => {}), 'waited for something other'],
    ['it opens another one and waits for it', async (tx: Transaction) => {
      await note(tx, 'lost');
      await data.transaction((inner) => note(inner, 'inner'));
    }, 'waited for something other'],
  ])('is rolled back when %s', async (_, work, message) => {
    await expect(data.transaction(work)).rejects.toThrow(message);
    expect(await notes()).not.toContain('lost');
  });

  test('work that goes on after its transaction was given up reaches nothing', async () => {
    let late: Promise<unknown> | undefined;
    await data.transaction(async (tx) => {
      await anotherTurn();
      await anotherTurn();
      late = note(tx, 'late');
      await late;
    }).catch(() => {});
    await anotherTurn();
    await anotherTurn();
    await expect(late).rejects.toThrow('has ended');
    expect(await notes()).toEqual([]);
  });

  test('settings change with the rows of their transaction, or not at all', async () => {
    data.settings.setSetting('alone', 1);
    await expect(data.transaction((tx) => {
      tx.setSetting('serial', 7);
      throw new Error('refused');
    })).rejects.toThrow();
    expect([data.settings.getIntSetting('serial'), data.settings.getIntSetting('alone')]).toEqual([undefined, 1]);

    await data.transaction(async (tx) => {
      await note(tx, 'INV00007');
      tx.setSetting('serial', 8);
    });
    // The app dies here.
    const restarted = await start(new MemoryDisk(disk));
    expect(await notes(restarted)).toEqual(['INV00007']);
    expect([restarted.settings.getIntSetting('serial'), restarted.settings.getIntSetting('alone')]).toEqual([8, 1]);
  });

  test('a commit that the device cannot store changes nothing', async () => {
    const save = disk.save;
    disk.save = async () => { throw new Error('full'); };
    await expect(data.transaction(async (tx) => {
      tx.setSetting('serial', 8);
      await note(tx, 'lost');
    })).rejects.toThrow('full');
    disk.save = save;
    await data.transaction((tx) => note(tx, 'kept'));
    expect([await notes(), await notes(await start(disk))]).toEqual([['kept'], ['kept']]);
    expect(data.settings.getSetting('serial')).toBeUndefined();
  });

  test('changed settings are stored soon, without a transaction', async () => {
    data.settings.setSetting('LangCode', 'ar');
    await anotherTurn();
    await anotherTurn();
    expect((await start(new MemoryDisk(disk))).settings.getSetting('LangCode')).toBe('ar');
  });
});
