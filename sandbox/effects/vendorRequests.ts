/** What merchandisers have listed for the vendor waits at its customer, until a salesman takes it back or refuses to. */
import { grouped, sumOf } from '../../src/base/arrays.ts';
import type { ReturnToVendor, ReturnToVendorLine } from '../../src/data/tables/returnsToVendor.ts';
import {
  type VendorRequestHeader,
  type VendorRequestLine,
  VendorRequestState,
  type VendorRequestStatus,
} from '../../src/data/tables/vendorRequests.ts';
import { type CompanyData, tableOf } from '../data.ts';
import { owners } from '../demo/owners.ts';
import { effect, type Work } from '../effect.ts';
import { CANCELLED } from '../records.ts';

/**
 * A factor and not a rate: a value of 200 becomes 230.
 */
const VAT = 1.15;

/**
 * Adds the merchandiser's lists as waiting requests, then removes the headers of those that were
 * answered. The order is needed, because a request may be listed and answered within the same
 * uploads; the other way round it would come back as waiting.
 */
export default effect((data, { uploaded, uploadedBy }) => {
  addListed(data, uploadedBy);
  const told = uploaded<VendorRequestStatus>('bfruReturnToVendorStatus');
  // An answer that was cancelled does not close its request, which goes on waiting.
  const closed = new Set(
    told
      .filter(({ ReturnToVendorStatusID }) => ReturnToVendorStatusID !== CANCELLED)
      .map(({ ReturnToVendorID }) => ReturnToVendorID),
  );
  data.set(
    'bfrdReturnToVendorHeader',
    tableOf<VendorRequestHeader>(data, 'bfrdReturnToVendorHeader').filter(
      ({ ReturnToVendorID }) => !closed.has(ReturnToVendorID),
    ),
  );
});

/**
 * Turns returns of the merchandiser into request headers and lines with the same ids. Lines are
 * found by the number of their return, so those of returns that were left out are not used. Both
 * tables are extended and not replaced, which keeps the requests that were there before.
 */
function addListed(data: CompanyData, uploadedBy: Work['uploadedBy']): void {
  const { OwnerID } = owners.merchandiser;
  // What was missing when it was delivered has never been in the shop.
  const listed = uploadedBy<ReturnToVendor>(OwnerID, 'bfruReturnToVendorHeader').filter(
    ({ DocumentNumber, ReturnToVendorStatusID }) => !DocumentNumber && ReturnToVendorStatusID !== CANCELLED,
  );
  const lines = uploadedBy<ReturnToVendorLine>(OwnerID, 'bfruReturnToVendorDetail');
  // Owner 7 and serial 12 give 700012. Header and lines must use the same id, and the answers name
  // it as well, so it has to come out the same each time. It is unique while serials are below
  // 100000.
  const idOf = ({ ReturnToVendorSerial }: ReturnToVendor) => OwnerID * 100_000 + ReturnToVendorSerial;
  const ofReturn = grouped(lines, ({ ReturnToVendorNumber }) => ReturnToVendorNumber);
  const headers = listed.map(
    (one): VendorRequestHeader => ({
      ReturnToVendorID: idOf(one),
      ReturnToVendorType: one.ReturnToVendorType,
      ReturnToVendorNumber: one.ReturnToVendorNumber,
      ReturnToVendorRefNumber: one.ReturnToVendorRefNumber,
      ReturnToVendorDate: one.ReturnToVendorDate,
      ReturnToVendorStatusID: VendorRequestState.waiting,
      ReturnToVendorBarcode: one.ReturnToVendorBarcode,
      ReturnToVendorNote: one.ReturnToVendorNote,
      CustomerID: one.CustomerID,
    }),
  );
  // A return without lines keeps its header and gets no details.
  const details = listed.flatMap((one) => {
    const own = ofReturn.get(one.ReturnToVendorNumber) ?? [];
    // The salesman hears in which state goods are, not why.
    const goods = grouped(own, ({ ItemID, ItemStatusID }) => `${ItemID} ${ItemStatusID}`);
    // Rows that differ only in what is not passed on become one. 2 pieces for 20 and 3 for 30 give
    // 5 pieces for 50, and 57.5 with the tax. The price is that of the first row; a group has at
    // least one.
    return [...goods.values()].map((same): VendorRequestLine => {
      const value = sumOf(same, ({ ReturnToVendorTotalValue }) => ReturnToVendorTotalValue);
      return {
        ReturnToVendorID: idOf(one),
        ItemID: same[0]!.ItemID,
        ItemStatusID: same[0]!.ItemStatusID,
        ReturnToVendorItemQty: sumOf(same, ({ ReturnToVendorItemQty }) => ReturnToVendorItemQty),
        ReturnToVendorItemPrice: same[0]!.ReturnToVendorItemPrice,
        ReturnToVendorItemQtyPriceVal: value,
        ReturnToVendorItemTotalVal: value * VAT,
        ReturnToVendorItemNote: null,
      };
    });
  });
  // Puts a new array in the table's place, so an array that was read from it earlier does not have
  // the new rows.
  const add = (table: string, rows: readonly object[]) =>
    data.set(table, [...tableOf<object>(data, table), ...rows]);
  add('bfrdReturnToVendorHeader', headers);
  add('bfrdReturnToVendorDetail', details);
}
