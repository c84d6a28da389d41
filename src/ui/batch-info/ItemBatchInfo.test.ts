/*
 * Drives the batch dialog as a user would, by taps and typing. One test adds a batch and meets
 * each refusal in turn, the other looks at a batch that exists.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

const status = (ItemStatusID: number, name: string) => ({
  ItemStatusID,
  ItemStatusDescLan1: name,
  ItemStatusDescLan2: name,
  ItemStatusDescLan3: name,
  ItemStatusDescLan4: name,
  ItemStatusMustUseAC: 0 as const,
});
const itemStatusStore = [status(1, 'Good'), status(2, 'Damaged')];

test('a new batch needs a number and a status that the item does not have yet', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Status 7 is not among the two on offer, so the dialog still asks for one.
  const BatchItemData = {
    BatchNumber: null,
    ItemStatusID: 7,
    BatchNoDate: '20260302000000000',
    LotNumber: '',
  };
  // Has the number that the date will produce, with status 1, so 'Good' collides and 'Damaged'
  // does not.
  const batches = [{ BatchNumber: '05/03/2026', ItemStatusID: 1 }];
  const added = await t.run(() =>
    t.app.core.addPanelModal('tolka-itembatchinfo', { BatchItemData, itemStatusStore, batches }),
  );
  // Confirms and returns the message, which it also dismisses so that the next step can go on.
  // Undefined means that the batch was accepted.
  const refused = async (): Promise<string | undefined> => {
    await t.tap('confirm');
    const message = t.message();
    if (message) await t.tap('ok');
    return message;
  };
  expect(await refused()).toBe('InsertBatchNumber');
  await t.tap('BatchNoDate');
  await t.tap('d_5');
  await t.tap('Ok');
  expect(await refused()).toBe('SelectItemStatus');
  await t.tap('BatchStatus');
  await t.pick('Good');
  expect(await refused()).toBe('BatchExists');
  await t.tap('BatchStatus');
  await t.pick('Damaged');
  await t.type('LotNo', 'L7');
  expect(await refused()).toBeUndefined();
  expect(added.answer).toEqual({
    ...BatchItemData,
    BatchNumber: '05/03/2026',
    LotNumber: 'L7',
    ...status(2, 'Damaged'),
  });
  // The object handed in must stay as it was, as the answer is a separate one.
  expect(BatchItemData.BatchNumber).toBeNull();
});

test('a batch of the van is shown, without what it does not have', async () => {
  const t = await startTestApp({ user: 'sami' });
  const BatchItemData = { BatchNumber: 'B-12', ...status(1, 'Good'), ExpiryDate: '20270131000000000' };
  await t.run(() => t.app.core.addPanelModal('tolka-itembatchinfo', { BatchItemData }));
  expect(t.shown()).toBe('Batch Batch number B-12 Status Good Expires 31/01/2027 Close');
});
