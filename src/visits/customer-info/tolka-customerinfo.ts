/*
 * Joins controller, view and title into the screen that others open as `tolka-customerinfo`, and
 * declares its controller type under that name.
 */
import { screen } from '../../core/screens/screen.ts';
import { CustomerInfoController } from './CustomerInfoController.ts';
import { customerInfoView } from './CustomerInfoView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'tolka-customerinfo': CustomerInfoController;
  }
}

export default screen({
  type: 'customerinfo',
  controller: CustomerInfoController,
  view: customerInfoView,
  titlebar: { title: texts.title },
});
