/** The occasions on which a questionnaire is answered, a row for each: what it does differently from the others. */
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { SurveyOccasion } from '../../core/product/surveyGroups.ts';
import { completeUserTask } from '../../core/product/userTasks.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { MarketSurveyController as Screen } from './MarketSurveyController.ts';

interface SurveyVariant {
  /** Its entry of the menu. */
  menuCode: string;
  /** An answer may lead to other questions. */
  hasFlow?: true;
  /** A saved report that is opened again is corrected; elsewhere a new one begins with its answers. */
  isCorrected?: true;
  /** Nobody gets past it but by leaving the customer. */
  isGate?: true;
  /** What changes along with the report. */
  write?: (screen: Screen, tx: Transaction, save: DocumentSave) => Promise<unknown>;
  /** Follows the save, when the screen has closed. If it returns a function, that one tells the user something, after all other steps. */
  follow?: (screen: Screen) => unknown;
  /** The company may want a synchronisation after one that was made on the road. */
  events?: readonly string[];
}

const menuCodeOf = (occasion: SurveyOccasion): string => `merch-marketsurvey.{featureCode:'${occasion}'}`;

export const surveyVariants: Readonly<Record<SurveyOccasion, SurveyVariant>> = {
  MS: {
    menuCode: 'merch-marketsurvey',
    hasFlow: true,
    isCorrected: true,
    events: ['MKTSURVEY', 'MKTSURVEYIMG'],
  },
  SA: { menuCode: menuCodeOf('SA'), isCorrected: true },
  PA: { menuCode: menuCodeOf('PA'), isGate: true, write: opensTheShop, follow: tellOtherAnswers },
  PS: { menuCode: menuCodeOf('PS') },
  EXS: {
    menuCode: menuCodeOf('EXS'),
    write: ({ config }, tx, save) => completeUserTask(tx, save, config.ExcUserTaskID ?? 0),
    follow: showTasks,
  },
};

/** Once nothing is left to be answered, the work with the customer begins. */
async function opensTheShop(
  { customer, CustomerID }: Screen,
  tx: Transaction,
  save: DocumentSave,
): Promise<void> {
  const due = await customer.getCustomerPreActivitySurveyGroupData(tx, CustomerID);
  if (due.length === 0) tx.setSetting('_LastPreActivitySurveyDate', save.date);
}

/** The company has said for some questions which answers are right. */
function tellOtherAnswers({ core, group, questions }: Screen) {
  const { survey } = questions!;
  const isWrong = survey.answered.some(
    (question) =>
      question.choices.some(({ MSChoiceNumVal }) => MSChoiceNumVal) && !survey.scoringChoice(question),
  );
  const days = group?.MSGroupMinRefillPeriod ?? 0;
  const message = days > 0 ? 'SurveyNonIdenticalAnswersWithPeriod' : 'SurveyNonIdenticalAnswers';
  return isWrong && (() => core.showMessage(message, [days]));
}

/** In a visit the next task is not far. */
export async function showTasks({ core, menu }: Screen): Promise<void> {
  if (menu.menuLevel === JourneyLevel.Customer) await core.addPanel('taskmanagement-task');
}
