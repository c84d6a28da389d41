import { expect, test } from 'vitest';
import type { Objection } from '../asking.ts';
import type { Header } from '../header.ts';
import type { PartEntries } from '../partFields.ts';
import { startVoucher, type TestItem } from '../testVoucher.ts';
import { enterSoldQuantity } from './soldQuantity.ts';

interface Case {
  item?: TestItem;
  settings?: Record<string, string | number>;
  header?: Partial<Header>;
  before?: Partial<PartEntries>;
  value: number;
  message?: string;
}

/** The van holds 30. */
const cases: Record<string, Case> = {
  'all that the van holds': { value: 30 },
  'one more': { value: 31, message: 'QtyOverVan' },
  'with the bonus it is too much': { before: { BonusQty: 3 }, value: 28, message: 'QtyOverVan' },
  'a service has no stock': { item: { ItemIsService: 1, VanQty: -1 }, value: 500 },
  'only given with promotions': { item: { ItemKindID: 2 }, value: 1, message: 'CantSellPromotedItem' },
  'not for this customer': { item: { ViewInSales: 0 }, value: 1, message: 'CantSellItem' },
  'blocked, whatever there is of it': { item: { prices: null, VanQty: 0 }, value: 1, message: 'ItemIsBlock' },
  'not on credit': {
    item: { AllowCreditSales: 0 },
    header: { invoiceType: 'creditInvoice' },
    value: 1,
    message: 'NotAllowCreditSales',
  },
  'on credit, where the payment decides': {
    item: { AllowCreditSales: 0 },
    header: { invoiceType: 'creditInvoice' },
    settings: { FilterItemsByInvoiceType: 2 },
    value: 1,
  },
  'no whole carton': {
    item: { DefaultSalesUnit: 2 },
    settings: { EnforceMinUnitPolicy: 1 },
    value: 13,
    message: 'EnforceMinUnit',
  },
  'as much as a line may hold': { settings: { MaxQuantity: 20 }, value: 20 },
  'more than a line may hold': { settings: { MaxQuantity: 20 }, value: 21, message: 'MaxQuantity' },
};

test.each(Object.entries(cases))(
  '%s',
  async (_, { item, settings, header = {}, before = {}, value, message }) => {
    const { app, voucher, lines } = await startVoucher([item ?? {}], { settings });
    const line = lines[0]!;
    voucher.change(header);
    voucher.enter(line, 'Invoice', before);
    const told: Objection[] = [];
    const settle = async (objection: Objection) => told.push(objection) < 0;
    const isTaken = await enterSoldQuantity({ app, voucher, line, value }, { settle });
    expect(told.map((objection) => objection.message)).toEqual(message ? [message] : []);
    expect([isTaken, line.InvoiceItemQty]).toEqual(message ? [false, 0] : [true, value]);
  },
);
