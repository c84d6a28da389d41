import { screen } from '../../core/screens/screen.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import requests from './kinds/requests.ts';
import { SavedGoodsController } from './SavedGoodsController.ts';
import { savedGoodsView } from './savedGoodsView.ts';
import texts from './texts.ts';

interface ViewStockRequestConfig {
  StockRequestType: number;
  StockRequestNumber: string;
  StockRequestSerial?: string | number | null;
}

class ViewStockRequestController extends SavedGoodsController<ViewStockRequestConfig> {
  readonly kind: SavedKind = requests;

  named({ StockRequestNumber: VoucherNumber, StockRequestType: VoucherType }: ViewStockRequestConfig) {
    return { VoucherCode: 'STOCKREQUEST', VoucherNumber, VoucherType };
  }
}

declare global {
  interface Screens {
    'store-viewstockrequest': ViewStockRequestController;
  }
}

export default screen({
  type: 'viewstockrequest',
  controller: ViewStockRequestController,
  view: savedGoodsView,
  titlebar: { title: texts.request, option2: 'titlebarSearch' },
});
