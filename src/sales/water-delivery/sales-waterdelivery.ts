/*
 * Joins the controller and the view of the water delivery into one screen for customer visits,
 * with a search in its title bar.
 */
import { screen } from '../../core/screens/screen.ts';
import texts from './texts.ts';
import { WaterDeliveryController } from './WaterDeliveryController.ts';
import { waterDeliveryView } from './WaterDeliveryView.ts';

/**
 * Lets the screen's name lead to its controller type.
 */
declare global {
  interface Screens {
    'sales-waterdelivery': WaterDeliveryController;
  }
}

export default screen({
  type: 'waterdelivery',
  controller: WaterDeliveryController,
  view: waterDeliveryView,
  enableRuntime: true,
  titlebar: { title: texts.WaterDelivery, option2: 'titlebarSearch', isForVisit: true },
});
