/** How the company scores the merchandiser's work: today, this month, and by the score card of the month. */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import {
  askScoreCard,
  type CardName,
  cardNames,
  readScoreCards,
  type ScoreCards,
} from '../../../core/product/scoreCards.ts';
import type { KeyTap } from '../../../kit/label.ts';
import { num } from '../../../kit/number.ts';
import { choiceChips, scale } from '../../../kit/parts.ts';
import { age } from '../../../ui/figures/age.ts';
import { scoreCardKeys, scoreCardNames } from '../../../ui/figures/scoreCardNames.ts';
import { scoreColor, scoreState, scoreText } from '../../../ui/figures/scoreState.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock } from '../HomeBlock.ts';

/**
 * `untold` stands where a score was never asked for, or where the one that was told has lapsed.
 */
const words = texts({
  period: ['Period', 'الفترة', 'Période'],
  untold: ['Not asked yet', 'لم يُطلب بعد', 'Pas encore demandé'],
  details: ['Details', 'التفاصيل', 'Détails'],
});

/** The key that asks for each anew, and the one that tells more. */
const KEYS = {
  today: { refresh: 'RefreshTodayScoreCard', opens: 'showScoreCardElementKPIDetails' },
  month: { refresh: 'RefreshMTDScoreCard', opens: 'showScoreCardElementKPIDetails' },
  card: { refresh: 'RefreshScoreCard', opens: 'MonthlyScore' },
} as const satisfies Record<CardName, object>;

/**
 * The cast holds because `choose` is what writes under 'scores' here, and it is bound to `today`,
 * `month` and `card` alone. Before the first tap it is today.
 */
const chosenIn = ({ choices }: HomeController): CardName =>
  (choices.get('scores') as CardName | undefined) ?? 'today';

/**
 * The keys of the three chips are the card names themselves, so the tapped key can be stored as it
 * is and later used to look up both the scores and `KEYS`.
 */
function choose(home: HomeController, _: ScoreCards, { key }: KeyTap): Promise<void> {
  home.choices.set('scores', key);
  return home.refreshHome();
}

/** There is none yet while the day has only begun. */
const stateOf = (home: HomeController, percent: number): TemplateResult | undefined =>
  percent > 0 ? scoreState(home, scoreColor(percent)) : undefined;

/**
 * Makes the handler for one card. The request is named by that card's refresh key, which is also
 * what `view` looks for in `asking`, so waiting for one card does not mark the others.
 */
const ask =
  (name: CardName) =>
  (home: HomeController): Promise<void> =>
    home.blocks.ask(KEYS[name].refresh, () => askScoreCard(home.app, name));

/**
 * One block for three cards. `told` reads them all at once, and `line` and `view` each pick the
 * chosen one, so changing the period needs no request to the company.
 */
export default homeBlock<ScoreCards, ScoreCards>({
  name: 'scores',
  apps: ['KyMerchandising'],
  levels: [JourneyLevel.Company, JourneyLevel.Travelling],
  told: ({ app }) => readScoreCards(app),
  // The test is for the score and not for its total, so a told 0 is shown as 0 %, without a state
  // beside it. A missing score shows the hint and no number.
  line(home, _, scores) {
    const period = chosenIn(home);
    const score = scores[period];
    return {
      lead: 'award',
      name: home.text(scoreCardNames[period]),
      value: score ? num(scoreText(home, score.total), '%') : nothing,
      more: score ? stateOf(home, score.total) : home.text(words.untold),
    };
  },
  // Hands on all three cards, even when none was told. The block thus still opens, and its refresh
  // key can be reached.
  read: (_, __, scores) => scores,
  // Without a score there are no element rows, but the chips for the period, the refresh and the
  // details remain.
  view(home, scores) {
    const period = chosenIn(home);
    // Both keys follow the chosen card: with `card` the refresh is `RefreshScoreCard` and the
    // details lead to `MonthlyScore`.
    const { opens, refresh } = KEYS[period];
    const score = scores[period];
    return html`<section class="pack">
      ${(score?.elements ?? []).map((element) => {
        const name = home.lan(element, 'ScoreElementShortDesc');
        return html`<div>
          <div class="sum"><span>${name}</span>${num(scoreText(home, element.ScoreAchieve), '%')}</div>
          ${scale(name, element.ScoreAchieve)}
        </div>`;
      })}
      <div class="chips" role="group" aria-label=${home.text(words.period)}>
        ${choiceChips(
          period,
          cardNames.map((key) => ({ key, text: home.text(scoreCardKeys[key]) })),
        )}
      </div>
      <div class="chips">
        ${age(home, refresh, score?.toldAt, home.blocks.asking.has(refresh))}
        <button class="chip" key=${opens}>${home.text(words.details)}</button>
      </div>
    </section>`;
  },
  keys: {
    today: choose,
    month: choose,
    card: choose,
    RefreshTodayScoreCard: ask('today'),
    RefreshMTDScoreCard: ask('month'),
    RefreshScoreCard: ask('card'),
    // Today and the month share this key, so the panel has to be told which of them was chosen
    // when the tap came.
    showScoreCardElementKPIDetails: (home) =>
      home.core.addPanel('scoreboardmanagement-scorecardelementdetails', { card: chosenIn(home) }),
    // The card of the month has a panel of its own and needs no parameter.
    MonthlyScore: ({ core }) => core.addPanel('merch-merchscoreboard'),
  },
});
