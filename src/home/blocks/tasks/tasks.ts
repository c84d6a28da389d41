/** What the company has asked her to do herself. A tap leads to it. */
import { html, nothing } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { type OpenTasks, readOpenTasks } from '../../../core/product/exceptions.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { icon } from '../../../kit/icon.ts';
import { homeBlock } from '../HomeBlock.ts';

/**
 * `due` is filled with the number of urgent tasks and is not used when there are none.
 */
const words = texts({
  title: ['My tasks', 'مهامي', 'Mes tâches'],
  due: ['{0} due', '{0} مستحقة', '{0} à faire maintenant'],
});

/**
 * A single row that is a button as a whole, and `kpi` ties it to the indicator of the tasks.
 */
export default homeBlock<OpenTasks>({
  name: 'tasks',
  apps: ['KySupervisor'],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  kpi: SmartKpiNumber.Tasks,
  // Counts the tasks in the transaction it is given and hands both numbers to `view` unchanged.
  read: (home, tx) => readOpenTasks(home.app, tx),
  // The number of all tasks is shown even when it is 0, the note just from one due task on. With 5
  // in all and 2 due, the row reads 5 and '2 due'.
  view: (home, { all, due }) => html`<button class="row" key="TaskScreen">
    ${icon('list', 'lead')}<span class="name">${home.text(words.title)}</span>
    <b class="end">${home.utils.number(all, 0)}</b>
    ${due > 0 ? html`<span class="meta"><span class="state warn">${icon('due')}${home.text(words.due, due)}</span></span>` : nothing}
  </button>`,
  keys: { TaskScreen: ({ core }) => core.addPanel('taskmanagement-task') },
});
