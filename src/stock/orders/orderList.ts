/** The goods of an order in their list: how many there are of each on the van, with a keypad that knows what others would load. */
import { normalPack } from '../../core/utils/units.ts';
import { hasRoom, type PlacedQuantity } from '../../documents/GoodsPlaces.ts';
import { byName, byNumber, ItemList, type ItemOrder, listKeys } from '../../documents/ItemList.ts';
import { isInWholePacks } from '../../documents/itemChecks.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import type { Check } from '../../ui/asking/agree.ts';
import stockTexts from '../document/texts.ts';
import type { OrderKind } from './orderKinds.ts';
import { copyProposals, proposalKeys, proposals } from './proposals.ts';
import type { OrderedItem, OrderLine } from './readOrder.ts';
import type { TeamOrderController } from './TeamOrderController.ts';
import texts from './texts.ts';

/**
 * The screen must already have its goods, kind, order, places and utils: they are taken from it
 * once here, and the callbacks keep using those same objects. It must not run while the module is
 * still loading, since `orders`, `byAsked` and `actions` are constants further down.
 */
export function orderList(screen: TeamOrderController): ItemList<OrderLine, TeamOrderController> {
  const { goods, kind, order, places, utils } = screen;
  const isIn = kind.way === 'in';
  return new ItemList<OrderLine, TeamOrderController>(screen, {
    all: () => goods.lines,
    // A quantity of 0 counts as not entered.
    isEntered: ({ ItemQty }) => ItemQty > 0,
    entered: () => goods.entered,
    keypad: {
      fieldList: [
        places.field({
          focusUnitFieldName: kind.unit,
          // MostQty is infinite where a company may load more than the warehouse holds; that is
          // passed on as null, while a plain 0 stays 0.
          available: ({ MostQty }) => (Number.isFinite(MostQty) ? MostQty : null),
          confirm: screen.confirmItemQty,
        }),
      ],
      ...(isIn && {
        // Made anew for the line, since proposalKeys leaves out quantities that are not above 0 or
        // are more than MostQty.
        keys: (line: OrderLine) => proposalKeys(screen, line),
        onUnitQuantityTap: async (key: string, line: OrderLine) => {
          // Looked up in `proposals` even for an order that came back: its own first proposal
          // shares the key and the quantity with the one found here, and differs only in its
          // texts. A key that is no proposal does nothing.
          const proposal = proposals.find((one) => one.key === key);
          if (proposal) await screen.confirmItemQty(line, proposal.quantity(line));
        },
      }),
    },
    // Sorting by what was asked is added for loads only, and they begin with it; unloads begin
    // with the first of `orders`, the smallest quantity on the van.
    orders: () => (isIn ? [...orders, byAsked] : orders),
    firstOrder: isIn ? byAsked.OrderID : orders[0]!.OrderID,
    // Only a MostQty of exactly 0 marks a line as out, so an unlimited one is not marked. What was
    // asked for is shown on loads alone, and only above 0.
    row: (line) => ({
      quantity: utils.unitCounts(line, line.ItemQty),
      stock:
        line.OwnerVanQty > 0
          ? screen.text(stockTexts.onVan, utils.unitText(line, line.OwnerVanQty))
          : screen.text(stockTexts.noneOnVan),
      about:
        isIn && line.OwnerSRQty > 0
          ? ` · ${screen.text(kind.isBack ? texts.ordered : texts.asked, utils.unitText(line, line.OwnerSRQty))}`
          : undefined,
      isOut: line.MostQty === 0,
      below: screen.objectionTo(line),
    }),
    // One step is a normal pack of the kind's unit, counted in the smallest unit: with 24 entered
    // and a pack of 12, a way of 1 asks for 36. It takes the same path as a quantity from the
    // keypad.
    step: (line, way) => screen.confirmItemQty(line, line.ItemQty + way * normalPack(line, line[kind.unit])),
    ...(isIn && { hold: (line: OrderLine) => screen.showAbout(line) }),
    figure: () => [screen.text(stockTexts.value), utils.money(order.value)],
    next: () => screen.showSummary(),
    actions: () => actions,
    totals: () => ({ NumberOfItems: goods.entered.length, TotaLValue: order.value }),
  });
}

