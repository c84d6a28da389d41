/** Which lines a voucher offers to its user: those that pass every one of these. */
import type { App } from '../../app.ts';
import type { Line } from '../model/lines.ts';
import type { Voucher } from '../model/Voucher.ts';

type Filter = (line: Line) => boolean;
/** Asked once for all lines. Nothing where it does not apply. */
type FilterOf = (app: App, voucher: Voucher) => Filter | undefined;

const GIFT = 8;

/** Gifts are given away by vouchers of their own. */
const gifts: FilterOf = (_, { kind }) =>
  kind.isGiftIssue ? ({ ItemKindID }) => ItemKindID === GIFT : ({ ItemKindID }) => ItemKindID !== GIFT;

/** What is only sold for cash is not shown on credit invoices, unless the payment decides over it. */
const soldOnCredit: FilterOf = ({ tolka }, { kind, header }) => {
  const isApplied = tolka.getSetting('FilterItemsByInvoiceType', 1) === 1 && kind.keepsCreditItemsApart;
  return isApplied && header.invoiceType === 'creditInvoice'
    ? ({ AllowCreditSales }) => AllowCreditSales === 1
    : undefined;
};

/** What has no price cannot be sold anyway. */
const priced: FilterOf = ({ tolka }, { kind }) => {
  if (tolka.getSetting('ShowItemsWithNoPrice', 0) !== 1) return undefined;
  const part = kind.parts[0] === 'Return' ? 'Return' : 'Invoice';
  return (line) => line[part].ItemPriceUnit1 >= 0;
};

/** From an invoice comes back what it sold. On the same voucher other goods may be sold. */
const sold: FilterOf = (_, { kind, rfi }) =>
  rfi && !kind.isInvoice
    ? ({ rfi: line }) => line !== undefined && line.InvoiceItemQty + line.InvoiceItemBonusTotalQty > 0
    : undefined;

const all: readonly FilterOf[] = [sold, gifts, soldOnCredit, priced];

export const filtersOf = (app: App, voucher: Voucher): Filter[] =>
  all.flatMap((filter) => filter(app, voucher) ?? []);
