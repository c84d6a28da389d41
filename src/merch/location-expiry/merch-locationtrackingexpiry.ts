/*
 * Joins the controller and the view into one screen and adds its name to the global Screens, so
 * that TypeScript knows which controller belongs to it.
 */
import { screen } from '../../core/screens/screen.ts';
import { LocationTrackingExpiryController } from './LocationTrackingExpiryController.ts';
import { locationExpiryView } from './locationExpiryView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-locationtrackingexpiry': LocationTrackingExpiryController;
  }
}

export default screen({
  type: 'locationtrackingexpiry',
  controller: LocationTrackingExpiryController,
  view: locationExpiryView,
  titlebar: { title: texts.title, isForVisit: true },
  enableRuntime: true,
});
