/** Who waits for an answer: salesmen at a customer's counter, and those whose loads are to be approved. */
import { html, nothing } from 'lit';
import { toTolkaDate } from '../../../base/dates.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { askPendingRequests, pendingRequests } from '../../../core/product/pendingRequests.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { icon } from '../../../kit/icon.ts';
import { age } from '../../../ui/figures/age.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock, SALES } from '../HomeBlock.ts';
import { whyNothing } from '../teamBlock.ts';

const words = texts({
  waiting: ['Waiting for you', 'بانتظار ردّك', 'En attente de votre réponse'],
  approvals: [
    '{0|1 approval|# approvals}',
    '{0|موافقة واحدة|موافقتان|# موافقات|# موافقة}',
    '{0|1 autorisation|# autorisations}',
  ],
  loads: ['{0|1 load|# loads}', '{0|حمولة واحدة|حمولتان|# حمولات|# حمولة}', '{0|1 chargement|# chargements}'],
});

/**
 * Also the test of who may answer: where the menu does not offer this screen, `line` and `read`
 * both give undefined.
 */
const SCREEN = 'supervisor-accesscardrequest';
/** Somebody who stands at a counter does not wait for long. */
const MINUTES = 5;

/** Some salesmen answer their colleagues. */
const mayAnswer = ({ menu }: HomeController): boolean => menu.offers(SCREEN);

type Told = Awaited<ReturnType<typeof pendingRequests>>;

/**
 * `told` gives the answer already at hand, `isOld` judges its age, and `refresh` asks for a new
 * one. The answer may be missing, so `line` and `view` have to do without it.
 */
export default homeBlock<{ told: Told }, Told>({
  name: 'requests',
  apps: ['KySupervisor', ...SALES],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling, JourneyLevel.Customer],
  kpi: SmartKpiNumber.PendingRequests,
  told: ({ app }) => pendingRequests(app),
  // Old from 5 × 60,000 = 300,000 ms on: an answer of 10:00 is old at 10:05. Without an answer the
  // time counts as 0, which is 1970, so it is old at once.
  isOld: (home, told) =>
    home.now().getTime() - (toTolkaDate(told?.toldAt)?.getTime() ?? 0) >= MINUTES * 60_000,
  refresh: ({ app }) => askPendingRequests(app, { silent: true }),
  line(home, _, told) {
    if (!mayAnswer(home)) return undefined;
    // A missing answer or counter counts as 0, so that the sum is a number.
    const { acCounter = 0, alCounter = 0 } = told ?? {};
    const count = acCounter + alCounter;
    // A kind with nobody waiting is left out: 2 approvals and no loads give one mark, not two.
    const waiting = html`
      ${acCounter > 0 ? html`<span class="state warn">${icon('key')}${home.text(words.approvals, acCounter)}</span>` : nothing}
      ${alCounter > 0 ? html`<span class="state warn">${icon('truck')}${home.text(words.loads, alCounter)}</span>` : nothing}`;
    // Not knowing must not look like 0. With an answer the count is shown, even 0, and the marks
    // go into `closed`; without one the value stays empty and `more` says why.
    return {
      lead: 'key',
      name: home.text(words.waiting),
      value: told ? home.utils.number(count, 0) : nothing,
      ...(told ? { closed: count > 0 ? waiting : nothing } : { more: whyNothing(home, told) }),
    };
  },
  // Present even without an answer, so that `view` can still offer its buttons.
  read: (home, _, told) => (mayAnswer(home) ? { told } : undefined),
  // Unlike the marks in `line`, the buttons stay at a count of 0, as they are the way to the
  // screens. `requests` has to be the name of this block, by which it is known whether it is
  // asking.
  view: (home, { told }) => html`<section class="pack"><div class="chips">
    ${age(home, 'Refresh', told?.toldAt, home.blocks.asking.has('requests'))}
    <button class="chip" key="ShowACRequest">${home.text(words.approvals, told?.acCounter ?? 0)}</button>
    ${
      home.core.hhType === 'KySupervisor'
        ? html`<button class="chip" key="ShowALRequest">${home.text(words.loads, told?.alCounter ?? 0)}</button>`
        : nothing
    }
  </div></section>`,
  keys: {
    ShowACRequest: ({ core }) => core.addPanel(SCREEN),
    // Its button is drawn only where `hhType` is `KySupervisor`.
    ShowALRequest: ({ core }) => core.addPanel('store-autoload'),
  },
});
