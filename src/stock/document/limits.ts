/**
 * What a van may hold, and what its salesman may answer for. Each document names those limits that it weighs, in this order. What goes beyond
 * one a supervisor can allow.
 */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { toTolkaString } from '../../base/dates.ts';
import { messages } from '../../base/translations.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { VanSize } from '../../core/product/routeAndVan.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { LEFT_TO_PAY } from '../../data/tables/customers.ts';
import type { Owner } from '../../data/tables/owner.ts';
import { PreparedKind } from '../../data/tables/preparedLoads.ts';
import type { Check } from '../../ui/asking/agree.ts';
import { salesmanCredit } from '../../ui/payment/customerStanding.ts';
import { comprehensiveObjection, creditObjection } from '../../ui/payment/salesmanLimits.ts';
import { cashObjection, readUnsettled, type Unsettled, unpaidObjection } from '../../ui/payment/unsettled.ts';
import type { StockItem } from './queries.ts';

// Of one item ---------------------------------------------------------------------------------------------------------

/** A quantity that is about to be entered, and the number of its document. */
export interface LoadedQuantity {
  app: App;
  line: StockItem;
  value: number;
  vou: { VouTypeID: number; VouNumber: string };
}

/** With it the van would hold so much. */
const heldWith = ({ line, value }: LoadedQuantity): number => line.VanQty + value;

const approvalFor = (entry: LoadedQuantity, off: number) => ({
  covers: { off },
  details: {
    ACCustomField5: entry.vou.VouTypeID,
    ACCustomField6: entry.vou.VouNumber,
    ACCustomField8: heldWith(entry),
  },
});

/** Also of what the van would have none. */
export const isMinimumHeld: Check<LoadedQuantity> = (entry) => {
  const { app, line } = entry;
  const held = heldWith(entry);
  if (held >= line.MinQty) return undefined;
  return {
    message: 'QtyLessMin',
    params: [app.core.lan(line, 'ItemName'), app.utils.unitText(line, line.MinQty)],
    approval: 'EXDMINQTY',
    ...approvalFor(entry, line.MinQty - held),
  };
};

/** What is left out altogether is no matter of a single quantity. */
export const isAboveMinimum: Check<LoadedQuantity> = (entry) =>
  heldWith(entry) > 0 ? isMinimumHeld(entry) : undefined;

const NO_LIMIT = -1;

export const isBelowMaximum: Check<LoadedQuantity> = (entry) => {
  const { app, line } = entry;
  const held = heldWith(entry);
  if (held <= 0 || line.MaxQty === NO_LIMIT || held <= line.MaxQty) return undefined;
  return {
    message: 'QtyOverMax',
    params: [app.core.lan(line, 'ItemName'), app.utils.unitText(line, line.MaxQty)],
    approval: 'EXDMAXQTY',
    ...approvalFor(entry, held - line.MaxQty),
  };
};

// Of the whole van ----------------------------------------------------------------------------------------------------

/** How the van and its salesman stand before the document. */
export interface VanStanding extends VanSize, Unsettled {
  owner: Owner | undefined;
  /** The room in the van; nothing where the company has not said. */
  VanCapacity: number | null;
  /** What his customers owe, and how much of that is due. */
  outstanding: number;
  due: number;
  /** What he may still be owed himself. */
  CurrentOwnerCreditLimitValue: number;
  /** What the warehouse prepares for him, by the items' ids, and what that is worth. */
  onTheWay: ReadonlyMap<number, number>;
  onTheWayValue: number;
}

const ON_THE_WAY = sql<{ ItemID: number; Qty: number; Value: number }, [classId: number, kind: number]>`
  SELECT d.ItemID, SUM(d.StockIOItemQty) AS Qty, SUM(d.StockIOItemQty * MAX(coalesce(p.PListSellPrice1, 0), 0)) AS Value
  FROM bfrdStockIOHeader h JOIN bfrdStockIODetail d ON d.StockIOType = h.StockIOType AND d.StockIONumber = h.StockIONumber
  LEFT JOIN bfrdPriceList p ON p.ItemID = d.ItemID AND p.ClassID = ?1
  WHERE h.StockIOType = ?2 AND h.StockIOStatusID NOT IN ('A', 'C') GROUP BY d.ItemID`;

