/** All documents of the van's stock that were made on this device. A new kind is a file in `kinds/`. */
import { screen } from '../../core/screens/screen.ts';
import { SavedListController } from '../../documents/saved/SavedListController.ts';
import { savedKinds } from '../../documents/saved/savedKinds.ts';
import { savedListView } from '../../documents/saved/savedListView.ts';
import texts from './texts.ts';

class ViewStockVouController extends SavedListController {
  readonly kinds = savedKinds('stock');

  protected override readonly workingDayKeys = ['View', 'Print'] as const;
}

declare global {
  interface Screens {
    'store-viewstockvou': ViewStockVouController;
  }
}

export default screen({
  type: 'viewstockvou',
  controller: ViewStockVouController,
  view: savedListView,
  titlebar: { title: texts.documents, option2: 'titlebarSearch' },
});
