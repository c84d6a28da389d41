/*
 * Draws the shelves of a customer and the pages for changing one or making a new one. A tap on a
 * shelf or a template makes the controller fill its form and open the form page, from which the
 * footer leads to the goods, the questionnaires, the plan and saving. The views keep nothing
 * themselves: they read the controller, and the key attribute of what was tapped tells its
 * handlers what to do.
 */
import { html, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import type { Item } from '../../data/tables/items.ts';
import type { Location, LocationTemplate } from '../../data/tables/locations.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, searchEntry, tabs, tick, tickKey } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { formFields } from '../../ui/form/formFields.ts';
import { LocationController } from './LocationController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-location': LocationController;
  }
}

/**
 * Without a form the list is drawn whatever page is open, and page is not even read. So the other
 * views may count on screen.form being there. The page 'locations' has no entry in the table and
 * ends at the list too.
 */
function locationView(screen: LocationController): TemplateResult {
  // Built on each call because the views are constants declared further down, which can't be read
  // yet while the module loads.
  const pages: Record<string, (screen: LocationController) => TemplateResult> = { form, items, item, survey };
  // What was given up is gone before its page is.
  return (screen.form && pages[screen.page!.name]?.(screen)) ?? locations(screen);
}

function locations(screen: LocationController): TemplateResult {
  const isTemplates = screen.chosen === 'templates';
  // Shelves out of use stay in the list, greyed but open to a tap, so they can be taken into use
  // again. The bdi keeps a barcode from being reordered within Arabic text.
  return html`<div class="body">
    <div class="pack" ${label({ tap: screen.onTabsTap })}>
      ${tabs(screen.text(texts.title), screen.chosen, [
        { key: 'locations', text: screen.text(texts.shelves) },
        { key: 'templates', text: screen.text(texts.addNew) },
      ])}
    </div>
    ${
      isTemplates
        ? list<LocationTemplate>({
            rows: screen.templates,
            row: (template) => html`<button class="row" key="template">
              ${icon('plus', 'lead')}<span class="name">${screen.lan(template, 'LocationTemplateDesc')}</span>
            </button>`,
            tap: screen.showLocationTemplate,
            blank: blank('list', screen.text(texts.noTemplates)),
          })
        : list<Location>({
            rows: screen.locations,
            key: ({ LocationID }) => LocationID,
            row: (
              location,
            ) => html`<button class="row ${location.LocationRecordStatusID === 'D' ? 'past' : ''}" key="location">
              ${icon('shelf', 'lead')}<span class="name">${screen.lan(location, 'LocationDesc')}</span>
              ${location.LocationRecordStatusID === 'D' ? html`<span class="end state">${screen.text(texts.notInUse)}</span>` : ''}
              <span class="meta"><bdi>${location.LocationBarcode}</bdi></span>
            </button>`,
            tap: screen.showLocation,
            blank: blank('shelf', screen.text(texts.noShelves)),
          })
    }
  </div>`;
}

/**
 * The footer stands outside the form element, so its keys don't submit it, and it needs its own
 * label to reach onFormTap. The key for the plan appears only once a plan is chosen, since
 * showPlan works from the form's values.
 */
const form = (screen: LocationController): TemplateResult => html`
  <form class="body pack" ${label({ tap: screen.onFormTap, input: screen.onFormChange })}>${formFields(screen.form!)}</form>
  <footer class="foot" ${label({ tap: screen.onFormTap })}>
    <div class="tiles">
      <button class="key" key="items">${icon('box')}${screen.text(texts.items)} ${num(screen.items.size)}</button>
      <button class="key" key="survey">${icon('message')}${screen.text(texts.survey)} ${num(screen.groups.size)}</button>
      ${
        screen.form!.values.LocationPlanogramId
          ? html`<button class="key" key="plan">${icon('list')}${screen.text(texts.showPlan)}</button>`
          : ''
      }
    </div>
    <button class="btn main" key="save">${screen.text(texts.save)}</button>
  </footer>`;

/**
 * Each row has two keys: 'Checked' puts the item on the shelf or takes it off, 'item' opens its
 * settings. Items on the shelf are listed first, so ticking C in A, B, C gives C, A, B; the ItemID
 * as key lets a row be followed when it moves. Unticking drops the settings, and ticking again
 * starts from empty ones.
 */
const items = (screen: LocationController): TemplateResult => html`
  <div class="body">${list<Item>({
    rows: screen.listed,
    key: ({ ItemID }) => ItemID,
    row: (item) => {
      const isThere = screen.items.has(item.ItemID);
      const name = screen.lan(item, 'ItemName');
      return html`<div class="row" key="item">
        ${tickKey('Checked', isThere, name)}
        <button class="name" key="item">${marked(name, screen.searchtext)}</button>
        <span class="meta">${marked(item.ItemNumber, screen.searchtext)}</span>
      </div>`;
    },
    tap: screen.onItemListItemTap,
    blank: blank('search', screen.text('nothingFound')),
  })}</div>
  <footer class="foot" ${label({ input: screen.onSearchChange })}>
    ${searchEntry('itemSearch', screen.text(texts.search), screen.searchtext)}
  </footer>`;

/**
 * The key 'ok' puts the item on the shelf even if nothing was changed, while going back does so
 * only after a change.
 */
const item = (screen: LocationController): TemplateResult => html`
  <form class="body pack" ${label({ tap: screen.onItemFormTap, input: screen.onItemFormChange })}>${formFields(screen.itemForm!)}</form>
  <footer class="foot" ${label({ tap: screen.onItemFormTap })}>
    <button class="btn main" key="ok">${screen.text('done')}</button>
  </footer>`;

/**
 * There is no text for an empty list, because the controller answers with NoSurveys instead of
 * opening this page. Ticks change only the controller's set of groups; they are stored with the
 * shelf when the form is saved.
 */
const survey = (screen: LocationController): TemplateResult => html`
  <div class="body">${list({
    rows: screen.surveyGroups,
    row: (group) => {
      const isAsked = screen.groups.has(group.MSGroupID);
      return html`<button class="row check" role="checkbox" aria-checked=${isAsked} key="Checked">
        ${tick(isAsked)}<span class="name">${screen.lan(group, 'MSGroupDesc')}</span>
      </button>`;
    },
    tap: screen.onSurveyTap,
  })}</div>`;

/**
 * The controller gives this same title bar to its first page, 'locations'; pages opened later
 * bring their own.
 */
export default screen({
  type: 'location',
  controller: LocationController,
  view: locationView,
  titlebar: { title: texts.title, isForVisit: true },
  enableRuntime: true,
});
