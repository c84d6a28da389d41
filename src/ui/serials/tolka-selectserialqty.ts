/** Chooses among the serials of an item; the ticked ones count. */
import { screen } from '../../core/screens/screen.ts';
import { SerialsController } from './SerialsController.ts';
import { serialsView } from './SerialsView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'tolka-selectserialqty': SelectSerialQtyController;
  }
}

export class SelectSerialQtyController extends SerialsController {
  /**
   * True makes serialsView draw each row as a checkbox ticked from Checked, offer a key to choose
   * all in place of the one to delete all, and name the list's length beside the count.
   */
  readonly isChoice = true;
}

export default screen({
  type: 'selectserialqty',
  controller: SelectSerialQtyController,
  view: serialsView,
  titlebar: { title: texts.title, option2: 'barcode' },
  coversApp: true,
});
