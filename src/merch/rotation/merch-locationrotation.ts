/*
 * Registers the screen for turning goods round, tying its controller to its view and adding its
 * key to the global list of screens.
 */
import { screen } from '../../core/screens/screen.ts';
import { RotationController } from './RotationController.ts';
import { rotationView } from './rotationView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-locationrotation': RotationController;
  }
}

export default screen({
  type: 'locationrotation',
  controller: RotationController,
  view: rotationView,
  titlebar: { title: texts.title, isForVisit: true },
  enableRuntime: true,
});
