/*
 * Makes the screen of rejected invoices from its controller, view and title, and adds its name to
 * the global Screens type, so that the name leads to this controller's type.
 */
import { screen } from '../../core/screens/screen.ts';
import texts from './texts.ts';
import { ZatcaRejectVoucherController } from './ZatcaRejectVoucherController.ts';
import { zatcaRejectVoucherView } from './ZatcaRejectVoucherView.ts';

declare global {
  interface Screens {
    'sales-zatcarejectvoucher': ZatcaRejectVoucherController;
  }
}

export default screen({
  type: 'zatcarejectvoucher',
  controller: ZatcaRejectVoucherController,
  view: zatcaRejectVoucherView,
  titlebar: { title: texts.title, option2: 'titlebarSearch', isForVisit: true },
});
