import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import type { PrintRow } from '../../printing/printData.ts';
import receipts from '../kinds/receipts.ts';
import { toldReceipt } from '../toldVoucher.ts';
import texts from './texts.ts';

interface ViewReceiptConfig {
  ReceiptType: number;
  ReceiptNumber: string;
  /** What home has been told of one that this device does not have: its header, its payments and the invoices that they settle. */
  LastRecieptData?: PrintRow;
  LastRecieptStore?: readonly PrintRow[];
  LastRecieptInvoiceStore?: readonly PrintRow[];
}

declare global {
  interface Screens {
    'sales-viewreceipt': SavedViewerController<ViewReceiptConfig>;
  }
}

export default savedViewer<ViewReceiptConfig>({
  type: 'viewreceipt',
  title: texts.receipt,
  kind: receipts,
  named: ({ ReceiptNumber, ReceiptType }) => ({ VouTypeID: ReceiptType, VouNumber: ReceiptNumber }),
  told: ({ LastRecieptData: header, LastRecieptInvoiceStore = [], LastRecieptStore = [] }, app) =>
    header && toldReceipt(app, header, LastRecieptStore, LastRecieptInvoiceStore),
});
