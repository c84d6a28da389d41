/** What was sold on the road belongs to a customer's earlier invoices from the next download on. */
import type { EarlierInvoice, EarlierLine } from '../../src/data/tables/earlierInvoices.ts';
import { bfrdInvoiceDetailHistory, bfrdInvoiceHistory } from '../../src/data/tables/earlierInvoices.ts';
import { tableOf, withColumns } from '../data.ts';
import { effect } from '../effect.ts';

const FIRST_ID = 90_001;
const CANCELLED = 'C';

export default effect((data, { uploaded, owner }) => {
  const lines = uploaded('bfruInvoiceDetail');
  for (const [index, header] of uploaded('bfruInvoiceHeader').entries()) {
    if (header.InvoiceStatusID === CANCELLED) continue;
    const added = { InvoiceID: FIRST_ID + index, LiableOwnerID: owner.id, IsNetPrice: 1 };
    tableOf<EarlierInvoice>(data, 'bfrdInvoiceHistory').push(
      withColumns(bfrdInvoiceHistory, { ...header, ...added }),
    );
    tableOf<EarlierLine>(data, 'bfrdInvoiceDetailHistory').push(
      ...lines
        .filter(
          (line) => line.InvoiceType === header.InvoiceType && line.InvoiceNumber === header.InvoiceNumber,
        )
        .map((line) => withColumns<EarlierLine>(bfrdInvoiceDetailHistory, { ...line, ...added })),
    );
  }
});
