/** Above, the tabs and what the shown one offers; below, the key that applies it all. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, tick } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import {
  asksOneDay,
  type DynamicFilterController,
  type QuickKey,
  quickKeyOf,
  tabPeriod,
} from './DynamicFilterController.ts';
import type {
  CheckListTab,
  DatesTab,
  DayTab,
  FilterDates,
  FilterRow,
  FilterTab,
} from './showDynamicFilter.ts';
import texts from './texts.ts';

type Screen = DynamicFilterController;

/**
 * Redraws from the draft of the controller. The tab bar, the body and the foot all send their taps
 * to the one handler, which tells them apart by the key attribute, so a key must be the same here
 * and there. A single tab gets no bar.
 */
export function dynamicFilterView(screen: Screen): TemplateResult {
  const { config, shown } = screen;
  const tap = screen.onDynamicFilterLabelTap;
  return html`
    ${config.FilterList.length > 1 ? tabBar(screen) : nothing}
    <div class="body" ${label({ tap, input: screen.onDynamicFilterLabelInput })}>
      ${shown.filterType === 1 ? checkList(screen, shown) : shown.filterType === 2 ? dates(screen, shown) : anyDay(screen, shown)}
    </div>
    <div class="foot" ${label({ tap })}>
      <div class="acts">
        <button class="btn" key="cancel">${screen.text('cancel')}</button>
        <button class="btn main" key="ApplyFilter">${screen.text(texts.apply)}</button>
      </div>
    </div>`;
}

