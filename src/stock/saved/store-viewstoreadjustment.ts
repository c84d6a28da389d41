/*
 * Builds the screen for one saved store adjustment, on the loads kind.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import loads from './kinds/loads.ts';
import texts from './texts.ts';

interface ViewStoreAdjustmentConfig {
  LoadOrderType: number;
  LoadOrderNumber: string;
}

declare global {
  interface Screens {
    'store-viewstoreadjustment': SavedViewerController<ViewStoreAdjustmentConfig>;
  }
}

export default savedViewer<ViewStoreAdjustmentConfig>({
  type: 'viewstoreadjustment',
  title: texts.storeAdjustment,
  kind: loads,
  // The config has the same two fields as that of the load screen, so it is the screen's type and
  // title that set an adjustment apart.
  named: ({ LoadOrderNumber, LoadOrderType }) => ({ VouTypeID: LoadOrderType, VouNumber: LoadOrderNumber }),
});
