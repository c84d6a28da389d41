/** Fields to fill in, or the same values to read; below them the pictures. */
import { html, nothing, type TemplateResult } from 'lit';
import { countPictures } from '../../core/images/album.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { code, num } from '../../kit/number.ts';
import { formActs, formFacts, formFields } from '../form/formFields.ts';
import { customerCard } from './customerCard.ts';
import type { OptionsController } from './OptionsController.ts';
import { OPTION_ALBUMS } from './OptionsController.ts';
import texts from './texts.ts';

/**
 * The read form appears when `viewOnly` is exactly 1 or when the key `CustomerDescLan1` is there
 * at all, whatever its value. That key also decides what is read: the customer card instead of the
 * facts of the form. Everything else gets fields to fill in.
 */
export function optionsView(dialog: OptionsController): TemplateResult {
  const { config, form } = dialog;
  const isToRead = config.viewOnly === 1 || 'CustomerDescLan1' in config;
  // The buttons below carry a `key` but no handler of their own; their taps are handled here, at
  // the form around them.
  const on = label({ tap: dialog.onOptionsLabelTap, input: form.onChange, change: form.onChange });
  if (isToRead) {
    return html`<form ${on}>
      ${'CustomerDescLan1' in config ? customerCard(dialog, config) : formFacts(form)}
      ${pictureKeys(dialog)} ${readerActs(dialog)}
    </form>`;
  }
  const more = [config.AllowOnlineInvoice === 1 ? warehouseStock(dialog) : nothing, pictureKeys(dialog)];
  // A missing list counts as empty, and then the line about requests is left out.
  const { rtvData = [] } = config;
  const fulfilled = html`<p class="quiet">${dialog.text(texts.fulfils, dialog.utils.series(rtvData))}</p>`;
  return html`<form ${on}>${rtvData.length > 0 ? fulfilled : nothing}${formFields(form, more)} ${formActs(dialog, dialog.text('done'))}</form>`;
}

/** The keys of the albums. Where pictures are only looked at, none are offered that are not there. */
function pictureKeys(dialog: OptionsController): TemplateResult | typeof nothing {
  const { config, form } = dialog;
  // An album needs its name in the config, though its list may be empty. Pictures are counted in
  // the form's current values, not in the config. With `VoucherImages: []` the count is 0: the key
  // stays, without a number, unless `viewOnly` is 1.
  const albums = OPTION_ALBUMS.filter((name) => name in config)
    .map((name) => ({ name, count: countPictures(form.values[name] ?? []) }))
    .filter(({ count }) => count > 0 || config.viewOnly !== 1);
  if (albums.length === 0) return nothing;
  return html`<div class="acts">${albums.map(({ name, count }) => {
    const isFile = name === 'AttachemntsImages';
    return html`<button type="button" class="btn" key=${name}>
      ${icon(isFile ? 'attach' : 'camera')} ${dialog.text(isFile ? texts.attachments : texts.pictures)}
      ${count > 0 ? num(count) : nothing}
    </button>`;
  })}</div>`;
}

/**
 * Once the form has a value for `InvoiceVanQtyData`, a status line takes the place of the button,
 * so the question cannot be asked again from here.
 */
const warehouseStock = (dialog: OptionsController): TemplateResult =>
  dialog.form.values.InvoiceVanQtyData
    ? html`<p class="state" role="status">${icon('check')}${dialog.text(texts.stockIsFresh)}</p>`
    : html`<button type="button" class="btn" key="RefreshInvoiceVanQty">
        ${icon('sync')} ${dialog.text(texts.askStock)}
      </button>`;

/**
 * The button for the return needs a `RelatedVoucherNumber`; the one that closes is there in either
 * case.
 */
function readerActs(dialog: OptionsController): TemplateResult {
  const { RelatedVoucherNumber: related } = dialog.config;
  return html`<div class="acts">
    ${
      related
        ? html`<button type="button" class="btn" key="ViewRTV">
            <span>${dialog.text(texts.relatedReturn)}<small>${code(related)}</small></span>
          </button>`
        : nothing
    }
    <button class="btn main" key="cancel">${dialog.text('close')}</button>
  </div>`;
}
