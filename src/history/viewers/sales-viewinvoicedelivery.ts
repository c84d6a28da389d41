/*
 * Shows a saved proof of delivery, which may carry a return to vendor as a further part. Viewing
 * is left to the shared saved viewer; printing alone depends on the part in sight.
 */
import { screen } from '../../core/screens/screen.ts';
import { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
import texts from '../delivery/texts.ts';
import proofs from '../kinds/proofsOfDelivery.ts';

interface ViewInvoiceDeliveryConfig {
  InvoiceDeliveryType: number;
  InvoiceDeliveryNumber: string;
}

class ViewInvoiceDeliveryController extends SavedViewerController<ViewInvoiceDeliveryConfig> {
  readonly kinds = [proofs];

  named({ InvoiceDeliveryNumber, InvoiceDeliveryType }: ViewInvoiceDeliveryConfig) {
    return { VouTypeID: InvoiceDeliveryType, VouNumber: InvoiceDeliveryNumber };
  }

  /** What is in sight: the proof, or the return that has come of it, which has a paper of its own. */
  protected override async print(): Promise<void> {
    const { look, paper, part } = this.opened;
    const goesBack = paper.ReturnToVendorHeader?.[0];
    // The first part is the proof itself, so the base class prints it, as it does when no return
    // came of the delivery.
    if (!goesBack || part === look.parts[0]) return super.print();
    // The return is printed under its own type and number, taken from its header, and not under
    // those of the proof.
    await this.app.printing.printAgain({
      VoucherCode: 'RETURNTOVENDOR',
      VoucherType: Number(goesBack.ReturnToVendorTypeID),
      VoucherNumber: String(goesBack.ReturnToVendorNumber),
    });
  }
}

declare global {
  interface Screens {
    'sales-viewinvoicedelivery': ViewInvoiceDeliveryController;
  }
}

export default screen({
  type: 'viewinvoicedelivery',
  controller: ViewInvoiceDeliveryController,
  view: savedViewerView,
  titlebar: { title: texts.title, option2: 'titlebarSearch' },
});
