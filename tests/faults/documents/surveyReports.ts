/*
 * Answers a survey of two whole-number questions, one of them with a picture, and saves the report
 * for a random customer. The questions are shared by all runs, while each save fills a new
 * questionnaire.
 */
import type { App } from '../../../src/app.ts';
import { Questionnaire } from '../../../src/surveys/questionnaire/Questionnaire.ts';
import { AnswerType, type Question } from '../../../src/surveys/questionnaire/questions.ts';
import { writeReport } from '../../../src/surveys/questionnaire/savedReports.ts';
import { documentKind } from '../documentKind.ts';
import type { Random } from '../random.ts';

const questions = [1, 2].map(
  (MSIssueID) =>
    ({
      MSIssueID,
      MSCustomFieldTypeID: AnswerType.integer,
      MSCustomFieldID: null,
      choices: [],
    }) as unknown as Question,
);

async function save(app: App, random: Random): Promise<void> {
  const survey = new Questionnaire({ questions });
  const picture = {
    PictureID: `survey-${random.below(1e9)}`,
    PictureTakeTime: '20260302080000000',
    PictureNotes: '',
  };
  // Question 1 gets the picture and question 2 an empty list; the answers are texts from 0 to 8.
  for (const question of questions)
    survey.enter(question, {
      value: String(random.below(9)),
      pictures: question.MSIssueID === 1 ? [picture] : [],
    });
  // Customers run from 1 to 5, since below(5) stops at 4.
  const report = { survey, MSGroupID: 1, CustomerID: 1 + random.below(5) };
  await app.tolka.saveDocument((tx, save) => writeReport(app, tx, save, report));
}

export default documentKind(save);
