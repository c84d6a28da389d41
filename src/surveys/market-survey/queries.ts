import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import type { SurveyReport } from '../../data/tables/surveyReports.ts';

const REPORTS = sql<SurveyReport, [customerId: number, groupId: number]>`
  SELECT h.* FROM bfruMSReportHeader h
  WHERE h.CustomerID = ? AND h.LocationID IS NULL AND h.MSReportStatusID = 'A' AND ${isOwn('h.')}
    AND EXISTS (SELECT 1 FROM bfruMSReportDetail d
      WHERE d.MSReportType = h.MSReportType AND d.MSReportNumber = h.MSReportNumber AND d.MSGroupID = ?)
  ORDER BY h.MSReportDate DESC, h.Id DESC`;

/** What a customer has answered to a questionnaire, as far as this device has it. */
export const readReports = (tx: Transaction, customerId: number, groupId: number): Promise<SurveyReport[]> =>
  tx.getData(REPORTS, customerId, groupId);

const OWNER_OF = sql<
  { ToOwnerID: number },
  [user: number]
>`SELECT ToOwnerID FROM bfrdExceptionToOwner WHERE ToUserID = ?`;

/** The salesman whom a task is about. */
export const ownerOfUser = async (tx: Transaction, user: number | null): Promise<number | null> =>
  (user && (await tx.getRecord(OWNER_OF, user))?.ToOwnerID) || null;
