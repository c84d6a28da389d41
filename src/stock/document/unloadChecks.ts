/** What has to be allowed before goods leave the van for a warehouse, by the company's `ManualUnloadMode`. */
import { toTolkaString } from '../../base/dates.ts';
import { namesFrom } from '../../base/names.ts';
import type { Check, Objection } from '../../ui/asking/agree.ts';
import type { StockDraft } from './StockDocumentController.ts';
import type { StockLine } from './stockKinds.ts';

/** The values of `ManualUnloadMode`; others demand nothing. */
const Mode = {
  /** A supervisor allows each unload. */
  approved: [4, 9],
  /** One that leaves less than the van should keep of an item. */
  minimumApproved: [5, 10],
  /** Nobody can allow that. */
  minimum: [6],
};
const isMode = ({ app }: StockDraft, modes: readonly number[]): boolean =>
  modes.includes(app.tolka.getSetting('ManualUnloadMode', 3));

/** How much the van would lack of what it should keep. */
const lackOf = ({ ItemQty, MinLoadQty, VanQty }: StockLine): number =>
  MinLoadQty > 0 ? MinLoadQty - (VanQty - ItemQty) : 0;

/** What leaves, place by place, as supervisors read it. */
function described({ app, goods, OrderStockValue, vou }: StockDraft): NonNullable<Objection['details']> {
  const OrderDate = toTolkaString(app.core.getDate());
  const items = goods.entered.flatMap((line) =>
    line.places
      .filter(({ ItemQty }) => ItemQty > 0)
      .map((place) => ({
        ...namesFrom(line, 'ItemName'),
        ItemNumber: line.ItemNumber,
        ...namesFrom(place, 'ItemStatusDesc', 'Status'),
        NumberOfUnits: line.NumberOfUnits,
        ItemPackSize12: line.ItemPackSize12,
        ItemPackSize23: line.ItemPackSize23,
        ItemPackSize34: line.ItemPackSize34,
        Qty: place.ItemQty,
        MinLoadQty: line.MinLoadQty,
        TotalItemQty: line.ItemQty,
        ProQty: 0,
        OrderDate,
        VanQty: line.VanQty,
        isBatchItem: 0,
      })),
  );
  const TotalQty = goods.entered.reduce((sum, { ItemQty }) => sum + ItemQty, 0);
  return {
    ACCustomField5: vou.VouTypeID,
    ACCustomField9: JSON.stringify({ TotalQty, TotalValue: OrderStockValue, items }),
  };
}

/** The value of `ConfirmUnloadRequestMode` with which a supervisor allows each request to unload. */
const REQUESTS_APPROVED = 1;

export const mayAskToUnload: Check<StockDraft> = ({ app, vou }) =>
  app.tolka.getSetting('ConfirmUnloadRequestMode', 0) === REQUESTS_APPROVED
    ? {
        message: 'AllowUnloadRequest',
        approval: 'UNLOADREQSTVOU',
        covers: 'all',
        details: { ACCustomField4: vou.VouNumber, ACCustomField5: vou.VouTypeID },
      }
    : undefined;

/** She has looked at the states as well: whoever may give back damaged goods may not give back sound ones. */
function leavingByState({ goods }: StockDraft): Record<string, number> {
  const leaving: Record<string, number> = {};
  for (const { ItemID, places } of goods.entered)
    for (const { ItemQty, ItemStatusID } of places) {
      const name = `${ItemID}/${ItemStatusID}`;
      leaving[name] = (leaving[name] ?? 0) + ItemQty;
    }
  return leaving;
}

export const mayUnload: Check<StockDraft> = (draft) =>
  isMode(draft, Mode.approved)
    ? {
        message: 'UnloadOutsideCompanyAC',
        approval: 'ALLOWUNLOADING',
        covers: leavingByState(draft),
        details: described(draft),
      }
    : undefined;

export const keepsMinimum: Check<StockDraft> = (draft) => {
  const lacking = draft.goods.entered.filter((line) => lackOf(line) > 0);
  const [first] = lacking;
  if (!first) return undefined;
  if (isMode(draft, Mode.minimumApproved))
    return {
      message: 'UnloadOutsideCompanyAC',
      approval: 'UNLOADEXMINLQTY',
      covers: Object.fromEntries(lacking.map((line) => [line.ItemID, lackOf(line)])),
      details: described(draft),
    };
  const { core, utils } = draft.app;
  return isMode(draft, Mode.minimum)
    ? {
        message: 'MinLoadQtyNotAchieved',
        params: [core.lan(first, 'ItemName'), utils.unitText(first, first.MinLoadQty)],
      }
    : undefined;
};
