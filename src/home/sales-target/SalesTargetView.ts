/** Draws the targets: the whole month above, then each category or item with its own scale. */
import { html, nothing, type TemplateResult } from 'lit';
import {
  hasTarget,
  type Measure,
  type ReachedTarget,
  type TargetRow,
} from '../../core/product/salesTargets.ts';
import { cutDecimals } from '../../core/utils/numbers.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, fact, scale } from '../../kit/parts.ts';
import { picture } from '../../kit/picture.ts';
import { marked } from '../../kit/search.ts';
import { targetGauge, targetScale } from '../../ui/figures/targetGauge.ts';
import type { Listed, SalesTargetController as Screen } from './SalesTargetController.ts';
import texts from './texts.ts';

/**
 * Draws by what the screen holds and changes nothing itself. The tap handlers sit on the group of
 * tabs and on the list; a button only carries the key that tells them apart.
 */
export function salesTargetView(screen: Screen): TemplateResult {
  const { core, stores, store, typed } = screen;
  // Both stores are added up, not just the one listed: with 0 categories and 3 items the tabs must
  // still be drawn, or the user could not get from the empty list to the other one.
  if (stores.Category.totalCount + stores.Item.totalCount === 0)
    return html`<div class="body">${blank('award', screen.text(texts.none), screen.text(texts.noneMore))}</div>`;
  // The month is left out during a search, so the hits stand at the top. In the list an item is
  // keyed by its ItemID and a row without one by its category; the prefix keeps category 7 apart
  // from item 7. An empty list says that nothing was found only if something was typed.
  return html`<div class="body">
    <div class="blocks">
      ${core.searchIsActive ? nothing : month(screen)}
      <section>
        <div class="tabs" role="group" aria-label=${screen.text(texts.listed)} ${label({ tap: screen.onSalesTargetFilterLabelTap })}>
          ${choices(screen, ['Category', 'Item'], screen.listed)}
        </div>
        ${list({
          store,
          key: ({ CategoryID, ItemID }) => ItemID || `category ${CategoryID}`,
          row: (row) => targetRow(screen, row),
          tap: screen.onSalesTargetListItemTap,
          blank: typed
            ? blank('search', screen.text('nothingFound'))
            : blank('award', screen.text(texts.none)),
        })}
      </section>
    </div>
  </div>`;
}

/** What is chosen already is no key: the other one may have the same. */
const choices = <Choice extends Listed | Measure>(
  screen: Screen,
  all: readonly Choice[],
  chosen: Choice,
  className = '',
): TemplateResult[] =>
  all.map(
    (one) =>
      html`<button class=${className} key=${one === chosen ? nothing : screen.targets.keys[one]} aria-pressed=${one === chosen}>${screen.text(texts[one])}</button>`,
  );

// Amounts ---------------------------------------------------------------------------------------------------------------

/** An item has a unit of its own. Different goods together are counted in whole ones. */
function amount(screen: Screen, value: number, row?: TargetRow): TemplateResult {
  const { core, measure, rules, tolka, utils } = screen;
  // Money returns from here in either form, so all that follows is about quantities.
  if (measure === 'Value') {
    const currency = core.getSetting('CurrencySymbol');
    return rules.isShort
      ? utils.shortNumber(value, rules.decimals, currency)
      : utils.number(value, rules.decimals, currency);
  }
  // The month passes no row, and a row may have no UnitID or one that the lookup does not find:
  // all of these fall back to the general word for units.
  const unit = row?.UnitID ? tolka.itemUnits.get(row.UnitID) : undefined;
  // Cut once and used twice, for the figure and for the choice between singular and plural, so
  // that the word agrees with the number shown.
  const whole = cutDecimals(value, 0);
  return utils.number(whole, 0, unit ? core.lan(unit, 'ItemUnitDesc') : screen.text(texts.units, whole));
}

/** The same before another one with its unit: "616 of 34,667 SAR". */
function bareAmount({ measure, rules, utils }: Screen, value: number): string {
  // Cut in the same way as in amount, as both numbers stand side by side in one line.
  if (measure === 'Qty') return utils.numberText(cutDecimals(value, 0), 0);
  // Follows the same isShort and decimals as amount, but without the currency, which the target
  // behind it brings along.
  return rules.isShort
    ? utils.shortNumberText(value, rules.decimals)
    : utils.numberText(value, rules.decimals);
}

