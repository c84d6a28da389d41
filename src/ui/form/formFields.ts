/** Draws a form: its fields, which scroll, or what they hold where nothing is to be changed. */
import { html, nothing, type TemplateResult } from 'lit';
import { type Moment, toDMYString } from '../../base/dates.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';
import { tick } from '../../kit/parts.ts';
import { type Form, type FormField, keyOf, shownName, type TextField } from './Form.ts';

/** The fields, and `more` that belongs to them. A long form is drawn in parts, with some of its fields each. */
export const formFields = <Values extends object>(
  form: Form<Values>,
  more?: unknown,
  fields: readonly FormField<Values>[] = form.fields,
): TemplateResult => html`<div class="fields">${fields.map((field) => fieldView(form, field))}${more}</div>`;

/** The same values to read. What is empty is left out. */
export function formFacts<Values extends object>(form: Form<Values>): TemplateResult {
  // The label is left out here. `isOneText` is true only with exactly one field, so `fields[0]` is
  // there. Unlike in the list below, an empty text still draws its paragraph.
  if (form.isOneText)
    return html`<div class="fields"><p class="lines" dir="auto">${textOf(form, form.fields[0]!)}</p></div>`;
  // A number 0 stays in the list, because `textOf` gives it as the text "0", which is truthy. Null
  // comes back as an empty text, and its row is dropped.
  return html`<dl class="fields facts">${form.fields.map((field) => {
    const text = textOf(form, field);
    return text
      ? html`<div><dt>${form.screen.text(field.label)}</dt><dd class="lines"><bdi>${text}</bdi></dd></div>`
      : nothing;
  })}</dl>`;
}

/** The keys at the end of a form: leave it, and take what it holds. One that is about a cancellation is not left by "Cancel". */
export const formActs = (
  screen: ScreenController,
  take: string,
  { ok = 'ok', cancel = 'cancel', leave = screen.text('cancel') } = {},
): TemplateResult =>
  html`<div class="acts">
    <button type="button" class="btn" key=${cancel}>${leave}</button>
    <button class="btn main" key=${ok} submitButton>${take}</button>
  </div>`;

/**
 * How a value reads, for the facts, the locked fields, the inputs and the keys of choices alike.
 * Each case returns, so that only a list is left for the last two lines, and `field` is narrowed
 * to one that has rows.
 */
function textOf<Values extends object>(form: Form<Values>, field: FormField<Values>): string {
  const { screen, values } = form;
  const value = values[field.name];
  if (field.type === 'date') return toDMYString(value as Moment);
  if (field.type === 'check') return screen.text(value ? 'Yes' : 'No');
  if (field.type === 'page') return field.text(values);
  // Texts, notes, passwords and numbers end here. With `??` a 0 is kept, while null and undefined
  // become an empty text.
  if (field.type !== 'list') return String(value ?? '');
  // The form keeps only the value of a record, so the record is looked up for its name. The
  // comparison is strict: a value 3 does not find a row that holds "3", and the field then reads
  // as empty.
  const row = form.chosen(field);
  return row ? shownName(screen, row, field.displayField) : '';
}

/**
 * Locked fields are sorted out before the type is looked at: whatever their type, they are drawn
 * without a key, so no tap or typing comes back to the form under their name.
 */
function fieldView<Values extends object>(form: Form<Values>, field: FormField<Values>): TemplateResult {
  if (field.isLocked) return lockedView(form, field);
  switch (field.type) {
    case 'check':
      return checkView(form, field);
    case 'date':
    case 'list':
    // `Form.onTap` opens a picker for a date or a list. For a page it gets undefined and leaves
    // the value alone, so the screen has to set it.
    case 'page':
      return choiceView(form, field);
    default:
      return textView(form, field);
  }
}

/**
 * The no-break space keeps the asterisk on the same line as the last word of the label.
 */
const captionOf = <Values extends object>({ screen }: Form<Values>, { label, isNeeded }: FormField<Values>) =>
  `${screen.text(label)}${isNeeded ? '\u00a0*' : ''}`;

