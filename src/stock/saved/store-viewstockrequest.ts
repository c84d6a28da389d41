/*
 * Builds the screen for one saved stock request, with `savedViewer` supplying the controller and
 * view.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import requests from './kinds/requests.ts';
import texts from './texts.ts';

interface ViewStockRequestConfig {
  StockRequestType: number;
  StockRequestNumber: string;
  StockRequestSerial?: string | number | null;
}

declare global {
  interface Screens {
    'store-viewstockrequest': SavedViewerController<ViewStockRequestConfig>;
  }
}

export default savedViewer<ViewStockRequestConfig>({
  type: 'viewstockrequest',
  title: texts.request,
  kind: requests,
  // The pair comes from type and number alone. The requests kind is shared with the unload request
  // screen, so changes to it show in both.
  named: ({ StockRequestNumber, StockRequestType }) => ({
    VouTypeID: StockRequestType,
    VouNumber: StockRequestNumber,
  }),
});
