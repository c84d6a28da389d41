/*
 * Checks that voucher numbers are formatted as configured and that none is given out twice, by
 * saving documents in a started app and comparing the numbers they got. Most tests go through
 * `save`, which reads a number and commits it in one transaction. Between saves they download the
 * company's data again, which puts the old serial back into the numbering record, so the next
 * number is right only if the device's own mark has survived. The fixtures make this easy to
 * follow: the cash series begins at 7 and the credit series at 90.
 */
import { describe, expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { App } from '../../app.ts';
import type { OwnerVou } from '../../data/tables/vouchers.ts';
import { MemoryDisk } from '../../platform/storage/memoryStorage.ts';
import { download, settings, startRules } from '../product/testRules.ts';

/**
 * `CurrentSerial` is the next serial to give out, not the last one used. The overrides in `more`
 * are spread last, so they win over the defaults.
 */
const record = (
  VouTypeCode: string,
  VouTypeID: number,
  CurrentSerial: number,
  more: Partial<OwnerVou> = {},
) => ({
  VouTypeCode,
  VouTypeID,
  CurrentSerial,
  VouPrefix: null,
  VouTypeBarcodeID: 1,
  VouTypeNameLan1: VouTypeCode.toLowerCase(),
  ...more,
});
const cash = record('CASHINV', 4, 7, { VouPrefix: 'INV' });
const credit = record('CREDITINV', 5, 90, { VouPrefix: 'CR' });
/**
 * With a serial length of 5, the first cash number is INV00007. Tests that bring their own
 * settings without a length get INV7.
 */
const company = (...bfrdOwnerVou: object[]) => ({
  bfrdOwnerVou,
  bfrdSetting: settings({ VouSerialLength: 5 }),
});

/** Saves a document and answers its number. */
const save = (app: App, code: string, lineOfBusiness?: number) =>
  app.data.transaction(async (tx) => {
    // A refusal comes back as its message, so a test can compare it just like a number.
    const numbered = await app.tolka.getOwnerVou(tx, code, lineOfBusiness);
    if (!numbered.ok) return numbered.message;
    // The line of business has no effect here: for a voucher object, `incOwnerVou` takes the
    // series from the object's own LOBID.
    await app.tolka.incOwnerVou(tx, numbered.vou, lineOfBusiness);
    return numbered.vou.VouNumber;
  });

describe('the number', () => {
  // The cash record has type 4 and the owner is 31. Mode 2 appends the type to the serial, 12 and
  // 4 giving 124; mode 3 appends the owner too, giving 12431. Mode 4 has no rule of its own and
  // falls back to the bare serial. In the last row a serial of seven digits passes a length of 5
  // uncut, as padding only ever adds.
  test.each([
    [1, 5, 7, 'INV00007', '7'],
    [2, 0, 12, 'INV12', '124'],
    [3, 1, 12, 'INV12', '12431'],
    [4, 5, 1234567, 'INV1234567', '1234567'],
  ])(
    'barcode mode %i, length %i',
    async (VouTypeBarcodeID, VouSerialLength, CurrentSerial, number, barcode) => {
      const app = await startRules({
        bfrdOwnerVou: [{ ...cash, VouTypeBarcodeID, CurrentSerial }],
        bfrdSetting: settings({ VouSerialLength }),
      });
      // Only barcode mode 3 reads this setting.
      app.core.setSetting('ownerId', 31);
      const numbered = await app.data.transaction((tx) => app.tolka.getOwnerVou(tx, 'CASHINV'));
      expect(numbered).toMatchObject({
        vou: {
          VouNumber: number,
          VouBarcode: barcode,
          VouSerial: String(CurrentSerial),
          VouTypeNameLan1: 'cashinv',
        },
      });
    },
  );

  test('of a kind that the salesman may not make', async () => {
    const app = await startRules(company(cash));
    expect(await save(app, 'RECEIPT')).toBe('VouNotFound');
    // A bare code makes `incOwnerVou` look up the record itself, and it hands the failure on
    // instead of throwing.
    const answer = await app.data.transaction((tx) => app.tolka.incOwnerVou(tx, 'RECEIPT'));
    expect(answer).toEqual({ ok: false, message: 'VouNotFound' });
  });
});

describe('no number comes twice', () => {
  test('after a download that brings back an old serial, in an app that was killed before', async () => {
    const disk = new MemoryDisk();
    const app = await startRules(company(cash), disk);
    expect([await save(app, 'CASHINV'), await save(app, 'CASHINV')]).toEqual(['INV00007', 'INV00008']);

    // The new app starts from what the first disk holds, and the company sends serial 7 again. The
    // stored mark is 9 after two saves, and the higher of the two counts.
    const restarted = await startRules(company(cash), new MemoryDisk(disk));
    expect(await save(restarted, 'CASHINV')).toBe('INV00009');
    // The mark is 10 by now, so here the company's 20 is the higher one: the company can move a
    // series forward, not back.
    await download(restarted, company({ ...cash, CurrentSerial: 20 }));
    expect(await save(restarted, 'CASHINV')).toBe('INV00020');
  });

  // The save takes 7 and leaves the mark at 8. The two bare commits take 8 and 9, each reading the
  // mark that the one before it raised in the same transaction, so 10 is next although both
  // downloads bring 7.
  test('after commits by bare code', async () => {
    const app = await startRules(company(cash));
    await save(app, 'CASHINV');
    await download(app, company(cash));
    await app.data.transaction(async (tx) => {
      await app.tolka.incOwnerVou(tx, 'CASHINV');
      await app.tolka.incOwnerVou(tx, 'CASHINV');
    });
    await download(app, company(cash));
    expect(await save(app, 'CASHINV')).toBe('INV00010');
  });

  test('after a save that failed: its number is still free', async () => {
    const app = await startRules(company(cash));
    const failing = app.data.transaction(async (tx) => {
      // Record and mark are both raised before the error, and both have to roll back with the
      // transaction; if either stayed raised, the next save would get INV00008.
      await app.tolka.incOwnerVou(tx, 'CASHINV');
      throw new Error('disk full');
    });
    await expect(failing).rejects.toThrow('disk full');
    expect(await save(app, 'CASHINV')).toBe('INV00007');
  });

  test('when one save takes two numbers and commits the second one first', async () => {
    const app = await startRules(company(cash));
    await app.data.transaction(async (tx) => {
      const first = await app.tolka.getOwnerVou(tx, 'CASHINV');
      if (!first.ok) throw new Error(first.message);
      // The next voucher is worked out from the first one alone, so nothing is reserved until it
      // is committed.
      const second = app.tolka.getNextOwnerVou(first.vou);
      expect(second).toMatchObject({
        VouNumber: 'INV00008',
        VouSerial: '8',
        VouBarcode: '8',
        VouDocument: '8',
      });
      // Committing 8 sets the mark to 9. Committing 7 afterwards, even twice, asks for 8 and
      // changes nothing, because marks and records are raised to a maximum and not simply
      // overwritten.
      await app.tolka.incOwnerVou(tx, second);
      await app.tolka.incOwnerVou(tx, first.vou);
      await app.tolka.incOwnerVou(tx, first.vou);
    });
    expect(await save(app, 'CASHINV')).toBe('INV00009');
  });
});

test('invoices keep their order over a real download that still brings the first serial', async () => {
  const t = await startTestApp({ user: 'sami' });
  const { data, sync, tolka } = t.app;
  const saveInvoice = (): Promise<string> =>
    data.transaction(async (tx) => {
      const numbered = await tolka.getOwnerVou(tx, 'CASHINV');
      if (!numbered.ok) throw new Error(numbered.message);
      const { VouNumber, VouTypeID } = numbered.vou;
      await tx.insertData({ bfruInvoiceHeader: [{ InvoiceType: VouTypeID, InvoiceNumber: VouNumber }] });
      await tolka.incOwnerVou(tx, numbered.vou);
      return VouNumber;
    });
  const nextSerial = "SELECT CurrentSerial FROM bfrdOwnerVou WHERE VouTypeCode = 'CASHINV'";

  expect([await saveInvoice(), await saveInvoice()]).toEqual(['INV00007', 'INV00008']);
  expect(await sync.download({ syncDownloadGuid: 'again' })).toEqual({ ok: true });
  // The record really is back at 7, which proves that the INV00009 below comes from the mark.
  expect(await t.rows(nextSerial)).toEqual([{ CurrentSerial: 7 }]);
  expect(await saveInvoice()).toBe('INV00009');
  const saved = await t.rows('SELECT InvoiceNumber FROM bfruInvoiceHeader ORDER BY InvoiceNumber');
  expect(saved.map(({ InvoiceNumber }) => InvoiceNumber)).toEqual(['INV00007', 'INV00008', 'INV00009']);
});

test('cash and credit invoices may share a series', async () => {
  // These settings replace those of `company`, so the serial length is gone and numbers are not
  // padded.
  const shared = { ...company(cash, credit), bfrdSetting: settings({ CashCreditSerialMode: 1 }) };
  const app = await startRules(shared);
  // The credit invoice takes the cash prefix and serial; its own CR and 90 are not used.
  expect([await save(app, 'CASHINV'), await save(app, 'CREDITINV')]).toEqual(['INV7', 'INV8']);
  await download(app, shared);
  const numbered = await app.data.transaction((tx) => app.tolka.getOwnerVou(tx, 'CREDITINV'));
  // Type, code and name stay those of a credit invoice, although the number comes from the cash
  // record.
  expect(numbered).toMatchObject({
    vou: { VouNumber: 'INV9', VouTypeID: 5, VouTypeCode: 'CREDITINV', VouTypeNameLan1: 'creditinv' },
  });
  // Committing 9 under the credit code moves the mark of the cash code as well, so the cash
  // invoice gets 10.
  await app.data.transaction((tx) => app.tolka.incOwnerVou(tx, 'CREDITINV'));
  await download(app, shared);
  expect(await save(app, 'CASHINV')).toBe('INV10');

  const apart = await startRules(company(cash, credit));
  expect([await save(apart, 'CREDITINV'), await save(apart, 'CASHINV')]).toEqual(['CR00090', 'INV00007']);
});

test('loads are numbered as stock movements where they have no record of their own', async () => {
  const app = await startRules(company(record('STOCKIO', 30, 3)));
  // STOCKIOLOAD has no record, so the voucher comes from STOCKIO and carries that code. The commit
  // therefore raises the STOCKIO mark from 3 to 4, and both kinds go on from there.
  await app.data.transaction((tx) => app.tolka.incOwnerVou(tx, 'STOCKIOLOAD'));
  expect([await save(app, 'STOCKIOLOAD'), await save(app, 'STOCKIO')]).toEqual(['00004', '00005']);
});

test('a line of business numbers its documents where it has a series', async () => {
  const lines = {
    bfrdOwnerVou: [cash],
    bfrdOwnerLOBVou: [{ ...cash, LOBID: 2, VouPrefix: 'FOOD', CurrentSerial: 1 }],
    bfrdSetting: settings({ ItemLineOfBusinessMode: 1 }),
  };
  const app = await startRules(lines);
  expect([
    await save(app, 'CASHINV', 2),
    await save(app, 'CASHINV', 3),
    await save(app, 'CASHINV', -1),
  ]).toEqual(['FOOD1', 'INV7', 'INV8']);
  await download(app, lines);
  // Marks are kept apart for each line, so after the download both series go on from their own.
  expect([await save(app, 'CASHINV', 2), await save(app, 'CASHINV')]).toEqual(['FOOD2', 'INV9']);
});
