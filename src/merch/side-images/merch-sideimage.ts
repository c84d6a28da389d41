/*
 * Ties the controller, view and title of the album screen together, and declares its name in the
 * global list of screens.
 */
import { screen } from '../../core/screens/screen.ts';
import { SideImageController } from './SideImageController.ts';
import { sideImageView } from './sideImageView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-sideimage': SideImageController;
  }
}

export default screen({
  type: 'sideimage',
  controller: SideImageController,
  view: sideImageView,
  titlebar: { title: texts.title },
  enableRuntime: true,
});
