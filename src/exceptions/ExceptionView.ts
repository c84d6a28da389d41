/** Draws whom exceptions are about, those of one customer or salesman, and one with its figures and its task. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../base/dates.ts';
import type { Text } from '../base/translations.ts';
import type { TrackedException } from '../core/product/exceptions.ts';
import { TaskStatus } from '../data/tables/exceptions.ts';
import { label } from '../kit/label.ts';
import { list } from '../kit/list.ts';
import { blank, choiceChips, fact } from '../kit/parts.ts';
import { marked } from '../kit/search.ts';
import type { ExceptionController as Screen } from './ExceptionController.ts';
import { figuresView, readFigures } from './exceptionFigures.ts';
import { stateName, stateOf } from './exceptionState.ts';
import { isOpen, Level, type TargetExceptions } from './targets.ts';
import texts, { importanceNames } from './texts.ts';

/**
 * Needs an open page, which initPanel sees to. If the page of an exception is still open but the
 * exception is gone, as happens while the controller closes that page after reading, this falls
 * through to the list of all instead of failing.
 */
export function exceptionView(screen: Screen): TemplateResult {
  const { exception, page } = screen;
  if (page!.name === 'exception' && exception) return exceptionPage(screen, exception);
  return page!.name === 'target' ? targetPage(screen) : targetsPage(screen);
}

// The lists ---------------------------------------------------------------------------------------------------------------

