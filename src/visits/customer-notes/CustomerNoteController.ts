/** The notes about the visited customer: the important ones first, to read, to write and to change. */
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { bfruNote } from '../../data/tables/notes.ts';
import { FormPage } from '../../documents/FormPage.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { Form } from '../../ui/form/Form.ts';
import { type NoteValues, newNote, noteFields, restrictionFields, settleDays, valuesOf } from './noteForm.ts';
import { customerNotes, type ListedNote, type NoteChoices, noteChoices } from './queries.ts';
import texts from './texts.ts';

/** The filters of the list: the priority that goes with each key. */
export const PRIORITIES = { All: undefined, High: 1, Medium: 2, Low: 3 } as const;
export type NoteFilter = keyof typeof PRIORITIES;

/** Values of `ChangeHHNote`; with all others notes are changed freely. */
const READ_ONLY = 0;
const WITH_APPROVAL = 1;

const search = searchBy<ListedNote>(({ HHNoteDesc }) => [HHNoteDesc]);

/**
 * Has two pages: the list, and above it one note in `editor`. `refreshNote` fills the store and
 * the choices, the filter and the search narrow what the store shows, and a tap copies a row into
 * a form. Rows of the store are not edited themselves; `#save` writes the values of the form.
 */
export class CustomerNoteController extends ScreenController {
  readonly customerNoteStore = this.data.createStore<ListedNote>();
  /**
   * Empty until `refreshNote` has run. A note made before that would get priority 0 and no
   * category.
   */
  choices: NoteChoices = { priorities: [], categories: [], restrictions: [] };
  CustomerNoteFilter: NoteFilter = 'All';
  /** What the list is searched for. */
  filterText = '';
  canViewOnly = false;
  /** Its approvals are asked for when the screen opens, and saved with each note that is changed. */
  readonly asker = new UserAsker(this.app);

  /** The note that is open. */
  readonly editor = new FormPage<NoteValues>(this);

  async initPanel() {
    // This comes first: the check for an empty list needs the rows, and `#openNote` needs the
    // choices for its fields.
    await this.refreshNote();
    const kept = this.editor.takeUp();
    const mode = this.tolka.getSetting<number>('ChangeHHNote');
    this.canViewOnly = mode === READ_ONLY;
    // Who may only read has no use for an empty list. With one note or more the screen opens for
    // reading.
    if (this.canViewOnly && this.customerNoteStore.totalCount === 0)
      return this.refuse('NoPrivilegeToAccess');
    if (mode === WITH_APPROVAL) {
      const approval = await this.asker.approvals.ask('HHNoteAddUpdate', { messageCode: 'EditCustomerNote' });
      // Without the approval the screen still opens, but for reading.
      this.canViewOnly = !approval;
    }
    this.openPage({ name: 'notes' });
    // A note that was being written when the app stopped is opened again over the list, so closing
    // it leads there. `before` stays what changes are measured against, `typed` is what the user
    // had entered.
    if (kept && !this.canViewOnly) this.#openNote(kept.before, kept.typed);
    return undefined;
  }

  async onPanelChange(): Promise<void> {
    // The rows are loaded anew first, so that the chosen priority and the search are applied to
    // the new ones.
    await this.refreshNote();
    this.applyCustomerNoteFilter();
  }

  async refreshNote(): Promise<void> {
    const { core, data } = this;
    const customerId = core.getIntSetting('VisitCustomerID', 0);
    // Choices and notes are read in one transaction, so they belong to the same state of the data.
    const notes = await core.busy('LoadingItem', () =>
      data.transaction(async (tx) => {
        this.choices = await noteChoices(tx);
        return customerNotes(tx, customerId);
      }),
    );
    this.customerNoteStore.load(notes);
  }

  // The list --------------------------------------------------------------------------------------------------------

