/** What the company has noticed and nobody has settled yet, by its importance. */
import { html, nothing } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { type OpenExceptions, readOpenExceptions } from '../../../core/product/exceptions.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { icon } from '../../../kit/icon.ts';
import { cells } from '../../../kit/parts.ts';
import { age } from '../../../ui/figures/age.ts';
import { EXCEPTIONS_TAKEN } from '../../../ui/synchronization/exceptionRefresh.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';

/**
 * The {0} is filled with the number that is handed to home.text after the words, so 3 overdue
 * exceptions read "3 overdue".
 */
const words = texts({
  title: ['Exceptions', 'الاستثناءات', 'Exceptions'],
  overdue: ['{0} overdue', '{0} متأخرة', '{0} en retard'],
  high: ['High', 'مرتفعة', 'Haute'],
  medium: ['Medium', 'متوسطة', 'Moyenne'],
  low: ['Low', 'منخفضة', 'Basse'],
  ofHigh: ['{0} of high importance', '{0} عالية الأهمية', '{0} très importantes'],
  details: ['Details', 'التفاصيل', 'Détails'],
});

/** Those of the visited customer, or all. To a supervisor it is good news that there are none. */
async function readShown({ app, core, visited }: HomeController, tx: Transaction) {
  // Outside a visit the customer's number is undefined, and the exceptions of all customers are
  // read.
  const exceptions = await readOpenExceptions(app, tx, visited?.CustomerID);
  // With nothing open the block has nothing to show, except for a supervisor outside a visit, who
  // gets the counts with their zeros. At a customer without exceptions a supervisor gets undefined
  // like everybody else.
  return exceptions.all > 0 || (core.hhType === 'KySupervisor' && !visited) ? exceptions : undefined;
}

export default homeBlock<OpenExceptions>({
  name: 'exceptions',
  apps: ['KySupervisor', 'KyMerchandising', ...SALES],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling, JourneyLevel.Customer],
  kpi: SmartKpiNumber.Exceptions,
  // Reads through readShown just as read does, so the line and the opened block agree on when
  // there is something to show. With 13 open, 3 of them overdue and 3 high, the line says 13, then
  // "3 overdue", then "3 of high importance". The last part belongs to the closed state, since the
  // opened block lists the importances itself. Zero overdue or zero high leaves its part out.
  async line(home, tx) {
    const exceptions = await readShown(home, tx);
    if (!exceptions) return undefined;
    const { all, high, overdue } = exceptions;
    return {
      lead: 'warn',
      name: home.text(words.title),
      value: home.utils.number(all, 0),
      more:
        overdue > 0
          ? html`<span class="state warn">${icon('due')}${home.text(words.overdue, overdue)}</span>`
          : nothing,
      closed: high > 0 ? html`<span>${home.text(words.ofHigh, high)}</span>` : nothing,
    };
  },
  read: readShown,
  // The age chip is given the key RefreshExceptions, which leads to the handler below, and the
  // stored time of the last refresh, or an empty text while none is stored.
  view: (home, { high, low, medium }) => html`<section class="pack">
    ${cells([
      [home.text(words.high), html`<b>${high}</b>`],
      [home.text(words.medium), html`<b>${medium}</b>`],
      [home.text(words.low), html`<b>${low}</b>`],
    ])}
    <div class="chips">
      ${age(home, 'RefreshExceptions', home.core.getSetting(EXCEPTIONS_TAKEN, ''), false)}
      <button class="chip" key="ExceptionsDetails">${home.text(words.details)}</button>
    </div>
  </section>`,
  keys: {
    RefreshExceptions: (home) => home.refreshExceptions(),
    // The supervisor's panel takes the visited customer along, which is undefined when the block
    // is used outside a visit. The other apps open a panel of their own without a record.
    ExceptionsDetails: ({ core, visited }) =>
      core.hhType === 'KySupervisor'
        ? core.addPanel('exceptionmanagement-exception', { customerRecord: visited })
        : core.addPanel('exceptionmanagement-merchandisingexception'),
  },
});
