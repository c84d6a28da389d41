import { type DocumentSave, madeInVisit } from '../../src/core/product/saveDocument.ts';
import type { VoucherCode } from '../../src/data/tables/vouchers.ts';
import type { Random } from './random.ts';

/** What all checks of shops begin with: a number of their own kind, a customer, and the visit. */
export const newShopCheck = async (save: DocumentSave, code: VoucherCode, random: Random) => ({
  vou: await save.takeNumber(code),
  CustomerID: 1 + random.below(5),
  date: save.date,
  fiscDate: save.fiscDate,
  madeBy: madeInVisit(save),
});
