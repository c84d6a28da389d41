/**
 * The documents by which goods come into the van or leave it, a row for each to be read next to each other. All of them are entered on the same
 * pages (`StockDocumentController.ts`).
 */
import type { Text } from '../../base/translations.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { VoucherCode } from '../../data/tables/vouchers.ts';
import type { NumberedDocument } from '../../documents/confirmDocument.ts';
import type { GoodsLine } from '../../documents/Goods.ts';
import { isInWholePacks, isNotTooMuch } from '../../documents/itemChecks.ts';
import { operation } from '../../documents/serials.ts';
import type { Check } from '../../ui/asking/agree.ts';
import * as limits from './limits.ts';
import type { StockItem } from './queries.ts';
import type { StockDraft } from './StockDocumentController.ts';
import texts from './texts.ts';
import { writeLoad } from './writeLoad.ts';

export type StockLine = GoodsLine<StockItem>;

export interface StockKind {
  code: VoucherCode;
  /** Goods come into the van, or leave it. */
  way: 'in' | 'out';
  /** The unit that plus and minus count in, and that the keypad begins with. */
  unit: 'DefaultLoadUnitID' | 'DefaultUnloadUnitID';
  /** What the quantity of an item, and of the document, is called. */
  entered: Text;
  summary: Text;
  /** What any quantity of an item has to meet. */
  itemChecks: readonly Check<limits.LoadedQuantity>[];
  /** What the whole document has to meet, when the salesman has said yes. */
  limits: readonly Check<StockDraft>[];
  /** The last question. */
  question: string;
  /** How a supervisor reads of it. */
  operation: ReturnType<typeof operation>;
  write: (
    tx: Transaction,
    save: DocumentSave,
    draft: StockDraft,
    document: NumberedDocument,
  ) => Promise<unknown>;
  menuCode: string;
}

const isOnVan: Check<limits.LoadedQuantity> = ({ app, line, value }) =>
  value > line.VanQty
    ? { message: 'QtyOverVan', params: [app.utils.unitText(line, line.VanQty)] }
    : undefined;

export const manualLoad: StockKind = {
  code: 'LOADORDER',
  way: 'in',
  unit: 'DefaultLoadUnitID',
  entered: texts.loaded,
  summary: texts.loadSummary,
  itemChecks: [limits.isAboveMinimum, limits.isBelowMaximum, isInWholePacks('Load'), isNotTooMuch],
  limits: [
    limits.isWithinStockValue,
    limits.isWithinVanSize,
    limits.isWithinCredit,
    limits.isWithinComprehensiveCredit,
  ],
  question: 'ConfirmManualLoad',
  operation: operation('Manual load', 'التحميل يدوياً'),
  write: writeLoad,
  menuCode: 'store-manualload',
};

export const manualUnload: StockKind = {
  code: 'UNLOADORDER',
  way: 'out',
  unit: 'DefaultUnloadUnitID',
  entered: texts.unloaded,
  summary: texts.unloadSummary,
  itemChecks: [isInWholePacks('Unload'), isNotTooMuch, isOnVan],
  limits: [],
  question: 'ConfirmManualUnload',
  operation: operation('Manual unload', 'التنزيل يدوياً'),
  write: writeLoad,
  menuCode: 'store-manualunload',
};
