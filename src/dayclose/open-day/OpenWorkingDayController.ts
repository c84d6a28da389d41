/** A business day begins with the money that the salesman holds at that moment. Whether he may open one now the company decides. */
import { sumOf } from '../../base/arrays.ts';
import { TimeBetween, toToday, toTolkaString } from '../../base/dates.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import {
  DayStatus,
  getCloseWorkingDay,
  getOpenWorkingDay,
  hasEarlierDay,
  isDayOver,
  saveWorkingDay,
  writeWorkingDay,
} from '../../core/product/workingDay.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { HHUser } from '../../data/tables/users.ts';
import type { WorkingDay } from '../../data/tables/workingDay.ts';
import type { KeyTap } from '../../kit/label.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';

/** The value of `AllowOpenCloseWorkingDay` with which there is one working day a day. With others a new one ends those before it for good. */
const ONE_A_DAY = 1;

/** For each other value, what has to be right before a day is opened. */
const mayOpen: Record<number, (dialog: OpenWorkingDayController) => Promise<boolean>> = {
  // A day closed two hours ago stops him here, one from the day before does not.
  [ONE_A_DAY]: async ({ app }) => !(await isDayOver(app)),
  // Only undefined counts as a no. The approval stays in `approvals` until openWorkingDay saves it
  // along with the day.
  2: async ({ approvals }) => (await approvals.ask('OPENORCLOSED', { reasons: 'ifWanted' })) !== undefined,
  3: isWorkingTime,
  // Any answer but true counts as a no.
  4: async ({ core, utils }) =>
    (await core.showConfirmMessage('workingdateTime', [utils.toLocalizationString(core.getDate())])) === true,
};

/** Of a day. */
const LAST_SECOND = 86_399;

/**
 * Tells him the permitted hours itself, so initPanel can refuse without a message of its own.
 */
async function isWorkingTime({ core, tolka, utils }: OpenWorkingDayController): Promise<boolean> {
  // Both settings are seconds since midnight, and Date turns them into a time: 79,200 becomes
  // 22:00:00. An end of 86,400 would roll over to 00:00 of the next day, so it is cut to 23:59:59.
  const [start, end] = [
    tolka.getSetting('StartWorkingTime', 0),
    // It may end at 24:00.
    Math.min(tolka.getSetting('EndWorkingTime', LAST_SECOND), LAST_SECOND),
  ].map((second) => new Date(2000, 0, 1, 0, 0, second));
  // The bounds lie on 1 January 2000, so only the time of day may count in this comparison. The
  // end itself still passes.
  if (TimeBetween(core.getDate(), start, end)) return true;
  await core.showMessage('closedOpenDay', [
    utils.toLocalizationString(start, true),
    utils.toLocalizationString(end, true),
  ]);
  return false;
}

/**
 * The dates are text with the year first, so sorting them as text sorts them by time.
 */
const LAST_DAY = sql<WorkingDay>`SELECT * FROM bfrdOwnerWorkingDay ORDER BY WorkingDayOpenDate DESC LIMIT 1`;

/**
 * Works in two steps. initPanel checks whether a day may be opened and reads what the view shows;
 * openWorkingDay asks, checks again and writes all in one transaction. The second check is needed
 * because money or days may have changed while the dialog stood open.
 */
export class OpenWorkingDayController extends ScreenController {
  readonly approvals = new Approvals(this.app);
  /** When the dialog was opened: days that end with this one end then. */
  readonly closingDate = toTolkaString(this.core.getDate());
  HHUserData: HHUser | undefined;
  /**
   * The amount he sees and confirms. Saving compares it with a new reading.
   */
  StartWorkingDayBalance = 0;
  /**
   * Set only when initPanel succeeds, and openWorkingDay relies on it.
   */
  #vou!: NumberedVoucher;