type Owed = Pick<VanStanding, 'outstanding' | 'due' | 'VanCapacity'>;
const STANDING = sql<Owed, [vanId: number, now: string]>`
  SELECT total(${LEFT_TO_PAY}) AS outstanding, total(iif(InvoiceDueDate <= ?2, ${LEFT_TO_PAY}, 0)) AS due,
    (SELECT VanSize FROM bfrdOwnerVan WHERE VanID = ?1) AS VanCapacity
  FROM bfrdInvoiceAging`;

export async function readVanStanding(app: App, tx: Transaction): Promise<VanStanding> {
  const { core, tolka } = app;
  const [size, owner, standing, unsettled, credit, onTheWay] = await Promise.all([
    tolka.getCurrentVanSize(tx),
    tolka.getOwner(tx),
    tx.getRecord(STANDING, core.getIntSetting('VanID', 0), toTolkaString(core.getDate())),
    readUnsettled(app, tx),
    salesmanCredit(app, tx),
    tx.getData(ON_THE_WAY, tolka.getSetting('VanStockValClass', 0), PreparedKind.load),
  ]);
  return {
    ...size,
    ...standing!,
    ...unsettled,
    owner,
    CurrentOwnerCreditLimitValue: credit,
    onTheWay: new Map(onTheWay.map(({ ItemID, Qty }) => [ItemID, Qty])),
    onTheWayValue: sumOf(onTheWay, ({ Value }) => Value),
  };
}

/** A document that brings goods into the van, as it is about to be saved. */
export interface LoadDraft {
  app: App;
  vou: NumberedVoucher;
  van: VanStanding;
  /** What its goods are worth, and the room that they take. */
  OrderStockValue: number;
  OrderStockSize: number;
}

/** The values of `AllowExceedMaxStockVal`: beside the goods of the van, or beside what comes later as well. Others limit nothing. */
const Beside = { van: 0, requests: 2 };

const documentOf = ({ vou }: LoadDraft) => ({
  ACCustomField4: vou.VouNumber,
  ACCustomField5: vou.VouTypeID,
});

export const isWithinStockValue: Check<LoadDraft> = (draft) => {
  const { app, OrderStockValue, van } = draft;
  const { tolka, utils } = app;
  const mode = tolka.getSetting('AllowExceedMaxStockVal', NO_LIMIT);
  if (mode !== Beside.van && mode !== Beside.requests) return undefined;
  const requested = mode === Beside.requests ? (van.owner?.OwnerPendingSRVal ?? 0) + van.onTheWayValue : 0;
  const value = utils.toMoney(van.CurrentVanValue + OrderStockValue + requested);
  const most = van.owner?.OwnerMaxStockVal ?? 0;
  if (value <= most) return undefined;
  return {
    message: 'EXDMAXSTOCKVAL',
    params: [utils.moneyText(value), utils.moneyText(most)],
    approval: 'EXDMAXSTOCKVAL',
    covers: { value },
    details: documentOf(draft),
  };
};

/** The value of `AllowExceedMaxVanSize` with which the room in the van is a limit. */
const SIZE_IS_LIMITED = 0;

export const isWithinVanSize: Check<LoadDraft> = (draft) => {
  const { app, OrderStockSize, van } = draft;
  const size = van.CurrentVanSize + OrderStockSize;
  const isLimited = app.tolka.getSetting('AllowExceedMaxVanSize', NO_LIMIT) === SIZE_IS_LIMITED;
  if (!isLimited || van.VanCapacity === null || size <= van.VanCapacity) return undefined;
  return {
    ...(van.VanCapacity > 0
      ? { message: 'EXDMAXVANSIZE', params: [Math.round((size / van.VanCapacity) * 100)] }
      : { message: 'VanHasNoRoom' }),
    approval: 'EXDMAXVANSIZE',
    covers: { size },
    details: documentOf(draft),
  };
};

export const isWithinCredit: Check<LoadDraft> = ({ app, van }) =>
  creditObjection(app, { left: van.CurrentOwnerCreditLimitValue, limit: van.owner?.OwnerCreditLimitValue });

