import type { TeamOrdersController } from './TeamOrdersController.ts';
import { teamOrders } from './teamOrders.ts';

declare global {
  interface Screens {
    'store-sentbackautoload': TeamOrdersController;
  }
}

export default teamOrders('sentbackautoload');
