/** The transfers of this device, and the way to a new one. */
import { screen } from '../../core/screens/screen.ts';
import { type DocumentKey, SavedListController } from '../../documents/saved/SavedListController.ts';
import { CANCELLED, type SavedKind } from '../../documents/saved/savedKind.ts';
import { savedListView } from '../../documents/saved/savedListView.ts';
import cashTransfers from '../kinds/cashTransfers.ts';
import texts from './texts.ts';

class CashTransfersController extends SavedListController {
  readonly kinds: readonly SavedKind[] = [cashTransfers];
  override readonly create = {
    ...{ text: texts.newOne, none: texts.none, hint: texts.noneHint },
    tap: () => this.core.addPanel('sales-cashtransfer'),
  };

  /** There are few of them. */
  override get isAtDesk(): boolean {
    return false;
  }

  override hasKey(key: DocumentKey): boolean {
    return super.hasKey(key) && !(key === 'Print' && this.voucher?.StatusID === CANCELLED);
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
