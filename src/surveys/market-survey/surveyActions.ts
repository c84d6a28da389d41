/** The rarer keys of a questionnaire: all answers, a note, and the ways out. */
import { ignoreUserTask } from '../../core/product/userTasks.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import type { MarketSurveyController } from './MarketSurveyController.ts';
import { showTasks } from './surveyVariants.ts';
import texts from './texts.ts';

export const surveyActions: readonly ScreenAction<MarketSurveyController>[] = [
  {
    key: 'Summary',
    icon: 'list',
    text: texts.summary,
    // The summary does not offer a way to itself. With no page set yet the key is still offered.
    isOffered: ({ page }) => page?.name !== 'summary',
    tap: (screen) => screen.showSummaryScreen(),
  },
  { key: 'Notes', icon: 'edit', text: texts.note, tap: (screen) => screen.askNote() },
  {
    key: 'Ignore',
    icon: 'ban',
    text: texts.ignore,
    // Only on this occasion does the report stand for a user task, the one that `ignoreTask`
    // drops.
    isOffered: ({ occasion }) => occasion === 'EXS',
    tap: ignoreTask,
  },
  {
    key: 'ExitCustomer',
    icon: 'signOut',
    text: texts.exit,
    isOffered: ({ variant }) => variant.isGate === true,
    tap: (screen) => screen.exitCustomer(),
  },
];

/** The task is dropped without an answer. */
async function ignoreTask(screen: MarketSurveyController): Promise<void> {
  const { config, core, menu, tolka, variant } = screen;
  // Only a plain `true` goes on, so any other answer leaves the task as it is.
  if ((await core.showConfirmMessage('IgnoreMarketSurvey')) !== true) return;
  const isIgnored = await core.busy('IgnoreTask', () =>
    tolka.saveDocument(async (tx, save) => {
      // Returning true after the write lets the code below tell a finished save from one without a
      // result.
      await ignoreUserTask(tx, save, config.ExcUserTaskID ?? 0);
      return true;
    }),
  );
  // Without a finished save the menu entry stays open and the questionnaire stays on screen.
  // Otherwise the panel is removed before the tasks are shown.
  if (!isIgnored) return;
  menu.setMenuOperationState(variant.menuCode, menu.MenuState.Finished);
  core.removePanel(screen);
  await showTasks(screen);
}
