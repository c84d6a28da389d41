/** For salesmen who look after technicians: the giveaways in their van, and the way to those who wait for some. */
import { html } from 'lit';
import { sumOf } from '../../../base/arrays.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { rewardFunds } from '../../../core/product/notedPayouts.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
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

/** Who has none in his van has nothing to do with them. */
async function readGiveaways(tx: Transaction): Promise<Giveaways | undefined> {
  // The number of entries decides, not their sum: gifts that are listed with a quantity of 0 still
  // show the block, with a total of 0. Two entries of 30 and 4 give 34. With no entry at all the
  // result is undefined.
  const { gifts } = await rewardFunds(tx);
  return gifts.size > 0 ? { TotalQty: sumOf([...gifts.values()], (quantity) => quantity) } : undefined;
}

export default homeBlock<Giveaways>({
  name: 'giveaways',
  apps: SALES,
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  read: (_, tx) => readGiveaways(tx),
  // Both rows are buttons, and their keys must stay equal to the names in keys below. Only the
  // first shows a number; the requests are not counted here.
  view: (home, { TotalQty }) => html`<section>
    <button class="row" key="giveawaystock">
      ${icon('gift', 'lead')}<span class="name">${home.text(words.giveaways)}</span><span class="end">${num(TotalQty)}</span>
    </button>
    <button class="row" key="CustomerRequest">
      ${icon('award', 'lead')}<span class="name">${home.text(words.requests)}</span>
    </button>
  </section>`,
  keys: {
    giveawaystock: ({ core }) => core.addPanel('foil-giveawaystock'),
    // Hands on the level of the menu from which it was opened, which the panel of the stock does
    // not get.
    CustomerRequest: ({ core, menu }) =>
      core.addPanel('foil-customerpendingrequest', { menuLevel: menu.menuLevel }),
  },
});
