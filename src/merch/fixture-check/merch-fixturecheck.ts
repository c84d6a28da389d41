/*
 * Defines the screen of the equipment check from its controller, view and title, and enters it in
 * the global Screens so that its name leads to the controller's type.
 */
import { screen } from '../../core/screens/screen.ts';
import { FixtureCheckController } from './FixtureCheckController.ts';
import { fixtureCheckView } from './fixtureCheckView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-fixturecheck': FixtureCheckController;
  }
}

export default screen({
  type: 'fixturecheck',
  controller: FixtureCheckController,
  view: fixtureCheckView,
  titlebar: { title: texts.fixtureCheck, isForVisit: true },
  enableRuntime: true,
});
