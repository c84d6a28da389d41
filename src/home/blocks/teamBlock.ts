/**
 * A block of figures that the company tells a supervisor about her salesmen. It says what is asked and how the answer looks; that the answer is
 * kept, how old it is and the key that asks again are the same for all of them:
 *
 *   export default teamBlock({
 *     name: 'work',
 *     kpi: SmartKpiNumber.WorkSummary,
 *     question: workSummary,
 *     title: (home) => home.text(words.net),
 *     line: (home, day) => ({ value: home.utils.money(day.net) }),
 *     view: (home, day) => html`…`,
 *     details: ['WorkSummaryDetails', 'supervisor-worksummarydetails'],
 *   });
 */
import { html, nothing, type TemplateResult } from 'lit';
import { toDateTolkaString } from '../../base/dates.ts';
import { texts } from '../../base/translations.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { askTeam, keptTeam, type TeamFigures, type TeamQuestion } from '../../core/product/askTeam.ts';
import { age } from '../../ui/figures/age.ts';
import type { HomeController } from '../HomeController.ts';
import { type HomeBlock, type HomeLine, homeBlock } from './HomeBlock.ts';

const words = texts({
  details: ['Details', 'التفاصيل', 'Détails'],
  nothing: ['Nothing yet', 'لا شيء بعد', 'Rien pour le moment'],
  unknown: ['Refresh to see it', 'حدّث لتراها', 'Actualisez pour les voir'],
});

/** Nothing before the company has ever told it. Without figures it had nothing to tell. */
export type Told<Figures> = TeamFigures<Figures> | undefined;
type Known<Figures> = TeamFigures<Figures> & { figures: Figures };

export const isKnown = <Figures>(told: Told<Figures>): told is Known<Figures> => told?.figures !== undefined;

/** Why there is no figure. */
export const whyNothing = (home: HomeController, told: unknown): string =>
  home.text(told ? words.nothing : words.unknown);

/** On each day home asks anew by itself. */
export const isOfEarlierDay = (home: HomeController, told: { toldAt: string } | undefined): boolean =>
  !told?.toldAt.startsWith(toDateTolkaString(home.now()));

/** "Net sales · Today": an answer stands for its own day, however old it is. */
export const ofDay = (home: HomeController, name: string, { to }: { to: string }): string =>
  `${name} · ${home.utils.dayText(to)}`;

/** For whom her figures are, and where they come from. */
export const toSupervisor = <Figures>(question: TeamQuestion<Figures>) =>
  ({
    apps: ['KySupervisor'],
    levels: [JourneyLevel.Company, JourneyLevel.Travelling],
    told: ({ app }: HomeController): Promise<Told<Figures>> => keptTeam(app, question),
    isOld: isOfEarlierDay,
    /** For the salesmen whom she has chosen before. */
    async refresh({ app }: HomeController) {
      const owners = (await keptTeam(app, question))?.owners ?? [];
      return askTeam(app, question, { owners }, { silent: true });
    },
  }) as const;

interface TeamBlock<Figures> extends Pick<HomeBlock, 'name'> {
  kpi: number;
  question: TeamQuestion<Figures>;
  title: (home: HomeController) => string;
  line: (home: HomeController, figures: Figures, told: Known<Figures>) => Partial<HomeLine>;
  view: (home: HomeController, figures: Figures, told: Known<Figures>) => TemplateResult;
  /** Other keys beside that of its age. */
  chips?: (home: HomeController, told: Known<Figures>) => unknown;
  /** The key that shows the same in depth, and the screen. */
  details: readonly [key: string, screen: keyof Screens];
  keys?: HomeBlock<{ told: Told<Figures> }>['keys'];
}

export function teamBlock<Figures>(block: TeamBlock<Figures>): HomeBlock {
  const { details, kpi, name, question } = block;
  return homeBlock<{ told: Told<Figures> }, Told<Figures>>({
    name,
    kpi,
    ...toSupervisor(question),
    line: (home, _, told) => ({
      lead: 'chart',
      name: block.title(home),
      value: nothing,
      ...(isKnown(told) ? block.line(home, told.figures, told) : { more: whyNothing(home, told) }),
    }),
    read: (_, __, told) => ({ told }),
    view: (home, { told }) => html`<section class="pack">
      ${isKnown(told) ? block.view(home, told.figures, told) : nothing}
      <div class="chips">
        ${age(home, 'Refresh', told?.toldAt, home.blocks.asking.has(name))}
        ${isKnown(told) ? block.chips?.(home, told) : nothing}
        <button class="chip" key=${details[0]}>${home.text(words.details)}</button>
      </div>
    </section>`,
    keys: { ...block.keys, [details[0]]: ({ core }) => core.addPanel(details[1]) },
  });
}
