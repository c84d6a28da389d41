/** Draws a count: for whom it is, the goods with how far it has come, and what differs in the end. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../base/translations.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, fact, tickKey } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { formFields } from '../../ui/form/formFields.ts';
import type { CountLine } from './Count.ts';
import type { Difference } from './CountSummary.ts';
import type { StocktakingController as Screen } from './StocktakingController.ts';
import texts from './texts.ts';

/**
 * Only the address and the summary are pages by name; whatever else is open, even no page at all,
 * gives the list of goods with its progress and chips.
 */
export function stocktakingView(screen: Screen): TemplateResult {
  const name = screen.page?.name;
  if (name === 'address') return addressPage(screen);
  if (name === 'summary') return summaryPage(screen);
  const { progress } = screen.count;
  // Both have to hold before the list says that all is counted. With nothing left but another
  // filter on, an empty list only means that the search or the state matches nothing, so
  // nothingFound stands there instead.
  const isAllCounted = progress.left === 0 && screen.items.showsOnly(screen.isLeft);
  return screen.items.view({
    above: html`${progressPart(screen, progress)}${stateChips(screen, progress.left)}`,
    rows: list({
      store: screen.items.store,
      row: (line: CountLine) => row(screen, line),
      key: ({ ItemID }) => ItemID,
      seek: screen.items.keypad.seek,
      tap: screen.onStockTakingItemsListItemTap,
      blank: isAllCounted
        ? blank('check', screen.text(texts.allCounted), screen.text(texts.allCountedHint))
        : screen.items.nothingFound,
    }),
  });
}

/**
 * Two labels share one tap handler, so a tap in the fields and the Next key in the foot arrive at
 * the same place. Only the upper one passes on input, as the foot has nothing to type in.
 */
const addressPage = (screen: Screen): TemplateResult => html`<div class="body">
    <div class="pack" ${label({ tap: screen.onStockTakingLabelTap, input: screen.onStockTakingLabelChange })}>
      ${formFields(screen.form)}
    </div>
  </div>
  <footer class="foot" ${label({ tap: screen.onStockTakingLabelTap })}>
    <button class="btn main" key="Next">${screen.text(texts.begin)}</button>
  </footer>`;

// The goods -------------------------------------------------------------------------------------------------------------

/** How much work is left leads; what was found stands below it. */
function progressPart(screen: Screen, progress: Screen['count']['progress']): TemplateResult {
  const { all, found, left, missing, over } = progress;
  const third = (name: Text, count: number) =>
    fact(screen.text(name), num(count, screen.text(texts.itemUnit, count)));
  return html`<div class="pack">
    <div class="figure hero"><span>${screen.text(texts.stillToCount)}</span>${num(left, screen.text(texts.ofItems, all))}</div>
    <dl class="cells thirds">${third(texts.found, found)}${third(texts.missing, missing)}${third(texts.over, over)}</dl>
  </div>`;
}

