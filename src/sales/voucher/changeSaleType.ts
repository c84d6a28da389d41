/** How a voucher is paid: in cash, on credit, later or not at all. The salesman says so, as far as he may. */
import { messages } from '../../base/translations.ts';
import { agree, type Check, type Objection } from '../../ui/asking/agree.ts';
import { creditChecks } from '../model/customerContext.ts';
import { NOTHING_SOLD } from '../model/EnteredLines.ts';
import type { Line } from '../model/lines.ts';
import { paysOnDelivery } from '../model/openVoucher.ts';
import { isCreditByItem, isOfType, type SaleType, saleTypesOf } from '../model/saleTypes.ts';
import { delayObjection, mayPayLater } from '../model/save/checks/supervisorChecks.ts';
import { isRequested } from '../model/sources/customerRequests.ts';
import type { Voucher } from '../model/Voucher.ts';
import { giftsOf } from './list/offeredLines.ts';
import texts from './texts.ts';
import type { VoucherAction } from './VoucherPage.ts';
import type { VoucherScreen } from './VoucherScreen.ts';

/** `mayTakeOff` is asked for the lines that the other type does not allow. */
export async function changeSaleType(
  screen: VoucherScreen,
  type: SaleType,
  mayTakeOff?: (lines: readonly Line[]) => Promise<boolean>,
): Promise<void> {
  const { itemList, voucher } = screen;
  const chosen = saleTypesOf(voucher.kind).find((one) => one.type === type)!;
  if (isOfType(voucher.header, chosen)) return;
  if (!(await agree(checks[type] ?? [], screen, screen.asker))) return;
  const leaving = [...(type === 'creditInvoice' ? cashOnly(screen) : []), ...giftsLeftOut(screen, type)];
  if (leaving.length > 0 && mayTakeOff && !(await mayTakeOff(leaving))) return;
  for (const line of leaving) voucher.enter(line, 'Invoice', NOTHING_SOLD);
  // How it is paid is another matter now.
  voucher.change({ ...chosen.header, payments: null, InvoiceCustomAllowance: 0 });
  screen.nameVoucher();
  // Other items may be offered now.
  itemList.filter();
}

export const saleType: VoucherAction = {
  key: 'SaleType',
  icon: 'cash',
  text: texts.saleType,
  isOffered: (screen) => offeredTypes(screen).length > 1,
  async tap(screen, anchor) {
    const rows = offeredTypes(screen);
    const chosen = await screen.core.showMenuList({
      anchor,
      rows: rows.map(({ type, name }) => ({ type, TypeDesc: screen.text(name) })),
      value: rows.find((one) => isOfType(screen.voucher.header, one))?.type,
      valueField: 'type',
      displayField: 'TypeDesc',
      title: screen.text(texts.saleType),
    });
    if (chosen) await changeSaleType(screen, chosen.type);
  },
};

/** The types that the salesman may choose from. What customers have requested is not given away. */
function offeredTypes({ context, voucher }: VoucherScreen) {
  return saleTypesOf(voucher.kind).filter(
    ({ type }) => context.saleTypes.includes(type) && !(type === 'freeInvoice' && isRequested(voucher)),
  );
}

// What has to be in order for another type ------------------------------------------------------------------------

const checks: Partial<Record<SaleType, readonly Check<VoucherScreen>[]>> = {
  cashInvoice: [mayLeaveOutGifts('cashInvoice')],
  creditInvoice: [...creditChecks, mayLeaveOutCashOnly, mayLeaveOutGifts('creditInvoice')],
  freeInvoice: [mayBeFree],
};

/** The value of `FreeInvoiceMode` with which free invoices are made with electronic invoicing too. */
const ALWAYS_FREE = 1;

function mayBeFree({ tolka }: VoucherScreen): Objection | undefined {
  return tolka.getSetting('FreeInvoiceMode', ALWAYS_FREE) !== ALWAYS_FREE && tolka.isEInvoicing()
    ? { message: 'EInvoiceFreeInvoiceNotAllowed' }
    : undefined;
}

/** Lines that are on the invoice and cannot be sold in another way. */
function linesOf({ filled }: Voucher, isMeant: (line: Line) => boolean): Line[] {
  return filled.filter((line) => isMeant(line) && line.Invoice.ItemQty + line.Invoice.BonusQty > 0);
}

