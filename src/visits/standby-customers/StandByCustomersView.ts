/** Draws the customers of a colleague: above, whose they are and who they are; below, the next step to one of them. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank } from '../../kit/parts.ts';
import { areaList } from '../areas/areaList.ts';
import { customerMap, looks } from '../lists/customerMap.ts';
import { customerRow, mainKey, visitKey } from '../lists/customerRows.ts';
import { listTexts } from '../lists/texts.ts';
import { positionView } from '../position/PositionView.ts';
import { Filter, type StandByCustomersController as Screen } from './StandByCustomersController.ts';
import texts from './texts.ts';

/**
 * Chooses one of four pages by the name of the open one. The controller sets `position` and does
 * not clear it when the map of a customer is left, so the name has to match as well; `position`
 * alone would keep drawing him over the list. A page without a name known here falls through to
 * the list.
 */
export function standByCustomersView(screen: Screen): TemplateResult {
  const { page, position } = screen;
  if (position && page?.name === position.name) return positionView(screen, position);
  if (page?.name === 'areas') return areaPage(screen);
  return page?.name === 'map' ? mapPage(screen) : listPage(screen);
}

/**
 * Takes its customers from the store and not from `customers`, so areas and search text narrow the
 * map just as they narrow the list. A tap here ends in the same handler as a tap on a row.
 */
const mapPage = (screen: Screen): TemplateResult =>
  customerMap(screen, {
    customers: screen.customerStore.rows,
    me: screen.currentLocation,
    looks,
    tap: screen.onStandbyTodayRouteCustomersListItemTap,
  });

// The customers -------------------------------------------------------------------------------------------------------

function listPage(screen: Screen): TemplateResult {
  const { current, customerStore, filterText } = screen;
  // One handler serves the head and the foot. It tries a key as an area to remove, then as an act
  // on the current customer, then as a step of the screen, so a key must not mean two things in
  // these places.
  const on = label({ tap: screen.onStandbyCustomersHeaderLabelTap });
  return html`
    <div>
      <div class="pack" ${on}>${salesman(screen)}</div>
      ${screen.SelectedSalesmanData ? filters(screen) : nothing}
    </div>
    <div class="body">
      ${list({
        store: customerStore,
        row: customerRow(screen, { current, typed: filterText }),
        key: ({ CustomerID }) => CustomerID,
        tap: screen.onStandbyTodayRouteCustomersListItemTap,
        taphold: screen.showCustomerListItemTapHold,
        blank: nobody(screen),
      })}
    </div>
    <footer class="foot"><div class="acts" ${on}>${nextStep(screen)}</div></footer>`;
}

/**
 * The button is named by two elements, so a screen reader says the question together with the
 * answer.
 */
const salesman = (screen: Screen): TemplateResult =>
  html`<div class="field">
    <span id="standby-salesman">${screen.text(texts.salesman)}</span>
    <button class="entry" key="SelectMerch" aria-labelledby="standby-salesman standby-name" aria-haspopup="listbox">
      <span id="standby-name">${
        screen.SelectedSalesmanData
          ? screen.lan(screen.SelectedSalesmanData, 'ToOwnerDesc')
          : screen.text(texts.choose)
      }</span>
    </button>
  </div>`;

function filters(screen: Screen): TemplateResult {
  const { SelectedAreasData: areas, SelectedSalesmanCustomerFilter: filter } = screen;
  // The key is also the name of the text, so renaming one here means renaming it in the texts and
  // in the keys of the controller.
  const chip = (key: 'TodayRoute' | 'Area', isChosen: boolean) =>
    html`<button class="chip" key=${key} aria-pressed=${isChosen}>${screen.text(texts[key])}</button>`;
  const sortBy = screen.text(listTexts.sortBy);
  // An area with GeoID 7 on level 2 gets the key `Filter_7_2`. The controller splits it at the
  // underscores and looks up the 7; the level is not read there.
  return html`<div class="chips" role="group" aria-label=${screen.text(listTexts.filters)}
    ${label({ tap: screen.onStandbyCustomersHeaderLabelTap })}>
    <button class="chip" key="CustomerOrderData" aria-label=${sortBy} title=${sortBy}>${icon('sort')}</button>
    ${chip('TodayRoute', filter === Filter.Everyone)} ${chip('Area', filter === Filter.InAreas)}
    ${
      filter === Filter.InAreas && areas.length > 0
        ? html`<button class="chip" key="AddArea">${icon('edit')}${screen.text(texts.areas)}</button>
          ${areas.map((area) => {
            const name = screen.lan(area, 'GeoDesc');
            return html`<button class="chip" key=${`Filter_${area.GeoID}_${area.GeoLevelNo}`}
              aria-label=${screen.text(texts.withoutArea, name)}>${name}${icon('close')}</button>`;
          })}`
        : nothing
    }
  </div>`;
}

