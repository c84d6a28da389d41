/** What the visited customer owes, by how urgent it is. */
import { html } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { type CreditAging, readCreditAging, showCreditAging } from '../../../core/product/creditAging.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { agingBars } from '../../../ui/figures/creditAging.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

const words = texts({
  byAge: ['Debts by age', 'أعمار الديون', 'Balance âgée'],
  invoices: ['The invoices', 'الفواتير', 'Les factures'],
});

/** Nothing where no interval has an invoice of his. */
async function readAging(
  { app, visited }: HomeController,
  tx: Transaction,
): Promise<CreditAging | undefined> {
  // Without a visited customer nothing is read, and the result is undefined.
  const aging = visited && (await readCreditAging(app, tx, visited.CustomerID));
  // The intervals can be there although all of them are empty. One with a single invoice is enough
  // to show the block; otherwise both `line` and the open view stay away.
  return aging?.intervals.some(({ count }) => count > 0) ? aging : undefined;
}

/**
 * Stands at the level of a visited customer, the only one at which `visited` can give `readAging`
 * an id to read by.
 */
export default homeBlock<CreditAging>({
  name: 'customer-aging',
  apps: [...SALES, 'KySupervisor'],
  levels: [JourneyLevel.Customer],
  kpi: SmartKpiNumber.CreditAging,
  async line(home, tx) {
    const aging = await readAging(home, tx);
    if (!aging) return undefined;
    // The total is shown with the decimals that came along with the aging and not with the general
    // ones for money, so that it fits the figures it sums up.
    const { decimals, totalCreditAging } = aging;
    const value = home.utils.number(totalCreditAging, decimals, home.core.getSetting('CurrencySymbol'));
    return { lead: 'calendar', name: home.text(words.byAge), value };
  },
  read: readAging,
  // The key of the button must be the name under `keys`, whose handler receives the same aging
  // that the view shows and so need not read it again.
  view: (home, aging) => html`<section class="pack">
    ${agingBars(home, aging)}
    <button class="btn" key="showcreditAgingDetails">${home.text(words.invoices)}</button>
  </section>`,
  keys: { showcreditAgingDetails: ({ app }, aging) => showCreditAging(app, aging) },
});
