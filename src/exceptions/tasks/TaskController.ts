/** What the company has asked its user to do: his tasks by their state, and the one that he looks at. */
import { diffDays, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { namesOf } from '../../base/names.ts';
import { readTasks, type TrackedTask } from '../../core/product/exceptions.ts';
import { changeUserTasks } from '../../core/product/userTasks.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { TaskStatus } from '../../data/tables/exceptions.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { readStates, type States } from '../exceptionState.ts';
import { SmartFilter } from '../SmartFilter.ts';
import { completeTask } from './completeTask.ts';
import texts from './texts.ts';

export const isOpen = ({ StatusID }: TrackedTask): boolean => StatusID === TaskStatus.open;
const isOn = (date: string | null, now: string): boolean => date?.slice(0, 8) === now.slice(0, 8);

/** What the list is narrowed to. A task may be in several of them. */
export const taskFilters = {
  New: (task, now) => isOpen(task) && !task.TaskScheduleDate && isOn(task.TaskCreationDate, now),
  Today: (task, now) => isOpen(task) && isOn(task.TaskScheduleDate, now),
  Due: (task, now) => isOpen(task) && task.TaskToDate <= now,
  Completed: ({ StatusID }) => StatusID === TaskStatus.completed,
  All: () => true,
} satisfies Record<string, (task: TrackedTask, now: string) => boolean>;
export type TaskFilter = keyof typeof taskFilters;

const taskSearch = searchBy<TrackedTask>((task) => [
  ...namesOf(task, 'TaskDesc'),
  ...namesOf(task, 'TargetDesc'),
  ...namesOf(task, 'ExceptionDesc'),
]);

/** The values of `DefaultTaskScheduledDate`: a task is planned for today, unless the company wants the next business day. */
const TODAY = 1;

interface TaskConfig {
  FilterID?: TaskFilter;
  /** The one to look at, such as that of an exception. */
  UserTaskID?: number;
}

export class TaskController extends ScreenController<TaskConfig> {
  readonly taskStore = new RecordStore<TrackedTask>();
  FilterID: TaskFilter = 'New';
  readonly filter = new SmartFilter<TrackedTask>(this, { due: 'TaskToDate', asksPlanned: true });
  search = '';
  states: States = new Map();
  #openedId: number | undefined;

  async initPanel({ FilterID, UserTaskID }: TaskConfig) {
    if (!this.app.survey.hasClockedIn) return this.refuse('DoClockIn');
    await this.refreshTask();
    this.FilterID = FilterID ?? this.#firstFilter();
    this.#show();
    this.openPage({ name: 'list' });
    if (UserTaskID) this.#open(UserTaskID);
    return undefined;
  }

  async refreshTask(): Promise<void> {
    const tasks = await this.data.transaction(async (tx) => {
      this.states = await readStates(tx);
      return readTasks(this.app, tx);
    });
    this.taskStore.load([...tasks.filter(isOpen), ...tasks.filter((task) => !isOpen(task))]);
  }
  /** What was done above may have settled the task that is open: then the others come next. */
  async onDialogClose(): Promise<void> {
    const wasOpen = this.task && isOpen(this.task);
    await this.refreshTask();
    if (this.page?.name === 'task' && wasOpen && !(this.task && isOpen(this.task))) await this.closePage();
  }
  onPanelChange = (): Promise<void> => this.refreshTask();
  async refreshPanel({ UserTaskID }: TaskConfig): Promise<void> {
    await this.refreshTask();
    if (UserTaskID) this.#open(UserTaskID);
  }

  /** Tasks become due while he looks at them. */
  refreshInterval(): void {
    this.taskStore.refresh();
  }

  // The list ------------------------------------------------------------------------------------------------------------

  /** Those in such a state, of what the smart filter admits. */
  #in(filter: TaskFilter, tasks: readonly TrackedTask[]): readonly TrackedTask[] {
    const now = toTolkaString(this.now());
    return tasks.filter((task) => this.filter.admits(task) && taskFilters[filter](task, now));
  }
  count(filter: TaskFilter): number {
    return this.#in(filter, this.taskStore.allRows).length;
  }
  isDue(task: TrackedTask): boolean {
    return taskFilters.Due(task, toTolkaString(this.now()));
  }

  /** Nobody wants to begin with an empty list. */
  #firstFilter(): TaskFilter {
    return (['New', 'Today', 'Due'] as const).find((filter) => this.count(filter) > 0) ?? 'All';
  }

  onTaskFilterLabelTap({ key }: KeyTap): void {
    if (key === 'ShowAll') this.filter.clear();
    if (key in taskFilters) this.FilterID = key as TaskFilter;
    this.#show();
  }

  async onTitlebarButtonTap(key: string): Promise<void> {
    if (key === 'smartFilter' && (await this.filter.ask(this.taskStore.allRows))) this.#show();
  }

  geTitlebarSearchData(text: string): void {
    this.search = text;
    this.#show();
  }

  #show(): void {
    const { FilterID, taskStore } = this;
    this.titlebar = this.filter.titlebar({ title: texts.title });
    taskStore.clearFilter(true);
    taskStore.search((tasks) => this.#in(FilterID, tasks));
    if (this.search) taskStore.search(taskSearch(this.search));
  }

  // A task --------------------------------------------------------------------------------------------------------------

  /** The one that is open, as it is now. */
  get task(): TrackedTask | undefined {
    return this.taskStore.find(({ UserTaskID }) => UserTaskID === this.#openedId);
  }

  /** On a desktop it stands beside the list. */
  get marked(): TrackedTask | undefined {
    if (this.core.deviceType !== 'Desktop') return undefined;
    const { rows } = this.taskStore;
    return rows.find(({ UserTaskID }) => UserTaskID === this.#openedId) ?? rows[0];
  }

  async onTaskListItemTap({ element, key, record }: RecordTap<TrackedTask>): Promise<void> {
    if (key === 'CompleteTask') return completeTask(this, record);
    if (key === 'SchedualTask') return this.#schedule(record, element);
    this.#open(record.UserTaskID);
  }

  #open(id: number): void {
    this.#openedId = id;
    if (this.marked?.UserTaskID === id) return;
    if (this.page?.name !== 'task') this.openPage({ name: 'task', titlebar: { title: texts.details } });
  }

  async onTaskDetailsLabelTap({ element, key }: KeyTap): Promise<void> {
    const task = this.marked ?? this.task;
    if (task && (key === 'CompleteTask' || key === 'SchedualTask'))
      await this.onTaskListItemTap({ element, key, record: task });
  }

  /** Asks for the day of a task. Whoever plans one may mean all that are open, also those that the list does not show. */
  async #schedule(task: TrackedTask, dom: HTMLElement | undefined): Promise<void> {
    const { core, tolka } = this;
    const open = this.taskStore.allRows.filter(isOpen);
    const isForAll = tolka.getSetting('AllowScheduleAllTasks', 1) === 1 ? 1 : 0;
    const isForToday = tolka.getSetting('DefaultTaskScheduledDate', TODAY) === TODAY;
    const chosen = await core.addPanelModal('tolka-datepicker', {
      title: this.lan(task, 'TaskDesc'),
      dateValue: toTolkaDate(task.TaskScheduleDate) ?? (isForToday ? this.now() : tolka.GetNextBusinessDay()),
      min: this.now(),
      ScheduleAlltasks: open.length > 1 ? isForAll : undefined,
      openTasks: open.length,
      hideOnMaskTap: true,
      dom,
    });
    if (!chosen) return;
    // The day may have ended while he was choosing.
    if (diffDays(chosen.date, this.now()) < 0) return core.showMessage('SelectCorrectDate');
    const planned = chosen.ScheduleAlltasks ? open : [task];
    const ids = planned.map(({ UserTaskID }) => UserTaskID);
    const isSaved = await tolka.saveDocument(async (tx, save) => {
      await changeUserTasks(tx, save, ids, { TaskScheduleDate: toTolkaString(chosen.date) });
      return true;
    });
    if (!isSaved) return;
    await this.refreshTask();
    const day = this.utils.dateText(chosen.date, { weekday: 'long', day: 'numeric', month: 'long' });
    core.tell('tasksPlanned', [planned.length, day]);
  }
}
