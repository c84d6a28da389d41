/** Draws the targets: the current month large, the earlier ones as rows, the last one first. */
import { html, nothing, type TemplateResult } from 'lit';
import { cutDecimals, round } from '../../core/utils/numbers.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { num } from '../../kit/number.ts';
import { blank, fact, scale } from '../../kit/parts.ts';
import { age } from '../../ui/figures/age.ts';
import { targetDial, targetGauge } from '../../ui/figures/targetGauge.ts';
import texts from './texts.ts';
import type { MonthRow, YearlyTargetPlanController as Screen } from './YearlyTargetPlanController.ts';

/**
 * The row flagged as current goes to the large section and all others to the list. Reversing is
 * harmless to the controller's array, because filter has already made a new one: rows 1, 2, 3, 4
 * with 4 current are listed as 3, 2, 1. Without a flagged row the first section keeps only its age
 * mark, and every row is listed.
 */
export function yearlyTargetPlanView(screen: Screen): TemplateResult {
  const months = screen.monthlyData;
  const current = months.find(({ IsCurrentMonth }) => IsCurrentMonth);
  const earlier = months.filter((month) => month !== current).reverse();
  return html`<div class="body">
    <div class="blocks">
      <section class="pack" ${label({ tap: screen.onTargetPlanLabelTap })}>
        <div class="head"><h2>${current ? nameOf(screen, current) : nothing}</h2>${age(screen, 'RefreshTargetPlan', screen.plan?.toldAt, screen.isAsking)}</div>
        ${current ? currentMonth(screen, current) : nothing}
      </section>
      <section>${earlier.length > 0 ? earlierMonths(screen, earlier) : nothing}</section>
    </div>
    ${months.length === 0 ? blank('award', screen.text(texts.none), screen.text(texts.noneMore)) : nothing}
  </div>`;
}

/** French writes them small inside a sentence only. */
function nameOf({ core, utils }: Screen, { MonthID }: MonthRow): string {
  // MonthID 1 asks for index 0. An empty name stays empty, and Arabic letters, which have no
  // capitals, pass unchanged.
  const name = utils.getMonthDescriptionTranslations(core.LangTag, MonthID - 1);
  return name.charAt(0).toLocaleUpperCase() + name.slice(1);
}

/** 99.9 % of a target is not yet all of it. */
const percentOf = ({ MonthAchievementPer }: MonthRow): number => cutDecimals(MonthAchievementPer, 0);

/** The company may want its amounts in thousands or millions. */
function amount({ core, params, utils }: Screen, value: number): TemplateResult {
  const { NumberOfFractionDigits: decimals, ShowNumbersInKMB } = params;
  const currency = core.getSetting('CurrencySymbol');
  // Only the exact value 1 shortens; any other setting shows the number in full.
  return ShowNumbersInKMB === 1
    ? utils.shortNumber(value, decimals, currency)
    : utils.number(value, decimals, currency);
}
/**
 * As plain text without the currency, to fill the gap in a translated sentence. It follows the
 * same switch as amount, so both figures of a row are shortened or neither is.
 */
function amountText({ params, utils }: Screen, value: number): string {
  const { NumberOfFractionDigits: decimals, ShowNumbersInKMB } = params;
  return ShowNumbersInKMB === 1 ? utils.shortNumberText(value, decimals) : utils.numberText(value, decimals);
}

function currentMonth(screen: Screen, month: MonthRow): TemplateResult {
  const { MonthAchievementPer: percent, MonthAchievementValue: reached, MonthTarget: target } = month;
  // MTDTargetPer counts in hundredths: a target of 20000 at 45 makes 9000 due by today.
  const due = (target * screen.MTDTargetPer) / 100;
  // Rounded before its sign is tested, so that a shortfall too small to be shown does not read as
  // behind by zero. With 8000 reached of 9000 due it is -1000, shown as 1000 behind; exactly on
  // pace counts as ahead by 0.
  const ahead = round(reached - due, screen.params.NumberOfFractionDigits);
  // May come back empty; then the dial is left out and the figures below still stand.
  const gauge = targetGauge({ target, reached, due, percent });
  return html`${gauge ? targetDial(gauge) : nothing}
    <div class="figure"><span>${screen.text(texts.sold)}</span>${amount(screen, reached)}</div>
    <dl class="facts" help="pace">
      ${fact(screen.text(texts.target), amount(screen, target))}
      ${fact(screen.text(texts.byToday), amount(screen, due))}
      ${
        ahead < 0
          ? fact(
              html`<span class="state warn">${icon('warn')}${screen.text(texts.behind)}</span>`,
              amount(screen, -ahead),
            )
          : fact(
              html`<span class="state">${icon('check')}${screen.text(texts.ahead)}</span>`,
              amount(screen, ahead),
            )
      }
    </dl>`;
}

/**
 * The number is cut but the scale gets the exact percentage: 99.9 reads as 99 beside a bar drawn
 * from 99.9.
 */
const earlierMonths = (screen: Screen, months: readonly MonthRow[]): TemplateResult =>
  html`<h2 class="head">${screen.text(texts.earlier)}</h2>
    <ul>${months.map((month) => {
      const name = nameOf(screen, month);
      return html`<li class="row">
        <span class="name">${name}</span><b class="end">${num(percentOf(month), '%')}</b>
        ${scale(name, month.MonthAchievementPer)}
        <span class="meta">${amount(screen, month.MonthAchievementValue)}
          <span>${screen.text(texts.ofTarget, amountText(screen, month.MonthTarget))}</span></span>
      </li>`;
    })}</ul>`;
