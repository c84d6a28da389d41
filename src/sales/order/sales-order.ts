/*
 * Describes the order screen: `OrderController` runs it, and whichever page is current draws the
 * view.
 */
import { screen } from '../../core/screens/screen.ts';
import { OrderController } from './OrderController.ts';

declare global {
  interface Screens {
    'sales-order': OrderController;
  }
}

export default screen({
  type: 'order',
  controller: OrderController,
  view: (screen: OrderController) => screen.current.view(),
  enableRuntime: true,
});
