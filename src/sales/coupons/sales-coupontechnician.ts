/*
 * Ties the controller to the view that draws it, and adds the screen's name to the global Screens
 * type, which links that name to this controller.
 */
import { screen } from '../../core/screens/screen.ts';
import { CouponTechnicianController } from './CouponTechnicianController.ts';
import { couponTechnicianView } from './CouponTechnicianView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-coupontechnician': CouponTechnicianController;
  }
}

export default screen({
  type: 'coupontechnician',
  controller: CouponTechnicianController,
  view: couponTechnicianView,
  enableRuntime: true,
  titlebar: { title: texts.technicians, option2: 'titlebarSearch', isForVisit: true },
});
