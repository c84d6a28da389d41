/*
 * Registers the list of orders in state 'P', from which one is opened to be picked.
 */
import type { PendingOrdersController } from './PendingOrdersController.ts';
import { pendingOrders } from './pendingOrders.ts';

declare global {
  interface Screens {
    'store-processvanloadoperations': PendingOrdersController;
  }
}

export default pendingOrders('processvanloadoperations', 'processvanloadoperations');
