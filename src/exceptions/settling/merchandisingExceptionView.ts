/** Draws whom exceptions concern, the exceptions of one of them, and what is done about an exception. */
import { html, nothing, type TemplateResult } from 'lit';
import { ref } from 'lit/directives/ref.js';
import { toDMYString } from '../../base/dates.ts';
import type { TrackedException } from '../../core/product/exceptions.ts';
import { TaskStatus } from '../../data/tables/exceptions.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, choiceChips, fact, offlineStrip, tabs } from '../../kit/parts.ts';
import { bringIntoView } from '../../kit/scroll.ts';
import { age } from '../../ui/figures/age.ts';
import type { Form } from '../../ui/form/Form.ts';
import { formActs, formFields } from '../../ui/form/formFields.ts';
import { EXCEPTIONS_TAKEN } from '../../ui/synchronization/exceptionRefresh.ts';
import { figuresView, readFigures } from '../exceptionFigures.ts';
import { stateName, stateOf } from '../exceptionState.ts';
import common, { importanceNames } from '../texts.ts';
import { ALL, type ExceptionGroup, FILTERS, passes } from './exceptionGroups.ts';
import { type EarlierAction, whoDid } from './exceptionHistory.ts';
import type { MerchandisingExceptionController as Screen } from './MerchandisingExceptionController.ts';
import { type ActionValues, takesPictures } from './settleException.ts';
import texts from './texts.ts';

/**
 * Chooses the page from the controller's state on each drawing. An open form with a selected
 * exception goes before whatever screen.page names, and detailsPage relies on having both.
 * Otherwise 'groups' gives the list of groups, and any other name, or no page, gives the
 * exceptions of one group.
 */
export function merchandisingExceptionView(screen: Screen): TemplateResult {
  if (screen.editor.form && screen.selectedException)
    return detailsPage(screen, screen.selectedException, screen.editor.form);
  return screen.page?.name === 'groups' ? groupsPage(screen) : groupPage(screen);
}

// The lists -----------------------------------------------------------------------------------------------------------------

/** The states that there are, each with how many have it. */
function filters(screen: Screen, exceptions: readonly TrackedException[]): TemplateResult {
  // Counts go over the exceptions handed in, not over the rows on show, so they stay the same
  // whichever state is chosen. Since passes treats completed and closed alike, 4 open, 2 completed
  // and 1 closed give chips of 4, 3 and 7 for open, completed and all.
  const choices = FILTERS.map((filter) => ({
    filter,
    key: `status_${filter}`,
    name: filter === ALL ? screen.text(common.all) : stateName(screen, filter),
    count: exceptions.filter((one) => passes(filter, one)).length,
  }));
  // A state that nobody has gets no chip, except the chosen one: it stays with a count of 0, so
  // that the choice remains visible after its last exception has changed state. The chosen key
  // must be built like those of the choices; for ALL that is status_-1.
  return html`<div class="chips" role="group" aria-label=${screen.text(common.show)} ${label({ tap: screen.onExceptionHeaderLabelTap })}>
    ${choiceChips(
      `status_${screen.filterID}`,
      choices
        .filter(({ count, filter }) => count > 0 || filter === screen.filterID)
        .map(({ count, key, name }) => ({ key, text: `${name} ${count}` })),
    )}
  </div>`;
}

/** Without a network there is what the device has. */
const outOfDate = (screen: Screen): TemplateResult | typeof nothing =>
  screen.isOld
    ? offlineStrip(
        screen.text(texts.old),
        screen.text(texts.asOf, screen.utils.getTimeStamp(screen.core.getSetting(EXCEPTIONS_TAKEN, ''))),
      )
    : nothing;

/**
 * Taps go to the same handler as those on the state chips and on the tabs of the groups page, so
 * the keys must stay distinct. The time comes from the same setting that outOfDate shows, or is an
 * empty string where none is stored.
 */
const refreshKey = (screen: Screen): TemplateResult =>
  html`<div class="chips" ${label({ tap: screen.onExceptionHeaderLabelTap })}>
    ${age(screen, 'RefreshException', screen.core.getSetting(EXCEPTIONS_TAKEN, ''), screen.isRefreshing)}
  </div>`;

/**
 * The chips and the blank text work on all exceptions, whereas the rows are screen.groups as they
 * come. Unlike groupPage this page does not apply the chosen state itself, so the groups have to
 * be narrowed beforehand.
 */
