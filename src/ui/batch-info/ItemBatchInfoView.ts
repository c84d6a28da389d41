/*
 * Draws the batch dialog in one of two ways: a form to fill in when there are statuses to choose
 * from, else plain facts with a button to close.
 */
import { html, type TemplateResult } from 'lit';
import { label } from '../../kit/label.ts';
import { formActs, formFacts, formFields } from '../form/formFields.ts';
import type { ItemBatchInfoController } from './ItemBatchInfoController.ts';
import texts from './texts.ts';

export function itemBatchInfoView(dialog: ItemBatchInfoController): TemplateResult {
  const { config, form } = dialog;
  const on = label({ tap: dialog.onItemBatchInfoLabelTap, input: form.onChange, change: form.onChange });
  // An empty list of statuses also counts as adding.
  if (config.itemStatusStore) {
    return html`<form ${on}>${formFields(form)} ${formActs(dialog, dialog.text(texts.add), { ok: 'confirm' })}</form>`;
  }
  return html`${formFacts(form)}
    <div class="acts" ${on}><button class="btn main" key="ok">${dialog.text('close')}</button></div>`;
}
