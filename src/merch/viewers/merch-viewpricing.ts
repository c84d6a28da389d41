/*
 * Registers the viewer of a saved pricing and types its 'merch-viewpricing' screen with the same
 * two-field config that opens it.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import priceChecks from '../kinds/priceChecks.ts';
import texts from '../price-check/texts.ts';

interface ViewPricingConfig {
  PricingType: number;
  PricingNumber: string;
}

declare global {
  interface Screens {
    'merch-viewpricing': SavedViewerController<ViewPricingConfig>;
  }
}

export default savedViewer<ViewPricingConfig>({
  type: 'viewpricing',
  title: texts.pricing,
  kind: priceChecks,
  // Turns the screen's config into the voucher name by which a saved document is looked up.
  named: ({ PricingNumber, PricingType }) => ({ VouTypeID: PricingType, VouNumber: PricingNumber }),
});
