/** When a customer has answered a questionnaire last. What is asked at shelves is no matter of his. */
import type { SurveyAnswer } from '../../src/data/tables/surveyReports.ts';
import { bfrdMSCustomerLastFrequency } from '../../src/data/tables/surveys.ts';
import type { Row } from '../../src/data/tables/table.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

/**
 * One row of the table, typed from its own column definition, so a pushed row has to fit the
 * columns.
 */
type Last = Row<typeof bfrdMSCustomerLastFrequency>;

export default effect((data, { uploaded }) => {
  const last = tableOf<Last>(data, bfrdMSCustomerLastFrequency.name);
  for (const answer of uploaded<SurveyAnswer>('bfruMSReportDetail')) {
    const { CustomerID, LocationID, MSGroupID, MSReportDate } = answer;
    if (LocationID) continue;
    // Rows pushed below are found here by later answers, so one customer and group get one new row
    // however many answers arrive.
    const known = last.find((one) => one.CustomerID === CustomerID && one.MSGroupID === MSGroupID);
    // `LastFrequencyDateOrg` is set on a new row and left alone on a known one. Dates compare as
    // text, and a missing one counts as earliest.
    if (!known)
      last.push({
        MSGroupID,
        CustomerID,
        LastFrequencyDate: MSReportDate,
        LastFrequencyDateOrg: MSReportDate,
      });
    else if ((known.LastFrequencyDate ?? '') < MSReportDate) known.LastFrequencyDate = MSReportDate;
  }
});
