/** Adds a customer. */
import { screen } from '../../core/screens/screen.ts';
import { CustomerNewController } from './CustomerNewController.ts';
import { customerNewView } from './CustomerNewView.ts';
import texts from './texts.ts';

/**
 * Ties the screen's name to its controller for the type checker alone.
 */
declare global {
  interface Screens {
    'tolka-customernew': CustomerNewController;
  }
}

/**
 * The same form as for a known customer: here the type is 'customernew', with a title to match.
 */
export default screen({
  type: 'customernew',
  controller: CustomerNewController,
  view: customerNewView,
  titlebar: { title: texts.newTitle },
  enableRuntime: true,
});
