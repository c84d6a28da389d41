/*
 * Shows an invoice from one of three sources: the company's full answer, a header with lines
 * passed in the config, or the device's own documents by type and number. The told function picks
 * between the first two, and savedViewer does the rest.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import type { PrintRow } from '../../printing/printData.ts';
import type { PrintRecord } from '../../printing/printedDocument.ts';
import invoices from '../kinds/invoices.ts';
import { heldVoucher, toldVoucher } from '../toldVoucher.ts';
import texts from './texts.ts';

interface ViewInvoiceConfig {
  InvoiceType: number;
  InvoiceNumber: string;
  /** What home has been told of one that this device does not have: its header and its lines. */
  LastInvoiceData?: PrintRow;
  LastInvoiceStore?: readonly PrintRow[];
  /** One that the company holds, with its answer. */
  printData?: PrintRecord | undefined;
}

declare global {
  interface Screens {
    'sales-viewinvoice': SavedViewerController<ViewInvoiceConfig>;
  }
}

export default savedViewer<ViewInvoiceConfig>({
  type: 'viewinvoice',
  title: texts.invoice,
  kind: invoices,
  gate: 'invoice',
  named: ({ InvoiceNumber, InvoiceType }) => ({ VouTypeID: InvoiceType, VouNumber: InvoiceNumber }),
  told({ LastInvoiceData: header, LastInvoiceStore: lines = [], printData }, app) {
    // The company's answer goes before a header, should both be given.
    if (printData) return heldVoucher(app, 'Invoice', printData);
    // A free invoice brings its header and lines under other list names; without a header the
    // ordinary names are chosen but not used.
    const isFree = header?.VouTypeCode === 'FREEINV';
    const lists = isFree
      ? (['tblHeader', 'tblDetail'] as const)
      : (['InvoiceHeader', 'InvoiceDetail'] as const);
    // Without a header the answer is undefined, whatever lines were passed.
    return header && toldVoucher({ start: 'Invoice', word: 'Invoice', lists, header, lines });
  },
});
