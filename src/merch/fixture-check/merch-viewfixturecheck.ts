/*
 * Defines the screen that shows a saved equipment check, using the general viewer for saved
 * documents.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import fixtureChecks from '../kinds/fixtureChecks.ts';
import texts from './texts.ts';

interface ViewFixtureCheckConfig {
  FixtureCheckType: number;
  FixtureCheckNumber: string;
}

declare global {
  interface Screens {
    'merch-viewfixturecheck': SavedViewerController<ViewFixtureCheckConfig>;
  }
}

export default savedViewer<ViewFixtureCheckConfig>({
  type: 'viewfixturecheck',
  title: texts.fixtureCheck,
  kind: fixtureChecks,
  // The viewer finds a document by voucher type and number, so the two fields of the config are
  // passed on under those names.
  named: ({ FixtureCheckNumber, FixtureCheckType }) => ({
    VouTypeID: FixtureCheckType,
    VouNumber: FixtureCheckNumber,
  }),
});
