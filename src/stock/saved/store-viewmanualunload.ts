import { screen } from '../../core/screens/screen.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import loads from './kinds/loads.ts';
import { SavedGoodsController } from './SavedGoodsController.ts';
import { savedGoodsView } from './savedGoodsView.ts';
import texts from './texts.ts';

interface ViewManualUnloadConfig {
  UnLoadOrderType: number;
  UnLoadOrderNumber: string;
}

class ViewManualUnloadController extends SavedGoodsController<ViewManualUnloadConfig> {
  readonly kind: SavedKind = loads;

  named({ UnLoadOrderNumber: VoucherNumber, UnLoadOrderType: VoucherType }: ViewManualUnloadConfig) {
    return { VoucherCode: 'UNLOADORDER', VoucherNumber, VoucherType };
  }
}

declare global {
  interface Screens {
    'store-viewmanualunload': ViewManualUnloadController;
  }
}

export default screen({
  type: 'viewmanualunload',
  controller: ViewManualUnloadController,
  view: savedGoodsView,
  titlebar: { title: texts.unload, option2: 'titlebarSearch' },
});
