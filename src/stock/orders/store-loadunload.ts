/*
 * Lets a supervisor choose a salesman and opens the report of his orders. The list comes from
 * SalesmenController and salesmenView; this class adds what a choice leads to.
 */
import { screen } from '../../core/screens/screen.ts';
import type { OrderOwner } from './orderRows.ts';
import { SalesmenController } from './SalesmenController.ts';
import { salesmenView } from './salesmenView.ts';
import texts from './texts.ts';

/** Whose loads and unloads a supervisor wants to look at. */
class LoadUnloadController extends SalesmenController {
  choose(owner: OrderOwner): unknown {
    // The report gets the whole row, not only the OwnerID.
    return this.core.addPanel('store-loadreport', { owner });
  }
}

declare global {
  interface Screens {
    'store-loadunload': LoadUnloadController;
  }
}

export default screen({
  type: 'loadunload',
  controller: LoadUnloadController,
  view: salesmenView,
  titlebar: { title: texts.report, option2: 'titlebarSearch' },
});
