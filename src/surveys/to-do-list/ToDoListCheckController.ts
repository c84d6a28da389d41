/** What a supervisor plans to do: the tasks of a day, and the one that is open. Past days stay as they are. */
import { addDays, diffDays } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { toInt } from '../../core/utils/numbers.ts';
import { TaskState, type ToDoTask } from '../../data/tables/toDoTasks.ts';
import type { KeyTap, LabelSwipe } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { Form } from '../../ui/form/Form.ts';
import { toDoTasks } from './queries.ts';
import { newTask, saveTask, type TaskValues } from './saveTask.ts';
import texts from './texts.ts';

export class ToDoListCheckController extends ScreenController {
  /** Those of all days. */
  #tasks: readonly ToDoTask[] = [];
  /** The day that is shown. */
  day = this.now();
  /** The task that is open. */
  form: Form<TaskValues> | undefined;
  #before: TaskValues | undefined;

  async initPanel(): Promise<void> {
    await this.#read();
    this.openPage({ name: 'day' });
  }

  onPanelChange(): Promise<void> {
    return this.#read();
  }

  async #read(): Promise<void> {
    this.#tasks = await this.data.transaction(toDoTasks);
  }

  // The day ---------------------------------------------------------------------------------------------------------------

  get tasks(): readonly ToDoTask[] {
    return this.#tasks.filter(({ ToDoDateInt }) => ToDoDateInt === toInt(this.day));
  }

  get isPast(): boolean {
    return diffDays(this.day, this.now()) < 0;
  }

  async onToDoListLabelTap({ key, element }: KeyTap): Promise<void> {
    if (key === 'PrevDate') this.#turn(-1);
    if (key === 'NextDate') this.#turn(1);
    if (key === 'ToDoListDate')
      this.day = (await this.tolka.showDatePicker({ dateValue: this.day, dom: element })) ?? this.day;
    if (key === 'Add' && (await this.#mayChange())) this.#open(newTask(this.day, this.now()));
  }

  /** Days lie beside each other as people read. */
  onToDoListLabelSwipe({ direction }: Pick<LabelSwipe, 'direction'>): void {
    const isForward = direction === (this.core.LangDir === 'RTL' ? 'right' : 'left');
    if (isForward || direction === 'left' || direction === 'right') this.#turn(isForward ? 1 : -1);
  }

  #turn(by: 1 | -1): void {
    this.day = addDays(this.day, by);
  }

  /** Its box says whether it is done, and says the other thing with the next tap. */
  async onTaskListTap({ key, record }: RecordTap<ToDoTask>): Promise<void> {
    if (key !== 'Checked') this.#open(record);
    else if (await this.#mayChange())
      await this.#save({
        ...record,
        ToDoTaskIsCompleted:
          record.ToDoTaskIsCompleted === TaskState.done ? TaskState.notDone : TaskState.done,
      });
  }

  // A task ----------------------------------------------------------------------------------------------------------------

  #open(task: TaskValues): void {
    const isNew = task.ToDoTaskID === undefined;
    const isLocked = task.ToDoTaskIsCompleted !== TaskState.open;
    this.#before = task;
    this.form = new Form(
      this,
      [
        { name: 'ToDoTask', type: 'text', label: texts.task, isLocked },
        { name: 'ToDoTaskNote', key: 'taskNote', type: 'note', label: texts.note, isNullable: true },
      ],
      task,
    );
    if (isNew) this.refusedField = 'ToDoTask';
    this.openPage({
      name: 'task',
      titlebar: { title: isNew ? texts.newTask : texts.task },
      confirmContainer: async () =>
        !this.isChanged || (await this.core.showConfirmMessage('cancelInvoice')) === true,
    });
  }

  get isChanged(): boolean {
    return JSON.stringify(this.form?.values) !== JSON.stringify(this.#before);
  }

  async onTaskLabelTap({ key }: Pick<KeyTap, 'key'>): Promise<void> {
    const task = this.form!.values;
    if (key === 'cancel') return void (await this.closePage());
    if (!(await this.#mayChange())) return;
    if (key === 'Delete') return this.#delete(task);
    if (!task.ToDoTask.trim()) return this.refuseField('ToDoTask', 'EmptyToDoTask');
    if (key === 'Done') await this.#save({ ...task, ToDoTaskIsCompleted: TaskState.done });
    if (key === 'Reject') await this.#save({ ...task, ToDoTaskIsCompleted: TaskState.notDone });
    if (key === 'Save' && (await this.#isSure(this.text(texts.save)))) await this.#save(task);
  }

  async #delete(task: TaskValues): Promise<void> {
    if (task.ToDoTaskIsCompleted !== TaskState.open) return this.core.showMessage('CantDeleteEditedTasks');
    if (await this.#isSure(this.text(texts.delete))) await this.#save({ ...task, ToDoTaskIsRemoved: 1 });
  }

  async #isSure(yesText: string): Promise<boolean> {
    return (await this.core.showConfirmMessage('ConfirmToDoList', [yesText], { yesText })) === true;
  }

  /** A day may have ended since the screen was opened. */
  async #mayChange(): Promise<boolean> {
    if (this.isPast) await this.core.showMessage('CantDeleteEditedTasks');
    return !this.isPast;
  }

  async #save(task: TaskValues): Promise<void> {
    if (!(await saveTask(this.app, task))) return;
    await this.#read();
    this.#before = this.form?.values;
    await this.closePage();
  }
}
