/** Coming home on the road, where most figures of the day are seen. */
import type { App } from '../src/app.ts';
import { JourneyLevel } from '../src/core/menu/menuEntries.ts';

const turn = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));

/** Until the next step is there, and until all figures are; each waits for what the one before has begun. */
export async function comingHome({ core }: App) {
  core.setSetting('menuLevel', JourneyLevel.Travelling);
  await core.addPanel('tolka-home');
  const home = core.getViewController('tolka-home') as Screens['tolka-home'];
  const figures = async (): Promise<void> => {
    const before = home.blocks;
    const step = home.refreshHome();
    while (home.blocks === before) await turn();
    await step;
  };
  await figures();
  return { figures, step: () => home.refreshHome() };
}
