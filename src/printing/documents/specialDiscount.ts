/**
 * Special discounts, which the customer shows when he buys: items, an invoice, or a better promotion. Their papers are neither counted nor
 * logged. They are named by their kind and their id, as lists have them.
 */
import { toTolkaDate } from '../../base/dates.ts';
import type { UnitItem } from '../../core/utils/units.ts';
import { namesAs, sql } from '../../data/sql.ts';
import { unitText } from '../lines.ts';
import type { PrintRow } from '../printData.ts';
import { type PaperReader, printedDocument } from '../printedDocument.ts';

type OfDiscount = [guid: string];

const HEADER = sql<PrintRow & Record<'FromDate' | 'ToDate', string | null>, [type: number, ...OfDiscount]>`
  SELECT h.*, ${namesAs('h.SpecialDiscountDesc', 'SpecialDiscountTypeDesc')}, c.CustomerNumber, c.CustomerRefNo,
    c.CustomerVatNumber, c.CustomerDescLan1 AS CustomerName, ${namesAs('c.CustomerDesc', 'CustomerName')}
  FROM bfruSpecialDiscount h JOIN bfrdCustomer c ON c.CustomerID = h.CustomerID
  WHERE h.SpecialDiscountTypeID = ? AND h.SpecialDiscountGuid = ?`;

type Line = PrintRow & UnitItem & { ItemQty: number };

const ITEM = `i.ItemNumber, i.ItemNameLan1 AS ItemName, ${namesAs('i.ItemName', 'ItemName')},
  i.NumberOfUnits, i.ItemPackSize12, i.ItemPackSize23, i.ItemPackSize34`;
const itemsOf = (table: string) => sql<Line, OfDiscount>`
  SELECT d.*, ${ITEM} FROM ${table} d LEFT JOIN bfrdItem i ON i.ItemID = d.ItemID
  WHERE d.SpecialDiscountGuid = ? ORDER BY d.Id`;

const ITEMS = itemsOf('bfruSpecialDiscountItem');
/** What the customer buys besides: it covers the cost. */
const COVERING_ITEMS = itemsOf('bfruSpecialDiscountPromotionItem');

/** What he gets, and in place of what. */
const PROMOTIONS = sql<PrintRow, OfDiscount>`
  SELECT d.*, ${namesAs('v.ProDesc', 'ProDesc')}, ${namesAs('p.ProDesc', 'StandardProDesc')}
  FROM bfruSpecialDiscountPromotion d
  LEFT JOIN bfrdSpecialDiscountPromotion v ON v.SpecialDiscountPromotionID = d.SpecialPromotionID
  LEFT JOIN bfrdPromotion p ON p.ProID = d.StandardPromotionID
  WHERE d.SpecialDiscountGuid = ? ORDER BY d.Id`;

/** Each promotion with the items that cover it: one may cover several. */
const ITEMS_OF_PROMOTIONS = sql<Line, OfDiscount>`
  SELECT d.StandardPromotionID, d.SpecialPromotionID, b.ItemID, b.ItemQty, b.ItemPrice, c.PromotionCostCoveredPer, ${ITEM}
  FROM bfruSpecialDiscountPromotion d
  JOIN bfruSpecialDiscountPromotionItem b ON b.SpecialDiscountGuid = d.SpecialDiscountGuid
  JOIN bfrdSpecialDiscountPromotionItem c ON c.PromotionID = d.StandardPromotionID AND c.ItemID = b.ItemID
  LEFT JOIN bfrdItem i ON i.ItemID = b.ItemID
  WHERE d.SpecialDiscountGuid = ? ORDER BY d.Id, b.Id`;

async function readHeader({ app, tx, VoucherNumber, VoucherType }: PaperReader): Promise<PrintRow[]> {
  const [header] = await tx.getData(HEADER, VoucherType, VoucherNumber);
  if (!header) return [];
  const { FromDate, ToDate } = header;
  return [
    {
      ...header,
      FromDate: toTolkaDate(FromDate),
      ToDate: toTolkaDate(ToDate),
      PrintDate: app.core.getDate(),
    },
  ];
}

const inUnits = ({ app }: PaperReader, lines: readonly Line[]): PrintRow[] =>
  lines.map((line) => ({ ...line, ItemQtyStr: unitText(app, line, line.ItemQty) }));

export default [
  printedDocument({
    codes: ['Item Discount'],
    layout: 44,
    needs: ['bfruSpecialDiscount', 'bfruSpecialDiscountItem'],
    read: async (reader) => ({
      bfruSpecialDiscount: await readHeader(reader),
      bfruSpecialDiscountItem: inUnits(reader, await reader.tx.getData(ITEMS, reader.VoucherNumber)),
    }),
  }),
  printedDocument({
    codes: ['Invoice Discount'],
    layout: 45,
    needs: ['bfruSpecialDiscount'],
    read: async (reader) => ({ bfruSpecialDiscount: await readHeader(reader) }),
  }),
  printedDocument({
    codes: ['Promotion Discount'],
    layout: 46,
    needs: ['bfruSpecialDiscount', 'bfruSpecialDiscountPromotion', 'bfruSpecialDiscountPromotionItem'],
    read: async (reader) => {
      const { tx, VoucherNumber: guid } = reader;
      return {
        bfruSpecialDiscount: await readHeader(reader),
        bfruSpecialDiscountPromotion: await tx.getData(PROMOTIONS, guid),
        bfruSpecialDiscountPromotionItem: inUnits(reader, await tx.getData(COVERING_ITEMS, guid)),
        SpecialDiscountPromotionsItemsDetail: inUnits(reader, await tx.getData(ITEMS_OF_PROMOTIONS, guid)),
      };
    },
  }),
];
