/*
 * Opens the price check as a screen: the summary is drawn while the page of that name is open, and
 * the list of items otherwise.
 */
import { screen } from '../../core/screens/screen.ts';
import { PricingController } from './PricingController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-pricing': PricingController;
  }
}

export default screen({
  type: 'pricing',
  controller: PricingController,
  view: ({ items, page, summary }) =>
    page?.name === 'summary' ? summary.view({ hasSide: false }) : items.view(),
  titlebar: { title: texts.pricing, isForVisit: true },
  enableRuntime: true,
});
