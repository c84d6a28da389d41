import { screen } from '../../core/screens/screen.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import loads from './kinds/loads.ts';
import { SavedGoodsController } from './SavedGoodsController.ts';
import { savedGoodsView } from './savedGoodsView.ts';
import texts from './texts.ts';

interface ViewStoreAdjustmentConfig {
  LoadOrderType: number;
  LoadOrderNumber: string;
}

class ViewStoreAdjustmentController extends SavedGoodsController<ViewStoreAdjustmentConfig> {
  readonly kind: SavedKind = loads;

  named({ LoadOrderNumber: VoucherNumber, LoadOrderType: VoucherType }: ViewStoreAdjustmentConfig) {
    return { VoucherCode: 'STOREADJUSTMENT', VoucherNumber, VoucherType };
  }
}

declare global {
  interface Screens {
    'store-viewstoreadjustment': ViewStoreAdjustmentController;
  }
}

export default screen({
  type: 'viewstoreadjustment',
  controller: ViewStoreAdjustmentController,
  view: (viewer: ViewStoreAdjustmentController) => savedGoodsView(viewer),
  titlebar: { title: texts.storeAdjustment, option2: 'titlebarSearch' },
});
