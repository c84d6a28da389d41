/*
 * Draws the dialog from its config and its form: a customer's card if there is one, then the
 * fields, the stock of the warehouse and the keys. Taps go to the controller, while typing goes
 * straight to the form.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { formActs, formFacts, formFields } from '../form/formFields.ts';
import { customerCard } from './customerCard.ts';
import type { MoreInfoController } from './MoreInfoController.ts';
import texts from './texts.ts';

export function moreInfoView(dialog: MoreInfoController): TemplateResult {
  const { config, form } = dialog;
  // Without fields there is nothing to confirm, so a card alone gets a single key to close it,
  // just as with `viewOnly`.
  const isToRead = config.viewOnly === 1 || form.fields.length === 0;
  return html`<form ${label({ tap: dialog.onMoreInfoLabelTap, input: form.onChange, change: form.onChange })}>
    ${'CustomerDescLan1' in config ? customerCard(dialog, config) : nothing}
    ${form.fields.length === 0 ? nothing : isToRead ? formFacts(form) : formFields(form)}
    ${config.AllowOnlineInvoice === 1 ? warehouseStock(dialog) : nothing}
    ${
      isToRead
        ? html`<div class="acts"><button class="btn main" key="cancel">${dialog.text('close')}</button></div>`
        : formActs(dialog, dialog.text(texts.take))
    }
  </form>`;
}

/**
 * Once the stock has come, a line of text takes the place of the key. `type="button"` keeps the
 * key from submitting the form around it.
 */
const warehouseStock = (dialog: MoreInfoController): TemplateResult =>
  dialog.form.values.InvoiceVanQtyData
    ? html`<p class="state" role="status">${icon('check')}${dialog.text(texts.stockIsFresh)}</p>`
    : html`<button type="button" class="btn" key="RefreshInvoiceVanQty">
        ${icon('sync')} ${dialog.text(texts.askStock)}
      </button>`;