  /**
   * Without the setting there is one day a day, the strictest about a second one.
   */
  get #mode(): number {
    return this.tolka.getSetting('AllowOpenCloseWorkingDay', ONE_A_DAY);
  }

  async initPanel(): Promise<unknown> {
    const { app, core, data, tolka } = this;
    // A mode without an entry in `mayOpen` yields undefined, not false, and so passes. Earlier
    // days are looked for only after the mode's own condition is met.
    if ((await mayOpen[this.#mode]?.(this)) === false || (await hasEarlierDay(app))) return this.refuse();
    // Read in one transaction, so that day, number, user and balance belong to the same state.
    const { balance, numbered, open, user } = await data.transaction(async (tx) => ({
      open: await getOpenWorkingDay(tx, core.getDate()),
      numbered: await tolka.getOwnerVou(tx, 'WORKINGDAY'),
      user: await tolka.getHHUser(tx),
      balance: await this.#readBalance(tx),
    }));
    if (open) return this.refuse('workingDayAlreadyOpened');
    if (!numbered.ok) return this.refuse(numbered.message);
    this.#vou = numbered.vou;
    this.HHUserData = user;
    this.StartWorkingDayBalance = balance;
    return true;
  }

  /**
   * Serves the display as well as the check when saving. Both amounts are made in the same way, so
   * they can be compared exactly.
   */
  async #readBalance(tx: Transaction): Promise<number> {
    const payments = await this.tolka.getSettlementVouchersData(tx);
    return this.utils.toMoney(sumOf(payments, (payment) => payment.TotalCurrencyValue));
  }
  /**
   * Keeps the shown amount up to date. With an old one, openWorkingDay would refuse to save.
   */
  async onPanelChange(): Promise<void> {
    this.StartWorkingDayBalance = await this.data.transaction((tx) => this.#readBalance(tx));
  }

  async onOpenWorkingDayButtomLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'Cancel') this.close();
    else if (key === 'Start') await this.openWorkingDay();
  }

  async openWorkingDay(): Promise<void> {
    const { app, core, StartWorkingDayBalance: balance, utils } = this;
    // Taken before the question, so the day begins when he tapped Start, however long he thinks
    // about the answer.
    const openedAt = core.getDate();
    if ((await core.showConfirmMessage('confirmWD', [utils.moneyText(balance)])) !== true) return;
    const saved = await core.busy('Loading', () =>
      saveWorkingDay(app, async (tx, save) => {
        // Asked again inside the transaction, as a day may have been opened since initPanel
        // looked.
        if (await getOpenWorkingDay(tx, openedAt)) save.refuse('workingDayAlreadyOpened');
        const held = await this.#readBalance(tx);
        // If he confirmed 500 and 650 are found now, nothing may be saved: the opening balance
        // must be the amount he agreed to. The message gets 650 first, then 500.
        if (held !== balance) save.refuse('totalHasChanged', utils.moneyText(held), utils.moneyText(balance));
        // Must come before the new day is written. Otherwise LAST_DAY would find the new day and
        // end that one.
        for (const day of await this.#endedDays(tx)) await writeWorkingDay(app, tx, save, day);
        const vou = await save.takeNumberAlong(this.#vou);
        const user = core.getIntSetting('HHUserID', 0);
        const date = toTolkaString(openedAt);
        // The day and its approvals are saved under the same type, number and date, which is what
        // ties them together.
        const name = { type: vou.VouTypeID, number: vou.VouNumber, date };
        await writeWorkingDay(app, tx, save, {
          WorkingDayID: crypto.randomUUID(),
          WorkingDayType: name.type,
          WorkingDayNumber: name.number,
          WorkingDaySerial: vou.VouSerial,
          WorkingDayStatusID: DayStatus.open,
          WorkingDayOpenBySystemHHUserID: user,
          WorkingDayCloseBySystemHHUserID: null,
          WorkingDayDate: toTolkaString(toToday(openedAt)),
          WorkingDayOpenDate: date,
          WorkingDayCloseDate: null,
          WorkingDayNote: null,
          WorkingDayOpenBalanceAmount: balance,
          WorkingDayCloseAmount: 0,
          WorkingDayCloseDifferenceAmount: null,
        });
        await this.approvals.save(tx, name);
        await save.demand(app.action.onOpenWorkingDay(tx, name.number, name.type, balance, openedAt));
        return vou;
      }),
    );
    // Nothing was saved, so the dialog stays open for another try.
    if (!saved) return;
    this.close();
    core.tell('workingDayIsOpen');
  }

  /** The last day, and the one that was closed today, are over for good. What was noted when they were closed stays. */
  async #endedDays(tx: Transaction): Promise<WorkingDay[]> {
    // Here earlier days keep the status they were closed with.
    if (this.#mode === ONE_A_DAY) return [];
    const days = [await tx.getRecord(LAST_DAY), await getCloseWorkingDay(tx, this.core.getDate())];
    // Both queries may find the same day, for instance one closed two hours ago. Keyed by its ID
    // it is written once, and a query without a result adds nothing.
    const ended = new Map(days.flatMap((day) => (day ? [[day.WorkingDayID, day]] : [])));
    // The spread comes first, so the note and the opening figures stay while status, closing time
    // and closing user are replaced.
    return [...ended.values()].map((day) => ({
      ...day,
      WorkingDayStatusID: DayStatus.closedBySystem,
      WorkingDayCloseDate: this.closingDate,
      WorkingDayCloseBySystemHHUserID: this.core.getIntSetting('HHUserID', 0),
    }));
  }
}
