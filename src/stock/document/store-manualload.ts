/*
 * Sets up the screen on which goods are loaded by hand: the shared document controller and view do
 * the work, steered by the rules in `manualLoad`.
 */
import { screen } from '../../core/screens/screen.ts';
import { StockDocumentController } from './StockDocumentController.ts';
import { stockDocumentView } from './StockDocumentView.ts';
import { isOnRequest, manualLoad } from './stockKinds.ts';
import texts from './texts.ts';

class ManualLoadController extends StockDocumentController {
  readonly kind = manualLoad;

  /** Where warehouses say what the van gets, he answers them. */
  async initPanel(): Promise<unknown> {
    if (!isOnRequest(this.app)) return super.initPanel();
    // `store-loadrequest` is opened and awaited before this panel refuses itself; the base
    // `initPanel` isn't run then.
    await this.core.addPanel('store-loadrequest');
    return this.refuse();
  }
}

declare global {
  interface Screens {
    'store-manualload': ManualLoadController;
  }
}

export default screen({
  type: 'manualload',
  controller: ManualLoadController,
  view: stockDocumentView,
  titlebar: { title: texts.manualLoad },
  enableRuntime: true,
});
