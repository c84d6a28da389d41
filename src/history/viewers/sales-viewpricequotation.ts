/*
 * Registers the quotation screen on the same controller base and view as orders, so attaching
 * works alike in both.
 */
import { screen } from '../../core/screens/screen.ts';
import quotations from '../kinds/quotations.ts';
import { OrderViewer, orderView } from './OrderViewer.ts';
import texts from './texts.ts';

class ViewPriceQuotationController extends OrderViewer {
  /**
   * A single kind, wrapped because the viewer expects a list.
   */
  readonly kinds = [quotations];
}

declare global {
  interface Screens {
    'sales-viewpricequotation': ViewPriceQuotationController;
  }
}

export default screen({
  type: 'viewpricequotation',
  controller: ViewPriceQuotationController,
  view: orderView,
  titlebar: { title: texts.quotation, option2: 'titlebarSearch' },
});
