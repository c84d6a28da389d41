import { screen } from '../../core/screens/screen.ts';
import { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
import receipts from '../kinds/receipts.ts';
import texts from './texts.ts';

interface ViewReceiptConfig {
  ReceiptType: number;
  ReceiptNumber: string;
}

class ViewReceiptController extends SavedViewerController<ViewReceiptConfig> {
  readonly kind: SavedKind = receipts;

  named({ ReceiptNumber, ReceiptType }: ViewReceiptConfig) {
    return { VouTypeID: ReceiptType, VouNumber: ReceiptNumber };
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
