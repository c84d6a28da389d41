/*
 * Draws the panel in which a customer is registered for loyalty programmes and declares it as a
 * screen. While the controller has no `failure`, it shows who the customer is, what he belongs to
 * and what he wants to join; otherwise it shows the reason and offers another try. The buttons
 * carry a `key`, and the controller looks up what to do under that name.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { label } from '../../kit/label.ts';
import { blank, fact } from '../../kit/parts.ts';
import { LoyaltyRegistrationController } from './LoyaltyRegistrationController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-loyaltyregistration': LoyaltyRegistrationController;
  }
}

/**
 * The view function stands further down. That works because function declarations are hoisted; as
 * a `const` it could not be read here yet.
 */
export default screen({
  type: 'loyaltyregistration',
  controller: LoyaltyRegistrationController,
  view: loyaltyRegistrationView,
  titlebar: { title: texts.registration, isForVisit: true },
});

function loyaltyRegistrationView(screen: LoyaltyRegistrationController): TemplateResult {
  const { failure } = screen;
  // Body and footer lie side by side, so the same tap handling is put on both: the choice button
  // is in one, the main buttons are in the other.
  const on = label({ tap: screen.onRegistrationLabelTap });
  // Key and caption change together. Both keys must exist in the controller's `#keys`, or the tap
  // does nothing.
  const next = failure ? ['tryAgain', texts.tryAgain] : ['registration', texts.register];
  return html`<div class="body" ${on}>
      ${failure ? blank('offline', screen.text(texts.notRegistered), failure) : choice(screen)}
    </div>
    <footer class="foot"><div class="acts" ${on}>
      <button class="btn" key="cancel">${screen.text('cancel')}</button>
      <button class="btn main" key=${next[0] as string}>${screen.text(next[1]!)}</button>
    </div></footer>`;
}

function choice(screen: LoyaltyRegistrationController): TemplateResult {
  const { currentPrograms, customerData, SelectedLoyaltyProgram: chosen } = screen;
  return html`<div class="pack">
    <div class="asks"><b>${screen.lan(customerData, 'CustomerDesc')}</b><span class="quiet">${customerData.CustomerNumber}</span></div>
    ${
      currentPrograms
        ? html`<dl class="facts fields">${fact(screen.text(texts.memberOf), currentPrograms)}</dl>`
        : nothing
    }
    <div class="field">
      <span id="programmes">${screen.text(texts.joins)}</span>
      <span class="entry"><button type="button" key="edit" aria-labelledby="programmes" aria-haspopup="dialog">
        ${chosen || screen.text(texts.choose)}
      </button></span>
    </div>
  </div>`;
}
