import { texts } from '../../base/translations.ts';
import { screen } from '../../core/screens/screen.ts';
import { ViewSalesController } from './ViewSalesController.ts';
import { viewSalesView } from './ViewSalesView.ts';

const { title } = texts({ title: ['Documents', 'المستندات', 'Documents'] });

declare global {
  interface Screens {
    'sales-viewsales': ViewSalesController;
  }
}

export default screen({
  type: 'viewsales',
  controller: ViewSalesController,
  view: viewSalesView,
  titlebar: { title, option3: 'titlebarSearch', option2: 'barcode' },
});
