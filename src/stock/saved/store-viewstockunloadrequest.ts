/*
 * Builds the screen for one saved unload request, which differs from the stock request screen in
 * its title and in the names of its config fields.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import requests from './kinds/requests.ts';
import texts from './texts.ts';

interface ViewStockUnloadRequestConfig {
  StockRequestUnloadType: number;
  StockRequestUnloadNumber: string;
}

declare global {
  interface Screens {
    'store-viewstockunloadrequest': SavedViewerController<ViewStockUnloadRequestConfig>;
  }
}

export default savedViewer<ViewStockUnloadRequestConfig>({
  type: 'viewstockunloadrequest',
  title: texts.unloadRequest,
  kind: requests,
  // Maps the longer field names to the same pair that the shared requests kind is given for stock
  // requests.
  named: ({ StockRequestUnloadNumber, StockRequestUnloadType }) => ({
    VouTypeID: StockRequestUnloadType,
    VouNumber: StockRequestUnloadNumber,
  }),
});
