/**
 * Asks a supervisor to approve a restricted operation:
 *
 *   const approval = await showAccessCard(app, 'BRKGPS', { messageCode: 'tooFarFromCustomer' });
 *   if (!approval) return; // nobody approved: the operation does not take place
 */
import type { App } from '../../app.ts';
import type { ACReason } from '../../data/tables/accessCards.ts';

export interface AccessCardDetails {
  /** Tells the salesman what is asked. */
  messageCode: string;
  messageParams?: readonly unknown[];
  IsHaveReasons?: 0 | 1;
  ReasonIsHidden?: 0 | 1;
  /** 0: the dialog cannot be left without an answer. */
  CanExitAC?: 0 | 1;
  CheckOnlineACReasonFirst?: 0 | 1;
  /** The pieces of the request code's parameter, such as an item and its quantity. */
  AcParams?: readonly string[];
  // What the supervisor sees of the request.
  /** The customer. */
  ACCustomField3?: number | string | null;
  ACCustomField4?: number | string | null;
  ACCustomField5?: number | string | null;
  ACCustomField6?: number | string | null;
  ACCustomField8?: number | string | null;
  ACCustomField9?: string | null;
}

export type Reason = Pick<ACReason, 'ReasonUseACID' | `ReasonUseACDescLan${1 | 2 | 3 | 4}`>;

export interface AccessCardAnswer {
  ok: true;
  /** The approval code, which the log of the operation names. */
  ACCode: string;
  ACTransRecord: { ACTransCode: string; ACTransID?: number };
  ReasonList?: readonly Reason[];
  /** Typed freely, instead of those or besides them. */
  CustomReason?: string;
}

/** The approval; nothing when there was none. */
export const showAccessCard = (
  { core }: App,
  operation: string,
  details: AccessCardDetails,
): Promise<AccessCardAnswer | undefined> =>
  core.addPanelModal('tolka-accesscard', {
    ACTransCode: operation,
    ...details,
  });
