import type { WarehouseOrdersController } from './WarehouseOrdersController.ts';
import { warehouseOrders } from './warehouseOrders.ts';

declare global {
  interface Screens {
    'store-managevanloadoperations': WarehouseOrdersController;
  }
}

export default warehouseOrders('managevanloadoperations', 'managevanloadoperations');
