/** Two periodic ticks by which open screens and dialogs refresh themselves: every minute and every second. */
import type { App } from '../../app.ts';
import type { ScreenController } from './ScreenController.ts';

type Member = 'refreshInterval' | 'refreshIntervalPerSecound';

export class Ticks {
  /** While false the ticks call nothing; a full synchronisation switches them off. */
  refreshInteval = false;

  #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  startInterval(): void {
    this.refreshInteval = true;
    this.#repeat(60_000, 'refreshInterval');
    this.#repeat(1_000, 'refreshIntervalPerSecound');
  }

  #repeat(period: number, member: Member): void {
    const { core } = this.#app;
    const atWork = new WeakSet<ScreenController>();
    const failed = new WeakSet<ScreenController>();

    const call = async (screen: ScreenController): Promise<void> => {
      // Work that takes longer than the period does not pile up.
      if (atWork.has(screen)) return;
      atWork.add(screen);
      try {
        await screen[member]?.();
      } catch (error) {
        // Once is enough: it would be told at every tick.
        if (!failed.has(screen)) core.messages.reportDefect(error);
        failed.add(screen);
      } finally {
        atWork.delete(screen);
      }
    };
    const tick = (): void => {
      if (this.refreshInteval) {
        for (const screen of [...core.panels, ...core.modalPanels]) {
          if (screen[member]) core.run(() => call(screen));
        }
      }
      setTimeout(tick, period);
    };
    tick();
  }
}
