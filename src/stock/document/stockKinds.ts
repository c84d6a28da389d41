/**
 * The documents by which goods come into the van or leave it, or are asked for, a row for each to be read next to each other. All of them are
 * entered on the same pages (`StockDocumentController.ts`).
 */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { VoucherCode } from '../../data/tables/vouchers.ts';
import type { NumberedDocument } from '../../documents/confirmDocument.ts';
import { asWhole, type GoodsConfig, type GoodsLine, inStates } from '../../documents/Goods.ts';
import { hasRoom, type PlacedQuantity } from '../../documents/GoodsPlaces.ts';
import { isInWholePacks, isNotTooMuch } from '../../documents/itemChecks.ts';
import { isToldOneByOne, trackingOf } from '../../documents/places.ts';
import { operation } from '../../documents/serials.ts';
import type { Approvals } from '../../ui/access-card/Approvals.ts';
import type { Check } from '../../ui/asking/agree.ts';
import * as limits from './limits.ts';
import type { StockItem } from './queries.ts';
import * as wanted from './requestChecks.ts';
import type { StockDocumentController, StockDraft } from './StockDocumentController.ts';
import { fromTemplate } from './suggestions.ts';
import texts from './texts.ts';
import { keepsMinimum, mayAskToUnload, mayUnload } from './unloadChecks.ts';
import { writeLoad } from './writeLoad.ts';
import { writeStockRequest, writeUnloadOrderRequest, writeUnloadRequest } from './writeRequest.ts';

export type StockLine = GoodsLine<StockItem>;

export interface StockKind {
  code: VoucherCode;
  /** Goods come into the van, or leave it. */
  way: 'in' | 'out';
  /** What can be entered, and how much is told of it: the pieces or the places, the states alone, or nothing but how much. */
  offers: (items: readonly StockItem[]) => readonly StockItem[];
  /** What the salesman does with it; and what a quantity is called, where that needs another word. */
  entered: Text;
  quantity?: Text;
  summary: Text;
  /** The unit that plus and minus count in, and that the keypad begins with. */
  unit: 'DefaultLoadUnitID' | 'DefaultUnloadUnitID';
  /** How many pieces a weight is taken for, where nobody has counted them. */
  pieces?: NonNullable<GoodsConfig<StockItem>['pieces']>;
  /** What any quantity of an item has to meet, and one at a place. */
  itemChecks: readonly Check<limits.LoadedQuantity>[];
  placeChecks?: readonly Check<PlacedQuantity<StockItem>>[];
  /** Said when nothing is entered: on the way to the summary, and there. */
  nothing: string;
  empty?: string;
  /** What stands in the way to the summary. */
  checks?: readonly Check<StockDraft>[];
  /** What the whole document has to meet: when the salesman has said yes; or before he is asked, where nothing moves yet. */
  limits: readonly Check<StockDraft>[];
  /** The last question, and what it tells. */
  question: string;
  told: (draft: StockDraft) => readonly unknown[];
  /** How a supervisor reads of it. */
  operation: ReturnType<typeof operation>;
  write: (
    tx: Transaction,
    save: DocumentSave,
    draft: StockDraft,
    document: NumberedDocument,
  ) => Promise<unknown>;
  menuCode: string;
  /** Goods move with it: there may be more to note, and somebody signs for them. */
  moves?: true | undefined;
  /** The setting by which a printed draft confirms it. */
  confirmMode?: undefined | 'ConfirmLoadOrderMode' | 'ConfirmUnloadOrderMode';

  // Of requests, by which goods move later
  /** The day for which they are wanted: how it is called, the first proposal, and who may change that. */
  date?: Text;
  firstDate?: (app: App) => string;
  isDateLocked?: (app: App) => boolean;
  dateChecks?: readonly Check<wanted.ChangedDate>[];
  /** Whether he may begin one now. */
  mayBegin?: (app: App, approvals: Approvals) => Promise<boolean>;
  /** What a new one begins with. */
  suggests?: (screen: StockDocumentController, line: StockLine) => number;
  /** Its list can be about goods in one state. */
  isByState?: true;
  /** The moment at which the company may want a synchronisation. */
  event?: string;
}

/** With `LoadScreenMode` 2 and 3 nothing is loaded or unloaded by hand: a warehouse and the salesman ask each other first. */
export const isOnRequest = ({ tolka }: App): boolean => tolka.getSetting('LoadScreenMode', 1) !== 1;

const isOnVan: Check<limits.LoadedQuantity> = ({ app, line, value }) =>
  value > line.VanQty
    ? { message: 'QtyOverVan', params: [app.utils.unitText(line, line.VanQty)] }
    : undefined;

/** Given with promotions, and never by itself. */
const PROMOTED = 2;
const isNoPromotion: Check<PlacedQuantity<StockItem>> = ({ line }) =>
  line.ItemKindID === PROMOTED ? { message: 'CantSellPromotedItem' } : undefined;
const hasPrice: Check<PlacedQuantity<StockItem>> = ({ app, line }) =>
  line.ItemPriceUnit1 < 0
    ? { message: 'ItemIsBlock', params: [line.ItemNumber, app.core.lan(line, 'ItemName')] }
    : undefined;

const isLineNotTooMuch: Check<PlacedQuantity<StockItem>> = ({ app, line, value }) =>
  value > 0 ? isNotTooMuch({ app, value: Math.max(line.ItemQty, line.SelectedItemQty + value) }) : undefined;

const onVan = (items: readonly StockItem[]) => items.filter(({ VanQty }) => VanQty > 0);

const numberAndValue = ({ app, goods, OrderStockValue, vou }: StockDraft) => [
  vou.VouNumber,
  app.utils.moneyText(OrderStockValue),
  app.core.getText('itemCount', [goods.entered.length]),
];

