/**
 * What the voucher earns is calculated on the way to the summary, and shown on a page for each part that has earned something.
 * From the item list the way always leads over these pages, with what was chosen there before.
 */
import { asRows } from '../../../data/sync/asRows.ts';
import { decimal, int } from '../../../data/tables/table.ts';
import type { Objection } from '../../../ui/asking/agree.ts';
import { linesOfItems } from '../../model/offerItems.ts';
import { calculatePromotion } from '../../model/promotions/calculatePromotion.ts';
import type { Promotions } from '../../model/promotions/VoucherPromotions.ts';
import type { PricedPart } from '../../model/voucherKinds.ts';
import type { EarnedPromotion } from '../../promotions/engine/EarnedPromotion.ts';
import type { Picks } from '../../promotions/engine/selectPromotions.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';
import { groupChoices, NO_PICKS, picksOf } from './promotionPicks.ts';
import { promotionsOf } from './promotionsOf.ts';

const promotionPages = [
  ['Order', 'orderPromotion'],
  ['Invoice', 'invoicePromotion'],
  ['Return', 'returnPromotion'],
] as const satisfies [PricedPart, keyof VoucherPages][];

/** The step on the way to the summary: all is calculated, and each page was passed. */
export function arePromotionsSettled(screen: VoucherScreen): Objection | undefined {
  const { promotions, kind } = screen.voucher;
  if (!kind.hasPromotions) return undefined;
  const message = 'PromotionMustFilled';
  if (!promotions) return { message, fetch: () => calculate(screen, waiting(screen)) };
  const open = promotionPages.find(([part, name]) => promotions[part]?.length && !isPassed(screen, name));
  if (!open) return undefined;
  return {
    message,
    fetch: async () => {
      await screen.lead(open[1]);
      return false;
    },
  };
}

/** Tells later whether the user has waited. Who has begun to enter something meanwhile is not led away from it. */
function waiting(screen: VoucherScreen): () => boolean {
  const { keypad, page } = screen;
  const { target } = keypad;
  return () => screen.page === page && keypad.target === target;
}

function isPassed(screen: VoucherScreen, name: (typeof promotionPages)[number][1]): boolean {
  return screen.isOnWay(name) && screen.pages[name].isSettled;
}

/**
 * Beyond the item list the total is right at any time: what the voucher had earned before a download is earned anew at once. Answers
 * whether it is as it was.
 */
export async function earnsAsBefore(screen: VoucherScreen): Promise<boolean> {
  const { voucher } = screen;
  const pages = [...promotionPages.map(([, name]) => name), 'summary', 'payment'] as const;
  if (!voucher.kind.hasPromotions || !pages.some((name) => screen.isOnWay(name))) return true;
  const earned = () =>
    Object.entries(voucher.kept.choices ?? {})
      .map(([name, { ProDiscount }]) => `${name} ${ProDiscount}`)
      .join();
  const before = earned();
  if (!(await calculate(screen)) || earned() !== before) return false;
  // What he has been through he need not look at again.
  for (const { name } of screen.containerList)
    for (const [, page] of promotionPages) if (name === page) screen.pages[page].settle();
  return true;
}

async function calculate(screen: VoucherScreen, isWaiting = () => true): Promise<boolean> {
  if (screen.voucher.kind.hasPlainPromotions)
    return Boolean(await earnedWith(screen, NO_PICKS)) && isWaiting();
  const before: Picks = screen.voucher.header;
  const all = await earnedWith(screen, NO_PICKS);
  const groups = all && (await promotionsOf(screen)).promotionGroupData;
  const choices = groups && groupChoices(screen.voucher, groups, all, before);
  if (choices?.some(({ picked }) => !picked)) {
    screen.voucher.earn(undefined);
    if (isWaiting()) await screen.pages.promotionGroups.showPromotionGroup(choices);
    return false;
  }
  const earned = choices?.length ? await earnedWith(screen, picksOf(choices)) : all;
  const { earnedBy } = screen.voucher;
  const left = earned?.Order?.length ? await withinCompanyLimits(screen, earned.Order) : [];
  if (earnedBy !== screen.voucher.earnedBy) return calculate(screen, isWaiting);
  if (!earned || !left) {
    screen.voucher.earn(undefined);
    return false;
  }
  if (earned.Order) screen.voucher.earn({ ...earned, Order: left });
  return isWaiting();
}

/** What is earned with these picks. Nothing when it cannot be calculated: the user knows why. */
async function earnedWith(screen: VoucherScreen, picks: Picks): Promise<Promotions | undefined> {
  const { app, core, itemList, voucher } = screen;
  voucher.change(picks);
  const promotions = await promotionsOf(screen);
  const earned = await calculatePromotion(app, voucher, promotions, {
    promised: voucher.promised,
    ...(itemList.isSearched && { offer: (ids) => linesOfItems(screen, ids) }),
  });
  // A download has brought others meanwhile.
  if (voucher === screen.voucher && promotions !== (await promotionsOf(screen)))
    return earnedWith(screen, picks);
  if (earned.ok) return earned.promotions;
  await core.showMessage(earned.message, earned.params);
  return undefined;
}

// What all salesmen together may still give -----------------------------------------------------------------------

/** The values of `SalesOrderWHStockValidationMode` with which the company is asked. */
const ASKED = [5, 6, 7, 8];

/** Those with which nothing is ordered without an answer. */
const ANSWER_IS_NEEDED = [5, 7];

/** The company's answer. What remains is told as if the asked quantity were given already. */
const limit = { columns: { ProID: int, IsValidationApplied: int, RemainingPromotionQty: decimal } };

/**
 * Only the company knows what all salesmen together may still give. It is asked before the promotions of an order are shown. Answers those
 * that may still be given; nothing when the order cannot go on.
 */
async function withinCompanyLimits(
  { core, pages, sync, tolka }: VoucherScreen,
  earned: readonly EarnedPromotion[],
): Promise<readonly EarnedPromotion[] | undefined> {
  const mode = tolka.getSetting('SalesOrderWHStockValidationMode', 0);
  const wanted = earned.filter(({ ProOutputList }) => ProOutputList.some(({ ProChecked }) => ProChecked));
  if (wanted.length === 0 || !ASKED.includes(mode)) return earned;
  const orderQtys = wanted.map(({ EnteredProQty, proData }) => ({
    ProID: proData.ProID,
    ProQty: EnteredProQty,
  }));
  const asked = await sync.request<{ data?: unknown }>(
    'GetOrderPromotionsMaxQty',
    { orderQtys: JSON.stringify(orderQtys) },
    { standard: ['dbVersion', 'companyId'] },
  );
  if (asked.ok) {
    const limits = new Map(asRows(limit, asked.reply.data, ['ProID']).map((one) => [one.ProID, one]));
    return earned.filter(({ EnteredProQty, proData }) => {
      const { IsValidationApplied, RemainingPromotionQty = 0 } = limits.get(proData.ProID) ?? {};
      return !IsValidationApplied || RemainingPromotionQty + EnteredProQty >= 0;
    });
  }
  if (asked.reason === 'diverted') return undefined;
  const messages = {
    notAssigned: asked.message,
    refused: 'ServerNotAvailable',
    noConnection: 'OutdatedQtys',
  };
  // He has just heard it of the warehouse.
  const isTold = asked.reason === 'noConnection' && pages.items.warehouse === 'unreachable';
  if (!isTold) await core.showMessage(messages[asked.reason], asked.params);
  return asked.reason === 'refused' || ANSWER_IS_NEEDED.includes(mode) ? undefined : earned;
}
