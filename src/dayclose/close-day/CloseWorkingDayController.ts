/**
 * The end of a business day: what waits at the counter is settled, the money is counted, and what the day came to is looked at once more. Then
 * the day is closed, and the company hears of it.
 */
import { toDateTolkaString, toDMYString } from '../../base/dates.ts';
import { readCounters } from '../../core/product/dayCounters.ts';
import type { HeldInvoice } from '../../core/product/heldInvoices.ts';
import { countersOfDay, getDayToClose, isDayOver, saveWorkingDay } from '../../core/product/workingDay.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import type { WorkingDay } from '../../data/tables/workingDay.ts';
import { MoreKeys, type ScreenAction } from '../../documents/MoreKeys.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { setAside } from '../cash-transfer/moneyLedger.ts';
import { differenceText } from '../money/countView.ts';
import { MoneyCount } from '../money/MoneyCount.ts';
import { openDrawer } from '../money/openDrawer.ts';
import { afterClosing, type DayFigures, figuresOfDay } from './dayFigures.ts';
import { HeldInvoices } from './HeldInvoices.ts';
import texts from './texts.ts';
import { writeClosedDay } from './writeClosedDay.ts';

/** The value of `BehaviorAfterTheEOD` with which the salesman thinks of tomorrow's van next. */
const REPLENISH = 2;

/**
 * The same three names are the keys of the page table in `closeWorkingDayView`, so a step added
 * here needs a page there. They are also the only names that `#show` accepts.
 */
const steps = { held: texts.held, money: texts.count, summary: texts.summary };

/**
 * Control runs from `initPanel` to the held page, if anything waits, then to the money and the
 * summary, and ends in `confirmClosingWorkingDay`. Each step reads its data before its page opens,
 * because the view draws straight from these fields.
 */
export class CloseWorkingDayController extends ScreenController {
  readonly held = new HeldInvoices(this);
  readonly count = new MoneyCount(this, 'closing');
  readonly more = new MoreKeys<CloseWorkingDayController>(this, () => moneyActions);
  /**
   * Set by `initPanel` before the first page opens. It stays undefined when the screen is refused,
   * so nothing that runs earlier may read it.
   */
  workingDayData!: WorkingDay;
  Note: string | null = null;
  /** What belongs to no count, since a colleague has not answered yet. */
  aside = 0;
  /** What the company and this device have counted. */
  dashboardData: DayFigures = {};
  /**
   * The count and the note are kept and restored together. A count without a difference and
   * without a note is not worth a question on leaving; a difference of any size, in either
   * direction, is.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ count: this.count.kept, Note: this.Note }),
    isMissed: () => this.Note !== null || this.count.totals.TotalPaymentVariencesValue !== 0,
    question: () => 'cancelInvoice',
  });

  async initPanel(): Promise<unknown> {
    const { app, core, data, held, tolka } = this;
    const day = await data.transaction((tx) => getDayToClose(tx, core.getDate()));
    // Without a day to close no page opens. `isDayOver` decides whether the refusal is the plain
    // one or the one that names `openWorkingDay`.
    if (!day) return (await isDayOver(app)) ? this.refuse() : this.refuse('openWorkingDay');
    this.workingDayData = day;
    const kept = this.unsaved.takeUp();
    // The restored count and note are put back before `onChange` is connected, so that the
    // restoring does not itself pass through `unsaved.keep`.
    if (kept) {
      this.count.restore(kept.count);
      this.Note = kept.Note;
    }
    this.count.onChange = this.unsaved.keep;
    // Whoever has counted before the app was killed had settled them first.
    if (tolka.inProcessInvoices.Invoices.length === 0 || (kept && held.areSettled)) return this.#showMoney();
    // This clears the earlier marks, so it must not run on the path above: there `areSettled`
    // rests on those very marks.
    held.begin();
    return this.#show('held');
  }

  /** Whoever closes an earlier day sees which one. */
  get isOfToday(): boolean {
    // Only the beginning is compared, so whatever follows the date in `WorkingDayDate` does not
    // matter.
    return this.workingDayData.WorkingDayDate.startsWith(toDateTolkaString(this.core.getDate()));
  }

