/**
 * The last vouchers of a customer, whole. Those of this device open as they are; any other one comes from the company, whose last answer of each
 * kind is kept: a second look needs no network.
 */
import { toDMYString } from '../../../base/dates.ts';
import { askFigures, keptFigures } from '../../../core/product/keptFigures.ts';
import { round } from '../../../core/utils/numbers.ts';
import type { HomeController } from '../../HomeController.ts';
import type { DocumentKind, LastDocument } from './lastWork.ts';

type Row = Record<string, unknown>;
/** A row for each line, or each payment, with the figures of the header in it. The invoices that a receipt settles come beside them. */
export interface Answer {
  data?: Row[];
  data1?: Row[];
}

interface Voucher {
  opens: string;
  operation: string;
  /** The parameter that names it, and where the answer has the same number. */
  field: string;
  id: string;
  kpiName: string;
  /** What the names of its columns begin with, in its tables and as the viewer reads its sums. */
  start: string;
  sums: string;
}

const VOUCHERS: Partial<Record<DocumentKind, Voucher>> = {
  Invoice: {
    ...{ opens: 'sales-viewinvoice', operation: 'GetInvoiceDetails', kpiName: 'LastInvVou' },
    ...{ field: 'invoiceId', id: 'InvoiceID', start: 'Invoice', sums: 'Invoice' },
  },
  Return: {
    ...{ opens: 'sales-viewreturn', operation: 'GetReturnDetails', kpiName: 'LastRetVou' },
    ...{ field: 'ReturnId', id: 'ReturnID', start: 'Return', sums: 'Return' },
  },
  Collection: {
    ...{ opens: 'sales-viewreceipt', operation: 'GetRecieptDetails', kpiName: 'LastRecVou' },
    ...{ field: 'RecieptId', id: 'ReceiptID', start: 'Receipt', sums: 'Reciept' },
  },
  Order: {
    ...{ opens: 'sales-vieworder', operation: 'GetOrderDetails', kpiName: 'LastOrderVou' },
    ...{ field: 'OrderId', id: 'OrderID', start: 'Order', sums: 'Order' },
  },
};

export const canOpen = ({ id, kind, type }: LastDocument): boolean =>
  VOUCHERS[kind] !== undefined && (type !== undefined || id !== undefined);

export async function openLastVoucher({ app, core }: HomeController, document: LastDocument): Promise<void> {
  const voucher = VOUCHERS[document.kind];
  if (!voucher || !canOpen(document)) return;
  const { kpiName, operation, opens, start } = voucher;
  if (document.type !== undefined) {
    const config = { [`${start}Type`]: document.type, [`${start}Number`]: document.number };
    return void (await core.addPanel(opens, config));
  }
  const kept = await keptFigures<Answer>(app, kpiName);
  const isKept = Number(kept?.data?.[0]?.[voucher.id]) === document.id;
  const answer = isKept
    ? kept
    : await core.busy('LoadingItem', async () => {
        const fields = { [voucher.field]: document.id };
        const asked = await askFigures<Answer>(app, { kpiName, operation, fields });
        return asked.ok ? asked.reply : undefined;
      });
  if (!answer) return core.showMessage('InvalidConnection');
  await core.addPanel(opens, viewerConfig(document, answer));
}

// What the viewers are opened with ------------------------------------------------------------------------------------

const LANGUAGES = ['Lan1', 'Lan2', 'Lan3', 'Lan4'];
const inLanguages = (name: string): string[] => LANGUAGES.map((language) => name + language);

/** Of each line; the header itself has none. */
const LINE_FIGURES = [
  ...[
    'Qty',
    'BonusCustomQty',
    'BonusProQty',
    'BonusTotalQty',
    'Price',
    'DiscountVal',
    'TaxVal',
    'TaxBonusVal',
  ],
  ...['TaxExciseItemVal', 'TaxExciseBonusVal', 'TotalVal', 'TotalDiscountVal'],
];

/** Its own columns besides, as the viewer names them. */
const OWN: Partial<Record<DocumentKind, readonly string[]>> = {
  Return: ['InvoiceTotalVal'],
  Collection: [
    ...[
      'RecieptNumber',
      'ReceiptTotalVal',
      'ReceiptTotalAllowance',
      'ReceiptRefNo',
      'ReceiptCustomAllowance',
    ],
    'ReceiptPaymentAllowance',
  ],
};

/** The header is read from the first row. `isDashboardVou` says that the device does not have this voucher. */
export function viewerConfig({ date, kind }: LastDocument, { data = [], data1 = [] }: Answer): Row {
  const { start, sums } = VOUCHERS[kind]!;
  const [first] = data;
  const names = [
    ...inLanguages('CustomerDesc'),
    ...inLanguages('VouTypeName'),
    ...(kind === 'Return' ? inLanguages('InvoiceVouTypeName') : []),
  ];
  const columns = [
    ...['CustomerID', 'DocumentNumber', 'DocumentType', 'VouTypeCode', `${start}Number`, `${start}Type`],
    ...['QtyPriceVal', 'TotalDiscountVal', 'TaxVal', 'StampVal', 'TotalVal'].map((sum) => sums + sum),
    ...(OWN[kind] ?? []),
  ];
  const header: Row = {
    isDashboardVou: 1,
    ...Object.fromEntries(names.map((name) => [name, first?.[name] ?? ''])),
    ...Object.fromEntries(columns.map((column) => [column, first?.[column] ?? null])),
    ...(kind !== 'Invoice' && {
      ...Object.fromEntries(LINE_FIGURES.map((figure) => [`${sums}Item${figure}`, 0])),
      InvNumber: first?.[`${sums}InvoiceNumber`],
    }),
    ...(kind === 'Collection' && { PaymentVal: null, ReceiptPaymentVal: first?.PaymentVal ?? null }),
    [`${sums}Date`]: toDMYString(date),
  };
  const config = { [`${start}Type`]: header[`${start}Type`], [`${start}Number`]: header[`${start}Number`] };
  if (kind === 'Collection') {
    const payments = data.map((row) => ({
      ...row,
      TotalCurrencyValue: round(Number(row.CurrConvRate) * Number(row.PaymentVal), 6),
    }));
    return {
      ...config,
      ...{ LastRecieptData: header, LastRecieptStore: payments, LastRecieptInvoiceStore: data1 },
    };
  }
  return {
    ...config,
    ...(kind === 'Return' && { featureCode: header.InvNumber ? 'IR' : 'R' }),
    ...{ [`Last${start}Data`]: header, [`Last${start}Store`]: data },
  };
}