/** The value of the settings `AllowExceed…` with which a limit holds. */
const HOLDS = 0;

/** He takes no more goods while he carries so much cash. */
export const isCashWithinLimit: Check<LoadDraft> = ({ app, OrderStockValue, van, vou }) =>
  app.tolka.getSetting('AllowExceedSalesmanFieldCashLimit', NO_LIMIT) === HOLDS
    ? cashObjection(app, {
        cashInHand: van.cashInHand,
        names: vou,
        VoucherValue: OrderStockValue,
        limit: app.tolka.getSetting('SalesmanMaxFieldCashVal', NO_LIMIT),
      })
    : undefined;

export const areInvoicesPaid: Check<LoadDraft> = ({ app, van }) => unpaidObjection(app, van);

/** Of what his customers owe, no more than a share may be due. */
export const isDueWithinLimit: Check<LoadDraft> = ({ app: { tolka }, van }) => {
  const { due, outstanding } = van;
  const most = tolka.getSetting('SalesmanMaxDueInvPercent', NO_LIMIT);
  const isLimited = tolka.getSetting('AllowExceedSalesmanDueInvPercent', NO_LIMIT) === HOLDS;
  const percent = outstanding > 0 ? Math.round((due / outstanding) * 100) : 0;
  if (!isLimited || most === NO_LIMIT || percent <= most) return undefined;
  return {
    message: 'TooMuchIsDue',
    params: [percent, most],
    approval: 'EXDSALESMANCRD',
    covers: { percent },
    details: { ACCustomField4: van.owner?.OwnerCreditLimitValue ?? null },
  };
};

/** What counts as his, by the values of `AllowExceedSalesmanComprehensiveCreditLimit`. */
const HIS: Readonly<Record<number, (van: VanStanding) => number>> = {
  1: ({ CurrentVanValue }) => CurrentVanValue,
  2: ({ cashInHand, CurrentVanValue }) => CurrentVanValue + cashInHand,
  3: ({ cashInHand, CurrentVanValue, outstanding }) => CurrentVanValue + cashInHand + outstanding,
};

export const isWithinComprehensiveCredit: Check<LoadDraft> = ({ app, OrderStockValue, van, vou }) => {
  const his = HIS[app.tolka.getSetting('AllowExceedSalesmanComprehensiveCreditLimit', 0)];
  const limit = van.owner?.OwnerComprehensiveCreditLimitValue;
  return (
    his && comprehensiveObjection(app, { value: his(van), limit, names: vou, VoucherValue: OrderStockValue })
  );
};

/** What a load has to meet, whether the salesman chooses its goods or the warehouse has prepared them. */
export const loadLimits: readonly Check<LoadDraft>[] = [
  isWithinStockValue,
  isWithinVanSize,
  isWithinCredit,
  isWithinComprehensiveCredit,
  isCashWithinLimit,
];

messages({
  QtyLessMin: [
    '{0}: the van should hold at least {1}',
    '{0}: يجب أن تحمل الشاحنة {1} على الأقل',
    '{0} : le véhicule doit en avoir au moins {1}',
  ],
  QtyOverMax: [
    '{0}: the van may hold at most {1}',
    '{0}: الحد الأقصى في الشاحنة {1}',
    '{0} : le véhicule peut en avoir au plus {1}',
  ],
  EXDMAXVANSIZE: [
    'With these goods the van would be {0} % full',
    'بهذه البضاعة تمتلئ الشاحنة بنسبة {0}%',
    'Avec ces articles, le véhicule serait plein à {0} %',
  ],
  VanHasNoRoom: [
    'The company allows no goods in this van',
    'الشركة لا تسمح بأي بضاعة في هذه الشاحنة',
    "L'entreprise n'autorise aucune marchandise dans ce véhicule",
  ],
  TooMuchIsDue: [
    '{0} % of what your customers owe is overdue, and {1} % may be',
    '{0}% من ذمم عملائك متأخرة، والحد المسموح {1}%',
    '{0} % de ce que doivent vos clients est en retard, pour {1} % autorisés',
  ],
  'TooMuchIsDue.more': [
    'Collect some of it first.',
    'حصّل جزءًا منها أولًا.',
    "Encaissez-en d'abord une partie.",
  ],
});
