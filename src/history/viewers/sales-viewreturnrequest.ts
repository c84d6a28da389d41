import { screen } from '../../core/screens/screen.ts';
import { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
import returnRequests from '../kinds/returnRequests.ts';
import texts from './texts.ts';

interface ViewReturnRequestConfig {
  ReturnRequestType: number;
  ReturnRequestNumber: string;
}

class ViewReturnRequestController extends SavedViewerController<ViewReturnRequestConfig> {
  readonly kind: SavedKind = returnRequests;

  named({ ReturnRequestNumber, ReturnRequestType }: ViewReturnRequestConfig) {
    return { VouTypeID: ReturnRequestType, VouNumber: ReturnRequestNumber };
  }
}

declare global {
  interface Screens {
    'sales-viewreturnrequest': ViewReturnRequestController;
  }
}

export default screen({
  type: 'viewreturnrequest',
  controller: ViewReturnRequestController,
  view: savedViewerView,
  titlebar: { title: texts.returnRequest, option2: 'titlebarSearch' },
});
