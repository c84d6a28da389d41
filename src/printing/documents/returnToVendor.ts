/** Goods that go back to the vendor, with what they are worth: taken off a customer's shelf, or missing when they were delivered. */
import { sumOf } from '../../base/arrays.ts';
import { namesAs, sql } from '../../data/sql.ts';
import { completeHeader } from '../headers.ts';
import { type NamedItem, namesOf, totalUnitText } from '../lines.ts';
import type { PrintData, PrintRow } from '../printData.ts';
import { type PaperReader, printedDocument } from '../printedDocument.ts';

interface Header extends PrintRow {
  CustomerID: number;
  LOBID: number | null;
}

type Key = [type: number, number: string];

const HEADER = sql<Header, Key>`
  SELECT h.ReturnToVendorType AS ReturnToVendorTypeID, h.ReturnToVendorNumber, h.ReturnToVendorDate, h.CustomerID, h.LOBID,
    h.ReturnToVendorStatusID, h.DocumentNumber, h.ReturnToVendorRefNumber, h.ReturnToVendorRefDate, h.ReturnToVendorNote, h.ReturnToVendorCustomReason,
    ${namesAs('p.DeliveryPersonDesc', 'DeliveryPersonDesc')}, h.DigitalSignature, h.DigitalSignatureCode
  FROM bfruReturnToVendorHeader h
  LEFT JOIN bfrdDeliveryPerson p ON p.DeliveryPersonID = h.DeliveryPersonID
  WHERE h.ReturnToVendorType = ? AND h.ReturnToVendorNumber = ?`;

const LINES = sql<NamedItem & { ItemQty: number; ItemTotalValue: number }, Key>`
  SELECT i.*, d.ItemID, d.ReturnToVendorItemQty AS ItemQty, d.ReturnToVendorTotalValue AS ItemTotalValue,
    d.ItemStatusID, ${namesAs('s.ItemStatusDesc', 'ItemStatusDesc')},
    d.ItemStatuReasonID, ${namesAs('r.ItemStatusReasonName', 'ItemStatusReasonName')}
  FROM bfruReturnToVendorDetail d
  LEFT JOIN bfrdItem i ON i.ItemID = d.ItemID
  LEFT JOIN bfrdItemStatus s ON s.ItemStatusID = d.ItemStatusID
  LEFT JOIN bfrdItemStatusReason r ON r.ItemStatusReasonID = d.ItemStatuReasonID AND r.ItemStatusID = d.ItemStatusID
  WHERE d.ReturnToVendorType = ? AND d.ReturnToVendorNumber = ? ORDER BY d.Id`;

/** Its lists, for whatever paper tells of it. */
export async function readReturnToVendor(
  reader: PaperReader,
  type: number,
  number: string,
): Promise<PrintData> {
  const { app, tx } = reader;
  const header = await tx.getRecord(HEADER, type, number);
  const lines = await tx.getData(LINES, type, number);
  const value = app.utils.toMoney(sumOf(lines, ({ ItemTotalValue }) => ItemTotalValue));
  const totals = { ReturnToVendorTotalValue: value, ReturnToVendorNetValue: value };
  const complete = async (stored: Header) => ({
    ...(await completeHeader(reader, 'ReturnToVendor', { ...stored, ...totals })),
    TotalQtyStr: totalUnitText(app, lines, 'ItemQty'),
  });
  return {
    ReturnToVendorHeader: header ? [await complete(header)] : [],
    ReturnToVendorDetail: lines.map((line) => ({ ...line, ...namesOf(app, line) })),
  };
}

export default printedDocument({
  codes: ['RETURNTOVENDOR'],
  layout: 51,
  needs: ['ReturnToVendorHeader', 'ReturnToVendorDetail'],
  read: (reader) => readReturnToVendor(reader, reader.VoucherType, reader.VoucherNumber),
  lineOfBusiness: 'ReturnToVendorHeader',
  log: {
    saved: 'returnToVendor',
    type: 'ReturnToVendorTypeID',
    number: 'ReturnToVendorNumber',
    date: 'ReturnToVendorDate',
  },
});
