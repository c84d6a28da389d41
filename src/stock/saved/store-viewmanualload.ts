import { screen } from '../../core/screens/screen.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import loads from './kinds/loads.ts';
import { SavedGoodsController } from './SavedGoodsController.ts';
import { savedGoodsView } from './savedGoodsView.ts';
import texts from './texts.ts';

interface ViewManualLoadConfig {
  LoadOrderType: number;
  LoadOrderNumber: string;
}

class ViewManualLoadController extends SavedGoodsController<ViewManualLoadConfig> {
  readonly kind: SavedKind = loads;

  named({ LoadOrderNumber: VoucherNumber, LoadOrderType: VoucherType }: ViewManualLoadConfig) {
    return { VoucherCode: 'LOADORDER', VoucherNumber, VoucherType };
  }
}

declare global {
  interface Screens {
    'store-viewmanualload': ViewManualLoadController;
  }
}

export default screen({
  type: 'viewmanualload',
  controller: ViewManualLoadController,
  view: savedGoodsView,
  titlebar: { title: texts.load, option2: 'titlebarSearch' },
});
