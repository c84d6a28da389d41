/** Goods that go between a warehouse and the van. A load has quantities above 0, an unload below. */
import { dateTime, decimal, index, int, type Row, table, text } from './table.ts';

const load = {
  /** The type and number of its voucher. */
  LoadType: int,
  LoadNumber: text,
  HHUserID: int,
  VanID: int,
  /** "A" is valid. */
  LoadStatusID: text,
  LoadDate: dateTime,
  LoadFiscDate: dateTime,
};
const key = ['LoadType', 'LoadNumber'] as const;

export const bfruLoadHeader = table(
  'bfruLoadHeader',
  {
    ...load,
    LoadSerial: int,
    LoadBarcode: text.null,
    RouteID: int,
    WHMID: int.null,
    ACID: int.null,
    DigitalSignature: text.null,
    DigitalSignatureCode: text.null,
    LoadPrintout: int,
    LoadNote: text.null,
    /** The salesman's reference; or, with its type, the document that it was made for. */
    DocumentNumber: text.null,
    DocumentType: int.null,
  },
  [...key],
);
export type Load = Row<typeof bfruLoadHeader>;

export const bfruLoadDetail = table(
  'bfruLoadDetail',
  {
    ...load,
    ItemID: int,
    ItemUnitListID: int,
    TransferorStoreID: int.null,
    RecipientStoreID: int.null,
    ItemBatch: text,
    ItemBatchTo: text,
    ItemStatusID: int,
    /** The place of the item on the document. */
    LoadItemSequence: int,
    LoadItemQty: int,
    LoadItemBonusQty: int,
    LoadItemNote: text.null,
    /** The pieces of the whole line, also where it has several rows. */
    LoadItemCWQty: int,
    LoadItemBonusCWQty: int,
    LoadItemSupervisorCWQty: int,
    LoadItemWHMCWQty: int,
    ItemCWUnitID: int,
    ItemCWNominalQty: decimal,
  },
  [...key, 'ItemID', 'ItemStatusID', 'ItemBatch'],
  { document: key },
);
export type LoadLine = Row<typeof bfruLoadDetail>;

/** What the van should hold of an item, and what is asked for at a time. Quantities count the smallest unit. */
export const bfrdItemLoadLimit = table('bfrdItemLoadLimit', {
  ItemID: int,
  /** 0: it may run out. */
  MinQty: int,
  /** -1 without a limit. */
  MaxQty: int,
  /** Whole multiples of it are ordered; 0 of any. */
  MinOrderQty: int,
  /** How much has to stay on the van when goods are unloaded. */
  MinLoadQty: int,
  /** What the company suggests to load. */
  SugVanQty: int,
  /** How much should be sold this month, and how much has been. */
  TargetQty: int,
  AchievedQty: int,
});
export type ItemLoadLimit = Row<typeof bfrdItemLoadLimit>;

export const indexes = [index(bfruLoadDetail, 'LoadNumber')];
