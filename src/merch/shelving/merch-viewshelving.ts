/*
 * Sets up the shared viewer of saved documents for shelving checks, and types its screen name with
 * the two keys that it is opened with.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import shelvings from '../kinds/shelvings.ts';
import texts from './texts.ts';

interface ViewShelvingConfig {
  ShelvingType: number;
  ShelvingNumber: string;
}

declare global {
  interface Screens {
    'merch-viewshelving': SavedViewerController<ViewShelvingConfig>;
  }
}

export default savedViewer<ViewShelvingConfig>({
  type: 'viewshelving',
  title: texts.shelving,
  kind: shelvings,
  // Type and number together find the check, as in the queries.
  named: ({ ShelvingNumber, ShelvingType }) => ({ VouTypeID: ShelvingType, VouNumber: ShelvingNumber }),
});
