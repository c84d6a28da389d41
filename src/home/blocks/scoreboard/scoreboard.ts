/** The ways to how her salesmen and merchandisers are scored. */
import { html } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { homeBlock } from '../HomeBlock.ts';

/**
 * These are labels of the two buttons and say nothing of the scores, which are found behind them.
 */
const words = texts({
  salesmen: ['Scoreboard', 'لوحة التقييم', 'Tableau des scores'],
  fieldChecks: ['Field checks', 'الفحوصات الميدانية', 'Contrôles sur le terrain'],
});

/**
 * The block holds no figures and has no closed line; it just leads to two panels.
 */
export default homeBlock({
  name: 'scoreboard',
  apps: ['KySupervisor'],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  kpi: SmartKpiNumber.Scoreboard,
  // There is nothing to fetch, but an object is still needed, since undefined is how a block says
  // that it has nothing to show.
  read: () => ({}),
  view: (home) => html`<div class="chips">
    <button class="chip" key="MyScoreboard">${home.text(words.salesmen)}</button>
    <button class="chip" key="FieldCheckScoreBoard">${home.text(words.fieldChecks)}</button>
  </div>`,
  keys: {
    // The names of these handlers must match the `key` of the buttons above.
    MyScoreboard: ({ core }) => core.addPanel('scoreboardmanagement-scoreboard'),
    FieldCheckScoreBoard: ({ core }) => core.addPanel('scoreboardmanagement-fieldcheckscoreboard'),
  },
});