// The month -------------------------------------------------------------------------------------------------------------

function month(screen: Screen): TemplateResult {
  const { measure, showsDetails, summary } = screen;
  // Without a gauge the section says that there is no target, in place of the percentage and the
  // scale. The details and the buttons for the measure do not depend on it.
  const gauge = targetGauge(summary);
  // No row is handed on, so quantities of the whole month get the general word for units.
  const write = (value: number) => amount(screen, value);
  return html`<section class="pack" help="pace" ${label({ tap: screen.onSalesTargetFilterLabelTap })}>
    ${
      gauge
        ? html`<div class="figure hero"><span>${screen.monthName}</span>${num(gauge.percent, '%')}</div>
          ${targetScale(screen, screen.text(texts.target), gauge, write)}`
        : html`<p>${screen.text(texts.noTarget)}</p>`
    }
    ${showsDetails ? details(screen, summary, write, true) : nothing}
    <div class="chips" role="group" aria-label=${screen.text(texts.measure)}>
      ${choices(screen, ['Value', 'Qty'], measure, 'chip')}
      <button class="chip" key="Expand" aria-expanded=${showsDetails}>${screen.text(texts.details)}${icon('next')}</button>
    </div>
  </section>`;
}

/**
 * Serves the month as well as an opened row. The caller passes its own way of writing amounts, so
 * the unit of an item also holds for its details; only the month adds the working days.
 */
function details(
  screen: Screen,
  { daily, due, returnRate, returns, sales, target }: ReachedTarget,
  write: (value: number) => TemplateResult,
  isOfMonth = false,
): TemplateResult {
  const { days, daysGone } = screen.rules;
  // A target of 0 leaves out what is due and what to sell each day, and without returns their rate
  // goes too. A daily quantity is rounded up before amount cuts it to a whole one: 2.3 becomes 3,
  // as 2 a day would not reach the target.
  return html`<dl class="facts">
    ${target > 0 ? [fact(screen.text(texts.due), write(due)), fact(screen.text(texts.daily), write(screen.measure === 'Qty' ? Math.ceil(daily) : daily))] : nothing}
    ${fact(screen.text(texts.sales), write(sales))}
    ${returns ? [fact(screen.text(texts.returns), write(returns)), fact(screen.text(texts.returnRate), num(cutDecimals(returnRate, 1), '%'))] : nothing}
    ${isOfMonth ? fact(screen.text(texts.days), num(daysGone, screen.text(texts.ofDays, days))) : nothing}
  </dl>`;
}

// One of them -----------------------------------------------------------------------------------------------------------

function targetRow(screen: Screen, row: TargetRow): TemplateResult {
  const { measure, typed, utils } = screen;
  const name = screen.lan(row, 'Name') || screen.text(texts.other);
  const { mediaId, mediaType } = screen.pictureOf(row);
  const image = utils.getImageURL(row, 'ItemThumbnail', mediaType, mediaId);
  const reached = screen.reached(row);
  // It depends on the measure: a row may have a target by value and none by quantity, and then
  // loses its scale when the measure is changed.
  const gauge = hasTarget(row, measure) ? targetGauge(reached) : undefined;
  const write = (value: number) => amount(screen, value, row);
  const isOpen = screen.open.has(row);
  // With a gauge the percentage stands at the end and both amounts below it; without one the
  // amount reached takes the end. The picture has a key of its own inside the row that expands.
  // Its alt is empty because the button around it already has a label.
  return html`<div class="row" key="Expand">
      <button class="lead" key="ItemThumbnail" aria-label=${screen.text(texts.picture, name)}>
        <img class="photo" alt="" ${picture(image)} />${icon('box')}
      </button>
      <button class="name" key="Expand" aria-expanded=${isOpen}>${marked(name, typed)}</button>
      <b class="end">${gauge ? num(gauge.percent, '%') : write(reached.reached)}</b>
      ${gauge ? scale(name, gauge.percent, gauge) : nothing}
      <span class="meta">${
        gauge
          ? html`<span>${bareAmount(screen, reached.reached)} ${screen.text(texts.of)} ${write(reached.target)}</span>`
          : screen.text(texts.noTarget)
      }</span>
    </div>
    ${isOpen ? html`<div class="pack">${details(screen, reached, write)}</div>` : nothing}`;
}
