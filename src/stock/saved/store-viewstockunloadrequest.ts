import { screen } from '../../core/screens/screen.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import requests from './kinds/requests.ts';
import { SavedGoodsController } from './SavedGoodsController.ts';
import { savedGoodsView } from './savedGoodsView.ts';
import texts from './texts.ts';

interface ViewStockUnloadRequestConfig {
  StockRequestUnloadType: number;
  StockRequestUnloadNumber: string;
}

class ViewStockUnloadRequestController extends SavedGoodsController<ViewStockUnloadRequestConfig> {
  readonly kind: SavedKind = requests;

  named({
    StockRequestUnloadNumber: VoucherNumber,
    StockRequestUnloadType: VoucherType,
  }: ViewStockUnloadRequestConfig) {
    return { VoucherCode: 'STOCKUNLOADRQST', VoucherNumber, VoucherType };
  }
}

declare global {
  interface Screens {
    'store-viewstockunloadrequest': ViewStockUnloadRequestController;
  }
}

export default screen({
  type: 'viewstockunloadrequest',
  controller: ViewStockUnloadRequestController,
  view: savedGoodsView,
  titlebar: { title: texts.unloadRequest, option2: 'titlebarSearch' },
});