function groupsPage(screen: Screen): TemplateResult {
  const { exceptions, groups } = screen;
  // The number in each key is a value of viewTypeID: 2 gives viewType_2 and marks the tab by
  // colleague.
  const views = [
    { key: 'viewType_1', text: screen.text(texts.byCustomer) },
    { key: 'viewType_2', text: screen.text(texts.byColleague) },
  ];
  return html`
    <div ${label({ tap: screen.onExceptionHeaderLabelTap })}>
      ${tabs(screen.text(texts.groups), `viewType_${screen.viewTypeID}`, views)}
    </div>
    ${filters(screen, exceptions)}
    <div class="body">
      ${outOfDate(screen)}
      ${list({
        rows: groups,
        key: ({ key }) => key,
        row: (group) => groupRow(screen, group),
        tap: screen.onExceptionListItemTap,
        blank: nothingHere(screen, exceptions),
      })}
      ${refreshKey(screen)}
    </div>`;
}

/**
 * Expects the list before it is narrowed to a state. With the narrowed one, an empty state would
 * look as if there were no exceptions at all.
 */
function nothingHere(screen: Screen, all: readonly TrackedException[]): TemplateResult {
  if (all.length === 0) return blank('check', screen.text(texts.nothing), screen.text(texts.nothingHint));
  // Reached only where some exceptions exist. With three completed ones, the filter for open says
  // that all is settled, and the filter for ignored that there is none of this kind.
  return blank(
    'check',
    screen.text(screen.filterID === TaskStatus.open ? texts.allSettled : texts.nothingOfKind),
  );
}

function groupRow(screen: Screen, { exceptions, key }: ExceptionGroup): TemplateResult {
  const late = exceptions.filter(({ isOverdue }) => isOverdue).length;
  // Nothing is sorted here: the first counts as the newest, so the order in which the exceptions
  // arrive decides whose description is shown. A group must hold at least one, or screen.lan would
  // get undefined.
  const [newest] = exceptions;
  return html`<button class="row" key="group">
    <span class="name">${screen.nameOf(key, exceptions)}</span>
    <b class="end">${exceptions.length}</b>
    <span class="meta">
      <span>${screen.lan(newest!, 'ExceptionDesc')}</span>
      ${late > 0 ? html`<span class="state warn">${icon('due')}${screen.text(texts.overdue, late)}</span>` : nothing}
    </span>
  </button>`;
}

/**
 * Only the rows are narrowed to the chosen state. The chips and the blank text need the whole
 * group, for their counts and to tell an empty group from an empty state.
 */
function groupPage(screen: Screen): TemplateResult {
  const { filterID, groupExceptions } = screen;
  return html`
    ${filters(screen, groupExceptions)}
    <div class="body">
      ${outOfDate(screen)}
      ${list({
        rows: groupExceptions.filter((one) => passes(filterID, one)),
        key: ({ ExceptionResultID }) => ExceptionResultID,
        row: (exception) => exceptionRow(screen, exception),
        tap: screen.onExceptionGroupListItemTap,
        blank: nothingHere(screen, groupExceptions),
      })}
      ${refreshKey(screen)}
    </div>`;
}

function exceptionRow(screen: Screen, exception: TrackedException): TemplateResult {
  const { ExecutionDate, StatusID } = exception;
  // Every state but open is drawn as past. The target's description is left out when listing by
  // customer, where the whole page is about the same one.
  return html`<button class="row ${StatusID === TaskStatus.open ? '' : 'past'}" key="exception">
    <span class="name">${screen.lan(exception, 'ExceptionDesc')}
      ${screen.isByCustomer ? nothing : html`<small>${screen.lan(exception, 'TargetDesc')}</small>`}</span>
    <span class="end">${screen.utils.daysAgo(ExecutionDate)}</span>
    <span class="meta">${stateOf(screen, [exception])}</span>
  </button>`;
}

// An exception ----------------------------------------------------------------------------------------------------------------

function detailsPage(screen: Screen, exception: TrackedException, form: Form<ActionValues>): TemplateResult {
  // Attached twice below, to the form and to the footer, because the footer lies outside the body.
  // Choosing an action, taking a picture and confirming therefore all arrive at one tap handler,
  // which tells them apart by key.
  const on = label({
    tap: screen.onConfirmLabelTap,
    input: screen.editor.onChange,
    change: screen.editor.onChange,
  });
  // The footer depends on there being actions to choose from, not on one being chosen already.
  // Without any, actionForm shows a text in place of the chips and there is nothing to confirm.
  return html`<div class="body">
      ${about(screen, exception)}
      ${screen.history.length > 0 ? earlierActions(screen) : nothing}
      <div ${on}>${actionForm(screen, form)}</div>
    </div>
    ${
      screen.actions.length > 0
        ? html`<footer class="foot" ${on}>${formActs(screen, screen.text(texts.confirm), { ok: 'confirm' })}</footer>`
        : nothing
    }`;
}

