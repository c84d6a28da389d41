/** A discount that the customer gets back by a credit note: he pays the full price now. The salesman confirms that. */
import { html, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { fact } from '../../kit/parts.ts';
import type { Totals } from '../model/computeVoucher.ts';

/**
 * Links the screen's name to its controller, and through it to the totals it takes and the boolean
 * it answers.
 */
declare global {
  interface Screens {
    'sales-creditnotediscount': CreditNoteDiscountController;
  }
}

const names = texts({
  creditNoteDiscount: ['Discount by credit note', 'خصم بإشعار دائن', 'Remise par avoir'],
  creditNote: ['Credit note', 'الإشعار الدائن', 'Avoir'],
  paidNow: ['The customer pays now', 'يدفع العميل الآن', 'Le client paie maintenant'],
  discount: ['Discount', 'الخصم', 'Remise'],
  tax: ['Its tax', 'ضريبته', 'Sa taxe'],
  left: ['After the credit note', 'بعد خصم الإشعار', "Déduction faite de l'avoir"],
  back: ['Back', 'رجوع', 'Retour'],
  confirm: ['Confirm', 'تأكيد', 'Valider'],
});

/**
 * Takes the computed totals as its configuration and answers true or false when it closes. It
 * changes nothing in the voucher itself; acting on the answer is left to whoever opened it.
 */
class CreditNoteDiscountController extends ScreenController<{ totalItems: Totals }, boolean> {
  onActionsLabelTap({ key }: KeyTap): void {
    // Only the two keys of the footer close the dialog: confirm answers true, cancel answers
    // false. Another key leaves it open.
    if (key === 'confirm' || key === 'cancel') this.close(key === 'confirm');
  }
}

function creditNoteDiscountView(dialog: CreditNoteDiscountController): TemplateResult {
  const { config, utils } = dialog;
  const { InvoiceCNDiscount, InvoiceCNDiscountTax, InvoiceItemTotalVal } = config.totalItems;
  // The credit includes the tax on the discount. With a discount of 10, a tax of 1.5 and a total
  // of 100, it is 11.5: the customer pays 100 now, and 88.5 is left after the credit note.
  const credit = InvoiceCNDiscount + InvoiceCNDiscountTax;
  const facts = [
    [names.discount, InvoiceCNDiscount],
    [names.tax, InvoiceCNDiscountTax],
    [names.paidNow, InvoiceItemTotalVal],
    [names.left, InvoiceItemTotalVal - credit],
  ] as const;
  return html`
    <div class="body pack">
      <div class="figure hero"><span>${dialog.text(names.creditNote)}</span>${utils.money(credit)}</div>
      <dl class="facts">
        ${facts.map(([name, value]) => fact(dialog.text(name), utils.money(value)))}
      </dl>
    </div>
    <footer class="foot" ${label({ tap: dialog.onActionsLabelTap })}>
      <div class="acts">
        <button class="btn" key="cancel">${dialog.text(names.back)}</button>
        <button class="btn main" key="confirm">${dialog.text(names.confirm)}</button>
      </div>
    </footer>`;
}

/**
 * The controller class is not exported, so other modules reach its type through Screens.
 */
export default screen({
  type: 'creditnotediscount',
  controller: CreditNoteDiscountController,
  view: creditNoteDiscountView,
  titlebar: { title: names.creditNoteDiscount },
  coversApp: true,
});
