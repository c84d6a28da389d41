import { screen } from '../../core/screens/screen.ts';
import { type Read, SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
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

class ViewInvoiceController extends SavedViewerController<ViewInvoiceConfig> {
  readonly kind: SavedKind = invoices;
  override readonly gate = 'invoice';

  named({ InvoiceNumber, InvoiceType }: ViewInvoiceConfig) {
    return { VouTypeID: InvoiceType, VouNumber: InvoiceNumber };
  }

  protected override async read(): Promise<Read | undefined> {
    const { LastInvoiceData: header, LastInvoiceStore: lines = [], printData } = this.config;
    if (printData) return heldVoucher(this.app, 'Invoice', printData);
    if (!header) return super.read();
    const isFree = header.VouTypeCode === 'FREEINV';
    const lists = isFree
      ? (['tblHeader', 'tblDetail'] as const)
      : (['InvoiceHeader', 'InvoiceDetail'] as const);
    return toldVoucher({ start: 'Invoice', word: 'Invoice', lists, header, lines });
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
  view: (viewer: ViewInvoiceController) => savedViewerView(viewer),
  titlebar: { title: texts.invoice, option2: 'titlebarSearch' },
});
