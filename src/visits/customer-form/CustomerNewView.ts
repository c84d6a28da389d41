/** Draws the record of a customer: pages of fields, what is needed first; the map with the position; and the tree of areas. */
import { html, nothing, type TemplateResult } from 'lit';
import { ref } from 'lit/directives/ref.js';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { bringIntoView } from '../../kit/scroll.ts';
import { formFields } from '../../ui/form/formFields.ts';
import { placeKeys, placeMap, placeView } from '../../ui/place/placeView.ts';
import { pathOf } from '../areas/AreaTree.ts';
import { areaList } from '../areas/areaList.ts';
import { mainKey } from '../lists/customerRows.ts';
import type { CustomerNewController as Screen } from './CustomerNewController.ts';
import { type CustomerField, FORM_PAGES, type FormPage } from './customerFields.ts';
import texts from './texts.ts';

/**
 * The screen has two faces. While the page is named 'area', the tree of areas takes its whole
 * place, without chips or save key. Otherwise FilterID picks the body: the map for 'Map', a page
 * of fields for the rest. The footer offers keys for the map only where the position is not
 * locked: placeKeys once there is a choice, the edit key before that. The save key stands below
 * the map and the fields alike.
 */
export function customerNewView(screen: Screen): TemplateResult {
  const { choice, FilterID: page, isPlaceLocked } = screen;
  if (screen.page?.name === 'area') return areaPage(screen);
  const isMap = page === 'Map';
  return html`${pages(screen)}
    <div class="body">${isMap ? mapOf(screen) : formPage(screen, page)}</div>
    <footer class="foot" ${label({ tap: screen.onLabelTap })}>
      ${isMap && !isPlaceLocked && choice ? placeKeys(screen) : nothing}
      ${
        isMap && !isPlaceLocked && !choice
          ? html`<div class="acts"><button class="btn" key="edit">${icon('edit')}${screen.text(texts.edit)}</button></div>`
          : nothing
      }
      ${saveKey(screen)}
    </footer>`;
}

/** The keys of the pages, each with how much is missing there. */
function pages(screen: Screen): TemplateResult {
  // The key does three things: it is compared with FilterID to mark the pressed chip, it finds the
  // name in texts, and it stands on the button. All of them need the same spelling, 'Restraction'
  // included. A count of 0 draws no badge.
  const chip = (key: FormPage | 'Map', missing: number): TemplateResult =>
    html`<button class="chip" key=${key} aria-pressed=${key === screen.FilterID}
      ${key === screen.FilterID ? ref(bringIntoView) : nothing}>
      ${screen.text(texts[key])} ${missing > 0 ? html`<b aria-label=${screen.text(texts.missing, missing)}>${missing}</b>` : nothing}
    </button>`;
  // customerFields leaves out pages without a visible field, so screen.fields[page] may be
  // undefined, and such a page gets no chip. The map counts as one missing thing at most.
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.pages)}
    ${label({ tap: screen.onCustomerNewFilterLabelTap })}>
    ${FORM_PAGES.filter((page) => screen.fields[page]).map((page) => chip(page, screen.missingOn(page).length))}
    ${screen.isLocationTabVisible ? chip('Map', screen.isPlaceMissing ? 1 : 0) : nothing}
  </div>`;
}

/**
 * Moving the position takes both a choice and a place that is not locked. Otherwise the known
 * place is only shown, under the customer's name.
 */
const mapOf = (screen: Screen): unknown =>
  screen.choice && !screen.isPlaceLocked
    ? placeMap(screen, screen.choice, screen.oldPlace)
    : placeView(screen, screen.place, screen.lan(screen.customerData, 'CustomerDesc'));

/** A page of fields. Of a new customer only what is needed is asked at first: he is standing there. */
function formPage(screen: Screen, page: FormPage): TemplateResult {
  // A page that was left out has no entry, and is drawn as an empty one.
  const fields = screen.fields[page] ?? [];
  const needed = fields.filter(({ isNeeded }) => isNeeded);
  const others = fields.filter(({ isNeeded }) => !isNeeded);
  // Folding needs fields on both sides. With nothing needed, hiding the others would leave a page
  // with only the "more" key; with no others, that key would open nothing.
  const isShort = screen.isNewCustomer && needed.length > 0 && others.length > 0;
  const on = label({ tap: screen.onLabelTap, input: screen.onLabelChange, change: screen.onLabelChange });
  const part = (some: readonly CustomerField[]): unknown =>
    some.length > 0 ? formFields(screen.form, nothing, some) : nothing;
  return html`<div class="pack" ${on}>
    ${page === 'Restraction' ? html`<h2 class="head">${screen.text(texts.restrictions)}</h2>` : nothing}
    ${part(needed)}
    ${
      isShort
        ? html`<button type="button" class="btn" key="more" aria-expanded=${screen.showsMore}>
            ${icon('next')}${screen.text(texts.more)}
          </button>`
        : nothing
    }
    ${isShort && !screen.showsMore ? nothing : part(others)}
  </div>`;
}

function saveKey(screen: Screen): TemplateResult {
  const { choice, isChanged, isNewCustomer, isPlaceMissing, menu } = screen;
  // Gathers the labels from all pages, not just the open one, so the key can tell what is still to
  // do elsewhere. The position comes last.
  const missing = [
    ...FORM_PAGES.flatMap((page) => screen.missingOn(page)).map((field) => screen.text(field.label)),
    ...(isPlaceMissing ? [screen.text(texts.Map)] : []),
  ];
  const about =
    missing.length > 0 ? screen.text(texts.stillMissing, screen.utils.series(missing)) : undefined;
  // For a known customer the last argument tells whether there is anything to save: a changed
  // field, or a new position in the choice. For a new customer it is left out.
  if (!isNewCustomer)
    return mainKey('ok', screen.text(texts.save), about, isChanged || choice?.isNew === true);
  const isVisited = menu.menuLevel === JourneyLevel.Travelling;
  return mainKey('ok', screen.text(isVisited ? texts.saveAndVisit : texts.save), about);
}

function areaPage(screen: Screen): TemplateResult {
  const { chosen } = screen.tree;
  // Without a chosen area the path is empty: the line above the key stays blank, path.at(-1) is
  // undefined and the last argument of mainKey is false.
  const path = chosen ? pathOf(chosen).map((area) => screen.lan(area, 'GeoDesc')) : [];
  return html`<div class="body">
      ${areaList(screen, { tree: screen.tree, typed: screen.typed, tap: screen.onSelectAreaListItemTap })}
    </div>
    <footer class="foot" ${label({ tap: screen.onSelectAreaConfirmLabelTap })}>
      <p>${path.join(' > ')}</p>
      ${mainKey('Confirm', screen.text(texts.confirmArea), path.at(-1), path.length > 0)}
    </footer>`;
}
