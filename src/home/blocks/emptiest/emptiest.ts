/** Where a merchandiser is needed most: the shops of today's route, not visited yet, whose shelves were emptiest after the last visit. */
import { html, nothing } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { type Filling, fillingOf } from '../../../core/product/shelfFilling.ts';
import { sql } from '../../../data/sql.ts';
import type { Customer } from '../../../data/tables/customers.ts';
import { icon } from '../../../kit/icon.ts';
import { num } from '../../../kit/number.ts';
import { scale } from '../../../kit/parts.ts';
import { homeBlock } from '../HomeBlock.ts';

const words = texts({
  title: ['Emptiest shelves ahead', 'الرفوف الأكثر فراغًا اليوم', 'Les rayons les plus vides'],
  since: ['last visit', 'آخر زيارة', 'dernière visite'],
  route: ['Route list', 'خط السير', 'Tournée'],
});

/**
 * The two numbers carry the aliases of the query, not columns of the customer. The four names are
 * fetched together because the view picks one by the prefix CustomerDesc.
 */
type Shop = Pick<Customer, `CustomerDescLan${1 | 2 | 3 | 4}`> & Pick<Filling, 'filled' | 'places'>;

/**
 * Both joins are inner, so a shop that lacks either counter is left out. The casts to REAL make
 * the comparison and the division work on fractions: 10 of 40 gives 0.25 and comes before 30 of 40
 * with 0.75. A shop with 0 of 0 fails filled < places, as does one whose shelves are full. Equal
 * shares follow the customer's sequence.
 */
const EMPTIEST = sql<Shop>`
  SELECT CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4,
    CAST(f.DashboardValue AS REAL) AS filled, CAST(a.DashboardValue AS REAL) AS places
  FROM bfrdCustomer c
    JOIN bfrdDashboard f ON f.CustomerID = c.CustomerID AND f.DashboardKey = 'FilledQtyLastVisitCount'
    JOIN bfrdDashboard a ON a.CustomerID = c.CustomerID AND a.DashboardKey = 'FilledQtyLastVisitAllCount'
  WHERE c.InTodayRoute = 1 AND c.IsVisited = 0 AND filled < places
  ORDER BY filled / places, c.CustomerSequence LIMIT 3`;

export default homeBlock<{ shops: readonly Shop[] }>({
  name: 'emptiest',
  apps: ['KyMerchandising'],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  async read(_, tx) {
    // Without a shop to show the result is undefined rather than an empty list, so the view can
    // count on at least one row.
    const shops = await tx.getData(EMPTIEST);
    return shops.length > 0 ? { shops } : undefined;
  },
  // The assertion after fillingOf leans on the query, which passes only rows with filled below
  // places. The key of the button has to match the handler in keys below.
  view: (home, { shops }) => html`<section class="pack">
    <h2 class="head">${home.text(words.title)}<small class="quiet">${home.text(words.since)}</small></h2>
    ${shops.map((shop) => {
      const name = home.lan(shop, 'CustomerDesc');
      const percent = fillingOf(shop.filled, shop.places)!.percent;
      return html`<div><div class="sum"><span>${name}</span>${num(percent, '%')}</div>${scale(name, percent)}</div>`;
    })}
    ${
      // On the road the large key leads there.
      home.level === JourneyLevel.Company
        ? html`<button class="btn" key="ShowJourneyPlan">${icon('list')}${home.text(words.route)}</button>`
        : nothing
    }
  </section>`,
  keys: { ShowJourneyPlan: ({ core }) => core.addPanel('tolka-customerlist') },
});
