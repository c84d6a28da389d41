/**
 * Keeps work in its order when the device's date is wrong. What would be dated before work already done is held back
 * until the clock is right again; the user can correct it himself or take the time from the company's server.
 */
import type { App } from '../../app.ts';
import { toDateTolkaString } from '../../base/dates.ts';
import { messages } from '../../base/translations.ts';

messages({
  InvalidDeviceDate: [
    'The clock of this device was set back',
    'تم إرجاع ساعة هذا الجهاز إلى الوراء',
    "L'horloge de cet appareil a été retardée",
  ],
  'InvalidDeviceDate.more': [
    'Correct the date and time, or use those of the server.',
    'صحّح التاريخ والوقت، أو خذهما من الخادم.',
    "Corrigez la date et l'heure, ou prenez celles du serveur.",
  ],
});

export class DateGuard {
  #app: App;
  #asking = false;

  constructor(app: App) {
    this.#app = app;
  }

  /** Asked before every tap: true when it may go on. */
  async check(): Promise<boolean> {
    // The question itself must be answerable.
    if (this.#asking) return true;
    if (this.#app.core.clock.isSetBack()) return this.#ask();
    await this.#noticeNewDay();
    return true;
  }

  async #ask(): Promise<boolean> {
    const { core, sync } = this.#app;
    this.#asking = true;
    try {
      const options = { yes: false, getServerTime: true };
      if (!(await core.showConfirmMessage('InvalidDeviceDate', [], options))) return false;
      const outcome = await sync.connect();
      if (outcome.ok) return !core.clock.isSetBack();
      if (outcome.reason !== 'diverted') await core.showMessage(outcome.message, outcome.params);
      return false;
    } finally {
      this.#asking = false;
    }
  }

  /** The day's counters start again, and the company may demand that a day is closed before the next one begins. */
  async #noticeNewDay(): Promise<void> {
    const { core, customer, data, menu } = this.#app;
    const now = core.getDate();
    const today = toDateTolkaString(now);
    const lastDay = (): string => core.getSetting('LastAccessDate', '').slice(0, 8);
    if (lastDay() === today) return;
    await data.transaction(async (tx) => {
      // Two taps may find the new day at once.
      if (lastDay() && lastDay() < today) {
        await customer.rollOverDashboard(tx);
        tx.setSetting('DateIsChanged', 1);
        // What was finished yesterday is to be done again, except in a visit that has gone on past midnight.
        if (core.getIntSetting('VisitCustomerID', 0) === 0) tx.setSetting('MenuState', null);
      }
      tx.setSetting('LastAccessDate', now);
    });
    menu.reloadMenuStatus();
  }
}
