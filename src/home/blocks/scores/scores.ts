/** How the company scores the merchandiser's work: today, this month, and by the score card of the month. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDateTolkaString } from '../../../base/dates.ts';
import { planned } from '../../../base/planned.ts';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import { keptFigures } from '../../../core/product/keptFigures.ts';
import type { KeyTap } from '../../../kit/label.ts';
import { num } from '../../../kit/number.ts';
import { choiceChips, scale } from '../../../kit/parts.ts';
import { age } from '../../../ui/figures/age.ts';
import { scoreColor, scoreState } from '../../../ui/figures/scoreState.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock } from '../HomeBlock.ts';
import { type Score, scoreOf, type ToldElement } from './scoreSum.ts';

const words = texts({
  today: ["Today's score", 'تقييم اليوم', 'Score du jour'],
  month: ['Score this month', 'تقييم الشهر', 'Score du mois'],
  card: ['Monthly score card', 'بطاقة تقييم الشهر', 'Fiche de score du mois'],
  todayChip: ['Today', 'اليوم', 'Jour'],
  monthChip: ['Month', 'الشهر', 'Mois'],
  cardChip: ['Score card', 'البطاقة', 'Fiche'],
  period: ['Period', 'الفترة', 'Période'],
  untold: ['Not asked yet', 'لم يُطلب بعد', 'Pas encore demandé'],
  details: ['Details', 'التفاصيل', 'Détails'],
});

/** Each with the name under which its last answer is kept, how long that holds, the key that asks anew and the one that tells more. */
const PERIODS = {
  today: {
    kpiName: 'MRCHDLYSC',
    digits: 8,
    refresh: 'RefreshTodayScoreCard',
    opens: 'showScoreCardElementKPIDetails',
  },
  month: {
    kpiName: 'MRCHMTDSC',
    digits: 6,
    refresh: 'RefreshMTDScoreCard',
    opens: 'showScoreCardElementKPIDetails',
  },
  card: { kpiName: 'MRCHSC', digits: 6, refresh: 'RefreshScoreCard', opens: 'MonthlyScore' },
} as const;
type Period = keyof typeof PERIODS;
const periods = Object.keys(PERIODS) as Period[];

type Element = ToldElement & Partial<Record<`ScoreElementShortDescLan${1 | 2 | 3 | 4}`, string>>;
/** Nothing of a period of which the company has not told yet. */
type Scores = Partial<Record<Period, Score<Element> & { toldAt: string }>>;

/** An answer of yesterday tells nothing of today. */
async function readScores({ app, core }: HomeController): Promise<Scores> {
  const today = toDateTolkaString(core.getDate());
  const scores: Scores = {};
  for (const period of periods) {
    const { digits, kpiName } = PERIODS[period];
    const told = await keptFigures<{ data?: Element[] }>(app, kpiName);
    if (told?.toldAt.startsWith(today.slice(0, digits)))
      scores[period] = { ...scoreOf(told.data ?? []), toldAt: told.toldAt };
  }
  return scores;
}

const chosenIn = ({ choices }: HomeController): Period =>
  (choices.get('scores') as Period | undefined) ?? 'today';

function choose(home: HomeController, _: Scores, { key }: KeyTap): Promise<void> {
  home.choices.set('scores', key);
  return home.refreshHome();
}

/** There is none yet while the day has only begun. */
const stateOf = (home: HomeController, percent: number): TemplateResult | undefined =>
  percent > 0 ? scoreState(home, scoreColor(percent)) : undefined;

/** As the screen of the details takes them. */
const summaryOf = ({ month, today }: Scores) => ({
  DailyScoreCardAvg: today?.total ?? 0,
  DailyScoreColor: scoreColor(today?.total ?? 0),
  MonthlyScoreCardAvg: month?.total ?? 0,
  MonthlyScoreColor: scoreColor(month?.total ?? 0),
});

const oneDecimal = (home: HomeController, percent: number): string =>
  home.utils.numberText(percent, Number.isInteger(percent) ? 0 : 1);

export default homeBlock<Scores, Scores>({
  name: 'scores',
  apps: ['KyMerchandising'],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  told: readScores,
  line(home, _, scores) {
    const period = chosenIn(home);
    const score = scores[period];
    return {
      lead: 'award',
      name: home.text(words[period]),
      value: score ? num(oneDecimal(home, score.total), '%') : nothing,
      more: score ? stateOf(home, score.total) : home.text(words.untold),
    };
  },
  read: (_, __, scores) => scores,
  view(home, scores) {
    const period = chosenIn(home);
    const { opens, refresh } = PERIODS[period];
    const score = scores[period];
    return html`<section class="pack">
      ${(score?.elements ?? []).map((element) => {
        const name = home.lan(element, 'ScoreElementShortDesc');
        return html`<div>
          <div class="sum"><span>${name}</span>${num(oneDecimal(home, element.ScoreAchieve), '%')}</div>
          ${scale(name, element.ScoreAchieve)}
        </div>`;
      })}
      <div class="chips" role="group" aria-label=${home.text(words.period)}>
        ${choiceChips(
          period,
          periods.map((key) => ({ key, text: home.text(words[`${key}Chip`]) })),
        )}
      </div>
      <div class="chips">
        ${age(home, refresh, score?.toldAt, home.asking.has(refresh))}
        <button class="chip" key=${opens}>${home.text(words.details)}</button>
      </div>
    </section>`;
  },
  keys: {
    today: choose,
    month: choose,
    card: choose,
    RefreshTodayScoreCard: (home) =>
      home.ask('RefreshTodayScoreCard', () => home.app.sales.getScoreCardScoreElementKPI({ isMTDData: 0 })),
    RefreshMTDScoreCard: (home) =>
      home.ask('RefreshMTDScoreCard', () => home.app.sales.getScoreCardScoreElementKPI({ isMTDData: 1 })),
    RefreshScoreCard: (home) => home.ask('RefreshScoreCard', () => home.app.sales.getMonthlyScoreCardKPI()),
    showScoreCardElementKPIDetails: ({ core }, scores) =>
      core.addPanel(planned('scoreboardmanagement-scorecardelementdetails'), {
        scoreCardElementKPIData: summaryOf(scores),
      }),
    MonthlyScore: ({ core }) => core.addPanel('merch-merchscoreboard'),
  },
});
