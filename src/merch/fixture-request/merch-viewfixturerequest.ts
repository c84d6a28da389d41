/*
 * Opens a saved fixture request in the viewer that saved documents share, with the request's own
 * kind and title.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import fixtureRequests from '../kinds/fixtureRequests.ts';
import type { FixtureRequestConfig } from './FixtureRequestController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-viewfixturerequest': SavedViewerController<Required<FixtureRequestConfig>>;
  }
}

export default savedViewer<Required<FixtureRequestConfig>>({
  type: 'viewfixturerequest',
  title: texts.title,
  kind: fixtureRequests,
  // The viewer goes by general names, so 128 and FXR00001 become VouTypeID and VouNumber.
  named: ({ FixtureRequestNumber, FixtureRequestType }) => ({
    VouTypeID: FixtureRequestType,
    VouNumber: FixtureRequestNumber,
  }),
});
