/** What all customers owe, by how urgent it is. */
import { html, nothing } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import {
  type CreditAging,
  OVERDUE,
  readCreditAging,
  showCreditAging,
} from '../../../core/product/creditAging.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { icon } from '../../../kit/icon.ts';
import { agingBars } from '../../../ui/figures/creditAging.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

const words = texts({
  owed: ['Customers owe', 'ديون العملاء', 'Dû par les clients'],
  overdue: ['{0} overdue', '{0} متأخرة', '{0} en retard'],
  details: ['Customers and invoices', 'العملاء والفواتير', 'Clients et factures'],
});

/**
 * Line and view both draw on `readCreditAging`, so the closed figure and the bars come from the
 * same source. Where it has no answer, neither the line nor the block is shown.
 */
export default homeBlock<CreditAging>({
  name: 'aging',
  apps: SALES,
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  kpi: SmartKpiNumber.CreditAging,
  async line(home, tx) {
    const aging = await readCreditAging(home.app, tx);
    if (!aging) return undefined;
    // Undefined where no interval has the id `OVERDUE`. That and an amount of zero both leave the
    // warning out below.
    const overdue = aging.intervals.find(({ IntervalID }) => IntervalID === OVERDUE)?.IntervalValue;
    // The aging brings its own number of decimals, which the overdue amount uses as well, so that
    // both figures are rounded alike. Only the total carries the currency.
    const amount = (value: number) =>
      home.utils.number(value, aging.decimals, home.core.getSetting('CurrencySymbol'));
    return {
      lead: 'due',
      name: home.text(words.owed),
      value: amount(aging.totalCreditAging),
      more: overdue
        ? html`<span class="state warn">${icon('warn')}${home.text(words.overdue, home.utils.numberText(overdue, aging.decimals))}</span>`
        : nothing,
    };
  },
  // It reads again what the line has read, since a closed block asks for its line alone and hands
  // nothing on to the view.
  read: (home, tx) => readCreditAging(home.app, tx),
  view: (home, aging) => html`<section class="pack">
    ${agingBars(home, aging)}
    <button class="btn" key="showcreditAgingDetails">${home.text(words.details)}</button>
  </section>`,
  keys: { showcreditAgingDetails: ({ app }, aging) => showCreditAging(app, aging) },
});
