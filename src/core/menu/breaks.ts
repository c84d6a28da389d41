/** Breaks of the working day. What a break leaves behind is written by its own dialog. */
import { toDateTolkaString } from '../../base/dates.ts';
import type { CoreController } from '../CoreController.ts';
import type { MenuController } from './MenuController.ts';
import { JourneyLevel } from './menuEntries.ts';

/** One that he forgot to end keeps him from no other day's work. */
export function isOnBreak(core: CoreController): boolean {
  const is = (mark: string): boolean => core.getIntSetting(mark, 0) === 1;
  return (
    is('BreakStarted') &&
    !is('BreakEnded') &&
    core.getSetting('BreakHHUserID') === core.getSetting('HHUserID') &&
    core.getSetting('BreakExpectedEnd', '') >= toDateTolkaString(core.getDate())
  );
}

export const showBreak = (core: CoreController) =>
  core.addPanelModal('tolka-breaktime', { width: '100%', height: '100%' });

export async function takeBreak(menu: MenuController): Promise<void> {
  const { core, menuLevel } = menu;
  if (menuLevel === JourneyLevel.Customer) return core.showMessage('CantStartBreakFromCustomerlevel');
  menu.setMenuWidth(0);
  await showBreak(core);
}
