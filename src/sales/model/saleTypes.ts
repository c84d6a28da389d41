/** How a sale or an order is paid: cash, on credit, or not at all. Each has documents and numbers of its own. */
import type { App } from '../../app.ts';
import { type Text, texts } from '../../base/translations.ts';
import type { VoucherCode } from '../../data/tables/vouchers.ts';
import type { Header } from './header.ts';
import type { VoucherKind } from './voucherKinds.ts';

/** The codes of the documents that sales and orders are saved as. */
export const invoiceCodes: Record<Header['invoiceType'], VoucherCode> = {
  cashInvoice: 'CASHINV',
  creditInvoice: 'CREDITINV',
  freeInvoice: 'FREEINV',
};

export const orderCodes: Record<Header['orderType'], VoucherCode> = {
  normalOrder: 'ORDER',
  freeOrder: 'FREEORDER',
  customerStockReq: 'CUSSTOCKREQ',
};

export type SaleType = Header['invoiceType'] | 'normalOrder' | 'freeOrder';

const names = texts({
  cash: ['Cash invoice', 'فاتورة نقدية', 'Facture au comptant'],
  credit: ['Credit invoice', 'فاتورة آجلة', 'Facture à crédit'],
  free: ['Free invoice', 'فاتورة مجانية', 'Facture gratuite'],
  order: ['Order', 'طلبية', 'Commande'],
  freeOrder: ['Free order', 'طلبية مجانية', 'Commande gratuite'],
});

interface SaleTypeEntry {
  type: SaleType;
  name: Text;
  code: VoucherCode;
  header: Partial<Header>;
}

const invoice = (type: Header['invoiceType'], name: Text): SaleTypeEntry => ({
  type,
  name,
  code: invoiceCodes[type],
  header: { invoiceType: type },
});
const order = (type: 'normalOrder' | 'freeOrder', name: Text): SaleTypeEntry => ({
  type,
  name,
  code: orderCodes[type],
  header: type === 'freeOrder' ? { orderType: type, isCashOnDelivery: false } : { orderType: type },
});

export const saleTypes: readonly SaleTypeEntry[] = [
  invoice('cashInvoice', names.cash),
  invoice('creditInvoice', names.credit),
  invoice('freeInvoice', names.free),
  order('normalOrder', names.order),
  order('freeOrder', names.freeOrder),
];

/** The sale types that a salesman may choose from on a kind of voucher; none where the kind settles it. */
export const saleTypesOf = (kind: VoucherKind): readonly SaleTypeEntry[] =>
  kind.hasSaleTypes ? saleTypes.filter(({ header }) => 'orderType' in header === kind.isOrder) : [];

export const isOfType = (header: Readonly<Header>, { header: own }: SaleTypeEntry): boolean =>
  (Object.keys(own) as (keyof Header)[]).every((name) => own[name] === header[name]);

/** Which goods are sold on credit is said of each item; else it is left to the payment. */
export const isCreditByItem = ({ tolka }: Pick<App, 'tolka'>): boolean =>
  tolka.getSetting('FilterItemsByInvoiceType', 1) === 1;
