/*
 * Plays one shop check through the test app: two items are entered under feature D, a third goes
 * straight into the detail table, and all of it is read back through sales-viewdistribution. The
 * steps share one app and one database, so their order counts. The search narrows the list that is
 * then tapped again, and the second document is opened while an item page of the first still
 * stands.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { paperOf } from '../../printing/testPaper.ts';
import { tapAll } from '../../sales/voucher/testScreen.ts';

/**
 * Has to be an item that the test data knows, as the viewer is expected to show its name.
 */
const DISPENSER = 12011;

test('what was found in a shop is seen item by item, with the dates and serials behind them', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer();
  await t.open('sales-invoice', { featureCode: 'D' });
  await t.tap('DistItemIsBatch');
  await t.type('searchtext', 'Fresh milk 1 L');
  await tapAll(t, ['item', 'Fresh milk 1 L'], ['entry', '06/03/2026'], '3', 'ok');
  await t.type('searchtext', 'Still water 600 ml');
  // 6 goes to the shelf and 5 to the store room, which the viewer adds up to 11 pc.
  await tapAll(
    t,
    ['item', 'Still water 600 ml'],
    'featurehome',
    '6',
    'field1',
    '5',
    'ok',
    'Next',
    'Next',
    'yes',
  );
  // DistType and DistNumber tie this row to the document saved above; it gives the item a serial,
  // with 0 on the shelf and 1 in the store room.
  await t.rows(`INSERT INTO bfruDistributionDetail
    (DistType, DistNumber, YearID, ItemID, ItemBatch, ItemUnitListID, DistShelfQty, DistStoreQty, MustStockItem)
    VALUES (16, 'DST00001', 2026, ${DISPENSER}, 'WD-17', 1, 0, 1, 0)`);

  await t.open('sales-viewdistribution', { DistType: 16, DistNumber: 'DST00001' });
  const viewer = t.app.core.activePanel as SavedViewerController<object>;
  expect(t.shown()).toMatch(
    /Fresh milk 1 L 3 pc Shelf 3 pc 06\/03\/2026 Still water 600 ml 11 pc Shelf 6 pc · Store room 5 pc/,
  );
  // The totals run over the three items: 3 + 6 + 0 is 9 on the shelf, 0 + 5 + 1 is 6 in the store
  // room.
  expect(t.shown()).toMatch(/Hot and cold dispenser 1 pc Store room 1 pc WD-17 Shelf 9 pc Store room 6 pc/);

  await t.tap('ItemDetails', 'Fresh milk');
  expect(t.shown()).toContain('Fresh milk 1 L Shelf 06/03/2026 3 pc');
  // Water lies between the two in the list but has no dates or serials, so it is passed over.
  await t.tap('next');
  expect(t.shown()).toContain('Hot and cold dispenser Store room WD-17 1 pc');
  await tapAll(t, 'previous', 'backButton');

  // Neither name holds all three words, yet both are found, and they keep the order of the list,
  // not that of the words.
  await t.run(() => viewer.geTitlebarSearchData('water fresh milk'));
  expect(viewer.opened.store.rows.map(({ ItemNameLan1 }) => ItemNameLan1)).toEqual([
    'Fresh milk 1 L',
    'Still water 600 ml',
  ]);
  expect(await paperOf(t, () => viewer.onViewerLabelTap({ key: 'Print' }))).toMatchObject({
    LayoutDocID: 23,
  });

  await t.tap('ItemDetails', 'Fresh milk');
  await t.rows(`INSERT INTO bfruDistributionHeader (DistType, DistNumber, DistStatusID, DistDate, CustomerID)
    VALUES (16, 'DST00002', 'N', '20260302090000000', 101)`);
  // This document has a header without lines, so an item left over from the first one would show
  // up here.
  await t.open('sales-viewdistribution', { DistType: 16, DistNumber: 'DST00002' });
  expect(t.shown()).toMatch(/^[^/]* DST00002 (?!.*milk)/);
});
