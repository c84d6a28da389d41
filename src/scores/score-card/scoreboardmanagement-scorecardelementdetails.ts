/** A merchandiser's score card, element by element: what was reached, how much it weighs, and what it adds to the score of today or of the month. */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { readShopVisits, routeRates, type Visits } from '../../core/product/dayVisits.ts';
import {
  askScoreCard,
  type CardName,
  cardNames,
  readScoreCards,
  type ScoreCards,
  type ScoreElement,
} from '../../core/product/scoreCards.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { tellWhy } from '../../data/outcomes.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { fact, tabs } from '../../kit/parts.ts';
import { age } from '../../ui/figures/age.ts';
import { scoreCardKeys, scoreCardNames } from '../../ui/figures/scoreCardNames.ts';
import { scoreText } from '../../ui/figures/scoreState.ts';
import { noScores, scoreFigure, scoreRow } from '../scoreParts.ts';

declare global {
  interface Screens {
    'scoreboardmanagement-scorecardelementdetails': ScoreCardElementDetailsController;
  }
}

const words = texts({
  title: ['Score details', 'تفاصيل التقييم', 'Détail du score'],
  period: ['Period', 'الفترة', 'Période'],
  visited: ['Shops visited', 'المتاجر المزارة', 'Magasins visités'],
  ofPlanned: ['of {0}', 'من {0}', 'sur {0}'],
  productivity: ['Productivity', 'الإنتاجية', 'Productivité'],
  done: ['{0} of {1} done', 'أُنجز {0} من {1}', '{0} faits sur {1}'],
  untold: [
    'Refresh to have the company score your work.',
    'حدّث لتقيّم الشركة عملك.',
    "Actualisez pour que l'entreprise évalue votre travail.",
  ],
});

/** The keys that ask for each card anew. */
const REFRESHES = {
  today: 'RefreshDailyScoreCard',
  month: 'RefreshMTDScoreCard',
  card: 'RefreshScoreCard',
} as const satisfies Record<CardName, string>;

/**
 * Used both to draw the tabs and to read their taps, so the two cannot drift apart: 'month' gives
 * 'Filter_month'.
 */
const filterKey = (name: CardName): string => `Filter_${name}`;

interface Config {
  /** The one to begin with. */
  card?: CardName;
}

/**
 * Holds all cards at once and shows one of them. Opening, returning and the interval only read
 * again; the company is asked in #refresh alone, which then reads the new card in the same way.
 */
export class ScoreCardElementDetailsController extends ScreenController<Config> {
  shown: CardName = 'today';
  /**
   * A card that has not been told yet is simply absent.
   */
  cards: ScoreCards = {};
  /**
   * Undefined until the first reading is done, so the view has to cope without it.
   */
  visits: Visits | undefined;
  /**
   * The cards whose answer is still awaited. It is a set because one card can be asked for while
   * another is under way.
   */
  readonly asking = new Set<CardName>();

  async initPanel({ card = 'today' }: Config): Promise<void> {
    this.shown = card;
    await this.#read();
  }

  onPanelChange(): Promise<void> {
    return this.#read();
  }
  /** The day may end while she looks at its score. */
  refreshInterval(): Promise<void> {
    return this.#read();
  }

  /**
   * Replaces the cards first and the visits after them, so for a moment new cards can stand beside
   * older visits.
   */
  async #read(): Promise<void> {
    this.cards = await readScoreCards(this.app);
    this.visits = await this.data.transaction((tx) => readShopVisits(this.app, tx));
  }

  async onScoreCardElementDetailsLabelTap({ key }: KeyTap): Promise<void> {
    // Both kinds of key lead to the name of a card: 'Filter_month' and 'RefreshMTDScoreCard' each
    // find 'month'. Any other key ends at the next line.
    const name = cardNames.find((one) => key === filterKey(one) || key === REFRESHES[one]);
    if (!name) return;
    // Changing the tab needs no reading, since all cards are held already. A second tap on refresh
    // is ignored while the same card is being asked for.
    if (key === filterKey(name)) this.shown = name;
    else if (!this.asking.has(name)) await this.#refresh(name);
  }

  /** Until the company answers, and where it does not, the old card stays. */
  async #refresh(name: CardName): Promise<void> {
    // Noted before the first await, so that a quick second tap finds it.
    this.asking.add(name);
    // The name is taken out even when the request throws; otherwise this card could not be asked
    // for again while the screen lives.
    const asked = await askScoreCard(this.app, name).finally(() => this.asking.delete(name));
    // The card is read before it is shown. If the user has changed tabs meanwhile, a good answer
    // brings her back to the refreshed card. A failure is told only while this screen is the
    // active one, so it does not disturb another.
    if (asked.ok) {
      await this.#read();
      this.shown = name;
    } else if (this.core.activePanel === this) await tellWhy(this.core, asked);
  }
}

