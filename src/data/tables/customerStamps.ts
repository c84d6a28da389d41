/**
 * When each kind of work was last done at a customer: columns of `bfrdCustomer`. Who saves such work stamps the
 * customer in the same transaction; leaving the customer asks for what is still due. A download during the visit does
 * not undo them: of the device's date and the company's the newer one holds.
 */
import type { DeviceDates } from '../../platform/storage/Storage.ts';
import { dateTime } from './table.ts';

export const customerStamps = {
  /** The start of the last visit, which is the open one while he is visited. */
  _LastVisitDate: dateTime.null,
  _LastReceiptDate: dateTime.null,
  _LastInvoiceDate: dateTime.null,
  _LastOrderDate: dateTime.null,
  _LastReturnDate: dateTime.null,
  _LastDistributionDate: dateTime.null,
  _LastPricingDate: dateTime.null,
  _LastShelvingDate: dateTime.null,
  _LastLocationDate: dateTime.null,
  _LastFixtureCheckDate: dateTime.null,
  _LastExpiryDate: dateTime.null,
  // As the company knows them, from all of its salesmen.
  LastFixtureCheck: dateTime.null,
  LastShareOfShelf: dateTime.null,
  LastMSComprehensive: dateTime.null,
  LastLMSComprehensive: dateTime.null,
};

export const customerDates: DeviceDates = {
  table: 'bfrdCustomer',
  key: 'CustomerID',
  columns: Object.keys(customerStamps),
};
