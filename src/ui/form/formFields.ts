/** Draws a form: its fields, which scroll, or what they hold where nothing is to be changed. */
import { html, nothing, type TemplateResult } from 'lit';
import { type Moment, toDMYString } from '../../base/dates.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';
import { tick } from '../../kit/parts.ts';
import { type ChoiceField, type DateField, type Field, type Form, keyOf, type TextField } from './Form.ts';

export const formFields = <Values extends object>(form: Form<Values>): TemplateResult =>
  html`<div class="fields">${form.fields.map((field) => fieldView(form, field))}</div>`;

/** The same values to read. What is empty is left out. */
export function formFacts<Values extends object>(form: Form<Values>): TemplateResult {
  if (form.isOneText) return html`<p class="fields lines" dir="auto">${textOf(form, form.fields[0]!)}</p>`;
  return html`<dl class="fields facts">${form.fields.map((field) => {
    const text = textOf(form, field);
    return text
      ? html`<div><dt>${form.screen.text(field.label)}</dt><dd class="lines" dir="auto">${text}</dd></div>`
      : nothing;
  })}</dl>`;
}

function textOf<Values extends object>({ screen, values }: Form<Values>, field: Field<Values>): string {
  const value = values[field.name];
  switch (field.type) {
    case 'date':
      return toDMYString(value as Moment);
    case 'choice':
      return field.shown(values);
    case 'check':
      return screen.text(value ? 'Yes' : 'No');
    default:
      return String(value ?? '');
  }
}

function fieldView<Values extends object>(form: Form<Values>, field: Field<Values>): TemplateResult {
  if (field.type === 'check') return checkView(form, field);
  return field.type === 'date' || field.type === 'choice' ? choiceView(form, field) : textView(form, field);
}

function textView<Values extends object>(form: Form<Values>, field: TextField<Values>): TemplateResult {
  const { type, maxLength, inputMode, isScanned, max } = field;
  const key = keyOf(field);
  const caption = form.screen.text(field.label);
  const value = textOf(form, field);
  const isAlone = form.isOneText;
  const name = isAlone ? caption : nothing;
  return html`<label class="field">
    ${isAlone ? nothing : caption}
    <span class="entry ${isScanned ? 'm-barcode' : ''}">${
      type === 'note'
        ? html`<textarea key=${key} dir="auto" rows="4" maxlength=${maxLength ?? nothing} aria-label=${name}
            ?autofocus=${isAlone} .value=${value}></textarea>`
        : html`<input key=${key} dir="auto" type=${type} maxlength=${maxLength ?? nothing} max=${max ?? nothing}
            inputmode=${inputMode ?? nothing} autocomplete="off" aria-label=${name} ?autofocus=${isAlone} .value=${value} />`
    }${
      isScanned
        ? html`<button type="button" class="tool" aria-label=${form.screen.text('barcode')}>${icon('scan')}</button>`
        : nothing
    }</span>
  </label>`;
}

function choiceView<Values extends object>(
  form: Form<Values>,
  field: DateField<Values> | ChoiceField<Values>,
): TemplateResult {
  const key = keyOf(field);
  const id = `${form.screen.type}-${key}`;
  const value = textOf(form, field);
  return html`<div class="field">
    <span id=${id}>${form.screen.text(field.label)}</span>
    <button type="button" class="entry" key=${key} aria-labelledby=${`${id} ${id}-value`}
      aria-haspopup=${field.type === 'date' ? 'dialog' : 'listbox'}>
      <span id=${`${id}-value`}>${value}</span>
    </button>
  </div>`;
}

function checkView<Values extends object>(form: Form<Values>, field: Field<Values>): TemplateResult {
  const isOn = Boolean(form.values[field.name]);
  return html`<button type="button" class="row check" role="checkbox" aria-checked=${isOn} key=${keyOf(field)}>
    ${tick(isOn)}<span class="name">${form.screen.text(field.label)}</span>
  </button>`;
}

/** The keys at the end of a form: leave it, and take what it holds. */
export const formActs = (
  screen: ScreenController,
  take: string,
  { ok = 'ok', cancel = 'cancel' } = {},
): TemplateResult =>
  html`<div class="acts">
    <button type="button" class="btn" key=${cancel}>${screen.text('cancel')}</button>
    <button class="btn main" key=${ok} submitButton>${take}</button>
  </div>`;
