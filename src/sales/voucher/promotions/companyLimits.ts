/**
 * What all salesmen together may still give: only the company knows. It is asked before the promotions of an order are shown,
 * where `SalesOrderWHStockValidationMode` wants it.
 */
import { asRows } from '../../../data/sync/asRows.ts';
import { decimal, int } from '../../../data/tables/table.ts';
import type { EarnedPromotion } from '../../promotions/engine/EarnedPromotion.ts';
import type { InvoiceController } from '../InvoiceController.ts';

const ASKED = [5, 6, 7, 8];
/** Nothing is ordered without an answer. */
const ANSWER_IS_NEEDED = [5, 7];

/** What remains is told after what is asked for now. */
const limit = { columns: { ProID: int, IsValidationApplied: int, RemainingPromotionQty: decimal } };

/** Those that may still be given; nothing when the order cannot go on. */
export async function withinCompanyLimits(
  { core, pages, sync, tolka }: InvoiceController,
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
