/** What customers have asked back of their earlier invoices, and how much is left to be asked for: of all that they still have of them. */
import { grouped, sumOf } from '../../src/base/arrays.ts';
import { round } from '../../src/core/utils/numbers.ts';
import {
  bfrdInvoiceCreditNoteRequestHistory,
  type CreditNoteRequest,
  type CreditNoteRequestItem,
  type RequestedBefore,
} from '../../src/data/tables/creditNoteRequests.ts';
import type { EarlierLine } from '../../src/data/tables/earlierInvoices.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';
import { CANCELLED } from '../records.ts';

export default effect((data, { uploaded }) => {
  const nameOf = ({ InvoiceID, ItemID }: Pick<RequestedBefore, 'InvoiceID' | 'ItemID'>) =>
    `${InvoiceID} ${ItemID}`;
  const cancelled = new Set(
    uploaded<CreditNoteRequest>('bfruCreditNoteRequest')
      .filter(({ CreditNoteRequestStatusID }) => CreditNoteRequestStatusID === CANCELLED)
      .map(({ CreditNoteRequestNumber }) => CreditNoteRequestNumber),
  );
  const valid = uploaded<CreditNoteRequestItem>('bfruCreditNoteRequestItems').filter(
    ({ CreditNoteRequestNumber }) => !cancelled.has(CreditNoteRequestNumber),
  );
  const history = tableOf<RequestedBefore>(data, bfrdInvoiceCreditNoteRequestHistory.name);
  const requested = grouped([...history, ...valid], nameOf);
  const sold = grouped(tableOf<EarlierLine>(data, 'bfrdInvoiceDetailHistory'), nameOf);
  const rows = [...sold].map(([name, lines]): RequestedBefore => {
    const { InvoiceID, ItemID } = lines[0]!;
    const value = sumOf(requested.get(name) ?? [], (one) => one.ItemCreditNoteRequestVal);
    const paid = sumOf(lines, ({ InvoiceItemTotalVal }) => InvoiceItemTotalVal);
    return {
      InvoiceID,
      ItemID,
      ItemCreditNoteRequestVal: round(value, 6),
      // Below 0 where goods have come back whose money was requested before.
      ItemCreditNoteRequestRemainVal: round(paid - value, 6),
    };
  });
  history.splice(0, history.length, ...rows);
});
