/*
 * Registers the screen that checks dates and damage, from its controller, its view and a titlebar
 * marked for a visit, and ties its name to the controller's type in `Screens`.
 */
import { screen } from '../../core/screens/screen.ts';
import { ExpiryDamageTrackingController } from './ExpiryDamageTrackingController.ts';
import { expiryDamageTrackingView } from './expiryDamageTrackingView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-expirydamagetracking': ExpiryDamageTrackingController;
  }
}

export default screen({
  type: 'expirydamagetracking',
  controller: ExpiryDamageTrackingController,
  view: expiryDamageTrackingView,
  titlebar: { title: texts.expirydamagetracking, isForVisit: true },
  enableRuntime: true,
});
