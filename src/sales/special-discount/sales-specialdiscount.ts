/*
 * Registers the special discount screen by joining its controller, view and title, and adds its
 * code to the global Screens type, keyed to that controller.
 */
import { screen } from '../../core/screens/screen.ts';
import { SpecialDiscountController } from './SpecialDiscountController.ts';
import { specialDiscountView } from './SpecialDiscountView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-specialdiscount': SpecialDiscountController;
  }
}

export default screen({
  type: 'specialdiscount',
  controller: SpecialDiscountController,
  view: specialDiscountView,
  enableRuntime: true,
  titlebar: { title: texts.specialDiscount, isForVisit: true },
});
