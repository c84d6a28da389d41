/*
 * Sets up the screen for unloading by hand, which becomes a request to unload where
 * `LoadScreenMode` is not 1.
 */
import { screen } from '../../core/screens/screen.ts';
import { StockDocumentController } from './StockDocumentController.ts';
import { stockDocumentView } from './StockDocumentView.ts';
import { isOnRequest, manualUnload, requestToUnload } from './stockKinds.ts';
import texts from './texts.ts';

class ManualUnloadController extends StockDocumentController {
  /**
   * Chosen once, as the controller is built: a setting that changes later doesn't alter an open
   * screen.
   */
  readonly kind = isOnRequest(this.app) ? requestToUnload : manualUnload;
}

declare global {
  interface Screens {
    'store-manualunload': ManualUnloadController;
  }
}

export default screen({
  type: 'manualunload',
  controller: ManualUnloadController,
  view: stockDocumentView,
  titlebar: { title: texts.manualUnload },
});
