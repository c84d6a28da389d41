/**
 * The checks of a customer's shop, a row each. What they have alike does `ShopCheckController`, which the screen of each of them extends;
 * what is looked at, and how it is entered, is the matter of that screen.
 */
import type { App } from '../app.ts';
import type { NumberedVoucher } from '../core/numbering/numbering.ts';
import type { madeInVisit } from '../core/product/saveDocument.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { type Statement, sql } from '../data/sql.ts';
import { IS_ONLY_HERE, isOwn } from '../data/sync/upload/queries.ts';
import type { customerStamps } from '../data/tables/customerStamps.ts';
import type { VoucherCode } from '../data/tables/vouchers.ts';
import type { HeldBack } from '../documents/heldBack.ts';

/** Columns of its header, which stay when it is corrected. */
type MadeInVisit = ReturnType<typeof madeInVisit>;

/** A check as it is saved. */
export interface SavedCheck {
  vou: NumberedVoucher;
  CustomerID: number;
  /** When it was made, and the business date of that. */
  date: string;
  fiscDate: string;
  madeBy: MadeInVisit;
}

/** What is known of a saved check that the company has not got yet. */
export interface CorrectedCheck extends MadeInVisit {
  CustomerID: number;
  type: number;
  number: string;
  serial: number;
  date: string;
  fiscDate: string;
  note: string | null;
}

/** How a saved check is found again. */
interface Corrections {
  /** Its columns begin with this name, and so do the keys of what the screen is opened with: `PricingNumber`. */
  name: string;
  header: Statement<CorrectedCheck, [type: number, number: string]>;
  /** The last one of a day at a customer. */
  latest: Statement<CorrectedCheck, [customerId: number, day: string]>;
  /** Its rows, by the tables where they are. */
  rows: readonly (readonly [table: string, Statement<SavedLine, [type: number, number: string]>])[];
}

/** What a row is about, where it is one of a list of items. */
export interface SavedLine {
  ItemID?: number | null;
  /** Tells fixtures of one kind apart. */
  ItemBatch?: string;
}

const corrections = (name: string, ...tables: string[]): Corrections =>
  correctionsOf(name, 'JourneyNo, VisitNo', tables);

/** The headers of documents that are no checks alone name the visit otherwise. */
function correctionsOf(name: string, visit: string, tables: readonly string[]): Corrections {
  const open = `
    SELECT ${name}Type AS type, ${name}Number AS number, ${name}Serial AS serial, ${name}Note AS note, CustomerID,
      ${name}Date AS date, ${name}FiscDate AS fiscDate, YearID, HHUserID, VanID, RouteID, TodayRouteID, ${visit}
    FROM bfru${name}Header WHERE ${name}StatusID = 'A' AND ${IS_ONLY_HERE} AND ${isOwn()}`;
  return {
    name,
    header: sql`${open} AND ${name}Type = ? AND ${name}Number = ?`,
    latest: sql`${open} AND CustomerID = ? AND substr(${name}Date, 1, 8) = ? ORDER BY ${name}Date DESC, Id DESC LIMIT 1`,
    rows: [`bfru${name}Header`, ...tables].map((table) => [
      table,
      sql`SELECT * FROM ${table} WHERE ${name}Type = ? AND ${name}Number = ?`,
    ]),
  };
}

type Log = (
  action: App['action'],
  tx: Transaction,
  check: SavedCheck & { isNew: boolean },
) => ReturnType<typeof action.insertUserLog>;

/** A setting of the customer's own says whether it is made at all: 2 never, 3 when a supervisor allows it. */
interface Permission {
  setting: string;
  refusal: string;
  /** The operation with which she allows it. Its name is the message, too. */
  approval: string;
}

interface ShopCheck {
  /** Its entry of the menu. */
  menuCode: string;
  heldBack?: HeldBack;
  permission?: Permission;
  /** Whether customers who are not on today's route may be left out of it. */
  isForRoute?: true;
  /**
   * The setting whose 1 wants one a day at a customer, with what holds where the company has not said. Today's is opened again until the company
   * has it.
   */
  onceADay?: readonly [setting: string, otherwise: 0 | 1];
  /** The last question, with what was found. */
  question: string;
  /** Who leaves it is asked this: when he has entered something, or in any case. */
  leaving: string;
  asksAlways?: true;
  /** Tells when it was last made at the customer, where that is asked before he is left. */
  stamp?: keyof typeof customerStamps;
  /** Its step in the activity log. */
  log: Log;
  /** Its correction is no step of its own. */
  isLoggedOnce?: true;
  /** Where it can be corrected until the company has it. */
  corrections?: Corrections;
}

