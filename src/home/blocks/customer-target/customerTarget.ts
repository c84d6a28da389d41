/** What the visited customer should buy this month, and how much of it he has. */
import { html, nothing } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { readMonthTarget } from '../../../core/product/salesTargets.ts';
import { cutDecimals } from '../../../core/utils/numbers.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { num } from '../../../kit/number.ts';
import { scale } from '../../../kit/parts.ts';
import { type TargetGauge, targetGauge, targetPace } from '../../../ui/figures/targetGauge.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

const words = texts({
  target: ['Monthly target', 'هدف الشهر', 'Objectif du mois'],
  of: ['of', 'من', 'sur'],
  goods: ['Goods that he should buy', 'ما ينبغي أن يشتريه', "Ce qu'il devrait acheter"],
});

interface Target {
  gauge: TargetGauge;
  /**
   * Tells an amount of money from a number of units, and so whether the currency is written behind
   * it.
   */
  isValue: boolean;
}

/** By its value, or in units where the company sets no other. */
async function readTarget({ app, visited }: HomeController, tx: Transaction): Promise<Target | undefined> {
  // No visited customer means no month, and everything after it then comes out undefined, so the
  // block is left out.
  const month = visited && (await readMonthTarget(app, tx, visited.CustomerID));
  // A target by value wins over one in units. `isValue` below repeats this choice, so a change of
  // the order here must be made there too, or units would be shown as money.
  const target = month?.Value ?? month?.Qty;
  const gauge = target && targetGauge(target);
  return gauge && { gauge, isValue: month?.Value !== undefined };
}

/**
 * Takes the target first and gives back a function for single amounts, since `targetPace` wants a
 * formatter and the view uses it for both reached and target. Without decimals set, 11.9 units are
 * shown as 11.
 */
const amountOf =
  ({ core, utils }: HomeController, { gauge: { decimals = 0 }, isValue }: Target) =>
  (value: number) =>
    // A unit that is not yet whole has not been bought.
    utils.number(
      cutDecimals(value, decimals),
      decimals,
      isValue ? core.getSetting('CurrencySymbol') : undefined,
    );

export default homeBlock<Target>({
  name: 'customer-target',
  apps: [...SALES, 'KySupervisor'],
  levels: [JourneyLevel.Customer],
  // The closed line shows the percentage; the pace beside it is left out where `targetPace` has
  // nothing to say.
  async line(home, tx) {
    const target = await readTarget(home, tx);
    return (
      target && {
        lead: 'award',
        name: home.text(words.target),
        value: num(target.gauge.percent, '%'),
        more: targetPace(home, target.gauge, amountOf(home, target)) ?? nothing,
      }
    );
  },
  read: readTarget,
  // The scale gets the whole gauge beside its percentage, while the sum beneath spells out the
  // same two amounts. Both go through `amount`, so they are cut alike and carry the same unit.
  view(home, target) {
    const { gauge } = target;
    const amount = amountOf(home, target);
    return html`<section class="pack">
    <div>
      ${scale(home.text(words.target), gauge.percent, gauge)}
      <div class="sum quiet"><span>${amount(gauge.reached)}</span><span>${home.text(words.of)} ${amount(gauge.target)}</span></div>
    </div>
    <button class="btn" key="ShowSalesTargetScreen">${home.text(words.goods)}</button>
  </section>`;
  },
  keys: { ShowSalesTargetScreen: ({ core }) => core.addPanel('tolka-customersalestarget') },
});
