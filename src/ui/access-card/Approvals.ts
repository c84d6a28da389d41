/**
 * The approvals of one open document: who allowed what for it, and why.
 *
 *   readonly approvals = new Approvals(this.app);
 *
 *   const approval = await this.approvals.ask('BONUSQTY', { covers: { BonusQty: 3 } }, line.ItemID);
 *   if (!approval) return false; // nobody allowed it, and the user knows
 *
 *   await this.approvals.save(tx, { type: vou.VouTypeID, number: vou.VouNumber, date: save.date });
 *
 * A supervisor has allowed what she was asked for, or less of it. That is not asked again for the same document; more is.
 */
import type { App } from '../../app.ts';
import { toTolkaDate, toTolkaString } from '../../base/dates.ts';
import { namesFrom } from '../../base/names.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { ACReason, ACTransaction, AccessCard } from '../../data/tables/accessCards.ts';

// What is asked, and answered ------------------------------------------------------------------------------------------

/** How much is asked for, by names of the asker: { discount: 5.17, share: 0.1 }. What is not named is none. */
export type Figures = Readonly<Record<string, number>>;

/** Whether no figure goes beyond that of the others. */
const isWithin = (figures: Figures, others: Figures): boolean =>
  Object.entries(figures).every(([name, value]) => value <= (others[name] ?? 0));

/** What a supervisor is asked for. */
export interface ApprovalDetails {
  /**
   * What an approval is good for later on: so much of it, or less. With 'all' it counts for whatever is asked under the operation; where
   * nothing is said, for the very same question.
   */
  covers?: Figures | 'all';
  /** Tells the salesman what he needs it for. The name of the operation unless said otherwise. */
  messageCode?: string;
  messageParams?: readonly unknown[];
  /**
   * Whether she is told why, where the operation has reasons to choose from. Always unless said otherwise; with 'ifWanted' only in companies that want
   * reasons for whatever is taken back (`MustSelectCancelVouReason`).
   */
  reasons?: 'ifWanted' | 'never';
  /** How reasons are given here, in place of the company's `HHEntryReasonsMode`. */
  HHEntryReasonsMode?: number;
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

type ReasonTexts = Pick<ACReason, `ReasonUseACDescLan${1 | 2 | 3 | 4}`>;

/** Why something was done. */
export interface Reason extends ReasonTexts {
  ReasonUseACID: number;
  /** Whom and which day it is about, where there are several. Each of these has a number of its own. */
  CustomerID?: number;
  RouteDate?: number | string;
  /** Besides the reason. */
  CustomReason?: string;
}

/** The answer of a supervisor, kept by the document that asked for it and saved with it. */
export interface Approval {
  /** 0: reasons alone, which nobody had to approve. */
  IsUsingAC: 0 | 1;
  ACMessage: string;
  ACTransRecord: Omit<ACTransaction, 'TransACKey'>;
  /** The code by which the log of the day names it. It may hold the key of the supervisor, so no screen shows it. */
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
  /** True once it stands with its document. */
  isSaved?: true;
}

/** A reason to tick. */
export type ReasonRow = Reason & { Checked: 0 | 1 };

/** How reasons alone are asked for. */
export interface ReasonDetails {
  /** Tells the salesman what the reasons are for. The name of the operation unless said otherwise. */
  messageCode?: string;
  /** How they are given here, in place of the company's `HHEntryReasonsMode`: with 4 one of the list. */
  HHEntryReasonsMode?: number;
  /** Reasons to start from, with their marks; the operation's own unless said otherwise. */
  reasonList?: readonly ReasonRow[];
  customReason?: string;
}

// The approvals of a document ------------------------------------------------------------------------------------------

/** Approvals by what they are for. Plain data, for what outlives a killed app. */
export type Held = readonly (readonly [key: string, Approval])[];

const keyOf = (operation: string, item?: number | string): string =>
  item === undefined ? operation : `${operation} ${item}`;
/** Stands in the place of the item where reasons alone were asked for: some operations need them besides an approval. */
export const REASONS = 'reasons';

type Asked = NonNullable<Approval['asked']>;

/** What an approval is good for later. Figures are those of a customer; without them all that the supervisor sees has to be the same. */
function askedFor({ covers, ...details }: ApprovalDetails): Asked {
  if (covers === 'all') return { question: '', figures: {} };
  return covers
    ? { question: `${details.ACCustomField3}`, figures: covers }
    : { question: JSON.stringify(details), figures: {} };
}

const isCovered = (asked: Asked, by: Asked | undefined): boolean =>
  asked.question === by?.question && isWithin(asked.figures, by.figures);

export class Approvals {
  #app: App;
  #held: Held;
  onChange: () => void = () => {};

  constructor(app: App, held: Held = []) {
    this.#app = app;
    this.#held = held;
  }

  get held(): Held {
    return this.#held;
  }
  /** Goes on with these alone: those of a killed app, or none for another document. */
  restore(held: Held = []): void {
    this.#held = held;
    this.onChange();
  }

  /** The same, for whoever goes on with them after they were saved. */
  get saved(): Held {
    return this.#held.map(([key, approval]) => [key, { ...approval, isSaved: true }]);
  }

  /** How the log of the day names who allowed it: by the first of them. */
  get code(): string | null {
    return this.held[0]?.[1].ACCode ?? null;
  }

