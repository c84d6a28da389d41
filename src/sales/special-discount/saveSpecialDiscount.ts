/** Records what was granted, and takes an invoice discount out of its budget, in one transaction. */
import type { App } from '../../app.ts';
import { drawOnBudget } from '../promotions/budgets.ts';
import { isSaved } from './queries.ts';
import { type Grant, type GrantStamp, specialDiscountRows } from './rows.ts';

const NAMES = { 1: 'promotionDiscount', 2: 'invoiceDiscount', 3: 'itemDiscount' } as const;

/** Under one id it is saved once, however often it is asked for. Nothing is answered when it was refused. */
export function saveSpecialDiscount(
  { core, tolka }: App,
  grant: Grant,
  { SpecialDiscountGuid, allowances }: Pick<GrantStamp, 'SpecialDiscountGuid' | 'allowances'>,
): Promise<true | undefined> {
  const rows = specialDiscountRows(grant, {
    SpecialDiscountGuid,
    allowances,
    SpecialDiscountBarcode: hex(core.getDate().getTime()) + hex(core.getIntSetting('ownerId', 0)),
    name: core.locale.getFormatString(NAMES[grant.type]),
  });
  return tolka.saveDocument(async (tx, save) => {
    if (await isSaved(tx, SpecialDiscountGuid)) return true;
    if (grant.type === 2) {
      const { SpecialDiscountInvoiceBudgetID } = grant.budget;
      if (!(await drawOnBudget(tx, SpecialDiscountInvoiceBudgetID, grant.value)))
        save.refuse('WrongRemBudget');
    }
    await save.insertData(rows);
    return true;
  });
}

const hex = (value: number): string => value.toString(16).toUpperCase();