/** Lines that are sold for cash only. Where that is left to the payment, they stay on the invoice. */
function cashOnly({ app, voucher }: VoucherScreen): Line[] {
  return isCreditByItem(app) ? linesOf(voucher, ({ AllowCreditSales }) => !AllowCreditSales) : [];
}

/** Lines that an invoice of this type does not offer: some are only given away. */
function giftsLeftOut(screen: VoucherScreen, type: SaleType): Line[] {
  const isOffered = giftsOf(screen, type);
  return isOffered ? linesOf(screen.voucher, (line) => !isOffered(line)) : [];
}

/** Lines that the other type does not allow are taken off the invoice, once the user has agreed. */
function mayLeaveOut(screen: VoucherScreen, message: string, lines: readonly Line[]): Objection | undefined {
  const names = lines.map((line) => screen.lan(line, 'ItemName'));
  return names.length > 0 ? { message, params: [names.join('\n')], isQuestion: true } : undefined;
}

function mayLeaveOutCashOnly(screen: VoucherScreen): Objection | undefined {
  return mayLeaveOut(screen, 'CashOnlyItemsLeave', cashOnly(screen));
}

function mayLeaveOutGifts(type: SaleType): Check<VoucherScreen> {
  return (screen) => mayLeaveOut(screen, 'GiftsLeave', giftsLeftOut(screen, type));
}

// Paid later ------------------------------------------------------------------------------------------------------

/** The customer pays an order when he gets it. */
export const cashOnDelivery: VoucherAction = {
  key: 'COD',
  icon: 'money',
  text: ['Cash on delivery', 'نقدًا عند التسليم', 'À la livraison'],
  isOn: ({ voucher }) => voucher.header.isCashOnDelivery,
  isOffered: ({ app, customerData, voucher }) =>
    voucher.kind.mayPayOnDelivery && paysOnDelivery(app, customerData, voucher.header.isPreSalesOrder),
  async tap(screen) {
    const { core, voucher } = screen;
    const isOn = voucher.header.isCashOnDelivery;
    if (!isOn && (await core.showConfirmMessage('ConfrimCOD')) !== true) return;
    // What is free is not paid.
    voucher.change({ isCashOnDelivery: !isOn, ...(!isOn && { orderType: 'normalOrder' }) });
    screen.nameVoucher();
  },
};

/** A cash invoice may be left unpaid for the moment, where the company allows that to this customer, or a supervisor. */
export const payLater: VoucherAction = {
  key: 'UnpaidInvoice',
  icon: 'due',
  text: texts.payLater,
  isOn: ({ voucher }) => voucher.header.UnpaidInvoice === 1,
  isOffered: ({ app, voucher }) =>
    voucher.kind.isInvoice && voucher.header.invoiceType === 'cashInvoice' && mayPayLater(app, voucher),
  async tap(screen) {
    const { asker, voucher } = screen;
    const isOn = voucher.header.UnpaidInvoice === 1;
    if (!isOn && !(await agree([delayObjection], screen, asker))) return;
    voucher.change({ UnpaidInvoice: isOn ? 0 : 1 });
  },
};

// What the user reads ---------------------------------------------------------------------------------------------

messages({
  EInvoiceFreeInvoiceNotAllowed: [
    'Electronic invoicing does not allow free invoices',
    'نظام الفوترة الإلكترونية لا يسمح بالفواتير المجانية',
    'La facturation électronique ne permet pas de facture gratuite',
  ],
  CashOnlyItemsLeave: [
    'These are only sold for cash. Take them off the invoice?\n{0}',
    'هذه الأصناف تُباع نقدًا فقط. هل تريد إزالتها من الفاتورة؟\n{0}',
    "Ces articles ne se vendent qu'au comptant. Les retirer de la facture ?\n{0}",
  ],
  'CashOnlyItemsLeave.yes': ['Take them off', 'إزالة', 'Retirer'],
  GiftsLeave: [
    'These are only given away free of charge. Take them off the invoice?\n{0}',
    'هذه الأصناف تُقدَّم مجانًا فقط. هل تريد إزالتها من الفاتورة؟\n{0}',
    'Ces articles ne sont remis que gratuitement. Les retirer de la facture ?\n{0}',
  ],
  'GiftsLeave.yes': ['Take them off', 'إزالة', 'Retirer'],
  ConfrimCOD: [
    'Is the order paid in cash on delivery?',
    'هل تُدفع الطلبية نقدًا عند التسليم؟',
    'La commande est-elle payée à la livraison ?',
  ],
});
