/** The days that a salesman has opened and closed, with what he has counted. */
import * as tables from '../../src/data/tables/workingDay.ts';
import { tableOf, withColumns } from '../data.ts';
import { effect } from '../effect.ts';

const PAIRS = [
  [tables.bfrdOwnerWorkingDay, 'bfruOwnerWorkingDay'],
  [tables.bfrdOwnerWorkingDayCashPaymentCounted, 'bfruOwnerWorkingDayCashPaymentCounted'],
  [tables.bfrdOwnerWorkingDayNonCashPaymentCounted, 'bfruOwnerWorkingDayNonCashPaymentCounted'],
] as const;

export default effect((data, { uploaded }) => {
  for (const [known, sent] of PAIRS)
    tableOf<object>(data, known.name).push(...uploaded(sent).map((row) => withColumns<object>(known, row)));
});
