/** How the customer pays a cash invoice after all. */
import { html, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { label } from '../../kit/label.ts';
import { blank } from '../../kit/parts.ts';
import { figures } from '../../ui/payment/figures.ts';
import { paymentLinesView } from '../../ui/payment/PaymentLinesView.ts';
import paymentTexts from '../../ui/payment/texts.ts';
import { CashInvoicePaymentController } from './CashInvoicePaymentController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-cashinvoicepayment': CashInvoicePaymentController;
  }
}

function cashInvoicePaymentView(screen: CashInvoicePaymentController): TemplateResult {
  const { collection, invoice, more, page, tolka, utils, ways } = screen;
  if (page!.name === 'paymentLines') return paymentLinesView(ways.lines);
  const { customer, entered, payment, receipt, terms, toMoney } = collection;
  const { InvoiceCustomAllowance: letOff } = entered;
  const { InvoiceTotalVal, RemainingVal } = invoice;
  const toPay = toMoney(terms.InvoiceTotalVal - letOff);
  const { NextCreditLimit, NextOwnerCreditLimitValue } = ways.limits;
  const noWay = blank('cash', screen.text(paymentTexts.none), screen.text(paymentTexts.noneHint));
  return html`<div class="body">${ways.view(screen.onPaymentListItemTap, noWay)}</div>
    <footer class="foot" ${label({ tap: screen.onPaymentLabelTap })}>
      ${figures(screen, [
        [texts.total, InvoiceTotalVal, RemainingVal < InvoiceTotalVal || letOff > 0],
        [texts.paidBefore, toMoney(RemainingVal - InvoiceTotalVal), RemainingVal < InvoiceTotalVal],
        [texts.allowance, -letOff, letOff > 0],
      ])}
      <div class="figure hero"><span>${screen.text(texts.toPay)}</span>${utils.money(toPay)}</div>
      ${figures(screen, [
        [texts.paid, payment.InvoicePaymentVal, true],
        [texts.stillToPay, toMoney(toPay - payment.InvoicePaymentVal), receipt.excess === 0],
        [texts.creditAfter, NextCreditLimit, customer.CustomerCreditLimit > 0],
        [
          texts.salesmanCreditAfter,
          NextOwnerCreditLimitValue,
          tolka.getSetting('AllowExceedSalesmanCreditLimit', 0) > 0,
        ],
      ])}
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
  titlebar: { title: texts.payment },
  enableRuntime: true,
});
