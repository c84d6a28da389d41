/** A price check: the one that is named, else the last one of a customer. */
import { screen } from '../../core/screens/screen.ts';
import { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
import priceChecks from '../kinds/priceChecks.ts';
import { readLastCheck } from './savedPrices.ts';
import texts from './texts.ts';

interface ViewPricingConfig {
  PricingType?: number;
  PricingNumber?: string;
  /** Whose last one is shown; that of the visited customer unless said otherwise. */
  CustomerID?: number;
}

class ViewPricingController extends SavedViewerController<ViewPricingConfig> {
  readonly kinds = [priceChecks];

  /**
   * A number that was given without its type is looked for under type 0.
   */
  named({ PricingNumber = '', PricingType = 0 }: ViewPricingConfig) {
    return { VouTypeID: PricingType, VouNumber: PricingNumber };
  }

  override async initPanel(): Promise<unknown> {
    const { config, core, data } = this;
    // An empty number counts as none, so the last check is looked up then too.
    if (!config.PricingNumber) {
      // The setting stands in for a missing customer alone: with ??, a CustomerID of 0 is kept and
      // looked up as it is.
      const customerId = config.CustomerID ?? core.getIntSetting('VisitCustomerID', 0);
      const last = await data.transaction((tx) => readLastCheck(tx, customerId));
      if (!last) return this.refuse('NoPricing');
      // What was found is spread last, so its type replaces one that came without a number. This
      // has to precede super.initPanel, so that the base class starts with a config that names the
      // check.
      this.config = { ...config, ...last };
    }
    return super.initPanel();
  }
}

declare global {
  interface Screens {
    'merch-viewpricing': ViewPricingController;
  }
}

export default screen({
  type: 'viewpricing',
  controller: ViewPricingController,
  view: savedViewerView,
  titlebar: { title: texts.pricing, option2: 'titlebarSearch' },
});
