/*
 * Defines the screen of a single order, whose view comes whole from the items of its controller,
 * for accepting and for picking alike.
 */
import { screen } from '../../core/screens/screen.ts';
import texts from './texts.ts';
import { WarehouseOrderController } from './WarehouseOrderController.ts';

declare global {
  interface Screens {
    'store-warehouseorder': WarehouseOrderController;
  }
}

export default screen({
  type: 'warehouseorder',
  controller: WarehouseOrderController,
  view: (order: WarehouseOrderController) => order.items.view(),
  titlebar: { title: texts.ordered },
  enableRuntime: true,
  isOnline: true,
});
