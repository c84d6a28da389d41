/** What a supervisor plans to do: the tasks of a day, and the one that is open. Past days stay as they are. */
import { addDays, dayNumber, diffDays, toTolkaDate } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { TaskState, type ToDoTask } from '../../data/tables/toDoTasks.ts';
import { FormPage } from '../../documents/FormPage.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { Form } from '../../ui/form/Form.ts';
import { toDoTasks } from './queries.ts';
import { newTask, saveTask, type TaskValues } from './saveTask.ts';
import texts from './texts.ts';

/** The company may have sent such a one. */
const isLeftEmpty = ({ ToDoTask, ToDoTaskIsCompleted }: ToDoTask): boolean =>
  ToDoTaskIsCompleted === TaskState.open && !ToDoTask.trim();

/**
 * Holds the tasks of all days, so that turning to another day only filters them anew and reads
 * nothing. Each change asks #mayChange first and ends in #save, which writes, reads all tasks
 * again and closes the task. The editor keeps what is typed, and its form tells the view which
 * page to draw.
 */
export class ToDoListCheckController extends ScreenController {
  /** Those of all days. */
  #tasks: readonly ToDoTask[] = [];
  /** The day that is shown. */
  day = this.now();
  /** The task that is open. */
  readonly editor = new FormPage<TaskValues>(this);

  async initPanel(): Promise<void> {
    await this.#read();
    // What was typed before the app was killed, if anything. The day is opened first even then, so
    // that it lies beneath the task when that closes.
    const kept = this.editor.takeUp();
    this.openPage({ name: 'day' });
    if (!kept) return;
    // The create date of a task holds the day it is planned for, so the list behind the task is
    // the right one. Without a readable date the day stays today.
    this.day = toTolkaDate(kept.before.ToDoCreateDate) ?? this.day;
    this.#open(kept.before, kept.typed);
  }

  onPanelChange(): Promise<void> {
    return this.#read();
  }

  async #read(): Promise<void> {
    this.#tasks = await this.data.transaction(toDoTasks);
  }

  // The day ---------------------------------------------------------------------------------------------------------------

  get tasks(): readonly ToDoTask[] {
    // Compares whole day numbers, so the time of day in `day` does not matter.
    return this.#tasks.filter(({ ToDoDateInt }) => ToDoDateInt === dayNumber(this.day));
  }

  get isPast(): boolean {
    // Asks the clock each time, so a day becomes past at midnight without any event. Today gives 0
    // and tomorrow 1, and both can be changed.
    return diffDays(this.day, this.now()) < 0;
  }

  async onToDoListLabelTap({ key, element }: KeyTap): Promise<void> {
    if (key === 'PrevDate') this.turn(-1);
    if (key === 'NextDate') this.turn(1);
    if (key === 'ToDoListDate')
      this.day = (await this.tolka.showDatePicker({ dateValue: this.day, dom: element })) ?? this.day;
    // An empty task of this day is filled in before a new one is made, so empty ones do not pile
    // up.
    if (key === 'Add' && (await this.#mayChange()))
      this.#open(this.tasks.find(isLeftEmpty) ?? newTask(this.day, this.now()));
  }

  turn(by: 1 | -1): void {
    this.day = addDays(this.day, by);
  }

  /** Its box says whether it is done, and says the other thing with the next tap. */
  async onTaskListTap({ key, record }: RecordTap<ToDoTask>): Promise<void> {
    // Any other key opens the task, on a past day too, where it is only read. The box leads from
    // open to done, then to not done and back to done, but never to open again.
    if (key !== 'Checked') this.#open(record);
    else if (await this.#mayChange())
      await this.#save({
        ...record,
        ToDoTaskIsCompleted:
          record.ToDoTaskIsCompleted === TaskState.done ? TaskState.notDone : TaskState.done,
      });
  }

  // A task ----------------------------------------------------------------------------------------------------------------

  #open(task: TaskValues, typed?: TaskValues): void {
    const isNew = task.ToDoTaskID === undefined;
    // Once a task is done or not done its text is fixed. The note can still be written.
    const isLocked = task.ToDoTaskIsCompleted !== TaskState.open;
    const form = new Form<TaskValues>(
      this,
      [
        { name: 'ToDoTask', type: 'text', label: texts.task, isLocked },
        { name: 'ToDoTaskNote', key: 'taskNote', type: 'note', label: texts.note, isNullable: true },
      ],
      task,
      typed,
    );
    this.editor.open({ name: 'task', titlebar: { title: isNew ? texts.newTask : texts.task } }, form);
    if (!task.ToDoTask) this.focusField('ToDoTask');
  }

  async onTaskLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    const task = this.editor.form?.values;
    if (!task) return; // A second tap comes when the page is closing.
    // Leaving comes before the check of the day, so a task can be closed even when its day has
    // ended.
    if (key === 'cancel') return void (await this.closePage());
    if (!(await this.#mayChange())) return;
    // Comes before the check for empty text, so an empty task can be deleted.
    if (key === 'Delete') return this.#delete(task);
    if (!task.ToDoTask.trim()) return this.refuseField('ToDoTask', 'EmptyToDoTask');
    if (key === 'Done') await this.#save({ ...task, ToDoTaskIsCompleted: TaskState.done });
    if (key === 'Reject') await this.#save({ ...task, ToDoTaskIsCompleted: TaskState.notDone });
    if (key === 'Save' && (await this.#isSure(this.text(texts.save)))) await this.#save(task);
  }

  async #delete(task: TaskValues): Promise<void> {
    if (task.ToDoTaskIsCompleted !== TaskState.open) return this.core.showMessage('CantDeleteEditedTasks');
    // The row stays and is only marked, so its number is not given out again.
    if (await this.#isSure(this.text(texts.delete))) await this.#save({ ...task, ToDoTaskIsRemoved: 1 });
  }

  async #isSure(yesText: string): Promise<boolean> {
    // Anything but a clear yes counts as no.
    return (await this.core.showConfirmMessage('ConfirmToDoList', [yesText], { yesText })) === true;
  }

  /** A day may have ended since the screen was opened. */
  async #mayChange(): Promise<boolean> {
    // The user is told the reason here, so callers just stop on false.
    if (this.isPast) await this.core.showMessage('CantDeleteEditedTasks');
    return !this.isPast;
  }

  async #save(task: TaskValues): Promise<void> {
    // If nothing was saved, the page stays open with what was typed. Otherwise the tasks are read
    // before the page closes, so that the list beneath is already up to date.
    if (!(await saveTask(this.app, task, this.editor.saved))) return;
    await this.#read();
    await this.editor.close();
  }
}
