/*
 * Joins TeamOrderController and teamOrderView into the screen for one order, and declares it in
 * Screens under the name 'store-teamorder'.
 */
import { screen } from '../../core/screens/screen.ts';
import { TeamOrderController } from './TeamOrderController.ts';
import { teamOrderView } from './teamOrderView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'store-teamorder': TeamOrderController;
  }
}

export default screen({
  type: 'teamorder',
  controller: TeamOrderController,
  view: teamOrderView,
  titlebar: { title: texts.loads },
  enableRuntime: true,
  isOnline: true,
});
