import { screen } from '../../core/screens/screen.ts';
import { type Read, SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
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

class ViewReceiptController extends SavedViewerController<ViewReceiptConfig> {
  readonly kind: SavedKind = receipts;

  named({ ReceiptNumber, ReceiptType }: ViewReceiptConfig) {
    return { VouTypeID: ReceiptType, VouNumber: ReceiptNumber };
  }

  protected override async read(): Promise<Read | undefined> {
    const { LastRecieptData: header, LastRecieptInvoiceStore = [], LastRecieptStore = [] } = this.config;
    return header ? toldReceipt(this.app, header, LastRecieptStore, LastRecieptInvoiceStore) : super.read();
  }
}

declare global {
  interface Screens {
    'sales-viewreceipt': ViewReceiptController;
  }
}

export default screen({
  type: 'viewreceipt',
  controller: ViewReceiptController,
  view: savedViewerView,
  titlebar: { title: texts.receipt, option2: 'titlebarSearch' },
});
