/*
 * Lists the salesmen of a supervisor and opens the van of the one he chooses. List and view are
 * those of SalesmenController; what is added is `choose`, which hands the owner on as the config
 * of 'store-salesmanstock'.
 */
import { screen } from '../../core/screens/screen.ts';
import type { OrderOwner } from '../orders/orderRows.ts';
import { SalesmenController } from '../orders/SalesmenController.ts';
import { salesmenView } from '../orders/salesmenView.ts';
import texts from './texts.ts';

/** Whose van a supervisor wants to look into. */
class TeamVanStockController extends SalesmenController {
  choose(owner: OrderOwner): unknown {
    return this.core.addPanel('store-salesmanstock', { owner });
  }
}

declare global {
  interface Screens {
    'store-teamvanstock': TeamVanStockController;
  }
}

export default screen({
  type: 'teamvanstock',
  controller: TeamVanStockController,
  view: salesmenView,
  titlebar: { title: texts.teamStock, option2: 'titlebarSearch' },
});
