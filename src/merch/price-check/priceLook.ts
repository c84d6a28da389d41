/** How the prices that were found in a shop are told: those of all units, first the one that one reads on the shelf. */
import type { TemplateResult } from 'lit';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { UNITS } from '../../core/utils/units.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { byName, byNumber, bySale } from '../../documents/ItemList.ts';
import type { PaperLook } from '../../documents/saved/paperLook.ts';
import type { SavedDocument } from '../../documents/saved/savedKind.ts';
import { SHOP_ITEMS } from '../../documents/shop.ts';
import type { PrintRow } from '../../printing/printData.ts';
import { allCategories } from '../../ui/item-category/itemCategories.ts';
import { PriceCheck } from './PriceCheck.ts';
import { categoryRows, Found, itemRow, type PriceRow } from './priceRows.ts';
import { PRICED_ITEMS, readFound } from './savedPrices.ts';
import texts from './texts.ts';

export function unitPrices({ utils }: ScreenController, row: PriceRow): TemplateResult[] {
  const prices = utils.splitUnits(row).flatMap(({ ItemUnitID, short }, at) => {
    const price = row[`ItemPriceUnit${UNITS[at]!}`];
    const isFirst = ItemUnitID === row.DefaultPricingUnit;
    return price ? [{ isFirst, shown: utils.unitPrice(price, short) }] : [];
  });
  return prices.sort((a, b) => Number(b.isFirst) - Number(a.isFirst)).map(({ shown }) => shown);
}

type OfCheck = [type: number, number: string];
const HEADER = sql<PrintRow, OfCheck>`
  SELECT PricingNote FROM bfruPricingHeader WHERE PricingType = ? AND PricingNumber = ?`;

/** What was looked at: items, or categories as the company has them now. */
async function readChecked(tx: Transaction, ...check: OfCheck): Promise<readonly PriceRow[]> {
  const { found, level } = await readFound(tx, ...check);
  const items = level > 0 ? await tx.getKept(SHOP_ITEMS) : await tx.getData(PRICED_ITEMS, ...check);
  const offered = items.map((item) => ({ ...item, isTied: false }));
  const rows = level > 0 ? categoryRows(offered, await allCategories(tx), level) : offered.map(itemRow);
  return new PriceCheck(rows, found).checked;
}

export const priceLook = ({ VoucherNumber, VoucherType }: SavedDocument): PaperLook => ({
  header: 'PricingHeader',
  parts: [
    {
      list: 'PricingDetail',
      line(screen, row: PriceRow & PrintRow) {
        const [first, ...others] = unitPrices(screen, row);
        const end = row.checkBehave === Found.noPrice ? screen.text(texts.noPrice) : first;
        return { name: screen.lan(row, 'ItemName'), end, meta: [row.ItemNumber, ...others] };
      },
      orders: [bySale, byName, byNumber],
    },
  ],
  complete: async (_, tx) => ({
    PricingHeader: await tx.getData(HEADER, VoucherType, VoucherNumber),
    PricingDetail: (await readChecked(tx, VoucherType, VoucherNumber)).map((row) => ({ ...row })),
  }),
  facts: (screen, { PricingNote }) => [[screen.text(texts.note), PricingNote as string | null]],
});
