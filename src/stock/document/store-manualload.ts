import { screen } from '../../core/screens/screen.ts';
import { StockDocumentController } from './StockDocumentController.ts';
import { stockDocumentView } from './StockDocumentView.ts';
import { manualLoad } from './stockKinds.ts';
import texts from './texts.ts';

class ManualLoadController extends StockDocumentController {
  readonly kind = manualLoad;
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
});