/** What is still missing until customers are listed. */
type Step = 'salesman' | 'areas' | 'customers' | undefined;

/**
 * The order of the checks is the order in which the user proceeds. Both the blank list and the
 * foot ask here, so they name the same step.
 */
function missingStep({
  customers,
  SelectedAreasData,
  SelectedSalesmanCustomerFilter,
  SelectedSalesmanData,
}: Screen): Step {
  if (!SelectedSalesmanData) return 'salesman';
  // Comes before the question of customers: without a marked area the filter lets nobody through,
  // even when the customers have been fetched.
  if (SelectedSalesmanCustomerFilter === Filter.InAreas && SelectedAreasData.length === 0) return 'areas';
  // An empty array counts as fetched. Only `undefined`, as after a change of colleague, asks for a
  // fetch.
  return customers ? undefined : 'customers';
}

function nobody(screen: Screen): TemplateResult {
  const say = (name: keyof typeof texts) => screen.text(texts[name]);
  switch (missingStep(screen)) {
    case 'salesman':
      return blank('user', say('stepSalesman'), say('stepSalesmanHint'));
    case 'areas':
      return blank('pin', say('stepAreas'));
    case 'customers':
      return blank(screen.device.isOnline ? 'down' : 'offline', say('stepFetch'), say('stepFetchHint'));
    // The customers are there, but the areas or the search text leave none, or the colleague has
    // none.
    default:
      return blank('user', say('nobody'));
  }
}

function nextStep(screen: Screen): TemplateResult {
  const { areas, current, SelectedSalesmanCustomerFilter: filter } = screen;
  // Both keys start the same fetch, which asks for the customers of the colleague without naming
  // areas; the areas are applied on the device.
  const fetchKey = filter === Filter.Everyone ? 'GetTodayRouteCustomers' : 'GetAreaCustomers';
  switch (missingStep(screen)) {
    case 'salesman':
      return mainKey('SelectMerch', screen.text(texts.stepSalesman));
    case 'areas':
      // Without a tree the areas are fetched before their page opens; with one the page opens at
      // once, and needs no network.
      return mainKey(areas ? 'AddArea' : 'SelectArea', screen.text(texts.chooseAreas));
    case 'customers':
      return mainKey(fetchKey, screen.text(texts.fetch));
  }
  // `current` falls back to the first row, so it is missing only when the list is empty. The keys
  // below need a customer to act on.
  if (!current) return mainKey(fetchKey, screen.text(texts.fetchAgain));
  const key = (name: string, sign: 'pin' | 'go' | 'sync', text: keyof typeof texts) =>
    html`<button class="btn" key=${name} aria-label=${screen.text(texts[text])}>${icon(sign)}</button>`;
  return html`${key('ListMapOption', 'pin', 'map')} ${key('gps', 'go', 'where')}
    ${visitKey(screen, screen.lan(current, 'CustomerDesc'))}`;
}

// The areas -----------------------------------------------------------------------------------------------------------

function areaPage(screen: Screen): TemplateResult {
  const { areas, SelectedAreasData } = screen;
  // Each tap on an area has already filtered the customers, so this key merely closes the page.
  // The marked names are handed to it as one series.
  const done = mainKey(
    'Confirm',
    screen.text(texts.done),
    screen.utils.series(SelectedAreasData.map((area) => screen.lan(area, 'GeoDesc'))),
  );
  return html`
    <div class="body">
      ${areas ? areaList(screen, { tree: areas, tap: screen.onSelectAreaListItemTap }) : nothing}
    </div>
    <footer class="foot"><div class="acts" ${label({ tap: screen.onSelectAreaHeaderLabelTap })}>
      <button class="btn" key="RefreshGeoAreas" aria-label=${screen.text(texts.refresh)}>${icon('sync')}</button>${done}
    </div></footer>`;
}
