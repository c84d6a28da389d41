/** While the customer pays at the terminal: how much, and how long until it may be asked what has become of it. */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { screen } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { TerminalPaymentController } from './TerminalPaymentController.ts';

/**
 * In noAnswer the number picks the form: 1 gives 'once more', 3 gives '3 more times'. The Arabic
 * text puts the bare number at its end instead.
 */
const own = texts({
  title: ['Card payment', 'الدفع بالبطاقة', 'Paiement par carte'],
  holdTheCard: [
    'Now the customer pays on the terminal',
    'يدفع العميل الآن على الجهاز',
    'Le client paie maintenant sur le terminal',
  ],
  preparing: ['The terminal is being made ready', 'جارٍ تجهيز جهاز الدفع', 'Le terminal se prépare'],
  stop: ['Pay in another way', 'الدفع بطريقة أخرى', 'Payer autrement'],
  stopIn: ['Pay in another way, in {0} s', 'الدفع بطريقة أخرى بعد {0} ث', 'Payer autrement dans {0} s'],
  waiting: ['Waiting for the terminal', 'بانتظار جهاز الدفع', 'En attente du terminal'],
  ask: ['Ask the terminal', 'استعلام من الجهاز', 'Interroger le terminal'],
  askIn: ['Ask the terminal in {0} s', 'الاستعلام بعد {0} ث', 'Interroger dans {0} s'],
  goOn: ['Go on without an answer', 'المتابعة بدون رد', 'Continuer sans réponse'],
  noAnswer: [
    'No answer yet. It may be asked {0|once more|# more times}.',
    'لا يوجد رد بعد. محاولات الاستعلام المتبقية: {0}',
    'Pas encore de réponse. Il reste {0|# essai|# essais}.',
  ],
});

/**
 * One button serves the whole payment. Its key stays 'paymentVerify', and onPaymentLabelTap
 * decides by the same state what a tap does, so a change to its branches needs a change to the
 * names here.
 */
function terminalPaymentView(dialog: TerminalPaymentController): TemplateResult {
  const { attempts, core, holdPaymentVerify, isAsked, RemainingTime, request, trialCount, utils } = dialog;
  // With 3 attempts allowed and 1 used, 2 are left.
  const left = attempts.NumberOfAttempts - trialCount;
  // The next tap no longer asks: it ends the dialog as 'unanswered', and the button has to say so
  // beforehand.
  const isLast = left <= 0 && attempts.ConfirmVoucherAfterTrials === 1;
  // Before the terminal is told to take the money, the button leads to another way of paying;
  // afterwards it asks about the payment. While the countdown runs the name carries the seconds,
  // renewed by the controller's redraw each second.
  const name = holdPaymentVerify
    ? dialog.text(isAsked ? own.askIn : own.stopIn, RemainingTime)
    : dialog.text(isAsked ? (isLast ? own.goOn : own.ask) : own.stop);
  // The button is disabled during the countdown, when the controller ignores the tap as well. The
  // line about a missing answer appears from the first question on.
  return html`<div class="body">
      <div class="blank">
        ${icon('card')}
        <h2>${dialog.text(isAsked ? own.holdTheCard : own.preparing)}</h2>
        <div class="figure hero"><span></span>${num(utils.moneyText(request.paymentAmount), core.getSetting('CurrencySymbol', ''))}</div>
        ${isAsked ? html`<p role="status">${dialog.text(own.waiting)}</p>` : nothing}
        ${trialCount > 0 ? html`<p role="status">${dialog.text(own.noAnswer, Math.max(0, left))}</p>` : nothing}
      </div>
    </div>
    <footer class="foot" ${label({ tap: dialog.onPaymentLabelTap })}>
      <div class="acts">
        <button class="btn" key="paymentVerify" ?disabled=${holdPaymentVerify}>${name}</button>
      </div>
    </footer>`;
}

/** Declares the screen of a terminal app. All look alike. */
export const terminalPaymentScreen = (type: string) =>
  screen({
    type,
    controller: TerminalPaymentController,
    view: terminalPaymentView,
    titlebar: { title: own.title, hideBack: true },
    coversApp: true,
  });