  /** The last one under the operation, however much it covers. */
  get(operation: string, item?: number | string): Approval | undefined {
    return this.#find(operation, item);
  }

  /** Whether one of them is good for so much. */
  covers(operation: string, figures: Figures): boolean {
    return (
      this.#find(operation, undefined, ({ asked }) => isWithin(figures, asked?.figures ?? {})) !== undefined
    );
  }

  #find(
    operation: string,
    item: number | string | undefined,
    fits: (approval: Approval) => boolean = () => true,
  ): Approval | undefined {
    const key = keyOf(operation, item);
    return this.#held.findLast(([other, approval]) => other === key && fits(approval))?.[1];
  }

  /** The approval that covers it, else that of a supervisor. With an item, such as a line's, it counts for that alone. */
  async ask(
    operation: string,
    details: ApprovalDetails = {},
    item?: number | string,
  ): Promise<Approval | undefined> {
    const { core } = this.#app;
    const config = {
      ACCustomField3: core.getIntSetting('VisitCustomerID', 0) || null,
      ACCustomField4: item ?? null,
      ...details,
    };
    const asked = askedFor(config);
    const held = this.#find(
      operation,
      item,
      (approval) => details.covers === 'all' || isCovered(asked, approval.asked),
    );
    if (held) return held;
    const approval = await core.addPanelModal('tolka-accesscard', { ...config, ACTransCode: operation });
    return approval && this.add(approval, item, config);
  }

  /** Asks for reasons alone, which nobody has to approve. They are saved with the approvals. */
  async askReasons(operation: string, details: ReasonDetails = {}): Promise<Approval | undefined> {
    const held = this.get(operation, REASONS);
    if (held) return held;
    const { core } = this.#app;
    const reasons = await core.addPanelModal('tolka-accesscardreason', {
      ACTransCode: operation,
      ...details,
    });
    return reasons && this.add(reasons, REASONS);
  }

  hasReasons(operation: string): boolean {
    return this.get(operation, REASONS) !== undefined;
  }

  /** Takes an approval that came in another way. One that allows no more than the new one has had its time. */
  add(given: Approval, item?: number | string, details?: ApprovalDetails): Approval {
    const approval = details ? { ...given, asked: askedFor(details) } : given;
    const key = keyOf(approval.ACTransRecord.ACTransCode, item);
    const others = this.#held.filter(
      ([other, { asked }]) => other !== key || (asked && approval.asked && !isCovered(asked, approval.asked)),
    );
    this.#held = [...others, [key, approval]];
    this.onChange();
    return approval;
  }

  /** Writes who allowed what, in the transaction of the document that it was for. Some operations have none. */
  save(tx: Transaction, document?: ApprovedDocument): Promise<void> {
    const approvals = this.#held.map(([, approval]) => approval).filter(({ isSaved }) => !isSaved);
    return writeApprovals(this.#app, tx, approvals, document);
  }
}

// Their rows -----------------------------------------------------------------------------------------------------------

/** The document that something was allowed for. */
interface ApprovedDocument {
  type: number;
  number: string;
  /** A text of 17 digits. */
  date: string;
}

/** One row for each reason, and at least one for each approval, under numbers of their own. */
async function writeApprovals(
  app: App,
  tx: Transaction,
  approvals: readonly Approval[],
  document?: ApprovedDocument,
): Promise<void> {
  const { sync, tolka } = app;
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
    let { vou } = numbered;
    let before: Reason | undefined;
    for (const reason of approval.ReasonList) {
      if (before && isAboutAnother(before, reason)) {
        vou = tolka.getNextOwnerVou(vou);
        await tolka.incOwnerVou(tx, vou);
      }
      const about = { ...given, ...numberColumns(vou), CustomerID: reason.CustomerID || common.CustomerID };
      rows.push({ ...about, ...reasonColumns(reason) });
      if (reason.CustomReason) rows.push({ ...about, ...inOwnWords(reason.CustomReason) });
      before = reason;
    }
    if (approval.CustomReason || (approval.IsUsingAC && rows.length === 0)) {
      rows.push({ ...given, ...numberColumns(numbered.vou), ...inOwnWords(approval.CustomReason) });
    }
    await tx.insertData({ bfruACReason: rows });
  }
}

/** Whether a reason needs another number: those for several customers and days are told apart by it. */
const isAboutAnother = (before: Reason, { CustomerID, RouteDate }: Reason): boolean =>
  !!before.CustomerID &&
  (CustomerID !== before.CustomerID || (!!before.RouteDate && RouteDate !== before.RouteDate));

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
  const date = toTolkaDate(document?.date);
  return {
    ACReasonTransNumber: document?.number ?? null,
    ACReasonTransType: document?.type ?? null,
    ACReasonTransDate: date ? toTolkaString(date) : null,
    ACReasonTransFiscDate: date ? toTolkaString(utils.toFiscDate(date)) : null,
  };
}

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

const reasonColumns = (reason: Reason) => ({
  ReasonUseACID: reason.ReasonUseACID,
  ...namesFrom(reason, 'ReasonUseACDesc'),
});

const inOwnWords = (text: string) => ({
  ReasonUseACID: -1,
  ReasonUseACDescLan1: text,
  ReasonUseACDescLan2: text,
  ReasonUseACDescLan3: text,
  ReasonUseACDescLan4: text,
});