/** The figures that tell most, and the rest where he wants more. */
function about(screen: Screen, exception: TrackedException): TemplateResult {
  const { ExceptionDueDate, ExceptionImportanceID, ExecutionDate } = exception;
  const { isExpand } = screen;
  const figures = readFigures(exception, exception.ExceptionParameterExtraInfoJson);
  // Collapsed, the list of single figures is emptied where an own or an achieved figure already
  // tells enough; otherwise its first entry stays, so 1 of 4. An achieved value of 0 counts as
  // present, since only undefined is ruled out.
  const tellsMost = figures.own || figures.achieved !== undefined ? [] : figures.each.slice(0, 1);
  // An importance without an entry in the names stays undefined, and the check further down keeps
  // it from being looked up as a text.
  const importance = importanceNames[ExceptionImportanceID];
  return html`<div class="pack">
      <div class="asks"><h2>${screen.lan(exception, 'ExceptionDesc')}</h2></div>
      <div class="row"><span class="meta">${stateOf(screen, [exception])}</span></div>
      <p>${screen.lan(exception, 'TaskDesc')}</p>
    </div>
    ${figuresView(screen, isExpand ? figures : { ...figures, each: tellsMost })}
    ${
      isExpand
        ? html`<dl class="pack facts fields">
            ${fact(screen.text(common.importance), importance && screen.text(importance))}
            ${fact(screen.text(common.noticed), toDMYString(ExecutionDate))}
            ${fact(screen.text(common.dueOn), toDMYString(ExceptionDueDate))}
          </dl>`
        : nothing
    }
    <div class="chips" ${label({ tap: screen.onExceptionDetailsLabelTap })}>
      <button class="chip" key="isExpand" aria-expanded=${isExpand}>${screen.text(isExpand ? texts.less : texts.more)}</button>
    </div>`;
}

/**
 * Follows the same switch as the figures and facts above. The end undefined makes slice take
 * everything, while 1 leaves only the first, which is the latest action in the order that
 * readHistory gives.
 */
const earlierActions = (screen: Screen): TemplateResult =>
  html`<h2 class="head">${screen.text(texts.before)}</h2>
    ${screen.history.slice(0, screen.isExpand ? undefined : 1).map((action) => earlierAction(screen, action))}`;

function earlierAction(screen: Screen, action: EarlierAction): TemplateResult {
  const who = whoDid(screen.app, screen.people, action);
  // Nobody is found where the action carries no device owner or where the people read do not
  // include the user, and a general text stands in for the name. The bdi element keeps a note
  // written in the other direction from disturbing the text around it. The date is left out where
  // it is null, as for something sent back on this device.
  return html`<div class="row">
    <span class="name">${who ? screen.lan(who, 'HHUserDesc') : screen.text('undefinedUser')}
      <small>${screen.lan(action, 'ReasonUseACDesc')}</small>
      ${action.Note ? html`<small class="lines"><bdi>${action.Note}</bdi></small>` : nothing}
    </span>
    <span class="end"><span class="state">${stateName(screen, action.StatusID)}</span></span>
    ${action.LogDate ? html`<span class="meta"><span>${screen.utils.daysAgo(action.LogDate)}</span></span>` : nothing}
  </div>`;
}

function actionForm(screen: Screen, form: Form<ActionValues>): TemplateResult {
  const { actions, pictures } = screen;
  // Stays null until an action is chosen. Up to then only the chips are drawn, without fields or
  // picture keys.
  const { actionID } = form.values;
  if (actions.length === 0) return html`<p class="pack">${screen.text(texts.noActions)}</p>`;
  // The heading's id names the group of chips through aria-labelledby, so both must change
  // together. As bringIntoView is the same function on every drawing, lit calls it when the block
  // appears and not again at each keystroke. The picture part follows takesPictures, as
  // settleException does: for something sent back it disappears, and pictures taken before are not
  // saved. The key for deleting needs at least one selected picture.
  return html`<h2 class="head" id="exception-action">${screen.text(texts.action)}</h2>
    <div class="chips" role="group" aria-labelledby="exception-action">
      ${choiceChips(
        screen.actionKey ?? '',
        actions.map((key) => ({ key, text: screen.text(texts[key]) })),
      )}
    </div>
    ${
      actionID === null
        ? nothing
        : html`<div ${ref(bringIntoView)}>
            <div class="pack">${formFields(form)}</div>
            ${
              takesPictures(actionID)
                ? html`${pictures.pictures.length > 0 ? pictures.tiles() : nothing}
                <div class="chips">
                  <button class="chip" key="takePicture">${icon('camera')}${screen.text(texts.picture)}</button>
                  ${
                    pictures.selectedItemsCount > 0
                      ? html`<button class="chip" key="delete">${icon('delete')}${screen.text(texts.deletePictures, pictures.selectedItemsCount)}</button>`
                      : nothing
                  }
                </div>`
                : nothing
            }
          </div>`
    }`;
}
