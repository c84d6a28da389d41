/*
 * Builds the screen for one saved unload, drawn by the same loads kind as a load.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import loads from './kinds/loads.ts';
import texts from './texts.ts';

interface ViewManualUnloadConfig {
  UnLoadOrderType: number;
  UnLoadOrderNumber: string;
}

declare global {
  interface Screens {
    'store-viewmanualunload': SavedViewerController<ViewManualUnloadConfig>;
  }
}

export default savedViewer<ViewManualUnloadConfig>({
  type: 'viewmanualunload',
  title: texts.unload,
  kind: loads,
  // Type and number must both be passed on: the kind is shared, and only the config's fields have
  // names of their own here.
  named: ({ UnLoadOrderNumber, UnLoadOrderType }) => ({
    VouTypeID: UnLoadOrderType,
    VouNumber: UnLoadOrderNumber,
  }),
});
