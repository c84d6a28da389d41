/*
 * Opens a saved credit note request by its type and number; savedViewer supplies the controller
 * and view, and this adds the title, the kind and the naming.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import texts from '../credit-note-request/texts.ts';
import creditNoteRequests from '../kinds/creditNoteRequests.ts';

interface ViewCreditNoteRequestConfig {
  CNRType: number;
  CNRNumber: string;
}

declare global {
  interface Screens {
    'sales-viewcreditnoterequest': SavedViewerController<ViewCreditNoteRequestConfig>;
  }
}

export default savedViewer<ViewCreditNoteRequestConfig>({
  type: 'viewcreditnoterequest',
  title: texts.creditNoteRequest,
  kind: creditNoteRequests,
  // Translates the config's names into the pair that the saved viewers share.
  named: ({ CNRNumber, CNRType }) => ({ VouTypeID: CNRType, VouNumber: CNRNumber }),
});
