/** What is asked of a supervisor, and what becomes of it. */
import type { ACReason, ACTransaction, AccessCard } from '../../data/tables/accessCards.ts';

/** How much of a matter there is, by names of its own: { discount: 5.17, share: 0.1 }. What is not named is none. */
export type Figures = Readonly<Record<string, number>>;

/** Whether nothing of it goes beyond those other figures. */
export const isWithin = (figures: Figures, others: Figures): boolean =>
  Object.entries(figures).every(([name, value]) => value <= (others[name] ?? 0));

export interface ApprovalDetails {
  /**
   * What an approval is good for later on: so much of it, or less. With 'all' it counts for whatever is asked under the operation; where
   * nothing is said, for the very same question.
   */
  covers?: Figures | 'all';
  /** Tells the salesman what he needs it for. The name of the operation unless said otherwise. */
  messageCode?: string;
  messageParams?: readonly unknown[];
  /** 1: no reasons are asked, even where the operation has some. */
  ReasonIsHidden?: 0 | 1;
  /** How reasons are given here, in place of the company's `HHEntryReasonsMode`. */
  HHEntryReasonsMode?: number;
  /** 0: an online request needs no reason first. */
  CheckOnlineACReasonFirst?: 0 | 1;
  /** What the request code carries, such as an item and its quantity: whole numbers. */
  AcParams?: readonly number[];

  // What the supervisor sees of an online request.
  /** The customer; the visited one unless said otherwise. */
  ACCustomField3?: number | string | null;
  /** The item, or a user. */
  ACCustomField4?: number | string | null;
  /** The kind of the voucher, and its number. */
  ACCustomField5?: number | string | null;
  ACCustomField6?: number | string | null;
  /** An amount; the time of the request unless said otherwise. */
  ACCustomField8?: number | string | null;
  /** The lines or figures concerned, as JSON. */
  ACCustomField9?: string | null;
}

export type ReasonTexts = Pick<ACReason, `ReasonUseACDescLan${1 | 2 | 3 | 4}`>;

export interface Reason extends ReasonTexts {
  ReasonUseACID: number;
  /** Of reasons that are about several customers and days. Each of these has a number of its own. */
  CustomerID?: number;
  RouteDate?: number | string;
  /** Besides the reason. */
  CustomReason?: string;
}

/** An answer, kept by the document that asked for it and saved with it. */
export interface Approval {
  /** 0: reasons alone, which nobody had to approve. */
  IsUsingAC: 0 | 1;
  ACMessage: string;
  ACTransRecord: Omit<ACTransaction, 'TransACKey'>;
  /** By which the log of the day names it. It may hold the key of the supervisor, so no screen shows it. */
  ACCode: string;
  /** The card that was used, if any. */
  ACRecord: Pick<AccessCard, 'ACID' | 'ACBarcode'>;
  /** The supervisor, when it was his code. */
  UserID: number | null;
  /** 1 for a supervisor's code, typed or received. */
  IsOnline: 0 | 1;
  ReasonList: readonly Reason[];
  /** Typed freely, in place of those or besides them. */
  CustomReason: string;
  /** What it was given for. */
  asked?: { question: string; figures: Figures };
  /** It stands with its document already. */
  isSaved?: true;
}