  #show(name: keyof typeof steps): void {
    // A function and not a finished text: the getter below calls it at each reading, so the words
    // follow the language and the date follows `isOfToday`.
    const subtitle = () => {
      const step = this.text(steps[name]);
      return this.isOfToday ? step : `${toDMYString(this.workingDayData.WorkingDayDate)} · ${step}`;
    };
    this.openPage({
      name,
      titlebar: {
        title: texts.closeWorkingDay,
        hideBackCls: true,
        // In the language of the moment.
        get subtitle() {
          return subtitle();
        },
        ...(name === 'held' && { option2: 'titlebarSearch' }),
      },
    });
  }

  async #leave(): Promise<void> {
    // True from `onBackButtonTap` means that he stays. Only otherwise is the panel taken away.
    if (!(await this.onBackButtonTap())) this.core.removePanel(this);
  }

  /** From the summary it leads back to the money. */
  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();

  /** He comes back to it from the menu, and may have gone on selling in between. */
  refreshPanel(): void {
    this.held.show();
  }

  /** What he has counted stays. */
  async onPanelChange(): Promise<void> {
    // On the held page neither money nor figures are on view, so the list alone is renewed. The
    // money page needs the money, and the summary needs both, since it shows the totals of the
    // count as well.
    if (this.page?.name === 'held') return this.held.show();
    await this.#readMoney();
    if (this.page?.name === 'summary') await this.#readFigures();
  }

  // What waits at the counter -------------------------------------------------------------------------------------------

  geTitlebarSearchData(text: string): void {
    this.held.search(text);
  }
  onInProcessInvoicesLabelTap = (tap: KeyTap): Promise<void> => this.held.onChipTap(tap);
  onInProcessInvoicesListItemTap = (tap: RecordTap<HeldInvoice>): Promise<void> => this.held.onListTap(tap);

  async onInProcessInvoicesLabelBottomTap({ key }: KeyTap): Promise<void> {
    const { core, held } = this;
    if (key === 'Exit') await this.#leave();
    else if (key === 'Delete') await held.delete();
    else if (key === 'Keep') await held.keep();
    else if (key === 'Next') {
      // An empty list counts as settled too, so he gets on once the last invoice was sold or given
      // up.
      if (!held.areSettled) return core.showMessage('CheckAllInprocess');
      await this.#showMoney();
    }
  }

  // The money -----------------------------------------------------------------------------------------------------------

  async #showMoney(): Promise<void> {
    await this.#readMoney();
    // There is no way back to what was settled before.
    this.page = undefined;
    this.#show('money');
  }

  async #readMoney(): Promise<void> {
    const { app, data } = this;
    await this.count.read();
    this.aside = await data.transaction((tx) => setAside(app, tx));
  }

  async onPaymentListLabelTap(tap: KeyTap): Promise<void> {
    if (tap.key === 'Exit') await this.#leave();
    else if (tap.key === 'Next') await this.#showSummary();
    else await this.more.tap(tap);
  }

  async takeNote(): Promise<void> {
    const answer = await this.tolka.showMoreInfo({ labelTitle: 'noteMessage', PaymentNote: this.Note });
    if (!answer) return;
    // An emptied note becomes null and not an empty text, because `isMissed` compares with null. A
    // cancelled dialog has returned before this and leaves the old note.
    this.Note = answer.PaymentNote || null;
    this.unsaved.keep();
  }

  // What it came to -----------------------------------------------------------------------------------------------------

  async #showSummary(): Promise<void> {
    await this.#readFigures();
    this.count.keypad.close();
    this.#show('summary');
  }
  async #readFigures(): Promise<void> {
    const { app, data, workingDayData } = this;
    // Only the first element of each entry is the counter's key: `['TodaySales', texts.sold]`
    // gives `'TodaySales'`.
    const [ofDay, after] = [figuresOfDay, afterClosing].map((figures) => figures.map(([key]) => key));
    // Both groups are read in one transaction. Their keys do not overlap, so neither spread
    // overwrites the other.
    this.dashboardData = await data.transaction(async (tx) => ({
      ...(await countersOfDay(app, tx, ofDay!, workingDayData)),
      ...(await readCounters(tx, after!)),
    }));
  }

  async onSummaryConfirmLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'Back') await this.closePage();
    else if (key === 'Note') await this.takeNote();
    else if (key === 'Finish') await this.confirmClosingWorkingDay();
  }

  async confirmClosingWorkingDay(): Promise<void> {
    const { app, core, count, sync, tolka, utils } = this;
    // `TotalPaymentValue` is held on to before anything is saved; further down it shows whether
    // the expected money has changed in the meantime.
    const { TotalPaymentCountedValue, TotalPaymentValue } = count.totals;
    const counted = [utils.moneyText(TotalPaymentCountedValue), ...differenceText(count)].join(' · ');
    if ((await core.showConfirmMessage('confirmClosingWD', [counted])) !== true) return;
    const day = await core.busy('Loading', () =>
      saveWorkingDay(app, async (tx, save) => {
        // The closed day and the entry in `runtime.saved` use the same transaction `tx`. The
        // returned record is what `day` becomes, and its number and type are needed for printing.
        const closed = await writeClosedDay(app, tx, save, {
          day: this.workingDayData,
          lines: count.store.allRows,
          totals: count.totals,
          Note: this.Note,
        });
        const title = [this.text(texts.closeWorkingDay), closed.WorkingDayNumber, counted];
        core.screens.runtime.saved(tx, this, title);
        return closed;
      }),
    );
    if (!day) {
      // No day came back, so the money is read again. If 500 was expected before and 620 now, the
      // summary closes and he is back at the count; if it is still 500, he stays here and can try
      // again.
      await count.read();
      if (count.totals.TotalPaymentValue !== TotalPaymentValue) await this.closePage();
      return;
    }
    // Read before the sync, since a changed `lastSync` is the only sign used here that the sync
    // went through. If it is the same afterwards, he is merely told that the day is closed.
    const before = core.getSetting('lastSync');
    await sync.checkSyncEvent('EOD');
    core.removePanel(this);
    if (core.getSetting('lastSync') !== before)
      await core.showMessage(core.deviceType === 'Desktop' ? 'syncsuccessfully' : 'finishSync');
    else core.tell('workingDayIsClosed');
    // Without the setting the value is 1 and the question about printing follows. With 2 the
    // replenishment opens instead, and printing is not offered.
    if (tolka.getSetting('BehaviorAfterTheEOD', 1) === REPLENISH) {
      await core.addPanel('store-replenishment');
      return;
    }
    if ((await core.showConfirmMessage('printCloseWorkingDayMsg')) !== true) return;
    const { WorkingDayNumber: VoucherNumber, WorkingDayType: VoucherType } = day;
    await app.printing.print({ VoucherCode: 'WORKINGDAY', VoucherType, VoucherNumber }, true);
  }
}

/**
 * `MoreKeys` hands the screen to `tap`, so these actions need no `this` and can stand outside the
 * class.
 */
const moneyActions: readonly ScreenAction<CloseWorkingDayController>[] = [
  { key: 'Reset', icon: 'undo', text: texts.reset, tap: ({ count }) => count.reset() },
  { key: 'Note', icon: 'edit', text: texts.note, tap: (screen) => screen.takeNote() },
  openDrawer,
];