// What a quantity has to meet -----------------------------------------------------------------------------------------

interface Entry {
  app: TeamOrderController['app'];
  line: OrderLine;
  /**
   * Compared with MostQty, so it has to be in the smallest unit as well. It is what gets checked,
   * whatever the line's own ItemQty says.
   */
  value: number;
}

/**
 * Exactly MostQty still passes: of 24, 24 is accepted and 25 is not. An infinite MostQty raises no
 * objection. Where unitText gives nothing, the message says 0.
 */
const isThere =
  ({ way }: OrderKind): Check<Entry> =>
  ({ app, line, value }) =>
    value > line.MostQty
      ? {
          message: way === 'in' ? 'WarehouseHasOnly' : 'QtyOverVan',
          params: [app.utils.unitText(line, line.MostQty) || '0'],
        }
      : undefined;

/**
 * Measures one state instead of the whole item: with 30 in the warehouse but 10 in this state, 11
 * is refused here though isThere would accept it.
 */
const isStored: Check<PlacedQuantity<OrderedItem>> = ({ app, line, place, value }) =>
  value > place.ExistQty
    ? { message: 'WarehouseHasOnly', params: [app.utils.unitText(line, place.ExistQty) || '0'] }
    : undefined;

const inPacks = ({ way }: OrderKind) => isInWholePacks(way === 'in' ? 'Load' : 'Unload');

/** Of a whole item, */
export const itemChecks = (kind: OrderKind): Check<Entry>[] => [inPacks(kind), isThere(kind)];
/** and of what is in one state. */
export const placeChecks = (kind: OrderKind): Check<PlacedQuantity<OrderedItem>>[] => [
  inPacks(kind),
  kind.way === 'in' ? isStored : hasRoom,
];

// Orders and keys -----------------------------------------------------------------------------------------------------

const orders: readonly ItemOrder<OrderLine>[] = [
  { OrderID: 0, name: texts.byVan, compare: () => (a, b) => a.OwnerVanQty - b.OwnerVanQty },
  { OrderID: 1, ...byName },
  { OrderID: 2, ...byNumber },
];
/**
 * Kept out of `orders` because unloads do not offer it; its OrderID must differ from those there.
 */
const byAsked: ItemOrder<OrderLine> = {
  OrderID: 3,
  name: texts.byAsked,
  // The most asked for comes first: 12 against 5 gives -7. Equal quantities give 0, which falls
  // through to the name.
  compare: (tag) => (a, b) => b.OwnerSRQty - a.OwnerSRQty || byName.compare(tag)(a, b),
};

/** All that is listed, but for loose pieces of what leaves in whole packs only. */
async function unloadAll({ app, core, ItemFilterID, items, order }: TeamOrderController): Promise<void> {
  // The check answers with an objection or with undefined, so it is turned round here to say
  // whether a quantity may leave.
  const goes = (line: OrderLine, value: number) => !isInWholePacks('Unload')({ app, line, value });
  const left = order.unload(items.meant, { state: ItemFilterID, goes });
  if (left > 0) await core.showMessage('NotAllUnloaded', [left]);
}

/**
 * Has to stand above `actions`, which reads these keys as soon as the module loads.
 */
export const keys = listKeys<TeamOrderController>(({ items }) => items);

const actions: readonly ScreenAction<TeamOrderController>[] = [
  keys.entered,
  keys.categories,
  keys.orderBy,
  {
    key: 'CopyOption',
    icon: 'copy',
    text: texts.copy,
    isOffered: ({ kind }) => kind.way === 'in',
    tap: copyProposals,
  },
  {
    key: 'UnloadAll',
    icon: 'up',
    text: texts.everything,
    isOffered: ({ kind }) => kind.way === 'out',
    tap: unloadAll,
  },
  { key: 'Reset', icon: 'undo', text: stockTexts.reset, tap: (screen) => screen.reset() },
  { key: 'Refresh', icon: 'sync', text: texts.refresh, tap: (screen) => screen.renew() },
  {
    key: 'Reject',
    icon: 'ban',
    text: texts.reject,
    isOffered: ({ kind }) => kind.reject !== undefined,
    tap: (screen) => screen.reject(),
  },
];
