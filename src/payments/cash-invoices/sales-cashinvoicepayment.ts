/** How the customer pays a cash invoice after all. */
import { html, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { label } from '../../kit/label.ts';
import { blank } from '../../kit/parts.ts';
import { paymentFigures } from '../../ui/payment/figures.ts';
import { paymentLinesView } from '../../ui/payment/PaymentLinesView.ts';
import paymentTexts from '../../ui/payment/texts.ts';
import { CashInvoicePaymentController } from './CashInvoicePaymentController.ts';
import texts from './texts.ts';

/**
 * Ties the screen's name to its controller for the type checker; it adds nothing at run time.
 */
declare global {
  interface Screens {
    'sales-cashinvoicepayment': CashInvoicePaymentController;
  }
}

/**
 * Draws one of two pages from the same controller: the lines of a single way of paying, or the
 * overview of all ways with the figures below.
 */
function cashInvoicePaymentView(screen: CashInvoicePaymentController): TemplateResult {
  const { collection, invoice, more, page, tolka, ways } = screen;
  if (page!.name === 'paymentLines') return paymentLinesView(ways.lines);
  const { customer, entered, toMoney } = collection;
  const { InvoiceCustomAllowance: letOff } = entered;
  const { InvoiceTotalVal, RemainingVal } = invoice;
  const { NextCreditLimit, NextOwnerCreditLimitValue: ownCredit } = ways.limits;
  // The salesman's own credit is shown only where this setting is above 0.
  const countsOwn = tolka.getSetting('AllowExceedSalesmanCreditLimit', 0) > 0;
  const noWay = blank('cash', screen.text(paymentTexts.none), screen.text(paymentTexts.noneHint));
  // The third value of a figure is the condition for showing it. With 39 left of 69 the footer has
  // the total of 69 and 39 - 69 = -30 as paid before; while nothing has been collected or let off,
  // both are left out. An allowance is negated because it lowers what is to be paid. Credit below
  // zero is marked by the fourth value.
  return html`<div class="body">${ways.view(screen.onPaymentListItemTap, noWay)}</div>
    <footer class="foot" ${label({ tap: screen.onPaymentLabelTap })}>
      ${paymentFigures(screen, collection, {
        before: [
          [texts.total, InvoiceTotalVal, RemainingVal < InvoiceTotalVal || letOff > 0],
          [texts.paidBefore, toMoney(RemainingVal - InvoiceTotalVal), RemainingVal < InvoiceTotalVal],
          [paymentTexts.allowance, -letOff, letOff > 0],
        ],
        after: [
          [paymentTexts.creditAfter, NextCreditLimit, customer.CustomerCreditLimit > 0, NextCreditLimit < 0],
          [paymentTexts.salesmanCreditAfter, ownCredit, countsOwn, ownCredit < 0],
        ],
      })}
      ${more.tiles()}
      <div class="acts">
        ${more.moreKey()}
        <button class="btn main" key="Confirm">${screen.text(texts.save)}</button>
      </div>
    </footer>`;
}

export default screen({
  type: 'cashinvoicepayment',
  controller: CashInvoicePaymentController,
  view: cashInvoicePaymentView,
  titlebar: { title: paymentTexts.payment },
  enableRuntime: true,
});