/** A field that cannot be changed. It has no box: there is nothing to type into. */
const lockedView = <Values extends object>(form: Form<Values>, field: FormField<Values>): TemplateResult =>
  html`<div class=${shape(field)}>
    <span>${captionOf(form, field)}</span><b><bdi>${textOf(form, field) || '–'}</bdi></b>
  </div>`;

const shape = <Values>({ isShort }: FormField<Values>): string => `field ${isShort ? 'short' : ''}`;

function textView<Values extends object>(form: Form<Values>, field: TextField<Values>): TemplateResult {
  // Lit leaves out an attribute whose value is `nothing`, whereas undefined would leave an empty
  // one behind. Hence these defaults instead of plain optional values.
  const { type, maxLength = nothing, isScanned, max = nothing, tool } = field;
  const isNumber = type === 'number';
  // Taken apart from the others because its default depends on the type: a number asks for the
  // decimal keyboard unless the field names another.
  const { inputMode = isNumber ? 'decimal' : nothing } = field;
  const { isNeeded = nothing, place = nothing } = field;
  const { screen } = form;
  const key = keyOf(field);
  const caption = captionOf(form, field);
  const value = textOf(form, field);
  const isAlone = form.isOneText;
  // A single text shows no caption, so the caption becomes its `aria-label` and is still heard.
  const name = isAlone ? caption : nothing;
  // `.value` sets the property and not the attribute, since the attribute no longer changes what
  // an input shows once the user has typed. What is typed goes to `Form.onChange` under `key`.
  return html`<label class=${shape(field)}>
    ${isAlone ? nothing : caption}
    <span class="entry ${isScanned ? 'm-barcode' : ''}">${
      type === 'note'
        ? html`<textarea key=${key} dir="auto" rows="4" tabindex=${place} maxlength=${maxLength} aria-label=${name}
            ?autofocus=${isAlone} .value=${value}></textarea>`
        : html`<input key=${key} dir="auto" type=${isNumber ? 'text' : type} ?number=${isNumber} tabindex=${place} aria-required=${isNeeded}
            maxlength=${maxLength} max=${max} inputmode=${inputMode}
            autocomplete="off" aria-label=${name} ?autofocus=${isAlone} .value=${value} />`
    }${
      isScanned
        ? html`<button type="button" class="tool" aria-label=${screen.text('barcode')}>${icon('scan')}</button>`
        : nothing
    }${
      tool
        ? html`<button type="button" class="tool" key=${tool.key} aria-label=${screen.text(tool.label)}>${icon(tool.icon)}</button>`
        : nothing
    }</span>
  </label>`;
}

/** What is chosen elsewhere: a day, or one of several records. */
function choiceView<Values extends object>(form: Form<Values>, field: FormField<Values>): TemplateResult {
  const { screen } = form;
  const key = keyOf(field);
  // The type of the screen comes first, so that fields with the same key on screens of different
  // types do not share an id.
  const id = `${screen.type}-${key}`;
  const value = textOf(form, field);
  // The button is named by its caption and its value together; its own text would tell only the
  // value. The key that clears is there only while there is something to clear: for `PODate` it
  // sends `PODateClear`, on which `Form.onTap` sets null.
  return html`<div class=${shape(field)}>
    <span id=${id}>${captionOf(form, field)}</span>
    <span class="entry">
      <button type="button" key=${key} id=${`${id}-value`} tabindex=${field.place ?? nothing} aria-labelledby=${`${id} ${id}-value`}
        aria-haspopup=${field.type === 'list' ? 'listbox' : 'dialog'}>${value}</button>
      ${
        field.isNullable && value
          ? html`<button type="button" class="tool" key=${`${key}Clear`} aria-label=${`${screen.text('clear')}: ${screen.text(field.label)}`}>
              ${icon('close')}
            </button>`
          : nothing
      }
    </span>
  </div>`;
}

function checkView<Values extends object>(form: Form<Values>, field: FormField<Values>): TemplateResult {
  // Made a boolean because `aria-checked` has to read "true" or "false", and the form keeps 1 or
  // 0.
  const isOn = Boolean(form.values[field.name]);
  return html`<button type="button" class="row check" role="checkbox" aria-checked=${isOn} key=${keyOf(field)}>
    ${tick(isOn)}<span class="name">${form.screen.text(field.label)}</span>
  </button>`;
}