function levels(screen: Screen): TemplateResult {
  // The company's own names for the states are used for two of the chips, so these can read
  // differently from one company to the next.
  const names: readonly (readonly [Level, string])[] = [
    [Level.new, stateName(screen, TaskStatus.open)],
    [Level.resolved, stateName(screen, TaskStatus.completed)],
    [Level.all, screen.text(texts.all)],
  ];
  // One tap handler on the group serves all chips and tells them apart by key: a level, "OrderBy"
  // or "ShowAll". The counts are worked out again at each drawing, for the page that is open.
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.show)} ${label({ tap: screen.onExceptionLevelsLabelTap })}>
    ${choiceChips(
      screen.level,
      names.map(([key, name]) => ({ key, text: `${name} ${screen.count(key)}` })),
    )}${screen.filter.chip()}${screen.order.chip()}
  </div>`;
}

/**
 * Each row is keyed by its target, which byTarget has made unique, so a row keeps its element when
 * the order changes. The rows have already passed the filter, the search and the level.
 */
function targetsPage(screen: Screen): TemplateResult {
  return html`${levels(screen)}
    <div class="body">
      ${list({
        rows: screen.targets,
        key: ({ shown }) => shown[0].Target,
        row: (target) => targetRow(screen, target),
        tap: screen.onExceptionListItemTap,
        blank: nothingHere(screen),
      })}
    </div>`;
}

/** The first exception stands for all of them. */
function targetRow(screen: Screen, { shown }: TargetExceptions): TemplateResult {
  // `shown` holds at least one exception, already in the chosen order, so another order can put
  // another one first. With three shown, the first gives the texts and the rest become "2 more".
  const [first, ...others] = shown;
  const more = others.length > 0 ? html`<span>${screen.text(texts.more, others.length)}</span>` : nothing;
  return html`<button class="row ${isOpen(first) ? '' : 'past'}" key="More">
    <span class="name">${marked(screen.lan(first, 'TargetDesc'), screen.search)}</span>
    <span class="end">${screen.utils.daysAgo(first.ExecutionDate)}</span>
    <span class="meta"><span>${marked(screen.lan(first, 'ExceptionDesc'), screen.search)}</span>${more}</span>
    <span class="meta">${stateOf(screen, shown)}</span>
  </button>`;
}

/**
 * Draws the list alone where a tap opens a page of its own. On a desktop `marked` yields an
 * exception as long as the list has one, and its facts then stand beside the list.
 */
function targetPage(screen: Screen): TemplateResult {
  const beside = screen.marked;
  const exceptions = list({
    rows: screen.ofTarget,
    key: ({ ExceptionResultID }) => ExceptionResultID,
    // Comparing by identity works because `marked` picks its exception from the same records that
    // `ofTarget` lists; neither makes copies.
    row: (exception) => exceptionRow(screen, exception, exception === beside),
    tap: screen.onCustomerExceptionListItemTap,
    ...(beside && { lead: screen.onCustomerExceptionListItemTap }),
    blank: nothingHere(screen),
  });
  return html`${levels(screen)}
    <div class="body">
      ${
        beside
          ? html`<div class="blocks">
              <section>${exceptions}</section>
              <section class="stays" aria-label=${screen.text(texts.exception)} ${label({ tap: screen.onExceptionDetailsLabelTap })}>
                ${exceptionFacts(screen, beside, keys(screen, beside))}
              </section>
            </div>`
          : exceptions
      }
    </div>`;
}

/**
 * `nothing` takes the attribute away altogether, where false would be written out as the text
 * "false".
 */
const exceptionRow = (screen: Screen, exception: TrackedException, isMarked: boolean): TemplateResult =>
  html`<button class="row ${isOpen(exception) ? '' : 'past'} ${isMarked ? 'on' : ''}" key="exception" aria-current=${isMarked || nothing}>
    <span class="name">${marked(screen.lan(exception, 'ExceptionDesc'), screen.search)}</span>
    <span class="end">${screen.utils.daysAgo(exception.ExecutionDate)}</span>
    <span class="meta">${stateOf(screen, [exception])}</span>
  </button>`;

/**
 * The order of the questions matters. The counts are taken after search and filter, so a count of
 * 0 means that nothing was noticed only once both are ruled out. A search for a name that nobody
 * has would otherwise claim that there are no exceptions at all.
 */
function nothingHere(screen: Screen): TemplateResult {
  if (screen.search) return blank('search', screen.text('nothingFound'));
  if (screen.filter.isApplied) return blank('filter', screen.text(texts.noneOfThese));
  if (screen.count(Level.all) === 0) return blank('check', screen.text(texts.nothing));
  return screen.level === Level.new
    ? blank('check', screen.text(texts.nothingNew), screen.text(texts.nothingNewHint))
    : blank('list', screen.text(texts.noneOfThese));
}

// An exception ------------------------------------------------------------------------------------------------------------

function exceptionPage(screen: Screen, exception: TrackedException): TemplateResult {
  // On its own page the keys go into the footer, so they are not handed to exceptionFacts, which
  // would draw them a second time at the top. Without any keys the footer is left out too.
  const acts = keys(screen, exception);
  return html`<div class="body">${exceptionFacts(screen, exception)}</div>
    ${
      acts === nothing
        ? nothing
        : html`<footer class="foot" ${label({ tap: screen.onExceptionDetailsLabelTap })}>${acts}</footer>`
    }`;
}

/** What it is about, perhaps with what can be done, and the figures and the task behind it. */
function exceptionFacts(
  screen: Screen,
  exception: TrackedException,
  acts: unknown = nothing,
): TemplateResult {
  const { ExceptionDueDate, ExceptionImportanceID, ExecutionDate } = exception;
  // Undefined for an importance without a name; `importance &&` below then keeps screen.text from
  // being asked for it.
  const importance = importanceNames[ExceptionImportanceID];
  return html`<div class="pack">
      <div class="asks"><b>${screen.lan(exception, 'TargetDesc')}</b><h2>${screen.lan(exception, 'ExceptionDesc')}</h2></div>
      <div class="row"><span class="meta">${stateOf(screen, [exception])}</span></div>
      ${acts}
    </div>
    ${figuresView(screen, readFigures(exception, exception.ExceptionParameterExtraInfoJson))}
    <div class="pack">
      <dl class="facts fields">
        ${fact(screen.text(texts.importance), importance && screen.text(importance))}
        ${fact(screen.text(texts.noticed), toDMYString(ExecutionDate))}
        ${fact(screen.text(texts.dueOn), toDMYString(ExceptionDueDate))}
      </dl>
    </div>
    ${task(screen, exception)}`;
}

/**
 * The task comes with the exception's own record, so nothing more is read here. The last date is
 * labelled with the name of the task's state, so a completed task shows that state with the day it
 * was completed.
 */
function task(screen: Screen, exception: TrackedException): TemplateResult {
  const { TaskNote, TaskScheduleDate, TaskStatusID, TaskToDate } = exception;
  return html`<h2 class="head">${screen.text(texts.task)}</h2>
    <div class="pack">
      <p>${screen.lan(exception, 'TaskDesc')}</p>
      <dl class="facts fields">
        ${fact(screen.text(texts.doer), screen.lan(exception, 'DoerDesc'))}
        ${fact(screen.text(texts.until), toDMYString(TaskToDate))}
        ${fact(screen.text(texts.planned), toDMYString(TaskScheduleDate))}
        ${fact(stateName(screen, TaskStatusID), toDMYString(endOf(exception)))}
        ${TaskNote ? html`<div class="long"><dt>${screen.text(texts.note)}</dt><dd><bdi>${TaskNote}</bdi></dd></div>` : nothing}
      </dl>
    </div>`;
}

/** When it was settled. Nobody notes when a task was sent back. */
function endOf({ TaskCancelledDate, TaskCompletedDate, TaskStatusID }: TrackedException): string | null {
  const { closed, completed, ignored } = TaskStatus;
  // An ignored task has its day in another field than the completed and closed ones, which share
  // TaskCompletedDate. For an open task or one sent back the result is null.
  if (TaskStatusID === ignored) return TaskCancelledDate;
  return TaskStatusID === completed || TaskStatusID === closed ? TaskCompletedDate : null;
}

/** The user's own task is the next step; else there is whom it is about. */
function keys(screen: Screen, exception: TrackedException): TemplateResult | typeof nothing {
  const { MSReportID, TargetCustomerID } = exception;
  const isOwn = screen.isOwnTask(exception);
  // Returns `nothing` itself rather than an empty block, because exceptionPage compares with it.
  // This is so for a salesman's exception without a report whose task is somebody else's.
  if (!isOwn && !MSReportID && !TargetCustomerID) return nothing;
  // The names must match those that onExceptionDetailsLabelTap asks for; with any other name a tap
  // does nothing.
  const key = (name: string, text: Text) =>
    html`<button class="btn" key=${name}>${screen.text(text)}</button>`;
  // The conditions are those of the handler: an id that is null or 0 gets no key. Only the user's
  // own task is drawn as the main one.
  return html`<div class="acts">
    ${TargetCustomerID ? key('Customer', texts.toCustomer) : nothing}
    ${MSReportID ? key('Shelves', texts.toShelves) : nothing}
    ${isOwn ? html`<button class="btn main" key="Task">${screen.text(texts.toTask)}</button>` : nothing}
  </div>`;
}
