/** The salesman's targets, month by month up to the current one, and how near he has come. The last answer of the company is there at once. */
import {
  achievedOf,
  keptTargetPlan,
  refreshYTDTargetPlan,
  type TargetMonth,
  type TargetPlan,
  type TargetPlanParams,
  targetPlanParams,
} from '../../core/product/targetPlan.ts';
import { REFUSED, ScreenController } from '../../core/screens/ScreenController.ts';
import { tellWhy } from '../../data/outcomes.ts';
import type { KeyTap } from '../../kit/label.ts';

export interface MonthRow {
  MonthID: number;
  MonthTarget: number;
  MonthAchievementValue: number;
  MonthAchievementPer: number;
  IsCurrentMonth: boolean;
}

/** Up to the current month, from 1 to 12. Later ones have nothing to show yet. */
export function monthRows(
  monthlyData: readonly TargetMonth[],
  currentMonth: number,
  params: TargetPlanParams,
): MonthRow[] {
  const later = monthlyData.findIndex(({ MonthID }) => MonthID > currentMonth);
  return monthlyData.slice(0, later < 0 ? undefined : later).map((month) => {
    const { percent, value } = achievedOf(month, params);
    return {
      MonthID: month.MonthID,
      MonthTarget: month.MonthTarget,
      MonthAchievementValue: value,
      MonthAchievementPer: percent,
      IsCurrentMonth: month.MonthID === currentMonth,
    };
  });
}

export class YearlyTargetPlanController extends ScreenController {
  plan: TargetPlan | undefined;
  params!: TargetPlanParams;
  isAsking = false;

  async initPanel(): Promise<unknown> {
    await this.#read();
    // Nobody waits for the company while there is something to see.
    if (this.plan) this.run(() => this.refresh({ silent: true }));
    else await this.refresh();
    return this.plan ? true : REFUSED;
  }

  async #read(): Promise<void> {
    this.params = targetPlanParams(this.app);
    this.plan = await keptTargetPlan(this.app);
  }

  /** Asks the company. Where it does not answer, the figures and their age stay as they were. */
  async refresh({ silent = false } = {}): Promise<void> {
    if (this.isAsking) return;
    this.isAsking = true;
    const asked = await refreshYTDTargetPlan(this.app, { silent }).finally(() => {
      this.isAsking = false;
    });
    if (asked.ok) await this.#read();
    else if (!silent) await tellWhy(this.core, asked);
  }

  /** What the company does not have yet counts as well. */
  onPanelChange(): Promise<void> {
    return this.refresh({ silent: true });
  }

  /** In the order of the year. */
  get monthlyData(): MonthRow[] {
    return monthRows(this.plan?.months ?? [], this.now().getMonth() + 1, this.params);
  }

  /** How much of the month's target should be reached by today, in percent: its working days count alike. */
  get MTDTargetPer(): number {
    const days = this.tolka.GetWorkingDaysInMonth();
    return days === 0 ? 0 : (100 * this.tolka.GetWorkingDaysTillToday()) / days;
  }

  async onTargetPlanLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'RefreshTargetPlan') await this.refresh();
  }
}
