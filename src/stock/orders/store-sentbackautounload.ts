import type { TeamOrdersController } from './TeamOrdersController.ts';
import { teamOrders } from './teamOrders.ts';

declare global {
  interface Screens {
    'store-sentbackautounload': TeamOrdersController;
  }
}

export default teamOrders('sentbackautounload');
