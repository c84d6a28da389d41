/** How a saved questionnaire is told: what was asked, with all that was answered, said and photographed there. */
import { html } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { namesOf } from '../../base/names.ts';
import { texts } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { SurveyAnswer, SurveyPicture } from '../../data/tables/surveyReports.ts';
import type { SurveyIssue } from '../../data/tables/surveys.ts';
import type { PaperLine, PaperLook } from '../../documents/saved/paperLook.ts';
import type { SavedDocument } from '../../documents/saved/savedKind.ts';
import type { PrintRow } from '../../printing/printData.ts';
import { AnswerType, readDate } from '../questionnaire/questions.ts';

const words = texts({
  place: ['Place', 'المكان', 'Lieu'],
  note: ['Note', 'ملاحظة', 'Note'],
});

type OfReport = [type: number, number: string];
const OF_REPORT = 'MSReportType = ? AND MSReportNumber = ?';
const HEADER = sql<PrintRow, OfReport>`
  SELECT l.*, h.* FROM bfruMSReportHeader h LEFT JOIN bfrdLocation l ON l.LocationID = h.LocationID WHERE ${OF_REPORT}`;

type AnswerRow = SurveyAnswer & Pick<SurveyIssue, `MSIssueDescLan${1 | 2 | 3 | 4}`>;
const ANSWERS = sql<AnswerRow, OfReport>`
  SELECT i.MSIssueDescLan1, i.MSIssueDescLan2, i.MSIssueDescLan3, i.MSIssueDescLan4, d.*
  FROM bfruMSReportDetail d LEFT JOIN bfrdMSIssue i ON i.MSGroupID = d.MSGroupID AND i.MSIssueID = d.MSIssueID
  WHERE ${OF_REPORT} ORDER BY d.MSIssueReportSequence, d.Id`;
const PICTURES = sql<SurveyPicture, OfReport>`
  SELECT * FROM bfruMSReportPicturesData WHERE ${OF_REPORT} ORDER BY Id`;

/** A question has a row for each answer that was chosen. */
interface Answered extends AnswerRow {
  chosen: readonly AnswerRow[];
  pictures: readonly string[];
}

async function readAnswered(tx: Transaction, ...report: OfReport): Promise<Answered[]> {
  const rows = await tx.getData(ANSWERS, ...report);
  const pictures = await tx.getData(PICTURES, ...report);
  const isSame = (one: SurveyPicture | SurveyAnswer, other: SurveyAnswer) =>
    one.MSGroupID === other.MSGroupID && one.MSIssueID === other.MSIssueID;
  return rows
    .filter((row, at) => rows.findIndex((other) => isSame(row, other)) === at)
    .map((row) => ({
      ...row,
      chosen: rows.filter((other) => isSame(other, row)),
      pictures: pictures.filter((one) => isSame(one, row)).map(({ PictureID }) => PictureID),
    }));
}

const answerText = (screen: ScreenController, { chosen }: Answered): string =>
  screen.utils.series(
    chosen.map((row) =>
      row.MSCustomFieldTypeID === AnswerType.date
        ? toDMYString(readDate(row.MSChoiceVal))
        : screen.lan(row, 'MSChoiceDesc') || row.MSChoiceVal,
    ),
  );

/** A longer answer has lines of its own below its question. */
const LONG = 12;

export const reportLook = ({ VoucherNumber, VoucherType }: SavedDocument): PaperLook => ({
  header: 'MSReportHeader',
  complete: async (_, tx) => ({
    MSReportHeader: await tx.getData(HEADER, VoucherType, VoucherNumber),
    MSReportDetail: (await readAnswered(tx, VoucherType, VoucherNumber)).map((row) => ({ ...row })),
  }),
  facts: (screen, header) => [
    [screen.text(words.place), screen.lan(header, 'LocationDesc')],
    [screen.text(words.note), header.MSReportNote as string | null],
  ],
  parts: [
    {
      list: 'MSReportDetail',
      line(screen, answered: Answered & PrintRow): PaperLine {
        const text = answerText(screen, answered);
        const isLong = text.length > LONG;
        const answer = html`<b><bdi>${text}</bdi></b>`;
        return {
          name: screen.lan(answered, 'MSIssueDesc'),
          end: isLong ? undefined : answer,
          meta: [isLong ? answer : '', answered.MSChoiceComment ?? ''].filter(Boolean),
          pictures: answered.pictures,
        };
      },
      search: (row) => {
        const { chosen, MSChoiceComment, MSChoiceVal, ...question } = row as unknown as Answered;
        return [
          ...namesOf(question, 'MSIssueDesc'),
          MSChoiceVal,
          MSChoiceComment,
          ...chosen.flatMap((one) => namesOf(one, 'MSChoiceDesc')),
        ];
      },
    },
  ],
});
