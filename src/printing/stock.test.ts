/*
 * Checks the papers about a salesman's stock: adjustments, the goods in his van, counts and
 * exchanges with another van. Documents are inserted straight into their tables, then found again
 * by the type and number in the print record, so saving has to come before printing. paperOf
 * catches the request meant for the print screen, and the tests compare its layout and data.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../tests/app.ts';
import type { ItemBatch } from '../data/tables/stock.ts';
import { paperOf } from './testPaper.ts';

test('a stock adjustment says what has come and what has gone', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Header, lines and print record must agree on this type and number, or the paper would not find
  // its rows.
  const key = { StockAdjustmentRequestType: 1012, StockAdjustmentRequestNumber: 'ADJ1' };
  const StockAdjustmentRequestDate = '20260302080000000';
  const line = { ...key, StockAdjustmentRequestDate, ItemStatusID: 0, ItemBatch: '' };
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruStockAdjustmentRequestHeader: [{ ...key, StockAdjustmentRequestDate }],
      bfruStockAdjustmentRequestDetail: [
        { ...line, ItemID: 6071, ItemQty: -4 },
        { ...line, ItemID: 13041, ItemQty: 2 },
      ],
    }),
  );
  const record = { VoucherCode: 'STOCKADJUSTMENT', VoucherType: 1012, VoucherNumber: 'ADJ1' };
  // The sign becomes a word: -4 is printed as 4 with Out, and 2 stays 2 with In.
  expect(await paperOf(t, () => t.app.printing.print(record, true))).toMatchObject({
    LayoutDocID: 209,
    isDirectPrint: true,
    isOriginal: 1,
    VouNumber: 'ADJ1',
    printData: {
      StockAdjustmentHeader: [
        {
          StockAdjustmentTypeLan1: 'Stock adjustment',
          StockAdjustmentReferenceNumber: '-',
          SalesmanName: 'Sami Haddad',
        },
      ],
      StockAdjustmentDetail: [
        { ItemName: 'Sugar 1 kg', ItemQty: 4, AdjustmentTypeDescLan2: 'Out', ItemUnit1Lan1: 'Piece' },
        { ItemName: 'Tea glass', ItemQty: 2, AdjustmentTypeDescLan2: 'In', ItemStatusDescLan1: 'Good' },
      ],
    },
  });
});

test('the goods of the van are printed place by place, with what they come to', async () => {
  const t = await startTestApp({ user: 'sami' });
  const record = { VoucherCode: 'VANSTOCK', VoucherType: 0, VoucherNumber: '' };
  await t.app.data.transaction(async (tx) => {
    // A later delivery of a batch may have its number again.
    const batches = await tx.getData<ItemBatch, []>({ text: 'SELECT * FROM bfrdItemBatch' });
    // Each batch gets a twin with the same number but the opposite BatchID, such as -7 beside 7.
    // The Id is dropped before the insert, so that a twin does not bring the key of its original.
    const again = batches.map(({ BatchID, ...batch }) => ({ ...batch, Id: undefined, BatchID: -BatchID }));
    await tx.insertData({ bfrdItemBatch: again.map(({ Id, ...batch }) => batch) });
  });
  const { LayoutDocID, printData } = (await paperOf(t, () => t.app.printing.print(record)))!;
  const { VanStockBatchDetail: batches, VanStockDetail: lines, VanStockHeader: header } = printData;
  const lots = batches!.map(({ BatchID }) => BatchID);
  // A Set drops repeats and keeps the order, so the lists are equal only if no BatchID is printed
  // twice. A join by batch number alone would list lots again because of the twins.
  expect(lots).toEqual([...new Set(lots)]);
  const peas = lines!.filter(({ ItemName }) => ItemName === 'Green peas 400 g');
  // One item has a line for each state its goods are in, and the order counts here: Good before
  // Damaged.
  expect(peas.map(({ ItemQtyInt, ItemStatus }) => [ItemQtyInt, ItemStatus])).toEqual([
    [5, 'Good'],
    [2, 'Damaged'],
  ]);
  expect(LayoutDocID).toBe(13);
  // The total covers the printed lines of all items and states, added up as plain quantities
  // whatever their units.
  expect(header).toMatchObject([
    {
      OwnerNameLan1: 'Sami Haddad',
      TotalQty: lines!.reduce((total, { ItemQtyInt }) => total + Number(ItemQtyInt), 0),
    },
  ]);
});

test('a count is printed beside what the van holds now, with what nobody has counted where the company wants it', async () => {
  const t = await startTestApp({ user: 'sami' });
  const key = { StocktakingType: 1011, StocktakingNumber: 'STK1' };
  // Both lines are of the same item and differ only in state and quantity, so the paper has to
  // look up the van's stock by state as well.
  const counted = { ...key, StocktakingDate: '20260302080000000', StocktakingStatusID: 'A', ItemBatch: '0' };
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruStocktakingHeader: [
        { ...key, StocktakingDate: '20260302080000000', IsByStatus: 1, ToOwnerID: 101 },
      ],
      bfruStocktakingDetail: [
        { ...counted, ItemID: 1033, ItemStatusID: 0, StocktakingItemQty: 118 },
        { ...counted, ItemID: 1033, ItemStatusID: 3, StocktakingItemQty: 1 },
      ],
    }),
  );
  const record = { VoucherCode: 'STOCKTAKING', VoucherType: 1011, VoucherNumber: 'STK1' };
  // Kept as a function because the same count is printed again after the setting has changed.
  const print = () => paperOf(t, () => t.app.printing.print(record));
  const { LayoutDocID, printData } = (await print())!;
  expect(LayoutDocID).toBe(12);
  // Counted and present quantities stand side by side without being reconciled: 118 beside 120.
  // Where the van holds none in that state, the stock is 0 and its text is empty.
  expect(printData).toMatchObject({
    StockTakingHeader: [
      { StockTakingNumber: 'STK1', ToSalesmanName: 'Sami Haddad', SalesmanName: 'Sami Haddad' },
    ],
    StockTakingDetail: [
      { ItemQty: 118, VanStockAtPrintTime: 120, VanStockAtPrintTimeStr: '5/0/0' },
      { ItemQty: 1, VanStockAtPrintTime: 0, VanStockAtPrintTimeStr: '' },
    ],
  });
  // The setting changes at the company, and the app learns of it only through the sync that
  // follows. Without the sync the second paper would be like the first.
  t.company.setSetting('VanStocktakingPrintMode', 1);
  await t.run(() => t.app.sync.fullSync());
  const lines = (await print())!.printData.StockTakingDetail!;
  // State 2 was not in the count. Its line has null, not 0, because nobody counted it, while the
  // van holds 2.
  expect(lines.find(({ ItemID, ItemStatusID }) => ItemID === 1033 && ItemStatusID === 2)).toMatchObject({
    ItemQty: null,
    VanStockAtPrintTime: 2,
  });
});

test('both salesmen have a paper of goods that went from van to van', async () => {
  const t = await startTestApp({ user: 'sami' });
  const key = { ItemExchangeType: 22, ItemExchangeNumber: 'EXC1' };
  // The names are saved with the exchange, and the paper shows them as sender and recipient.
  const names = { TransferorOwnerDescLan1: 'Sami Haddad', RecipientOwnerDescLan1: 'Omar Khalil' };
  const date = { ItemExchangeDate: '20260302080000000' };
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruItemExchangeHeader: [{ ...key, ...names, ...date, TransferorOwnerID: 101, RecipientOwnerID: 106 }],
      bfruItemExchangeDetail: [
        { ...key, ...date, ItemID: 1013, ItemStatusID: 2, ItemBatch: '0', ItemQty: 30 },
      ],
    }),
  );
  const record = { VoucherCode: 'ITEMEXCHANGE', VoucherType: 22, VoucherNumber: 'EXC1' };
  // The 30 pieces are also written in larger units: 2/6 is 2 × 12 + 6.
  expect(await paperOf(t, () => t.app.printing.print(record))).toMatchObject({
    LayoutDocID: 56,
    printData: {
      ItemExchangeHeader: [
        {
          SenderName: 'Sami Haddad',
          RecipientNameLan1: 'Omar Khalil',
          ItemExchangeTypeLan1: 'Goods exchange',
        },
      ],
      ItemExchangeDetail: [{ ItemNumber: '1013', ItemStatus: 'Damaged', ItemQtyInt: 30, ItemQty: '2/6' }],
    },
  });
});
