/*
 * Sets up the screen on which goods are asked for: `stockRequest` holds its rules, and the config
 * of the panel tells the shared controller whether an existing request is meant.
 */
import { screen } from '../../core/screens/screen.ts';
import { StockDocumentController } from './StockDocumentController.ts';
import { stockDocumentView } from './StockDocumentView.ts';
import { stockRequest } from './stockKinds.ts';
import texts from './texts.ts';

/** A number stands for a request that is to be changed. */
interface RequestConfig {
  StockRequestType?: number;
  StockRequestNumber?: string;
  StockRequestSerial?: string | number;
}

class StockRequestController extends StockDocumentController<RequestConfig> {
  readonly kind = stockRequest;

  /**
   * Without a number, or with an empty one, no document is named. A type left out counts as 0, and
   * the serial isn't read here.
   */
  protected override namedIn({ StockRequestNumber, StockRequestType = 0 }: RequestConfig) {
    return StockRequestNumber ? { VouTypeID: StockRequestType, VouNumber: StockRequestNumber } : undefined;
  }
}

declare global {
  interface Screens {
    'store-stockrequest': StockRequestController;
  }
}

export default screen({
  type: 'stockrequest',
  controller: StockRequestController,
  view: stockDocumentView,
  titlebar: { title: texts.stockRequest },
  enableRuntime: true,
});
