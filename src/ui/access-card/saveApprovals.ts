/** Approvals as rows: one for each reason, and at least one for each approval, under numbers of their own. */
import type { App } from '../../app.ts';
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { ACReason } from '../../data/tables/accessCards.ts';
import type { Approval, Reason } from './approval.ts';

/** What something was allowed for. */
export interface ApprovedDocument {
  /**
   * Goes into ACReasonTransType, beside the number in ACReasonTransNumber.
   */
  type: number;
  number: string;
  /** In its 17 digits. */
  date: string;
}

/**
 * Each approval starts with a number of its own, and further numbers follow only where its reasons
 * change to another customer or day. All rows of an approval are collected first and inserted
 * together at the end of its turn.
 */
export async function saveApprovals(
  app: App,
  tx: Transaction,
  approvals: readonly Approval[],
  document?: ApprovedDocument,
): Promise<void> {
  const { sync, tolka } = app;
  // Worked out once before the loop, so all approvals of a call carry the same time, visit and
  // document.
  const common = { ...circumstances(app, tx), ...documentColumns(app, document) };
  for (const approval of approvals) {
    const numbered = await tolka.getOwnerVou(tx, 'ACREASON');
    if (!numbered.ok) {
      // The salesman's work goes on in a company that does not number approvals. But somebody should hear of it.
      const { ACTransCode } = approval.ACTransRecord;
      sync.insertSyncException({
        HHExceptionFunction: 'saveAccessCard',
        HHExceptionMessage: numbered.message,
        HHExceptionTrack: `The approval of ${ACTransCode} for ${document?.number ?? 'no document'} was not kept`,
      });
      continue;
    }
    await tolka.incOwnerVou(tx, numbered.vou);

    const given = { ...common, ...approvalColumns(app, tx, approval) };
    const rows: ACReason[] = [];
    // This one moves on with the reasons, while `numbered.vou` stays the first number, which the
    // approval's own text needs below.
    let { vou } = numbered;
    let before: Reason | undefined;
    for (const reason of approval.ReasonList) {
      // Only neighbours are compared. Customers 5, 5, 7 take two numbers, but 5, 7, 5 take three,
      // so the order of the list matters. A reason without a customer, or a date that follows
      // none, starts no new number.
      if (before && isAboutAnother(before, reason)) {
        // The next number is derived from the present one, then counted up in the transaction like
        // the first.
        vou = tolka.getNextOwnerVou(vou);
        await tolka.incOwnerVou(tx, vou);
      }
      // A reason without a customer, or with 0, falls back to the visited one. CustomerID has to
      // come last, since `given` brings one along too.
      const about = { ...given, ...numberColumns(vou), CustomerID: reason.CustomerID || common.CustomerID };
      rows.push({ ...about, ...reasonColumns(reason) });
      // A text typed for a single reason becomes a second row under the same number and customer.
      if (reason.CustomReason) rows.push({ ...about, ...inOwnWords(reason.CustomReason) });
      before = reason;
    }
    // The text for the whole approval stands under the first number and the visited customer, even
    // if `vou` has moved on. Without reasons and text, a supervisor's approval still leaves one
    // row, with -1 and an empty text, while one with IsUsingAC 0 leaves none.
    if (approval.CustomReason || (approval.IsUsingAC && rows.length === 0)) {
      rows.push({ ...given, ...numberColumns(numbered.vou), ...inOwnWords(approval.CustomReason) });
    }
    await tx.insertData({ bfruACReason: rows });
  }
}

/** Reasons for several customers and days are told apart by their numbers. */
const isAboutAnother = (before: Reason, { CustomerID, RouteDate }: Reason): boolean =>
  !!before.CustomerID &&
  (CustomerID !== before.CustomerID || (!!before.RouteDate && RouteDate !== before.RouteDate));

// The columns --------------------------------------------------------------------------------------------------------

function circumstances({ action, core, utils }: App, tx: Transaction) {
  const { LogJourneyID, LogVisitID, VisitCustomerID } = action.getLogState(tx);
  const now = core.getDate();
  return {
    HHUserID: core.getIntSetting('HHUserID', 0),
    RouteID: core.getIntSetting('RouteID', 0),
    TodayRouteID: core.getIntSetting('TodayRouteID', 0),
    CustomerID: VisitCustomerID,
    HHLogJourneyNo: LogJourneyID,
    HHLogVisitNo: LogVisitID,
    ACReasonDate: toTolkaString(now),
    ACReasonFiscDate: toTolkaString(utils.toFiscDate(now)),
  };
}

function documentColumns({ utils }: App, document?: ApprovedDocument) {
  // Without a readable date both date columns become null, while the number and type of a given
  // document are kept.
  const date = toTolkaDate(document?.date);
  return {
    ACReasonTransNumber: document?.number ?? null,
    ACReasonTransType: document?.type ?? null,
    ACReasonTransDate: date ? toTolkaString(date) : null,
    ACReasonTransFiscDate: date ? toTolkaString(utils.toFiscDate(date)) : null,
  };
}

/**
 * With IsUsingAC 0 nobody approved, so the user is -1 and the parameter an empty text instead of
 * null. The log serial is 0 for an operation without HHActionID, and ACID is 0 for one without
 * reasons.
 */
function approvalColumns({ action }: App, tx: Transaction, approval: Approval) {
  const { ACRecord, ACTransRecord, IsOnline, IsUsingAC, UserID } = approval;
  const { ACTransID, HHActionID, IsHaveReasons } = ACTransRecord;
  return {
    ACTransID,
    HHLogSerial: HHActionID ? action.getLogState(tx).hhLogSerial : 0,
    IsUsingAC,
    ACID: IsHaveReasons ? ACRecord.ACID : 0,
    ACUserID: IsUsingAC ? UserID : -1,
    ACParameter: IsUsingAC ? null : '',
    IsOnline,
  };
}

const numberColumns = ({ CurrentSerial, VouNumber, VouTypeID }: NumberedVoucher) => ({
  ACReasonNumber: VouNumber,
  ACReasonType: VouTypeID,
  ACReasonSerial: CurrentSerial,
});

/**
 * CustomerID, RouteDate and CustomReason are left out on purpose, as `saveApprovals` deals with
 * them itself.
 */
const reasonColumns = (reason: Reason) => ({
  ReasonUseACID: reason.ReasonUseACID,
  ReasonUseACDescLan1: reason.ReasonUseACDescLan1,
  ReasonUseACDescLan2: reason.ReasonUseACDescLan2,
  ReasonUseACDescLan3: reason.ReasonUseACDescLan3,
  ReasonUseACDescLan4: reason.ReasonUseACDescLan4,
});

const inOwnWords = (text: string) => ({
  ReasonUseACID: -1,
  ReasonUseACDescLan1: text,
  ReasonUseACDescLan2: text,
  ReasonUseACDescLan3: text,
  ReasonUseACDescLan4: text,
});
