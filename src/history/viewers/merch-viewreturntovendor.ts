/*
 * Opens a saved return to vendor by its type and number, with savedViewer building the whole
 * screen from the kind and the few settings given here.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import texts from '../delivery/texts.ts';
import returnsToVendor from '../kinds/returnsToVendor.ts';

interface ViewReturnToVendorConfig {
  ReturnToVendorType: number;
  ReturnToVendorNumber: string;
}

declare global {
  interface Screens {
    'merch-viewreturntovendor': SavedViewerController<ViewReturnToVendorConfig>;
  }
}

export default savedViewer<ViewReturnToVendorConfig>({
  type: 'viewreturntovendor',
  title: texts.returnToVendor,
  kind: returnsToVendor,
  sentAs: 'returnToVendor',
  // Callers use the config's own names; the shared viewer knows a document by VouTypeID and
  // VouNumber.
  named: ({ ReturnToVendorNumber, ReturnToVendorType }) => ({
    VouTypeID: ReturnToVendorType,
    VouNumber: ReturnToVendorNumber,
  }),
});