const valueAndRest = ({ app: { utils }, OrderStockValue, van }: StockDraft) => [
  utils.moneyText(OrderStockValue),
  utils.moneyText(van.CurrentVanValue - OrderStockValue),
];

/** A warehouse takes back pieces with numbers together with everything else. */
const areNoPieces: Check<Pick<limits.LoadedQuantity, 'line'>> = ({ line }) =>
  trackingOf(line) === 'Serial' ? { message: 'PiecesGoTogether' } : undefined;

export const manualLoad: StockKind = {
  code: 'LOADORDER',
  way: 'in',
  offers: (items) => items,
  unit: 'DefaultLoadUnitID',
  entered: texts.loaded,
  summary: texts.loadSummary,
  itemChecks: [limits.isAboveMinimum, limits.isBelowMaximum, isInWholePacks('Load'), isNotTooMuch],
  // Of what has numbers, piece by piece.
  placeChecks: [hasPrice, isLineNotTooMuch, hasRoom],
  nothing: 'InsertOrderItem',
  limits: limits.loadLimits,
  question: 'ConfirmManualLoad',
  told: numberAndValue,
  operation: operation('Manual load', 'التحميل يدوياً'),
  write: writeLoad,
  menuCode: 'store-manualload',
  moves: true,
  confirmMode: 'ConfirmLoadOrderMode',
};

export const manualUnload: StockKind = {
  code: 'UNLOADORDER',
  way: 'out',
  offers: (items) => onVan(items).map(inStates),
  unit: 'DefaultUnloadUnitID',
  entered: texts.unloaded,
  summary: texts.unloadSummary,
  itemChecks: [isInWholePacks('Unload'), isNotTooMuch, isOnVan],
  placeChecks: [isInWholePacks('Unload'), isNotTooMuch, hasRoom],
  nothing: 'InsertOrderItem',
  limits: [mayUnload, keepsMinimum],
  question: 'ConfirmManualUnload',
  told: numberAndValue,
  operation: operation('Manual unload', 'التنزيل يدوياً'),
  write: writeLoad,
  menuCode: 'store-manualunload',
  isByState: true,
  moves: true,
  confirmMode: 'ConfirmUnloadOrderMode',
};

/** In the place of an unload, where warehouses want to be asked first. */
export const requestToUnload: StockKind = {
  ...manualUnload,
  code: 'UNLOADREQUEST',
  offers: onVan,
  entered: texts.requested,
  quantity: texts.unloaded,
  summary: texts.requestSummary,
  itemChecks: [areNoPieces, ...manualUnload.itemChecks],
  placeChecks: [areNoPieces, ...manualUnload.placeChecks!],
  checks: [mayAskToUnload],
  question: 'ConfirmUR',
  told: valueAndRest,
  operation: operation('Unload request', 'طلب تفريغ'),
  write: writeUnloadOrderRequest,
  moves: undefined,
  confirmMode: undefined,
};

export const stockRequest: StockKind = {
  code: 'STOCKREQUEST',
  way: 'in',
  offers: (items) => items.map(asWhole),
  unit: 'DefaultLoadUnitID',
  entered: texts.requested,
  quantity: texts.wanted,
  summary: texts.requestSummary,
  itemChecks: [wanted.isAboveMinimum, limits.isBelowMaximum, isInWholePacks('Load'), isNotTooMuch],
  nothing: 'InsertSRItems',
  empty: 'EmptySR',
  checks: [wanted.isNotPast, wanted.holdsMinimum, wanted.holdsMaximum, wanted.areMinimumsMet],
  limits: [limits.isWithinStockValue, limits.isWithinVanSize, limits.isWithinComprehensiveCredit],
  question: 'ConfirmSR',
  told: ({ app: { utils }, OrderStockValue, van }) => [
    utils.moneyText(OrderStockValue),
    utils.moneyText(van.CurrentVanValue + OrderStockValue),
  ],
  operation: operation('Stock request', 'طلب بضاعة'),
  write: writeStockRequest,
  menuCode: 'store-stockrequest',
  date: texts.wantedOn,
  firstDate: wanted.firstDate,
  isDateLocked: (app) => !wanted.canChangeDate(app),
  dateChecks: [wanted.mayChangeDate],
  mayBegin: wanted.mayRequest,
  suggests: fromTemplate,
  event: 'STOCKREQUEST',
};

export const unloadRequest: StockKind = {
  code: 'STOCKUNLOADRQST',
  way: 'out',
  // Each piece of others has its number, which a request does not tell.
  offers: (items) =>
    onVan(items)
      .filter((item) => !isToldOneByOne(item))
      .map(inStates),
  pieces: ({ IsCWItem, ItemCWNominalQty }, quantity, place) =>
    IsCWItem && ItemCWNominalQty
      ? Math.min(Math.round(quantity / ItemCWNominalQty), place?.ExistCWQty ?? Number.POSITIVE_INFINITY)
      : 0,
  unit: 'DefaultUnloadUnitID',
  entered: texts.requested,
  quantity: texts.wanted,
  summary: texts.requestSummary,
  itemChecks: [isOnVan, isInWholePacks('Unload')],
  placeChecks: [isNoPromotion, hasPrice, hasRoom, isInWholePacks('Unload')],
  nothing: 'EnterQty',
  limits: [],
  question: 'ConfirmUR',
  told: valueAndRest,
  operation: operation('Unload request', 'طلب تفريغ'),
  write: writeUnloadRequest,
  menuCode: 'store-stockunloadrequest',
  date: texts.fetchedOn,
  firstDate: ({ utils }) => toTolkaString(utils.getToday()),
  isByState: true,
  event: 'STOCKUNLOADRQST',
};
