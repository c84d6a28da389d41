/** What the customer is let off as he pays, where the company gives something away. */
import type { App } from '../../../app.ts';
import texts from '../../../ui/payment/texts.ts';
import { UnitQuantity } from '../../../ui/unit-quantity/UnitQuantity.ts';
import type { Voucher } from '../../model/Voucher.ts';
import { dueOf, settlementOf } from '../../model/voucherPayment.ts';
import type { InvoiceController } from '../InvoiceController.ts';

/** The values of `SupportCustomAllowance`. */
const Allowance = { always: 1, forCash: 2 };

export function mayGiveAllowance({ tolka }: App, voucher: Voucher): boolean {
  const { header } = voucher;
  // With a settlement there is no allowance, whatever the setting says.
  if (settlementOf(voucher)) return false;
  // The default 0 matches neither mode, so nothing is offered until the setting is made.
  const mode = tolka.getSetting('SupportCustomAllowance', 0);
  return mode === Allowance.always || (mode === Allowance.forCash && header.invoiceType === 'cashInvoice');
}

export function askAllowance(screen: InvoiceController): Promise<boolean> {
  const { utils, voucher } = screen;
  const keypad = new UnitQuantity<{ readonly InvoiceCustomAllowance: number }>(screen, {
    title: () => screen.text(texts.allowance),
    fieldList: [
      {
        fieldName: 'InvoiceCustomAllowance',
        fieldType: 'money',
        title: texts.allowance,
        confirm: (_, value) => {
          // Read when the value is confirmed, not when the keypad opens, so the limit is that of
          // the voucher as it is then.
          const due = dueOf(voucher);
          // The whole amount may be let off: with 50 due, 50 is accepted and 50.01 refused, and
          // the voucher stays unchanged.
          if (value > due) return screen.refuse('ExceedTotalSelectedInvoices', utils.moneyText(due));
          voucher.change({ InvoiceCustomAllowance: value });
          return true;
        },
      },
    ],
  });
  return keypad.ask(voucher.header);
}
