import type { TeamOrdersController } from './TeamOrdersController.ts';
import { teamOrders } from './teamOrders.ts';

declare global {
  interface Screens {
    'store-autounload': TeamOrdersController;
  }
}

export default teamOrders('autounload');
