import type { TeamOrdersController } from './TeamOrdersController.ts';
import { teamOrders } from './teamOrders.ts';

declare global {
  interface Screens {
    'store-autoload': TeamOrdersController;
  }
}

export default teamOrders('autoload');
