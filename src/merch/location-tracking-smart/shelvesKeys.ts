/** The rarer keys of the shelves: what narrows them, what else can be done in the shop, and how quantities are entered. */
import type { Text } from '../../base/translations.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import type { LocationTrackingSmartController as Screen } from './LocationTrackingSmartController.ts';
import { itemFilters, priceFilters } from './ShelvesPage.ts';
import texts from './texts.ts';

/** The value of `LocationTrackingScreenMode` with which goods can be counted date by date. */
const WITH_DATES = 5;

/** Asks which of the filters holds. */
async function choose<Filter extends { text: Text }>(
  screen: Screen,
  {
    anchor,
    filters,
    now,
    title,
  }: { anchor: Element | undefined; filters: readonly Filter[]; now: Filter; title: Text },
): Promise<Filter> {
  // The menu works with positions in the array, since the filters themselves have no ID.
  const rows = filters.map((filter, index) => ({ index, name: screen.text(filter.text) }));
  const chosen = await screen.core.showMenuList({
    anchor,
    rows,
    value: filters.indexOf(now),
    valueField: 'index',
    displayField: 'name',
    title: screen.text(title),
  });
  // Closing the menu keeps the present filter. `??` is needed here and not `||`: the first filter
  // has index 0, which `||` would take for no choice. `now` must be an entry of `filters`, or
  // `indexOf` gives -1 and the result is undefined.
  return filters[chosen?.index ?? filters.indexOf(now)]!;
}

/**
 * ShelvesPage.ts imports this array, and this module imports the filters from there. So
 * `itemFilters` and `priceFilters` are read inside functions only; read while the module loads,
 * they might not be initialised yet.
 */
export const shelvesKeys: readonly ScreenAction<Screen>[] = [
  {
    key: 'Picking',
    icon: 'box',
    text: texts.picking,
    // Where shelves get a state in place of a count, there is no picking to go to.
    isOffered: ({ hasStates }) => !hasStates,
    tap: (screen) => screen.show('picking'),
  },
  {
    key: 'ShareOfShelf',
    icon: 'chart',
    text: texts.sharing,
    // Opened without a LocationID, unlike the key of the same kind at a single shelf.
    tap: ({ core }) => core.addPanel('merch-locationshelfsharing'),
  },
  {
    key: 'ItemFilter',
    icon: 'filter',
    text: texts.items,
    // The first entry shows everything, so any other one lights the key.
    isOn: ({ pages }) => pages.shelves.itemFilter !== itemFilters[0],
    async tap(screen, anchor) {
      const { shelves } = screen.pages;
      const asked = { anchor, filters: itemFilters, now: shelves.itemFilter, title: texts.items };
      shelves.itemFilter = await choose(screen, asked);
    },
  },
  {
    key: 'PriceFilter',
    icon: 'price',
    text: texts.prices,
    isOn: ({ pages }) => pages.shelves.priceFilter !== priceFilters[0],
    async tap(screen, anchor) {
      const { shelves } = screen.pages;
      const asked = { anchor, filters: priceFilters, now: shelves.priceFilter, title: texts.prices };
      shelves.priceFilter = await choose(screen, asked);
    },
  },
  {
    key: 'Category',
    icon: 'list',
    text: texts.categories,
    isOn: ({ pages }) => pages.shelves.categories?.catFilterIsChanged === 1,
    // Offers the categories of the tracked items and passes in the earlier choice, so that it can
    // be carried on. Closing without an answer gives nothing, and the earlier choice then stays.
    async tap({ core, pages: { shelves }, tracking }) {
      const rows = tracking.items.map(({ item }) => item);
      const asked = { itemStore: { rows }, CheckedItems: shelves.categories };
      shelves.categories = (await core.addPanelModal('core-itemcategory', asked)) ?? shelves.categories;
    },
  },
  {
    key: 'NormalQty',
    icon: 'calendar',
    text: texts.byDates,
    isOn: ({ tracking }) => tracking.isDated,
    isOffered: ({ LocationTrackingScreenMode: mode }) => mode === WITH_DATES,
    // The question depends on the direction of the change, and nothing is switched unless it is
    // confirmed.
    async tap({ core, tracking }) {
      const question = tracking.isDated ? 'ChangeToNormalMode' : 'ChangeToDateMode';
      if (await core.showConfirmMessage(question)) tracking.setDated(!tracking.isDated);
    },
  },
  {
    key: 'Skipped',
    icon: 'goodsBack',
    text: texts.skipped,
    // The key appears once a shelf is left out, whether for now (3) or in each visit (2); both
    // differ from 1.
    isOffered: ({ tracking }) => tracking.locations.some(({ LocationSkipMode }) => LocationSkipMode !== 1),
    async tap(screen, anchor) {
      const { tolka, tracking } = screen;
      const skipped = tracking.locations.filter(({ LocationSkipMode }) => LocationSkipMode !== 1);
      // The rows are copies with a name added for the menu. Changes must go to the locations in
      // `skipped`, which is why the loop below runs over those and compares IDs.
      const rows = skipped.map((location) => ({ ...location, name: screen.lan(location, 'LocationDesc') }));
      const taken = await tolka.showSearchableMenuList({
        anchor,
        rows,
        valueField: 'LocationID',
        displayField: 'name',
        isMultiSelection: true,
        title: screen.text(texts.takeBack),
      });
      // Mode 1 puts the shelf back among those that take part. If the menu is closed, `taken` may
      // be undefined and no shelf changes.
      for (const location of skipped)
        if (taken?.includes(location.LocationID)) tracking.changeLocation(location, { LocationSkipMode: 1 });
    },
  },
];
