/** Draws the notes about a customer, and the one that is open. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString, toTolkaString } from '../../base/dates.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { Form } from '../../ui/form/Form.ts';
import { formActs, formFacts, formFields } from '../../ui/form/formFields.ts';
import {
  type NoteFilter,
  PRIORITIES,
  type CustomerNoteController as Screen,
} from './CustomerNoteController.ts';
import { heldBack, type NoteValues, noteFields, restrictionFields } from './noteForm.ts';
import type { ListedNote } from './queries.ts';
import texts from './texts.ts';

/**
 * The open form alone decides which page is drawn: `#openNote` sets it, and without one the list
 * appears.
 */
export const customerNoteView = (screen: Screen): TemplateResult =>
  screen.editor.form ? notePage(screen, screen.editor.form) : listPage(screen);

// The list ------------------------------------------------------------------------------------------------------------

function listPage(screen: Screen): TemplateResult {
  const { CustomerNoteFilter, canViewOnly, customerNoteStore } = screen;
  // The key of the button is a name from `PRIORITIES`, which `onCustomerNoteLabelTap` looks up
  // again. The same name finds the text, so a new priority needs an entry in `texts.ts` too.
  const filter = (key: NoteFilter) =>
    html`<button class="chip" key=${key} aria-pressed=${key === CustomerNoteFilter}>
      ${screen.text(texts[key])} <b>${screen.countOf(key)}</b>
    </button>`;
  // One handler serves both the filter keys and the foot, and tells the buttons apart by their
  // keys.
  const on = label({ tap: screen.onCustomerNoteLabelTap });
  // Who may only read still sees the button to write. Its key is then `NoNote`, which brings a
  // message instead of a form, and the hint to write something is left out of the empty list.
  return html`
    <div class="chips" role="group" aria-label=${screen.text(texts.show)} ${on}>
      ${(Object.keys(PRIORITIES) as NoteFilter[]).map(filter)}
    </div>
    <div class="body">
      ${list({
        store: customerNoteStore,
        row: noteRow(screen),
        key: ({ HHNoteID }) => HHNoteID,
        tap: screen.onCustomerNoteListItemTap,
        blank: blank(
          'message',
          screen.text(texts.noNotes),
          canViewOnly ? undefined : screen.text(texts.noNotesHint),
        ),
      })}
    </div>
    <footer class="foot"><div class="acts" ${on}>
      <button class="btn main" key=${canViewOnly ? 'NoNote' : 'AddNote'}>${screen.text(texts.write)}</button>
    </div></footer>`;
}

function noteRow(screen: Screen): (note: ListedNote) => TemplateResult {
  // Taken once for all rows of a drawing, in the form in which the notes hold their dates, so both
  // can be compared as text.
  const now = toTolkaString(screen.now());
  return (note) => {
    // A note is over when it was switched off or its end has passed. One that ends at
    // 20260304235959999 holds through 4 March and is over from 20260305000000000.
    const isOver = !note.HHNoteIsActive || note.HHNoteEndDate < now;
    // `heldBack` gives names that are also keys of the texts. A note with `RestrictionReturns` 1
    // and zeros elsewhere gives `Returns`, shown as "With approval: Returns".
    const limits = heldBack(note).map((work) => screen.text(texts[work]));
    return html`<button class="row ${isOver ? 'past' : ''}" key="itemPage">
      <span class="lead" style=${`color: ${screen.tolka.getHexColor(note.HHNoteColor)}`}>${icon('message')}</span>
      <span class="name">${marked(note.HHNoteDesc, screen.filterText)}
        ${limits.length > 0 ? html`<small>${icon('lock')} ${screen.text(texts.needsApproval, screen.utils.series(limits))}</small>` : nothing}
      </span>
      <span class="meta">
        <span>${screen.lan(note, 'HHNoteCategoryDesc')} · ${
          isOver ? screen.text(texts.over) : screen.text(texts.untilDay, toDMYString(note.HHNoteEndDate))
        }</span>
        ${note.NotePriorityID === PRIORITIES.High ? html`<span class="state warn">${icon('warn')}${screen.text(texts.important)}</span>` : nothing}
      </span>
    </button>`;
  };
}

// A note --------------------------------------------------------------------------------------------------------------

function notePage(screen: Screen, form: Form<NoteValues>): TemplateResult {
  // To read, the note is drawn as facts without entries, and without a foot there is no key to
  // save. Which restrictions appear was settled by `#openNote` when it built the form.
  if (screen.canViewOnly) return html`<div class="body"><div class="pack">${formFacts(form)}</div></div>`;
  const tap = screen.onCustomerNoteDetailsLabelTap;
  const name = screen.text(texts.color);
  // The colour is none of the form's fields, so it is drawn by hand. Its key leads to
  // `#chooseColor`, and the icon shows the colour as it is now in the values.
  const color = html`<div class="field">
    <span id="note-color">${name}</span>
    <span class="entry"><button type="button" key="HHNoteColor" aria-labelledby="note-color" aria-haspopup="dialog">
      <span style=${`color: ${screen.tolka.getHexColor(form.values.HHNoteColor)}`}>${icon('message')}</span>
    </button></span>
  </div>`;
  // Both events go to the editor: `input` comes with each keystroke, `change` when an entry is
  // completed.
  const on = label({ tap, input: screen.editor.onChange, change: screen.editor.onChange });
  // Two groups of fields share one form, so they are saved together. The main button gets the key
  // `save`, for which `onCustomerNoteDetailsLabelTap` waits.
  return html`<div class="body" ${on}><div class="pack">
      ${formFields(form, color, noteFields(screen.choices))}
      <h2 class="head">${screen.text(texts.restrictions)}</h2>
      ${formFields(form, nothing, restrictionFields(screen.choices))}
    </div></div>
    <footer class="foot" ${on}>${formActs(screen, screen.text(texts.save), { ok: 'save' })}</footer>`;
}
