/** What was answered in shops: a report for each questionnaire, known by its name. */
import { texts } from '../../base/translations.ts';
import { namesAs } from '../../data/sql.ts';
import { type SavedDocument, savedKind } from '../../documents/saved/savedKind.ts';
import { reportLook } from '../report-view/reportLook.ts';

/**
 * Describes saved questionnaires to the shared handling of saved documents. The query renames the
 * report's columns to the general voucher names, and nameOf turns them back when a report is
 * opened to be viewed or edited.
 */
const words = texts({
  answers: ['{0|answer|answers}', '{0|إجابة|إجابتان|إجابات|إجابة|إجابة}', '{0|réponse|réponses}'],
});

const nameOf = ({ VoucherNumber, VoucherType }: SavedDocument) => ({
  MSReportType: VoucherType,
  MSReportNumber: VoucherNumber,
});

/**
 * Type and number together identify a report. Used in two subqueries, where d is the detail row
 * and h the header outside.
 */
const IS_ITS = 'd.MSReportType = h.MSReportType AND d.MSReportNumber = h.MSReportNumber';

/**
 * ItemCount counts questions, not rows: two choices ticked for one question count once. The
 * subject comes from a single detail row, which supposes that a report has one group; the left
 * join keeps a report whose group is not found.
 */
export default savedKind({
  lists: ['merch'],
  codes: ['MARKETSURVEY'],
  rows: `
    SELECT MSReportType AS VoucherType, MSReportNumber AS VoucherNumber, MSReportSerial AS VoucherSerial, NULL AS VoucherBarcode,
      MSReportDate AS VoucherDate, MSReportStatusID AS StatusID, h._IsUploaded, CustomerID AS PartyID,
      (SELECT count(DISTINCT MSIssueID) FROM bfruMSReportDetail d WHERE ${IS_ITS}) AS ItemCount,
      ${namesAs('MSGroupDesc', 'Subject')}
    FROM bfruMSReportHeader h
      LEFT JOIN bfrdMSGroup g ON g.MSGroupID = (SELECT MSGroupID FROM bfruMSReportDetail d WHERE ${IS_ITS} LIMIT 1)`,
  tells: ['ItemCount', 'SubjectLan1', 'SubjectLan2', 'SubjectLan3', 'SubjectLan4'],
  party: 'customer',
  counted: words.answers,
  hasNoPaper: true,
  look: reportLook,
  view: ({ core }, document): unknown => core.addPanel('merch-viewmarketsurvey', nameOf(document)),
  // A viewer that is open shows the old answers: it closes when new ones are saved.
  edit: (screen, document): unknown =>
    screen.core.addPanel('merch-marketsurvey', {
      ...nameOf(document),
      // Does nothing when the edit was started from another screen, such as the list, which stays
      // open.
      callback: () => screen.type === 'viewmarketsurvey' && screen.core.removePanel(screen),
    }),
});
