/** Cash, credit or free: the salesman says how this sale is paid, as far as he may. */
import { messages } from '../../../base/translations.ts';
import { agree, type Check } from '../../../ui/asking/agree.ts';
import { creditChecks } from '../../model/customer/creditChecks.ts';
import { NOTHING_SOLD } from '../../model/entered.ts';
import type { Line } from '../../model/lines.ts';
import { isCreditByItem, isOfType, type SaleType, saleTypesOf } from '../../model/saleTypes.ts';
import type { Voucher } from '../../model/Voucher.ts';
import type { VoucherAction } from '../actions.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { giftsOf } from '../list/filters.ts';
import { isRequested } from '../requests/openRequestedLine.ts';
import texts from '../texts.ts';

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
});

/**
 * Also the fallback when `FreeInvoiceMode` is not set, so that without the setting a free invoice
 * is not refused here.
 */
const ALWAYS_FREE = 1;

/**
 * Refuses only when both hold: the mode is something other than 1, and invoices are sent
 * electronically. With mode 1, or without e-invoicing, the check passes.
 */
const mayBeFree: Check<InvoiceController> = ({ tolka }) =>
  tolka.getSetting('FreeInvoiceMode', ALWAYS_FREE) !== ALWAYS_FREE && tolka.isEInvoicing()
    ? { message: 'EInvoiceFreeInvoiceNotAllowed' }
    : undefined;

/** What is on the invoice and cannot be sold in another way. */
const linesOf = ({ filled }: Voucher, isMeant: (line: Line) => boolean): Line[] =>
  filled.filter((line) => isMeant(line) && line.Invoice.ItemQty + line.Invoice.BonusQty > 0);

/** Where that is left to the payment, they stay. */
const cashOnly = ({ app, voucher }: InvoiceController): Line[] =>
  isCreditByItem(app) ? linesOf(voucher, ({ AllowCreditSales }) => !AllowCreditSales) : [];
/** Those that an invoice of this type does not offer. */
function gifts(screen: InvoiceController, type: SaleType): Line[] {
  // No filter for this type means that no line has to leave.
  const isOffered = giftsOf(screen, type);
  return isOffered ? linesOf(screen.voucher, (line) => !isOffered(line)) : [];
}

/** Takes them off the invoice, once the user has agreed. */
const leave =
  (message: string, leaving: (screen: InvoiceController) => Line[]): Check<InvoiceController> =>
  (screen) => {
    // Found anew whenever the check runs. A line counts once anything of it is on the invoice:
    // `ItemQty` 0 with `BonusQty` 2 makes 2 and is named, while 0 and 0 is not.
    const names = leaving(screen).map((line) => screen.lan(line, 'ItemName'));
    // Two lines leaving give one question with both names under each other in `{0}`. With none
    // leaving the check passes silently.
    return names.length > 0 ? { message, params: [names.join('\n')], isQuestion: true } : undefined;
  };
const cashOnlyLeave = leave('CashOnlyItemsLeave', cashOnly);
/**
 * The type is handed in, because the header still carries the old one while the checks run.
 */
const giftsLeave = (type: SaleType) => leave('GiftsLeave', (screen) => gifts(screen, type));

/**
 * What must be agreed before a voucher becomes this type, in the order asked. For credit the
 * customer's own checks come first, so nobody is asked to take items off for a sale that is then
 * refused. A type not listed here has no checks.
 */
const checks: Partial<Record<SaleType, readonly Check<InvoiceController>[]>> = {
  cashInvoice: [giftsLeave('cashInvoice')],
  creditInvoice: [...creditChecks, cashOnlyLeave, giftsLeave('creditInvoice')],
  freeInvoice: [mayBeFree],
};

/**
 * Changes the voucher only after every check has been agreed to; a refusal leaves lines and header
 * untouched. Then the lines that do not fit are emptied, the header is set and the list is
 * filtered again, in that order.
 */
export async function changeSaleType(screen: InvoiceController, type: SaleType): Promise<void> {
  const { itemList, voucher } = screen;
  // The `!` requires a type that this kind of voucher knows. `tap` keeps to that by choosing from
  // `offered`.
  const chosen = saleTypesOf(voucher.kind).find((one) => one.type === type)!;
  // Choosing the present type again must not go on, since the change below would wipe the
  // payments.
  if (isOfType(voucher.header, chosen)) return;
  if (!(await agree(checks[type] ?? [], screen, screen.asker))) return;
  // Gathered in full before the first line is emptied, so the loop does not run over a list that
  // it is changing. For credit a line may be in both lists; emptying it twice does no harm.
  const leaving = [...(type === 'creditInvoice' ? cashOnly(screen) : []), ...gifts(screen, type)];
  for (const line of leaving) voucher.enter(line, 'Invoice', NOTHING_SOLD);
  // How it is paid is another matter now.
  voucher.change({ ...chosen.header, payments: null, InvoiceCustomAllowance: 0 });
  screen.nameVoucher();
  // Other items may be offered now.
  itemList.filter();
}

/** What customers have requested is not given away. */
const offered = ({ context, voucher }: InvoiceController) =>
  saleTypesOf(voucher.kind).filter(
    ({ type }) => context.saleTypes.includes(type) && !(type === 'freeInvoice' && isRequested(voucher)),
  );

const saleType: VoucherAction = {
  key: 'SaleType',
  icon: 'cash',
  text: texts.saleType,
  // A single way to pay is no choice, so the key needs at least two.
  isOffered: (screen) => offered(screen).length > 1,
  async tap(screen, anchor) {
    const rows = offered(screen);
    const chosen = await screen.core.showMenuList({
      anchor,
      rows: rows.map(({ type, name }) => ({ type, TypeDesc: screen.text(name) })),
      value: rows.find((one) => isOfType(screen.voucher.header, one))?.type,
      valueField: 'type',
      displayField: 'TypeDesc',
      title: screen.text(texts.saleType),
    });
    // Closing the menu changes nothing, and neither does tapping the marked type, which
    // `changeSaleType` passes over.
    if (chosen) await changeSaleType(screen, chosen.type);
  },
};
export default saleType;
