import { screen } from '../../core/screens/screen.ts';
import { anyOrder } from '../kinds/orders.ts';
import { OrderViewer, orderView } from './OrderViewer.ts';
import texts from './texts.ts';

class ViewOrderController extends OrderViewer {
  readonly kind = anyOrder;

  override get canEdit(): boolean {
    return super.canEdit && this.opened.document.VoucherCode !== 'GIFTORDER';
  }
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
