/*
 * Registers the list of saved documents as a screen: ViewSalesController finds and corrects them,
 * customerDocumentsView draws them, and the title bar adds search and barcode.
 */
import { texts } from '../../base/translations.ts';
import { screen } from '../../core/screens/screen.ts';
import { customerDocumentsView } from '../customerDocumentsView.ts';
import { ViewSalesController } from './ViewSalesController.ts';

const { title } = texts({ title: ['Documents', 'المستندات', 'Documents'] });

/**
 * Ties the screen's name to its controller's type.
 */
declare global {
  interface Screens {
    'sales-viewsales': ViewSalesController;
  }
}

export default screen({
  type: 'viewsales',
  controller: ViewSalesController,
  view: customerDocumentsView,
  titlebar: { title, isForVisit: true, option3: 'titlebarSearch', option2: 'barcode' },
});
