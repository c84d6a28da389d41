/*
 * Makes the screen that shows one saved cash transfer. The general viewer does the work and gets
 * only the title, the kind and a way to name the document.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import cashTransfers from '../kinds/cashTransfers.ts';
import texts from './texts.ts';

interface ViewCashTransferConfig {
  CashTransferType: number;
  CashTransferNumber: string;
}

declare global {
  interface Screens {
    'sales-viewcashtransfer': SavedViewerController<ViewCashTransferConfig>;
  }
}

export default savedViewer<ViewCashTransferConfig>({
  type: 'viewcashtransfer',
  title: texts.one,
  kind: cashTransfers,
  // Turns the screen's own parameters into the type and number by which the viewer looks up a
  // document.
  named: ({ CashTransferNumber, CashTransferType }) => ({
    VouTypeID: CashTransferType,
    VouNumber: CashTransferNumber,
  }),
});
