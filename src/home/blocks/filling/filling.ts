/** What was put on the shelves of the visited customer most. */
import { html, nothing } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import type { Item } from '../../../data/tables/items.ts';
import { chart } from '../../../kit/chart.ts';
import { icon } from '../../../kit/icon.ts';
import { homeBlock } from '../HomeBlock.ts';
import { openFillingPage } from './fillingPage.ts';
import { readMostFilled, unitOfFilled } from './topFilling.ts';

const words = texts({
  most: ['Filled most here', 'الأكثر تعبئة هنا', 'Le plus rempli ici'],
  all: ['All items of the month', 'كل أصناف الشهر', 'Tous les articles du mois'],
});

interface Filling {
  /**
   * FilledQty is already converted here, because readMostFilled passes its rows through
   * countFilled. Convert it again and the bars would be wrong.
   */
  items: readonly (Item & { FilledQty: number })[];
}

export default homeBlock<Filling>({
  name: 'filling',
  apps: ['KyMerchandising'],
  levels: [JourneyLevel.Customer],
  kpi: SmartKpiNumber.TopFilling,
  async read({ app, visited }, tx) {
    // The query picks at most five rows by the stored quantity, and countFilled then converts and
    // sorts them. Without a visited customer nothing is read, and an empty result makes the block
    // undefined, so units[0] in the view belongs to a real item.
    const items = visited ? await readMostFilled(app, tx, visited.CustomerID) : [];
    return items.length > 0 ? { items } : undefined;
  },
  view(home, { items }) {
    // Keeps the order of items, so that units[index] in the chart is the unit of the same item.
    const units = items.map((item) => unitOfFilled(home.app, item));
    // Compares the names of the units, not their numbers. If all items are counted in pieces, the
    // head names the unit once and a bar says just 40. If pieces and boxes are mixed, the head
    // names none and each bar carries its own, as in "4 Box".
    const haveOneUnit = new Set(units).size === 1;
    return html`<section class="pack">
      <h2 class="head">${home.text(words.most)}${haveOneUnit ? html`<small class="quiet">${units[0]}</small>` : nothing}</h2>
      ${chart({
        type: 'bar2d',
        height: 'auto',
        dataSource: {
          data: items.map((item, index) => {
            const text = home.utils.numberText(item.FilledQty, 0);
            return {
              label: home.lan(item, 'ItemName'),
              value: item.FilledQty,
              text: haveOneUnit ? text : `${text} ${units[index]}`,
            };
          }),
        },
      })}
      <button class="btn" key="FillingItemsMTD">${icon('list')}${home.text(words.all)}</button>
    </section>`;
  },
  keys: { FillingItemsMTD: openFillingPage },
});
