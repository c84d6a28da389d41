/** Corrects the record of a customer who is known. */
import { screen } from '../../core/screens/screen.ts';
import { CustomerNewController } from './CustomerNewController.ts';
import { customerNewView } from './CustomerNewView.ts';
import texts from './texts.ts';

/**
 * Lets the compiler know which controller belongs to this screen's name.
 */
declare global {
  interface Screens {
    'tolka-customeredit': CustomerNewController;
  }
}

/**
 * Shares the controller and view with the screen for new customers; only the type and the title
 * differ.
 */
export default screen({
  type: 'customeredit',
  controller: CustomerNewController,
  view: customerNewView,
  titlebar: { title: texts.editTitle },
  enableRuntime: true,
});
