/*
 * Sets up the screen on which the salesman asks for goods to be taken off the van, with the shared
 * controller and view steered by `unloadRequest`. The config of the panel may name an existing
 * request.
 */
import { screen } from '../../core/screens/screen.ts';
import { StockDocumentController } from './StockDocumentController.ts';
import { stockDocumentView } from './StockDocumentView.ts';
import { unloadRequest } from './stockKinds.ts';
import texts from './texts.ts';

/** A number stands for a request that is to be changed. */
interface RequestConfig {
  StockUnloadRequestType?: number;
  StockUnloadRequestNumber?: string;
  StockUnloadRequestSerial?: string | number;
  StockUnloadRequestDate?: string;
}

class StockUnloadRequestController extends StockDocumentController<RequestConfig> {
  readonly kind = unloadRequest;

  protected override namedIn({ StockUnloadRequestNumber, StockUnloadRequestType = 0 }: RequestConfig) {
    // The number alone decides: a type without a number gives undefined, while a number without a
    // type gets `VouTypeID` 0. Serial and date play no part in it.
    return StockUnloadRequestNumber
      ? { VouTypeID: StockUnloadRequestType, VouNumber: StockUnloadRequestNumber }
      : undefined;
  }
}

declare global {
  interface Screens {
    'store-stockunloadrequest': StockUnloadRequestController;
  }
}

export default screen({
  type: 'stockunloadrequest',
  controller: StockUnloadRequestController,
  view: stockDocumentView,
  titlebar: { title: texts.unloadRequest },
  enableRuntime: true,
});
