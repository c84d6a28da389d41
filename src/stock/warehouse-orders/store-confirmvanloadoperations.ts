import type { PendingOrdersController } from './PendingOrdersController.ts';
import { pendingOrders } from './pendingOrders.ts';

declare global {
  interface Screens {
    'store-confirmvanloadoperations': PendingOrdersController;
  }
}

/** Orders are accepted as they are, a tap each. */
export default pendingOrders('confirmvanloadoperations', 'managevanloadoperations', true);
