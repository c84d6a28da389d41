import { screen } from '../../core/screens/screen.ts';
import { type Read, SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
import creditNotes from '../kinds/creditNotes.ts';
import returns from '../kinds/returns.ts';
import texts from './texts.ts';

interface ViewReturnConfig {
  ReturnType: number;
  ReturnNumber: string;
}

class ViewReturnController extends SavedViewerController<ViewReturnConfig> {
  kind: SavedKind = returns;
  override readonly gate = 'return';

  /** Credit notes for a discount are stored as returns, and open here as well. */
  protected override async read(): Promise<Read | undefined> {
    const returned = await super.read();
    if (returned) return returned;
    this.kind = creditNotes;
    return super.read();
  }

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
