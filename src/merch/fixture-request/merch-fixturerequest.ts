/*
 * Registers the screen for asking a visited customer's fixtures, and shows the controller's item
 * list as its whole view.
 */
import { screen } from '../../core/screens/screen.ts';
import { FixtureRequestController } from './FixtureRequestController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-fixturerequest': FixtureRequestController;
  }
}

export default screen({
  type: 'fixturerequest',
  controller: FixtureRequestController,
  view: ({ items }) => items.view(),
  titlebar: { title: texts.title, isForVisit: true },
  enableRuntime: true,
});
