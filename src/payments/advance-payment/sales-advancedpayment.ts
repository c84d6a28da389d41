/** How the customer pays in advance, and how much that is. */
import { html, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { label } from '../../kit/label.ts';
import { blank } from '../../kit/parts.ts';
import { paymentFigures } from '../../ui/payment/figures.ts';
import { paymentLinesView } from '../../ui/payment/PaymentLinesView.ts';
import paymentTexts from '../../ui/payment/texts.ts';
import { AdvancedPaymentController } from './AdvancedPaymentController.ts';
import texts from './texts.ts';

declare global {
  // Adds this page to the shared `Screens` interface, so its name is tied to the type of its
  // controller.
  interface Screens {
    'sales-advancedpayment': AdvancedPaymentController;
  }
}

function advancedPaymentView(screen: AdvancedPaymentController): TemplateResult {
  const { advance, before, more, page, ways } = screen;
  // The list of payment lines takes the whole page, footer included, so `Confirm` cannot be tapped
  // from there.
  if (page!.name === 'paymentLines') return paymentLinesView(ways.lines);
  const noWay = blank('cash', screen.text(paymentTexts.none), screen.text(paymentTexts.noneHint));
  // Taps on a way to pay go to the list handler. Those in the footer share one label handler,
  // which tells `Confirm` from the other keys.
  return html`<div class="body">${ways.view(screen.onAdvancedPaymentListItemTap, noWay)}</div>
    <footer class="foot" ${label({ tap: screen.onAdvancedPaymentLabelTap })}>
      ${paymentFigures(screen, advance, {
        before: [[texts.before, before, before > 0]],
        words: { paid: texts.total },
      })}
      ${more.tiles()}
      <div class="acts">
        ${more.moreKey()}
        <button class="btn main" key="Confirm">${screen.text(texts.save)}</button>
      </div>
    </footer>`;
}

/**
 * `type` is what an active panel is recognised by, and it differs from 'sales-advancedpayment',
 * the name under which the page is opened.
 */
export default screen({
  type: 'advancedpayment',
  controller: AdvancedPaymentController,
  view: advancedPaymentView,
  titlebar: { title: texts.title, isForVisit: true },
  help: { PaymentType: texts.helpPay },
  enableRuntime: true,
});
