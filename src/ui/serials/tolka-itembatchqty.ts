/** Lists the serials of an item, all of which count. */
import { screen } from '../../core/screens/screen.ts';
import { SerialsController } from './SerialsController.ts';
import { serialsView } from './SerialsView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'tolka-itembatchqty': ItemBatchQtyController;
  }
}

export class ItemBatchQtyController extends SerialsController {
  /**
   * False makes serialsView offer removal: a delete key on each row and one for the whole list,
   * which is disabled while the list is empty.
   */
  readonly isChoice = false;
}

export default screen({
  type: 'itembatchqty',
  controller: ItemBatchQtyController,
  view: serialsView,
  titlebar: { title: texts.title, option2: 'barcode' },
  coversApp: true,
});
