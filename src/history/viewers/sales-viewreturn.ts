import { screen } from '../../core/screens/screen.ts';
import { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
import returns from '../kinds/returns.ts';
import texts from './texts.ts';

interface ViewReturnConfig {
  ReturnType: number;
  ReturnNumber: string;
}

class ViewReturnController extends SavedViewerController<ViewReturnConfig> {
  readonly kind: SavedKind = returns;
  override readonly gate = 'return';

  named({ ReturnNumber, ReturnType }: ViewReturnConfig) {
    return { VouTypeID: ReturnType, VouNumber: ReturnNumber };
  }
}

declare global {
  interface Screens {
    'sales-viewreturn': ViewReturnController;
  }
}

export default screen({
  type: 'viewreturn',
  controller: ViewReturnController,
  view: savedViewerView,
  titlebar: { title: texts.return, option2: 'titlebarSearch' },
});
