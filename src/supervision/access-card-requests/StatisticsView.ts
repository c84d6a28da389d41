/** Draws how much was allowed, to be compared at a glance. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { ghosts } from '../../kit/parts.ts';
import type { AccessCardRequestController } from './AccessCardRequestController.ts';
import type { PeakHour, Statistics } from './statistics.ts';
import texts from './texts.ts';

/**
 * Draws the counts of approvals: two counters, a chart of the hours and two lists that fold. All
 * figures come ready from `screen.statistics`; only the heights of the bars are worked out here.
 * Whether a list is open is kept by the screen, so a tap on its head goes to the screen's handler,
 * and the list follows when the view is drawn again with the new flag.
 */
type Screen = AccessCardRequestController;

export function statisticsView(screen: Screen): TemplateResult {
  const { failure, statistics } = screen;
  // Until there are statistics, placeholders stand in; after a failure the body stays empty, so
  // that it does not seem to be loading still.
  if (!statistics)
    return html`<div class="body">${failure ? nothing : ghosts(screen.text(texts.loading))}</div>`;
  const { byCode, hours, online, operations, owners } = statistics;
  // A bar's height is its share of `Max`: 3 of 12 gives 25%, and a `Max` of 0 gives 0% instead of
  // a division by zero. Hours that tie for the maximum each show their count, and the axis names
  // the hours divisible by 6.
  return html`<div class="body"><div class="pack">
    <div class="cells">${counter(screen, 'online', online)}${counter(screen, 'byCode', byCode)}</div>
    <section>
      <h2 class="quiet">${screen.text(texts.peakHours)}</h2>
      ${peakControl(hours)}
    </section>
  </div>
  <div class="blocks">
    ${ranking(screen, 'ACOwners', 'owners', screen.showsOwners, owners, 'OwnerDesc')}
    ${ranking(screen, 'ACOperations', 'operations', screen.showsOperations, operations, 'ACTransDesc')}
  </div></div>`;
}

/** The approvals of this month in large digits, and how many of them were today's. */
const counter = (
  screen: Screen,
  name: 'online' | 'byCode',
  { DailyACCount, MonthlyACCount }: Statistics['online'],
): TemplateResult => html`<div class="figure">
  <span>${screen.text(texts[name])}</span>
  ${num(MonthlyACCount, screen.text(texts.month))}
  <span>${screen.text(texts.today, DailyACCount)}</span>
</div>`;

/**
 * Rows appear in the order in which they come. A closed list leaves its rows out of the page
 * altogether, and a share of today that is 0 or absent leaves out the brackets too.
 */
function ranking(
  screen: Screen,
  key: 'ACOwners' | 'ACOperations',
  title: 'owners' | 'operations',
  isOpen: boolean,
  rows: Statistics['owners'] | Statistics['operations'],
  name: string,
): TemplateResult {
  // `key` both picks the handler and marks the button, so the two must stay in step.
  const tap = key === 'ACOwners' ? screen.onACOwnersLabelTap : screen.onACOperationsLabelTap;
  return html`<section ${label({ tap })}>
    <button class="head" key=${key} aria-expanded=${isOpen}>${screen.text(texts[title])}${icon('next')}</button>
    ${
      isOpen
        ? html`<ul>${rows.map(
            (row) => html`<li class="row">
              <span class="name">${screen.lan(row, name)}</span>
              <span class="end">${num(row.MonthlyACCount)}</span>
              <span class="meta"><span>${screen.text(texts.today, row.DailyACCount)}${row.DailyACPer ? ` (${screen.utils.percentText(row.DailyACPer)})` : nothing}</span></span>
            </li>`,
          )}</ul>`
        : nothing
    }
  </section>`;
}

/** A bar for each hour of the day. The busiest one is named. */
const peakControl = (hours: readonly PeakHour[]): TemplateResult =>
  html`<ol class="chart hours">${hours.map(
    ({ Account, color, Hour, Max }) => html`<li aria-label=${`${Hour}: ${Account}`}>
      <span style=${`--at: ${Max ? (100 * Account) / Max : 0}%; --color: ${color}`}>
        ${Account > 0 && Account === Max ? html`<b>${Account}</b>` : nothing}</span>${Hour % 6 === 0 ? Hour : nothing}
    </li>`,
  )}</ol>`;
