/** Draws the tasks, and the one that is open with what has led to it. */
import { html, nothing, type TemplateResult } from 'lit';
import { ref } from 'lit/directives/ref.js';
import { toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import type { TrackedTask } from '../../core/product/exceptions.ts';
import { TaskStatus } from '../../data/tables/exceptions.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, fact, initials } from '../../kit/parts.ts';
import { bringIntoView } from '../../kit/scroll.ts';
import { marked } from '../../kit/search.ts';
import { figuresView, readFigures } from '../exceptionFigures.ts';
import { stateName } from '../exceptionState.ts';
import { isAnswered } from './completeTask.ts';
import { isOpen, type TaskController, type TaskFilter, taskFilters } from './TaskController.ts';
import texts from './texts.ts';

type Screen = TaskController;

/** The value of `PriorityID` for what comes first. */
const URGENT = 1;

/**
 * When a new reading no longer has the open task, the list is drawn in place of an empty page.
 */
export const taskView = (screen: Screen): TemplateResult =>
  screen.page?.name === 'task' && screen.task ? taskPage(screen, screen.task) : listPage(screen);

// The list ----------------------------------------------------------------------------------------------------------------

function listPage(screen: Screen): TemplateResult {
  // The chips stand in the order in which taskFilters declares its keys.
  const filters = Object.keys(taskFilters) as TaskFilter[];
  // Undefined unless on a desktop, and there too when the list has no rows. Then the list stands
  // alone and its rows carry their own keys. This is the controller's marked task; the imported
  // function of that name highlights what was searched for.
  const beside = screen.marked;
  const tasks = list({
    store: screen.taskStore,
    key: ({ UserTaskID }) => UserTaskID,
    // The marked task is handed in, so that it is looked up once for a drawing and not again for
    // every row.
    row: (task) => taskRow(screen, task, beside),
    tap: screen.onTaskListItemTap,
    ...(beside && { lead: screen.onTaskListItemTap }),
    blank: noTasks(screen),
  });
  // One handler serves all chips and tells them apart by their key. The counts follow the smart
  // filter but not the search, so a chip may say 2 while the searched list shows nothing.
  return html`
    <div class="chips" role="group" aria-label=${screen.text(texts.filters)} ${label({ tap: screen.onTaskFilterLabelTap })}>
      ${filters.map(
        (filter) => html`<button class="chip" key=${filter} aria-pressed=${filter === screen.FilterID}
          ${filter === screen.FilterID ? ref(bringIntoView) : nothing}>
          ${filterName(screen, filter)} ${screen.count(filter)}
        </button>`,
      )}${screen.filter.chip()}
    </div>
    <div class="body">
      ${
        beside
          ? html`<div class="blocks">
              <section>${tasks}</section>
              <section class="stays" aria-label=${screen.text(texts.details)} ${label({ tap: screen.onTaskDetailsLabelTap })}>
                ${taskFacts(screen, beside, isOpen(beside) ? html`<div class="acts">${taskKeys(screen, beside, 'btn')}</div>` : nothing)}
              </section>
            </div>`
          : tasks
      }
    </div>`;
}

/** One of them is a state. */
const filterName = (screen: Screen, filter: TaskFilter): string =>
  filter === 'Completed' ? stateName(screen, TaskStatus.completed) : screen.text(texts[filter]);

/**
 * Tells three cases apart: there are no tasks at all, the filter or the search leaves none, or
 * just the chosen state is empty. Only the last one offers a way out, since All would be empty too
 * in the others.
 */
function noTasks(screen: Screen): TemplateResult {
  if (screen.taskStore.totalCount === 0)
    return blank('list', screen.text('NoTasks'), screen.text('NoTasks.more'));
  const all = screen.count('All');
  if (screen.FilterID === 'All' || all === 0) return blank('search', screen.text('nothingFound'));
  // Its key is that of the chip All, so tapping it does the same, and the smart filter stays as it
  // is.
  const showAll = html`<button class="btn" key="All">${screen.text(texts.showAll, all)}</button>`;
  // It needs a handler of its own, because it is drawn in the list and not among the chips.
  return html`<div ${label({ tap: screen.onTaskFilterLabelTap })}>
    ${blank('list', screen.text(texts.noneOfThese), undefined, showAll)}
  </div>`;
}

/** On a desktop its keys stand beside the list, with all that is told of it. */
function taskRow(screen: Screen, task: TrackedTask, beside: TrackedTask | undefined): TemplateResult {
  // Both come from the same store, so comparing the objects is enough. Without a marked task no
  // row matches.
  const isMarked = task === beside;
  const name = screen.lan(task, 'TaskDesc');
  const target = screen.lan(task, 'TargetDesc');
  // The keys stand next to the row and not in it, since a button must not contain another button.
  return html`<div>
    <button class="row ${isOpen(task) ? '' : 'past'} ${isMarked ? 'on' : ''}" key="task" aria-current=${isMarked || nothing}>
      <span class="lead" aria-hidden="true">${initials(target)}</span>
      <span class="name">${marked(name, screen.search)}<small>${marked(target, screen.search)}</small></span>
      <span class="meta">${taskState(screen, task)}</span>
    </button>
    ${isOpen(task) && !beside ? html`<div class="chips">${taskKeys(screen, task, 'chip')}</div>` : nothing}
  </div>`;
}

/** When it has to be done, when it will be, and whether it comes first; or what has become of it. */
function taskState(screen: Screen, task: TrackedTask): unknown {
  const { TaskScheduleDate, TaskToDate } = task;
  // A settled task shows its state alone: its dates and its urgency no longer matter.
  if (!isOpen(task)) return html`<span>${screen.lan(task, 'Status')}</span>`;
  const day = (text: Text, date: string): string => screen.text(text, screen.utils.daysAgo(date));
  const isDue = screen.isDue(task);
  return html`<span class=${isDue ? 'state warn' : ''}>${isDue ? icon('due') : nothing}${day(isDue ? texts.wasDue : texts.due, TaskToDate)}</span>
    ${urgency(screen, task)}
    ${TaskScheduleDate ? html`<span>${day(texts.planned, TaskScheduleDate)}</span>` : nothing}`;
}

/**
 * Asks for itself whether the task is open, because taskFacts also draws settled ones.
 */
const urgency = (screen: Screen, task: TrackedTask): TemplateResult | typeof nothing =>
  task.PriorityID === URGENT && isOpen(task)
    ? html`<span class="state bad">${icon('warn')}${screen.text(texts.urgent)}</span>`
    : nothing;

/** What can be done with it, the next step last. */
const taskKeys = (screen: Screen, task: TrackedTask, look: 'chip' | 'btn'): TemplateResult => {
  // Many have the same to do with different people.
  const name = [screen.lan(task, 'TaskDesc'), screen.lan(task, 'TargetDesc')].filter(Boolean).join(', ');
  // The first argument becomes the key that the controller compares on a tap, so its spelling has
  // to match there, SchedualTask included.
  const key = (tap: string, text: Text, more = '') =>
    html`<button class="${look} ${more}" key=${tap} aria-label=${`${screen.text(text)}: ${name}`}>${screen.text(text)}</button>`;
  // A task without questions gets only the key for planning. Whether it is open is for the callers
  // to ask first.
  return html`${key('SchedualTask', texts.plan)}${isAnswered(task) ? key('CompleteTask', texts.answer, 'main') : nothing}`;
};

// A task ------------------------------------------------------------------------------------------------------------------

const taskPage = (screen: Screen, task: TrackedTask): TemplateResult =>
  html`<div class="body">${taskFacts(screen, task)}</div>
    ${
      isOpen(task)
        ? html`<footer class="foot" ${label({ tap: screen.onTaskDetailsLabelTap })}>
            <div class="acts">${taskKeys(screen, task, 'btn')}</div>
          </footer>`
        : nothing
    }`;

/** What it is about, perhaps with what can be done, and the figures that have led to it. */
function taskFacts(screen: Screen, task: TrackedTask, keys: unknown = nothing): TemplateResult {
  const { TaskCreationDate, TaskNote, TaskScheduleDate, TaskToDate } = task;
  const due = toDMYString(TaskToDate);
  // An open task has false in place of a state, and the planned day may be missing, so the values
  // are not all texts. What is due is marked by the minute, though only its day is written.
  const facts: readonly (readonly [Text, unknown])[] = [
    [texts.state, !isOpen(task) && screen.lan(task, 'Status')],
    [texts.because, screen.lan(task, 'ExceptionDesc')],
    [texts.given, toDMYString(TaskCreationDate)],
    [texts.until, screen.isDue(task) ? html`<span class="state warn">${icon('due')}${due}</span>` : due],
    [texts.plannedFor, toDMYString(TaskScheduleDate)],
  ];
  // The keys are passed in only beside the list; on a page of its own a task has them in the
  // footer. The note is typed by people and may run in the other direction than the screen, such
  // as Arabic among English, so bdi keeps it from disturbing the text around it. The figures come
  // from the JSON kept with the task.
  return html`<div class="pack">
        <div class="asks"><b>${screen.lan(task, 'TargetDesc')}</b>${urgency(screen, task)}<h2>${screen.lan(task, 'TaskDesc')}</h2></div>
        <dl class="facts fields">
          ${facts.map(([title, value]) => fact(screen.text(title), value))}
          ${TaskNote ? html`<div class="long"><dt>${screen.text(texts.note)}</dt><dd><bdi>${TaskNote}</bdi></dd></div>` : nothing}
        </dl>
        ${keys}
      </div>
      ${figuresView(screen, readFigures(task, task.TaskMoreInfoJson))}`;
}
