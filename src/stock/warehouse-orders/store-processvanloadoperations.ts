import type { WarehouseOrdersController } from './WarehouseOrdersController.ts';
import { warehouseOrders } from './warehouseOrders.ts';

declare global {
  interface Screens {
    'store-processvanloadoperations': WarehouseOrdersController;
  }
}

export default warehouseOrders('processvanloadoperations', 'processvanloadoperations');
