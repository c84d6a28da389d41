/*
 * Lists the fields of a batch in the order in which the dialog has them, for adding and for
 * looking alike. Whether statuses are given decides between the two: without them the batch itself
 * serves as the only row of the status list, and its barcode is added. A `name` is the property of
 * the batch, while a `key`, where there is one, is what taps and typing refer to, such as LotNo
 * for LotNumber.
 */
import type { FormField } from '../form/Form.ts';
import type { BatchData } from './ItemBatchInfoController.ts';
import texts from './texts.ts';

type CodeField = `BatchCode${1 | 2 | 3 | 4 | 5 | 6}`;

/**
 * The numbers are `as const` so that each name is known to be one of the six, and also finds its
 * label in `texts`.
 */
const codes = ([1, 2, 3, 4, 5, 6] as const).map((number): FormField<BatchData> => {
  const name: CodeField = `BatchCode${number}`;
  return { name, type: 'text', label: texts[name], isShort: true };
});

/** Without statuses to choose from, the batch is only looked at: its own one is enough then. */
export const batchFields = (
  statuses: readonly object[] | undefined,
  batch: BatchData,
): FormField<BatchData>[] => [
  {
    name: 'BatchNumber',
    key: 'BatchNo',
    type: 'text',
    label: texts.number,
    tool: { key: 'BatchNoDate', icon: 'calendar', label: texts.numberFromDate },
  },
  {
    name: 'ItemStatusID',
    key: 'BatchStatus',
    type: 'list',
    label: texts.status,
    rows: statuses ?? [batch],
    valueField: 'ItemStatusID',
    displayField: 'ItemStatusDesc',
  },
  // That of a new one is its number.
  ...(statuses ? [] : [{ name: 'BatchBarcode', type: 'text', label: texts.barcode } as const]),
  { name: 'ExpiryDate', key: 'ExpireDate', type: 'date', label: texts.expiry, isShort: true },
  { name: 'ProductionDate', type: 'date', label: texts.production, isShort: true },
  { name: 'BestBeforeDate', key: 'BestBefore', type: 'date', label: texts.bestBefore, isShort: true },
  { name: 'WHReceivedDate', key: 'RecievedDate', type: 'date', label: texts.received, isShort: true },
  { name: 'LotNumber', key: 'LotNo', type: 'text', label: texts.lot },
  { name: 'BatchGRNumber', key: 'BatchGRNNO', type: 'text', label: texts.goodsReceipt, isShort: true },
  { name: 'GRNDate', type: 'date', label: texts.goodsReceiptDate, isShort: true },
  ...codes,
];
