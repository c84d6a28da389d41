import { expect, test } from 'vitest';
import { startTestApp } from '../../tests/app.ts';
import { paperOf } from './testPaper.ts';

test('a stock adjustment says what has come and what has gone', async () => {
  const t = await startTestApp({ user: 'sami' });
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
  expect(await paperOf(t, () => t.app.printing.print(record, true))).toMatchObject({
    ...{ LayoutDocID: 209, isDirectPrint: true, isOriginal: 1, VouNumber: 'ADJ1' },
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
  const { LayoutDocID, printData } = (await paperOf(t, () => t.app.printing.print(record)))!;
  const { VanStockDetail: lines, VanStockHeader: header } = printData;
  const peas = lines!.filter(({ ItemName }) => ItemName === 'Green peas 400 g');
  expect(peas.map(({ ItemQtyInt, ItemStatus }) => [ItemQtyInt, ItemStatus])).toEqual([
    [5, 'Good'],
    [2, 'Damaged'],
  ]);
  expect(LayoutDocID).toBe(13);
  expect(header).toMatchObject([
    {
      OwnerNameLan1: 'Sami Haddad',
      TotalQty: lines!.reduce((total, { ItemQtyInt }) => total + Number(ItemQtyInt), 0),
    },
  ]);
});
