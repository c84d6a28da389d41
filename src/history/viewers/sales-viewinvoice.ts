import { screen } from '../../core/screens/screen.ts';
import { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
import invoices from '../kinds/invoices.ts';
import texts from './texts.ts';

interface ViewInvoiceConfig {
  InvoiceType: number;
  InvoiceNumber: string;
}

class ViewInvoiceController extends SavedViewerController<ViewInvoiceConfig> {
  readonly kind: SavedKind = invoices;
  override readonly gate = 'invoice';

  named({ InvoiceNumber, InvoiceType }: ViewInvoiceConfig) {
    return { VouTypeID: InvoiceType, VouNumber: InvoiceNumber };
  }
}

declare global {
  interface Screens {
    'sales-viewinvoice': ViewInvoiceController;
  }
}

export default screen({
  type: 'viewinvoice',
  controller: ViewInvoiceController,
  view: savedViewerView,
  titlebar: { title: texts.invoice, option2: 'titlebarSearch' },
});
