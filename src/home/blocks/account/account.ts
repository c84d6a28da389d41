/** What the visited customer owes, and how much more he may. */
import { html, nothing } from 'lit';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import type { Customer } from '../../../data/tables/customers.ts';
import texts from '../../texts.ts';
import { homeBlock } from '../HomeBlock.ts';

export default homeBlock<Customer>({
  name: 'account',
  apps: ['Tolka', 'TolkaPlus', 'KyMerchandising', 'KySupervisor'],
  levels: [JourneyLevel.Customer],
  read: ({ visited }) => visited,
  view(home, { CustomerBalance, CustomerCreditLimit, OutstandingOrdersValue }) {
    const fact = (name: string, value: number) =>
      html`<div><dt>${name}</dt><dd>${home.utils.money(value)}</dd></div>`;
    return html`<section class="pack">
      <div class="figure hero"><span>${home.text(texts.balance)}</span>${home.utils.money(CustomerBalance)}</div>
      <dl class="facts">
        ${fact(home.text(texts.creditLimit), CustomerCreditLimit)}
        ${OutstandingOrdersValue ? fact(home.text(texts.openOrders), OutstandingOrdersValue) : nothing}
      </dl>
    </section>`;
  },
});
