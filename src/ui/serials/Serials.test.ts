import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { ItemSerial, SerialItem, SerialsConfig } from './SerialsController.ts';

async function open(
  code: 'tolka-itembatchqty' | 'tolka-selectserialqty',
  quantityField: SerialsConfig['quantityField'],
  deviceType: 'Phone' | 'Desktop' = 'Phone',
) {
  const t = await startTestApp({ user: 'sami', device: { deviceType } });
  const itemBatchStore = new RecordStore<ItemSerial>([
    { ItemID: 1, ItemBatch: 'SN0003', ShelfQty: 1, StoreQty: 0 },
    { ItemID: 1, ItemBatch: 'IN-STORE', ShelfQty: 0, StoreQty: 1 },
    { ItemID: 2, ItemBatch: 'SN0004', ShelfQty: 1, StoreQty: 0, Checked: 1 },
  ]);
  const itemRecord: SerialItem = { ItemID: 1 };
  const itemStore = new RecordStore([itemRecord]);
  const config = { itemStore, itemBatchStore, itemRecord, quantityField };
  await t.run(() => t.app.core.addPanelModal(code, config));
  const addRange = async (from: string, to: string) => {
    await t.type('fromTextField', from);
    await t.type('toTextField', to);
    await t.tap('add');
  };
  return { t, addRange, itemRecord, itemBatchStore };
}

test('serials are listed as ranges and by scans, each once', async () => {
  const { t, addRange, itemRecord, itemBatchStore } = await open('tolka-itembatchqty', 'Shelf');
  for (const _ of ['first', 'again']) await addRange('SN0001', 'SN0010');
  await t.scan('sn0001');
  await t.tap('deleteItem', 'SN0010');
  await addRange('B9', 'B2');
  expect(t.message()).toBe('InvalidEntryCount');
  await t.tap('ok');
  await t.tap('ok');
  expect(itemRecord).toEqual({ ItemID: 1, DistShelfQty: 10, Checked: 1 });
  expect(itemBatchStore.totalCount).toBe(12);
});

test('on a desktop one serial is typed after the other', async () => {
  const { t, addRange } = await open('tolka-itembatchqty', 'Normal', 'Desktop');
  document.querySelector<HTMLElement>('[key=toTextField]')!.focus();
  await addRange('SN0020', '');
  expect(document.activeElement!.getAttribute('key')).toBe('fromTextField');
  expect(t.shown()).toContain('SN0020');
});

test('all are removed when the user means it, but neither those in the store nor those of other items', async () => {
  const { t, itemRecord, itemBatchStore } = await open('tolka-itembatchqty', 'Shelf');
  await t.tap('deleteAll');
  await t.tap('no');
  expect(itemBatchStore.totalCount).toBe(3);
  await t.tap('deleteAll');
  await t.tap('yes');
  await t.tap('backButton');
  expect([itemRecord.DistShelfQty, itemBatchStore.totalCount]).toEqual([0, 2]);
});

test.each([
  ['Shelf', { DistShelfQty: 2, Checked: 1 }],
  ['Normal', {}],
] as const)('of the serials to choose from, the ticked ones count (%s)', async (field, counted) => {
  const { t, addRange, itemRecord } = await open('tolka-selectserialqty', field);
  await t.tap('SelectItem', 'SN0003');
  await addRange('SN0007', '');
  await t.scan('SN0007');
  await t.tap('ok');
  expect(itemRecord).toEqual({ ItemID: 1, ...counted });
});