  countOf(filter: NoteFilter): number {
    const { allRows } = this.customerNoteStore;
    const priority = PRIORITIES[filter];
    // Counts all rows, whatever the filter shows. With one medium and one low note the keys say
    // All 2, High 0, Medium 1 and Low 1.
    return allRows.filter(({ NotePriorityID }) => !priority || NotePriorityID === priority).length;
  }

  applyCustomerNoteFilter(): void {
    const { customerNoteStore, filterText } = this;
    const priority = PRIORITIES[this.CustomerNoteFilter];
    // Starts from the full list, so that a change from Medium to Low does not look for low notes
    // among the medium ones.
    customerNoteStore.clearFilter(true);
    customerNoteStore.filter(({ NotePriorityID }) => !priority || NotePriorityID === priority);
    if (filterText) customerNoteStore.search(search(filterText));
  }

  geTitlebarSearchData(text: string): void {
    this.filterText = text;
    this.applyCustomerNoteFilter();
  }

  async onCustomerNoteLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    if (key === 'NoNote') await this.core.showMessage('noPrivilegeToAddNote');
    if (key === 'AddNote') {
      const customerId = this.core.getIntSetting('VisitCustomerID', 0);
      this.#openNote(newNote(this, customerId, this.choices));
    }
    // Asks for the key and not for its value, because the value of `All` is undefined.
    if (key in PRIORITIES) {
      this.CustomerNoteFilter = key as NoteFilter;
      this.applyCustomerNoteFilter();
    }
  }

  onCustomerNoteListItemTap({ record }: Pick<RecordTap<ListedNote>, 'record'>): void {
    this.#openNote(valuesOf(this, record));
  }

  // The note --------------------------------------------------------------------------------------------------------

  #openNote(values: NoteValues, typed?: NoteValues): void {
    // To read, only the work that it holds back is worth a line.
    const restrictions = restrictionFields(this.choices).filter(
      ({ name }) => !this.canViewOnly || values[name],
    );
    // Judged by the text the note had at first, not by what was typed, so an interrupted new note
    // is still called new when it is taken up.
    const title = values.HHNoteDesc === '' ? texts.customerNoteNew : texts.customernoteEdit;
    const fields = [...noteFields(this.choices), ...restrictions];
    this.editor.open({ name: 'note', titlebar: { title } }, new Form(this, fields, values, typed));
  }

  async onCustomerNoteDetailsLabelTap(tap: KeyTap): Promise<void> {
    if (tap.key === 'cancel') await this.closePage();
    else if (tap.key === 'save') await this.#save();
    else if (tap.key === 'HHNoteColor') await this.#chooseColor();
    else await this.editor.onTap(tap);
  }

  async #chooseColor(): Promise<void> {
    const { values } = this.editor.form!;
    const chosen = await this.core.addPanelModal('core-colorpicker', { RecordData: values });
    if (chosen) values.HHNoteColor = chosen;
    // The colour is set here directly and not through `onChange` of the editor, so the editor has
    // to be told to keep it.
    this.editor.keep();
  }

  async #save(): Promise<void> {
    const { before, values } = this.editor.form!;
    // Days become moments before they are compared, and the check then sees the values that are
    // saved.
    const note = settleDays(values, before);
    const { HHNoteEndDate: end, HHNoteStartDate: start } = note;
    if (!note.HHNoteDesc.trim()) return this.refuseField('HHNoteDesc', 'noteIsEmpty');
    // Moments are strings of digits from year to millisecond, so their order as text is their
    // order in time. An end of 20260301235959999 is refused for a start on 2 March, and so is a
    // missing one.
    if (!end || end <= start) return this.refuseField('HHNoteEndDate', 'noteEndsTooSoon');
    // The note and its approvals are written in one transaction, so neither is stored without the
    // other.
    const saved = await this.tolka.saveDocument(async (tx, save) => {
      await save.replace(bfruNote, [{ ...note, HHNoteEndDate: end }]);
      await this.asker.approvals.save(tx);
      return true;
    });
    // If nothing was saved the form stays open, with all that was typed.
    if (saved) await this.editor.close();
  }
}
