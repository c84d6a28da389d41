/*
 * Registers the list of orders in state 'S', from which one is opened to be accepted.
 */
import type { PendingOrdersController } from './PendingOrdersController.ts';
import { pendingOrders } from './pendingOrders.ts';

declare global {
  interface Screens {
    'store-managevanloadoperations': PendingOrdersController;
  }
}

export default pendingOrders('managevanloadoperations', 'managevanloadoperations');
