/** Draws the report of a day: what all goods come to, then each item or category. On a page of its own the day is chosen. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../base/translations.ts';
import { placeOfUnit } from '../../core/utils/units.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, fact, pick, searchEntry, tabs } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { DisplayMode, SoldCategory, SoldItem } from '../../payments/dailySales.ts';
import { type DailySalesReportController, FILTER } from './DailySalesReportController.ts';
import texts from './texts.ts';

type Screen = DailySalesReportController;

/**
 * The report is also drawn while no page is open, since only the name of the filter page leads
 * elsewhere.
 */
export const dailySalesReportView = (screen: Screen): TemplateResult =>
  screen.page?.name === FILTER ? filterPage(screen) : reportPage(screen);

// The report ------------------------------------------------------------------------------------------------------------

function reportPage(screen: Screen): TemplateResult {
  const { core, invoiceCategoryStore, invoiceItemStore, listed, searchText } = screen;
  // The items are asked even when categories are listed: both stores are loaded together from the
  // same day.
  const isEmpty = invoiceItemStore.totalCount === 0;
  // A list can be empty for two reasons, and a search that finds nothing must not claim that
  // nothing was sold.
  const nothingHere = searchText
    ? blank('search', screen.text('nothingFound'))
    : blank('chart', screen.text(texts.nothing));
  // During a search in the title bar the chips and totals give way to the results. The tabs stay,
  // and a tap on them ends the search.
  return html`${core.searchIsActive ? nothing : chips(screen)}
    <div class="body">
      ${isEmpty || core.searchIsActive ? nothing : totals(screen)}
      ${isEmpty ? nothing : html`<div ${label({ tap: screen.onItemCategoryLabelTap })}>${views(screen)}</div>`}
      ${
        listed === 'Item'
          ? list({
              store: invoiceItemStore,
              key: ({ ItemID }) => ItemID,
              row: (item) => itemRow(screen, item),
              blank: nothingHere,
            })
          : list({
              store: invoiceCategoryStore,
              key: ({ CategoryID }) => CategoryID,
              row: (category) => categoryRow(screen, category),
              blank: nothingHere,
            })
      }
    </div>
    <footer class="foot" ${label({ input: screen.onSearchInput })}>
      <div class="if-wide">${searchEntry('salesSearch', screen.text('search'), searchText, core.deviceType === 'Desktop')}</div>
    </footer>`;
}

/**
 * One handler serves both chips and tells them apart by key, so `salesValue` and `radioButton`
 * must stay the same here and in the controller.
 */
const chips = (screen: Screen): TemplateResult =>
  html`<div class="chips" ${label({ tap: screen.onDailySalesReportLabelTap })}>
    ${screen.order.chip('salesValue')}
    <button class="chip" key="radioButton">${icon('calendar')}${dayName(screen, screen.selected.InvoiceDate)}</button>
  </div>`;

const views = (screen: Screen): TemplateResult =>
  tabs(
    screen.text(texts.views),
    screen.listed,
    (['Item', 'Category'] as const).map((key) => ({ key, text: screen.text(texts[key]) })),
  );

/**
 * The sums go over all rows of the items, so neither a search nor the list that is open changes
 * them. They are told in pieces, whichever unit is chosen for the rows.
 */
function totals(screen: Screen): TemplateResult {
  const { bonus, free, sold } = screen.overall;
  const pieces = (quantity: number) =>
    num(quantityText(screen, quantity), screen.text(texts.pieces, quantity));
  const given = (name: Text, quantity: number) => fact(screen.text(name), pieces(quantity));
  return html`<div class="pack">
    <div class="figure hero"><span>${screen.text(texts.sold)}</span>${pieces(sold)}</div>
    <dl class="cells thirds">${given(texts.bonus, bonus)}${given(texts.free, free)}</dl>
  </div>`;
}

/** With the decimals that it has. */
function quantityText({ utils }: Screen, quantity: number): string {
  // The decimals are counted in the written number: 2.5 has one, 0.25 has two, and 30 has none, so
  // that no zeros are added.
  const [, decimals = ''] = String(quantity).split('.');
  return utils.numberText(quantity, decimals.length);
}

// One of them -----------------------------------------------------------------------------------------------------------

function itemRow(screen: Screen, item: SoldItem): TemplateResult {
  const { selected, utils } = screen;
  const isSmallest = selected.displayID === 3;
  // Only the short names of the units are wanted, so a quantity of zero is split. The quantities
  // of the row come ready from the item, already in the chosen unit.
  const units = utils.splitUnits(item, 0, isSmallest && item.IsCWItem === 1);
  // The smallest unit has place 0, otherwise the place of the default sales unit is looked up.
  // When there is no unit at that place, the number stands without a name.
  const unit = units[isSmallest ? 0 : placeOfUnit(item, item.DefaultSalesUnit)]?.short;
  return row(screen, {
    name: screen.lan(item, 'ItemName'),
    number: item.ItemNumber,
    quantities: [item.NetSales, item.BonusQty, item.FreeQty],
    unitOf: () => unit,
  });
}

