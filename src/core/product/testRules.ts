/** The business rules over a company made of a few rows, for tests: no screens, no service, but the real database. */
import { onTestFinished } from 'vitest';
import type { App } from '../../app.ts';
import { DataController } from '../../data/DataController.ts';
import type { SaveObject } from '../../data/database/Transaction.ts';
import { bfruReceiptHeader } from '../../data/tables/receipts.ts';
import type { VoucherCode } from '../../data/tables/vouchers.ts';
import { MemoryDisk, memoryStorage } from '../../platform/storage/memoryStorage.ts';
import { CoreController } from '../CoreController.ts';
import type { NumberedVoucher } from '../numbering/numbering.ts';
import { UtilsController } from '../utils/UtilsController.ts';
import type { DocumentSave } from './saveDocument.ts';
import { TolkaController } from './TolkaController.ts';

export async function startRules(rows: SaveObject = {}, disk = new MemoryDisk()): Promise<App> {
  const storage = await memoryStorage(disk);
  // All tests of a process share the memory of one engine.
  onTestFinished(() => void storage.closeDatabase().catch(() => {}));
  const platform = { storage, device: { deviceType: 'Phone' } };
  const app = { platform } as { -readonly [Controller in keyof App]: App[Controller] };
  app.data = new DataController(app);
  app.core = new CoreController(app, 'Tolka');
  app.tolka = new TolkaController(app);
  app.utils = new UtilsController(app);
  app.customer = { rollOverDashboard: async () => {} } as unknown as App['customer'];
  app.menu = { reloadMenuStatus: () => {} } as unknown as App['menu'];
  await app.data.checkDatabaseStructure();
  await download(app, rows);
  return app;
}

/** Puts these rows in the place of those that their tables hold, as a download does. */
export async function download({ data, tolka }: App, rows: SaveObject): Promise<void> {
  await data.transaction(async (tx) => {
    for (const table of Object.keys(rows)) await tx.deleteData({ [table]: {} });
    await tx.insertData(rows);
    await tolka.initTolka(tx);
    await tolka.updateSystemColors(tx);
  });
}

/** A receipt without payments, for tests that need any document. Answers its number. */
export async function saveReceipt(
  save: DocumentSave,
  ReceiptTotalVal = 5,
  shown: NumberedVoucher | VoucherCode = 'RECEIPT',
  CustomerID = 1,
): Promise<string> {
  const { CurrentSerial, VouNumber, VouTypeID } = await save.takeNumber(shown);
  const header = {
    ...save.madeBy,
    CustomerID,
    ReceiptType: VouTypeID,
    ReceiptNumber: VouNumber,
    ReceiptSerial: CurrentSerial,
    ReceiptStatusID: 'A',
    ReceiptDate: save.date,
    ReceiptFiscDate: save.fiscDate,
    ReceiptTotalVal,
    ReceiptTotalAllowance: 0,
    isFromCollectionPlan: 0 as const,
  };
  await save.insert(bfruReceiptHeader, [header]);
  return VouNumber;
}

/** Rows of `bfrdSetting`: numbers are whole, texts are texts. */
export const settings = (values: Record<string, string | number>): object[] =>
  Object.entries(values).map(([SettingCode, value]) => ({
    SettingCode,
    Value: String(value),
    ValueType: typeof value === 'number' ? 'int' : 'nvarchar',
  }));
