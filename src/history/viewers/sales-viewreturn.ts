import { screen } from '../../core/screens/screen.ts';
import { type Read, SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
import type { PrintRow } from '../../printing/printData.ts';
import type { PrintRecord } from '../../printing/printedDocument.ts';
import creditNotes from '../kinds/creditNotes.ts';
import returns from '../kinds/returns.ts';
import { heldVoucher, toldVoucher } from '../toldVoucher.ts';
import texts from './texts.ts';

interface ViewReturnConfig {
  ReturnType: number;
  ReturnNumber: string;
  /** What home has been told of one that this device does not have: its header and its lines. */
  LastReturnData?: PrintRow;
  LastReturnStore?: readonly PrintRow[];
  /** One that the company holds, with its answer. */
  printData?: PrintRecord | undefined;
}

class ViewReturnController extends SavedViewerController<ViewReturnConfig> {
  // Credit notes for a discount are stored as returns, and open here as well.
  readonly kinds = [returns, creditNotes];
  override readonly gate = 'return';

  protected override async read(): Promise<Read | undefined> {
    const { LastReturnData: header, LastReturnStore: lines = [], printData } = this.config;
    if (printData) return heldVoucher(this.app, 'Return', printData);
    const lists = ['ReturnHeader', 'ReturnDetail'] as const;
    if (header) return toldVoucher({ start: 'Return', word: 'Return', lists, header, lines });
    return super.read();
  }

  named({ ReturnNumber, ReturnType }: ViewReturnConfig) {
    return { VouTypeID: ReturnType, VouNumber: ReturnNumber };
  }
}

declare global {
  interface Screens {
    'sales-viewreturn': ViewReturnController;
  }
}

export default screen({
  type: 'viewreturn',
  controller: ViewReturnController,
  view: savedViewerView,
  titlebar: { title: texts.return, option2: 'titlebarSearch' },
});