function stateChips(screen: Screen, left: number): TemplateResult {
  const { count, items, states } = screen;
  // Left is a filter of the list, while the other chips go by count.state. All is therefore on
  // only when no state is chosen and that filter is off; without the second test Left and All
  // would be pressed together.
  const isLeftOnly = items.showsOnly(screen.isLeft);
  // The number is tested against undefined and not for being falsy, so a chip with 0 still shows
  // its 0, and All, which passes none, goes without.
  const chip = (key: string, text: string, isOn: boolean, number?: number) =>
    html`<button class="chip" key=${key} aria-pressed=${isOn}>${text} ${number === undefined ? nothing : html`<b>${number}</b>`}</button>`;
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.states)}
    ${label({ tap: screen.onStockTakingFilterLabelTap })}>
    ${chip('Left', screen.text(texts.left), isLeftOnly, left)}
    ${
      states.length > 1
        ? [
            chip('All', screen.text(texts.all), count.state === undefined && !isLeftOnly),
            ...states.map((state) =>
              chip(
                `Status_${state.ItemStatusID}`,
                screen.lan(state, 'ItemStatusDesc'),
                count.state === state.ItemStatusID,
                state.ItemsCount,
              ),
            ),
          ]
        : nothing
    }
  </div>`;
}

/** What matches says no more than that. The line in hand has its keys at the thumb. */
function row(screen: Screen, line: CountLine): TemplateResult {
  const { items, utils } = screen;
  const name = screen.lan(line, 'ItemName');
  const isCounted = line.IsChecked === 1;
  // A dash means not counted yet, while 0 means that somebody looked and found none. An empty
  // result of unitCounts therefore becomes 0 and not a blank.
  const quantity = isCounted ? utils.unitCounts(line, line.figures.ItemQty) || '0' : '–';
  const differs = line.figures.ShortQty > 0 || line.ExtraQty > 0;
  // Compared by identity: the line in hand has to be the very object of the list, since a copy
  // with the same ItemID would show no keys.
  const isCurrent = line === screen.itemRecord;
  const typed = items.searchtext;
  // Worked out once, as it goes to one of two places: beside the van quantity, or for the line in
  // hand below its keys. The test against nothing works because difference returns that very
  // value.
  const told = difference(screen, line);
  return html`<div class="row ${isCurrent ? 'on' : ''} ${isCounted && !differs && !isCurrent ? 'past' : ''}" key="item">
    ${tickKey('CheckItem', isCounted, screen.text(texts.check, name))}
    <button class="name" key="item">${marked(name, typed)}</button>
    ${
      isCurrent
        ? html`<span class="end stepper" role="group" aria-label=${name}>
          <button class="tool" key="ItemQtyMinus" aria-label=${screen.text(texts.less)}>${icon('minus')}</button>
          <button class="entered" key="item" aria-label=${isCounted ? nothing : screen.text(texts.left)}>${quantity}</button>
          <button class="tool" key="ItemQtyAdd" aria-label=${screen.text(texts.more)}>${icon('plus')}</button>
        </span>`
        : html`<button class="end ${isCounted ? 'entered' : ''}" key="item"
            aria-label=${isCounted ? nothing : screen.text(texts.left)}>${quantity}</button>`
    }
    <span class="meta"><span>${inVan(screen, line)}</span>${isCurrent ? nothing : told}</span>
    ${isCurrent && told !== nothing ? html`<span class="meta">${told}</span>` : nothing}
  </div>`;
}

function inVan(screen: Screen, line: CountLine): string {
  // Where the text of the quantity comes out empty, the line says that the van has none, so no
  // sentence is left with a gap.
  const held = screen.utils.unitText(line, line.StatusVanQty);
  return held ? screen.text(texts.inVan, held) : screen.text(texts.noneInVan);
}

/** Only what differs speaks up, and goods in a state that nobody has looked at. */
function difference(screen: Screen, line: CountLine): TemplateResult | typeof nothing {
  const { utils } = screen;
  if (line.IsChecked === 0) return nothing;
  const text = (quantity: number) => utils.unitText(line, quantity);
  // Only places that should hold something count as unseen; an empty one at which nobody looked is
  // not worth a warning.
  const unseen = line.places
    .filter(({ ExistQty, IsChecked }) => ExistQty > 0 && IsChecked === 0)
    .map((place) => screen.text(texts.notSeen, screen.lan(place, 'ItemStatusDesc')));
  // With 3 missing, none over and two batches of one state unseen, this gives the text for the 3,
  // a false, and one text for the state, since the Set drops equal strings. The filter takes out
  // the false, and two parts are joined.
  const told = [
    line.figures.ShortQty > 0 && screen.text(texts.isMissing, text(line.figures.ShortQty)),
    line.ExtraQty > 0 && screen.text(texts.isOver, text(line.ExtraQty)),
    // Of many pieces in one state it is said once.
    ...new Set(unseen),
  ].filter(Boolean);
  return told.length > 0 ? html`<span class="state warn">${icon('warn')}${told.join(' · ')}</span>` : nothing;
}

// What it comes to --------------------------------------------------------------------------------------------------------

function summaryPage(screen: Screen): TemplateResult {
  // Without a mode both the amount to pay and the values in the foot stay away; quantities and
  // chips show in either case.
  const { count, mode, moreOfSummary, summary } = screen;
  return html`${differenceChips(screen)}
    <div class="body">
      ${mode ? cost(screen) : nothing}
      ${list({
        store: summary.store,
        row: (line: CountLine) => summaryRow(screen, line),
        key: ({ ItemID }) => ItemID,
        tap: screen.onStockTakingItemsSummaryListItemTap,
        blank: blank('check', screen.text('nothingFound')),
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onSummaryTap })}>
      <dl class="facts">
        ${mode ? values(screen) : nothing}
        ${fact(screen.text('itemCount', count.entered.length), screen.quantityText || '0')}
      </dl>
      ${moreOfSummary.tiles()}
      <div class="acts">${moreOfSummary.moreKey()}
        <button class="btn main" key="Confirm">${screen.text(texts.save)}</button>
      </div>
    </footer>`;
}

/** What the salesman wants to know before anything else. */
const cost = (screen: Screen): TemplateResult => html`<div class="pack"><div class="figure hero">
  <span>${screen.text(texts.toPay)}</span>${screen.utils.money(screen.summary.quote?.total ?? 0)}
</div></div>`;

function values(screen: Screen): TemplateResult {
  const { summary, utils } = screen;
  // These are sums of money, unlike missing and over in count.progress, which are numbers of
  // items. The balance is negative where more is over than missing, and goes through toMoney
  // first; a bare subtraction of floats leaves remainders, as 0.3 - 0.1 gives 0.19999999999999998.
  const { missing, over } = summary;
  return html`${fact(screen.text(texts.missing), utils.money(missing))}
    ${fact(screen.text(texts.over), utils.money(over))}
    ${fact(screen.text(texts.inAll), utils.money(utils.toMoney(missing - over)))}`;
}

function differenceChips(screen: Screen): TemplateResult {
  const { missing, over } = screen.count.progress;
  // A key outside Difference does not compile, which matters because the pressed chip is found by
  // comparing the key with summary.shown.
  const chip = (key: Difference, text: string, number: number) =>
    html`<button class="chip" key=${key} aria-pressed=${screen.summary.shown === key}>${text} <b>${number}</b></button>`;
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.states)}
    ${label({ tap: screen.summary.onFilterTap })}>
    ${screen.summary.order.chip()}
    ${chip('All', screen.text(texts.all), screen.count.entered.length)}
    ${chip('Minus', screen.text(texts.missing), missing)}
    ${chip('Extra', screen.text(texts.over), over)}
  </div>`;
}

function summaryRow(screen: Screen, line: CountLine): TemplateResult {
  const { utils } = screen;
  // Empty when nothing goes back, so that the filter below drops it along with its separator.
  const back = line.UnloadQty > 0 ? screen.text(texts.goesBack, utils.unitText(line, line.UnloadQty)) : '';
  return html`<button class="row" key="item">
    <span class="name">${screen.lan(line, 'ItemName')}</span>
    <span class="end entered">${utils.unitCounts(line, line.figures.ItemQty) || '0'}</span>
    <span class="meta"><span>${[inVan(screen, line), back].filter(Boolean).join(' · ')}</span>${difference(screen, line)}</span>
  </button>`;
}
