import type { WarehouseOrdersController } from './WarehouseOrdersController.ts';
import { warehouseOrders } from './warehouseOrders.ts';

declare global {
  interface Screens {
    'store-confirmvanloadoperations': WarehouseOrdersController;
  }
}

/** Orders are accepted as they are, a tap each. */
export default warehouseOrders('confirmvanloadoperations', 'managevanloadoperations', true);
