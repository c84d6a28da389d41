/** The rows of a return to the vendor: written, and read again for its correction. */
import { grouped } from '../../base/arrays.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import {
  bfruReturnToVendorDetail,
  bfruReturnToVendorHeader,
  bfruReturnToVendorReason,
  bfruReturnToVendorStatusReasonDetail,
  type ReturnToVendor,
  type ReturnToVendorDate,
  type ReturnToVendorLine,
} from '../../data/tables/returnsToVendor.ts';
import type { NumberedDocument } from '../../documents/confirmDocument.ts';
import type { NotedDetails } from '../../documents/DeliveryDetails.ts';
import { pictureRows, readPictures } from '../../documents/pictures.ts';
import { returnReasonRows } from '../../documents/returnReasons.ts';
import type { Approval } from '../../ui/access-card/Approvals.ts';
import type { SavedCheck } from '../shopChecks.ts';
import type { KeptGoods, VendorReturn } from './VendorReturn.ts';

/** What stays as it is when a return is corrected. */
type Lasting = Pick<ReturnToVendor, 'ReturnToVendorBarcode' | 'DocumentType' | 'DocumentNumber'>;

interface ReturnToSave extends SavedCheck, Pick<NumberedDocument, 'signed'> {
  goods: VendorReturn;
  details: NotedDetails;
  reasons: Approval | undefined;
  LOBID: number | null;
  /** The return that this one corrects. */
  saved: Lasting | undefined;
}

export async function writeVendorReturn(
  tx: Transaction,
  save: DocumentSave,
  { CustomerID, date, details, fiscDate, goods, LOBID, madeBy, reasons, saved, signed, vou }: ReturnToSave,
): Promise<void> {
  const { JourneyNo, VisitNo, ...made } = madeBy;
  const { YearID, HHUserID } = made;
  const name = { ReturnToVendorType: vou.VouTypeID, ReturnToVendorNumber: vou.VouNumber };
  await save.insert(bfruReturnToVendorHeader, [
    {
      ...name,
      ...made,
      ...signed,
      HHLogJourneyNo: JourneyNo,
      HHLogVisitNo: VisitNo,
      CustomerID,
      LOBID,
      ReturnToVendorSerial: vou.CurrentSerial,
      ReturnToVendorBarcode: saved ? saved.ReturnToVendorBarcode : vou.VouBarcode,
      ReturnToVendorStatusID: 'A',
      ReturnToVendorDate: date,
      ReturnToVendorFiscDate: fiscDate,
      DocumentType: saved?.DocumentType ?? null,
      DocumentNumber: saved?.DocumentNumber ?? null,
      DeliveryPersonID: details.DeliveryPersonID,
      ReturnToVendorRefNumber: details.reference,
      ReturnToVendorRefDate: details.referenceDate,
      ReturnToVendorNote: details.note,
      ReturnToVendorCustomReason: reasons?.CustomReason || null,
    },
  ]);
  const { lines } = goods;
  const lineOf = ({ item, reason }: (typeof lines)[number]) => ({
    ...name,
    YearID,
    ItemID: item.ItemID,
    ItemStatusID: reason.ItemStatusID,
    ItemStatuReasonID: reason.ItemStatusReasonID,
  });
  await save.insert(
    bfruReturnToVendorDetail,
    lines.map((line) => ({
      ...lineOf(line),
      ReturnToVendorItemQty: line.ItemQty,
      ReturnToVendorItemPrice: goods.priceOf(line.item),
      ReturnToVendorTotalValue: goods.valueOfGoods(line),
    })),
  );
  await save.insert(
    bfruReturnToVendorStatusReasonDetail,
    lines.flatMap((line) =>
      line.dated
        .filter(({ ItemQty }) => ItemQty > 0)
        .map((dated) => ({
          ...lineOf(line),
          ItemStatusReasonDateModeID: line.reason.ItemStatusReasonDateModeID,
          ItemStatuReasonProductionDate: dated.ProductionDate,
          ItemStatuReasonExpireDate: dated.ExpiryDate,
          ReturnToVendorItemQty: dated.ItemQty,
        })),
    ),
  );
  await save.insert(bfruReturnToVendorReason, returnReasonRows(vou, reasons));
  if (saved)
    await tx.deleteData({
      bfruVoucherPicturesData: { VoucherTypeID: vou.VouTypeID, VoucherNumber: vou.VouNumber },
    });
  await save.insertData({
    bfruVoucherPicturesData: pictureRows(vou, { HHUserID, CustomerID }, [
      ...details.pictures,
      ...details.files,
    ]),
  });
}

type Key = [type: number, number: string];
const OF_RETURN = 'WHERE ReturnToVendorType = ? AND ReturnToVendorNumber = ?';
const HEADER = sql<ReturnToVendor, Key>`SELECT * FROM bfruReturnToVendorHeader ${OF_RETURN}`;
const LINES = sql<ReturnToVendorLine, Key>`SELECT * FROM bfruReturnToVendorDetail ${OF_RETURN} ORDER BY Id`;
const DATES = sql<
  ReturnToVendorDate,
  Key
>`SELECT * FROM bfruReturnToVendorStatusReasonDetail ${OF_RETURN} ORDER BY Id`;

export interface SavedReturn {
  header: ReturnToVendor;
  goods: readonly KeptGoods[];
  details: NotedDetails;
}

export async function readVendorReturn(
  tx: Transaction,
  type: number,
  number: string,
): Promise<SavedReturn | undefined> {
  const header = await tx.getRecord(HEADER, type, number);
  if (!header) return undefined;
  const placeOf = (line: Pick<ReturnToVendorLine, 'ItemID' | 'ItemStatusID' | 'ItemStatuReasonID'>) =>
    `${line.ItemID} ${line.ItemStatusID} ${line.ItemStatuReasonID}`;
  const dates = grouped(await tx.getData(DATES, type, number), placeOf);
  const pictures = await readPictures(tx, type, number);
  return {
    header,
    goods: (await tx.getData(LINES, type, number)).map((line) => ({
      ItemID: line.ItemID,
      ItemStatusID: line.ItemStatusID,
      ItemStatusReasonID: line.ItemStatuReasonID,
      dateMode: dates.get(placeOf(line))?.[0]?.ItemStatusReasonDateModeID,
      typed: line.ReturnToVendorItemQty,
      dated: (dates.get(placeOf(line)) ?? []).map((dated) => ({
        ProductionDate: dated.ItemStatuReasonProductionDate,
        ExpiryDate: dated.ItemStatuReasonExpireDate,
        ItemQty: dated.ReturnToVendorItemQty,
      })),
    })),
    details: {
      DeliveryPersonID: header.DeliveryPersonID,
      reference: header.ReturnToVendorRefNumber,
      referenceDate: header.ReturnToVendorRefDate,
      note: header.ReturnToVendorNote,
      pictures: pictures.filter(({ _IsAttachment }) => !_IsAttachment),
      files: pictures.filter(({ _IsAttachment }) => _IsAttachment),
    },
  };
}
