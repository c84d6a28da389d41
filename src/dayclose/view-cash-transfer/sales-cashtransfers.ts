/** The transfers of this device, and the way to a new one. */
import { screen } from '../../core/screens/screen.ts';
import { SavedListController } from '../../documents/saved/SavedListController.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import { savedListView } from '../../documents/saved/savedListView.ts';
import cashTransfers from '../kinds/cashTransfers.ts';
import texts from './texts.ts';

/**
 * Adds to the general list of saved documents only what is special here: the one kind it shows,
 * and the button for a new transfer.
 */
class CashTransfersController extends SavedListController {
  readonly kinds: readonly SavedKind[] = [cashTransfers];
  override readonly create = {
    text: texts.newOne,
    none: texts.none,
    hint: texts.noneHint,
    // Opens the screen for entering a transfer. Its name differs from this list's only by the
    // missing s at the end.
    tap: () => this.core.addPanel('sales-cashtransfer'),
  };

  /** There are few of them. */
  override get isAtDesk(): boolean {
    // Fixed, so the device makes no difference to this list.
    return false;
  }
}

declare global {
  interface Screens {
    'sales-cashtransfers': CashTransfersController;
  }
}

export default screen({
  type: 'cashtransfers',
  controller: CashTransfersController,
  view: savedListView,
  titlebar: { title: texts.title, option2: 'titlebarSearch' },
});