/** The tabs. Those that narrow the report say so. */
function tabBar(screen: Screen): TemplateResult {
  // The place goes into the key, and the controller looks the tab up by it, so the bar must follow
  // the order of config.FilterList.
  const tab = (one: FilterTab, place: number): TemplateResult => {
    // Judged from the draft, so the mark appears while the user is still choosing. With one of
    // four rows unchecked, the tab shows the icon and a 3.
    const isApplied = screen.isApplied(one);
    return html`<button class="chip" key=${`FilterList_${place}`} aria-pressed=${one === screen.shown}>
      ${isApplied ? icon('filter') : nothing}${screen.lan(one, 'FilterDesc')}
      ${isApplied && one.filterType === 1 ? html`<b>${screen.countChecked(one)}</b>` : nothing}
    </button>`;
  };
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.title)}
    ${label({ tap: screen.onDynamicFilterLabelTap })}>${screen.config.FilterList.map(tab)}</div>`;
}

// Rows to check -----------------------------------------------------------------------------------------------------------

function checkList(screen: Screen, tab: CheckListTab): TemplateResult {
  const { rows, search, ShowOnlySelected } = screen;
  // Speaks of the rows in view, which a search may have narrowed. The length is tested because
  // every is true for an empty list, and "all" would look checked when nothing was found.
  const areChecked = rows.length > 0 && rows.every((row) => screen.checked.has(row));
  // Counts over the whole tab, whatever the search shows.
  const count = screen.countChecked(tab);
  // All rows share one key, since the list hands the tapped record itself to
  // onFilteredDataListItemTap.
  const row = (one: FilterRow): TemplateResult => {
    const isChecked = screen.checked.has(one);
    return html`<button class="row" role="checkbox" aria-checked=${isChecked} key="row">
      ${tick(isChecked)}<span class="name">${marked(screen.lan(one, 'FilterDesc'), search)}</span>
      ${tab.hidesIds ? nothing : html`<span class="end quiet">${code(one.FilterID)}</span>`}
    </button>`;
  };
  // An empty list says why it is empty: a search that found nothing has its own words, and
  // otherwise no row is selected.
  return html`<div class="strip">
      <button class="row check" role="checkbox" aria-checked=${areChecked} key="SelectAll">
        ${tick(areChecked)}<b class="name">${screen.text('all')}</b>
      </button>
      <button class="chip" key="Selected" aria-pressed=${ShowOnlySelected}>
        ${screen.text(texts.selected, count, tab.FilterStore.totalCount)}
      </button>
    </div>
    ${list({
      rows,
      row,
      key: ({ FilterID }) => FilterID,
      tap: screen.onFilteredDataListItemTap,
      blank: blank(search ? 'search' : 'filter', screen.text(search ? 'nothingFound' : texts.noneSelected)),
    })}`;
}

// Days --------------------------------------------------------------------------------------------------------------------

const QUICK: Record<QuickKey, keyof typeof texts> = {
  GetTodayDate: 'today',
  GetYesterdayDate: 'yesterday',
  GetTomorrowDate: 'tomorrow',
  GetMTDDate: 'monthToDate',
};

/**
 * When chosen is undefined, none of the keys looks pressed.
 */
const quickKeys = (screen: Screen, offered: readonly QuickKey[], chosen: QuickKey | undefined) =>
  offered.map(
    (key) =>
      html`<button key=${key} aria-pressed=${key === chosen}>${screen.text(texts[QUICK[key]])}</button>`,
  );

/**
 * The order in which the keys stand on the screen. The days behind them are kept in the
 * controller.
 */
const PERIODS: readonly QuickKey[] = ['GetTodayDate', 'GetYesterdayDate', 'GetMTDDate'];

function dates(screen: Screen, tab: DatesTab): TemplateResult {
  const isOneDay = asksOneDay(tab);
  // A tab that asks for one day cannot take a period, so month to date is not offered there.
  const offered = PERIODS.filter((key) => !isOneDay || key !== 'GetMTDDate');
  // Worked out from the dates and not from the last tap. Choosing today in the calendar therefore
  // also marks the key for today.
  const chosen = quickKeyOf(tabPeriod(tab, screen.dates), screen.utils.getToday(), offered);
  const date = (key: string, name: keyof FilterDates, text: keyof typeof texts): TemplateResult =>
    dayField(key, screen.text(texts[text]), toDMYString(screen.dates[name]));
  // The voucher number belongs to one kind of message only. The tax key appears as soon as the
  // opener gives withTax, even as 0.
  return html`<div class="pack">
    <div class="tabs" role="group" aria-label=${screen.text(texts.days)}>${quickKeys(screen, offered, chosen)}</div>
    <div class="fields">
      ${
        isOneDay
          ? date('ChangeSingleDate', 'singleFilteredDate', 'day')
          : [date('ChangeFromDate', 'fromDate', 'from'), date('ChangeToDate', 'toDate', 'to')]
      }
      ${tab.filterMessage === 'FromToDateVouchersFilterTplMessage' ? voucherNumber(screen) : nothing}
      ${screen.config.withTax === undefined ? nothing : taxKey(screen)}
    </div>
  </div>`;
}

/**
 * Today and what lies ahead, for tabs with a day of their own. Keys offered here need a period of
 * one day, because only its first day is kept.
 */
const AHEAD: readonly QuickKey[] = ['GetTodayDate', 'GetTomorrowDate'];

function anyDay(screen: Screen, tab: DayTab): TemplateResult {
  const day = screen.days.get(tab);
  // Without a day both ends are undefined, which matches no quick key, so only the key for any day
  // looks pressed.
  const chosen = quickKeyOf([day, day], screen.utils.getToday(), AHEAD);
  const any = screen.text(texts.anyDay);
  return html`<div class="pack">
    <div class="tabs" role="group" aria-label=${screen.text(texts.days)}>
      <button key="GetAnyDate" aria-pressed=${!day}>${any}</button>${quickKeys(screen, AHEAD, chosen)}
    </div>
    <div class="fields">${dayField('ChangeDay', screen.text(texts.day), day ? toDMYString(day) : any)}</div>
  </div>`;
}

/**
 * The button is labelled by the name and by its own value, so a screen reader says both. The ids
 * are built from the key, which must therefore occur only once on the screen.
 */
const dayField = (key: string, name: string, value: string): TemplateResult =>
  html`<div class="field short">
    <span id=${`filter-${key}`}>${name}</span>
    <button class="entry" key=${key} id=${`filter-${key}-value`} aria-labelledby=${`filter-${key} filter-${key}-value`}
      aria-haspopup="dialog">${value}</button>
  </div>`;

/**
 * Bound as a property, so the field shows the controller's value even after the user has typed.
 * What he types goes back through onDynamicFilterLabelInput, which knows the field by its key.
 */
const voucherNumber = (screen: Screen): TemplateResult =>
  html`<label class="field">
    ${screen.text(texts.voucherNumber)}
    <span class="entry"><input key="VoucherNumber" dir="auto" autocomplete="off" .value=${screen.voucherNumber} /></span>
  </label>`;

/**
 * Draws the draft and not config.withTax. A tap on it switches between 0 and 1.
 */
const taxKey = (screen: Screen): TemplateResult =>
  html`<button class="row check" role="checkbox" aria-checked=${screen.withTax === 1} key="TaxFilter">
    ${tick(screen.withTax === 1)}<span class="name">${screen.text(texts.withTax)}</span>
  </button>`;
