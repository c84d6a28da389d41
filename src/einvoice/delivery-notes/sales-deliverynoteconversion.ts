/*
 * Makes a screen of the delivery notes' controller and view, with a searchable title bar, and
 * enters the controller's type under the screen's name in the global Screens interface.
 */
import { screen } from '../../core/screens/screen.ts';
import { DeliveryNoteConversionController } from './DeliveryNoteConversionController.ts';
import { deliveryNoteConversionView } from './DeliveryNoteConversionView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'sales-deliverynoteconversion': DeliveryNoteConversionController;
  }
}

export default screen({
  type: 'deliverynoteconversion',
  controller: DeliveryNoteConversionController,
  view: deliveryNoteConversionView,
  titlebar: { title: texts.title, option2: 'titlebarSearch', isForVisit: true },
});
