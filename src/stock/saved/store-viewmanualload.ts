/*
 * Builds the screen for one saved load of the van. The config's own names for type and number are
 * mapped to the common VouTypeID and VouNumber.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import loads from './kinds/loads.ts';
import texts from './texts.ts';

interface ViewManualLoadConfig {
  LoadOrderType: number;
  LoadOrderNumber: string;
}

declare global {
  interface Screens {
    'store-viewmanualload': SavedViewerController<ViewManualLoadConfig>;
  }
}

/**
 * The loads kind also serves the unload and store adjustment screens, so a change to it reaches
 * all three.
 */
export default savedViewer<ViewManualLoadConfig>({
  type: 'viewmanualload',
  title: texts.load,
  kind: loads,
  named: ({ LoadOrderNumber, LoadOrderType }) => ({ VouTypeID: LoadOrderType, VouNumber: LoadOrderNumber }),
});
