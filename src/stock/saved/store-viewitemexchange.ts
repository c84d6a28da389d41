/*
 * Builds the screen for one saved goods exchange by handing `savedViewer` a title, the exchanges
 * kind and `named`, which turns the config's type and number into the pair that identifies the
 * document.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import exchanges from './kinds/exchanges.ts';
import texts from './texts.ts';

interface ViewItemExchangeConfig {
  ItemExchangeType: number;
  ItemExchangeNumber: string;
}

declare global {
  interface Screens {
    'store-viewitemexchange': SavedViewerController<ViewItemExchangeConfig>;
  }
}

export default savedViewer<ViewItemExchangeConfig>({
  type: 'viewitemexchange',
  title: texts.exchange,
  kind: exchanges,
  named: ({ ItemExchangeNumber, ItemExchangeType }) => ({
    VouTypeID: ItemExchangeType,
    VouNumber: ItemExchangeNumber,
  }),
});
