/** How much the salesman's customers may still buy on credit, and what he should collect. */
import { html, nothing } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { icon } from '../../../kit/icon.ts';
import type { KeyTap } from '../../../kit/label.ts';
import { choiceChips } from '../../../kit/parts.ts';
import { creditAmount, creditUsed } from '../../../ui/figures/credit.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';
import { type CreditPlan, readCreditPlan } from './creditPlan.ts';

/**
 * `all`, `today` and `salesman` are the parts of a `CreditPlan`, and each has a label of its own
 * and one ending in `Chip`. Both are looked up by the part's name.
 */
const words = texts({
  all: ['Credit left', 'الائتمان المتبقي', 'Crédit restant'],
  today: ['Credit left on the route', 'الائتمان المتبقي على المسار', 'Crédit restant sur la tournée'],
  salesman: ['Left of your limit', 'المتبقي من حدّك', 'Reste de votre plafond'],
  onRoute: ['{0} overdue on the route', '{0} متأخرة على مسار اليوم', '{0} en retard sur la tournée'],
  whose: ['Customers', 'العملاء', 'Clients'],
  allChip: ['All', 'الكل', 'Tous'],
  todayChip: ["Today's route", 'مسار اليوم', 'Tournée du jour'],
  salesmanChip: ['My limit', 'حدّي', 'Mon plafond'],
  invoices: ['Open invoices', 'الفواتير المفتوحة', 'Factures ouvertes'],
});

/** The keys that choose a part of the plan. */
const PARTS = {
  TodayCollectionPlan_0: 'all',
  TodayCollectionPlan_1: 'today',
  SalesmanFilter: 'salesman',
} as const;

/**
 * Gives the key and not the part, since the chips compare by key. Before the first tap it is the
 * one for all customers.
 */
const chosenIn = ({ choices }: HomeController): keyof typeof PARTS =>
  (choices.get('credit') as keyof typeof PARTS | undefined) ?? 'TodayCollectionPlan_0';

/**
 * Stores the key with its ending, such as `TodayCollectionPlan_1`, although the handler is
 * registered as `TodayCollectionPlan`. The ending is what tells the two parts apart in `PARTS`.
 */
function choose(home: HomeController, _: CreditPlan, { key }: KeyTap): Promise<void> {
  home.choices.set('credit', key);
  return home.refreshHome();
}

export default homeBlock<CreditPlan>({
  name: 'credit',
  apps: SALES,
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  kpi: SmartKpiNumber.CollectionPlan,
  async line(home, tx) {
    const plan = await readCreditPlan(home.app, tx);
    // Where nobody owes anything there may be no plan, and then no line is shown.
    if (!plan) return undefined;
    const part = PARTS[chosenIn(home)];
    // The warning is about today's route whichever part is chosen, because that is where the
    // salesman can collect today. Its decimals are those of the plan, or the usual ones for money
    // where the company sets none.
    const { decimals = home.utils.moneyRound, overdue } = plan.today;
    return {
      lead: 'money',
      name: home.text(words[part]),
      value: creditAmount(home, plan[part], plan[part].left),
      more:
        overdue > 0
          ? html`<span class="state warn">${icon('warn')}${home.text(words.onRoute, home.utils.numberText(overdue, decimals))}</span>`
          : nothing,
    };
  },
  read: (home, tx) => readCreditPlan(home.app, tx),
  // One plan holds all three parts, so another chip merely picks a different one. The chips are
  // built from `PARTS` and follow its order.
  view(home, plan) {
    const chosen = chosenIn(home);
    return html`<section class="pack">
      ${creditUsed(home, plan[PARTS[chosen]])}
      <div class="chips" role="group" aria-label=${home.text(words.whose)}>
        ${choiceChips(
          chosen,
          Object.entries(PARTS).map(([key, part]) => ({ key, text: home.text(words[`${part}Chip`]) })),
        )}
      </div>
      <button class="btn" key="ShowOutstandingInvoices">${home.text(words.invoices)}</button>
    </section>`;
  },
  keys: {
    TodayCollectionPlan: choose,
    SalesmanFilter: choose,
    ShowOutstandingInvoices: ({ core }) => core.addPanel('sales-outstandinginvoice'),
  },
});
