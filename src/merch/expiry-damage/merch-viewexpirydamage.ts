/*
 * Builds the screen that shows a saved check of dates and damage, on the viewer shared by saved
 * documents. Its config identifies one check by type and number, and `named` hands these on under
 * the general names `VouTypeID` and `VouNumber`.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import expiryChecks from '../kinds/expiryChecks.ts';
import texts from './texts.ts';

interface ViewExpiryDamageConfig {
  ExpiryTrackTypeID: number;
  ExpiryTrackNumber: string;
}

declare global {
  interface Screens {
    'merch-viewexpirydamage': SavedViewerController<ViewExpiryDamageConfig>;
  }
}

export default savedViewer<ViewExpiryDamageConfig>({
  type: 'viewexpirydamage',
  title: texts.expirydamagetracking,
  kind: expiryChecks,
  named: ({ ExpiryTrackNumber, ExpiryTrackTypeID }) => ({
    VouTypeID: ExpiryTrackTypeID,
    VouNumber: ExpiryTrackNumber,
  }),
});
