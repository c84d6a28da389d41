/** Draws who was left out; below, the key that gives those who are ticked a reason. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, tick } from '../../kit/parts.ts';
import { listTexts } from '../lists/texts.ts';
import texts from './texts.ts';
import {
  type ExplainedCustomer,
  hasReasons,
  routeDayOf,
  type UnvisitedCustomersReasonController as Screen,
} from './UnvisitedCustomersReasonController.ts';

/**
 * The footer depends on all customers, not on those in view: with 2 March filtered and explained,
 * one open row of 1 March still keeps the key for reasons there. Confirm takes its place once
 * nobody is left.
 */
export function unvisitedCustomersReasonView(screen: Screen): TemplateResult {
  return html`
    ${filters(screen)}
    <div class="body">
      ${list({
        store: screen.customerStore,
        row: customerRow(screen),
        seek: screen.seek,
        tap: screen.onUnvisitedCustomersItemTap,
        blank: blank('check', screen.text(texts.allExplained)),
      })}
    </div>
    <footer class="foot">${screen.withoutReasons.length > 0 ? nextReason(screen) : confirmation(screen)}</footer>`;
}

/**
 * One tap handler serves all chips and tells them apart by their key. The number beside "Without
 * reason" covers all days, whatever day is chosen. Chips for days appear only when there are at
 * least two: 1 and 2 March give three chips, one of them for all days.
 */
function filters(screen: Screen): TemplateResult {
  const { days, FilterValue, ShowCustomerWithoutReason, withoutReasons } = screen;
  // The key must be 'All' or 'RouteDate_' plus the day, because the controller cuts off that
  // prefix and turns the rest into the number it filters by: 'RouteDate_20260302' becomes
  // 20260302.
  const day = (key: string, text: string, isChosen: boolean) =>
    html`<button class="chip" key=${key} aria-pressed=${isChosen}>${text}</button>`;
  // The sort key shows only an icon, so this text serves as both its label and its tooltip.
  const sortBy = screen.text(listTexts.sortBy);
  return html`<div class="chips" role="group" aria-label=${screen.text(listTexts.filters)}
    ${label({ tap: screen.onUnvisitedCustomersLabel2Tap })}>
    <button class="chip" key="OrderCustomer" aria-label=${sortBy} title=${sortBy}>${icon('sort')}</button>
    <button class="chip" key="ShowCustomerWithoutReason" aria-pressed=${ShowCustomerWithoutReason === 1}>
      ${screen.text(texts.withoutReason)} <b>${withoutReasons.length}</b>
    </button>
    ${
      days.length > 1
        ? [
            day('All', screen.text(texts.allDays), FilterValue === 'All'),
            days.map((RouteDate) =>
              day(`RouteDate_${RouteDate}`, routeDayOf({ RouteDate }), FilterValue === RouteDate),
            ),
          ]
        : nothing
    }
  </div>`;
}

/**
 * Returns the function that draws a row; whether days are shown is settled once for the whole
 * list. The key of a row decides what a tap does in onUnvisitedCustomersItemTap.
 */
function customerRow(screen: Screen): (customer: ExplainedCustomer) => TemplateResult {
  const hasDays = screen.days.length > 1;
  return (customer) => {
    const { CustomerNumber, CustomReason, ReasonList } = customer;
    const isExplained = hasReasons(customer);
    const isTicked = customer.Checked === 1;
    // Own words come first, as in the saved answer. They may be empty, which is why blanks are
    // filtered out before the series is joined.
    const reasons = [CustomReason, ...ReasonList.map((reason) => screen.lan(reason, 'ReasonUseACDesc'))];
    const content = html`<span class="name">${screen.lan(customer, 'CustomerDesc')}</span>
      ${hasDays ? html`<span class="end">${routeDayOf(customer)}</span>` : nothing}
      <span class="meta">${isExplained ? screen.utils.series(reasons.filter(Boolean)) : code(CustomerNumber)}</span>`;
    // When one answer counts for all, a row has nothing to tap, and the controller ignores taps on
    // it as well.
    if (screen.isOneForAll) return html`<div class="row">${content}</div>`;
    // A row with reasons is no longer ticked but reopened: its tap starts the dialog with what was
    // chosen before.
    if (isExplained) {
      return html`<button class="row past" key="ChangeReason">${icon('check', 'lead')}${content}</button>`;
    }
    return html`<button class="row ${isTicked ? 'on' : ''}" key="Checked" role="checkbox" aria-checked=${isTicked}>
      ${tick(isTicked)}${content}
    </button>`;
  };
}

/**
 * Stays usable with nobody ticked: the small text then asks for ticks, and a tap brings the
 * message SelectCustomerFirts.
 */
function nextReason(screen: Screen): TemplateResult {
  const { isOneForAll, SelectedAll, ticked, withoutReasons } = screen;
  // Ticks count only for rows in view, as the reason will be given only to those. Two ticked on 1
  // March and one on the 2nd show 2 while the 1st is filtered.
  const count = isOneForAll ? withoutReasons.length : ticked.length;
  return html`<div class="acts" ${label({ tap: screen.onUnvisitedCustomersLabel2Tap })}>
    ${
      isOneForAll
        ? nothing
        : html`<button class="btn" key="SelectAll" aria-pressed=${SelectedAll}>${screen.text(texts.selectAll)}</button>`
    }
    <button class="btn main" key="AddReason">
      <span>${screen.text(texts.giveReason)}<small>${count > 0 ? screen.text(texts.customers, count) : screen.text(texts.tickFirst)}</small></span>
    </button>
  </div>`;
}

/**
 * Drawn once every customer has a reason; the controller checks that again before it closes the
 * screen with the answer.
 */
function confirmation(screen: Screen): TemplateResult {
  return html`<div class="acts" ${label({ tap: screen.onConfirmUnvisitedCustomersLabelTap })}>
    <button class="btn main" key="Confirm">${screen.text(texts.done)}</button>
  </div>`;
}
