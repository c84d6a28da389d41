/*
 * Registers the screen under its type and ties it to its controller; the view draws whichever page
 * the controller has as `shown`, so switching pages needs no other screen.
 */
import { screen } from '../../core/screens/screen.ts';
import { LocationTrackingSmartController } from './LocationTrackingSmartController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-locationtrackingsmart': LocationTrackingSmartController;
  }
}

export default screen<LocationTrackingSmartController>({
  type: 'locationtrackingsmart',
  controller: LocationTrackingSmartController,
  view: ({ shown }) => shown.view(),
  titlebar: { title: texts.shelves, isForVisit: true },
  enableRuntime: true,
});
