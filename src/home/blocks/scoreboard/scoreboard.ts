/** The ways to how she and her salesmen are scored. */
import { html } from 'lit';
import { planned } from '../../../base/planned.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { homeBlock } from '../HomeBlock.ts';

const words = texts({
  own: ['My scoreboard', 'لوحة نتائجي', 'Mon tableau de scores'],
  fieldChecks: ['Field checks', 'الفحوصات الميدانية', 'Contrôles sur le terrain'],
});

export default homeBlock({
  name: 'scoreboard',
  apps: ['KySupervisor'],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  kpi: SmartKpiNumber.Scoreboard,
  read: () => ({}),
  view: (home) => html`<div class="chips">
    <button class="chip" key="MyScoreboard">${home.text(words.own)}</button>
    <button class="chip" key="FieldCheckScoreBoard">${home.text(words.fieldChecks)}</button>
  </div>`,
  keys: {
    MyScoreboard: ({ core }) => core.addPanel(planned('scoreboardmanagement-scoreboard')),
    FieldCheckScoreBoard: ({ core }) => core.addPanel(planned('scoreboardmanagement-fieldcheckscoreboard')),
  },
});
