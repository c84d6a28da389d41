/** Keeps the approvals of an operation, in the transaction of its rows: who allowed what, and for which reasons. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Transaction } from '../../data/database/types.ts';
import type { ACReason } from '../../data/tables/accessCards.ts';
import type { AccessCardAnswer, Reason } from './showAccessCard.ts';

/**
 * Each answer is saved under a number of its own from ACREASON. The answers are handled strictly
 * one after another, so that the number for the second is asked for only once the increment for
 * the first is through. The increments and the rows go through the caller's transaction.
 */
export async function saveAccessCard(
  app: App,
  tx: Transaction,
  answers: Iterable<AccessCardAnswer>,
): Promise<void> {
  for (const answer of answers) {
    const numbered = await app.tolka.getOwnerVou(tx, 'ACREASON');
    // The salesman's work goes on in a company that does not number approvals.
    if (!numbered.ok) continue;
    const { VouNumber, VouTypeID, CurrentSerial } = numbered.vou;
    await app.tolka.incOwnerVou(tx, numbered.vou);
    const approval = {
      ...circumstances(app, tx),
      ACReasonNumber: VouNumber,
      ACReasonType: VouTypeID,
      ACReasonSerial: CurrentSerial,
      ACTransID: answer.ACTransRecord.ACTransID ?? 0,
    };
    // The rows of one answer share their number and circumstances and differ only in the reason
    // columns.
    const rows = reasonsOf(answer).map((reason): ACReason => ({ ...approval, ...reason }));
    await tx.insertData({ bfruACReason: rows });
  }
}

/** Each approval leaves at least one row, also where no reason is asked. */
function reasonsOf({ ReasonList = [], CustomReason = '' }: AccessCardAnswer): Reason[] {
  // The five columns are picked by name, since the caller spreads the result into a table row and
  // would carry along whatever else a reason object holds.
  const chosen = ReasonList.map((reason) => ({
    ReasonUseACID: reason.ReasonUseACID,
    ReasonUseACDescLan1: reason.ReasonUseACDescLan1,
    ReasonUseACDescLan2: reason.ReasonUseACDescLan2,
    ReasonUseACDescLan3: reason.ReasonUseACDescLan3,
    ReasonUseACDescLan4: reason.ReasonUseACDescLan4,
  }));
  const inOwnWords: Reason = {
    ReasonUseACID: -1,
    ReasonUseACDescLan1: CustomReason,
    ReasonUseACDescLan2: CustomReason,
    ReasonUseACDescLan3: CustomReason,
    ReasonUseACDescLan4: CustomReason,
  };
  // Two chosen reasons and a text give three rows, two reasons without a text give two. With
  // neither, the one row has the ID -1 and empty descriptions.
  return CustomReason || chosen.length === 0 ? [...chosen, inOwnWords] : chosen;
}

function circumstances({ action, core, utils }: App, tx: Transaction) {
  const { hhLogSerial, LogJourneyID, LogVisitID, VisitCustomerID } = action.getLogState(tx);
  // Both dates below come from this one reading of the clock, so they cannot fall on different
  // sides of midnight.
  const now = core.getDate();
  return {
    HHLogSerial: hhLogSerial,
    HHUserID: core.getIntSetting('HHUserID', 0),
    RouteID: core.getIntSetting('RouteID', 0),
    TodayRouteID: core.getIntSetting('TodayRouteID', 0),
    CustomerID: VisitCustomerID,
    HHLogJourneyNo: LogJourneyID,
    HHLogVisitNo: LogVisitID,
    IsUsingAC: 1 as const,
    ACID: 0,
    ACReasonTransNumber: null,
    ACReasonTransType: null,
    ACReasonTransDate: null,
    ACReasonDate: toTolkaString(now),
    ACUserID: null,
    ACParameter: null,
    ACReasonTransFiscDate: null,
    ACReasonFiscDate: toTolkaString(utils.toFiscDate(now)),
    IsOnline: 0 as const,
  };
}
