/** Draws the tasks of a day, and the one that is open. */
import { html, nothing, type TemplateResult } from 'lit';
import { TaskState, type ToDoTask } from '../../data/tables/toDoTasks.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, tickKey } from '../../kit/parts.ts';
import type { Form } from '../../ui/form/Form.ts';
import { formActs, formFacts, formFields } from '../../ui/form/formFields.ts';
import type { TaskValues } from './saveTask.ts';
import type { ToDoListCheckController as Screen } from './ToDoListCheckController.ts';
import texts from './texts.ts';

/**
 * The open form alone decides which page is drawn, so the day returns as soon as the editor has no
 * form.
 */
export const toDoListCheckView = (screen: Screen): TemplateResult =>
  screen.editor.form ? taskPage(screen, screen.editor.form) : dayPage(screen);

// The day -----------------------------------------------------------------------------------------------------------------

function dayPage(screen: Screen): TemplateResult {
  // Both are worked out anew on each access, so they are read once for the whole drawing. A past
  // day loses the Add key and the hint to write something down, and its boxes are disabled.
  const { isPast, tasks } = screen;
  return html`
    <div class="body" ${label({ turn: screen.turn })}>
      ${list({
        rows: tasks,
        key: ({ ToDoTaskID }) => ToDoTaskID,
        row: (task) => taskRow(screen, task),
        tap: screen.onTaskListTap,
        blank: isPast
          ? blank('list', screen.text(texts.nothingPlanned))
          : blank('list', screen.text(texts.nothing), screen.text(texts.nothingHint)),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onToDoListLabelTap })}>
      ${dayKeys(screen)}
      ${
        isPast
          ? html`<p class="rest">${icon('lock')}${screen.text(texts.past)}</p>`
          : html`<button class="btn main" key="Add">${icon('plus')}${screen.text(texts.add)}</button>`
      }
    </footer>`;
}

/**
 * The keys sit in the foot, whose label hands their taps to onToDoListLabelTap. Their names must
 * match the ones compared there.
 */
function dayKeys(screen: Screen): TemplateResult {
  const { day, utils } = screen;
  return html`<div class="ends">
    <button class="tool" key="PrevDate" aria-label=${screen.text(texts.before)}>${icon('previous')}</button>
    <button class="btn" key="ToDoListDate" aria-haspopup="dialog">
      <span>${utils.dateText(day, { weekday: 'long', day: 'numeric', month: 'long' })}
        <small>${utils.daysAgo(day)}</small></span>
    </button>
    <button class="tool" key="NextDate" aria-label=${screen.text(texts.after)}>${icon('next')}</button>
  </div>`;
}

/**
 * The text and the note stand in bdi, so that an Arabic task in an English list, or the reverse,
 * keeps its own direction and does not disturb what is around it.
 */
function taskRow(screen: Screen, { ToDoTask, ToDoTaskIsCompleted, ToDoTaskNote }: ToDoTask): TemplateResult {
  // The box has three looks for the three states: ticked for done, mixed for not done and blank
  // for open.
  const isDone = ToDoTaskIsCompleted === TaskState.done;
  const isNotDone = ToDoTaskIsCompleted === TaskState.notDone;
  // The row and the name share the key `task`, so a tap beside the text opens the task as well.
  // Only the box has a key of its own, Checked.
  return html`<div class="row ${isDone ? 'past' : ''}" key="task">
    ${tickKey('Checked', isNotDone ? 'mixed' : isDone, screen.text(texts.check, ToDoTask), screen.isPast)}
    <button class="name" key="task"><bdi>${ToDoTask}</bdi>
      ${ToDoTaskNote ? html`<small class="lines"><bdi>${ToDoTaskNote}</bdi></small>` : nothing}</button>
    ${isNotDone ? html`<span class="meta"><span class="state warn">${screen.text(texts.notDone)}</span></span>` : nothing}
  </div>`;
}

// A task ------------------------------------------------------------------------------------------------------------------

function taskPage(screen: Screen, form: Form<TaskValues>): TemplateResult {
  // This holds for a task opened on a past day and for one that was open when its day ended: the
  // next drawing shows facts in place of fields, with no keys to save or delete.
  if (screen.isPast) return html`<div class="body"><div class="pack">${formFacts(form)}</div></div>`;
  // A new task has no number, and numbers given here start at 1, so the number also tells whether
  // the task was saved before.
  const { ToDoTaskID, ToDoTaskIsCompleted } = form.values;
  // Body and foot share one handler, as Done and Reject are in the body, and Save and Delete in
  // the foot.
  const tap = screen.onTaskLabelTap;
  // The key whose value equals the state is shown as pressed. For an open task neither is.
  const state = (key: 'Done' | 'Reject', text: string, value: number) =>
    html`<button type="button" class="chip" key=${key} aria-pressed=${ToDoTaskIsCompleted === value}>${text}</button>`;
  // A new task shows no state keys, since it has to be saved first. Delete appears just for a
  // saved task that is still open; a new or finished one gets the usual form keys, with Save as
  // the one that confirms.
  return html`<div class="body" ${label({ tap, input: screen.editor.onChange, change: screen.editor.onChange })}>
      ${
        ToDoTaskID
          ? html`<div class="chips" role="group" aria-label=${screen.text(texts.state)}>
              ${state('Done', screen.text(texts.done), TaskState.done)}
              ${state('Reject', screen.text(texts.notDone), TaskState.notDone)}
            </div>`
          : nothing
      }
      <div class="pack">${formFields(form)}</div>
    </div>
    <footer class="foot" ${label({ tap })}>${
      ToDoTaskID && ToDoTaskIsCompleted === TaskState.open
        ? html`<div class="acts">
            <button class="btn" key="Delete" aria-label=${screen.text(texts.delete)}>${icon('delete')}</button>
            <button class="btn main" key="Save" submitButton>${screen.text(texts.save)}</button>
          </div>`
        : formActs(screen, screen.text(texts.save), { ok: 'Save' })
    }</footer>`;
}