/**
 * Draws the tabs above the card that is shown. A card without elements is treated like one that is
 * missing: the hint to refresh takes its place, with the same refresh control.
 */
function scoreCardView(screen: ScoreCardElementDetailsController): TemplateResult {
  const { asking, cards, shown } = screen;
  const card = cards[shown];
  // The control carries the refresh key of the shown card only, and has no time to tell when there
  // is no card.
  const refresh = age(screen, REFRESHES[shown], card?.toldAt, asking.has(shown));
  const choices = cardNames.map((name) => ({
    key: filterKey(name),
    text: screen.text(scoreCardKeys[name]),
  }));
  // The tabs and the body each pass their taps to the same handler, since the refresh control
  // stands in the body. A total of 0 counts as not begun and gets no state such as 'Low'. The
  // facts on visits belong to the day and are left out for the other cards.
  return html`<div ${label({ tap: screen.onScoreCardElementDetailsLabelTap })}>
      ${tabs(screen.text(words.period), filterKey(shown), choices)}
    </div>
    <div class="body" ${label({ tap: screen.onScoreCardElementDetailsLabelTap })}>
      ${
        card && card.elements.length > 0
          ? html`<div class="blocks">
              <section class="pack">
                <div class="sum">${scoreFigure(screen, screen.text(scoreCardNames[shown]), { percent: card.total, isUnbegun: card.total === 0 })}${refresh}</div>
                ${shown === 'today' ? visitFacts(screen) : nothing}
              </section>
              <section>${list({ rows: card.elements, row: (element) => elementRow(screen, element) })}</section>
            </div>`
          : noScores(screen, words.untold, refresh)
      }
    </div>`;
}

/** What most of the day's score is made of. */
function visitFacts(screen: ScoreCardElementDetailsController): TemplateResult | typeof nothing {
  const { visits } = screen;
  // Leaves the facts out while the visits are unread and also when none are planned, where 'of 0'
  // would say nothing.
  if (!visits?.planned) return nothing;
  // With one shop visited of 14 planned, the first fact reads 1 of 14.
  return html`<dl class="facts">
    ${fact(screen.text(words.visited), num(visits.inRoute, screen.text(words.ofPlanned, visits.planned)))}
    ${fact(screen.text(words.productivity), num(routeRates(visits).productivity, '%'))}
  </dl>`;
}

function elementRow(screen: ScoreCardElementDetailsController, element: ScoreElement): TemplateResult {
  const { ElementScore, ScoreAchieve, ScoreAchievedValue, ScoreTargetValue, ScoreWeight } = element;
  // Only a missing target hides this; a target of 0 is still shown. A missing achieved value
  // counts as 0, as in '0 of 14 done'.
  const done =
    ScoreTargetValue === undefined
      ? nothing
      : html`<span>${screen.text(words.done, scoreText(screen, ScoreAchievedValue ?? 0), scoreText(screen, ScoreTargetValue))}</span>`;
  // The percentage leads and the points follow: 7.1 % of an element that weighs 40 reads '2.9 of
  // 40 points'. An element at 0 is shown without a state, as nothing was done for it yet.
  const score = {
    percent: ScoreAchieve,
    points: ElementScore,
    weight: ScoreWeight,
    isUnbegun: ScoreAchieve === 0,
  };
  // The name goes in by the user's language, and the count of what was done stands before the
  // points.
  return html`<div class="row">
    ${scoreRow(screen, score, { name: screen.lan(element, 'ScoreElementShortDesc'), more: done })}
  </div>`;
}

export default screen({
  type: 'scorecardelementdetails',
  controller: ScoreCardElementDetailsController,
  view: scoreCardView,
  titlebar: { title: words.title },
});
