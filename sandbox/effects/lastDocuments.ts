/** The card of a customer tells of the newest visit and documents. */
import type { Dashboard } from '../../src/data/tables/dashboard.ts';
import { tableOf } from '../data.ts';
import { type DocumentKind, lastDocument, lastVisit } from '../demo/customerHistory.ts';
import { owners } from '../demo/owners.ts';
import { DISCOUNT_NOTE, effect } from '../effect.ts';
import { CANCELLED } from '../records.ts';
import { FIRST_ID } from './earlierInvoices.ts';

/** The header of each kind of document, and what the columns of its number, date and value begin with. */
const headers: [kind: DocumentKind, table: string, start: string][] = [
  ['Invoice', 'bfruInvoiceHeader', 'Invoice'],
  ['Order', 'bfruOrderHeader', 'Order'],
  ['Collection', 'bfruReceiptHeader', 'Receipt'],
  ['Distribution', 'bfruDistributionHeader', 'Dist'],
  ['Return', 'bfruReturnHeader', 'Return'],
];
const VISIT = 13;

export default effect((data, { uploaded, owner }) => {
  const by = owners[owner.role];
  // Holds one row for each customer and key. A later row takes the place of an earlier one, so the
  // order of the upload decides which is the newest, and no dates are compared.
  const figures = new Map<string, object>();
  const tell = (rows: { CustomerID?: number | null; DashboardKey: string }[]) => {
    for (const row of rows) figures.set(`${row.CustomerID} ${row.DashboardKey}`, row);
  };
  for (const log of uploaded('bfruHHUserLog')) {
    if (log.HHActionID === VISIT)
      tell(lastVisit(Number(log.HHLogCustomCharField1), String(log.HHLogDate), by));
  }
  for (const [kind, table, start] of headers) {
    for (const [index, header] of uploaded(table).entries()) {
      const isNote = header.ReturnType === DISCOUNT_NOTE;
      // The names of columns are put together from the start given above: a collection is read
      // from ReceiptStatusID, ReceiptNumber and so on.
      if (!header.CustomerID || isNote || header[`${start}StatusID`] === CANCELLED) continue;
      // The position counts skipped headers too, just as when invoices are added to the history.
      // Otherwise the card would name an InvoiceID that belongs to another invoice. A document
      // without a total is worth 0.
      const document = {
        id: FIRST_ID + index,
        number: String(header[`${start}Number`]),
        date: String(header[`${start}Date`]),
        value: Number(header[`${start}TotalVal`] ?? 0),
      };
      tell(lastDocument(Number(header.CustomerID), kind, document, by));
    }
  }
  // Old figures go only where a new one has the same customer and key, so the rest of the
  // dashboard is kept.
  const others = tableOf<Dashboard>(data, 'bfrdDashboard').filter(
    ({ CustomerID, DashboardKey }) => !figures.has(`${CustomerID} ${DashboardKey}`),
  );
  data.set('bfrdDashboard', [...others, ...figures.values()]);
});
