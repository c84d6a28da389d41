/*
 * Joins the controller, the view and the title bar into one screen, and adds its name to the
 * global Screens so that it is typed by its controller.
 */
import { screen } from '../../core/screens/screen.ts';
import texts from './texts.ts';
import { VoucherTrackingController } from './VoucherTrackingController.ts';
import { voucherTrackingView } from './VoucherTrackingView.ts';

declare global {
  interface Screens {
    'sales-vouchertracking': VoucherTrackingController;
  }
}

export default screen({
  type: 'vouchertracking',
  controller: VoucherTrackingController,
  view: voucherTrackingView,
  titlebar: { title: texts.title, isForVisit: true, option2: 'titlebarSearch' },
});
