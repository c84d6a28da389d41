/** For salesmen who look after technicians: the giveaways in their van, and the way to those who wait for some. */
import { html } from 'lit';
import { planned } from '../../../base/planned.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { sql } from '../../../data/sql.ts';
import { icon } from '../../../kit/icon.ts';
import { num } from '../../../kit/number.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

const words = texts({
  giveaways: ['Giveaways', 'الهدايا', 'Cadeaux'],
  requests: ['Requests of technicians', 'طلبات الفنيين', 'Demandes des techniciens'],
});

interface Giveaways {
  TotalQty: number;
}

/** Without a row nobody has ever given him any. */
const GIVEAWAYS = sql<Giveaways>`
  SELECT SUM(ItemStockQty) AS TotalQty FROM bfrdOwnerFoilItemStockQty
  WHERE ItemID IN (SELECT ItemID FROM bfrdItem) HAVING COUNT(*) > 0`;

export default homeBlock<Giveaways>({
  name: 'giveaways',
  apps: SALES,
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  read: (_, tx) => tx.getRecord(GIVEAWAYS),
  view: (home, { TotalQty }) => html`<section>
    <button class="row" key="giveawaystock">
      ${icon('gift', 'lead')}<span class="name">${home.text(words.giveaways)}</span><span class="end">${num(TotalQty)}</span>
    </button>
    <button class="row" key="CustomerRequest">
      ${icon('award', 'lead')}<span class="name">${home.text(words.requests)}</span>
    </button>
  </section>`,
  keys: {
    giveawaystock: ({ core }) => core.addPanel(planned('foil-giveawaystock')),
    CustomerRequest: ({ core, menu }) =>
      core.addPanel(planned('foil-customerpendingrequest'), { menuLevel: menu.menuLevel }),
  },
});