/** A step that has only a number. */
const stepOf =
  (HHActionID: number): Log =>
  (action, tx, { CustomerID, date, vou }) =>
    action.insertUserLog(tx, {
      HHActionID,
      HHLogCustomCharField1: String(CustomerID),
      HHLogTransNumber: vou.VouNumber,
      HHLogTransType: vou.VouTypeID,
      HHLogTransDate: date,
    });

export const shopChecks = {
  EXPIRYDAMAGE: {
    menuCode: 'merch-expirydamagetracking',
    question: 'ConfirmExpiryDamageMessage',
    leaving: 'CancelExpiryDamage',
    asksAlways: true,
    stamp: '_LastExpiryDate',
    log: stepOf(93),
  },
  FIXTURECHECK: {
    menuCode: 'merch-fixturecheck',
    heldBack: {
      by: ['RestrictionFixtureCheck'],
      approval: 'ALLOWFIXCHK',
      everywhere: 'ActivateFixtureTracking',
      messages: {
        note: 'CustomerNoteRestrictionFixture',
        company: 'OwnerRestrictionFixture',
        customer: 'CustomerRestrictionFixture',
      },
    },
    isForRoute: true,
    onceADay: ['FixtureCheckDailyFrequency', 1],
    question: 'ConfrimFixtureCheck',
    leaving: 'CancelFixtureCheck',
    stamp: '_LastFixtureCheckDate',
    log: (action, tx, { CustomerID, date, isNew, vou }) =>
      action.onConfirmFixtureCheck(tx, vou.VouTypeID, vou.VouNumber, date, isNew, CustomerID),
    corrections: corrections('FixtureCheck', 'bfruFixtureCheckDetail'),
  },
  FIXTUREREQ: {
    menuCode: 'merch-fixturerequest',
    permission: {
      setting: 'AllowMakeFixtureRequestInMobile',
      refusal: 'CannotMakeFixtureRequest',
      approval: 'ALLWMAKEFIXREQ',
    },
    question: 'ConfirmFixtureRequest',
    leaving: 'CancelFixtureRequest',
    log: (action, tx, { CustomerID, date, isNew, vou }) =>
      action.onConfirmFixtureRequest(tx, vou.VouTypeID, vou.VouNumber, date, isNew, CustomerID),
    corrections: corrections('FixtureRequest', 'bfruFixtureRequestDetail'),
  },
  PRICING: {
    menuCode: 'merch-pricing',
    heldBack: { by: ['RestrictionPricing'], approval: 'ALLOWPRICING' },
    question: 'ConfirmPricing',
    leaving: 'CancelPricing',
    stamp: '_LastPricingDate',
    log: (action, tx, { CustomerID, date, vou }) =>
      action.onConfirmPricing(tx, vou.VouTypeID, vou.VouNumber, date, CustomerID),
    corrections: corrections('Pricing', 'bfruPricingDetail', 'bfruPricingCategoryDetail'),
  },
  SHELVING: {
    menuCode: 'merch-shelving',
    heldBack: {
      by: ['RestrictionShelving'],
      approval: 'ALLOWSHEVING',
      everywhere: 'ActivateShelving',
      messages: {
        note: 'CustomerNoteRestrictionShelving',
        company: 'OwnerRestrictionShelving',
        customer: 'CustomerRestrictionShelving',
      },
    },
    isForRoute: true,
    onceADay: ['ShelvingDailyFrequency', 0],
    question: 'ConfirmedShelving',
    leaving: 'CancelShelving',
    stamp: '_LastShelvingDate',
    log: stepOf(24),
    isLoggedOnce: true,
    corrections: corrections('Shelving', 'bfruShelvingDetail'),
  },
  RETURNTOVENDOR: {
    menuCode: 'merch-returntovendor',
    question: 'ConfirmRTV',
    leaving: 'CancelRTV',
    log: (action, tx, { CustomerID, date, isNew, vou }) =>
      action.onCreateRTV(tx, vou.VouNumber, vou.VouTypeID, date, isNew, CustomerID),
    corrections: correctionsOf('ReturnToVendor', 'HHLogJourneyNo AS JourneyNo, HHLogVisitNo AS VisitNo', [
      'bfruReturnToVendorDetail',
      'bfruReturnToVendorStatusReasonDetail',
      'bfruReturnToVendorReason',
    ]),
  },
} satisfies Partial<Record<VoucherCode, ShopCheck>>;
export type ShopCheckCode = keyof typeof shopChecks;

export const shopCheckOf = (code: ShopCheckCode): ShopCheck => shopChecks[code];
