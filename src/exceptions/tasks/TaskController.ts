/** What the company has asked its user to do: his tasks by their state, and the one that he looks at. */
import { diffDays, toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { readTasks, type TrackedTask } from '../../core/product/exceptions.ts';
import { changeUserTasks } from '../../core/product/userTasks.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { TaskStatus } from '../../data/tables/exceptions.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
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

const LANGUAGES = [1, 2, 3, 4] as const;
const taskSearch = searchBy<TrackedTask>((task) =>
  (['TaskDesc', 'TargetDesc', 'ExceptionDesc'] as const).flatMap((name) =>
    LANGUAGES.map((language) => task[`${name}Lan${language}`]),
  ),
);

/** The values of `DefaultTaskScheduledDate`: a task is planned for today, unless the company wants the next business day. */
const TODAY = 1;

interface TaskConfig {
  FilterID?: TaskFilter;
}

export class TaskController extends ScreenController<TaskConfig> {
  readonly taskStore = new RecordStore<TrackedTask>();
  FilterID: TaskFilter = 'New';
  #search = '';
  #openedId: number | undefined;

  async initPanel({ FilterID }: TaskConfig) {
    if (!this.app.survey.hasClockedIn) return this.refuse('DoClockIn');
    await this.refreshTask();
    this.#show(FilterID ?? this.#firstFilter());
    this.openPage({ name: 'list' });
    return undefined;
  }

  /** After a download, a survey, or whatever else was done above. */
  async refreshTask(): Promise<void> {
    const tasks = await this.data.transaction((tx) => readTasks(this.app, tx));
    this.taskStore.load([...tasks.filter(isOpen), ...tasks.filter((task) => !isOpen(task))]);
  }
  onDialogClose = (): Promise<void> => this.refreshTask();
  onPanelChange = (): Promise<void> => this.refreshTask();
  refreshPanel = (): Promise<void> => this.refreshTask();

  /** Tasks become due while he looks at them. */
  refreshInterval(): void {
    this.taskStore.refresh();
  }

  // The list ------------------------------------------------------------------------------------------------------------

  isIn(filter: TaskFilter, task: TrackedTask): boolean {
    return taskFilters[filter](task, toTolkaString(this.now()));
  }
  count(filter: TaskFilter): number {
    return this.taskStore.allRows.filter((task) => this.isIn(filter, task)).length;
  }

  /** Nobody wants to begin with an empty list. */
  #firstFilter(): TaskFilter {
    return (['New', 'Today', 'Due'] as const).find((filter) => this.count(filter) > 0) ?? 'All';
  }

  onTaskFilterLabelTap({ key }: KeyTap): void {
    if (key) this.#show(key in taskFilters ? (key as TaskFilter) : 'All');
  }

  geTitlebarSearchData(text: string): void {
    this.#search = text;
    this.#show(this.FilterID);
  }

  #show(filter: TaskFilter): void {
    const { taskStore } = this;
    this.FilterID = filter;
    taskStore.clearFilter(true);
    taskStore.filter((task) => this.isIn(filter, task));
    if (this.#search) taskStore.search(taskSearch(this.#search));
  }

  // A task --------------------------------------------------------------------------------------------------------------

  /** The one that is open, as it is now. */
  get task(): TrackedTask | undefined {
    return this.taskStore.find(({ UserTaskID }) => UserTaskID === this.#openedId);
  }

  async onTaskListItemTap({ element, key, record }: RecordTap<TrackedTask>): Promise<void> {
    if (key === 'CompleteTask') return completeTask(this, record);
    if (key === 'SchedualTask') return this.#schedule(record, element);
    this.#openedId = record.UserTaskID;
    this.openPage({ name: 'task', titlebar: { title: texts.details } });
  }

  async onTaskDetailsLabelTap({ element, key }: KeyTap): Promise<void> {
    const { task } = this;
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
