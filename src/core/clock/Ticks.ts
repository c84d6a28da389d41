/** Two periodic ticks by which open screens and dialogs refresh themselves: every minute and every second. */
import type { App } from '../../app.ts';

export class Ticks {
  /** While false the ticks call nothing; a full synchronisation switches them off. */
  refreshInteval = false;

  #app: App;
  #timers: ReturnType<typeof setTimeout>[] = [];

  constructor(app: App) {
    this.#app = app;
  }

  startInterval(): void {
    this.refreshInteval = true;
    this.#repeat(0, 60_000, 'refreshInterval');
    this.#repeat(1, 1_000, 'refreshIntervalPerSecound');
  }

  stop(): void {
    for (const timer of this.#timers) clearTimeout(timer);
  }

  /** Each run arms the next one when it has done its work. */
  #repeat(timer: 0 | 1, period: number, member: 'refreshInterval' | 'refreshIntervalPerSecound'): void {
    const { core } = this.#app;
    if (this.refreshInteval) {
      for (const screen of [...core.panels, ...core.modalPanels]) {
        if (screen[member]) core.run(() => screen[member]?.());
      }
    }
    this.#timers[timer] = setTimeout(() => this.#repeat(timer, period, member), period);
  }
}
