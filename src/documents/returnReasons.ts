/** Why goods go back to the vendor: asked for the whole return as the company wants it, and saved with it. */
import type { App } from '../app.ts';
import { namesFrom } from '../base/names.ts';
import { messages } from '../base/translations.ts';
import type { DocumentName } from '../core/product/posting.ts';
import type { UnitItem } from '../core/utils/units.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import type { ACReason, ACTransaction } from '../data/tables/accessCards.ts';
import type { Item } from '../data/tables/items.ts';
import type { ItemStatusReason } from '../data/tables/stock.ts';
import { type Approval, type ApprovalDetails, type Approvals, REASONS } from '../ui/access-card/Approvals.ts';
import type { Check } from '../ui/asking/agree.ts';

messages({
  RTVMsg: [
    'Why do these goods go back?',
    'ما سبب إرجاع هذه البضاعة؟',
    'Pourquoi ces articles repartent-ils ?',
  ],
});

const OPERATION = 'RTVREASON';
const ONE_OF_THE_LIST = 4;

type Ask = (approvals: Approvals, details: ApprovalDetails) => Promise<Approval | undefined>;

const askReasons =
  (HHEntryReasonsMode?: number): Ask =>
  (approvals) =>
    approvals.askReasons(OPERATION, {
      messageCode: 'RTVMsg',
      ...(HHEntryReasonsMode && { HHEntryReasonsMode }),
    });

const askSupervisor =
  (more: ApprovalDetails = {}): Ask =>
  (approvals, details) =>
    approvals.ask(OPERATION, { messageCode: 'RTVMsg', ...details, ...more });

/** By the values of `ReturnToVendorReasonMode`. With others nobody is asked. */
const WAYS: Readonly<Record<number, Ask>> = {
  2: askReasons(),
  3: askSupervisor(),
  4: askReasons(ONE_OF_THE_LIST),
  5: askSupervisor({ HHEntryReasonsMode: ONE_OF_THE_LIST }),
};

/** A line that goes back, as a supervisor sees it. */
interface ReturnedLine {
  item: UnitItem & Pick<Item, 'ItemNumber' | `ItemNameLan${1 | 2 | 3}`>;
  quantity: number;
  reason: Pick<ItemStatusReason, `ItemStatusReasonNameLan${1 | 2 | 3 | 4}`> | undefined;
  /** What tells it from the others. */
  key: string;
}

interface Returned {
  CustomerID: number;
  lines: readonly ReturnedLine[];
  /** What else she sees. */
  about?: object;
}

/**
 * Asks for the reasons as the company wants it. Who has answered is not asked again for the same goods, or fewer; there is more to say when a line
 * grows, or goes back for another reason.
 */
export class ReturnReasons {
  #given: Approval | undefined;
  readonly #app: App;
  readonly #approvals: Approvals;
  readonly #returned: Returned;

  constructor(app: App, approvals: Approvals, returned: Returned) {
    this.#app = app;
    this.#approvals = approvals;
    this.#returned = returned;
  }

  readonly areGiven: Check<object> = () => {
    const ask = WAYS[this.#app.tolka.getSetting('ReturnToVendorReasonMode', 0)];
    return (
      ask && {
        message: 'RTVMsg',
        ask: async () => {
          this.#given = await ask(this.#approvals, this.#details);
          return this.#given !== undefined;
        },
      }
    );
  };

  /** Those of a saved document stay with it, also where the company asks for none any more. */
  get given(): Approval | undefined {
    const approvals = this.#approvals;
    return this.#given ?? approvals.get(OPERATION) ?? approvals.get(OPERATION, REASONS);
  }

  /** The reasons of a saved document count for its correction, as far as that sends no more goods back. */
  async takeUp(tx: Transaction, { VouNumber, VouTypeID }: DocumentName): Promise<void> {
    const operation = await tx.getRecord(OPERATIONS, OPERATION);
    const rows = operation ? await tx.getData(SAVED, operation.ACTransID, VouTypeID, VouNumber) : [];
    if (!operation || rows.length === 0) return;
    const given: Approval = {
      IsUsingAC: rows[0]!.IsUsingAC,
      ACMessage: '',
      ACTransRecord: operation,
      ACCode: '',
      ACRecord: { ACID: rows[0]!.ACID, ACBarcode: '' },
      UserID: rows[0]!.ACUserID,
      IsOnline: rows[0]!.IsOnline,
      ReasonList: rows.filter(({ ReasonUseACID }) => ReasonUseACID !== OWN_WORDS),
      CustomReason: rows.find(({ ReasonUseACID }) => ReasonUseACID === OWN_WORDS)?.ReasonUseACDescLan1 ?? '',
      isSaved: true,
    };
    if (given.IsUsingAC) this.#approvals.add(given, undefined, this.#details);
    else this.#approvals.add(given, REASONS);
  }

  get #details(): ApprovalDetails {
    const { about, CustomerID, lines } = this.#returned;
    const items = lines.map(({ item, quantity, reason }) => ({
      ItemNumber: item.ItemNumber,
      NumberOfUnits: item.NumberOfUnits,
      ItemPackSize12: item.ItemPackSize12,
      ItemPackSize23: item.ItemPackSize23,
      ItemPackSize34: item.ItemPackSize34,
      ...namesFrom(item, 'ItemName'),
      ItemQty: quantity,
      ...namesFrom(reason, 'ItemStatusReasonName', 'Status'),
    }));
    return {
      ACCustomField3: CustomerID,
      covers: Object.fromEntries(lines.map(({ key, quantity }) => [key, quantity])),
      ACCustomField9: JSON.stringify({ ...about, items }),
    };
  }
}

const OPERATIONS = sql<Omit<ACTransaction, 'TransACKey'>, [code: string]>`
  SELECT ACTransID, ACTransCode, IsHaveReasons, HHActionID, ACTransDescLan1, ACTransDescLan2, ACTransDescLan3, ACTransDescLan4
  FROM bfrdACTransaction WHERE ACTransCode = ?`;
const SAVED = sql<ACReason, [operation: number, type: number, number: string]>`
  SELECT * FROM bfruACReason WHERE ACTransID = ? AND ACReasonTransType = ? AND ACReasonTransNumber = ? ORDER BY Id`;
/** The id of what was typed in place of a reason. */
const OWN_WORDS = -1;

/** As rows of `bfruReturnToVendorReason`. */
export const returnReasonRows = ({ VouNumber, VouTypeID }: DocumentName, given: Approval | undefined) =>
  (given?.ReasonList ?? []).map(({ ReasonUseACID }) => ({
    ReasonUseACID,
    ReturnToVendorType: VouTypeID,
    ReturnToVendorNumber: VouNumber,
  }));