const categoryRow = (screen: Screen, category: SoldCategory): TemplateResult =>
  row(screen, {
    name: screen.lan(category, 'CategoryDesc') || screen.text(texts.other),
    number: category.CategoryNumber,
    quantities: [category.CategoryNetSales, category.CategoryBonusQty, category.CategoryFreeQty],
    // A category can mix goods of different units, so its sums bear a general word, which follows
    // the quantity: 1 unit, 2 units. An item has one unit name for its three numbers.
    unitOf: (quantity) => screen.text(screen.selected.displayID === 3 ? texts.pieces : texts.units, quantity),
  });

interface SoldRow {
  name: string;
  number: string | null;
  /**
   * The numbers are told apart by their place alone. The controller sorts with the free goods
   * before the bonus, so its order of fields cannot be copied here.
   */
  quantities: readonly [sold: number, bonus: number, free: number];
  unitOf: (quantity: number) => string | undefined;
}

function row(
  screen: Screen,
  { name, number, quantities: [sold, bonus, free], unitOf }: SoldRow,
): TemplateResult {
  const { searchText } = screen;
  const quantity = (value: number) => num(quantityText(screen, value), unitOf(value));
  // Zeros are left out, but a quantity below zero stays: more may have come back on a day than was
  // given.
  const given = [
    { title: texts.bonus, value: bonus },
    { title: texts.free, value: free },
  ].filter(({ value }) => value !== 0);
  // Codes run from left to right in Arabic too, hence the `bdi`. A missing number becomes an empty
  // text before it is marked.
  return html`<div class="row">
    <span class="name">${marked(name, searchText)}</span><span class="end">${quantity(sold)}</span>
    <span class="meta">
      <bdi dir="ltr">${marked(number ?? '', searchText)}</bdi>
      <span>${given.map(({ title, value }, index) => html`${index > 0 ? ' · ' : nothing}${screen.text(title)} ${quantity(value)}`)}</span>
    </span>
  </div>`;
}

// The day, and how goods are counted ------------------------------------------------------------------------------------

const dayName = ({ utils }: Screen, day: string): string => utils.dayText(`${day}000000000`);

/**
 * The type demands a text for each display mode, but the filter page lists the modes 2 and 3 on
 * its own, so a new one has to be added there too.
 */
const displays: Record<DisplayMode, Text> = { 2: texts.Sellingunitwithfractions, 3: texts.Smallestunit };

/**
 * The marks follow `edited` and not `selected`, so a tap shows at once while the report behind
 * keeps its day and unit. A row's record holds just one field, `InvoiceDate` or `displayID`, and
 * is merged into `edited`, so choosing a day keeps the unit. Nothing is read until Apply is
 * tapped.
 */
function filterPage(screen: Screen): TemplateResult {
  const { days, edited, editedList } = screen;
  // The rows of a list share one key. Which of them was tapped is known from the record that the
  // list hands to `onFilterListItemTap`.
  const choice = (key: string, name: string, isOn: boolean) =>
    html`<button class="row ${isOn ? 'on' : ''}" key=${key} role="radio" aria-checked=${isOn}>
      <span class="name">${name}</span>${pick(isOn)}
    </button>`;
  return html`<div ${label({ tap: screen.onFilterHeaderLabelTap })}>${tabs(
    screen.text(texts.Filter),
    editedList,
    (['Date', 'Display'] as const).map((key) => ({ key, text: screen.text(texts[key]) })),
  )}</div>
    <div class="body">
      ${
        editedList === 'Date'
          ? list({
              rows: days.map((InvoiceDate) => ({ InvoiceDate })),
              key: ({ InvoiceDate }) => InvoiceDate,
              row: ({ InvoiceDate }) =>
                choice('CheckDateRadio', dayName(screen, InvoiceDate), InvoiceDate === edited.InvoiceDate),
              tap: screen.onFilterListItemTap,
            })
          : list({
              rows: ([2, 3] as const).map((displayID) => ({ displayID })),
              key: ({ displayID }) => displayID,
              row: ({ displayID }) =>
                choice('CheckDisplayRadio', screen.text(displays[displayID]), displayID === edited.displayID),
              tap: screen.onFilterListItemTap,
            })
      }
    </div>
    <footer class="foot" ${label({ tap: screen.onFilterBottomLabelTap })}>
      <div class="acts">
        <button class="btn" key="Cancel">${screen.text('cancel')}</button>
        <button class="btn main" key="Apply">${screen.text(texts.Apply)}</button>
      </div>
    </footer>`;
}
