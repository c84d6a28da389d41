/** What the customers of her salesmen owe against their limits: all of them, or those of today's routes. */
import { html, nothing } from 'lit';
import { readObject } from '../../../base/encodings.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { readTeam } from '../../../core/product/askTeam.ts';
import {
  askCollectionPlan,
  isOf,
  owedIn,
  type PlanCustomer,
  planCustomers,
  type Whose,
} from '../../../core/product/collectionPlan.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { icon } from '../../../kit/icon.ts';
import { askWhose } from '../../../ui/dynamic-filter/askWhose.ts';
import { age } from '../../../ui/figures/age.ts';
import { type Credit, creditOf, creditUsed } from '../../../ui/figures/credit.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock } from '../HomeBlock.ts';
import { isOfEarlierDay, whyNothing } from '../teamBlock.ts';

const words = texts({
  title: ['Customers owe', 'ديون العملاء', 'Dû par les clients'],
  today: ["Today's customers owe", 'ديون عملاء اليوم', 'Dû par les clients du jour'],
  overdue: ['{0} overdue', '{0} متأخرة', '{0} en retard'],
  todayChip: ["Today's routes", 'مسارات اليوم', 'Tournées du jour'],
  filter: ['Filter', 'تصفية', 'Filtrer'],
  filtered: ['Filtered', 'بعد التصفية', 'Filtré'],
  invoices: ['Open invoices', 'الفواتير المفتوحة', 'Factures ouvertes'],
});

/**
 * Only the presence of this choice counts: while it is set, customers outside today's routes are
 * left out of the sums.
 */
const TODAY = 'collection';
/** Whose plan she sees, until it is told anew. */
const WHOSE = 'collection-whose';

type Told = Awaited<ReturnType<typeof planCustomers>>;

/**
 * The choice is kept as JSON text, as `filterCollectionPlan` writes it. Before she has chosen, it
 * names neither owners nor customers, and nothing is narrowed.
 */
const whoseOf = ({ choices }: HomeController): Whose => readObject(choices.get(WHOSE));

/** She sees some of them alone. */
function isNarrow(home: HomeController): boolean {
  // Either list makes the view a narrow one. Today's routes do not count here, since they have a
  // chip and a title of their own.
  const { customers, owners } = whoseOf(home);
  return Boolean(owners ?? customers);
}

/**
 * Line and view both take their sums from here, so they agree on whom they count.
 */
function creditIn(home: HomeController, customers: readonly PlanCustomer[]): Credit {
  const isToday = home.choices.has(TODAY);
  // The two filters add up: with a salesman chosen and today's routes on, only his customers with
  // `InTodayRoute` 1 remain. Limits and debts are summed after that, so both sides of the
  // comparison cover the same people.
  const seen = customers
    .filter(isOf(whoseOf(home)))
    .filter(({ InTodayRoute }) => !isToday || InTodayRoute === 1);
  return creditOf(owedIn(seen, (value) => home.utils.toMoney(value)));
}

export default homeBlock<{ told: Told }, Told>({
  name: 'collection',
  apps: ['KySupervisor'],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  kpi: SmartKpiNumber.SupervisorCollectionPlan,
  told: ({ app }) => planCustomers(app),
  isOld: isOfEarlierDay,
  // Asks for a new plan without a word on the screen, since home may call this by itself.
  async refresh({ app, choices }) {
    const asked = await askCollectionPlan(app, { silent: true });
    // Her filter was chosen from the old plan and goes with it. When the request fails the old
    // plan stays, and so does the filter. The choice of today's routes outlives both.
    if (asked.ok) choices.delete(WHOSE);
    return asked;
  },
  line(home, _, told) {
    const name = home.text(home.choices.has(TODAY) ? words.today : words.title);
    // Without a plan the line still stands and gives the reason in place of a figure, so that she
    // can open the block and ask for one.
    if (!told) return { lead: 'due', name, value: nothing, more: whyNothing(home, told) };
    const { overdue, owed } = creditIn(home, told.customers);
    return {
      lead: 'due',
      name,
      value: home.utils.money(owed),
      more: html`${
        overdue > 0
          ? html`<span class="state warn">${icon('warn')}${home.text(words.overdue, home.utils.moneyText(overdue))}</span>`
          : nothing
      }${isNarrow(home) ? html`<span class="state">${icon('filter')}${home.text(words.filtered)}</span>` : nothing}`,
    };
  },
  // Nothing comes from the database here. The wrapping object matters: a bare undefined would mean
  // that there is no block, and the key to refresh would vanish with it.
  read: (_, __, told) => ({ told }),
  // Without a plan the credit and both filters are missing, but the age with its refresh key and
  // the way to the open invoices remain.
  view(home, { told }) {
    return html`<section class="pack">
      ${told ? creditUsed(home, creditIn(home, told.customers)) : nothing}
      <div class="chips">
        ${age(home, 'Refresh', told?.toldAt, home.blocks.asking.has('collection'))}
        ${
          told
            ? html`<button class="chip" key="TodayCollectionPlan" aria-pressed=${home.choices.has(TODAY)}>${home.text(words.todayChip)}</button>
              <button class="chip" key="filterCollectionPlan" aria-pressed=${isNarrow(home)}>${icon('filter')}${home.text(words.filter)}</button>`
            : nothing
        }
        <button class="chip" key="CollectionPlanDetails">${home.text(words.invoices)}</button>
      </div>
    </section>`;
  },
  keys: {
    // `delete` says whether the choice was there: the first tap finds none and sets it, the second
    // removes it and sets nothing.
    TodayCollectionPlan(home) {
      if (!home.choices.delete(TODAY)) home.choices.set(TODAY, 'today');
      return home.refreshHome();
    },
    async filterCollectionPlan(home, { told }) {
      // Without a plan there are no customers to choose from, but the salesmen are still listed.
      const listed = { salesmen: await readTeam(home.app), customers: told?.customers ?? [] };
      const whose = await askWhose(home.app, listed, whoseOf(home));
      // No answer leaves the earlier choice as it was, and home need not be read again.
      if (!whose) return;
      home.choices.set(WHOSE, JSON.stringify(whose));
      await home.refreshHome();
    },
    CollectionPlanDetails: ({ core }) => core.addPanel('sales-outstandinginvoice'),
  },
});
