/*
 * Registers the order screen, which takes all its behaviour and its view from OrderViewer and adds
 * the kinds and the title.
 */
import { screen } from '../../core/screens/screen.ts';
import orders from '../kinds/orders.ts';
import { OrderViewer, orderView } from './OrderViewer.ts';
import texts from './texts.ts';

class ViewOrderController extends OrderViewer {
  /**
   * Already a list, so it is not wrapped.
   */
  readonly kinds = orders;
}

declare global {
  interface Screens {
    'sales-vieworder': ViewOrderController;
  }
}

export default screen({
  type: 'vieworder',
  controller: ViewOrderController,
  view: orderView,
  titlebar: { title: texts.order, option2: 'titlebarSearch' },
});
