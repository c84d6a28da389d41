/** What must hold before a journey can end. Of work that is left the company hears when the day is closed. */
import type { App } from '../../app.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import type { Check } from '../../ui/asking/agree.ts';

type Facts = { app: App };

const isOnTheRoad: Check<Facts> = ({ app: { menu } }) => {
  if (menu.menuLevel === JourneyLevel.Customer) return { message: 'visitStillOpen' };
  return menu.menuLevel === JourneyLevel.Company ? { message: 'noJourneyToEnd' } : undefined;
};

/** The route list may stay open: it has nothing that could be lost. */
const noOpenWork: Check<Facts> = ({ app: { core } }) =>
  core.panels.slice(1).some(({ type }) => type !== 'customerlist')
    ? { message: 'closeOpenPanel' }
    : undefined;

export const endChecks: readonly Check<Facts>[] = [isOnTheRoad, noOpenWork];
