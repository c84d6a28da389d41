/*
 * Opens a saved return request by its type and number, with savedViewer making the screen from the
 * kind, the title and the naming.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import returnRequests from '../kinds/returnRequests.ts';
import texts from './texts.ts';

interface ViewReturnRequestConfig {
  ReturnRequestType: number;
  ReturnRequestNumber: string;
}

declare global {
  interface Screens {
    'sales-viewreturnrequest': SavedViewerController<ViewReturnRequestConfig>;
  }
}

export default savedViewer<ViewReturnRequestConfig>({
  type: 'viewreturnrequest',
  title: texts.returnRequest,
  kind: returnRequests,
  // The shared viewer looks for VouTypeID and VouNumber, whatever the config calls them.
  named: ({ ReturnRequestNumber, ReturnRequestType }) => ({
    VouTypeID: ReturnRequestType,
    VouNumber: ReturnRequestNumber,
  }),
});
